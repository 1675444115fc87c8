// Detail of reinsurance premiums and claims by country.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/totals.h"
#include "company/windows.h"
#include "screen/rowform.h"

namespace {

// Lets the user list, edit and total an account's premium and claim rows by country. The form is
// described once, and its title and help serve the panel too. The panel opens tprysixp to edit a
// row and gets its total from pimppysm, which sums pysimp over the rows of one filing and account.
const FormDescription form{
    .title = "Primas y Siniestros por Pais",
    .help = 262225,
    .table = PRYSIXPA::definition,
    .fields = {asKey(codeField("Pais", PRYSIXPA::pyspaicod, PAISES::painom, "Paises", wqz01y0)),
               {.label = "Importe", .field = PRYSIXPA::pysimp}},
};

} // namespace

Amount pimppysm(Tables &tables, const Filing &filing, const Account &account)
{
    return sumOf(tables, PRYSIXPA::iprysixp, PRYSIXPA::pysimp, filing, account);
}

void tprysixp(Window &opener, const AnyRow &row, Mode mode)
{
    editRow(opener, form, row, mode);
}

DetailPanel wpysxpai(const DetailedAccount &of)
{
    // Both commands sort by column 0, which shows the country's name and not its code, so a new
    // order of the columns changes what they sort by.
    return {
        .title = form.title,
        .help = form.help,
        .rows = {PRYSIXPA::iprysixp},
        .columns = {nameColumn(" Pais ", of.tables, PAISES::painom, {PRYSIXPA::pyspaicod}),
                    Column::of(" Importe ", PRYSIXPA::pysimp)},
        .total = of.total(pimppysm),
        .form = tprysixp,
        .commands = {{"a&sc", [](WorkWindow &panel) { panel.grid().sort(0, Qt::AscendingOrder); }},
                     {"&desc", [](WorkWindow &panel) { panel.grid().sort(0, Qt::DescendingOrder); }}},
        .wording = plainWording,
    };
}
