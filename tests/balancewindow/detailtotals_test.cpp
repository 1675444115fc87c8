// The detail totals follow whatever values the rows behind them anew.
#include "appshell/mainwindow.h"
#include "refdata/windows.h"
#include "screen/form.h"
#include "setup/setup.h"
#include "statesecurities/portfolio.h"

namespace {

// Four accounts, each with a period amount of 7. The tests expect that 7 to stay while the detail
// total beside it moves, which shows that a new valuation doesn't touch what was entered.
class DetailTotals : public Portfolio
{
protected:
    DetailTotals()
    {
        add(tables, Row<PARAME>().set(filing));
        for (const char *code : {"1.1.1.", "1.2.1.1.", "1.2.2.1.", "1.2.4."})
            add(tables, place(code).set(BALANCE::impperact, 7));
    }

    // A row of another table that belongs to the given account, with its rate date set to the
    // report date, the day for which the tests enter rates.
    template <class Table> Row<Table> behind(const char *code)
    {
        Row<Table> row;
        row.takeLike(place(code));
        return row.set(Table::TipCamFec, filing.reportDate);
    }

    // Amounts and detail totals, by account.
    std::string lines()
    {
        std::string all;
        // Without decimals, period amount before detail total: "7/30 " is an account with 7
        // entered and 30 in the rows behind it. The order is that of the index.
        for (const auto &line : tables.rows(BALANCE::ibalanc2, filing, Beginning{"1."}))
            all += line[BALANCE::impperact].stored(0) + "/" + line[BALANCE::impdetcal].stored(0) + " ";
        return all;
    }
};

TEST_F(DetailTotals, FollowARateThatIsChangedAddedOrDeleted)
{
    add(tables, behind<CTAXMONE>("1.1.1.").set(CTAXMONE::cxmmonid, "US").set(CTAXMONE::cxmimpmo, 10));
    auto share = behind<VALEMPU>("1.2.2.1.").set(VALEMPU::valEmpTitI, "A").set(VALEMPU::ValEmpMonI, "US");
    add(tables, share.set(VALEMPU::AccVrMO, 100));
    auto bond = stateSecurity(place("1.2.1.1."), issue("UI", "BEVD", {}, "VD")).set(VALESTVD::valesttc, 1);
    add(tables, bond.set(VALESTVD::valestvnom, 1000).set(VALESTVD::valestpres, 100));
    add(tables, Row<TIPOCAMB>()
                    .set(TIPOCAMB::MonId, "UI")
                    .set(TIPOCAMB::TipCamFec, Date(1, 1, 2010))
                    .set(TIPOCAMB::TipCamImp, 2));

    MainWindow window(folder);
    window.prepare();
    window.command("Id_tipos_de_cambio");
    Form &rates = opened<Form>();
    user.type("us\n31/3/15\n3\n\n");
    // The dollar's rate of 3 gives 10 * 3 = 30 and 100 * 3 = 300. The security in UI keeps its
    // 1000, and 1.2.4. has nothing behind it and stays at 0.
    EXPECT_EQ(lines(), "7/30 7/1000 7/300 7/0 ");
    user.type("ui\n31/3/15\n5\n\n");
    // 1000 * 5 / 2 = 2500, where 2 is the UI rate of 1/1/2010. Once the rate of 5 is deleted
    // below, the total is back at 1000.
    EXPECT_EQ(lines(), "7/30 7/2500 7/300 7/0 ");
    user.type("ui\n31/3/15\n");
    rates.remove();
    EXPECT_EQ(lines(), "7/30 7/1000 7/300 7/0 ");
}

TEST_F(DetailTotals, AndChapterTenFollowARateThatComesLateIsCorrectedOrEnteredAgain)
{
    // Without this the rates of the fixture would stand in, and the case of a missing dollar
    // couldn't arise.
    clear<TIPOCAMB>(tables);
    auto bond = stateSecurity(place("1.2.1.1."), issue("BONO", "BT", {}, "EU")).set(VALESTVD::valestvalt, "PM");
    add(tables, bond.set(VALESTVD::valesttc, 30).set(VALESTVD::valestvnom, 1000).set(VALESTVD::valestpres, 90));
    MainWindow window(folder);
    window.prepare();
    window.command("Id_tipos_de_cambio");
    Form &rates = opened<Form>();
    // Gives the amounts of both lines of chapter ten, or "none" for a line that doesn't exist, and
    // the detail total of the security's account.
    const auto chapterTen = [&] {
        const auto stored = [&](const char *code) {
            const auto line = tables.find(BALANCE::ibalanc2, filing, code);
            return line ? (*line)[BALANCE::impperact].stored(0) : "none";
        };
        const std::string total = (*tables.find(BALANCE::ibalanc2, filing, "1.2.1.1."))[BALANCE::impdetcal].stored(0);
        return stored("10.1.") + " " + stored("10.2.") + " of " + total;
    };
    // The total is 1000 * 90 % * the euro's rate: 28800 at 32. Chapter ten divides by the dollar's
    // rate: at 2, 1000 * 32 / 2 = 16000 nominal and 28800 / 2 = 14400 in value. A change of either
    // rate must therefore reach it.
    const std::pair<const char *, const char *> entered[] = {
        {"eu\n31/3/15\n32\n\n", "none none of 28800"}, // there is no dollar yet
        {"us\n31/3/15\n2\n\n", "16000 14400 of 28800"},
        {"us\n31/3/15\n4\n\n", "8000 7200 of 28800"},
        {"eu\n31/3/15\n40\n\n", "10000 9000 of 36000"},
    };
    for (const auto &[keys, follows] : entered) {
        user.type(keys);
        EXPECT_EQ(chapterTen(), follows) << keys;
    }
    user.type("eu\n31/3/15\n");
    rates.remove();
    // Deleting the rate leaves the last valuation, made at 40, in place; only the rate entered
    // next, 44, changes it.
    EXPECT_EQ(chapterTen(), "10000 9000 of 36000");
    user.type("eu\n31/3/15\n44\n\n");
    EXPECT_EQ(chapterTen(), "11000 9900 of 39600");
    // The question before the deletion is the only box: the missing dollar raised none.
    EXPECT_EQ(told(), Boxes{"Realmente desea eliminar estos datos? "});
}

TEST_F(DetailTotals, ARateThatTheyCannotFollowLeavesTheSecuritiesAsTheyWere)
{
    clear<TIPOCAMB>(tables);
    const auto rate = Row<TIPOCAMB>().set(TIPOCAMB::MonId, "US").set(TIPOCAMB::TipCamFec, filing.reportDate);
    add(tables, Row<TIPOCAMB>(rate).set(TIPOCAMB::TipCamImp, 25));
    for (const char *currency : {"EU", "US"}) // the euro's rate was deleted
        add(tables, stateSecurity(place("1.2.1.1."), issue(currency, "BT", {}, currency)).set(VALESTVD::valesttc, 25));
    // The function given here fails on each call, but first raises every security's nominal value
    // by 1. What it saved must outlast the failure, so undoing the new rate can't simply put whole
    // old rows back.
    ttipocam(desk, [](Tables &tables) {
        for (auto security : tables.rows(VALESTVD::ivalestu)) // a colleague corrects them meanwhile
            tables.save(security.set(VALESTVD::valestvnom, security[VALESTVD::valestvnom] + 1));
        throw std::runtime_error("no cabe");
    });
    Form &rates = opened<Form>();
    int corrections = 0;
    // The dollar's rate is corrected, the euro's is new; both ways of storing must be undone
    // alike.
    for (const char *keys : {"us\n31/3/15\n30\n\n", "eu\n31/3/15\n30\n\n"}) {
        ++corrections;
        rates.first();
        user.type(keys);
        EXPECT_EQ(told().back(), "no cabe");
        for (const auto &security : tables.rows(VALESTVD::ivalestu, filing)) {
            EXPECT_EQ(security[VALESTVD::valesttc], Decimal(25)) << security[VALESTVD::valestid] << keys;
            // One more after each attempt: 1, then 2. A lower figure would mean that the
            // colleague's change was lost.
            EXPECT_EQ(security[VALESTVD::valestvnom], Decimal(corrections));
        }
    }
}

TEST_F(DetailTotals, FollowTheRebuildOfNationalValues)
{
    // Only currency and foreign amount are given; the total has to come from qzlred, as no rate is
    // typed here.
    add(tables, behind<VALIIF>("1.2.4.").set(VALIIF::valiifmoni, "US").set(VALIIF::valiifvrmo, 10));
    qzlred(tables);
    EXPECT_EQ(lines(), "7/0 7/0 7/0 7/25 ");
}

} // namespace
