// The form of a current account, and its columns.
#include "currentaccounts/editor.h"

#include "screen/messages.h"

#include <functional>

namespace {

// Builds what the windows of current accounts share out of one AccountKind. accountForm extends a
// form begun by the caller with the kind's amounts, its computed sums and the table of other
// concepts, and editAccount opens the result after filling in a new account. Form and list bind
// the same AccountKind methods, so both take their sums from one computation. The bindings hold
// the address of the kind, which must therefore outlive them.
FormField totalField(const QString &label, const AccountKind &kind,
                     Amount (AccountKind::*figure)(Tables &, const AnyRow &) const)
{
    FormField field = figureField(label, std::bind_front(figure, &kind));
    field.below = true;
    field.strong = figure != &AccountKind::otherConcepts;
    return field;
}

LinesDescription conceptLines(const AccountKind &kind)
{
    // The empty concept is tested first, so giveNumber is reached only by a line that has its
    // text.
    const auto complete = [&kind](Tables &tables, AnyRow &line) {
        return line.empty(kind.conceptText) ? Refusal("Escriba el concepto") : giveNumber(tables, line);
    };
    return {.table = kind.conceptAmount.table,
            .columns = {{"Concepto", kind.conceptText}, {"Importe", kind.conceptAmount}},
            .headerParts = int(kind.currency.table->tags[0].parts.size()),
            .beforeStore = complete};
}

} // namespace

HeaderDescription accountForm(const AccountKind &kind, FormDescription form, Date reportDate)
{
    // An item that doesn't count at the report date stays editable and is only marked. The loop
    // must go by reference: the first item, which begins the new column, is recognised by its
    // address.
    for (const AccountItem &item : kind.items)
        form.fields.push_back({.label = item.label + QString(item.countsAt(reportDate) ? "" : " (no suma)"),
                               .field = item.field,
                               .newColumn = &item == &kind.items.front()});
    form.fields.push_back(totalField("Otros conceptos", kind, &AccountKind::otherConcepts));
    form.fields.push_back(beside(totalField("Importe Total MO", kind, &AccountKind::total)));
    form.fields.push_back(beside(forBalance(totalField("Importe Total MN", kind, &AccountKind::national))));
    return {.header = form, .lines = conceptLines(kind), .linesCaption = "Otros conceptos", .name = "esta cuenta"};
}

void editAccount(Window &opener, const AccountKind &kind, const HeaderDescription &form, AnyRow account, Mode mode)
{
    if (mode == Mode::Insert) {
        account.setText(kind.isNew, "S");
        account.setDate(kind.rateDay, account.filing().reportDate);
    }
    editRow(opener, form, account, mode);
}

bool mayDeleteAccount(Window &opener, const AccountKind &kind, const AnyRow &account)
{
    // An account marked "S" may go whatever its balance. An older one with an opening balance of 0
    // may go too, while one with 150 is kept.
    if (account.text(kind.isNew) == "S" || account.decimal(kind.opening()).isZero())
        return true;
    tell(&opener, "No puede borrar registros de trimestres anteriores si el saldo inicial no es cero");
    return false;
}

void addAmountColumns(std::vector<Column> &columns, Tables &tables, const AccountKind &kind, const SumHeadings &sums)
{
    for (const AccountItem &item : kind.items)
        if (item.heading != nullptr)
            columns.push_back(Column::of(item.heading, item.field));
    const auto add = [&](const char *heading, auto figure) {
        columns.push_back(figureColumn(heading, std::bind_front(figure, &kind, std::ref(tables))));
    };
    add(sums.others, &AccountKind::otherConcepts);
    add(sums.total, &AccountKind::total);
    add(sums.national, &AccountKind::national);
    // This marks whatever column was added last, so the national sum has to stay the last call of
    // add.
    columns.back().totalled = true;
}
