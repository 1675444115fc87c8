// The vehicle claims, and the premiums by currency.
#include "example/books.h"

#include "refdata/refdata.h"

namespace example {
namespace {

// By year of occurrence. Civil liability has fewer claims, and keeps them longer in reserve.
constexpr struct
{
    // amount and reserve are money; paid and reserved count the claims behind them.
    int year, amount, paid, reserve, reserved;
} damages[] = {{2012, 1284300, 19, 912000, 11},
               {2013, 4630800, 84, 2715400, 42},
               {2014, 27418900, 912, 11260700, 296},
               {2015, 39872500, 1407, 17934200, 631}};

// Rounds once, at the end: 6 per cent of 1284300 is 77058.
Amount percent(const Amount &amount, int part)
{
    return (Fraction(amount) * part / 100).rounded(2);
}

void enterVehicles(Tables &tables)
{
    // The filing's row must exist already; it is changed and saved, not inserted.
    auto counts = *tables.find(TRANSFER::ibalance, filing);
    counts.set(TRANSFER::sivdvehvig, 31240).set(TRANSFER::sivdvehexp, 30515);
    tables.save(counts.set(TRANSFER::sivrvehvig, 48930).set(TRANSFER::sivrvehexp, 47710));
    using S = SINIESTV;
    for (const auto &is : damages) {
        auto row = Row<S>().set(filing).set(S::sivanio, is.year);
        row.set(S::sivdsinpim, is.amount).set(S::sivdsinpnr, is.paid).set(S::sivdrecsal, percent(is.amount, 6));
        row.set(S::sivdressin, is.reserve).set(S::sivdsinres, is.reserved);
        // These figures are derived from the damages. For 2012, 58 per cent of 1284300 is 744894,
        // and 19 / 3 gives 6 claims, as whole division drops the rest.
        row.set(S::sivrsinpim, percent(is.amount, 58))
            .set(S::sivrsinpnr, is.paid / 3)
            .set(S::sivrrecsal, percent(is.amount, 1));
        tables.insert(row.set(S::sivrressin, percent(is.reserve, 68)).set(S::sivrsinres, is.reserved / 2));
    }
}

// A part of every branch is written in dollars, but for pension life.
void enterPremiums(Books &books)
{
    const Decimal dollar = exchangeRate(books.tables, "US", filing.reportDate);
    Group rows(books.tables);
    for (const auto &branch : books.tables.rows(RAMAS::iramas)) {
        // The branch number is the last step of the account code, so branch 7 reads 4.1.1.1.1.7.
        // and 4.1.1.1.2.7.
        const std::string account = std::to_string(branch[RAMAS::RamSec]) + ".";
        const Amount net = books.amount("4.1.1.1.1." + account) + books.amount("4.1.1.1.2." + account);
        // At a rate of 25, a net premium of 1000000 gives 350000 / 25 = 14000 dollars.
        const Amount dollars = branch[RAMAS::ramcod] == "VP" ? 0 : (percent(net, 35) / dollar).rounded(2);
        auto row = Row<PRIMXMON>().set(filing).set(PRIMXMON::impcon, "P").set(PRIMXMON::RamSec, branch[RAMAS::RamSec]);
        row.set(PRIMXMON::TipCamFec, filing.reportDate);
        // The national part is the net less the rounded dollars converted back, not a flat 65 per
        // cent, so that both parts add up to the net to the cent. A part of zero gets no row,
        // which leaves pension life with one currency at most.
        for (const auto &[currency, amount] : {std::pair("US", dollars), {"VD", net - (dollars * dollar).rounded(2)}})
            if (!amount.isZero())
                rows.insert(row.set(PRIMXMON::MonId, currency).set(PRIMXMON::priimpmo, amount));
    }
    rows.commit();
}

} // namespace

// The premiums are read from the balance, so its amounts must be final.
void enterSchedules(Books &books)
{
    enterVehicles(books.tables);
    enterPremiums(books);
}

} // namespace example
