// The lines of a filing's balance: made from the chart of accounts, judged, and written.
#include "analyticbalance/analyticbalance.h"

#include "rows.h"
#include "workfolder.h"

namespace {

const Date begin(1, 1, 1996), end(31, 12, 2099);
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

// A folder with a small chart of a test's own, and a company with its data.
struct Chart
{
    // Empties the chart that the folder brings, so the lines that parmarba makes come from the
    // test's own accounts. The company starts with parciareas N.
    Chart()
    {
        clear<PLANCTA>(tables);
        clear<INCLUIR>(tables);
        clear<CTAAUT1>(tables);
        add(tables, Row<PARAME>().set(filing).set(PARAME::parciareas, "N"));
    }

    // Returns the row unsaved, so a test can set further fields before adding it. ++place numbers
    // the accounts in the order in which they are made.
    Row<PLANCTA> account(const char *code, Date from = begin, Date until = end)
    {
        return Row<PLANCTA>()
            .set(PLANCTA::basctacod, code)
            .set(PLANCTA::basctafecd, from)
            .set(PLANCTA::basctafech, until)
            .set(PLANCTA::basctasec, ++place);
    }

    // Takes begin as the start of the version, so it fits accounts made with the default start.
    void inBranch(const char *code, int branch)
    {
        add(tables, Row<INCLUIR>()
                        .set(INCLUIR::basctacod, code)
                        .set(INCLUIR::basctafecd, begin)
                        .set(INCLUIR::ctaramsec, branch));
    }

    void authorise(int branch, Date from, Date until)
    {
        add(tables, Row<RAMASAUT>()
                        .set(filing)
                        .set(RAMASAUT::parramsec, branch)
                        .set(RAMASAUT::parramfecd, from)
                        .set(RAMASAUT::parramfech, until));
    }

    // The filing's lines, each with its flag.
    std::string lines(const Filing &of = filing)
    {
        // A line that nobody judged has an empty flag and shows as "9. " beside "1.S ".
        std::string all;
        for (const auto &line : tables.rows(BALANCE::ibalanc2, of))
            all += line[BALANCE::ImpCtaCod] + line[BALANCE::impctavis] + " ";
        return all;
    }

    Row<BALANCE> line(const char *code) { return *tables.find(BALANCE::ibalanc2, filing, code); }

    // Must stand before tables, which is built on it and has to be destroyed first.
    WorkFolder folder;
    Tables tables{folder};
    int place = 0;
};

TEST(BalanceLines, FollowTheAccountsInForceAndKeepWhatTheyHold)
{
    Chart chart;
    Tables &tables = chart.tables;
    // Both ends count: being in force on the report date alone is enough for 1., while 2. begins a
    // day later and gets no line. An empty start, as in 5., counts as begun; an empty end, as in
    // 4., counts as over.
    add(tables, chart.account("1.", filing.reportDate, filing.reportDate));
    add(tables, chart.account("2.", filing.reportDate.plusDays(1)));
    auto ending = add(tables, chart.account("3."));
    add(tables, chart.account("4.", begin, {}));
    add(tables, chart.account("5.", {}));
    const Filing other{"A", "0002", filing.reportDate, 0};
    add(tables, paltabal(tables, other, {"3.", begin}, 0, 0));
    add(tables, paltabal(tables, filing, {"9.", begin}, 0, 0)); // no longer in the chart

    parmarba(tables, filing);
    EXPECT_EQ(chart.lines(), "1.S 3.S 5.S 9. ");
    pactimp(tables, filing, {"1.", filing.reportDate}, 7);
    pactimp(tables, filing, {"3.", begin}, 8);

    // Now 3. ended the day before the report date. Its line goes in spite of its amount of 8,
    // while 1. keeps its 7. The line of 9. stays although the chart doesn't know the account, and
    // the other filing keeps its own 3.
    tables.save(ending.set(PLANCTA::basctafech, filing.reportDate.plusDays(-1)));
    parmarba(tables, filing);
    EXPECT_EQ(chart.lines(), "1.S 5.S 9. ");
    EXPECT_EQ(chart.line("1.")[BALANCE::impperact], Amount(7));
    EXPECT_EQ(chart.lines(other), "3. ");
}

TEST(BalanceLines, AreShownWhenTheyConcernTheCompany)
{
    Chart chart;
    Tables &tables = chart.tables;
    add(tables, chart.account("1."));
    add(tables, chart.account("2.").set(PLANCTA::ctaocu, "S"));
    add(tables, chart.account("3.").set(PLANCTA::basreaseg, "S"));
    add(tables, chart.account("4.").set(PLANCTA::basctaaut, "S"));
    add(tables, chart.account("5.").set(PLANCTA::basctaaut, "S"));
    add(tables, chart.account("6."));
    add(tables, chart.account("7."));
    add(tables, chart.account("8.").set(PLANCTA::basctaaut, "S").set(PLANCTA::basreaseg, "S"));
    // The entry of 4. is for entity type M and the filing is of type A, so 4. counts as having
    // none.
    for (const auto &[code, entityType] : {std::pair("5.", "A"), {"4.", "M"}, {"8.", "A"}})
        add(tables, Row<CTAAUT1>()
                        .set(CTAAUT1::ctaautte, entityType)
                        .set(CTAAUT1::ctaautciac, filing.company)
                        .set(CTAAUT1::ctaautcod, code)
                        .set(CTAAUT1::ctaautfecd, begin));
    chart.inBranch("6.", 1);
    chart.inBranch("6.", 2);
    chart.inBranch("7.", 2);
    chart.inBranch("8.", 2);
    // Branch 1 is authorised up to and including the report date, branch 2 from the day after. One
    // branch in force is enough for 6.; 7. has branch 2 alone and isn't shown.
    chart.authorise(1, {}, filing.reportDate);
    chart.authorise(2, filing.reportDate.plusDays(1), {});

    parmarba(tables, filing);
    EXPECT_EQ(chart.lines(), "1.S 2.N 3.N 4.N 5.S 6.S 7.N 8.N ");
    // Shows the accounts whatever their authorisation and branch, except 2., which is held back by
    // its ctaocu.
    pverctas(tables, filing);
    EXPECT_EQ(chart.lines(), "1.S 2.N 3.S 4.S 5.S 6.S 7.S 8.S ");

    auto company = *tables.find(PARAME::inotaste, filing);
    // With parciareas S the two accounts marked basreaseg appear, 8. even though its branch isn't
    // in force. 4. still lacks its authorisation and 7. its branch.
    tables.save(company.set(PARAME::parciareas, "S"));
    pctavis(tables, filing);
    EXPECT_EQ(chart.lines(), "1.S 2.N 3.S 4.N 5.S 6.S 7.N 8.S ");

    tables.remove(company);
    // Turns 4. and 7. back to S first. If pctavis judged them without company data, they would
    // return to N.
    pverctas(tables, filing);
    pctavis(tables, filing); // without company data nothing is judged
    EXPECT_EQ(chart.lines(), "1.S 2.N 3.S 4.S 5.S 6.S 7.S 8.S ");
}

TEST(BalanceLines, AnAmountReachesEveryVersionOfItsCodeAndOthersReachOne)
{
    Chart chart;
    Tables &tables = chart.tables;
    const Date second(30, 6, 2003);
    for (const Account &account : {Account{"2.3.", begin}, {"2.3.", second}, {"2.3.1.", begin}})
        add(tables, paltabal(tables, filing, account, 0, 0));
    // Goes by code, so both versions of 2.3. get 10.50. The missing 2.4. is reported and doesn't
    // keep the other amount from being written.
    EXPECT_EQ(pactporc(tables, filing, {{"2.3.", Amount(1050, 2)}, {"2.4.", 1}}),
              std::vector<std::string>{
                  "No encuentra cuenta -2.4.- de la empresa 0001 de fecha 31/03/15 Nro. Transf.          0"});
    // Takes the start of the version too and changes that line alone. For 2.5., which has no line,
    // pactimp makes none, whereas pcrearct below makes the one of 2.6.
    pactimp(tables, filing, {"2.3.", second}, 7);
    pactdet(tables, filing, {"2.3.", second}, 8);
    pactcome(tables, filing, {"2.3.", second}, "Nota 4");
    pactimp(tables, filing, {"2.5.", second}, 9);
    Group changes(tables);
    pcrearct(tables, filing, {{{"2.3.1.", begin}, 3}, {{"2.6.", begin}, 4}}, changes);
    changes.commit();

    std::string all;
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing))
        all += line[BALANCE::ImpCtaCod] + " " + line[BALANCE::impperact].stored(2) + " " +
               line[BALANCE::impdetcal].stored(0) + " " + line[BALANCE::impnotcom] + "|";
    EXPECT_EQ(all, "2.3. 10.50 0 |2.3. 7.00 8 Nota 4|2.3.1. 3.00 0 |2.6. 4.00 0 |");
}

TEST(BalanceLines, ATotalThatDoesNotFitIsToldByItsAccount)
{
    Chart chart;
    add(chart.tables, paltabal(chart.tables, filing, {"2.3.", begin}, 0, 0));
    try {
        // The line must exist and the figure be too long for its field. The message has to name
        // the account, as the caller passes several figures in other places and the user must find
        // the right one.
        pactdet(chart.tables, filing, {"2.3.", begin}, Amount(1'000'000'000'000'000, 0));
        FAIL();
    } catch (const std::overflow_error &why) {
        EXPECT_STREQ(why.what(), "El total de la cuenta 2.3. no cabe en el campo");
    }
}

TEST(BalanceLines, ANewLineKeepsTheDetailTotalWhereTheDetailRowsAreKept)
{
    Chart chart;
    Tables &tables = chart.tables;
    clear<TABLAS1>(tables);
    const auto detail = [&](const char *code) {
        return paltabal(tables, filing, {code, begin}, 1, 5)[BALANCE::impdetcal];
    };
    EXPECT_EQ(detail("15.7."), Amount(0));
    // The entry is for company 0002 while the filing belongs to 0001, and it counts all the same.
    // With tabzap N the detail total of 5 is kept; with S, as for CTAXMONE, it becomes 0.
    const auto keep = [&](const char *table, const char *zap) {
        add(tables, Row<TABLAS1>()
                        .set(TABLAS1::tabnom, table)
                        .set(TABLAS1::TipEntCod, "A")
                        .set(TABLAS1::EmpCod, "0002")
                        .set(TABLAS1::tabzap, zap));
    };
    keep("impxempr", "N");
    keep("VALESTVD", "N");
    keep("CTAXMONE", "S");
    EXPECT_EQ(detail("15.7."), Amount(5));
    EXPECT_EQ(detail("1.2.1.1."), Amount(5));
    EXPECT_EQ(detail("1.2.1.1.1."), Amount(0));
    EXPECT_EQ(detail("1.1.1."), Amount(0));
    EXPECT_EQ(detail("1.2.1.99."), Amount(0)); // has details in two tables
    // 1.2.1.99. needs both of its tables: with VALESTVD alone the total was 0, and with VALEMPU as
    // well it is 5.
    keep("VALEMPU", "N");
    EXPECT_EQ(detail("1.2.1.99."), Amount(5));
}

} // namespace
