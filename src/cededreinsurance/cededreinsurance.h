// The lists of the current accounts of ceded reinsurance; ceded.h has their rules. `previsional` is "S" or "N".
// Without `update` the accounts are only looked at.
#pragma once

#include "screen/window.h"

void wctacter(Window &opener, const Filing &filing, const char *previsional, bool update);
void wccrp201(Window &opener, const Filing &filing, const char *previsional, bool update); // up to 30/06/2010
