// The balance with which a new period begins.
#include "analyticbalance/analyticbalance.h"

#include "refdata/refdata.h"

#include <algorithm>

namespace {

// Accounts that tell the beginning of the year, and those whose sum is the beginning of the next one.
struct Opening
{
    // Builds the lines of the next filing from the old filing, the chart and the company's data,
    // without storing them. OldLines holds the old lines by account version. carriedLines walks
    // the chart and gives each version in force its previous amount and comment, and accounts with
    // an Opening an amount of their own. The sums are rolled up over the shown lines before
    // previous amounts are corrected from them.
    std::string_view account;
    std::vector<std::string_view> closing;
};

const Opening *openingOf(std::string_view code)
{
    // Static, because callers get a pointer into it. The final dot matters in the prefix test:
    // "6.1.2." begins with "6.1.", but "6.10." doesn't.
    static const Opening all[] = {
        {"6.1.", {"6.1.", "6.2.", "6.3.", "6.4."}},
        {"7.1.", {"7.1.", "7.2.", "7.3.", "7.4."}},
        {"9.3.", {"9.4."}},
        {"9.7.", {"9.8."}},
    };
    const auto found =
        std::ranges::find_if(all, [&](const Opening &opening) { return code.starts_with(opening.account); });
    return found == std::end(all) ? nullptr : found;
}

class OldLines
{
public:
    OldLines(Tables &tables, const Filing &filing)
    {
        for (const auto &line : tables.rows(BALANCE::ibalanc2, filing))
            lines_.emplace(Account{line[BALANCE::ImpCtaCod], line[BALANCE::ImpCtaFecD]}, line);
    }

    using Line = std::pair<const Account, Row<BALANCE>>;

    // That of the same version, or else the latest of the code.
    const Line *before(const Account &account) const
    {
        const auto same = lines_.find(account);
        return same != lines_.end() ? &*same : latest(account.code);
    }

    Amount closing(const Opening &opening, const std::string &code) const
    {
        Amount sum;
        // The part of the code behind the opening prefix is put behind each closing one. For
        // 6.1.2. the sum is that of 6.1.2., 6.2.2., 6.3.2. and 6.4.2.; one that the old filing
        // lacks adds nothing. The code must begin with opening.account.
        for (const std::string_view account : opening.closing)
            if (const Line *line = latest(std::string(account) + code.substr(opening.account.size())))
                sum += line->second[BALANCE::impperact];
        return sum;
    }

private:
    const Line *latest(const std::string &code) const
    {
        // Accounts sort by code and then date, so the search ends just behind the code's last
        // version. The step back may land on another code, hence the comparison; at begin() there
        // is nothing to step back to.
        auto behind = lines_.upper_bound({code, Date(31, 12, 9999)});
        return behind != lines_.begin() && (--behind)->first.code == code ? &*behind : nullptr;
    }

    std::map<Account, Row<BALANCE>> lines_;
};

void rollUpShown(std::vector<CarriedLine> &lines)
{
    std::vector<BalanceLine> shown;
    for (const CarriedLine &carried : lines)
        if (carried.line.shown)
            shown.push_back(carried.line);
    rollUp(shown);
    // total walks in step with the lines, so this loop must pick the same ones in the same order
    // as the first.
    auto total = shown.begin();
    for (CarriedLine &carried : lines)
        if (carried.line.shown)
            setTotal(carried.row, BALANCE::impperact, total++->amount);
}

} // namespace

std::vector<CarriedLine> carriedLines(Tables &tables, const Row<PARAME> &company, const Filing &next)
{
    const NextPeriod period{{next.entityType, next.company, company[PARAME::ImpFecInf], 0}, next};
    const OldLines old(tables, period.from);
    const std::map<Account, bool> shown = shownAccounts(tables, company, next.reportDate);
    const std::map<Account, Row<PLANCTA>> chart = wholeChart(tables);
    std::vector<CarriedLine> lines;
    for (const auto &[account, entry] : chart) {
        if (!inForce(entry, next.reportDate))
            continue;
        Row<BALANCE> row = paltabal(tables, next, account, 0, 0);
        // at() finds each account because shownAccounts judges every entry of the chart, in force
        // or not.
        row.set(BALANCE::impctavis, shown.at(account) ? "S" : "N");
        std::optional<Account> takesDetailOf;
        if (const OldLines::Line *before = old.before(account)) {
            row.set(BALANCE::impperant, before->second[BALANCE::impperact]);
            row.set(BALANCE::impnotcom, before->second[BALANCE::impnotcom]);
            // If the chart replaces version A by B and A has ended, B takes A's detail rows. While
            // A is still in force it has its own line here and claims them itself.
            const auto version = chart.find(before->first); // keeps its rows, if it goes on too
            if (before->first == account || version == chart.end() || !inForce(version->second, next.reportDate))
                takesDetailOf = before->first;
        }
        if (const Opening *opening = openingOf(account.code))
            row.set(BALANCE::impperact,
                    period.yearEnd() ? old.closing(*opening, account.code) : row[BALANCE::impperant]);
        lines.push_back({row, lineOf(row, &entry), takesDetailOf});
    }
    rollUpShown(lines);
    for (CarriedLine &carried : lines) {
        // Must follow rollUpShown, since it copies the rolled-up sums. In March the previous
        // amount remains the one from the old line.
        if (next.reportDate.month() != 3 && openingOf(carried.line.account.code) != nullptr)
            carried.row.set(BALANCE::impperant, carried.row[BALANCE::impperact]);
    }
    return lines;
}
