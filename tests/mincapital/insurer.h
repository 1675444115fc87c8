// An insurer with life, pension life and three general branches, whose figures are easy to follow: prices
// never change, and the report month holds all premiums and claims.
#pragma once

#include "mincapital/mincapital.h"
#include "rows.h"

// Writes into the given tables all that the computation of the minimum capital reads for one
// company and date. The constructor authorises the branches, levels basic capitals and price
// indexes, and enters one month of premiums and claims and the balances. Tests then vary the case
// with the same methods: authorise() replaces the earlier branches, while the others only add
// rows. The tables are borrowed and must outlive the object.
class Insurer
{
public:
    explicit Insurer(Tables &tables, const char *company = "0001", Date reportDate = Date(31, 3, 2015))
        : filing{"A", company, reportDate, 0}, tables_(tables)
    {
        add(tables, Row<PARAME>().set(filing));
        authorise({1, 2, 3, 8, 9});
        // Covers the rows of all periods, so that any report date finds the same basic capital.
        // Equal indexes make every price adjustment a factor of one. The changes are saved
        // together by the commit.
        Group changes(tables);
        for (auto basic : tables.rows(CAPBAS::icapbas))
            changes.save(basic.set(CAPBAS::capbasimp, 1'000'000).set(CAPBAS::capbasadip, 500'000));
        for (auto index : tables.rows(COEFICIE::icoefici))
            changes.save(index.set(COEFICIE::coefval, 100));
        changes.commit();

        // Net of annulments 12,000,000, above the 10,000,000 where the lower rate begins. A third
        // of the general claims is ceded, so two thirds of the margin is retained.
        premiums("G", 0, 12'500'000, 500'000);
        premiums("V", 0, 3'000'000);
        claims("G", 0, 9'000'000, 3'000'000);
        claims("V", 0, 1'200'000, 100'000);
        claims("R", 0, 1'000'000, 700'000);
        for (const auto &[account, amount] : amounts)
            enter(account, amount);
    }

    void authorise(const std::vector<int> &branches, Date from = Date(1, 1, 2000), Date until = {})
    {
        // Without this, branches of an earlier call would still count.
        for (auto earlier : tables_.rows(RAMASAUT::iparame2, filing))
            tables_.remove(earlier);
        for (const int branch : branches) {
            auto row = Row<RAMASAUT>().set(filing).set(RAMASAUT::parramsec, branch);
            add(tables_, row.set(RAMASAUT::parramfecd, from).set(RAMASAUT::parramfech, until));
        }
    }

    // Of the month that lies so long before the report month.
    Row<SOLVPRI1> premiums(const char *type, int before, const Amount &amount, const Amount &annulled = 0)
    {
        using L = SOLVPRI1;
        // Zero is the report month and a negative number lies after it. The year follows: 3 before
        // March 2015 is December 2014.
        const Date day = filing.reportDate.plusMonths(-before);
        auto line = Row<L>().set(filing).set(L::SolvPriTip, type);
        line.set(L::SolvPriAni, day.year()).set(L::SolvPriMes, day.month());
        return add(tables_, line.set(L::solvpripri, amount).set(L::solvprianu, annulled));
    }
    // Counts months back as premiums() does.
    Row<SOLVSIN1> claims(const char *type, int before, const Amount &paid, const Amount &ceded = 0)
    {
        using L = SOLVSIN1;
        const Date day = filing.reportDate.plusMonths(-before);
        auto line = Row<L>().set(filing).set(L::SolvSinTip, type);
        line.set(L::SolvSinAni, day.year()).set(L::SolvSinMes, day.month());
        return add(tables_, line.set(L::solvsinsin, paid).set(L::solvsinsrp, ceded));
    }

    // The same account with another starting date is a further version of it, not a replacement.
    void enter(std::string_view account, const Amount &amount, Date from = Date(1, 1, 1996))
    {
        auto line = Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, account).set(BALANCE::ImpCtaFecD, from);
        add(tables_, line.set(BALANCE::impperact, amount));
    }

    const Filing filing;

private:
    // Nothing sums accounts up, so each level is listed, and a parent's amount includes its
    // children's: of the 2,400,000 of 2.2.5.1.1., 400,000 is that of 2.2.5.1.1.8., which leaves
    // 2,000,000 for the general branches.
    static constexpr std::pair<std::string_view, int> amounts[] = {
        {"2.2.5.1.1.", 2'400'000}, {"2.2.5.1.1.8.", 400'000}, {"2.2.5.1.1.8.2.", 400'000}, {"17.1.", 1'800'000},
        {"17.1.1.8.", 300'000},    {"17.1.1.8.2.", 300'000},  {"14.1.", 1'000'000},        {"14.3.", 300'000},
        {"2.2.3.1.", 200'000},     {"2.2.3.2.", -50'000},
    };

    Tables &tables_;
};
