// Chapters I and II of a filing's reports: the minimum capital and the technical reserves.
#pragma once

#include "report/output.h"
#include "tables/tables.h"

// ---- Chapter I. I.1 and I.2 print the row that pcapmin stored: their callers run it first.

void ri1(Tables &, Output &, const Filing &); // I.1: the minimum capital, set against net equity

void ri2i1(Tables &, Output &, const Filing &);  // I.2: the solvency margin of general insurance by premiums,
void ri2i2(Tables &, Output &, const Filing &);  // and by claims;
void ri2ii1(Tables &, Output &, const Filing &); // the same two of life without mathematical reserve;
void ri2ii2(Tables &, Output &, const Filing &);
void ri2iii(Tables &, Output &, const Filing &); // that of life with mathematical reserve

// The months behind the margin. The three of life print nothing for a company without that branch.
void pi3i(Tables &, Output &, const Filing &); // I.3: premiums, general and life
void pi3ii(Tables &, Output &, const Filing &);
void pi4i(Tables &, Output &, const Filing &); // I.4: claims, general and life
void pi4ii(Tables &, Output &, const Filing &);
void pi4iii(Tables &, Output &, const Filing &); // the claims that give life's reinsurance coefficient

void ri5(Tables &, Output &, const Filing &); // I.5: net equity, item by item

// Tells the user that the filing has nothing for a table, such as "I.3.i".
void rsindato(std::string_view table);
// The stored row of the minimum capital; where there is none, the user is told so.
std::optional<Row<CAPMIN>> capitalFor(Tables &tables, const Filing &filing, std::string_view table);

// ---- Chapter II

void rii1i(Tables &, Output &, const Filing &);    // II.1.i: reserves for risks in course, by branch
void rii1ii(Tables &, Output &, const Filing &);   // II.1.ii: mathematical reserves
void pii1iiir(Tables &, Output &, const Filing &); // II.1.iii: reserves for pending claims, in two parts
void rii2(Tables &, Output &, const Filing &);     // II.2: reserves of group disability and death insurance
