// A filing's investments by category, and what they cover. The screens, the reports III.1 to III.3 and the
// stored row of III.2 all take their figures from here:
//
//     investments.h   what is typed and what the detail rows add up to, for each side; the lines that show it
//     cover.h         the obligations, the investments that may cover each, and the balance of the two
//     panels.h        the lists of the detail rows
#pragma once

#include "tables/tables.h"

class Window;

// ---- The screens; each pair before 01/07/2011, and from then on

void tdivinvn(Window &opener, const Filing &filing); // non-previsional
void tdinvnpr(Window &opener, const Filing &filing);
void tdivinvp(Window &opener, const Filing &filing); // previsional
void tdinvpre(Window &opener, const Filing &filing);

// Computes the column totals of report III.2 and stores them as the filing's row; all 0 while nothing was
// confirmed on the screens.
void pactiii2(Tables &tables, const Filing &filing);
