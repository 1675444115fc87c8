// A filing for the tests of reports: company 0001 at 31/03/2015. It holds what a test enters.
#pragma once

#include "tables/tables.h"
#include "workfolder.h"

#include <gtest/gtest.h>

struct Sample
{
    WorkFolder folder;
    Tables tables{folder};
    Filing filing{"A", "0001", Date(31, 3, 2015), 0};

    void balance(const char *account, const char *amount, const char *note = "", Date version = Date(1, 1, 1996))
    {
        auto row = Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, account).set(BALANCE::ImpCtaFecD, version);
        row.set(BALANCE::impperact, *Decimal::parse(amount)).set(BALANCE::impnotcom, note);
        ASSERT_EQ(tables.insert(row), Outcome::Done);
    }
};
