#include "accountdetail/rowform.h"

#include "refdata/refdata.h"
#include "screen/list.h"

namespace {

AnyTag primaryKey(const AnyField &field)
{
    return {field.table, 0};
}

AnyField codeIn(const AnyField &name)
{
    return {name.table, name.table->tags[0].parts[0].field};
}

Decimal rateOf(Tables &tables, const AnyRow &row, const AnyField &currency, const AnyField &day)
{
    return exchangeRate(tables, row.text(currency.index), row.date(day.index));
}

// Any reference table as a list to choose from.
QString chooseCode(Window &opener, const AnyField &name)
{
    Filter byName = Filter::on("Nombre", name);
    byName.anyCase = true;
    const ListDescription list{
        .title = "Selection List " + fromText(std::string(name.table->name)),
        .help = opener.helpTopic(),
        .order = primaryKey(name),
        .filters = {byName},
        .columns = {Column::of("Código", codeIn(name)), Column::of("Nombre", name)},
    };
    const auto row = chooseRow(opener, list);
    return row ? valueOf(*row, codeIn(name).index) : QString();
}

} // namespace

FormField codeField(const QString &label, AnyField field, AnyField name, const char *table, CodeList list)
{
    const auto pick = [field, name, list](Form &form) {
        const QString code = list ? fromText(list(form)) : chooseCode(form, name);
        if (!code.isEmpty())
            form.input(field).setValue(code);
    };
    return {.label = label,
            .field = field,
            .capitals = true,
            .names = Named{.tag = primaryKey(name), .table = table},
            .pick = pick};
}

FormField nameField(AnyField code, AnyField name)
{
    const auto shown = [code, name](Tables &tables, const AnyRow &row) {
        const auto named = rowNamed(tables, primaryKey(name), row, {code});
        return named ? valueOf(*named, name.index) : QString();
    };
    return {.use = FormField::Shown, .picture = Picture::of(name), .beside = true, .shown = shown};
}

FormField asKey(FormField field)
{
    field.use = FormField::Key;
    return field;
}

FormField rateDayField(AnyField currency, AnyField day)
{
    const auto check = [currency, day](Form &form) {
        return rateOf(form.tables(), form.typedRow(), currency, day).isZero()
                   ? Refusal("No hay tipo de cambio de la moneda en esa fecha")
                   : Refusal();
    };
    return {.label = "Fecha Tipo de Cambio", .field = day, .check = check};
}

FormField rateField(AnyField currency, AnyField day)
{
    const auto shown = [currency, day](Tables &tables, const AnyRow &row) {
        return fromText(rateOf(tables, row, currency, day).stored(TIPOCAMB::TipCamImp.definition().decimals));
    };
    return {.label = "Tipo de Cambio",
            .use = FormField::Shown,
            .picture = Picture::of(TIPOCAMB::TipCamImp),
            .beside = true,
            .shown = shown};
}
