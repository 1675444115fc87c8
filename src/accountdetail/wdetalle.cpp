// Detail of an account by concept, each a text of the user's own.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/totals.h"
#include "screen/rowform.h"

namespace {

// The form has no field for the concept's number, so it is given here, just before the row is
// stored. A true answer from giveNumber becomes the refusal, and the row is then not stored.
Refusal numberConcept(Form &form, AnyRow &row)
{
    return giveNumber(form.tables(), row) ? Refusal("La cuenta admite 999 conceptos") : Refusal();
}

Refusal described(Form &form)
{
    // The panel lists text and amount only, so a row without text could not be told from another.
    return form.typedRow().empty(DETALLE::detdes) ? Refusal("Escriba el concepto") : Refusal();
}

const FormDescription form{
    .title = "Detalle por concepto ",
    .help = 262428,
    .table = DETALLE::definition,
    .fields = {{.label = "Descripción", .field = DETALLE::detdes, .check = described},
               {.label = "Importe", .field = DETALLE::detimp}},
    .beforeStore = numberConcept,
};

} // namespace

Amount psumdetx(Tables &tables, const Filing &filing, const Account &account)
{
    // Amounts are added as they stand, without a rate. An account with no rows gives the Amount
    // that sumOf starts from.
    return sumOf(tables, DETALLE::idetalle, DETALLE::detimp, filing, account);
}

void tdetalle(Window &opener, const AnyRow &row, Mode mode)
{
    editRow(opener, form, row, mode);
}

DetailPanel wdetalle(const DetailedAccount &of)
{
    Column text = Column::of(" Descripción ", DETALLE::detdes);
    text.whole = true;
    return {
        .title = form.title,
        .help = form.help,
        .rows = {DETALLE::idetalle},
        .columns = {text, Column::of(" Importe ", DETALLE::detimp)},
        .total = of.total(psumdetx),
        .form = tdetalle,
        .wording = plainWording,
    };
}
