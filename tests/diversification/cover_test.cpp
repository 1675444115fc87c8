// What the investments may cover, and how that balances with the obligations.
#include "diversification/diversification.h"
#include "diversification/invested.h"
#include "workfolder.h"

namespace {

// Checks the sums of what covers the obligations, in two ways. Some tests store a filing, let
// pactiii2() work out its row and read that back; others hand plain figures to computableLines()
// or coverBalance() and need no tables. With the powers of two that fill() stores, a column shows
// by its sum which sources the date of the filing lets in.
class Computable : public testing::Test
{
protected:
    Invested at(Date reportDate) { return {tables, {"A", "0001", reportDate, 0}}; }

    Row<III2> stored(const Filing &filing)
    {
        // The row is worked out anew at each call, so a test may change the sources and ask again.
        // value() throws if no row was stored.
        pactiii2(tables, filing);
        return tables.find(III2::iiii2, filing).value();
    }

    const WorkFolder folder;
    Tables tables{folder};
};

TEST_F(Computable, EachRegimeCountsItsOwnSources)
{
    // 3011: the sources that count for either side at all the dates below.
    constexpr int always = 1 + 2 + 64 + 128 + 256 + 512 + 2048;
    const struct
    {
        // The dates stand on both sides of a change. Between April and June 2003 the typed foreign
        // parts 8, 16 and 32 give way to the detailed 1024; on 1 July 2011 the 4096 drops out and
        // the 4 comes in.
        Date date;
        int mathematical, any, previsional;
    } cases[] = {
        {{31, 3, 2003}, 4096 + 32, always + 8 + 16, always},
        {{30, 4, 2003}, 4096 + 32, always + 8 + 16, always},
        {{30, 6, 2003}, 4096, always + 1024, always},
        {{30, 6, 2011}, 4096, always + 1024, always},
        {{1, 7, 2011}, 0, always + 1024 + 4, always + 1024 + 4 + 8},
    };
    for (const auto &is : cases) {
        SCOPED_TRACE(is.date.shown());
        Invested held = at(is.date);
        held.fill();
        const Row<III2> row = stored(held.filing);
        EXPECT_EQ(row[III2::iii2col1], 8192);
        EXPECT_EQ(row[III2::iii2col3], is.mathematical);
        EXPECT_EQ(row[III2::iii2col6], is.any);
        EXPECT_EQ(row[III2::iii2col8], is.previsional);
        const ColumnTotals printed = totalsOf(computableLines(diversificationOf(tables, held.filing), {}));
        // The stored row has the 8192 at every date, but the printed lines have it from
        // laterCategories on.
        EXPECT_EQ(printed[covers::UnexpiredRisks], is.date < laterCategories ? 0 : 8192);
    }
}

TEST_F(Computable, WithoutTheRowNothingCountsAndALaterRunMendsThat)
{
    Invested held = at({31, 3, 2015});
    held.account("15.2.", 5);
    held.account("15.7.", 100, {1, 1, 1996});
    // The same account with a later start date. This version counts and the 100 of the older one
    // does not: 5 + 2 = 7.
    held.account("15.7.", 2, {1, 10, 2002});
    EXPECT_EQ(stored(held.filing)[III2::iii2col2], 0);
    // A row without amounts is enough: what matters is that it exists.
    held.typed({});
    EXPECT_EQ(stored(held.filing)[III2::iii2col2], 7);
}

TEST(RealEstate, CoversTheReserveFirstAndThenTheMinimumCapital)
{
    const struct
    {
        // The advances come first, so with 30 the reserve of 100 has room for 70. Of 80 held, 70
        // go there and 10 to the capital; of 500, no more than 40 reach the capital. Advances of
        // 130 leave no room, and a negative holding covers nothing.
        int held, advances, reserve, capital;
    } cases[] = {{50, 30, 50, 0}, {80, 30, 70, 10}, {500, 30, 70, 40}, {50, 130, 0, 40}, {-5, 30, 0, 0}};
    for (const auto &is : cases) {
        const Diversification figures{{31, 3, 2015}, true, {.realEstate = is.held}, {}, {0, 0, is.advances}};
        const ColumnTotals totals = totalsOf(computableLines(figures, {.mathematical = 100, .minimumCapital = 40}));
        EXPECT_EQ(totals[covers::Mathematical], is.advances + is.reserve) << is.held;
        EXPECT_EQ(totals[covers::Capital], is.capital) << is.held;
    }
}

TEST_F(Computable, OnlyWhatIsOwedToReinsurersBeyondTheirDepositsIsAnObligation)
{
    for (const int owed : {100, 140}) {
        // 100 gives the year 2010 and 140 gives 2014, so the two rounds have separate filings.
        Invested held = at({31, 3, 2000 + owed / 10});
        held.account("2.1.3.1.", owed);
        held.account("1.3.4.3.1.", 120);
        held.account("15.6.", 3);
        held.account("2.1.1.1.", 1000);
        held.account("2.1.1.1.", 2000, {1, 1, 2000});
        // Against deposits of 120, a debt of 100 counts as 0 and one of 140 as 20. Both versions
        // of "2.1.1.1." are added and the 3 is taken off: 3000 + 20 - 3 = 3017.
        EXPECT_EQ(obligationsOf(tables, held.filing).others, owed == 100 ? 2997 : 3017);
    }
}

TEST(CoverBalance, SurplusesServeOnlyWhereTheyMay)
{
    const auto ceded = [](int overClaims, int due) {
        return coverBalance({.dueFromReinsurers = due}, {150, overClaims}).cededPremiums.assets;
    };
    // The surplus of 80 helps up to the 50 that are due: 150 + 50. A due of -10 lowers the assets
    // to 140, but not where there is no surplus to lend.
    EXPECT_EQ(ceded(80, 50), 200);
    EXPECT_EQ(ceded(80, -10), 140);
    EXPECT_EQ(ceded(0, -10), 150);

    // The 100 pays the 30 and the 20, and the 50 left over goes to the capital of 70, which stays
    // 20 short. The 500 does not help there, nor does it fill the previsional gap of 4 - 9.
    const CoverBalance is =
        coverBalance({.unexpiredRisks = 30, .mathematical = 20, .previsional = 9, .minimumCapital = 70},
                     {0, 0, 0, 500, 0, 100, 600, 4, 0});
    EXPECT_EQ(is.acceptedRisks.final, 0);
    EXPECT_EQ(is.nonPrevisionalSurplus.partial, 50);
    EXPECT_EQ(is.nonPrevisionalSurplus.final, 0);
    EXPECT_EQ(is.previsional.final, -5);
    EXPECT_EQ(is.remainingCapital.owed, 70);
    EXPECT_EQ(is.remainingCapital.final, -20);
}

TEST_F(Computable, TheCheckNeverSeemsToKnowTheLimits)
{
    Invested held = at({31, 3, 2015});
    // A single negative bond is meant to give two errors below, one for its own amount and one for
    // the sum that it enters.
    held.detail(holding::bonds, "N", 40, -1);
    const auto found = [&](Side side) {
        // 32 characters are enough to tell the findings apart, and the bars show their order and
        // number. The warning has to close the list for both sides.
        std::string all;
        for (const Finding &finding : checkDiversification(tables, held.filing, side))
            all += finding.text.substr(0, 32) + "|";
        return all;
    };
    EXPECT_EQ(found(Side::Previsional), "ERROR: debe ingresar datos en Di|ADVERTENCIA: El sistema no contr|");
    held.typed({});
    EXPECT_EQ(found(Side::NonPrevisional),
              "ERROR: Importe negativo en (B) V|ERROR: Importe negativo en Oblig|ADVERTENCIA: El sistema no contr|");
}

} // namespace
