// Current accounts and credits with card issuers, at the keyboard.
#include "currentaccounts/accounts.h"
#include "currentaccounts/currentaccounts.h"

#include "screen/lists.h"

namespace {

// Types entries into the lists of one account and reads back the columns, the total and the stored
// rows. The fixture sets the exchange rates before a list opens, because the amounts in national
// currency are worked out from them. inPanel() opens the panel inside a detail window and hands
// the list to the test, which works on it by commands and keys.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

class CurrentAccounts : public AtList
{
protected:
    CurrentAccounts()
    {
        // The expected amounts rest on the two rates below, so other rates must not remain. They
        // are parsed from text, which keeps 38.12345 exact.
        clear<TIPOCAMB>(tables);
        for (const auto &[currency, rate] : {std::pair("US", "38.12345"), {"VD", "1.75"}}) {
            auto row = Row<TIPOCAMB>().set(TIPOCAMB::MonId, currency).set(TIPOCAMB::TipCamFec, filing.reportDate);
            add(tables, row.set(TIPOCAMB::TipCamImp, *Decimal::parse(rate)));
        }
    }

    void inPanel(DescribePanel panel, const std::function<void(WorkWindow &)> &use)
    {
        const BalanceLine line{.account = account};
        inList(
            [&] {
                DetailWindow(desk, panel({tables, filing, account}), filing, line, true).exec();
            },
            [&](WorkWindow &list) {
                use(list);
                list.hide(); // without settling with a balance that isn't there
            });
    }

    const Account account{"1.3.2.", {1, 1, 1996}};
};

TEST_F(CurrentAccounts, AnAccountAddsItsOwnConceptsAndEachIsRoundedByItself)
{
    inPanel(wccteco, [&](WorkWindow &list) {
        fill(list, "nuevo", "x\n\n0002\nUS\n\n1000\n250,50\n300\n120,25\nGastos\n40,10\nAjuste\t-30\n\x1b");
        fill(list, "nuevo", "\n\n0002\nVD\n\n1,50\n\n\n\n\x1b");
        fill(list, "nuevo", "\n\n0012\nVD\n\n\n\n\n1,50\n\x1b");
        // 40,10 - 30 from the two concepts of the first account; the later ones have none and must
        // not take over its sum.
        EXPECT_EQ(column(list, 6), "10,10 0,00 0,00");
        // 1000 + 250,50 + 300 + 120,25 + 10,10 is 1680,85, times 38.12345. The other two are 1,50
        // * 1.75 = 2,625, rounded up.
        EXPECT_EQ(column(list, 8), "64.079,80 2,63 2,63");
        // The sum of the rounded amounts; rounding once at the end would give 64.085,05.
        EXPECT_TRUE(shows(list, "64.085,06"));
    });
    EXPECT_EQ(told(), Boxes{});
    EXPECT_TRUE(tables.find(CCTECO::iccteco, filing, account.code, account.from, "X", "0012")); // the type stays
}

TEST_F(CurrentAccounts, AnEarlierAccountStaysWhileItHasABalanceAndOneGoesWithItsConcepts)
{
    inPanel(wctctere, [&](WorkWindow &list) {
        for (const char *opening : {"-500", "7"})
            fill(list, "nuevo", QString("\nCedente\nVD\n\n%1\n\n\n\n\n\n\n\nOtro\t1\n\x1b").arg(opening));
        // find() gives the first row, the one that was opened with -500. With "N" it counts as one
        // of an earlier quarter, and the refresh lets the open list see that.
        auto earlier = tables.find(CTCTERA::ictctera, filing).value();
        tables.save(earlier.set(CTCTERA::ccranew, "N"));
        list.refresh();
        list.command("borrar");
        EXPECT_EQ(told(), Boxes{"No puede borrar registros de trimestres anteriores si el saldo inicial no es cero"});
        list.next();
        list.command("borrar");
        // -500 plus its own concept of 1. The account opened with 7 is new, so it could go in
        // spite of its balance.
        EXPECT_EQ(column(list, 13), "-499,00");
    });
    // Both accounts had one concept; that of the deleted account must not stay behind.
    EXPECT_EQ(std::ranges::distance(tables.rows(CTCTERA1::ictcter3, filing)), 1);
}

TEST_F(CurrentAccounts, ACardCreditCountsWithItsTax)
{
    // This credit is on account "1.3.8.", so its 9 must not get into the total of the panel opened
    // below.
    auto foreign = Row<CREDTARJ>().set(filing).set(CREDTARJ::InsId, 20).set(CREDTARJ::ImpCtaCod, "1.3.8.");
    add(tables, foreign.set(CREDTARJ::crtmonid, "VD").set(CREDTARJ::crtimpnetm, 9));
    inPanel(wcredtar, [&](WorkWindow &list) {
        fill(list, "nuevo", "21\nVD\n\n1000\n220\n");
        EXPECT_EQ(column(list, 2), "1.750,00");
        // (1000 + 220) * 1.75, whereas the column before leaves the tax out: 1000 * 1.75.
        EXPECT_EQ(column(list, 3), "2.135,00");
        EXPECT_TRUE(shows(list, "2.135,00"));
    });
}

} // namespace
