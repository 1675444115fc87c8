// Deposits and securities that a company holds in banks and other financial institutions.
#pragma once

#include "accountdetail/accountdetail.h"

DetailPanel wvaliif(const DetailedAccount &of);             // current accounts, savings accounts and other deposits
void tvaliif(Window &opener, const AnyRow &row, Mode mode); // the form of one deposit or security

// What one of them is worth in national currency, at the rate that it names. Its form stores this with it.
Amount nationalValue(Tables &tables, const Row<VALIIF> &deposit);

// The total of an account's deposits and securities, as they are stored.
Amount pimpviif(Tables &tables, const Filing &filing, const Account &account);
