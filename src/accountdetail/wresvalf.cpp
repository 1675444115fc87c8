// Valuation reserve of an account by instrument.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/totals.h"
#include "screen/rowform.h"

namespace {

// Lets the user list, edit and total an account's reserve rows by instrument. One form description
// serves the edit form and gives the panel its title and help. The panel edits through tresvalf
// and takes its total from ptotalde, which sums rvfimp over the rows of one filing and account.
const FormDescription form{
    .title = "Reserva Valuacion  a Fondeo",
    .help = 262228,
    .table = RESVALFO::definition,
    .fields = {asKey(codeField("Instrumento", RESVALFO::rvfitrid, INSTRUME::ItrNom, "Instrumentos")),
               {.label = "Importe", .field = RESVALFO::rvfimp}},
};

} // namespace

Amount ptotalde(Tables &tables, const Filing &filing, const Account &account)
{
    return sumOf(tables, RESVALFO::iresvalf, RESVALFO::rvfimp, filing, account);
}

void tresvalf(Window &opener, const AnyRow &row, Mode mode)
{
    editRow(opener, form, row, mode);
}

DetailPanel wresvalf(const DetailedAccount &of)
{
    // Built apart because it brings its own mask. The name is found through rvfitrid, the field
    // that the first column shows as it is.
    Column name{" Descripción ", Mask::text(40, true),
                lookUp(of.tables, INSTRUME::iinstrum, {RESVALFO::rvfitrid}, INSTRUME::ItrNom)};
    return {
        .title = form.title,
        .help = form.help,
        .rows = {RESVALFO::iresvalf},
        .columns = {Column::of(" Instrumento ", RESVALFO::rvfitrid, true), name,
                    Column::of(" Importe ", RESVALFO::rvfimp)},
        .total = of.total(ptotalde),
        .form = tresvalf,
        .wording = plainWording,
    };
}
