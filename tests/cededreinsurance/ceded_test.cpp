// Ceded reinsurance: what counts, who complies, and the accounts at the keyboard.
#include "cededreinsurance/ceded.h"
#include "cededreinsurance/cededreinsurance.h"

#include "screen/lists.h"
#include "setup/setup.h"

namespace {

// Checks which amounts of a ceded reinsurance account count, when an account complies, and how
// accounts are typed, rated and given up. The first two tests call the calculations on rows built
// in memory; the others open the list windows, type into them, and then read the rows back through
// stored(). The keyboard tests need piniciar() to have run for the filing before a list is opened
// on it.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

class Ceded : public AtList
{
protected:
    std::vector<Row<CTACTERP>> stored(const Filing &of)
    {
        std::vector<Row<CTACTERP>> all;
        for (const auto &account : tables.rows(CTACTERP::ictacte2, of))
            all.push_back(account);
        return all;
    }

    // Ten Enters pass over the amounts, and Escape then leaves the form. Text put before it fills
    // the field that has the focus, so "5" + noAmounts enters a single amount of 5.
    const QString noAmounts = QString(10, '\n') + "\x1b";
};

TEST_F(Ceded, WhatCountsAndWhatIsCarriedOverDependOnTheReportDate)
{
    // Each amount has a decimal place of its own, so a total tells which ones went into it: 13 is
    // 1 + 2 + 10, and 103 is 1 + 2 + 100. The 1000 appears in none of the totals.
    auto account = Row<CTACTERP>().set(CTACTERP::ccrpsdo, 1).set(CTACTERP::ccrppar, 2).set(CTACTERP::ccrpdep, 10);
    account.set(CTACTERP::ccrpinc, 100).set(CTACTERP::ccrprsreas, 1000);
    const struct
    {
        Date day;
        // The deposit of 10 is part of the opening balance up to 29/6/2003 and a separate amount
        // from the next day on. The 100 enters the total on 31/12/2012.
        int total, opening, deposits;
    } cases[] = {{{29, 6, 2003}, 13, 13, 0},
                 {{30, 6, 2003}, 3, 3, 10},
                 {{30, 12, 2012}, 3, 3, 10},
                 {{31, 12, 2012}, 103, 3, 10}};
    for (const auto &at : cases) {
        account.set(Filing{"A", "0001", at.day, 0});
        EXPECT_EQ(cededReinsurance.total(tables, account), Decimal(at.total)) << at.day.shown();
        const Row<CTACTERP> next(cededReinsurance.carriedOver(tables, account));
        EXPECT_EQ(next[CTACTERP::ccrpsdo], Decimal(at.opening));
        EXPECT_EQ(next[CTACTERP::ccrpdep], Decimal(at.deposits));
        // Carrying over may move amounts between fields but must keep the total. In the last case
        // the opening is 3 and the total still 103, so the 100 has to arrive outside ccrpsdo.
        EXPECT_EQ(cededReinsurance.total(tables, next), Decimal(at.total));
    }
}

TEST_F(Ceded, TheOldRegimeJudgesByCodesAndTheNewOneByRating)
{
    // Level 0 gets no row here, so the "N" case with 0 stands for an account without a rating.
    for (const int level : {1, 7, 8})
        add(tables, Row<CALIFICA>().set(CALIFICA::calinscod, level).set(CALIFICA::calniv, level));
    const struct
    {
        const char *regime, *reinsurer, *broker;
        int level;
        // Under "S" 0093 passes with broker 9999, and broker 0032 passes with reinsurer 9999, but
        // 0094 with 0033 fails in spite of level 1. Under "N" the codes don't help: level 7
        // passes, 8 doesn't. An empty regime fails even with level 1.
        bool complies;
    } cases[] = {{"S", "0093", "9999", 0, true},  {"S", "0094", "0033", 1, false}, {"S", "9999", "0032", 0, true},
                 {"S", "0500", "", 0, true},      {"N", "9999", "9999", 1, true},  {"N", "9999", "9999", 7, true},
                 {"N", "0001", "0001", 8, false}, {"N", "0001", "0001", 0, false}, {"", "0001", "0001", 1, false}};
    for (const auto &of : cases) {
        auto account = Row<CTACTERP>().set(CTACTERP::ccrpregant, of.regime).set(CTACTERP::calinscod, of.level);
        account.set(CTACTERP::ccrpreaid, of.reinsurer).set(CTACTERP::ccrpcorrid, of.broker);
        EXPECT_EQ(complies(tables, account), of.complies) << "case " << &of - cases;
    }
}

TEST_F(Ceded, ANewAccountNamesItsPartiesAndItsRating)
{
    piniciar(tables, filing);
    inList([&] { wctacter(desk, filing, "N", true); },
           [&](WorkWindow &list) {
               // The first three entries are stopped at a company or a name and leave no question
               // behind. The last two have got as far as the rating, so giving them up also asks
               // whether to discard: five refusals, seven boxes.
               for (const char *refused : {"R\n0012\n", "\n\nA\n0002\n", "\n9999\n\n", "\n\n\n0047\nVD\n\nZ\n81\n",
                                           "\n\n\n0047\nVD\n\nA\n81\n\n"})
                   fill(list, "nuevo", refused);
               const char drops[] = "Descarta modificaciones (S/N)";
               EXPECT_EQ(told(), (Boxes{"La empresa debe ser un corredor", "La empresa debe ser una reaseguradora",
                                        "Escriba el nombre", "No existe Calificaciones.", drops,
                                        "Escriba la fecha de la calificación", drops}));
               fill(list, "nuevo", "\n\n\n0047\nVD\n\nA\n81\n151214\n5" + noAmounts);
               // Reinsurer 9999 has its name typed by hand and gets no rating, hence its "N" in
               // column 17. The two balances, 5 and -2, add up to the 3,00 shown.
               fill(list, "nuevo", "\n0004\n\n9999\nLejana Re\nVD\n\n\n-2" + noAmounts);
               EXPECT_EQ(column(list, 2), "Lejana Re Helvara Rückversicherung AG");
               EXPECT_EQ(column(list, 17), "N S");
               EXPECT_TRUE(shows(list, "3,00"));
               EXPECT_EQ(ratingDocument(tables, stored(filing).back()), "A0001-31-03-15-0047.pdf");

               list.last();
               // The Backspace empties the rating, which is why calinscod is 0 afterwards.
               fill(list, "QZ_CONFIRM", "\n\b\n" + noAmounts); // no rating any more
           });
    // The broker was passed over with Enter when this account was typed, and 9000 was stored for
    // it.
    EXPECT_EQ(stored(filing).back()[CTACTERP::ccrpcorrid], "9000");
    EXPECT_EQ(stored(filing).back()[CTACTERP::calinscod], 0);
    EXPECT_EQ(pcalctot(tables, filing, "S"), Decimal(0));
}

TEST_F(Ceded, AnAccountOfTheOldRegimeCanBeGivenUpInTheFirstFilingOfTheNewOne)
{
    for (const Date day : {Date(30, 6, 2010), Date(30, 9, 2010)}) {
        const Filing then{"A", "0001", day, 0};
        piniciar(tables, then);
        inList([&] { wccrp201(desk, then, "S", true); },
               [&](WorkWindow &list) { fill(list, "nuevo", "\n\n\n0101\nVD\n\n8" + noAmounts); });
        Row<CTACTERP> account = stored(then).at(0);
        EXPECT_EQ(account[CTACTERP::ccrpregant], "S");
        // The account is marked as not new before the delete is tried, so that the two rounds
        // differ in nothing but the report date.
        tables.save(account.set(CTACTERP::ccrpnew, "N"));
        inList([&] { wctacter(desk, then, "S", true); }, [&](WorkWindow &list) { list.command("borrar"); });
        // The account stays on 30/6/2010 and goes on 30/9/2010.
        EXPECT_EQ(stored(then).empty(), day.month() == 9);
    }
}

} // namespace
