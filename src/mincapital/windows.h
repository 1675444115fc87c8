// The basic capital's windows, and the commands that compute the minimum capital.
#pragma once

#include "screen/window.h"

void tcapbas(Window &opener);                  // the basic capital by month; stays open beside the main window
std::optional<AnyRow> wqz00b0(Window &opener); // selection list of its rows

// Runs pcapmin, and tells the user the figure or why it came to none. Returns whether it came to one.
bool showMinimumCapital(Window &window, const Filing &filing);
void tellMinimumCapital(Window &window, const Fraction &capital);
