// Values that tables keep beside the rows from which they follow.
#include "setup/setup.h"

#include "balancewindow/balancewindow.h"
#include "company/company.h"
#include "refdata/refdata.h"

namespace {

// Lets every row of a table follow, and stores those that changed together.
template <class Table, class Follow> void refresh(Tables &tables, Follow follow)
{
    Group changes(tables);
    for (const AnyRow &stored : tables.rows(KeyStart({Table::definition, 0}))) {
        Row<Table> row(stored);
        follow(row);
        if (row.changed())
            changes.save(std::move(row));
    }
    changes.commit();
}

// Without a rate, or without an amount in the row's currency, the stored value is the best there is.
template <class Table>
void refreshNational(Tables &tables, const Field<Table, Decimal> &national, const Field<Table, Decimal> &amount,
                     const Field<Table, std::string> &currency)
{
    refresh<Table>(tables, [&](Row<Table> &row) {
        const Decimal value = row[amount] * exchangeRate(tables, row[currency], row[Table::TipCamFec]);
        if (!value.isZero())
            row.set(national, value.rounded(2));
    });
}

} // namespace

void qzr26(Tables &tables)
{
    refreshNational(tables, CUOTAPAR::cfiimpmn, CUOTAPAR::cfiimpmo, CUOTAPAR::cfimonid);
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
        row.set(PLANCTA::ctaintsec, parent ? (*parent)[PLANCTA::basctasec] : 0);
    });
}

void qzr93(Tables &tables)
{
    refreshNational(tables, VALIIF::valiifvrmn, VALIIF::valiifvrmo, VALIIF::valiifmoni);
}

void qzr151(Tables &tables)
{
    refresh<VALEMPU>(tables, [&](Row<VALEMPU> &row) {
        followRate(row, exchangeRate(tables, row[VALEMPU::ValEmpMonI], row[VALEMPU::TipCamFec]));
    });
}

void qzlred(Tables &tables)
{
    qzr26(tables);
    qzr32(tables);
    qzr52(tables);
    qzr93(tables);
    qzr151(tables);
    refreshDetailTotals(tables);
}
