// A filing's equity: what the supervisor accepts of it, and how it changed during the year.
// windows.h has its windows.
#pragma once

#include "refdata/refdata.h"
#include "validation/validation.h"

// ---- Net equity. It is never stored: these compute it from the balance and the items' lines.

// The equity of the balance, less intangibles and the deductions "DU", "OA" and "CT" that the filing has.
Amount pcalcpn(Tables &tables, const Filing &filing);

// One item: "PC" and "IN" are the two below, a deduction is the sum of its lines, any other code 0.
Amount pcalcite(Tables &tables, const Filing &filing, std::string_view item);
bool isDeduction(std::string_view item);

Amount ppatcont(Tables &tables, const Filing &filing); // account "3." less "1.4.4."
Amount pintang(Tables &tables, const Filing &filing);  // account "1.8."

// The filing's items, in the order in which they are listed.
std::vector<Row<PATNETO>> netEquityItems(Tables &tables, const Filing &filing);

// ---- The statement of changes in equity: five amounts for each line of EVPATNET

inline constexpr Field<EVPNIMP, Decimal> equityColumns[] = {EVPNIMP::evpnimp1, EVPNIMP::evpnimp2, EVPNIMP::evpnimp3,
                                                            EVPNIMP::evpnimp4, EVPNIMP::evpnimp5};

Amount lineTotal(const Row<EVPNIMP> &line);

// Stores what was typed into lines. No line follows from others: totals are typed too, and then checked.
void pactimpe(Tables &tables, const std::vector<AnyRow> &typed);

// Where total lines differ from the lines above them, and the final ones from the balance.
Findings pval_evp(Tables &tables, const Filing &filing);

// Turns a filing's rows into those of the next: one for every line, and a new year opens with the final balances.
void carryEquity(Tables &tables, const NextPeriod &period, std::vector<AnyRow> &rows);
