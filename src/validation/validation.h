// Validation: a filing's balance is held against the supervisor's rules. What they find is kept for
// the filing and the user who ran them, until that user validates it again.
//
//     pvalidar(tables, filing, user);
//     if (tables.find(ERRORES::ierrores, filing, user)) // it found something
//
// checks.h has the steps, windows.h the windows.
#pragma once

#include "tables/tables.h"

struct Finding
{
    enum Kind : char { Error = 'E', Warning = 'W' };

    Kind kind;
    std::string text;
};
using Findings = std::vector<Finding>;

// Checks the whole balance and stores what it finds. `query`: the balance is open to look at, not
// to work on; then it is always compared with the filing of the previous year's end.
void pvalidar(Tables &tables, const Filing &filing, const std::string &user, bool query = false);

// Stores the findings of any run, in their order, in place of all that the user had on the filing.
void pguardar(Tables &tables, const Filing &filing, const std::string &user, const Findings &findings);
