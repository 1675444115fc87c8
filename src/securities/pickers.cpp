// The pickers of types and instruments, and the fields that the forms of securities share.
#include "securities/forms.h"

#include "screen/list.h"
#include "screen/messages.h"

namespace {

// Adds a check behind the one that a field has.
FormField alsoChecking(FormField field, std::function<Refusal(Form &)> check)
{
    // The field's own check is copied into the capture before it is replaced. It runs first and
    // its refusal wins, so nested calls check in the order in which they were added:
    // acquiredField() first asks for a day, then tests it.
    field.check = [first = field.check, check](Form &form) {
        const Refusal why = first ? first(form) : Refusal();
        return why ? why : check(form);
    };
    return field;
}

void showAsStored(std::vector<FormField> &fields)
{
    for (FormField &field : fields) {
        // A field that has none in the table has nothing stored to show, so it keeps its
        // calculation. Followers are treated the same way, at any depth.
        if (field.field)
            field.shown = nullptr;
        showAsStored(field.followers);
    }
}

} // namespace

std::optional<AnyRow> chooseAgain(Window &opener, const ListDescription &rows,
                                  const std::function<bool(const AnyRow &)> &passed)
{
    ListWindow list(opener, rows, KeyStart(rows.order));
    Grid &grid = list.grid();
    // `place` counts along with the cursor, so the loop also ends when next() can't move: with
    // three rows that are all passed, the cursor stays at 2 while `place` becomes 3. In an empty
    // grid the index is -1, not 0, and current() isn't touched.
    for (int place = 0; grid.currentIndex().row() == place && passed(*grid.current()); ++place)
        grid.next();
    list.exec();
    return list.chosen();
}

bool chooseType(Window &opener, const TypeTest &offers, std::string &type)
{
    const ListDescription types{
        .title = "Tipo de instrumento",
        .help = opener.helpTopic(),
        .order = TPOITRCA::itpoitr,
        .filters = {},
        .columns = {Column::of("Nombre", TPOITRCA::TItNom), Column::of("Tipo", TPOITRCA::TItId)},
        .takes = [&](const AnyRow &row) { return offers(row.text(TPOITRCA::TItId)); },
    };
    // Relies on the order running by type. With "FF" as the last choice, "A" and "CD" are passed
    // and the cursor stops on "FF", or on the next greater type when that one isn't offered.
    const auto chosen = chooseAgain(opener, types, [&](const AnyRow &row) { return row.text(TPOITRCA::TItId) < type; });
    // Without a choice `type` stays as it was, so the next question starts from the same place.
    if (chosen)
        type = chosen->text(TPOITRCA::TItId);
    return chosen.has_value();
}

std::optional<Row<INSTRUME>> chooseInstrument(Window &opener, Date reportDate, const TypeTest &offers)
{
    const ListDescription instruments{
        .title = "Elegir instrumento",
        .help = opener.helpTopic(),
        .order = INSTRUME::iinstrum,
        .filters = {nameFilter(INSTRUME::ItrNom)},
        .columns = {Column::of("Nombre", INSTRUME::ItrNom), Column::of("Tipo", INSTRUME::ItrTItId),
                    Column::of("Moneda", INSTRUME::ItrMonId), Column::of("Emisión", INSTRUME::ItrFchEmi),
                    Column::of("Vencimiento", INSTRUME::ItrFchVtoF), Column::of("Instrumento", INSTRUME::ItrId)},
        .takes =
            [&](const AnyRow &row) {
                // An instrument issued on the report date itself is still offered.
                // instrumentField() refuses a typed one by the same bound.
                return offers(row.text(INSTRUME::ItrTItId)) && row.date(INSTRUME::ItrFchEmi) <= reportDate;
            },
        .precedes = [](const AnyRow &a,
                       const AnyRow &b) { return a.text(INSTRUME::ItrNom) < b.text(INSTRUME::ItrNom); },
    };
    const auto chosen = chooseRow(opener, instruments);
    return chosen ? std::optional(Row<INSTRUME>(*chosen)) : std::nullopt;
}

RowForm afterDenomination(AnyField denomination, RowForm form)
{
    // `answer` lives in the function object, which is why the lambda is mutable: the next new row
    // is offered what was typed for the last one. The row comes by value, as it is changed before
    // it goes on to the form.
    return [denomination, form, answer = QString()](Window &opener, AnyRow row, Mode mode) mutable {
        if (mode == Mode::Insert) {
            const Question question{"Denominación", &answer, Mask::of(denomination).width};
            // When the question is cancelled or left blank, the form doesn't open.
            if (!askFor(&opener, opener.windowTitle(), {question}) || answer.trimmed().isEmpty())
                return;
            setValue(row, denomination, answer);
        }
        form(opener, row, mode);
    };
}

FormField instrumentField(AnyField instrument, const std::string &type)
{
    const auto check = [instrument, type](Form &form) -> Refusal {
        if (form.mode() != Mode::Insert) // a stored row keeps its instrument, whatever the register says today
            return {};
        // The tests go from the general to the particular: the instrument must exist before its
        // type and its issue date can be read.
        const AnyRow row = form.typedRow();
        const auto named = form.tables().find(INSTRUME::iinstrum, row.text(instrument));
        if (!named)
            return "No existe Instrumentos.";
        if ((*named)[INSTRUME::ItrTItId] != type)
            return "El instrumento debe ser del tipo " + fromText(type);
        if ((*named)[INSTRUME::ItrFchEmi] > row.filing().reportDate)
            return "El instrumento se emitió después de la Fecha del Balance";
        return {};
    };
    // Offers just the type that the check accepts, and puts the chosen code into the input as if
    // it had been typed.
    const auto pick = [instrument, type](Form &form) {
        const auto ofType = [&](std::string_view other) { return other == type; };
        if (const auto chosen = chooseInstrument(form, form.typedRow().filing().reportDate, ofType))
            form.input(instrument).setValue(valueOf(*chosen, INSTRUME::ItrId));
    };
    return {.label = "Instrumento",
            .field = instrument,
            .use = FormField::Key,
            .capitals = true,
            .check = check,
            .pick = pick,
            .followers = {nameField({instrument}, INSTRUME::ItrNom)}};
}

FormField instrumentsOwn(const QString &label, AnyField field, AnyField instrument, AnyField source)
{
    const auto shown = [field, taken = lookedUp(source, {instrument})](Tables &tables, const AnyRow &row) {
        // Row number 0 marks a row that isn't stored yet. Its value is looked up through the
        // instrument each time, so it follows when another instrument is typed; a stored row shows
        // its own field.
        return row.number() != 0 ? valueOf(row, field) : taken(tables, row);
    };
    return {.label = label, .field = field, .use = FormField::Shown, .shown = shown};
}

FormField acquiredField(const QString &label, AnyField day, AnyField instrument)
{
    return alsoChecking(needed({.label = label, .field = day}), [day, instrument](Form &form) -> Refusal {
        const AnyRow row = form.typedRow();
        if (row.date(day) > row.filing().reportDate)
            return "Fecha de Adquisición del Valor no puede ser mayor que Fecha del Balance";
        // A stored row whose day wasn't touched isn't tested again, so it can still be saved when
        // the instrument's dates have changed since. A new row, or a changed day, is.
        if (!instrument || (row.number() != 0 && !row.changed(day.index)))
            return {};
        const auto named = form.tables().find(INSTRUME::iinstrum, row.text(instrument));
        // An instrument that isn't found brings no refusal here; instrumentField() reports that on
        // its own field.
        return named ? refusalOf(pvalfch(*named, row.date(day))) : Refusal();
    });
}

FormField maturityField(const QString &label, AnyField day, AnyField since, const char *event)
{
    return alsoChecking({.label = label, .field = day}, [day, since, event](Form &form) {
        const AnyRow row = form.typedRow();
        // An empty day passes, and so does `since` itself: with 10 March as `since`, 9 March is
        // refused and 10 March is not.
        return row.date(day) && row.date(day) < row.date(since)
                   ? Refusal(QString("El vencimiento no puede ser anterior a ") + event)
                   : Refusal();
    });
}

Column totalled(Column column)
{
    column.totalled = true;
    return column;
}

FormField flagField(const QString &label, AnyField flag)
{
    return {.label = label, .field = flag, .mask = Mask::check()};
}

FormField valuationField(AnyField valuation, bool mayMature)
{
    // The two letters are what the row stores, the text what the user reads. "PM" must stay among
    // them, as new company securities are given it.
    Mask mask{
        .choices = {{"PM", "Precio de Mercado"}, {"FV", "Fondeo - A vencimiento"}, {"PF", "Fondeo - Plazo de fondeo"}}};
    if (mayMature)
        mask.choices.emplace_back("VE", "Vencido");
    return {.label = "Tipo de Valuación", .field = valuation, .mask = mask};
}

FormField needed(FormField field)
{
    // Field and label are copied first, because the next statement moves `field` away.
    const auto filled = [value = field.field, label = field.label](Form &form) {
        return form.typedRow().empty(value) ? Refusal("Debe ingresar " + label) : Refusal();
    };
    return alsoChecking(std::move(field), filled);
}

AnyRow proposed(AnyRow row, Mode mode, const Valued &valued, std::initializer_list<AnyField> flags)
{
    if (mode != Mode::Insert)
        return row;
    // The day that belongs to the rate starts as the report date. A stored row has returned above
    // with its own day and flags.
    row.setDate(valued.day, row.filing().reportDate);
    for (const AnyField &flag : flags)
        row.setText(flag, "S");
    return row;
}

void editSecurity(Window &opener, FormDescription form, const AnyRow &row, Mode mode)
{
    // `form` is this call's own copy, so dropping the calculations leaves the caller's description
    // as it was. Insert and update keep them.
    if (mode == Mode::Display || mode == Mode::Delete)
        showAsStored(form.fields);
    editRow(opener, std::move(form), row, mode);
}

QString titleOfType(Tables &tables, std::string_view type)
{
    const auto known = tables.find(TPOITRCA::itpoitr, type);
    // A type that the table doesn't know still gets a title, the plain "Valor".
    return known ? valueOf(*known, TPOITRCA::TItNom) : "Valor";
}

FormField mendableKey(FormField field, Mode mode)
{
    // Only a new row has the field treated as a key while it is typed; in the other modes it is an
    // ordinary field.
    return mode == Mode::Insert ? asKey(std::move(field)) : field;
}
