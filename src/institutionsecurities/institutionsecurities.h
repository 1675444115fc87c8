// What a company holds in banks and other financial institutions, in investment funds and in the
// instruments of monetary regulation.
#pragma once

#include "accountdetail/accountdetail.h"

DetailPanel wvaliif(const DetailedAccount &of);  // current accounts, savings accounts and other deposits
DetailPanel wvaliif2(const DetailedAccount &of); // deposits and securities, with the certificates of deposit
DetailPanel wcfdosin(const DetailedAccount &of); // fund shares
DetailPanel winstrre(const DetailedAccount &of); // monetary-regulation instruments, before 31/12/2002

void tvaliif(Window &opener, const AnyRow &row, Mode mode); // the form of one deposit or security

// The two fields that name a fund, each with its name; F4 offers the funds.
FormField fundField(AnyField administrator, AnyField fund);

// What a row is worth in national currency, at the rate that it names. Its form stores this with it.
Amount nationalValue(Tables &tables, const Row<VALIIF> &deposit);
Amount nationalValue(Tables &tables, const Row<CUOTAPAR> &shares);

// ---- Totals of an account's rows, in national currency

Amount pimpviif(Tables &tables, const Filing &filing, const Account &account); // deposits and securities, as stored
Amount pimpcfim(Tables &tables, const Filing &filing, const Account &account); // fund shares, as stored
Amount pimpirmm(Tables &tables, const Filing &filing, const Account &account); // instruments valued at the report date
