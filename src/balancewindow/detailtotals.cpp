// What the balance keeps of the rows behind it, without opening the panels.
#include "balancewindow/balancewindow.h"

#include "refdata/refdata.h"

Row<BALANCE> withDetailTotal(Tables &tables, Row<BALANCE> row, const BalanceLine &line)
{
    const Filing filing = row.filing();
    // A route that has only a message gives no panel either, and then the row goes back unchanged.
    const DescribePanel panel = detailRoute(filing, line.account.code, line.detail).panel;
    return panel == nullptr ? row : setTotal(row, BALANCE::impdetcal, panel({tables, filing, line.account}).total());
}

std::string followDetails(Tables &tables, const Filing &filing)
{
    // The chart is read once for all lines. An account is looked up by its code and its date
    // together, and a line whose account is not in it is still handled, with a null entry.
    const std::map<Account, Row<PLANCTA>> chart = wholeChart(tables);
    Group changes(tables);
    for (const auto &stored : tables.rows(BALANCE::ibalanc2, filing)) {
        const auto entry = chart.find({stored[BALANCE::ImpCtaCod], stored[BALANCE::ImpCtaFecD]});
        const BalanceLine line = lineOf(stored, entry != chart.end() ? &entry->second : nullptr);
        if (Row<BALANCE> row = withDetailTotal(tables, stored, line); row.changed())
            changes.save(std::move(row));
    }
    // Chapter 10 joins the same group before the commit, so that its changes are stored along with
    // the detail totals.
    std::string why = pcargcap(tables, filing, changes);
    changes.commit();
    return why;
}

void refreshDetailTotals(Tables &tables)
{
    if (const std::optional<Filing> filing = filingInForce(tables))
        followDetails(tables, *filing);
}
