// Setting up a working folder, and keeping its tables right. The set-up program's window is in
// window.h; conversion.h brings tables of an earlier delivery to the present layout.
#pragma once

#include "tables/tables.h"

// Creates a company's filing: its company data, delivery and transfer rows, balance lines, fixed
// assets and equity. Rows that exist stay as they are, so an interrupted creation can be repeated.
void piniciar(Tables &tables, const Filing &filing);

// Recomputes the values that tables keep beside the rows from which they follow, and then the detail totals of
// the filing in force, which add them.
void qzlred(Tables &tables);

void qzr26(Tables &tables);  // investment-fund shares: amounts in national currency
void qzr32(Tables &tables);  // deliveries: last transfer numbers
void qzr52(Tables &tables);  // chart of accounts: the places of parent accounts
void qzr93(Tables &tables);  // securities in financial institutions: values in national currency
void qzr151(Tables &tables); // company securities: rates and values in national currency
