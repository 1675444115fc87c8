// The detail behind accounts of the balance: rows that make up an account's amount, by currency,
// country, company, expense, instrument or concept. Each kind has a panel, a form and a total.
// panel.h has the shape of their panels, which those of securities and current accounts share.
#pragma once

#include "accountdetail/panel.h"

// ---- Panels

DetailPanel wdetxmon(const DetailedAccount &of); // currency
DetailPanel wpysxpai(const DetailedAccount &of); // country
DetailPanel wresvalf(const DetailedAccount &of); // instrument
DetailPanel wimpxemp(const DetailedAccount &of); // company
DetailPanel wgastos(const DetailedAccount &of);  // expense
DetailPanel wdetalle(const DetailedAccount &of); // concept

// ---- Totals of an account's rows, in national currency

Amount pimpcxmm(Tables &tables, const Filing &filing, const Account &account); // by currency
Amount pimppysm(Tables &tables, const Filing &filing, const Account &account); // by country
Amount psumimpx(Tables &tables, const Filing &filing, const Account &account); // by company
Amount psumgtos(Tables &tables, const Filing &filing, const Account &account); // by expense
Amount psumdetx(Tables &tables, const Filing &filing, const Account &account); // by concept
Amount ptotalde(Tables &tables, const Filing &filing, const Account &account); // by instrument

// ---- Forms of one row. A new one needs its filing and account.

void tctaxmon(Window &opener, const AnyRow &row, Mode mode); // currency
void tprysixp(Window &opener, const AnyRow &row, Mode mode); // country
void tresvalf(Window &opener, const AnyRow &row, Mode mode); // instrument
void timpxemp(Window &opener, const AnyRow &row, Mode mode); // company
void tgtosimp(Window &opener, const AnyRow &row, Mode mode); // expense
void tdetalle(Window &opener, const AnyRow &row, Mode mode); // concept

// ---- Rules for new rows

// Some accounts have a row for each company that another account details: 15.7. and 1.3.5.9.1. for
// those of 1.3.5.1. This follows when a company's row was added there; its form deletes all three together.
void addToTwins(Tables &tables, const Row<IMPXEMPR> &added);
