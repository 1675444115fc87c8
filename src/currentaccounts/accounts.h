// Current accounts with other insurers: an opening balance, the quarter's movements and any number of other
// concepts, all in one currency. Each amount counts with the sign that it has.
#pragma once

#include "analyticbalance/analyticbalance.h"
#include "refdata/refdata.h"

// One of the amounts of an account.
struct AccountItem
{
    AnyField field;
    const char *label;                         // in its form
    const char *heading;                       // of its column
    bool (*counts)(Date reportDate) = nullptr; // towards the total; at all dates, unless given
    bool standing = false;                     // no movement: it is what it is at the report date

    bool countsAt(Date reportDate) const { return counts == nullptr || counts(reportDate); }
};

// Where the accounts of one table keep what all accounts have.
struct AccountKind
{
    std::span<const AccountItem> items; // the opening balance first
    AnyField currency, rateDay;
    AnyField isNew;                      // "S": it was opened in this filing
    AnyField conceptText, conceptAmount; // of the table of its other concepts

    AnyField opening() const { return items.front().field; }
    Valued valued() const { return {opening(), currency, rateDay}; }

    AnyRows concepts(Tables &tables, const AnyRow &account) const;
    Amount otherConcepts(Tables &tables, const AnyRow &account) const;
    Amount total(Tables &tables, const AnyRow &account) const;    // in its own currency
    Amount national(Tables &tables, const AnyRow &account) const; // in cents; 0 without a rate

    // The account as the next quarter finds it, still under its old key: its total is its opening balance and
    // nothing has moved. Standing amounts, and those that don't count, stay outside of that balance.
    AnyRow carriedOver(Tables &tables, AnyRow account) const;
};

extern const AccountKind coinsurance;       // CCTECO
extern const AccountKind activeReinsurance; // CTCTERA

// The totals of the rows behind an account of the balance, in national currency.
Amount coinsuranceTotal(Tables &tables, const Filing &filing, const Account &account);
Amount activeReinsuranceTotal(Tables &tables, const Filing &filing, const Account &account);
Amount pimpctmn(Tables &tables, const Filing &filing, const Account &account); // credits with card issuers

// A credit with a card issuer: without its value-added tax, and in national currency with it.
inline constexpr Valued netCredit{CREDTARJ::crtimpnetm, CREDTARJ::crtmonid, CREDTARJ::TipCamFec};
Amount nationalCredit(Tables &tables, const AnyRow &credit);
