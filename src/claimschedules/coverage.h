// The coverage state: for up to three months of a filing, the funds at hand against what has to be paid.
#pragma once

#include "tables/tables.h"

// A line of a month's statement, for its form and its report.
struct CoverageLine
{
    enum Rank { Heading, Section, Item, Total };

    const char *label;
    Rank rank;
    AnyField field = {};                           // where it is stored,
    Decimal (*sum)(const Row<ESTCOB> &) = nullptr; // or how it follows from the others; a heading has neither

    Decimal of(const Row<ESTCOB> &month) const { return field ? month.decimal(field) : sum(month); }
};

std::span<const CoverageLine> availableLines(); // down to their total (1)
std::span<const CoverageLine> payableLines();   // down to their total (2) and the difference
std::span<const CoverageLine> lawsuitLines();   // whole numbers

// What is at hand less what is payable.
Amount coverageTotal(const Row<ESTCOB> &month);

// The month of a day, added with zeros unless it is stored. It stands at its last day; the month of the report
// date at that date.
Row<ESTCOB> paltaec(Tables &tables, const Filing &filing, Date day);

// Makes the sum of a month's other commitments its figure for them.
void sumCommitments(Tables &tables, const Filing &filing, Date month);
