// The filters above a grid.
#include "screen/filters.h"

#include "screen/look.h"
#include "screen/messages.h"

#include <QEvent>

namespace {

bool passes(const Filter &filter, const QString &value, const QString &wanted)
{
    const auto number = [](const QString &text) { return Decimal::parse(toText(text)).value_or(Decimal()); };
    switch (filter.test) {
    case Filter::Contains:
        return value.contains(wanted, filter.anyCase ? Qt::CaseInsensitive : Qt::CaseSensitive);
    case Filter::AtLeast:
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
    return {label, mask, [field](const AnyRow &row) { return valueOf(row, field); },
            mask.kind == Kind::Text ? Contains : AtLeast};
}

Filters::Filters(const std::vector<Filter> &filters, QWidget *window)
{
    setHorizontalSpacing(partGap);
    setVerticalSpacing(fieldGap);
    setFieldGrowthPolicy(FieldsStayAtSizeHint);
    for (const Filter &filter : filters) {
        Typed typed{filter, makeInput(filter.mask, window), nullptr};
        if (auto *entry = dynamic_cast<Entry *>(typed.input)) {
            entry->clear();
        } else if (auto *choice = dynamic_cast<Choice *>(typed.input)) {
            choice->setCurrentIndex(std::max(choice->findData(QString()), 0)); // the one that passes all rows
        }
        if (filter.pick) {
            auto *row = new QHBoxLayout;
            row->addWidget(typed.input->widget());
            row->addWidget(typed.picked = new QLabel(window), 1);
            row->setSpacing(fieldGap);
            typed.picked->setTextFormat(Qt::PlainText);
            addRow(filter.label, row);
        } else {
            addRow(filter.label, typed.input->widget());
        }
        filters_.push_back(std::move(typed));
    }
}

std::vector<QString> Filters::typed() const
{
    std::vector<QString> values;
    for (const Typed &filter : filters_) {
        const QString value = filter.input->value();
        const bool none = filter.filter.mask.kind == Kind::Number && Decimal::parse(toText(value)) == Decimal();
        values.push_back(none ? QString() : value);
    }
    return values;
}

bool Filters::pass(const AnyRow &row) const
{
    for (std::size_t i = 0; i < taken_.size(); ++i)
        if (const Filter &filter = filters_[i].filter;
            !taken_[i].isEmpty() && !passes(filter, filter.value(row), taken_[i]))
            return false;
    return true;
}

void Filters::choose(Window &window)
{
    for (const auto &[filter, input, picked] : filters_) {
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
    list->installEventFilter(this);
}

bool Filters::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::FocusIn && changed())
        guarded(parentWidget(), reload_);
    return QObject::eventFilter(watched, event);
}
