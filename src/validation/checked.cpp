// What the checks of a filing look at, and how they word what they find.
#include "validation/checks.h"

#include "company/company.h"
#include "tables/text.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr std::string_view nationalCurrency = "VD";

std::string nameOf(Tables &tables, const std::string &entityType, const std::string &company)
{
    const auto row = tables.find(EMPRESAS::iempresa, entityType, company);
    // A company without a row gets an empty name, and its part is still listed.
    return row ? std::string(trimmed((*row)[EMPRESAS::empnomlar])) : "";
}

} // namespace

CheckedFiling readToCheck(Tables &tables, const Filing &filing)
{
    CheckedFiling checked{.filing = filing, .lines = allLines(tables, filing)};
    // The accounts without a branch are looked up only when some hidden line holds an amount;
    // otherwise the set stays empty, which findLeftBehind() can't tell apart because it asks for
    // the same kind of line.
    if (std::ranges::any_of(checked.lines,
                            [](const BalanceLine &line) { return !line.shown && !line.amount.isZero(); }))
        checked.withoutBranch = accountsWithoutBranch(tables, filing);
    // One row in another currency is enough to mark the account, however many others are in the
    // national one.
    for (const auto &row : tables.rows(CTAXMONE::ictaxmon, filing))
        if (row[CTAXMONE::cxmmonid] != nationalCurrency)
            checked.foreign.insert({row[CTAXMONE::ImpCtaCod], row[CTAXMONE::ImpCtaFecD]});
    for (const auto &row : tables.rows(IMPXEMPR::iimpxemp, filing)) {
        CompanyPart part{row[IMPXEMPR::ImpCtaCod], row[IMPXEMPR::ietipentco], row[IMPXEMPR::ieempcod], "",
                         row[IMPXEMPR::ieimp]};
        part.companyName = nameOf(tables, part.entityType, part.company);
        checked.companyParts.push_back(std::move(part));
    }

    // A filing exists where its company data do: a mistyped date leaves a delivery row behind.
    const auto earliest = tables.find(PARAME::inotaste, filing.entityType, filing.company);
    // The tag continues with the report date, so the row found is the company's earliest. A filing
    // of that same date counts as the first, and so does one without any such row.
    checked.first = !earliest || (*earliest)[PARAME::ImpFecInf] >= filing.reportDate;
    Filing yearEnd{filing.entityType, filing.company, filing.reportDate.endOfPreviousYear()};
    // The transfer completes the key before the rows are read; a negative one means there is
    // nothing to read. yearEnd then stays empty, and the comparisons of opening balances report
    // nothing.
    yearEnd.transfer = pobtultt(tables, yearEnd);
    if (yearEnd.transfer >= 0 && tables.find(PARAME::inotaste, filing.entityType, filing.company, yearEnd.reportDate))
        for (const auto &row : tables.rows(BALANCE::ibalanc2, yearEnd))
            checked.yearEnd[row[BALANCE::ImpCtaCod]] = row[BALANCE::impperact];
    return checked;
}

Amount CheckedFiling::amount(std::string_view code) const
{
    // Goes backward because lines are in order of code, with the latest version of an account
    // last.
    for (const BalanceLine &line : std::views::reverse(lines))
        if (line.account.code == code)
            return line.amount;
    return 0;
}

bool within(std::string_view accounts, std::string_view code)
{
    // "7. 9." is tried as "7." and "9.", so "9.3." is within it. The final dot matters: "1.3."
    // doesn't cover "1.35.". Separate accounts by exactly one blank, as an empty piece would match
    // every code.
    return std::ranges::any_of(std::views::split(accounts, ' '), [&](const auto &account) {
        return code.starts_with(std::string_view(account.begin(), account.end()));
    });
}

std::string filled(std::string_view text, std::initializer_list<std::string_view> values)
{
    std::string whole;
    for (const std::string_view value : values) {
        // Only what is left of the pattern is searched, so a "{}" inside a value stays as it is.
        // Values beyond the last place are dropped, and places without a value remain: "{} - {}"
        // with "a" gives "a - {}".
        const std::size_t place = text.find("{}");
        if (place == std::string_view::npos)
            break;
        whole.append(text.substr(0, place)).append(value);
        text.remove_prefix(place + 2);
    }
    return whole.append(text);
}

std::string figure(const Amount &amount)
{
    std::string text = amount.stored(2);
    std::ranges::replace(text, '.', ',');
    return text;
}
