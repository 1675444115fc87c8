// The windows of the reference data.
#pragma once

#include "screen/form.h"
#include "screen/list.h"

// Brings up to date the totals that later rooms keep of rows in a currency.
using RefreshTotals = void (*)(Tables &);

// These stay open beside the main window; each exists once.
void ttipocam(Window &opener, RefreshTotals refreshTotals); // exchange rates
void wvercoef(Window &opener);                              // adjustment coefficients
void wverpais(Window &opener);                              // countries and their ratings

// Selection lists.
std::string wqz01p0(Window &opener);                  // a currency; blank without a choice
std::optional<AnyRow> wqz02e0(Window &opener);        // a rate
std::optional<Row<TPOCOEF>> welitpoc(Window &opener); // a type of adjustment coefficient
