/*
 * Runs valinmcomp over a table of properties that differ in their amounts and days, and compares
 * the computable amount it returns with the one expected. Figures common to the cases are filled
 * in by the loop.
 */
#include "realestate/property.h"

#include <gtest/gtest.h>

TEST(Property, TheComputableAmount)
{
    const Date none, bought(1, 1, 2000), seen(1, 1, 2003), in2005(31, 3, 2005);
    const struct
    {
        int historic, appraised; // the net value is 100
        Date appraisedOn, acquired, valuedFrom, report;
        int computable;
    } cases[] = {
        {80, 120, seen, bought, none, in2005, 80},
        {150, 120, seen, bought, none, in2005, 120},
        {150, 120, seen, bought, seen, in2005, 100},
        {80, 90, seen, bought, none, in2005, 90},
        {80, 90, seen, seen, none, in2005, 100},
        {80, 100, seen, bought, none, in2005, 80},
        {80, 100, seen, bought, none, Date(31, 12, 2003), 100},
        {80, 100, seen, bought, none, Date(30, 6, 2006), 100},
        {80, 120, none, bought, none, in2005, 80},
        {80, 0, seen, bought, none, in2005, 100},
        {0, 120, seen, bought, none, Date(30, 9, 2003), 0},
        {0, 120, none, bought, none, Date(30, 9, 2003), 100},
    };
    using P = VALINMOB;
    for (const auto &is : cases) {
        // The net value of 100 is 90 + 30 - 20. The two fives, added and taken off, cancel out, so
        // the historic amount counts as the case gives it.
        auto row = Row<P>().set(P::ImpFecInf, is.report).set(P::valinmori, 90).set(P::valinmrev, 30);
        row.set(P::valinmamo, 20).set(P::valinmchva, is.historic).set(P::valinmchre, 5).set(P::valinmcham, 5);
        row.set(P::valinmres, is.appraised).set(P::valinmfect, is.appraisedOn);
        row.set(P::valinmfeca, is.acquired).set(P::valinmfecv, is.valuedFrom);
        // The distance from the start of the array is the number of the case, from 0; it needs the
        // loop to go by reference.
        EXPECT_EQ(valinmcomp(row), is.computable) << "case " << &is - cases;
    }
}
