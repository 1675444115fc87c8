// The tables of the solvency margin. months.h has their figures, monthlytable.h their shape.
#pragma once

#include "screen/window.h"

void ti3i(Window &opener, const Filing &filing);   // premiums of general insurance
void ti3ii(Window &opener, const Filing &filing);  // premiums of life without a mathematical reserve
void ti4i(Window &opener, const Filing &filing);   // claims of general insurance
void ti4ii(Window &opener, const Filing &filing);  // claims of life without a mathematical reserve
void ti4iii(Window &opener, const Filing &filing); // those that give its reinsurance coefficient
