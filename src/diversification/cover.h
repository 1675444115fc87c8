// What a company has to cover, the investments that may cover each obligation, and the balance of the two.
#pragma once

#include "diversification/investments.h"

struct Obligations
{
    Amount unexpiredRisks, pendingClaims; // reserves of direct insurance
    Amount cededPremiums;                 // unearned, and still to be paid
    Amount mathematical;                  // reserve: RM
    Amount acceptedRisks, acceptedClaims; // reserves of active reinsurance
    Amount others;
    Amount dueFromReinsurers; // no more of a surplus over the pending claims covers the ceded premiums
    Amount previsional;       // OP
    Amount minimumCapital;    // as it was last computed; 0: it never was

    Amount nonPrevisional() const; // ONP: from the unexpired risks to the others
};
Obligations obligationsOf(Tables &tables, const Filing &filing);

// ---- Computable investments: table III.2

// Its columns, in their order.
namespace covers {
enum Column {
    UnexpiredRisks,
    PendingClaims,
    Mathematical,
    AcceptedRisks,
    AcceptedClaims,
    AnyNonPrevisional,
    NonPrevisionalTotal,
    Previsional,
    Capital,
    Count
};
} // namespace covers

struct ComputableLine
{
    const char *caption;
    std::array<std::optional<Amount>, covers::Count> amounts = {}; // none where the category can't serve
    std::optional<covers::Column> formerly = {};                   // served once: blank, but not closed
};
using ColumnTotals = std::array<Amount, covers::Count>;

std::vector<ComputableLine> computableLines(const Diversification &figures, const Obligations &owed);
ColumnTotals totalsOf(const std::vector<ComputableLine> &lines);

// What pactiii2 does; returns the totals. Unlike the table they count the credits with card issuers at all dates.
ColumnTotals storeTotals(Tables &tables, const Filing &filing, const Obligations &owed);

// ---- The balance: table III.1

struct Cover
{
    Amount owed, assets;
    Amount partial, final; // a surplus, or below 0 a deficit; and what remains of it
};

struct CoverBalance
{
    Cover unexpiredRisks, pendingClaims, cededPremiums, mathematical, acceptedRisks, acceptedClaims, others;
    Cover nonPrevisionalSurplus; // of this one only the balances
    Cover previsional;
    Cover minimumCapital, remainingCapital;
};
CoverBalance coverBalance(const Obligations &owed, const ColumnTotals &assets);
