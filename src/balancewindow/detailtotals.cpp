// The detail totals of the balance, without opening the panels.
#include "balancewindow/balancewindow.h"

#include "refdata/refdata.h"

Row<BALANCE> withDetailTotal(Tables &tables, Row<BALANCE> row, const BalanceLine &line)
{
    const Filing filing = row.filing();
    const DescribePanel panel = detailRoute(filing, line.account.code, line.detail).panel;
    if (panel == nullptr)
        return row;
    try {
        return row.set(BALANCE::impdetcal, panel({tables, filing, line.account}).total());
    } catch (const DoesNotFit &) {
        throw std::overflow_error("El total del detalle de la cuenta " + line.account.code + " no cabe en el campo");
    }
}

void refreshDetailTotals(Tables &tables)
{
    const std::optional<Filing> filing = filingInForce(tables);
    if (!filing)
        return;
    const std::map<Account, Row<PLANCTA>> chart = wholeChart(tables);
    Group changes(tables);
    for (const auto &stored : tables.rows(BALANCE::ibalanc2, *filing)) {
        const auto entry = chart.find({stored[BALANCE::ImpCtaCod], stored[BALANCE::ImpCtaFecD]});
        const BalanceLine line = lineOf(stored, entry != chart.end() ? &entry->second : nullptr);
        if (Row<BALANCE> row = withDetailTotal(tables, stored, line); row.changed())
            changes.save(std::move(row));
    }
    changes.commit();
}
