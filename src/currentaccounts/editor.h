// What the windows of all current accounts share: the form of one, and their columns in a list.
#pragma once

#include "currentaccounts/accounts.h"
#include "refdata/fields.h"

// Completes a form that has the counterparties and the currency: the amounts stand to their right, the other
// concepts below, and last both totals, kept up while the user types.
HeaderDescription accountForm(const AccountKind &kind, FormDescription form, Date reportDate);

// Opens that form. A new account is one of this quarter, valued at the report date.
void editAccount(Window &opener, const AccountKind &kind, const HeaderDescription &form, AnyRow account, Mode mode);

// An earlier quarter's account must stay while it brings a balance with it; the user is told so.
bool mayDeleteAccount(Window &opener, const AccountKind &kind, const AnyRow &account);

// The headings of the columns that follow from an account's amounts.
struct SumHeadings
{
    const char *others, *total = " Importe Total MO ", *national = " Importe Total MN ";
};

// Adds a column for each amount that has a heading, then those of the sums.
void addAmountColumns(std::vector<Column> &columns, Tables &tables, const AccountKind &kind, const SumHeadings &sums);
