// The inputs of a form.
#include "screen/forminputs.h"

#include "screen/look.h"

#include <QGridLayout>
#include <QLabel>
#include <algorithm>
#include <utility>

namespace {

// Makes one input for each field of a form, arranges the inputs in columns, and carries values
// between them and a row. The list of places is the state that the rest shares: an index into it
// is a place number, and each place keeps its input together with the value that was loaded into
// it. Showing a row fills the inputs and notes these loaded values; reading back lays what was
// typed over a copy of that row. After each edit by the user the derived values are worked out
// again in the order of the places, so a later field sees what an earlier one has just received.
constexpr int longText = 20; // from so many characters on a text fills its column, so that the edges line up

// A text with a list of choices doesn't fill, however wide: a width of 20 without choices does, 19
// does not.
bool fills(const Mask &mask)
{
    return mask.kind == Kind::Text && mask.width >= longText && mask.choices.empty();
}

} // namespace

FormInputs::FormInputs(Window &window, std::vector<FormField> fields, AnyRow row,
                       const std::function<bool(const FormField &)> &takesInput)
    : window_(window), row_(std::move(row))
{
    for (FormField &field : fields)
        add(std::move(field), takesInput);
}

void FormInputs::add(FormField field, const std::function<bool(const FormField &)> &takesInput)
{
    // The mask must be settled first: the input is built from it, and takesInput gets the field
    // with it.
    field.mask = field.mask.over(field.field, field.capitals);
    Input *input = makeInput(field.mask, &window_);
    const bool editable = takesInput(field);
    input->setEditable(editable);
    auto *entry = dynamic_cast<Entry *>(input);
    if (entry != nullptr && editable && field.pick)
        entry->offerList();
    // These three signals report what the user does, not setText, setCurrentIndex or setChecked,
    // so the values that deriveAll() writes don't start it again. The lambdas hold `this`, so the
    // object must stay where it is while the inputs can signal.
    if (entry != nullptr)
        QObject::connect(entry, &QLineEdit::textEdited, &window_, [this] { deriveAll(); });
    else if (auto *choice = dynamic_cast<Choice *>(input))
        QObject::connect(choice, &QComboBox::activated, &window_, [this] { deriveAll(); });
    else if (auto *mark = dynamic_cast<Mark *>(input))
        QObject::connect(mark, &QCheckBox::clicked, &window_, [this] { deriveAll(); });
    // Taken out before the field is moved into its place. Followers are added right after their
    // field, each with its own followers first: A with B and C gives the places A, B, C.
    const std::vector<FormField> followers = std::exchange(field.followers, {});
    places_.push_back({std::move(field), input, editable, editable});
    for (const FormField &follower : followers)
        add(follower, takesInput);
}

QLayout *FormInputs::layOut(bool below)
{
    auto columns = std::make_unique<QHBoxLayout>();
    columns->setSpacing(2 * partGap);
    for (auto first = places_.begin(); first != places_.end();) {
        // The search starts behind `first`, so a newColumn mark on the very first field opens no
        // empty column, and each round moves on by at least one place.
        const auto end =
            std::find_if(first + 1, places_.end(), [](const Place &place) { return place.field.newColumn; });
        if (QLayout *column = layOut({first, end}, below)) {
            column->setAlignment(Qt::AlignTop);
            columns->addLayout(column);
        }
        first = end;
    }
    return columns->count() == 0 ? nullptr : columns.release();
}

// Four columns: labels and fields, and for those that stand beside them labels and fields again.
QLayout *FormInputs::layOut(std::span<const Place> places, bool below)
{
    struct Cell
    {
        // Inputs stand in grid column 1 or 3 with their label to the left, in 0 or 2; a memo
        // starts in column 0.
        int row, column;
        QBoxLayout *inputs;
        bool filled = false;
    };
    auto grid = std::make_unique<QGridLayout>();
    std::vector<Cell> cells;
    for (const Place &place : places) {
        const FormField &field = place.field;
        if (field.below != below)
            continue;
        QWidget *widget = place.input->widget();
        if (field.mask.kind == Kind::Memo) { // as wide as the form, below its label
            auto *text = new QVBoxLayout;
            text->addWidget(plainLabel(field.label, &window_));
            text->addWidget(widget);
            cells.push_back({cells.empty() ? 0 : cells.back().row + 1, 0, text, true});
            continue;
        }
        // The first field shown opens a row even when it is marked as beside. A field beside
        // another gets a cell of its own only if it has a label and the last cell is in column 1;
        // otherwise it joins the box of the last cell.
        const bool newRow = !field.beside || cells.empty();
        const bool newCell = newRow || (!field.label.isEmpty() && cells.back().column == 1);
        if (newCell) {
            // newRow counts as 0 or 1. After a cell in row 0, column 1, a labelled field beside it
            // goes to row 0, column 3, and one that isn't beside goes to row 1, column 1.
            cells.push_back({cells.empty() ? 0 : cells.back().row + newRow, newRow ? 1 : 3, new QHBoxLayout});
            cells.back().inputs->setSpacing(fieldGap);
        }
        // Taken only after the push_back, which may move the cells in memory.
        Cell &cell = cells.back();
        if (!field.label.isEmpty()) {
            auto *label = new QLabel(field.label.trimmed(), &window_);
            // setHidden() finds the label of an input through this buddy.
            label->setBuddy(widget);
            if (field.strong) {
                QFont font = label->font();
                font.setWeight(QFont::DemiBold);
                label->setFont(font);
                widget->setFont(font);
            }
            label->setIndent(newRow ? 0 : fieldGap);
            label->setAlignment((below ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter);
            newCell ? grid->addWidget(label, cell.row, cell.column - 1) : cell.inputs->addWidget(label);
        }
        if (fills(field.mask)) {
            widget->setSizePolicy(QSizePolicy::Expanding, widget->sizePolicy().verticalPolicy());
            cell.filled = true;
        }
        cell.inputs->addWidget(widget);
    }
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const Cell &cell = cells[i];
        // The last cell of a row takes the columns that are left: a lone cell in column 1 spans 4
        // - 1 = 3, a memo in column 0 all 4.
        const bool last = i + 1 == cells.size() || cells[i + 1].row != cell.row;
        // Without an input that expands, the stretch takes the spare room and keeps the inputs
        // together at the left.
        if (!cell.filled)
            cell.inputs->addStretch();
        grid->addLayout(cell.inputs, cell.row, cell.column, 1, last ? 4 - cell.column : 1);
    }
    grid->setHorizontalSpacing(partGap);
    grid->setVerticalSpacing(fieldGap);
    grid->setColumnStretch(below ? 0 : 1, 1); // totals stand at the right, as figures do
    return cells.empty() ? nullptr : grid.release();
}

std::optional<std::size_t> FormInputs::placeOf(const QObject *widget) const
{
    for (std::size_t i = 0; i < size(); ++i)
        if (places_[i].input->widget() == widget)
            return i;
    return {};
}

std::size_t FormInputs::placeOf(const AnyField &wanted) const
{
    // The first match counts; asking for a field that the form lacks is an error of the caller and
    // throws.
    for (std::size_t i = 0; i < size(); ++i)
        if (field(i).field == wanted)
            return i;
    throw std::logic_error("the form has no field " + std::string(wanted.definition().name));
}

std::size_t FormInputs::editableFrom(std::size_t place) const
{
    // editable() is also false for hidden places, so the cursor passes over them.
    while (place < size() && !editable(place))
        ++place;
    return place;
}

void FormInputs::setHidden(std::size_t place, bool hidden)
{
    // The flag leaves place.editable alone, which is why typed() and changed() go on counting the
    // place.
    places_[place].hidden = hidden;
    QWidget *widget = places_[place].input->widget();
    widget->setHidden(hidden);
    for (QLabel *label : window_.findChildren<QLabel *>())
        if (label->buddy() == widget)
            label->setHidden(hidden);
}

Refusal FormInputs::untold(std::size_t place, const Refusal &warning)
{
    // The new warning is stored in any case, so only a repetition in direct succession is
    // swallowed: A, A, B, A is told as A, nothing, B, A. An empty one in between also makes the
    // next A new.
    return std::exchange(places_[place].warned, warning) == warning ? Refusal() : warning;
}

void FormInputs::closeKey()
{
    for (Place &place : places_)
        if (place.field.use == FormField::Key)
            setEditable(place, place.offered = false);
}

void FormInputs::setEditable(Place &place, bool editable)
{
    // deriveAll() comes here after each edit, so only a real change may go on. A place that closes
    // loses what was typed and gets its loaded value back.
    if (std::exchange(place.editable, editable) == editable)
        return;
    place.input->setEditable(editable);
    if (!editable)
        place.input->setValue(place.loaded);
}

std::size_t FormInputs::keyEnd() const
{
    // Searched from the end, so fields between two keys count as well: Key, Typed, Key, Typed
    // gives 3. Without a key it is 0.
    std::size_t end = size();
    while (end > 0 && field(end - 1).use != FormField::Key)
        --end;
    return end;
}

QString FormInputs::valueIn(const AnyRow &row, const AnyField &field)
{
    if (field.definition().kind != Kind::Memo)
        return valueOf(row, field);
    // A memo is read through the tables by the row's number; a row numbered 0 has none to read
    // yet.
    return row.number() != 0 ? fromText(window_.tables().memo(row, row.placeOf(field))) : QString();
}

void FormInputs::show(const AnyRow &row)
{
    row_ = row;
    for (Place &place : places_) {
        if (place.field.field)
            place.input->setValue(valueIn(row, place.field.field));
        // Read back from the input instead of the row, so that a value which the input writes
        // differently doesn't count as changed.
        place.loaded = place.input->value();
        place.warned.reset();
    }
    // Only after the loop, since deriving reads the other inputs through typed().
    deriveAll();
    if (auto *entry = dynamic_cast<Entry *>(window_.focusWidget()))
        entry->selectWhole();
}

void FormInputs::showUnderChanges(const AnyRow &row)
{
    row_ = row;
    for (Place &place : places_) {
        // Only a changed field of use Typed is spared. Its loaded value stays too, so it still
        // counts as changed against what the user first saw.
        if (place.field.field && (place.field.use != FormField::Typed || !place.changed())) {
            place.input->setValue(valueIn(row, place.field.field));
            place.loaded = place.input->value();
        }
    }
    deriveAll();
}

AnyRow FormInputs::typed() const
{
    AnyRow row = row_;
    for (const Place &place : places_) {
        const FormField &is = place.field;
        // In a new row, numbered 0, offered values are taken even when unchanged. Derived ones are
        // taken in any row, and an input with a problem leaves the row's own value standing.
        const bool typed = place.offered && (place.changed() || row_.number() == 0);
        if (!is.field || !(typed || is.shown) || !place.input->problem().isEmpty())
            continue;
        if (is.mask.kind == Kind::Memo)
            row.setMemo(is.field, toText(place.input->value()));
        else
            setValue(row, is.field, place.input->value());
    }
    return row;
}

bool FormInputs::changed() const
{
    return std::ranges::any_of(places_, [](const Place &place) {
        return place.editable && place.field.use == FormField::Typed && place.changed();
    });
}

bool FormInputs::keyChanged() const
{
    return std::ranges::any_of(places_, [](const Place &place) {
        return place.editable && place.field.use == FormField::Key && place.changed();
    });
}

bool FormInputs::wouldOverwrite(const AnyRow &row)
{
    // Ask before show() or showUnderChanges(), which replace row_. It needs both sides: the user
    // has changed the field, and its value in the new row differs from that in row_. A change by
    // only one of them is no conflict.
    return std::ranges::any_of(places_, [&](const Place &place) {
        return place.field.field && place.editable && place.field.use == FormField::Typed && place.changed() &&
               valueIn(row, place.field.field) != valueIn(row_, place.field.field);
    });
}

Refusal FormInputs::refusal(std::size_t at)
{
    Place &place = places_[at];
    // The input's own complaint comes first, because typed() leaves out a value with a problem and
    // the lookup below would then search with the old one.
    if (Refusal why = place.editable ? place.input->refusal() : Refusal())
        return why;
    if (const std::optional<Named> &names = place.field.names) {
        const AnyRow row = typed();
        // Without a key of its own the name is looked up by this field alone; otherwise the other
        // parts come from the row as typed so far.
        const std::vector<AnyField> key = names->key.empty() ? std::vector{place.field.field} : names->key;
        const bool none = names->optional && row.empty(place.field.field);
        if (!none && !rowNamed(window_.tables(), names->tag, row, key))
            return QString("No existe %1.").arg(names->table);
    }
    return derive(place);
}

// Shows a value that follows from the others, and refuses it when it has no room in its field. What the user is
// typing, or has yet to mend, stays.
Refusal FormInputs::derive(Place &place)
{
    const FormField &is = place.field;
    const bool hasCursor = window_.focusWidget() == place.input->widget();
    if (!is.shown || (place.editable && (hasCursor || !place.input->problem().isEmpty())))
        return {};
    const QString value = is.shown(window_.tables(), typed());
    // A value of 12 characters for a width of 10 is not cut: the input is emptied and the refusal
    // returned.
    const bool fits = value.size() <= is.mask.width;
    place.input->setValue(fits ? value : QString());
    return fits ? Refusal() : Refusal(is.label.trimmed() + " no cabe en el campo");
}

void FormInputs::deriveAll()
{
    try {
        for (Place &place : places_) {
            // Opening or closing comes before derive(), which spares an editable input under the
            // cursor but overwrites a closed one. A place that isn't offered is never opened here.
            if (place.offered && place.field.openWhile)
                setEditable(place, place.field.openWhile(window_.tables(), typed()));
            derive(place);
        }
    } catch (const std::exception &) {
        // The user is told when the cursor passes the field.
    }
}
