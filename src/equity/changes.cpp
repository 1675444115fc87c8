// The statement of changes in equity, and its checks.
#include "equity/equity.h"

#include "filingreport/filingreport.h"
#include "tables/text.h"

namespace {

// Lines of the statement.
constexpr int atStart = 2, adjustedStart = 4, atEnd = 38, ofAllParts = 46;

// These run parallel to equityColumns: checkSums takes the name at the same index as the amount,
// so both arrays need the same order and length. A column added there without a name here would be
// read past the end.
constexpr const char *columnNames[] = {"Capital", "Aportes y compromisos a capit.", "Ajustes de patrimonio", "Reservas",
                                       "Resultados acumulados"};

// Pairs the stored amounts of a line with its definition, which decides how the checks treat it. A
// positive sumsFrom makes it a total, "N" without one a caption, and the rest are ordinary lines.
struct Line
{
    Row<EVPNIMP> amounts;
    Row<EVPATNET> kind; // an empty row for a line that isn't known

    int code() const { return amounts[EVPNIMP::evpncod]; }
    int sumsFrom() const { return kind[EVPATNET::evpnsuma]; }
    bool caption() const { return sumsFrom() <= 0 && kind[EVPATNET::evpning] == "N"; } // prints no amounts
    // Totals are left out here, so that a subtotal inside the range of a larger total isn't
    // counted twice.
    bool ordinary() const { return sumsFrom() <= 0 && !caption(); }
    std::string name() const { return std::string(trimmed(kind[EVPATNET::evpnnom])); }
};

void checkSums(const Line &total, const std::vector<Line> &lines, Findings &findings)
{
    for (std::size_t column = 0; column < std::size(equityColumns); ++column) {
        Amount sum;
        for (const Line &line : lines)
            if (line.ordinary() && line.code() >= total.sumsFrom() && line.code() < total.code())
                sum += line.amounts[equityColumns[column]];
        if (const Amount typed = total.amounts[equityColumns[column]]; typed != sum)
            findings.push_back({Finding::Error, total.name() + ", " + columnNames[column] + ": el importe " +
                                                    typed.shown(2) + " difiere de la suma de sus renglones, " +
                                                    sum.shown(2)});
    }
}

} // namespace

Amount lineTotal(const Row<EVPNIMP> &line)
{
    Amount total;
    for (const auto &column : equityColumns)
        total += line[column];
    return total;
}

// Saves only the lines that were changed, as one group that is committed after the last of them.
void pactimpe(Tables &tables, const std::vector<AnyRow> &typed)
{
    Group changes(tables);
    for (const AnyRow &line : typed)
        if (line.changed())
            changes.save(Row<EVPNIMP>(line));
    changes.commit();
}

Findings pval_evp(Tables &tables, const Filing &filing)
{
    std::vector<Line> lines;
    // A code that EVPATNET lacks gets an empty definition, so its amounts stay in the list instead
    // of being dropped. The list is completed before any check, because checkSums needs all the
    // lines for each total.
    for (const auto &line : tables.rows(EVPNIMP::ievpnimp, filing))
        lines.push_back({line, tables.find(EVPATNET::ievpatne, line[EVPNIMP::evpncod]).value_or(Row<EVPATNET>())});
    // This is the whole of account "3.", without the deduction of "1.4.4." that ppatcont makes.
    const Amount equity = accountAmount(tables, filing, "3.");

    Findings findings;
    for (const Line &line : lines) {
        if (line.sumsFrom() > 0)
            checkSums(line, lines, findings);
        // checkSums passes over captions, so an amount typed into one would show up in no sum. It
        // is reported here instead.
        if (line.caption() &&
            std::ranges::any_of(equityColumns, [&](const auto &column) { return !line.amounts[column].isZero(); }))
            findings.push_back(
                {Finding::Error, line.name() + ": los importes de un título no se imprimen ni se suman"});
        // Just these two lines are held against the balance, with their five columns added
        // together.
        const bool final = line.code() == atEnd || line.code() == ofAllParts;
        if (const Amount total = lineTotal(line.amounts); final && total != equity)
            findings.push_back({Finding::Error, line.name() + ": el Patrimonio Total " + total.shown(2) +
                                                    " difiere del importe de la cuenta 3., " + equity.shown(2)});
    }
    return findings;
}

void carryEquity(Tables &tables, const NextPeriod &period, std::vector<AnyRow> &rows)
{
    // The rows that the earlier filing lacks are added before the year-end step, so that the loop
    // below fills them as well.
    for (const auto &line : tables.rows(EVPATNET::ievpatne))
        if (!tables.find(EVPNIMP::ievpnimp, period.from, line[EVPATNET::evpncod]))
            rows.push_back(Row<EVPNIMP>().set(EVPNIMP::evpncod, line[EVPATNET::evpncod]));
    // Within the same year the amounts already in the rows are carried on as they are.
    if (!period.yearEnd())
        return;
    const auto closing = tables.find(EVPNIMP::ievpnimp, period.from, atEnd).value_or(Row<EVPNIMP>());
    for (AnyRow &row : rows) {
        const int line = row.whole(EVPNIMP::evpncod);
        for (const auto &column : equityColumns)
            row.setDecimal(column,
                           line == atStart || line == adjustedStart || line == atEnd ? closing[column] : Amount());
    }
}
