// The financial statements of a filing, as the "Reportes" menu and the complete print-out issue
// them. Each takes an Output, on which its pages are numbered on; each reads only. windows.h has the window
// that asks for a title first.
#pragma once

#include "report/output.h"
#include "tables/tables.h"

// The cover page: the company as it was filed, or as the supervisor's register knows it.
void rcaratul(Tables &, Output &, const Filing &, bool asFiled = true);

void rnotaste(Tables &, Output &, const Filing &); // the notes kept as text, up to 31/12/2006
void ractivo(Tables &, Output &, const Filing &);  // assets, up to 30/06/2011
void ractivov(Tables &, Output &, const Filing &); // assets, later
void rpasivo(Tables &, Output &, const Filing &);  // liabilities and equity, before 30/06/2013
void rpasivov(Tables &, Output &, const Filing &); // liabilities and equity, from that day on
void restadod(Tables &, Output &, const Filing &); // income statement
void revpatne(Tables &, Output &, const Filing &); // changes in equity
void rbuso(Tables &, Output &, const Filing &);    // fixed assets, intangibles and real estate with their amortisation

// The analytic balance, or the accounts below one chapter of it, under a title.
void rbalance(Tables &, Output &, const Filing &, std::string_view chapter, std::string_view title);
