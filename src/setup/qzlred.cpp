// Values that tables keep beside the rows from which they follow.
#include "setup/setup.h"

#include "balancewindow/balancewindow.h"
#include "company/company.h"
#include "refdata/refdata.h"

namespace {

// Lets every row of a table follow, and stores those that changed together.
template <class Table, class Follow> void refresh(Tables &tables, Follow follow)
{
    // Gathers the changes of the whole table for one commit. Rows that come out the same aren't
    // written, so a run over correct values stores nothing.
    Group changes(tables);
    for (const AnyRow &stored : tables.rows(KeyStart({Table::definition, 0}))) {
        Row<Table> row(stored);
        follow(row);
        if (row.changed())
            changes.save(std::move(row));
    }
    changes.commit();
}

// Values in national currency.
template <class Table> void refreshValues(Tables &tables, const Field<Table, std::string> &currency)
{
    // Each row is converted at the rate of its own currency and its own TipCamFec, not at one date
    // for the whole table.
    refresh<Table>(
        tables, [&](Row<Table> &row) { followRate(row, exchangeRate(tables, row[currency], row[Table::TipCamFec])); });
}

} // namespace

void qzr26(Tables &tables)
{
    refreshValues(tables, CUOTAPAR::cfimonid);
}

void qzr32(Tables &tables)
{
    refresh<ENTREGAS>(tables,
                      [&](Row<ENTREGAS> &row) { row.set(ENTREGAS::infulttrf, pobtultt(tables, row.filing())); });
}

void qzr52(Tables &tables)
{
    refresh<PLANCTA>(tables, [&](Row<PLANCTA> &row) {
        const auto parent = tables.find(PLANCTA::iplancta, row[PLANCTA::ctaintcod], row[PLANCTA::ctaintfecd]);
        // The parent is looked up by code and starting date; an account without one gets 0.
        row.set(PLANCTA::ctaintsec, parent ? (*parent)[PLANCTA::basctasec] : 0);
    });
}

void qzr93(Tables &tables)
{
    refreshValues(tables, VALIIF::valiifmoni);
}

void qzr151(Tables &tables)
{
    refreshValues(tables, VALEMPU::ValEmpMonI);
}

void qzlred(Tables &tables)
{
    qzr26(tables);
    qzr32(tables);
    qzr52(tables);
    qzr93(tables);
    qzr151(tables);
    // Has to stay last: the totals add values in national currency that the calls above may just
    // have changed.
    refreshDetailTotals(tables);
}
