// A filing for the tests of reports: company 0001 at 31/03/2015, with a balance line for every
// account in force and totals that add up.
#pragma once

#include "tables/tables.h"
#include "workfolder.h"

struct Sample
{
    WorkFolder folder;
    Tables tables{folder};
    Filing filing{"A", "0001", Date(31, 3, 2015), 0};

    void fillBalance();
    void fillOthers(); // company data, notes, equity and fixed assets
    void balance(const char *account, const char *amount, const char *note = "", Date version = Date(1, 1, 1996));
};
