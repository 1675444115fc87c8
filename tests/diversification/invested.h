// A filing in which every source of the diversification holds a power of two, so that a sum tells what went into it.
#pragma once

#include "diversification/cover.h"
#include "rows.h"

// Writes the sources of one filing into the tables that it refers to, at once and without working
// anything out. The helpers read the filing when they are called, so a test that changes its date
// has to do so before it stores amounts. typed() and fill() both add the DIVINVNP row with number
// 0, so a filing takes one of the two. Further accounts and details may be added to either.
struct Invested
{
    Tables &tables;
    Filing filing;

    void account(const char *code, int amount, Date from = {1, 1, 1996})
    {
        auto line = Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, code).set(BALANCE::ImpCtaFecD, from);
        add(tables, line.set(BALANCE::impperact, amount));
    }

    void minimumCapital(int amount)
    {
        add(tables, Row<CAPMIN>().set(filing).set(CAPMIN::cmiclacod, 0).set(CAPMIN::cmicapmin, amount));
    }

    void typed(std::initializer_list<std::pair<Field<DIVINVNP, Decimal>, int>> amounts)
    {
        auto row = Row<DIVINVNP>().set(filing).set(DIVINVNP::DIPNro, 0);
        for (const auto &[field, amount] : amounts)
            row.set(field, amount);
        add(tables, row);
    }

    void detail(const DetailAmount &holding, const char *side, int institution, int amount)
    {
        // The holding brings its table and its fields, so the row is built at run time and one
        // helper serves all the tables of details.
        AnyRow row(*holding.amount.table);
        row.setFiling(filing);
        row.setText(holding.side, side);
        row.setWhole(holding.institution, institution);
        row.setDecimal(holding.amount, amount);
        // The flag is a field of INVXINST. It is left alone for a holding that makes no difference
        // between cards and the rest.
        if (holding.cards != DetailAmount::Cards::Any)
            row.setText(INVXINST::iifemistc, holding.cards == DetailAmount::Cards::Only ? "S" : "N");
        EXPECT_EQ(tables.insert(row), Outcome::Done);
    }

    void fill()
    {
        using T = DIVINVNP;
        // The two sides start again from 1, as their sums are taken separately.
        typed({{T::dnpvalestu, 1},
               {T::dnpvalbhv, 2},
               {T::dnpcobrf, 4},
               {T::dnpvalextg, 8},
               {T::dnpvalextn, 16},
               {T::dnpvalextv, 32},
               {T::dipvalest, 1},
               {T::dipvalbhv, 2},
               {T::dipcobrf, 4},
               {T::dipcolpp, 8},
               {T::diplite, 16}});
        // The same amount for both sides and for a blank one: a sum that mixed them would show 192
        // for the shares instead of 64.
        for (const char *side : {"N", "S", ""}) {
            detail(holding::shares, side, 40, 64);
            detail(holding::bonds, side, 41, 128);
            detail(holding::trusts, side, 35, 256);
            detail(holding::funds, side, 30, 512);
            detail(holding::foreign, side, 60, 1024);
        }
        // These kinds are stored for one side each, so 2048 can serve twice.
        detail(holding::otherDeposits, "N", 10, 2048);
        detail(holding::previsionalDeposits, "S", 10, 2048);
        detail(holding::yearDeposits, "N", 11, 4096);
        detail(holding::cardCredits, "N", 20, 8192);
    }
};
