// The basic capital's windows, and the commands that compute the minimum capital.
#pragma once

#include "screen/window.h"

void tcapbas(Window &opener);                  // the basic capital by month; stays open beside the main window
std::optional<AnyRow> wqz00b0(Window &opener); // selection list of its rows

// Both run pcapmin and tell the user why it came to no result; they return whether it came to one.
bool computeMinimumCapital(Window &window, const Filing &filing); // says nothing else
bool showMinimumCapital(Window &window, const Filing &filing);    // tells him the figure
void tellMinimumCapital(Window &window, const Fraction &capital);
