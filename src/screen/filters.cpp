// The filters above a grid.
#include "screen/filters.h"

#include "screen/look.h"
#include "screen/messages.h"
#include "tables/text.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QKeyEvent>
#include <QScopedValueRollback>

namespace {

// Lays out inputs above a list and tells which rows match them. take() copies what is typed into
// taken_, and pass() judges rows by that copy, so one reload sees the same values throughout.
// narrow() follows edits in the inputs, and eventFilter() watches the list: both call reload_ when
// changed() reports a difference. Keys pressed in the list go through typeThrough() into a filter,
// and typing_ remembers which.
constexpr int abreast = 3;
constexpr int widestText = 24; // characters

bool passes(const Filter &filter, const QString &value, const QString &wanted)
{
    // Text that isn't a number counts as zero, on either side of the comparison.
    const auto number = [](const QString &text) { return Decimal::parse(toText(text)).value_or(Decimal()); };
    switch (filter.test) {
    case Filter::Contains:
        return searchable(toText(value)).find(searchable(toText(wanted))) != std::string::npos;
    case Filter::AtLeast:
        // Figures are compared by value, since as text 9 would come after 10. Other kinds are
        // compared as text, which relies on a form whose alphabetical order is the real one.
        return filter.mask.kind == Kind::Number ? number(value) >= number(wanted) : value >= wanted;
    case Filter::Equals:
        return value == wanted;
    }
    return true;
}

} // namespace

Filter Filter::on(const QString &label, const AnyField &field, bool capitals)
{
    Mask mask = Mask::of(field);
    mask.capitals = capitals;
    // The field is captured by copy, because the filter is used long after this call. Texts are
    // searched, anything else is a lower bound.
    return {label, mask, [field](const AnyRow &row) { return valueOf(row, field); },
            mask.kind == Kind::Text ? Contains : AtLeast};
}

Filters::Filters(const std::vector<Filter> &filters, QWidget *window, const Heading &fixed)
{
    setHorizontalSpacing(fieldGap);
    setVerticalSpacing(fieldGap);
    for (const auto &[label, value] : fixed)
        add(label, plainLabel(value, window, true));
    for (const Filter &filter : filters) {
        const Typed typed{filter, makeInput(filter.mask, window), filter.pick ? plainLabel({}, window) : nullptr};
        if (auto *entry = dynamic_cast<Entry *>(typed.input)) {
            entry->clear();
            entry->setMaximumWidth(entry->fontMetrics().horizontalAdvance('n') * widestText);
            if (filter.pick)
                entry->offerList();
        } else if (auto *choice = dynamic_cast<Choice *>(typed.input)) {
            choice->setCurrentIndex(std::max(choice->findData(QString()), 0)); // the one that passes all rows
        }
        add(filter.label, typed.input->widget(), typed.picked);
        filters_.push_back(typed);
    }
    if (count() > 0)
        setColumnStretch(columnCount() - 1, 1);
}

void Filters::add(const QString &label, QWidget *field, QWidget *beside)
{
    // Each field adds two items, caption and cell. For the fifth, count() is 8 and 8 / 2 = 4, so
    // it goes to row 4 / 3 = 1 and column 4 % 3 * 2 = 2.
    const int row = count() / 2 / abreast, column = count() / 2 % abreast * 2;
    auto *caption = new QLabel(label, field->parentWidget());
    caption->setIndent(column == 0 ? 0 : partGap);
    addWidget(caption, row, column);
    auto *cell = new QHBoxLayout;
    cell->addWidget(field);
    if (beside != nullptr)
        cell->addWidget(beside);
    cell->addStretch();
    addLayout(cell, row, column + 1);
}

void Filters::take()
{
    for (const Typed &filter : filters_)
        if (!narrowing_)
            filter.input->refusal(); // a figure that is none says so, and filters nothing
    taken_ = typed();
}

std::vector<QString> Filters::typed() const
{
    std::vector<QString> values;
    for (const Typed &filter : filters_) {
        const QString value = filter.input->value();
        // A figure of 0 is treated as nothing typed, so the filter is off and negative values pass
        // too.
        const bool none = filter.filter.mask.kind == Kind::Number && Decimal::parse(toText(value)) == Decimal();
        values.push_back(none ? QString() : value);
    }
    return values;
}

bool Filters::pass(const AnyRow &row) const
{
    for (std::size_t i = 0; i < taken_.size(); ++i) {
        const Filter &filter = filters_[i].filter;
        const bool passed = taken_[i].isEmpty() || passes(filter, filter.value(row), taken_[i]);
        // The filter being typed into from the list is lenient: a row that fails it still passes
        // if names() finds the typed text elsewhere in the row. The other filters stay strict.
        if (!passed && (&filters_[i] != typing_ || !names(row)))
            return false;
    }
    return true;
}

bool Filters::names(const AnyRow &row) const
{
    // typing_ points into filters_, so its distance from the start is also the index in taken_.
    // Adding to filters_ later could leave the pointer dangling.
    const std::string typed = typing_ != nullptr ? toText(taken_[std::size_t(typing_ - filters_.data())]) : "";
    return !typed.empty() && std::ranges::any_of(filters_, [&](const Typed &each) {
        return each.filter.mask.kind == Kind::Text && sameName(toText(each.filter.value(row)), typed);
    });
}

void Filters::choose(Window &window)
{
    for (const auto &[filter, input, picked] : filters_) {
        // Only the filter that has the keyboard is asked, and only if it has a list.
        if (!input->widget()->hasFocus() || !filter.pick)
            continue;
        QString value = input->value(), text = picked->text();
        filter.pick(window, value, text);
        input->setValue(value);
        picked->setText(text);
    }
}

void Filters::reloadFor(QWidget *list, const std::function<void()> &reload)
{
    reload_ = reload;
    // Both signals are sent for the user's own changes, not for values set by code, so filling a
    // filter starts no reload.
    for (const Typed &filter : filters_)
        if (auto *entry = dynamic_cast<Entry *>(filter.input))
            connect(entry, &QLineEdit::textEdited, this, &Filters::narrow);
        else if (auto *choice = dynamic_cast<Choice *>(filter.input))
            connect(choice, &QComboBox::activated, this, &Filters::narrow);
    list->installEventFilter(this);
}

// A word is sought in the longest text, anything else in the first filter.
Filters::Typed *Filters::filterFor(QChar first)
{
    Typed *best = nullptr;
    for (Typed &typed : filters_) {
        const Mask &mask = typed.filter.mask;
        // Only an Entry may be returned, as typeThrough() casts to it without a check.
        if (dynamic_cast<Entry *>(typed.input) == nullptr || (first.isLetter() && mask.kind != Kind::Text))
            continue;
        // With texts of width 10 and 30 a letter goes to the second; at equal width the first
        // stays.
        if (best == nullptr || (first.isLetter() && mask.width > best->filter.mask.width))
            best = &typed;
    }
    return best;
}

// So "us31032015" is a currency and a day.
Filters::Typed *Filters::roomFor(QChar next)
{
    for (Typed *typed = typing_; typed != filters_.data() + filters_.size(); ++typed) {
        const auto *entry = dynamic_cast<Entry *>(typed->input);
        const bool isText = typed->filter.mask.kind == Kind::Text;
        const bool fits = entry != nullptr && (!isText || entry->text().size() < typed->filter.mask.width);
        // The current filter takes anything while it has room. With a text of width 2 before a
        // day, "us" fills the text, 3 moves on to the day, and the other digits stay there.
        if (fits && (typed == typing_ || (isText ? !next.isSpace() : next.isDigit())))
            return typed;
    }
    return nullptr;
}

bool Filters::typeThrough(QKeyEvent &key)
{
    const bool erases = key.key() == Qt::Key_Backspace;
    const QChar character = key.text().isEmpty() ? QChar() : key.text().front();
    if ((!erases && !character.isPrint()) || isCommand(key))
        return false;
    // An emptied filter is forgotten, so the next character chooses afresh. Backspace finds none
    // then, and is left to the list.
    if (typing_ == nullptr || static_cast<Entry *>(typing_->input)->text().isEmpty())
        typing_ = character.isLetterOrNumber() ? filterFor(character) : nullptr;
    if (typing_ == nullptr)
        return false;
    Typed *room = erases ? typing_ : roomFor(character);
    // The key counts as used, or the list would act on it.
    if (room == nullptr)
        return QApplication::beep(), true;
    typing_ = room;
    auto *entry = static_cast<Entry *>(typing_->input);
    // To the end without selecting, so that the character is appended and doesn't replace a
    // selection.
    entry->end(false);
    // Sent as a real key, so that the entry reports an edit and narrow() runs.
    QApplication::sendEvent(entry, &key);
    return true;
}

void Filters::narrow()
{
    const QScopedValueRollback<bool> narrowing(narrowing_, true);
    if (changed())
        guarded(parentWidget(), reload_);
}

bool Filters::eventFilter(QObject *watched, QEvent *event)
{
    const auto comesTo = [&](const QAbstractItemView *list) { // others may have added to an empty one meanwhile
        return changed() ||
               (list != nullptr && list->model()->rowCount() == 0 && !isBrief(*static_cast<QFocusEvent *>(event)));
    };
    // The type is tested first, because comesTo() casts the event to a QFocusEvent.
    if (event->type() == QEvent::FocusIn && comesTo(qobject_cast<QAbstractItemView *>(watched)))
        guarded(parentWidget(), reload_);
    if (event->type() == QEvent::KeyPress && typeThrough(*static_cast<QKeyEvent *>(event)))
        return true;
    return QObject::eventFilter(watched, event);
}
