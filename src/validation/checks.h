// The steps of a validation. Each is a plain function of a filing that was read before.
#pragma once

#include "analyticbalance/analyticbalance.h"
#include "validation/validation.h"

#include <set>

// A part of an account's amount that concerns another company.
struct CompanyPart
{
    std::string account, entityType, company, companyName;
    Amount amount;
};

struct CheckedFiling
{
    Filing filing;
    std::vector<BalanceLine> lines;        // all, by code
    std::set<Account> foreign;             // accounts with detail rows in foreign currency
    std::set<Account> withoutBranch;       // accounts of unauthorised branches, if a hidden line holds an amount
    std::vector<CompanyPart> companyParts; // by account
    bool first = false;                    // the company has no earlier filing
    std::map<std::string, Amount> yearEnd; // amounts in the filing of the previous year's end, if there is one

    // An account's amount, in its latest version; 0 when the filing lacks it.
    Amount amount(std::string_view code) const;
};

CheckedFiling readToCheck(Tables &tables, const Filing &filing);

Findings pvalsign(const CheckedFiling &checked);             // signs
Findings pctrlsdo(const CheckedFiling &checked, bool query); // opening balances
Findings pval_ent(const CheckedFiling &checked);             // identities and ceilings between accounts
// Detail totals, amounts of branches that are gone, and parents against their sub-accounts. Tells which account it is
// at.
Findings pval_det(const CheckedFiling &checked, Progress &progress = Progress::silent());

// What the amounts of a company in accounts 1.3.5.1. and 1.3.5.9.1. come to.
Amount psumarim(const CheckedFiling &checked, std::string_view entityType, std::string_view company);

// Whether a code is one of some accounts, separated by blanks, or stands below one.
bool within(std::string_view accounts, std::string_view code);

// A text with values in place of its "{}", one after the other; it may leave out the last ones.
std::string filled(std::string_view text, std::initializer_list<std::string_view> values);
std::string figure(const Amount &amount); // "-1234,50"
