// What the forms behind work lists share.
#include "screen/rowform.h"

#include "screen/holding.h"
#include "screen/list.h"
#include "screen/worklist.h"

namespace {

// Opens forms on the rows of a work list and builds the fields that such forms share. Both editRow
// overloads first tie the description to the opening window, then run the form modally. A field
// made by codeField takes its code from a list the caller gives, or from chooseCode, and has the
// name looked up beside it. The helpers take a table's first tag as its primary key and that tag's
// first part as the code.
AnyTag primaryKey(const AnyField &field)
{
    return {field.table, 0};
}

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
    // Without a choice this is an empty string, which the pick function of codeField takes as a
    // reason to leave the input alone.
    return row ? valueOf(*row, codeIn(name)) : QString();
}

// No way leads to another row, and the list behind the form follows what is added.
void bindToList(FormDescription &form, Window &opener)
{
    form.fixedParts = int(form.table->tags[0].parts.size());
    // The capture copies the form's own step before the assignment replaces it, so that step still
    // runs first. The lambda is mutable because it counts the added rows itself.
    form.afterStore = [own = form.afterStore, &opener, added = 0](Form &window, const AnyRow &row, Mode mode) mutable {
        if (own)
            own(window, row, mode);
        if (mode != Mode::Insert)
            return;
        if (auto *list = dynamic_cast<WorkWindow *>(&opener))
            list->reload();
        window.say(QString("Registros agregados: %1").arg(++added));
    };
}

} // namespace

void editRow(Window &opener, FormDescription form, const AnyRow &row, Mode mode)
{
    bindToList(form, opener);
    Form(opener, form, row, mode).runModal();
}

void editRow(Window &opener, HeaderDescription form, const AnyRow &row, Mode mode)
{
    bindToList(form.header, opener);
    HeaderForm(opener, form, row, mode).runModal();
}

Filter nameFilter(AnyField name)
{
    return Filter::on("Nombre", name);
}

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
            .pick = pick,
            .followers = {nameField({field}, name)}};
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

FormField figureField(const QString &label, std::function<Decimal(Tables &, const AnyRow &)> figure, AnyField stored)
{
    // Without a stored field there is no width to go by, so 16 and 2 serve. The same mask sets the
    // decimals of the shown text.
    const Mask mask = stored ? Mask::of(stored) : Mask::number(16, 2);
    const auto shown = [figure, mask](Tables &tables, const AnyRow &row) {
        return fromText(figure(tables, row).stored(mask.decimals));
    };
    return {.label = label, .field = stored, .use = FormField::Shown, .mask = mask, .shown = shown};
}

Refusal giveNumber(Tables &tables, AnyRow &row)
{
    if (row.number() != 0)
        return {};
    const std::span<const KeyPart> key = row.table().tags[0].parts;
    const int field = key.back().field;
    // A field of width 2 gives "99", so 99 is the highest number.
    const int highest = std::stoi(std::string(std::size_t(row.table().fields[std::size_t(field)].width), '9'));
    int last = 0, firstFree = 1;
    // Counts on the brothers coming in ascending order. With 1, 2 and 4, firstFree stops at 3 and
    // last ends as 4; without brothers the first number is 1.
    for (const AnyRow &brother : tables.rows(keyOf(row, int(key.size()) - 1))) {
        last = brother.whole(field);
        if (last == firstFree)
            ++firstFree;
    }
    // After 1, 2 and 4 the next is 5, but once 99 is taken in a field of two digits, the gap at 3
    // is used. Without a gap firstFree is 100, which is refused below.
    const int number = last < highest ? last + 1 : firstFree;
    if (number > highest)
        return QString("No se admiten más de %1 renglones").arg(highest);
    row.setWhole(field, number);
    return {};
}
