// Chapters IV and V of a filing's reports: the statistical schedules, and those for the balance of payments.
#pragma once

#include "report/output.h"
#include "tables/tables.h"

void riv6(Tables &, Output &, const Filing &); // IV.6: policies of general insurance
void riv7(Tables &, Output &, const Filing &); // IV.7: policies of life insurance

void rv2(Tables &, Output &, const Filing &);      // V.2: balances with non-residents
void rv3versi(Tables &, Output &, const Filing &); // V.3: results with non-residents
