// The minimum capital: what a filing's net equity must reach. formulas.h has the rule by itself,
// windows.h the basic capital's form and the commands that run the computation.
#pragma once

#include "mincapital/formulas.h"
#include "solvency/months.h"

// ---- The computation and its result

// The filing lacks something that the minimum capital rests on; says what, for the user.
struct MissingInput : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

// Computes a filing's minimum capital and stores it, with the figures that lead to it, as the filing's
// row of CAPMIN. The row of an earlier run is gone whatever comes of this one: MissingInput leaves
// none, or one with the sums of claims and no result; a cancel leaves none.
Fraction pcapmin(Tables &tables, const Filing &filing);

// The stored minimum capital; 0 when there is none.
Amount pobtcapm(Tables &tables, const Filing &filing);

// What the margins of the two groups rest on, as a stored row has it.
SolvencyMargin generalMargin(const Row<CAPMIN> &row);
SolvencyMargin lifeMargin(const Row<CAPMIN> &row);

// ---- What it takes from the company's data

bool isReinsurer(Tables &tables, const Filing &filing);

// ---- What it takes from the balance

Amount generalReserveAtStart(Tables &tables, const Filing &filing); // the reserves for pending claims
Amount generalReserveAtEnd(Tables &tables, const Filing &filing);
Amount lifeReserveAtStart(Tables &tables, const Filing &filing);
Amount prspvida(Tables &tables, const Filing &filing); // life, at the end of the period

MathematicalReserveMargin ptotal8(Tables &tables, const Filing &filing);

// ---- What it takes from the monthly tables

// One of them. Its period is so many months, of which the report month is the last.
struct MarginTable
{
    std::string_view name, type;
    int months;
    bool mayHaveGaps = false;

    bool counts(const Filing &filing, const SolvencyMonth &month) const; // it lies in the period
};

inline constexpr MarginTable tableI3i{"I.3.i", "G", 12};
inline constexpr MarginTable tableI3ii{"I.3.ii", "V", 12};
inline constexpr MarginTable tableI4i{"I.4.i", "G", 36};
inline constexpr MarginTable tableI4ii{"I.4.ii", "V", 36};
inline constexpr MarginTable tableI4iii{"I.4.iii", "R", 36, true};

std::string monthText(Date day); // "6/2012"

// How long before the report month a month lies: 0 is that month itself, a later one is negative.
int monthsBefore(const Filing &filing, const SolvencyMonth &month);

// Throws MissingInput for a month that can't be carried to the report date.
void requireCoefficient(Tables &tables, const Filing &filing, const SolvencyMonth &month);

ClaimSums sumsOf(const std::vector<ClaimMonth> &months);

// The adjusted sums over a table's period. It may begin late, but from then on no month may be missing.
Amount premiumsOf(Tables &tables, const Filing &filing, const MarginTable &table);
ClaimSums claimsOf(Tables &tables, const Filing &filing, const MarginTable &table);
