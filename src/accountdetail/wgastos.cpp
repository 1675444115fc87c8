// Detail of an account by expense: those of the catalogue, and others named by a text.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/totals.h"
#include "screen/rowform.h"

namespace {

// The code may stay empty, for an expense outside the catalogue. Reaching through `names` relies
// on codeField having filled it in.
FormField expenseField()
{
    FormField field = asKey(codeField("Gasto", GTOSIMP::gtoimpcod, GASTOS::gtodes, "Gastos"));
    field.names->optional = true;
    return field;
}

Refusal isNamed(Form &form)
{
    // Looks at the row as typed, since neither field is stored yet. A code alone passes, a text
    // alone passes, and only both empty is refused.
    const AnyRow row = form.typedRow();
    return row.empty(GTOSIMP::gtoimpcod) && row.empty(GTOSIMP::gtoimpdesn)
               ? Refusal("Indique un gasto o describa uno no codificado")
               : Refusal();
}

// Code and text are both marked as key, as either can name the expense. The text is open only
// while the code is empty, so a catalogued expense is not described a second time.
const FormDescription form{
    .title = "Gastos",
    .help = 262352,
    .table = GTOSIMP::definition,
    .fields = {expenseField(),
               {.label = "Gasto no codificado",
                .field = GTOSIMP::gtoimpdesn,
                .use = FormField::Key,
                .check = isNamed,
                .openWhile = [](Tables &, const AnyRow &row) { return row.empty(GTOSIMP::gtoimpcod); }},
               {.label = "Importe", .field = GTOSIMP::gtoimpimp}},
};

} // namespace

Amount psumgtos(Tables &tables, const Filing &filing, const Account &account)
{
    // Coded and uncoded expenses count alike, since the sum goes by account and never looks at how
    // a row is named.
    return sumOf(tables, GTOSIMP::igtosimp, GTOSIMP::gtoimpimp, filing, account);
}

void tgtosimp(Window &opener, const AnyRow &row, Mode mode)
{
    editRow(opener, form, row, mode);
}

DetailPanel wgastos(const DetailedAccount &of)
{
    // The description is looked up by code, which gives nothing for an uncoded expense; that is
    // why its text has a column of its own. The total keeps a copy of `of`, but its Tables only by
    // reference, so they must outlive the panel.
    return {
        .title = form.title,
        .help = form.help,
        .rows = {GTOSIMP::igtosimp},
        .columns = {Column::of(" Gasto ", GTOSIMP::gtoimpcod),
                    nameColumn(" Descripcion  ", of.tables, GASTOS::gtodes, {GTOSIMP::gtoimpcod}),
                    Column::of(" Gasto no codificado ", GTOSIMP::gtoimpdesn),
                    Column::of(" Importe  ", GTOSIMP::gtoimpimp)},
        .total = of.total(psumgtos),
        .form = tgtosimp,
        .wording = nationalWording,
    };
}
