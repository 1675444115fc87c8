// Valuation reserve of an account by instrument.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/rowform.h"
#include "accountdetail/sum.h"

namespace {

const FormDescription form{
    .title = "Reserva Valuacion  a Fondeo",
    .help = 262228,
    .table = RESVALFO::definition,
    .fields = {asKey(codeField("Instrumento", RESVALFO::rvfitrid, INSTRUME::ItrNom, "Instrumentos")),
               nameField(RESVALFO::rvfitrid, INSTRUME::ItrNom),
               {.label = "Importe", .field = RESVALFO::rvfimp}},
};

} // namespace

Amount ptotalde(Tables &tables, const Filing &filing, const Account &account)
{
    return sumOf(tables, RESVALFO::iresvalf, RESVALFO::rvfimp, filing, account);
}

void tresvalf(Window &opener, const AnyRow &row, Mode mode)
{
    Form(opener, form, row, mode).runModal();
}

DetailPanel wresvalf(Tables &tables)
{
    Column name{" Descripción ", Picture::text(40, true),
                lookUp(tables, INSTRUME::iinstrum, {RESVALFO::rvfitrid}, INSTRUME::ItrNom)};
    return {
        .title = "Reserva Valuacion  a Fondeo",
        .help = 262228,
        .rows = {RESVALFO::iresvalf},
        .columns = {Column::of(" Instrumento ", RESVALFO::rvfitrid, true), name,
                    Column::of(" Importe ", RESVALFO::rvfimp)},
        .total = ptotalde,
        .form = tresvalf,
    };
}
