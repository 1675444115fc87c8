// The table of fixed assets, intangibles and real-estate investments: a filing's values and their
// amortisation for each heading of BSUSO. windows.h has its window.
#pragma once

#include "refdata/refdata.h"

// Decreases and disposals are stored with their sign: all is added.
Amount closingValue(const Row<BUSOIMP> &asset);
Amount closingAmortisation(const Row<BUSOIMP> &asset);

// Stores what was typed into rows of the filing, and gives each group the sums of its headings. The rate
// of a group, and a group without headings, stay as typed.
void pactimpb(Tables &tables, const Filing &filing, const std::vector<AnyRow> &typed);

// Turns a filing's rows into those of the next: one for every heading, and a new year opens with the closing figures.
void carryAssets(Tables &tables, const NextPeriod &period, std::vector<AnyRow> &rows);
