// Twin accounts, and the move of a security from one to the other.
#pragma once

#include "analyticbalance/analyticbalance.h"

Account accountBehind(const AnyRow &security); // of a row of any detail table
bool isPrevisional(Tables &tables, const Account &account);

// The account of the other side for securities of a type; of several, the first.
std::optional<Account> twinOf(Tables &tables, const Account &account, std::string_view type);

// Each moves a security to another account of its filing, together with whatever was changed in `security`, and
// gives both accounts their new detail totals. Their amounts stay. Returns why nothing was changed, in the user's
// language; empty: it has moved.
std::string pactuali(Tables &tables, const Row<VALESTVD> &security, const Account &to);
std::string pactvali(Tables &tables, const Row<VALIIF> &security, const Account &to);
std::string pactvale(Tables &tables, const Row<VALEMPU> &security, const Account &to);

// The national value of a company security, as the panel of its account shows it.
Amount shownValue(const Row<VALEMPU> &security);
