// The windows of validation. What they list are the findings of the user who is logged on.
#pragma once

#include "screen/window.h"
#include "validation/validation.h"

class Output;

// The main window's "Validar": lists what a validation of the filing finds, or says that there is nothing.
void wvalidac(Window &opener, const Filing &filing);

// The balance grid's "Validar", which does the same from within its window. `query`: see pvalidar.
void validate(Window &window, const Filing &filing, bool query);

// The "Validar" of a window with a check of its own, whose findings take the place of the earlier ones.
void validateWith(Window &window, const Filing &filing, const std::function<Findings()> &check);

// The findings of the last validation of the filing, to read and print.
void wmostrar(Window &opener, const Filing &filing);

// The same; when there are none it says so.
void pmostrar(Window &opener, const Filing &filing);

// Prints them.
void rerrores(Tables &tables, Output &output, const Filing &filing, const std::string &user);
