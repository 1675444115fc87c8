// The statement of changes in equity, to be typed and checked.
#include "equity/windows.h"

#include "equity/equity.h"
#include "refdata/fields.h"
#include "screen/typedgrid.h"
#include "validation/windows.h"

// Shows the filing's lines in a grid where five amounts each can be typed, and checks them on
// request. Typed rows go to pactimpe to be stored, while the last column is worked out by
// lineTotal and never typed. The check reads the stored rows back through pval_evp.
void wevpatne(Window &opener, const Filing &filing)
{
    Tables &tables = opener.tables();
    const auto check = [&](TypedWindow &window) {
        // pval_evp reads the tables and not the grid, so it runs only when total() reports
        // success.
        if (window.total())
            validateWith(window, filing, [&] { return pval_evp(tables, filing); });
    };
    const TypedGrid grid{
        .title = "Estado de Evolucion del Patrimonio ",
        .help = 262191,
        .heading = filingHeading(tables, filing),
        .rows = [&] { return allOf(tables.rows(EVPNIMP::ievpnimp, filing)); },
        .store = [&](const auto &typed) { pactimpe(tables, typed); },
        .columns =
            {
                {nameColumn("", tables, EVPATNET::evpnnom, {EVPNIMP::evpncod})},
                typedColumn(" Capital ", EVPNIMP::evpnimp1),
                typedColumn(" Aportes y compromisos a capit. ", EVPNIMP::evpnimp2),
                typedColumn(" Ajustes de patrimonio ", EVPNIMP::evpnimp3),
                typedColumn(" Reservas ", EVPNIMP::evpnimp4),
                typedColumn(" Resultados acumulados ", EVPNIMP::evpnimp5),
                {figureColumn(" Patrimonio Total ", [](const AnyRow &line) { return lineTotal(Row<EVPNIMP>(line)); })},
            },
        .commands = {{"&Totalizar", &TypedWindow::total}, {"Vali&dar", check}},
    };
    // The grid's functions refer to locals of this function, so the window must be done with them
    // before it returns.
    TypedWindow(opener, grid).runModal();
}
