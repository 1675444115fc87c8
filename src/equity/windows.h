// The windows of a filing's equity.
#pragma once

#include "screen/window.h"

void wpatneto(Window &opener, const Filing &filing); // net equity and its items, with the lines of the deductions
void wevpatne(Window &opener, const Filing &filing); // the statement of changes in equity
void taportes(Window &opener, const Filing &filing); // new capital contributions
