// What foreign securities are worth, and which of them an account takes.
#include "foreignsecurities/foreignsecurities.h"

#include "refdata/refdata.h"

namespace {

// Values a foreign security in its own currency, converts it at the rate for its currency and
// date, and adds up an account's securities; two rules on accounts and types stand beside this.
// The two typed tables share this template, where a term deposit counts 1000 of capital and 50 of
// interest as 1050, while VALEXT reads a single field. Single values and totals go through the
// same national functions, so they follow one rule.
template <class Table> Amount byType(const Row<Table> &security)
{
    return security[Table::valextinid] == termDeposit ? security[Table::valexcapmo] + security[Table::valexintde]
                                                      : security[Table::valexvmmo];
}

template <class Table> Amount national(Rates &rates, const Row<Table> &security)
{
    return rates.national(realisationValue(security), security[Table::valexmonid], security[Table::TipCamFec]);
}

// VALEXT names its currency field differently, so it needs its own overload; being no template, it
// is preferred for that table.
Amount national(Rates &rates, const Row<VALEXT> &security)
{
    return rates.national(realisationValue(security), security[VALEXT::valextmoni], security[VALEXT::TipCamFec]);
}

template <class Table> Amount nationalAlone(Tables &tables, const Row<Table> &security)
{
    Rates rates(tables);
    return national(rates, security);
}

template <class Tag> Amount total(Tables &tables, const Tag &byAccount, const Filing &filing, const Account &account)
{
    // One Rates serves the whole loop, where nationalAlone makes one for each security. An account
    // without rows totals 0.
    Rates rates(tables);
    Amount sum;
    for (const auto &security : tables.rows(byAccount, filing, account.code, account.from))
        sum += national(rates, security);
    return sum;
}

} // namespace

bool takesForeignType(Date reportDate, std::string_view account, std::string_view type)
{
    // Up to and including 30/06/2011 the account plays no part: "DP" and codes that begin with
    // "VEX" are taken everywhere.
    if (reportDate <= Date(30, 6, 2011))
        return type.starts_with("VEX") || type == termDeposit;
    if (account == "1.2.10.8.")
        return type == "EXT1" || type == "EXT2";
    // From 01/07/2011 on, "1.2.3." takes "DP" and whatever begins with "EXT"; accounts other than
    // this and "1.2.10.8." take nothing.
    return account == "1.2.3." && (type.starts_with("EXT") || type == termDeposit);
}

bool needsAuthorisation(std::string_view account, std::string_view type)
{
    // Of the two types that this account takes, "EXT1" needs no authorisation. The date isn't
    // looked at here.
    return account == "1.2.10.8." && type == "EXT2";
}

Amount realisationValue(const Row<VALEXT> &security)
{
    return security[VALEXT::valextvmmo];
}

Amount realisationValue(const Row<VALEXTR> &security)
{
    return byType(security);
}

Amount realisationValue(const Row<VALEXT3> &security)
{
    return byType(security);
}

Amount nationalValue(Tables &tables, const Row<VALEXTR> &security)
{
    return nationalAlone(tables, security);
}

Amount nationalValue(Tables &tables, const Row<VALEXT3> &security)
{
    return nationalAlone(tables, security);
}

Amount pimpvext(Tables &tables, const Filing &filing, const Account &account)
{
    // Each total passes the index of its own table, and the type of that index selects the rows
    // and the valuation.
    return total(tables, VALEXT::ivalext4, filing, account);
}

template <> Amount pimpvexm<VALEXTR>(Tables &tables, const Filing &filing, const Account &account)
{
    return total(tables, VALEXTR::ivalex24, filing, account);
}

template <> Amount pimpvexm<VALEXT3>(Tables &tables, const Filing &filing, const Account &account)
{
    return total(tables, VALEXT3::ivalex31, filing, account);
}
