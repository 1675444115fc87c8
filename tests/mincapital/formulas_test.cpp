// The rule of the minimum capital, without tables.
#include "mincapital/formulas.h"

#include <gtest/gtest.h>

namespace {

// Compares figures as text rounded to cents. The tests fill the structures of the rule with
// literal numbers, from the single margins by premiums, claims and mathematical reserve up to the
// capital that combines them, and so need no window or file.
std::string cents(const Fraction &figure)
{
    return figure.rounded(2).stored(2);
}

TEST(CapitalFormulas, TheLowerRateBeginsBeyondTheLimit)
{
    // Premiums of 10,000,000 at 18% give 1,800,000. Claims cover three years: 21,000,000 / 3 =
    // 7,000,000, at 26% 1,820,000. Both stand exactly at their limits; beyond them the rates are
    // 16% and 23%, so 2,000,000 more gives 320,000 and 3,000,000 more gives 690,000.
    SolvencyMargin margin{1'000'000, 10'000'000, 21'000'000, 0, 0, {}};
    EXPECT_EQ(cents(margin.total1().total()), "1800000.00");
    EXPECT_EQ(cents(margin.total4().total()), "1820000.00");
    margin.premiums = 12'000'000;
    margin.claims = 30'000'000;
    EXPECT_EQ(cents(margin.total1().excess), "320000.00");
    EXPECT_EQ(cents(margin.total4().excess), "690000.00");
    // (1,820,000 + 690,000) / 2, as without claim sums half is retained.
    EXPECT_EQ(cents(margin.margin()), "1255000.00"); // by claims, which give more
}

TEST(CapitalFormulas, ReinsuranceTakesOffHalfAtMost)
{
    // Paid and ceded. The retained share is 1 − ceded / paid but at least a half, which also
    // serves when nothing was paid. A negative cession raises it above one: 110 / 100 of the
    // amount.
    const std::pair<ClaimSums, const char *> cases[] = {
        {{0, 10}, "450000000000.00"},    {{100, 150}, "450000000000.00"}, {{100, 50}, "450000000000.00"},
        {{100, -10}, "990000000000.00"}, {{3, 1}, "600000000000.00"}, // a third cut to decimals would show here
    };
    for (const auto &[sums, retained] : cases)
        EXPECT_EQ(cents(sums.retained(Amount(900'000'000'000, 0))), retained);
}

TEST(CapitalFormulas, LifeWithMathematicalReserve)
{
    // First case: 4% of 200,000 is 8,000, of which at least 85% counts, as only 75% is retained:
    // 6,800. Then 0.3% of 1,000,000 − 200,000 is 2,400, times 550,000 / 800,000 retained: 1,650.
    // The second case reaches the lower bound of a half there, and the last must not divide by
    // zero.
    const struct
    {
        MathematicalReserveMargin figures;
        const char *total6, *total7;
    } cases[] = {
        {{1'000'000, 200'000, 300'000, 50'000}, "6800.00", "1650.00"},
        {{1'000'000, 200'000, 900'000, 10'000}, "7600.00", "1200.00"},
        {{0, 100'000, 0, 0}, "4000.00", "-300.00"},
        {{0, 0, 10, 5}, "0.00", "0.00"},
    };
    for (const auto &test : cases) {
        EXPECT_EQ(cents(test.figures.total6()), test.total6);
        EXPECT_EQ(cents(test.figures.total7()), test.total7);
    }
}

TEST(CapitalFormulas, EachFurtherGeneralBranchAddsASixth)
{
    // The count includes life: 3 with life leaves two general branches, 600 + 600 / 6 = 700. With
    // both flags set, 50 is added to group II and one more branch leaves group I.
    const struct
    {
        CountedBranches branches;
        int groupI, groupII;
    } cases[] = {
        {{1, false, false}, 600, 0},  {{4, false, false}, 900, 0}, {{1, true, false}, 0, 600},
        {{3, true, false}, 700, 600}, {{2, true, true}, 0, 650},   {{3, true, true}, 600, 650},
        {{4, false, true}, 600, 0},
    };
    for (const auto &test : cases) {
        const MinimumCapital capital{test.branches, false, 600, 50};
        EXPECT_EQ(cents(capital.groupI()), cents(test.groupI)) << test.branches.count;
        EXPECT_EQ(cents(capital.groupII()), cents(test.groupII)) << test.branches.count;
    }
}

TEST(CapitalFormulas, AMarginCountsWhereItsGroupDoesAndAlwaysForAReinsurer)
{
    MinimumCapital capital{{1, false, false}, false, 600, 50, 5000, 2000};
    EXPECT_EQ(cents(capital.total()), "5000.00");
    capital.reinsurer = true;
    EXPECT_EQ(cents(capital.total()), "7000.00");
}

} // namespace
