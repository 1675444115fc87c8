// Current accounts with the companies whose risks were accepted in reinsurance.
#include "currentaccounts/currentaccounts.h"

#include "currentaccounts/editor.h"

namespace {

// Describes the list of accounts with ceding companies and the form behind it. wctctere builds the
// panel with tctctera as its callback, which tests a deletion first, then adds broker, company and
// currency to the shared account form and opens it.
constexpr char title[] = "Cta. Cte. Reaseguros Activos";
constexpr int help = 262163;

Refusal cedentIsNamed(Form &form)
{
    // The test reads the row as typed in the form, not as stored. A default Refusal lets the field
    // pass.
    return form.typedRow().empty(CTCTERA::ccraempced) ? Refusal("Escriba la empresa cedente") : Refusal();
}

void tctctera(Window &opener, const AnyRow &account, Mode mode)
{
    if (mode == Mode::Delete && !mayDeleteAccount(opener, activeReinsurance, account))
        return;
    // No field is marked with asKey, unlike in the coinsurance form; giveNumber completes the row
    // before it is stored.
    const FormDescription form{
        .title = title,
        .help = help,
        .table = CTCTERA::definition,
        .fields = {{.label = "Corredor", .field = CTCTERA::ccracorrno},
                   {.label = "Empresa cedente", .field = CTCTERA::ccraempced, .check = cedentIsNamed},
                   currencyField(activeReinsurance.valued())},
        .beforeStore = [](Form &at, AnyRow &row) { return giveNumber(at.tables(), row); },
    };
    editAccount(opener, activeReinsurance, accountForm(activeReinsurance, form, account.filing().reportDate), account,
                mode);
}

} // namespace

DetailPanel wctctere(const DetailedAccount &of)
{
    std::vector columns{Column::of(" Corredor ", CTCTERA::ccracorrno),
                        Column::of(" Empresa Cedente ", CTCTERA::ccraempced),
                        nameColumn(" Moneda ", of.tables, MONEDAS::MonNom, {CTCTERA::ccramonid}),
                        rateColumn(" Tipo de Cambio ", of.tables, activeReinsurance.valued())};
    // Only the first heading is given, so both totals keep the default ones of SumHeadings.
    addAmountColumns(columns, of.tables, activeReinsurance, {" Otros Conceptos "});
    // The wording is copied so that the change below stays within this panel.
    WorkWording wording = nationalWording;
    wording.change = "Confirmar";
    return {
        .title = title,
        .help = help,
        .rows = {CTCTERA::ictctera},
        .columns = columns,
        .total = of.total(activeReinsuranceTotal),
        .form = tctctera,
        .wording = wording,
    };
}
