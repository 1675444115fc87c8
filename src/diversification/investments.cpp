// The figures of both sides.
#include "diversification/investments.h"

#include "filingreport/filingreport.h"

#include <numeric>

namespace {

// The fields that hold what is typed, or carried, for each side.
constexpr struct
{
    // Read by investmentsOf to fill a side and by holdsAmounts to test one, so a new typed amount
    // needs its entry here to count in both.
    Side side;
    AnyField field;
    Amount Investments::*amount;
} storedAmounts[] = {
    {Side::NonPrevisional, DIVINVNP::dnpvalestu, &Investments::state},
    {Side::NonPrevisional, DIVINVNP::dnpvalbhv, &Investments::mortgageBank},
    {Side::NonPrevisional, DIVINVNP::dnpcobrf, &Investments::hedging},
    {Side::NonPrevisional, DIVINVNP::dnpvalinm, &Investments::realEstate},
    {Side::NonPrevisional, DIVINVNP::dnpvalextg, &Investments::foreignGeneral},
    {Side::NonPrevisional, DIVINVNP::dnpvalextn, &Investments::foreignForCapital},
    {Side::NonPrevisional, DIVINVNP::dnpvalextv, &Investments::foreignForReserve},
    {Side::Previsional, DIVINVNP::dipvalest, &Investments::state},
    {Side::Previsional, DIVINVNP::dipvalbhv, &Investments::mortgageBank},
    {Side::Previsional, DIVINVNP::dipcobrf, &Investments::hedging},
    {Side::Previsional, DIVINVNP::dipcolpp, &Investments::loans},
    {Side::Previsional, DIVINVNP::diplite, &Investments::letterE},
    {Side::Previsional, DIVINVNP::diplitf, &Investments::letterF},
};

// The row may be the empty one that diversificationOf passes when nothing is stored; the sums of
// the detail rows are taken all the same.
Investments investmentsOf(Tables &tables, const Filing &filing, const AnyRow &row, Side side)
{
    const auto sum = [&](const DetailAmount &holding) { return holding.sum(tables, filing, side); };
    const bool later = filing.reportDate >= laterCategories;
    Investments held;
    for (const auto &stored : storedAmounts)
        if (stored.side == side)
            held.*stored.amount = row.decimal(stored.field);
    held.shares = sum(holding::shares);
    held.bonds = sum(holding::bonds);
    held.trusts = sum(holding::trusts);
    held.funds = sum(holding::funds);
    // With shares 100, bonds 50, trusts 30, funds 20 and mortgage bank 10, a report of 30/06/2011
    // gives 180 for the non-previsional side and 200 for the previsional; one of 01/07/2011 gives
    // 210 for both.
    held.companies = held.shares + held.bonds + held.trusts;
    if (later || side == Side::Previsional)
        held.companies += held.funds;
    if (later)
        held.companies += held.mortgageBank;

    // The non-previsional amounts below stay 0 on this side.
    if (side == Side::Previsional) {
        held.deposits = sum(holding::previsionalDeposits);
        held.foreign = sum(holding::foreign);
        return held;
    }
    held.yearDeposits = sum(holding::yearDeposits);
    held.otherDeposits = sum(holding::otherDeposits);
    // The year deposits are still summed for a later report, but no longer count here. Card
    // issuers are left out by otherDeposits itself and come back in cardCredits, which reads the
    // same field: no row enters both.
    held.deposits = later ? held.otherDeposits : held.otherDeposits + held.yearDeposits;
    held.foreign = filing.reportDate <= foreignTypedUpTo ? typedForeign(row) : sum(holding::foreign);
    held.cardCredits = sum(holding::cardCredits);
    return held;
}

std::array<Amount, 5> pcalccol(Tables &tables, const Filing &filing)
{
    const auto of = [&](const char *account) { return accountAmount(tables, filing, account); };
    // Six accounts make five entries: 15.2. and 15.7. share the second.
    return {of("15.1."), of("15.2.") + of("15.7."), of("15.3."), of("15.4."), of("15.5.")};
}

} // namespace

bool DetailAmount::takes(const AnyRow &row, Side wanted) const
{
    // With Cards::Any the mark iifemistc isn't read at all, as tables other than INVXINST go
    // through here too. Otherwise "S" means an issuer of cards, and a blank or any other text
    // counts as none.
    return row.text(side) == std::string(1, char(wanted)) &&
           (cards == Cards::Any || (row.text(INVXINST::iifemistc) == "S") == (cards == Cards::Only));
}

std::vector<AnyRow> DetailAmount::rows(Tables &tables, const Filing &filing, Side wanted) const
{
    std::vector<AnyRow> taken;
    // The key starts with the filing alone, so the rows of both sides come and takes() parts them.
    for (const AnyRow &row : tables.rows(KeyStart({amount.table, 0}).add(filing)))
        if (takes(row, wanted))
            taken.push_back(row);
    return taken;
}

Amount DetailAmount::sum(Tables &tables, const Filing &filing, Side wanted) const
{
    Amount sum;
    for (const AnyRow &row : rows(tables, filing, wanted))
        sum += row.decimal(amount);
    return sum;
}

Diversification diversificationOf(Tables &tables, const Filing &filing)
{
    const auto stored = tables.find(DIVINVNP::idivinvn, filing);
    const Row<DIVINVNP> row = stored.value_or(Row<DIVINVNP>());
    Diversification all{.reportDate = filing.reportDate,
                        .stored = stored.has_value(),
                        .nonPrevisional = investmentsOf(tables, filing, row, Side::NonPrevisional),
                        .previsional = investmentsOf(tables, filing, row, Side::Previsional),
                        .credits = pcalccol(tables, filing)};
    // Needs the credits that the initializer above has just filled; the previsional side gets
    // none.
    all.nonPrevisional.insuranceCredits = std::accumulate(all.credits.begin(), all.credits.end(), Amount());
    return all;
}

Amount typedForeign(const AnyRow &row)
{
    return row.decimal(DIVINVNP::dnpvalextg) + row.decimal(DIVINVNP::dnpvalextn) + row.decimal(DIVINVNP::dnpvalextv);
}

bool holdsAmounts(const AnyRow &row, Side side)
{
    // Tests the amounts one by one, not their sum: 50 and -50 still count as held. Detail rows
    // aren't looked at.
    return std::ranges::any_of(
        storedAmounts, [&](const auto &stored) { return stored.side == side && !row.decimal(stored.field).isZero(); });
}
