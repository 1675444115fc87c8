// Accounts against other accounts: what must be equal, and what may not exceed what.
#include "validation/checks.h"

#include <ranges>

namespace {

// Tests a filing's accounts against sums of other accounts, first as totals and then company by
// company. The relations table drives the first pass: pval_ent skips rows whose dates exclude the
// report date, sumOf works out the right side from the row's list of codes, and the two amounts
// are compared. The second pass holds each company's part of 15.7. against what psumarim adds up
// for that company. Findings are returned in table order, followed by those of the companies, and
// nothing is stored here.
struct Relation
{
    const char *account;
    enum : std::uint8_t { Equals, AtMost } must;
    // sumOf splits at each space, so codes are parted by exactly one, and a minus sign touches the
    // code it belongs to.
    const char *sum; // of these accounts; those with "-" are taken off
    const char *text;
    // Both ends are included. Rows that succeed each other must therefore meet without sharing a
    // day, as the two for 9.1. do: one ends on 29/9/2003, the next begins on 30/9/2003. On a
    // shared day both would be tested.
    Date from = {}, until = {31, 12, 9999}; // report dates
};

constexpr Relation relations[] = {
    {"3.", Relation::Equals, "1. -2.", "ERROR: Nivel 3. debe ser igual a Nivel 1. menos Nivel 2. "},
    {"4.", Relation::Equals, "3.6.", "ERROR: Nivel 4. debe ser igual que 3.6. "},
    {"15.1.", Relation::AtMost, "1.3.1.1. 1.3.1.2. 1.3.1.3. 1.3.9.1.",
     "ERROR: Nivel 15.1. debe ser <= que 1.3.1.1. + 1.3.1.2. +1.3.1.3. + 1.3.9.1. ({} - {})"},
    {"15.2.", Relation::AtMost, "1.3.4.1.", "ERROR: Nivel 15.2. debe ser <= que 1.3.4.1. ({} - {})"},
    {"15.3.", Relation::AtMost, "1.2.5.", "ERROR: Nivel 15.3. debe ser <= que 1.2.5. ({} - {})"},
    {"15.6.", Relation::AtMost, "2.1.3.1. -1.3.4.3.",
     "ERROR: Nivel 15.6. debe ser <= que 2.1.3.1. - 1.3.4.3.  ({} - {})"},
    {.account = "9.1.",
     .must = Relation::Equals,
     .sum = "4.1.1.1.1.8. 4.1.1.1.2.8. 4.1.1.1.3.8. 4.1.1.1.4.8. 4.1.1.1.5.8. 4.1.1.1.6.8. 4.1.1.1.7.8. "
            "4.1.1.2.1.8. 4.1.1.2.2.8. 4.1.1.2.3.8. 4.1.1.2.4.8. 4.1.1.2.5.8. 4.1.1.2.6.8.",
     .text = "ERROR: Nivel 9.1. debe ser igual que 4.1.1.1.1.8. + 4.1.1.1.2.8. + 4.1.1.1.3.8. + 4.1.1.1.4.8. + "
             "4.1.1.1.5.8. + 4.1.1.1.6.8. + 4.1.1.1.7.8. + 4.1.1.2.1.8. + 4.1.1.2.2.8. + 4.1.1.2.3.8. + "
             "4.1.1.2.4.8. + 4.1.1.2.5.8. + 4.1.1.2.6.8.({}-{})",
     .until = {29, 9, 2003}},
    {.account = "9.1.",
     .must = Relation::Equals,
     .sum = "4.1.1.1.1.8. 4.1.1.1.2.8. 4.1.1.1.3.8. 4.1.1.1.4.8. 4.1.1.1.8.8. 4.1.1.1.9.8. 4.1.1.1.10.8. "
            "4.1.1.1.11.8. 4.1.1.1.7.8. 4.1.1.2.1.8. 4.1.1.2.2.8. 4.1.1.2.3.8. 4.1.1.2.4.8. 4.1.1.2.5.8. "
            "4.1.1.2.6.8.",
     .text = "ERROR:Nivel 9.1. debe ser igual a 4.1.1.1.1.8.+4.1.1.1.2.8.+4.1.1.1.3.8.+4.1.1.1.4.8.+4.1.1.1.8.8.+ "
             "4.1.1.1.9.8.+4.1.1.1.10.8.+4.1.1.1.11.8.+4.1.1.1.7.8.+4.1.1.2.1.8.+4.1.1.2.2.8.+4.1.1.2.3.8.+ "
             "4.1.1.2.4.8.+4.1.1.2.5.8.+4.1.1.2.6.8.({}-{})",
     .from = {30, 9, 2003}},
    {.account = "15.7.",
     .must = Relation::AtMost,
     .sum = "1.3.5.1. 1.3.5.9.1.",
     .text = "ERROR: Nivel 15.7. debe ser <= que 1.3.5.1. + 1.3.5.9.1.  ({} - {})",
     .from = {30, 9, 2003}},
};

// Works from left to right through the codes. For "2.1.3.1. -1.3.4.3." with amounts of 500 and 120
// it gives 500 - 120 = 380.
Amount sumOf(const CheckedFiling &checked, std::string_view accounts)
{
    Amount sum;
    for (const auto &word : std::views::split(accounts, ' ')) {
        const std::string_view account(word.begin(), word.end());
        if (account.starts_with('-'))
            sum -= checked.amount(account.substr(1));
        else
            sum += checked.amount(account);
    }
    return sum;
}

} // namespace

// Entity type and company must both match, so an equal company code under another type isn't mixed
// in. Without a matching part the sum stays at zero, and any positive amount in 15.7. then exceeds
// it.
Amount psumarim(const CheckedFiling &checked, std::string_view entityType, std::string_view company)
{
    Amount sum;
    for (const CompanyPart &part : checked.companyParts)
        if (part.entityType == entityType && part.company == company && listed("1.3.5.1. 1.3.5.9.1.", part.account))
            sum += part.amount;
    return sum;
}

Findings pval_ent(const CheckedFiling &checked)
{
    Findings findings;
    for (const Relation &relation : relations) {
        if (checked.filing.reportDate < relation.from || checked.filing.reportDate > relation.until)
            continue;
        const Amount left = checked.amount(relation.account), right = sumOf(checked, relation.sum);
        // The condition is the breach, not the rule: equal amounts satisfy both kinds. With a sum
        // of 380, an AtMost account of 380 passes and one of 381 gives a finding.
        if (relation.must == Relation::Equals ? left != right : left > right)
            findings.push_back({Finding::Error, filled(relation.text, {figure(left), figure(right)})});
    }
    // The total of 15.7. can be within its limit while one company is over its own. Parts of 30
    // and 10 against limits of 20 and 30 pass as totals, 40 against 50, but the first company
    // exceeds its limit by 10.
    for (const CompanyPart &part : checked.companyParts) {
        if (part.account != "15.7.")
            continue;
        const Amount most = psumarim(checked, part.entityType, part.company);
        if (part.amount > most)
            findings.push_back(
                {Finding::Error,
                 filled("ERROR: El importe correspondiente a la empresa {} en la cuenta 15.7 ({}) no debe "
                        "superar la suma de los importes correspondientes a las cuentas 1.3.5.1. y "
                        "1.3.5.9.1. ({})",
                        {part.companyName, figure(part.amount), figure(most)})});
    }
    return findings;
}
