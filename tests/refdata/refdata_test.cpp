// Exchange rates and adjustment coefficients.
#include "refdata/refdata.h"

#include "rows.h"
#include "workfolder.h"

namespace {

void addIndex(Tables &tables, int series, int year, int month, Decimal value)
{
    add(tables, Row<COEFICIE>()
                    .set(COEFICIE::coeftpo, series)
                    .set(COEFICIE::coefanio, year)
                    .set(COEFICIE::coefmes, month)
                    .set(COEFICIE::coefval, value));
}

void addRate(Tables &tables, const char *currency, Date date, Decimal rate)
{
    add(tables,
        Row<TIPOCAMB>().set(TIPOCAMB::MonId, currency).set(TIPOCAMB::TipCamFec, date).set(TIPOCAMB::TipCamImp, rate));
}

TEST(ReferenceData, OldAmountsAreCarriedToTheReportMonthByTheSeriesInForce)
{
    const WorkFolder folder;
    Tables tables(folder);
    clear<COEFICIE>(tables);
    // Series 2 and 4 each begin in a December for which the series before it also has a value.
    // Those shared months, 12/2002 and 12/2012, are where one series can be linked to the next.
    addIndex(tables, 1, 2002, 11, 90);
    addIndex(tables, 1, 2002, 12, 100);
    addIndex(tables, 2, 2002, 12, 200);
    addIndex(tables, 2, 2003, 3, 210);
    addIndex(tables, 2, 2012, 12, 300);
    addIndex(tables, 4, 2012, 12, 110);
    addIndex(tables, 4, 2013, 3, 121);
    // Each factor is the index of the report month divided by that of the starting month. From
    // 12/2002 to 3/2003 that is 210 / 200 = 1.05. From 11/2002 it takes two steps, 100 / 90 in
    // series 1 and then 210 / 200 in series 2, which gives 1.166667. A month out of range, or a
    // report month without an index such as 6/2013, gives zero instead of an error.
    const struct
    {
        Date report;
        int month, year;
        const char *factor;
    } cases[] = {
        {{31, 12, 2002}, 11, 2002, "1.111111"},                                        // the old series
        {{31, 3, 2003}, 12, 2002, "1.050000"},  {{31, 3, 2003}, 11, 2002, "1.166667"}, // both, linked in December 2002
        {{31, 12, 2012}, 3, 2003, "1.428571"},  {{31, 3, 2013}, 12, 2012, "1.100000"},
        {{31, 3, 2013}, 3, 2013, "1.000000"},   {{31, 3, 2013}, 11, 2002, "0.000000"}, // before the series begins
        {{31, 3, 2013}, 0, 2013, "0.000000"},   {{31, 3, 2013}, 123, 2012, "0.000000"},
        {{30, 6, 2013}, 3, 2013, "0.000000"},
    };
    // The factors are compared as text with six decimals, so the rounding is tested too: 300 / 210
    // has to come out as 1.428571.
    for (const auto &test : cases)
        EXPECT_EQ(pvarcoef(tables, test.report, test.month, test.year).stored(6), test.factor)
            << test.report.shown() << " from " << test.month << "/" << test.year;
}

TEST(ReferenceData, ARateCountsAtItsOwnDateOnlyAndTheIndexedUnitUntilTheNextQuote)
{
    const WorkFolder folder;
    Tables tables(folder);
    // The folder comes with rates of its own, which would otherwise answer for the dates below.
    clear<TIPOCAMB>(tables);
    addRate(tables, "US", {31, 3, 2015}, Decimal(2550, 2));
    addRate(tables, "EU", {31, 3, 2015}, 0);
    addRate(tables, "UI", {31, 3, 2015}, 3);
    addRate(tables, "UI", {30, 6, 2015}, 4);
    // Decimal(2550, 2) is 25.50. The day after the quote already gives zero, a rate stored as zero
    // stays zero, and "VD" gives 1 although the table has no row for it.
    EXPECT_EQ(exchangeRate(tables, "US", {31, 3, 2015}), Decimal(2550, 2));
    EXPECT_EQ(exchangeRate(tables, "US", {1, 4, 2015}), Decimal(0));
    EXPECT_EQ(exchangeRate(tables, "EU", {31, 3, 2015}), Decimal(0));
    EXPECT_EQ(exchangeRate(tables, "VD", {31, 3, 2015}), Decimal(1));
    // Unlike exchangeRate, pcotizac carries a quote forward: 3 still holds on 29 June, the day
    // before the next one, and 4 holds long after it. A date before the first quote and an empty
    // date both give zero.
    EXPECT_EQ(pcotizac(tables, {30, 3, 2015}), Decimal(0));
    EXPECT_EQ(pcotizac(tables, {29, 6, 2015}), Decimal(3));
    EXPECT_EQ(pcotizac(tables, {31, 12, 2015}), Decimal(4));
    EXPECT_EQ(pcotizac(tables, {}), Decimal(0));
}

TEST(ReferenceData, AChangedRateReachesTheInvestmentsOfTheFilingInForceAndCannotBeDeleted)
{
    const WorkFolder folder;
    Tables tables(folder);
    const Date date(31, 3, 2015);
    // This has to come before the rows below are added, while nothing uses the rate yet.
    EXPECT_EQ(rateInUse(tables, "US", date), "");
    // Both companies get the same investment, so the rate of "0001", still zero at the end, shows
    // that the change stays within one filing.
    for (const char *company : {"0001", "0002"}) {
        add(tables, Row<PARAME>().set(Filing{"A", company, date, 0}));
        add(tables, Row<VALEMPU>()
                        .set(Filing{"A", company, date, 0})
                        .set(VALEMPU::ValEmpMonI, "US")
                        .set(VALEMPU::TipCamFec, date)
                        .set(VALEMPU::AccVrMO, Decimal(10001, 2))
                        .set(VALEMPU::ValEmpVrMN, 7)); // entered without an amount in its currency
    }
    const Filing filing{"A", "0002", date, 0};
    add(tables, Row<VALIIF>()
                    .set(filing)
                    .set(VALIIF::valiifmoni, "US")
                    .set(VALIIF::TipCamFec, date)
                    .set(VALIIF::valiifvrmo, 2));
    add(tables, Row<CUOTAPAR>()
                    .set(filing)
                    .set(CUOTAPAR::cfimonid, "US")
                    .set(CUOTAPAR::TipCamFec, date)
                    .set(CUOTAPAR::cfiimpmo, 3));
    add(tables, Row<VALINMOB>()
                    .set(filing)
                    .set(VALINMOB::valinmmoni, "US")
                    .set(VALINMOB::TipCamFec, date)
                    .set(VALINMOB::valinmresm, 4));
    // The "EU" row is the control: a change of the "US" rate must leave it at zero.
    for (const char *currency : {"EU", "US"})
        add(tables, Row<VALESTVD>().set(filing).set(VALESTVD::valestid, currency).set(VALESTVD::ValEstMonI, currency));
    // The rate is one that the folder brings along, which is why this test does not clear the
    // table.
    auto rate = *tables.find(TIPOCAMB::itipocam, "US", date);
    tables.save(rate.set(TIPOCAMB::TipCamImp, Decimal(30005, 3)));
    // The call names only the currency and the date, so the new rate has to be saved before it.
    qzu86(tables, "US", date);

    const auto share = [&](const char *company) {
        return *tables.find(VALEMPU::ivalempu, Filing{"A", company, date, 0});
    };
    EXPECT_EQ(share("0002")[VALEMPU::TipCamImp], Decimal(30005, 3));
    // 100.01 at 30.005 is 3000.80005, stored as 3000.80. Below, 3 at the same rate is 90.015 and
    // becomes 90.02, so a half is rounded up.
    EXPECT_EQ(share("0002")[VALEMPU::AccVRMN], Decimal(300080, 2));
    EXPECT_EQ(share("0002")[VALEMPU::ValEmpVrMN], Decimal(7));
    EXPECT_EQ(share("0001")[VALEMPU::TipCamImp], Decimal(0));
    EXPECT_EQ(tables.find(VALIIF::ivaliif, filing).value()[VALIIF::valiifvrmn], Decimal(6001, 2));
    EXPECT_EQ(tables.find(CUOTAPAR::icuotapa, filing).value()[CUOTAPAR::cfiimpmn], Decimal(9002, 2));
    EXPECT_EQ(tables.find(VALINMOB::ivalinmo, filing).value()[VALINMOB::valinmres], Decimal(12002, 2));
    EXPECT_EQ(tables.find(VALESTVD::ivalest4, "US").value()[VALESTVD::valesttc], Decimal(30005, 3));
    EXPECT_EQ(tables.find(VALESTVD::ivalest4, "EU").value()[VALESTVD::valesttc], Decimal(0));
    // Four tables now hold this currency and date, but the refusal names just one of them.
    EXPECT_EQ(rateInUse(tables, "US", date), "Eliminacion invalida, hay informacion en ValInmo1 ");
}

} // namespace
