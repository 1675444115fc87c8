// A filing's equity: what the supervisor accepts of it, and how it changed during the year.
#pragma once

#include "tables/tables.h"

// ---- Net equity. It is never stored: these compute it from the balance and the items' lines.

// The equity of the balance, less intangibles and the deductions "DU", "OA" and "CT" that the filing has.
Amount pcalcpn(Tables &tables, const Filing &filing);

// One item: "PC" and "IN" are the two below, a deduction is the sum of its lines, any other code 0.
Amount pcalcite(Tables &tables, const Filing &filing, std::string_view item);

Amount ppatcont(Tables &tables, const Filing &filing); // account "3." less "1.4.4."
Amount pintang(Tables &tables, const Filing &filing);  // account "1.8."

// The filing's items, in the order in which they are listed.
std::vector<Row<PATNETO>> netEquityItems(Tables &tables, const Filing &filing);
