// The supervisor's chart of accounts.
#include "analyticbalance/analyticbalance.h"

#include "tables/text.h"

// Reads the chart of accounts and picks entries from it. An account version is its code with its
// first day of validity, and accountOf makes that key for the map of wholeChart. The lists of
// chartEntries and subaccounts each come from one pass over the table in the order of uplancta.
Account accountOf(const Row<PLANCTA> &entry)
{
    return {entry[PLANCTA::basctacod], entry[PLANCTA::basctafecd]};
}

// An entry without an end is in force at no date: the chart gives every current one a late end.
bool inForce(const Row<PLANCTA> &entry, Date date)
{
    return entry[PLANCTA::basctafecd] <= date && date <= entry[PLANCTA::basctafech];
}

std::map<Account, Row<PLANCTA>> wholeChart(Tables &tables)
{
    std::map<Account, Row<PLANCTA>> chart;
    for (const auto &entry : tables.rows(PLANCTA::iplancta))
        chart.emplace_hint(chart.end(), accountOf(entry), entry);
    return chart;
}

bool listed(std::string_view codes, std::string_view code)
{
    // Compares whole codes, so "1.4." isn't found in "1.4.3.". For "1.5." in "1.4. 1.5.", the
    // first blank is at 4, "1.4." differs, five characters go, and the rest "1.5." matches.
    while (!codes.empty()) {
        const std::size_t end = std::min(codes.find(' '), codes.size());
        if (codes.substr(0, end) == code)
            return true;
        codes.remove_prefix(std::min(end + 1, codes.size()));
    }
    return false;
}

std::vector<Row<PLANCTA>> chartEntries(Tables &tables, const ChartFilter &filter)
{
    const auto passes = [](char wanted, const std::string &flag) {
        // An empty flag equals neither 'S' nor 'N', so such an entry passes only where the filter
        // has ' '.
        return wanted == ' ' || flag == std::string_view(&wanted, 1);
    };
    std::vector<Row<PLANCTA>> entries;
    for (const auto &entry : tables.rows(PLANCTA::uplancta)) {
        if ((filter.date.empty() || inForce(entry, filter.date)) &&
            passes(filter.reinsurers, entry[PLANCTA::basreaseg]) &&
            passes(filter.authorisable, entry[PLANCTA::basctaaut]) && passes(filter.hidden, entry[PLANCTA::ctaocu]) &&
            entry[PLANCTA::basctacod].starts_with(trimmed(filter.prefix)))
            entries.push_back(entry);
    }
    return entries;
}

std::vector<Row<PLANCTA>> subaccounts(Tables &tables, const Account &parent)
{
    std::vector<Row<PLANCTA>> entries;
    for (const auto &entry : tables.rows(PLANCTA::uplancta))
        if (entry[PLANCTA::ctaintcod] == parent.code && entry[PLANCTA::ctaintfecd] == parent.from)
            entries.push_back(entry);
    return entries;
}
