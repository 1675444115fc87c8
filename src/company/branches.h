// The branches in which a filing says that its company may work.
#pragma once

#include "tables/tables.h"

// Those whose authorisation holds at the report date. One that has left the table of branches is an empty row.
std::vector<Row<RAMAS>> authorisedBranches(Tables &tables, const Filing &filing);
