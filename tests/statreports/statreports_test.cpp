// What chapters IV and V print for a filing.
#include "analyticbalance/analyticbalance.h"
#include "capitalreports/capitalreports.h"
#include "report/printed.h"
#include "setup/setup.h"
#include "statements/sample.h"
#include "statreports/statreports.h"

#include <algorithm>

namespace {

// Each test fills the tables of Sample, runs a report into output and looks up printed lines by a
// text in them, their cells joined by bars. Pages count from 0 in that lookup.
class Statistics : public testing::Test, protected Sample
{
protected:
    Printed output;

    // Reads the filing at the time of the call, so a test can change its report date between two
    // reports.
    template <class Report> void print(Report report) { report(tables, output, filing); }
    // Stamps the row with the current filing before inserting it. A failed assertion here leaves
    // only this helper; the test itself goes on.
    template <class Table> void add(Row<Table> row) { ASSERT_EQ(tables.insert(row.set(filing)), Outcome::Done); }
    std::size_t pages() const { return output.documents.back().pages.size(); }
};

// The last cell of each report's totals must equal the balance line that the same results roll up
// to, under the accounts of either date.
TEST_F(Statistics, TheResultsByBranchLeaveNoAccountOutAndCountNoneTwice)
{
    for (const Date date : {Date(30, 6, 2003), Date(31, 3, 2015)}) { // the reserves' accounts change in between
        filing.reportDate = date;
        piniciar(tables, filing);
        parmarba(tables, filing);
        pverctas(tables, filing);
        auto lines = shownLines(tables, filing);
        for (int i = 0; BalanceLine & line : lines)
            line.amount = (++i, i * i);
        // Sums the lines in place before they are stored, so the amounts compared below are the
        // rolled-up ones.
        rollUp(lines);
        storeAmounts(tables, filing, lines);

        for (const auto &[report, code] : {std::pair(&piv1, "4.1.1."), {piv3, "4.1.2."}, {piv5, "4.1.3."}}) {
            const auto line = std::ranges::find(lines, code, [](const auto &each) { return each.account.code; });
            ASSERT_NE(line, lines.end());
            // Page numbers run on in output, so this makes the 2 expected below the report's own
            // count.
            output.lastPage = 0;
            print(report);
            const std::string totals = output.line("TOTALES");
            EXPECT_EQ(totals.substr(totals.rfind('|') + 1), line->amount.shown(2)) << code << date.shown();
            EXPECT_EQ(output.lastPage, 2);
        }
    }
}

// A code must match whole: 6.1.12. adds its 7 to the totals but not to the row of 6.1.1., and
// 9.10. fills the tenth column, not the first.
TEST_F(Statistics, GridsTakeTheLatestVersionOfExactlyTheirCodes)
{
    balance("6.1.1.", "100");
    balance("6.1.12.", "7");
    balance("6.2.1.", "1000", "", Date(1, 1, 2012));
    // The older version is entered last, so taking whichever row came last would give 5 instead of
    // 1.000.
    balance("6.2.1.", "5", "", Date(1, 1, 2010));
    balance("6.3.1.", "-25");
    balance("6.4.1.", "3");
    print(riv6);
    // The third and fourth columns print with the sign turned, but the result adds the balances as
    // stored: 100 + 1.000 - 25 + 3 = 1.078.
    EXPECT_EQ(output.line("Incendio"), "Incendio|100|1.000|25|-3|1.078");
    EXPECT_EQ(output.line("Vida"), "");
    EXPECT_EQ(output.line("TOTALES"), "TOTALES|107|1.000|25|-3|1.085");

    balance("7.1.", "9.5");
    balance("7.3.2.3.", "-4");
    print(riv7);
    EXPECT_EQ(output.line("- COLECTIVO"), "- COLECTIVO PREVISIONAL|0|0|4|0|-4");
    // The total is the account 7.1. itself, 9.5 rounded to 10, and not a sum of the rows: the 4
    // above is missing from it.
    EXPECT_EQ(output.line("TOTAL GENERAL"), "TOTAL GENERAL|10|0|0|0|10");
    EXPECT_EQ(output.line("GRUPALES"), "GRUPALES");

    balance("9.1.", "1");
    balance("9.10.", "10");
    print(piv9);
    EXPECT_EQ(output.line("TOTAL GENERAL"), "TOTAL GENERAL|1,00|0,00|0,00|0,00|0,00|0,00|0,00|0,00|0,00|10,00");
}

// Branch 8 could appear both among the branches and in the closing row. It must print only as
// VIDA: 100 + 20 = 120, less 30, with the totals equal to that row.
TEST_F(Statistics, TheReservesCountLifeOnceAndLast)
{
    tables.save(tables.find(RAMAS::iramas, 8)->set(RAMAS::ramseggen, "S"));
    balance("2.2.1.1.8.", "100");
    balance("2.2.2.1.8.", "20");
    balance("2.2.2.2.8.", "-30");
    print(rii1i);
    EXPECT_EQ(output.line("Vida"), "");
    EXPECT_EQ(output.line("VIDA"), "VIDA|120,00|30,00|90,00");
    EXPECT_EQ(output.line("TOTALES"), "TOTALES|120,00|30,00|90,00");
}

// Without accounts there is no document at all. With them, a block that doesn't fit moves whole to
// the next page, and the accounts from CTCTERA start a page of their own.
TEST_F(Statistics, ReinsuranceAccountsAreBlocksThatStayWhole)
{
    print(riv2);
    EXPECT_TRUE(output.documents.empty());

    auto ceded = Row<CTACTERP>().set(CTACTERP::ccrpmonid, "VD").set(CTACTERP::ccrptcfch, filing.reportDate);
    ceded.set(CTACTERP::ccrpsdo, 100).set(CTACTERP::ccrpdep, 20).set(CTACTERP::ccrpinc, -3);
    ceded.set(CTACTERP::ccrpreaid, "9999").set(CTACTERP::ccrpregant, "N").set(CTACTERP::ccrpafepre, "S");
    ceded.set(CTACTERP::ccrpcorrid, "9999").set(CTACTERP::calcod, "ZZ").set(CTACTERP::ccrpcalfec, Date(2, 1, 2014));
    for (const char *name : {"Alfa", "Beta", "Gamma"})
        add(ceded.set(CTACTERP::ccrpreanor, name));
    Row<CTACTER1> other;
    // After the loop ceded still holds the last name, so the like-named fields tie this adjustment
    // to Gamma, and its total becomes 97 + 1.000.
    other.takeLike(ceded);
    add(other.set(CTACTER1::ccrpotdes, "Ajuste").set(CTACTER1::ccrpotimp, 1000));
    add(Row<CTCTERA>().set(CTCTERA::ccraempced, "Cedente").set(CTCTERA::ccradep, 7));
    print(riv2);
    ASSERT_EQ(pages(), 3);
    EXPECT_EQ(output.line("No ingresó"), "No ingresó nombre del corredor no registrado");
    EXPECT_EQ(output.line("Alfa"), "Alfa (no reg.)|(Previsional)");
    EXPECT_EQ(output.line("No cumple"), "No cumple con el régimen normativo actual, dispuesto por la Circular 5906");
    EXPECT_EQ(output.line("Calificación"), "Calificación: ZZ  02/01/14");
    // The balance of 100 and the -3; the deposit of 20 is not part of it.
    EXPECT_EQ(output.line("97,00"), "97,00|$ 97,00");
    EXPECT_EQ(output.line("Gamma", 1), "Gamma (no reg.)|(Previsional)");
    EXPECT_EQ(output.line("Ajuste", 1), "Ajuste|1.000,00");
    EXPECT_EQ(output.line("1.097,00", 1), "1.097,00|$ 1.097,00");
    EXPECT_EQ(output.line("Cta. Cte.", 2), "Cta. Cte. Reaseguros Activos");
    EXPECT_EQ(output.line("7,00", 2), "7,00|$ 0,00"); // no rate
}

// The row belongs to February, so the report for the filing's own date finds nothing, and naming
// the month prints it. The difference is 5 - 8.
TEST_F(Statistics, TheCoverageStateIsThatOfOneMonth)
{
    const Date month(28, 2, 2015);
    add(Row<ESTCOB>()
            .set(ESTCOB::estcobfec, month)
            .set(ESTCOB::estcob11, 5)
            .set(ESTCOB::estsub22, 8)
            .set(ESTCOB::estcobjte, 1200));
    print(riv4AtReportDate);
    EXPECT_TRUE(output.documents.empty());
    riv4(tables, output, filing, month);
    EXPECT_EQ(output.line("Información"), "Información al:|28/02/2015");
    EXPECT_EQ(output.line("DIFRERENCIA"), "DIFRERENCIA   ( 1 - 2 )|-3,00");
    EXPECT_TRUE(output.line("(d)").ends_with("|-1200"));
}

TEST_F(Statistics, CountriesFollowTheHomeCountry)
{
    // The year is that of the account's version, not of the report.
    const auto enter = [&](const char *country, const char *account, int amount, int year = 1996) {
        auto row = Row<PRYSIXPA>().set(PRYSIXPA::ImpCtaCod, account).set(PRYSIXPA::ImpCtaFecD, Date(1, 1, year));
        add(row.set(PRYSIXPA::pyspaicod, country).set(PRYSIXPA::pysimp, amount));
    };
    enter("DE", "8.2.1.", 20, 2000);
    // An older version of the same account, which must neither replace nor add to the 20.
    enter("DE", "8.2.1.", 999);
    enter("VD", "8.1.2.", -3);
    // A code that is no country is left out of the totals, and a country with only zeros, like the
    // next one, gets no row.
    enter("??", "8.1.1.", 999);
    enter("CH", "8.1.1.", 0);
    print(riv8);
    EXPECT_EQ(output.line("TOTAL EXTRANJERO"), "TOTAL EXTRANJERO|0,00|0,00|20,00|0,00");
    EXPECT_EQ(output.line("TOTALES"), "TOTALES|0,00|-3,00|20,00|0,00");
    // The first line with a 0,00 is that of the home country, which therefore heads the list. Its
    // -3 counts in the totals but not as foreign.
    EXPECT_EQ(output.line("0,00"), "Valdoria|0,00|-3,00|0,00|0,00");
    EXPECT_EQ(output.line("Suiza"), "");
    EXPECT_EQ(output.line("Empresa:"), "Empresa:"); // nothing was delivered
}

// Years are entered newest first. Both columns add up over them: 2 by 1.500 is 3.000 and 2 by
// 99999 is 199998.
TEST_F(Statistics, VehicleClaimsAddUpTheirYears)
{
    add(Row<TRANSFER>().set(TRANSFER::sivdvehvig, 12000).set(TRANSFER::sivrvehvig, 13000));
    for (const int year : {2015, 2014})
        add(Row<SINIESTV>()
                .set(SINIESTV::sivanio, year)
                .set(SINIESTV::sivdsinpim, 1500)
                .set(SINIESTV::sivrsinres, 99999));
    print(riv10);
    EXPECT_EQ(output.line("2014"), "2014|1.500,00|0|0,00|0,00|0|0,00|0|0,00|0,00|99999");
    EXPECT_EQ(output.line("TOTALES"), "TOTALES|3.000,00|0|0,00|0,00|0|0,00|0|0,00|0,00|199998");
    EXPECT_EQ(output.line("Vehículos vig"), "Vehículos vigentes al cierre |12000|Vehículos vigentes al cierre |13000");

    // Twenty more years make 22, so 2014 is the last on the first page and 2015 goes over to the
    // second.
    for (int year = 1994; year < 2014; ++year)
        add(Row<SINIESTV>().set(SINIESTV::sivanio, year));
    print(riv10);
    EXPECT_NE(output.line("2014"), ""); // a page takes 21
    EXPECT_NE(output.line("2015", 1), "");
}

// The first date adds VALEXT to the account's 1: 11 and 12. The second adds the deposit's 20 + 3
// from VALEXTR, not its 999. The third uses balances alone: 1 + 30.
TEST_F(Statistics, ForeignSecuritiesComeFromTheTableOfTheirTime)
{
    const std::pair<Date, std::string> cases[] = {
        {Date(31, 3, 2002), "11,00|12,00"}, {Date(30, 6, 2002), "24,00|23,00"}, {Date(30, 6, 2003), "31,00|0,00"}};
    for (const auto &[date, expected] : cases) {
        filing.reportDate = date;
        // Entered again on each round, because the rows belong to the filing at its new date.
        balance("10.1.1.", "1");
        balance("10.1.1.1.", "1");
        balance("10.1.3.", "30");
        add(Row<VALEXT>().set(VALEXT::valextmoni, "US").set(VALEXT::valextvnmo, 10).set(VALEXT::valextvmmo, 12));
        auto deposit = Row<VALEXTR>().set(VALEXTR::valexmonid, "US").set(VALEXTR::valextinid, "DP");
        add(deposit.set(VALEXTR::valexcapmo, 20).set(VALEXTR::valexintde, 3).set(VALEXTR::valexvnmo, 999));
        print(pv1xfech);
        EXPECT_EQ(output.line("TOTALES"), "TOTALES|" + expected) << date.shown();
        EXPECT_EQ(output.line("Gobierno"), "Gobierno Central|1,00|0,00");
    }
}

// A parent shows its own stored 5, not the sum of its children, and a negative balance keeps its
// sign.
TEST_F(Statistics, NonResidentsShowTheirAccountsAsStored)
{
    balance("11.1.", "5", "nota");
    balance("11.1.1.", "-2");
    balance("12.5.3.", "8");
    print(rv2);
    EXPECT_EQ(output.line("ACTIVO"), "ACTIVO|5,00");
    EXPECT_EQ(output.line("Créditos de"), "Créditos de Seguros|-2,00");
    print(rv3versi);
    EXPECT_EQ(output.line("Gastos de Adm"), "Gastos de Administración y Ventas|8,00");
    // Numbering continues from the first report into the second.
    EXPECT_EQ(output.lastPage, 2);
}

} // namespace
