// Monthly tables: a grid of the filing's months, whose amounts are typed for the report quarter only.
// Its header row serves all filings of the company; nobody sees it, but holding it keeps other users out.
#pragma once

#include "screen/lines.h"
#include "solvency/months.h"

// Where one kind of monthly table is stored.
struct MonthlyKind
{
    AnyField type;        // of the header
    AnyField year, month; // of the lines
};
inline const MonthlyKind premiumTables{SOLVPRI::SolvPriTip, SOLVPRI1::SolvPriAni, SOLVPRI1::SolvPriMes};
inline const MonthlyKind claimTables{SOLVSIN::SolvSinTip, SOLVSIN1::SolvSinAni, SOLVSIN1::SolvSinMes};

struct MonthlyTable
{
    QString title;
    int help;
    MonthlyKind kind;
    const char *type;
    std::vector<LineColumn> amounts; // the columns behind the month's own
    bool adjusted = true;            // month, year and coefficient lead a line; else year and month
    Heading heading = {};
};

LineColumn monthFigure(const QString &caption, Amount (PremiumMonth::*figure)() const);
LineColumn monthFigure(const QString &caption, Amount (ClaimMonth::*figure)() const);

void editMonths(Window &opener, const MonthlyTable &table, const Filing &filing);
