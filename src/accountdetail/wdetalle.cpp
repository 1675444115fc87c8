// Detail of an account by concept, each a text of the user's own.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/rowform.h"
#include "accountdetail/totals.h"

namespace {

constexpr int lastNumber = 999;

Refusal giveNumber(Form &form, AnyRow &typed)
{
    if (form.mode() != Mode::Insert)
        return {};
    Row<DETALLE> row(typed);
    const auto number = nextConcept(form.tables(), row.filing(), {row[DETALLE::ImpCtaCod], row[DETALLE::ImpCtaFecD]});
    if (!number)
        return QString("La cuenta admite %1 conceptos").arg(lastNumber);
    typed = row.set(DETALLE::detnro, *number);
    return {};
}

Refusal described(Form &form)
{
    return form.typedRow().empty(DETALLE::detdes) ? Refusal("Escriba el concepto") : Refusal();
}

const FormDescription form{
    .title = "Detalle por concepto ",
    .help = 262428,
    .table = DETALLE::definition,
    .fields = {{.label = "Descripción", .field = DETALLE::detdes, .check = described},
               {.label = "Importe", .field = DETALLE::detimp}},
    .beforeStore = giveNumber,
};

} // namespace

std::optional<int> nextConcept(Tables &tables, const Filing &filing, const Account &account)
{
    int last = 0, firstFree = 1;
    for (const auto &row : tables.rows(DETALLE::idetalle, filing, account.code, account.from)) {
        last = row[DETALLE::detnro];
        if (last == firstFree)
            ++firstFree;
    }
    const int number = last < lastNumber ? last + 1 : firstFree;
    return number <= lastNumber ? std::optional(number) : std::nullopt;
}

Amount psumdetx(Tables &tables, const Filing &filing, const Account &account)
{
    return sumOf(tables, DETALLE::idetalle, DETALLE::detimp, filing, account);
}

void tdetalle(Window &opener, const AnyRow &row, Mode mode)
{
    editRow(opener, form, row, mode);
}

DetailPanel wdetalle(const DetailedAccount &)
{
    Column text = Column::of(" Descripción ", DETALLE::detdes);
    text.whole = true;
    return {
        .title = form.title,
        .help = form.help,
        .rows = {DETALLE::idetalle},
        .columns = {text, Column::of(" Importe ", DETALLE::detimp)},
        .total = psumdetx,
        .form = tdetalle,
    };
}
