// The reports III.1 to III.3.
#include "coveragereports/coveragereports.h"

#include "diversification/invested.h"
#include "report/printed.h"
#include "workfolder.h"

namespace {

// Runs the printing functions on one small filing and compares whole printed lines, or expects the
// error thrown in place of a page. The tests write their sources through the helpers of the
// filing, and print() begins with an empty output at each call, so a report shows the tables as
// they stand at that moment. Folder, tables and filing are declared in this order because each is
// built from the one before.
class CoverageReports : public testing::Test
{
protected:
    using Print = void (*)(Tables &, Output &, const Filing &);

    Printed print(Print report)
    {
        Printed printed;
        report(tables, printed, held.filing);
        return printed;
    }

    const WorkFolder folder;
    Tables tables{folder};
    Invested held{tables, {"A", "0001", Date(31, 3, 2015), 0}};
};

TEST_F(CoverageReports, NoPageWithoutTheMinimumCapitalOrTheRow)
{
    EXPECT_THROW(print(riii1), OutputError);
    held.minimumCapital(0); // as a run that was stopped leaves it
    EXPECT_THROW(print(riii1), OutputError);
    clear<CAPMIN>(tables);
    held.minimumCapital(10);
    // The capital is there by now, but no DIVINVNP row has been stored. riii2 refuses, while riii1
    // prints and sets nothing against the 10, hence -10,00.
    EXPECT_THROW(print(riii2), OutputError);
    EXPECT_EQ(print(riii1).line("Superávit de capital"), "Superávit de capital mínimo|-10,00");
}

TEST_F(CoverageReports, AllTellTheSameFigures)
{
    held.fill();
    held.minimumCapital(10);
    held.account("2.2.10.", 47);
    EXPECT_EQ(print(rdinvnop).line("T O T A L"), "T O T A L|12.231,00");
    EXPECT_EQ(print(rdinvpre).line("T O T A L"), "T O T A L|4.047,00");
    EXPECT_EQ(print(riii2).line("T O T A L"), "T O T A L|8.192,00|0,00|0,00|0,00|0,00|4.039,00|12.231,00|0,00");
    // With this row a further figure, the previsional 4.047, comes in between the 12.231 (8192 +
    // 4039) and the last 0.
    add(tables, Row<RAMASAUT>().set(held.filing).set(RAMASAUT::parramsec, 9));
    EXPECT_TRUE(print(riii2).line("T O T A L").ends_with("|12.231,00|4.047,00|0,00"));
    // 4047 less the 47 on account "2.2.10.".
    EXPECT_EQ(print(riii1).line("Superávit cobertura previsional"),
              "Superávit cobertura previsional|4.000,00|4.000,00");
    EXPECT_EQ(tables.find(III2::iiii2, held.filing).value()[III2::iii2col8], 4047);
}

TEST_F(CoverageReports, TheEarlierBreakdownsListOnlyTheirSide)
{
    held.filing.reportDate = {30, 6, 2011};
    held.fill();
    held.detail(holding::foreign, "S", 61, 5);
    held.detail(holding::trusts, "S", 12, 1234567);
    const Printed general = print(rdivinvn), previsional = print(rdivinvp);
    // 4096 + 1024 + 3011 from fill(); its card credits of 8192 are not in this sum.
    EXPECT_EQ(general.line("T O T A L"), "T O T A L|8.131,00");
    EXPECT_EQ(general.line("Fondo Multilateral"), "Fondo Multilateral de Desarrollo Regional|1.024,00");
    EXPECT_EQ(general.line("Ostrant"), "");
    EXPECT_EQ(previsional.line("Cooperativa"), "Cooperativa Financiera del Valle|1234567,00");
    // 1234567 + 3011 + the 16 in diplite. The foreign holdings of this side, 1024 and 5, are not
    // in it.
    EXPECT_EQ(previsional.line("T O T A L"), "T O T A L|1.237.594,00");
}

} // namespace
