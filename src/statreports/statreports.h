// Chapters IV and V of a filing's reports: the statistical schedules, and those for the balance of payments.
// pimprimi.h prints all chapters, with their index.
#pragma once

#include "report/output.h"
#include "tables/tables.h"

// These three print two documents each: direct insurance, then active reinsurance.
void piv1(Tables &, Output &, const Filing &); // IV.1: earned premiums
void piv3(Tables &, Output &, const Filing &); // IV.3: claims and the cost of settling them
void piv5(Tables &, Output &, const Filing &); // IV.5: production and operating expenses

void riv2(Tables &, Output &, const Filing &);  // IV.2: current accounts of ceded and active reinsurance
void riv2c(Tables &, Output &, const Filing &); // IV.2: those of coinsurance

void riv4(Tables &, Output &, const Filing &, Date month); // IV.4: the coverage state of a month
void riv4AtReportDate(Tables &, Output &, const Filing &);

void riv6(Tables &, Output &, const Filing &);  // IV.6: policies of general insurance
void riv7(Tables &, Output &, const Filing &);  // IV.7: policies of life insurance
void riv8(Tables &, Output &, const Filing &);  // IV.8: reinsurance by country
void piv9(Tables &, Output &, const Filing &);  // IV.9: premiums, reserves and claims of life insurance
void riv10(Tables &, Output &, const Filing &); // IV.10: vehicle claims

void pv1xfech(Tables &, Output &, const Filing &); // V.1: securities in dollars, in the version of the report date
void rv2(Tables &, Output &, const Filing &);      // V.2: balances with non-residents
void rv3versi(Tables &, Output &, const Filing &); // V.3: results with non-residents
