// Chapters III.4 and III.5: what the company holds, for its other insurance and for the previsional one.
// All but the income of state securities are descriptions of one shape, holdings.h.
// A `side` is "N" for chapter III.4 and anything else for III.5.
#pragma once

#include "report/output.h"
#include "tables/tables.h"

// State securities on the accounts whose codes begin so, and the trusts on their "99." account.
void riii4i(Tables &tables, Output &output, const Filing &filing, std::string_view prefix);
void riii4ix(Tables &tables, Output &output, const Filing &filing); // their income

void rvalempu(Tables &tables, Output &output, const Filing &filing, std::string_view side); // company securities
void pvalextx(Tables &tables, Output &output, const Filing &filing, std::string_view side); // foreign ones

void rvaliif(Tables &tables, Output &output, const Filing &filing, std::string_view side);  // deposits in institutions
void rvaliif2(Tables &tables, Output &output, const Filing &filing, std::string_view side); // with their certificates
void riii4viv(Tables &tables, Output &output, const Filing &filing);                        // fund shares
void pirmxfec(Tables &tables, Output &output, const Filing &filing); // instruments of monetary regulation
void rcredemi(Tables &tables, Output &output, const Filing &filing); // credits with card issuers

// Real estate: until 2003, until June 2006, and since. The last two are followed by its historic cost.
void rvalinm(Tables &tables, Output &output, const Filing &filing);
void rvalinm2(Tables &tables, Output &output, const Filing &filing);
void rvalinm3(Tables &tables, Output &output, const Filing &filing);
void rcostohi(Tables &tables, Output &output, const Filing &filing);
