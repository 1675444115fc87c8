// The value of state securities, and the accounts and rows derived from the balance.
#include "analyticbalance/analyticbalance.h"

#include "rows.h"
#include "workfolder.h"

namespace {

const Filing filing{"A", "0002", Date(31, 3, 2015), 0};

void addRate(Tables &tables, const char *currency, Date date, Decimal rate)
{
    add(tables,
        Row<TIPOCAMB>().set(TIPOCAMB::MonId, currency).set(TIPOCAMB::TipCamFec, date).set(TIPOCAMB::TipCamImp, rate));
}

// A folder in which the indexed unit doubled since BOND was issued and a dollar is 25.
struct Market
{
    Market()
    {
        clear<TIPOCAMB>(tables);
        clear<INSTRUME>(tables);
        // From 2 at the issue to 4 on the report date: the ratio of 2 that the values below rest
        // on. If the 0 of 2010 were taken as the latest rate, the ratio would be 0.
        addRate(tables, "UI", {1, 1, 2000}, 2);
        addRate(tables, "UI", {1, 1, 2002}, 4);
        addRate(tables, "UI", {1, 1, 2010}, 0); // counts as missing
        addRate(tables, "US", filing.reportDate, 25);
        add(tables, Row<ENTREGAS>().set(filing));
        add(tables, Row<INSTRUME>()
                        .set(INSTRUME::ItrId, "BOND")
                        .set(INSTRUME::ItrFchEmi, {1, 1, 2000})
                        .set(INSTRUME::ItrIdInsEm, 91));
    }

    WorkFolder folder;
    Tables tables{folder};
};

// The nominal is 1000, so percentages turn into tens: a price of 98 gives 980 and a coupon of 1
// gives 10. A price of 0 also sets valestcotm to N, the case in which some types go by their
// index.
Row<VALESTVD> security(const char *type, const char *valuation, Decimal price = 98)
{
    return Row<VALESTVD>()
        .set(filing)
        .set(VALESTVD::ItrId, "BOND")
        .set(VALESTVD::ValEstTIt, type)
        .set(VALESTVD::valestvalt, valuation)
        .set(VALESTVD::valestvnom, 1000)
        .set(VALESTVD::valestpres, price)
        .set(VALESTVD::valotrpres, 97)
        .set(VALESTVD::valestprea, 90)
        .set(VALESTVD::valestajuf, 3)
        .set(VALESTVD::valestajuc, 2)
        .set(VALESTVD::valestajuv, 7)
        .set(VALESTVD::valestneta, 50)
        .set(VALESTVD::valestind0, 3)
        .set(VALESTVD::valestind1, 5)
        .set(VALESTVD::valestcotm, price.isZero() ? "N" : "S")
        .set(VALESTVD::valestcupc, 1)
        .set(VALESTVD::valotrcupc, 2)
        .set(VALESTVD::valestintn, 4)
        .set(VALESTVD::bbrintdevm, 6)
        .set(VALESTVD::valesttc, 10);
}

TEST(Securities, AreValuedByTypeAndValuation)
{
    Market market;
    // BT at PM is 980, plus the coupon of 10 and valestintn of 4: 994. By its index it is 1000 × 5
    // / 3 / 2 = 833.33, from valestind1, valestind0 and the doubled unit. BEVD is multiplied by
    // that 2: 1960 + 20 + 4. BBR adds bbrintdevm and leaves the coupon out: 980 + 6. The price of
    // OHR is a factor, so 1.5 gives 1500. BIP takes valotrpres and valotrcupc: 970 and 20.
    const struct
    {
        const char *type, *valuation;
        Decimal price;
        // Value and realisation can part: LTUI at PM has a value of 0, yet its realisation is 980
        // + 10 + 4 = 994. LRM without a price does the same with its index: 833.33 + 14 = 847.33.
        const char *value, *coupon, *realisation;
    } cases[] = {
        {"BT", "PM", 98, "980.00", "10.00", "994.00"},
        {"BT", "VE", 98, "1000.00", "10.00", "1014.00"},
        {"BT", "FV", 98, "950.00", "10.00", "964.00"},
        {"BT", "PM", 0, "833.33", "10.00", "847.33"}, // by its index
        {"BEVD", "PM", 98, "1960.00", "20.00", "1984.00"},
        {"BEVD", "PM", 0, "0.00", "20.00", "24.00"},
        {"BEVD", "", 98, "1900.00", "20.00", "1924.00"},
        {"BPH", "PF", 98, "1070.00", "10.00", "1084.00"},
        {"BPH", "PM", 0, "833.33", "10.00", "847.33"},
        {"OHR", "PM", Decimal(15, 1), "1500.00", "10.00", "1514.00"},
        {"OTR", "PM", 98, "970.00", "10.00", "984.00"},
        {"OTR", "PM", 0, "833.33", "10.00", "847.33"},
        {"BIP", "PM", 98, "970.00", "20.00", "994.00"},
        {"BBR", "PM", 98, "980.00", "10.00", "986.00"},
        {"BBR", "PM", 0, "0.00", "10.00", "6.00"},
        {"LRUI", "PM", 0, "833.33", "10.00", "847.33"},
        {"LTUI", "FV", 98, "950.00", "10.00", "964.00"},
        {"LTUI", "PM", 98, "0.00", "10.00", "994.00"}, // letters are worth their price
        {"LT", "FV", 98, "0.00", "10.00", "994.00"},
        {"LT", "VE", 98, "0.00", "10.00", "1014.00"},
        {"LRM", "PM", 0, "0.00", "10.00", "847.33"},
    };
    for (const auto &test : cases) {
        const auto worth = valueOf(market.tables, security(test.type, test.valuation, test.price), "BOND");
        const std::string name = std::string(test.type) + " " + test.valuation + " " + test.price.stored(2);
        EXPECT_EQ(worth.value.stored(2), test.value) << name;
        EXPECT_EQ(worth.coupon.stored(2), test.coupon) << name;
        EXPECT_EQ(worth.realisation.stored(2), test.realisation) << name;
        // Converted at the row's own valesttc of 10, not at a rate from TIPOCAMB.
        EXPECT_EQ(worth.realisationNational, worth.realisation * 10) << name;
    }
    // BEVD needs the unit's rate on the day of issue. Without the instrument that day is unknown,
    // and the value is 0.
    EXPECT_EQ(valueOf(market.tables, security("BEVD", "PM"), "UNKNOWN").value, Amount(0));
}

TEST(Securities, OfTheMortgageBankOnceCountedWithTheirStoredValue)
{
    Market market;
    const auto national = [&](const char *company, Date date, const char *type = "BT") {
        auto row = security(type, "PM").set(Filing{"A", company, date, 0}).set(VALESTVD::valbhvvefm, 500);
        return valueOf(market.tables, row, "BOND").realisationNational.stored(0);
    };
    // For company 0002 at the end of 2002 the stored 500 replaces the price: with the coupon of
    // 10, at a rate of 10, it makes 5100, and OTR leaves the coupon out. Another company, or the
    // date in 2003, gets the usual 994 × 10. BBR keeps its 986 × 10.
    EXPECT_EQ(national("0002", {31, 12, 2002}), "5100");
    EXPECT_EQ(national("0001", {31, 12, 2002}), "9940");
    EXPECT_EQ(national("0002", {30, 3, 2003}), "9940");
    EXPECT_EQ(national("0002", {31, 12, 2002}, "BBR"), "9860");
    EXPECT_EQ(national("0002", {31, 12, 2002}, "OTR"), "5000");
}

TEST(ChapterTen, HoldsTheSecuritiesInDollars)
{
    Market market;
    Tables &tables = market.tables;
    const auto hold = [&](const char *account, const char *type, const char *valuation, const char *currency) {
        add(tables, security(type, valuation)
                        .set(VALESTVD::ImpCtaCod, account)
                        .set(VALESTVD::valestid, type)
                        .set(VALESTVD::ValEstMonI, currency));
    };
    hold("1.2.1.1.", "LT", "PM", "US");    // bonds by their account: 1000, 994
    // 1000 at valesttc 10, divided by the dollar's 25, is 400. Price and coupon, 980 + 10, make
    // 396 in the same way; the 1014 of a VE isn't used. The BBR below counts at 990 likewise,
    // without its interest.
    hold("1.2.1.1.", "BT", "VE", "VD");    // at price and coupon: 400, 396
    hold("1.2.7.", "LTUI", "PM", "US");    // bills by their type: 1000, 994
    hold("1.2.7.", "BPH", "PF", "US");     // 1000, 1084
    hold("1.2.1.1.", "BBR", "FV", "US");   // 1000, 990
    hold("1.2.1.1.1.", "BT", "PM", "US");  // nowhere
    hold("1.2.10.7.", "LRUI", "PM", "US"); // nowhere
    const auto foreign = [&](const char *type, const char *currency) {
        add(tables, Row<VALEXT3>()
                        .set(filing)
                        .set(VALEXT3::valextinid, type)
                        .set(VALEXT3::valexmonid, currency)
                        .set(VALEXT3::TipCamFec, filing.reportDate)
                        .set(VALEXT3::valexvnmo, 100)
                        .set(VALEXT3::valexvmmo, 90)
                        .set(VALEXT3::valexcapmo, 50)
                        .set(VALEXT3::valexintde, 5));
    };
    addRate(tables, "EU", filing.reportDate, 30);
    // DP counts with valexcapmo and valexintde, 50 + 5, on both sides. BO goes through national
    // currency into dollars: 100 × 30 / 25 = 120 and 90 × 30 / 25 = 108.
    foreign("DP", "US"); // 55, 55
    foreign("BO", "EU"); // 120, 108
    foreign("BO", "GB"); // no rate: nothing

    EXPECT_EQ(pcargcap(tables, filing), "");
    std::string all;
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing))
        all += line[BALANCE::ImpCtaCod] + " " + line[BALANCE::impperact].stored(0) + "|";
    // 10.1. gathers the first figures noted above and 10.2. the second: 10.1.1.1. is 1000 + 400,
    // 10.2.1.1. is 994 + 396. Parents are the sums of their children: 2400 + 2000 + 175 = 4575,
    // and with the 4621 of 10.2. that makes 9196.
    EXPECT_EQ(all, "10. 9196|10.1. 4575|10.1.1. 2400|10.1.1.1. 1400|10.1.1.2. 1000|10.1.2. 2000|10.1.2.1. 1000|"
                   "10.1.2.2. 1000|10.1.2.3. 0|10.1.3. 175|10.2. 4621|10.2.1. 2384|10.2.1.1. 1390|10.2.1.2. 994|"
                   "10.2.2. 2074|10.2.2.1. 1084|10.2.2.2. 990|10.2.2.3. 0|10.2.3. 163|");

    // Without the dollar's rate the reason is returned, and 10. keeps the 9196 of the earlier run
    // instead of falling to 0.
    clear<TIPOCAMB>(tables);
    EXPECT_TRUE(pcargcap(tables, filing).starts_with("No está disponible el tipo de cambio del dólar"));
    EXPECT_EQ((*tables.find(BALANCE::ibalanc2, filing, "10."))[BALANCE::impperact], Amount(9196));
}

TEST(ReadjustableUnits, AnAccountGetsItsDetailRowOnce)
{
    Market market;
    Tables &tables = market.tables;
    // Rows are made by exact code: both versions of 2.2.10. get one, and 2.2.10.1. gets none
    // although its code begins alike.
    const Account first{"2.2.10.", {1, 1, 1996}}, second{"2.2.10.", {1, 1, 2003}}, below{"2.2.10.1.", {1, 1, 1996}};
    for (const Account &account : {first, second, below})
        add(tables, paltabal(tables, filing, account, 0, 0));
    pactporc(tables, filing, {{first.code, 100}});
    // There is no rate for UR yet, so no row is made, not even one of 0. A later call can still
    // make it.
    pcargcta(tables, filing, first.code);
    EXPECT_FALSE(tables.find(CTAXMONE::ictaxmon, filing)); // no rate yet
    addRate(tables, "UR", filing.reportDate, 3);
    pcargcta(tables, filing, first.code);
    // The rows now hold 100 / 3 = 33.33. With an amount of 200 the next call finds them and leaves
    // them alone; 66.67 would mean that they were written again.
    pactporc(tables, filing, {{first.code, 200}});
    pcargcta(tables, filing, first.code);
    std::string all;
    for (const auto &row : tables.rows(CTAXMONE::ictaxmon, filing))
        all += row[CTAXMONE::ImpCtaCod] + row[CTAXMONE::ImpCtaFecD].shown() + " " + row[CTAXMONE::cxmmonid] + " " +
               row[CTAXMONE::cxmimpmo].stored(2) + " " + row[CTAXMONE::TipCamFec].shown() + "|";
    EXPECT_EQ(all, "2.2.10.01/01/1996 UR 33.33 31/03/2015|2.2.10.01/01/2003 UR 33.33 31/03/2015|");
}

} // namespace
