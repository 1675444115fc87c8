/*
 * Checks the adjusted amounts of premium and claim months, the quarter in which months can be
 * entered, and the reading of a filing's stored months. The amounts are chosen so that rounding
 * before or after adding gives different cents.
 */
#include "solvency/months.h"

#include "rows.h"
#include "workfolder.h"

TEST(SolvencyMonths, TheNetIsAdjustedAsAWhole)
{
    const PremiumMonth premiums{{2015, 1, {1234567, 6}}, {211, 2}, {54, 2}};
    EXPECT_EQ(premiums.adjustedPremiums(), Amount(260, 2));
    EXPECT_EQ(premiums.adjustedAnnulments(), Amount(67, 2));
    // 2.11 - 0.54 = 1.57, times 1.234567 is 1.938, hence 1.94. Subtracting the two rounded amounts
    // would give 1.93.
    EXPECT_EQ(premiums.adjustedNet(), Amount(194, 2));

    const ClaimMonth claims{{2015, 1, {1234567, 6}}, {100010, 2}, {20005, 2}, {5, 2}, 0};
    // 1000.10 + 200.05 - 0.05 = 1200.10, which becomes 1481.60; rounding each part first would end
    // in 1481.61.
    EXPECT_EQ(claims.adjustedNet(), Amount(148160, 2));
    const ClaimMonth cents{{2015, 1, {13, 1}}, {2, 2}, 0, 0, {1, 2}};
    // 0.026 rounds to 0.03 and 0.013 to 0.01.
    EXPECT_EQ(cents.adjustedRetained(), Amount(2, 2)); // the difference of two rounded amounts
}

TEST(SolvencyMonths, OnlyTheReportQuarterIsOpen)
{
    const Filing april{"A", "0001", Date(30, 4, 2014)};
    // Months 0 and 13 are tried too, as the month may be whatever was typed.
    for (int month = 0; month <= 13; ++month) {
        EXPECT_EQ(inReportQuarter(april, 2014, month), month >= 4 && month <= 6) << month;
        EXPECT_FALSE(inReportQuarter(april, 2013, month));
    }
}

TEST(SolvencyMonths, ThoseOfOneFilingAndTypeInOrder)
{
    const WorkFolder folder;
    Tables tables(folder);
    const Filing filing{"A", "0001", Date(31, 3, 2015)}, earlier{"A", "0001", Date(31, 12, 2014)};
    const auto enter = [&](const Filing &of, std::string_view type, int year, int month) {
        auto line = Row<SOLVPRI1>().set(of).set(SOLVPRI1::SolvPriTip, type);
        add(tables, line.set(SOLVPRI1::SolvPriAni, year).set(SOLVPRI1::SolvPriMes, month));
    };
    // Entered out of order, with one row of another type and one of another filing that must both
    // stay out.
    enter(filing, "G", 2015, 3);
    enter(filing, "V", 2015, 2);
    enter(earlier, "G", 2014, 11);
    enter(filing, "G", 2014, 12);

    const auto months = premiumMonths(tables, filing, "G");
    ASSERT_EQ(months.size(), 2u);
    EXPECT_EQ(months[0].month, 12);
    EXPECT_GT(months[0].coefficient, 1);
    EXPECT_EQ(months[1].coefficient, 1);
}
