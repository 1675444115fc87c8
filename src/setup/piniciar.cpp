// The first filing of a company.
#include "setup/setup.h"

#include "analyticbalance/analyticbalance.h"

void piniciar(Tables &tables, const Filing &filing)
{
    Group rows(tables); // those that exist stay as they are
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    // A company that isn't in EMPRESAS counts as no reinsurer.
    const bool reinsurer = company && (*company)[EMPRESAS::emprea] == "S";
    rows.insert(Row<PARAME>().set(filing).set(PARAME::parciareas, reinsurer ? "S" : "N"));
    rows.insert(Row<TRANSFER>().set(filing));
    rows.insert(Row<ENTREGAS>().set(filing));
    for (const auto &heading : tables.rows(BSUSO::ibsuso))
        rows.insert(Row<BUSOIMP>().set(filing).set(BUSOIMP::busocod, heading[BSUSO::busocod]));
    for (const auto &line : tables.rows(EVPATNET::ievpatne))
        rows.insert(Row<EVPNIMP>().set(filing).set(EVPNIMP::evpncod, line[EVPATNET::evpncod]));
    // These rows are moved, not copied: each gets the filing and its original goes in the same
    // commit. A later filing therefore finds none left to take over.
    for (const auto &item : tables.rows(PATNETO::ipatneto, "")) { // the delivered ones, without a filing
        rows.insert(Row<PATNETO>(item).set(filing));
        rows.remove(item);
    }
    rows.commit();
    // Called after the commit, so that it finds the new rows in the tables.
    parmarba(tables, filing);
}
