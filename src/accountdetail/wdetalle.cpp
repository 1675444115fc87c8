// Detail of an account by concept, each a text of the user's own.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/sum.h"

namespace {

constexpr int lastNumber = 999;

// A new row gets the number behind the last one, or else the first free one.
Refusal number(Form &form, AnyRow &typed)
{
    if (form.mode() != Mode::Insert)
        return {};
    Row<DETALLE> row(typed);
    const auto others =
        form.tables().rows(DETALLE::idetalle, row.filing(), row[DETALLE::ImpCtaCod], row[DETALLE::ImpCtaFecD]);
    const auto last = others.backward().first();
    int number = last ? (*last)[DETALLE::detnro] + 1 : 1;
    if (number > lastNumber) {
        number = 1;
        for (const auto &other : others)
            if (other[DETALLE::detnro] == number)
                ++number;
    }
    if (number > lastNumber)
        return "La cuenta admite 999 conceptos";
    typed = row.set(DETALLE::detnro, number);
    return {};
}

Refusal described(Form &form)
{
    return form.typedRow().empty(DETALLE::detdes.index) ? Refusal("Escriba el concepto") : Refusal();
}

const FormDescription form{
    .title = "Detalle por concepto ",
    .help = 262428,
    .table = DETALLE::definition,
    .fields = {{.label = "Descripción", .field = DETALLE::detdes, .check = described},
               {.label = "Importe", .field = DETALLE::detimp}},
    .beforeStore = number,
};

} // namespace

Amount psumdetx(Tables &tables, const Filing &filing, const Account &account)
{
    return sumOf(tables, DETALLE::idetalle, DETALLE::detimp, filing, account);
}

void tdetalle(Window &opener, const AnyRow &row, Mode mode)
{
    Form(opener, form, row, mode).runModal();
}

DetailPanel wdetalle(Tables &)
{
    return {
        .title = "Detalle por concepto ",
        .help = 262428,
        .rows = {DETALLE::idetalle},
        .columns = {Column::of(" Descripción ", DETALLE::detdes), Column::of(" Importe ", DETALLE::detimp)},
        .total = psumdetx,
        .form = tdetalle,
    };
}
