// What the totals of detail rows are made of.
#pragma once

#include "analyticbalance/analyticbalance.h"

// The sum of one field over the rows of an account.
template <class Table, int filingParts, class... Parts>
Amount sumOf(Tables &tables, const Tag<Table, filingParts, Parts...> &tag, const Field<Table, Decimal> &field,
             const Filing &filing, const Account &account)
{
    Amount sum;
    for (const auto &row : tables.rows(tag, filing, account.code, account.from))
        sum += row[field];
    return sum;
}
