// What the forms of detail rows share.
#include "accountdetail/rowform.h"

#include "screen/list.h"

namespace {

// Tag 0 is the one whose parts codeIn and editRow also read, so lookups, lists and fixed keys all
// go by the same order.
AnyTag primaryKey(const AnyField &field)
{
    return {field.table, 0};
}

// Takes the first part of tag 0 as the code. With a key of several parts the later ones would be
// ignored, so this suits tables that one code identifies.
AnyField codeIn(const AnyField &name)
{
    return {name.table, name.table->tags[0].parts[0].field};
}

// Any reference table as a list to choose from.
QString chooseCode(Window &opener, const AnyField &name)
{
    const ListDescription list{
        .title = "Selection List " + fromText(std::string(name.table->name)),
        .help = opener.helpTopic(),
        .order = primaryKey(name),
        .filters = {nameFilter(name)},
        .columns = {Column::of("Código", codeIn(name)), Column::of("Nombre", name)},
    };
    const auto row = chooseRow(opener, list);
    // Leaving the list without a row gives an empty string, which the pick of codeField takes as
    // no choice.
    return row ? valueOf(*row, codeIn(name)) : QString();
}

} // namespace

void editRow(Window &opener, FormDescription form, const AnyRow &row, Mode mode)
{
    form.fixedParts = int(form.table->tags[0].parts.size()); // no way leads to another row
    int added = 0;
    // The form is empty again after a new row, and the panel lists it only when the form closes.
    form.afterStore = [own = form.afterStore, &added](Form &window, const AnyRow &stored, Mode done) {
        // `own` was copied before the new hook took its place in `form`, so a form's own step,
        // such as followInTwins, still runs, and runs before the message.
        if (own)
            own(window, stored, done);
        if (done == Mode::Insert)
            window.say(QString("Registros agregados: %1").arg(++added));
    };
    // The hook counts in the local `added` by reference. That holds because runModal returns only
    // once the form is closed.
    Form(opener, form, row, mode).runModal();
}

Filter nameFilter(AnyField name)
{
    Filter filter = Filter::on("Nombre", name);
    filter.anyCase = true;
    return filter;
}

FormField codeField(const QString &label, AnyField field, AnyField name, const char *table, CodeList list)
{
    const auto pick = [field, name, list](Form &form) {
        // A list passed by the caller takes the place of the table's own rows. An empty answer
        // leaves what the field already holds.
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

FormField nameField(const std::vector<AnyField> &code, AnyField name)
{
    return beside(lookedUpField("", name, code));
}

FormField asKey(FormField field)
{
    field.use = FormField::Key;
    return field;
}

FormField rateDayField(const Valued &valued)
{
    // A rate of zero stands for one that is not stored, and the day is refused. The check values
    // the row as typed so far, not the stored one.
    const auto check = [valued](Form &form) {
        return valued.rate(form.tables(), form.typedRow()).isZero()
                   ? Refusal("No hay tipo de cambio de la moneda en esa fecha")
                   : Refusal();
    };
    return {.label = "Fecha Tipo de Cambio", .field = valued.day, .check = check};
}

FormField rateField(const Valued &valued)
{
    // One mask sets both how the rate is displayed and how many decimals its text is given, so the
    // two can't differ.
    const Mask mask = Mask::of(TIPOCAMB::TipCamImp);
    const auto shown = [valued, mask](Tables &tables, const AnyRow &row) {
        return fromText(valued.rate(tables, row).stored(mask.decimals));
    };
    return {.label = "Tipo de Cambio", .use = FormField::Shown, .mask = mask, .shown = shown};
}

FormField nationalField(const QString &label, const Valued &valued, AnyField stored)
{
    // The amount is worked out from the row each time it is shown, to two decimals, and is not
    // read back from `stored`. Without a `stored` field the mask of the balance's amount is used,
    // as Mask::of needs some field to go by.
    const auto shown = [valued](Tables &tables, const AnyRow &row) {
        return fromText(valued.national(tables, row).stored(2));
    };
    return {.label = label,
            .field = stored,
            .use = FormField::Shown,
            .mask = Mask::of(stored ? stored : AnyField(BALANCE::impperact)),
            .shown = shown};
}
