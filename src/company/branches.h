// The branches in which a company may work.
#pragma once

#include "tables/tables.h"

// Those of a filing whose authorisation holds at the report date. One that has left the table of branches is an empty
// row.
std::vector<Row<RAMAS>> authorisedBranches(Tables &tables, const Filing &filing);

// Who says in which branches a company may work: the supervisor's register, or the company with its filing.
enum class BranchesOf { Register, Filing };

// How many branches the cover page counts for group I. The minimum capital has a count of its own.
int pcntrams(Tables &tables, const Filing &filing, BranchesOf source);
