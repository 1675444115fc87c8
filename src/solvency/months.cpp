// The months of the solvency tables.
#include "solvency/months.h"

#include "refdata/refdata.h"

#include <algorithm>

namespace {

// Turns stored premium and claim lines into months with their coefficient, and tells which months
// a filing may type. monthOf builds one month from one row by way of carried; premiumMonths and
// claimMonths fetch the rows of the filing, and monthsOf keeps those of the wanted type and sorts
// them by date.
SolvencyMonth carried(Tables &tables, Date reportDate, int year, int month)
{
    return {year, month, pvarcoef(tables, reportDate, month, year)};
}

// The primary key would lead through the lines of all other filings as well.
template <class Table>
auto monthsOf(Tables &tables, const Rows<Table> &ofFiling, const Field<Table, std::string> &typeField,
              std::string_view type)
{
    std::vector<decltype(monthOf(tables, Row<Table>()))> months;
    for (const Row<Table> &line : ofFiling)
        if (line[typeField] == type)
            months.push_back(monthOf(tables, line));
    // Sorts on the base part, so both kinds of month fit; lines of equal year and month keep the
    // order they were read in.
    std::ranges::stable_sort(months, {}, [](const SolvencyMonth &is) { return std::pair(is.year, is.month); });
    return months;
}

} // namespace

PremiumMonth monthOf(Tables &tables, const Row<SOLVPRI1> &line)
{
    using L = SOLVPRI1;
    return {carried(tables, line[L::ImpFecInf], line[L::SolvPriAni], line[L::SolvPriMes]), line[L::solvpripri],
            line[L::solvprianu]};
}

ClaimMonth monthOf(Tables &tables, const Row<SOLVSIN1> &line)
{
    using L = SOLVSIN1;
    return {carried(tables, line[L::ImpFecInf], line[L::SolvSinAni], line[L::SolvSinMes]), line[L::solvsinsin],
            line[L::solvsingto], line[L::solvsinsrt], line[L::solvsinsrp]};
}

std::vector<PremiumMonth> premiumMonths(Tables &tables, const Filing &filing, std::string_view type)
{
    return monthsOf(tables, tables.rows(SOLVPRI1::ii3i12, filing), SOLVPRI1::SolvPriTip, type);
}

std::vector<ClaimMonth> claimMonths(Tables &tables, const Filing &filing, std::string_view type)
{
    return monthsOf(tables, tables.rows(SOLVSIN1::ii4i12, filing), SOLVSIN1::SolvSinTip, type);
}

bool inReportQuarter(const Filing &filing, int year, int month)
{
    // Whole division numbers the quarters: for a report in June, (6 + 2) / 3 is 2, as is April's 6
    // / 3, while July gives 9 / 3 = 3.
    return year == filing.reportDate.year() && (month + 2) / 3 == (filing.reportDate.month() + 2) / 3;
}

bool exemptFromQuarter(const Filing &filing)
{
    return filing.entityType == "A" && filing.company == "0016" && filing.reportDate == Date(30, 6, 2013);
}
