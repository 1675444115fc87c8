// What the totals of detail rows are made of: sums, and amounts valued in national currency.
#pragma once

#include "analyticbalance/balance.h"
#include "refdata/refdata.h"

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

// The fields in which a row holds an amount in some currency, and the day of the rate that values it.
struct Valued
{
    AnyField amount, currency, day;

    Decimal rate(Tables &tables, const AnyRow &row) const // 0 where none is stored
    {
        return exchangeRate(tables, row.text(currency), row.date(day));
    }
    Amount national(Tables &tables, const AnyRow &row) const
    {
        return (row.decimal(amount) * rate(tables, row)).rounded(2);
    }
};
