// How the change of period carries each table of a filing. One without a rule is copied unchanged. Whatever
// the rule, rows behind an account go to the successor of its balance line.
#pragma once

#include "refdata/refdata.h"

#include <functional>

struct CarryRule
{
    const TableDefinition *table;
    enum Copied { Always, WithinYear, Never } copied = Always;
    const TableDefinition *header = nullptr; // whose lines it holds: they share its setting

    // Turns the rows that are copied, still under their old key, into those of the new filing.
    std::function<void(Tables &, const NextPeriod &, std::vector<AnyRow> &)> carry = nullptr;

    // Rows in a currency are valued anew at the next report date.
    AnyField currency = {}, rateDay = {};
    std::function<void(AnyRow &, const Decimal &rate)> follow = nullptr; // what they store of the rate
    bool (*indexed)(const AnyRow &) = nullptr; // those that need the quote of the indexed unit as well
};
CarryRule carryRule(const TableDefinition &table);

// The order of a table that finds a company's rows of one report date; none: it doesn't hold filings.
AnyTag filingOrder(const TableDefinition &table);
