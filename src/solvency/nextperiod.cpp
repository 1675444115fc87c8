// The months that go on into the next filing.
#include "solvency/months.h"

namespace {

// Drops the lines whose month falls outside a span that ends with the next filing's report month.
void keepLast(int months, Date reportDate, AnyField year, AnyField month, std::vector<AnyRow> &lines)
{
    std::erase_if(lines, [&](const AnyRow &line) {
        // For 12 months to June 2013, July 2012 gives 11 and stays; June 2012 gives 12 and goes,
        // as does July 2013 with -1.
        const int back = (reportDate.year() - line.whole(year)) * 12 + reportDate.month() - line.whole(month);
        return back < 0 || back >= months;
    });
}

} // namespace

void carryPremiums(Tables &, const NextPeriod &period, std::vector<AnyRow> &lines)
{
    keepLast(12, period.to.reportDate, SOLVPRI1::SolvPriAni, SOLVPRI1::SolvPriMes, lines);
}

void carryClaims(Tables &, const NextPeriod &period, std::vector<AnyRow> &lines)
{
    keepLast(36, period.to.reportDate, SOLVSIN1::SolvSinAni, SOLVSIN1::SolvSinMes, lines);
}
