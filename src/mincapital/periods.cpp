// What the minimum capital takes from the monthly tables: their sums over 12 and 36 months.
#include "mincapital/mincapital.h"

#include "refdata/refdata.h"

namespace {

// The months of a table's period, once it is sure that their sum means something.
template <class Month>
std::vector<Month> counted(Tables &tables, const Filing &filing, const MarginTable &table, std::vector<Month> months)
{
    // Months outside the table's period go first, since the checks below take each neighbour and
    // the last entry as months that count.
    std::erase_if(months, [&](const Month &month) { return !table.counts(filing, month); });
    const auto missing = [&](const char *complaint, int before) {
        const Date day = filing.reportDate.plusMonths(-before);
        return MissingInput(complaint + monthText(day) + " en el cuadro " + std::string(table.name) + ")");
    };
    // The months must come oldest first, each one nearer to the report month than the one before.
    // After a month 5 back, next is 4; finding 3 there names the month 4 back as lacking, and a
    // repeated month fails too.
    for (std::size_t at = 1; at < months.size() && !table.mayHaveGaps; ++at)
        if (const int next = monthsBefore(filing, months[at - 1]) - 1; monthsBefore(filing, months[at]) != next)
            throw missing("Falta información sobre el mes ", next);
    // This holds even for a table that may have gaps: the newest month has to be the report month
    // itself.
    if (months.empty() || monthsBefore(filing, months.back()) != 0)
        throw missing("No ingresó información del mes ", 0);
    for (const Month &month : months)
        requireCoefficient(tables, filing, month);
    return months;
}

} // namespace

std::string monthText(Date day)
{
    return std::to_string(day.month()) + "/" + std::to_string(day.year());
}

int monthsBefore(const Filing &filing, const SolvencyMonth &month)
{
    // For a report of 3/2008, month 12/2007 gives 12 + 3 - 12 = 3. A month after the report gives
    // a negative number.
    return (filing.reportDate.year() - month.year) * 12 + filing.reportDate.month() - month.month;
}

bool MarginTable::counts(const Filing &filing, const SolvencyMonth &month) const
{
    const int before = monthsBefore(filing, month);
    // With a period of 12 months, 0 (the report month) to 11 count; later months are negative and
    // drop out.
    return before >= 0 && before < months;
}

void requireCoefficient(Tables &tables, const Filing &filing, const SolvencyMonth &month)
{
    if (!month.coefficient.isZero())
        return;
    const Date report = filing.reportDate;
    // The report month's own coefficient decides which month is named: when it is there, the
    // complaint is about the row's month, otherwise about the report month.
    const bool hasOwn = !pvarcoef(tables, report, report.month(), report.year()).isZero();
    throw MissingInput("Falta el coeficiente de ajuste del mes " +
                       monthText(hasOwn ? Date(1, month.month, month.year) : report));
}

Amount premiumsOf(Tables &tables, const Filing &filing, const MarginTable &table)
{
    Amount sum;
    for (const PremiumMonth &month : counted(tables, filing, table, premiumMonths(tables, filing, table.type)))
        sum += month.adjustedNet();
    return sum;
}

ClaimSums claimsOf(Tables &tables, const Filing &filing, const MarginTable &table)
{
    return sumsOf(counted(tables, filing, table, claimMonths(tables, filing, table.type)));
}

ClaimSums sumsOf(const std::vector<ClaimMonth> &months)
{
    ClaimSums sums;
    for (const ClaimMonth &month : months) {
        sums.net += month.adjustedNet();
        sums.ceded += month.adjustedCeded();
    }
    return sums;
}
