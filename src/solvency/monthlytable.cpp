// The window of a monthly table.
#include "solvency/monthlytable.h"

#include "company/company.h"
#include "refdata/refdata.h"
#include "screen/headerform.h"
#include "screen/messages.h"

namespace {

// Builds and runs the grid window in which the months of one table are typed. editMonths describes
// a header row and its lines to HeaderForm, and columnsOf supplies the columns: the month's key
// first, then the amounts of the given MonthlyTable. The monthFigure pair turns a method of
// PremiumMonth or ClaimMonth into a calculated column, by way of monthOf. The window's callbacks
// share one FilingInWork, through which they refuse edits and which they stamp after a line is
// stored.
std::vector<LineColumn> columnsOf(const MonthlyTable &table, const Filing &filing)
{
    const MonthlyKind kind = table.kind;
    const auto isMonth = [kind](Tables &, const AnyRow &line) {
        return line.whole(kind.month) >= 1 && line.whole(kind.month) <= 12 ? Refusal() : outOfRange("Mes");
    };
    const auto coefficient = [kind, filing](Tables &tables, const AnyRow &line) {
        return pvarcoef(tables, filing.reportDate, line.whole(kind.month), line.whole(kind.year));
    };
    // Captured by value, since the columns live on after this function has returned. The exemption
    // counts only for adjusted tables; in the others the amounts outside the report quarter are
    // closed for every filing.
    const auto closed = [kind, filing, exempt = table.adjusted && exemptFromQuarter(filing)](const AnyRow &line) {
        return !exempt && !inReportQuarter(filing, line.whole(kind.year), line.whole(kind.month));
    };
    const LineColumn year{.caption = " Año ",
                          .field = kind.year,
                          .use = LineColumn::Key,
                          .mask = {.year = true},
                          .warning = doubtfulYear(kind.year, filing.reportDate)};
    const LineColumn month{.caption = " Mes ", .field = kind.month, .use = LineColumn::Key, .check = isMonth};

    std::vector<LineColumn> columns{year, month};
    if (table.adjusted)
        columns = {month, year, figureOfLine(" Coeficiente ajuste ", coefficient, 6)};
    // The calculated columns get the closing rule too, not just those that are typed.
    for (const LineColumn &amount : table.amounts)
        columns.emplace_back(amount).closed = closed;
    return columns;
}

} // namespace

LineColumn monthFigure(const QString &caption, Amount (PremiumMonth::*figure)() const)
{
    // Works the month out from the line on each call, coefficient included.
    return figureOfLine(caption, [figure](Tables &tables, const AnyRow &line) {
        return (monthOf(tables, Row<SOLVPRI1>(line)).*figure)();
    });
}

LineColumn monthFigure(const QString &caption, Amount (ClaimMonth::*figure)() const)
{
    return figureOfLine(caption, [figure](Tables &tables, const AnyRow &line) {
        return (monthOf(tables, Row<SOLVSIN1>(line)).*figure)();
    });
}

void editMonths(Window &opener, const MonthlyTable &table, const Filing &filing)
{
    // The header needs only the company. What the filing lacks is told on entering, and refuses every line.
    FilingInWork work(opener.tables(), filing);
    // The callbacks hold work and filing by reference, so none of them may be called after this
    // function has returned.
    const auto filingAccepted = [&](Tables &, const AnyRow &) {
        return refusalOf(work.accept({Need::Transfer, Need::FreeDelivery}));
    };
    // The header row is the same for all filings of the company, so belongs keeps the lines of the
    // others out of the grid, and prepare gives a line this filing.
    const HeaderDescription description{
        .header = {.title = table.title,
                   .help = table.help,
                   .table = table.kind.type.table,
                   .fields = {},
                   .fixedParts = 3,
                   .keyAccepted = [&](Form &) { return refusalOf(work.accept({Need::Company})); },
                   .heading = table.heading},
        .lines = {.table = table.kind.year.table,
                  .columns = columnsOf(table, filing),
                  .headerParts = 3,
                  .prepare = [&](AnyRow &line) { line.setFiling(filing); },
                  .belongs = [&](const AnyRow &line) { return line.filing() == filing; },
                  .keyCheck = filingAccepted,
                  .beforeDelete = filingAccepted,
                  .afterStore = [&](const AnyRow &, Mode) { work.stamp(); }},
        .linesCaption = {},
        .name = {},
        .linesEntered =
            [&](Window &form) {
                if (const Refusal why = refusalOf(work.accept({Need::FreeDelivery, Need::Transfer})))
                    tell(&form, *why);
            },
    };
    AnyRow header(*table.kind.type.table);
    header.setFiling(filing);
    header.setText(table.kind.type, table.type);
    HeaderForm(opener, description, header).runModal();
}
