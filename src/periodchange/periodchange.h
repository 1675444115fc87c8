// The change of period: from the filing in force to the company's next one. rules.h says what becomes of
// each table, windows.h has the windows.
//
//     PeriodChange change(tables, filing, pfechas(filing.reportDate));
//     change.pinictab(); // whatever ends it, the old period is whole and in force
//     change.pactpara(); // its first write puts the new one in force, complete
#pragma once

#include "tables/tables.h"

// The report date that is proposed to follow another: the next end of a quarter.
Date pfechas(Date reportDate);

// A company's settings of the tables that are offered at its report date, by their names; a new row for
// each that it has none for. `tabzap` "S": the change deletes the old filing's rows and copies none.
std::vector<AnyRow> periodSettings(Tables &tables, const Filing &filing);
void pactconf(Tables &tables, const std::vector<AnyRow> &settings); // stores those that are new or changed

class PeriodChange
{
public:
    // Holds the filing's company data as long as it lives. Throws, in the user's language, when the filing
    // isn't in force or the date isn't later.
    PeriodChange(Tables &tables, const Filing &from, Date next);

    // Writes the new filing, but for its company data. Refuses before any write when a rate is missing.
    void pinictab();

    // Writes the company data; then deletes the old rows of the tables that are set so.
    void pactpara();

private:
    using Batch = std::vector<AnyRow>; // of one table

    bool emptied(const TableDefinition &table) const;
    Batch oldRows(const TableDefinition &table);
    Batch carriedRows(const TableDefinition &table);
    void write(OpenTable::Change::Kind kind, const Batch &rows);
    void removeNewRows();

    Tables &tables_;
    const Filing from_, to_;
    Row<PARAME> company_;
    std::optional<RowLock> hold_;
    std::vector<AnyRow> settings_;
};
