#include "screen/list.h"

#include <QEvent>
#include <QFormLayout>
#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>
#include <algorithm>

namespace {

// Gives each row as many lines as its texts ask for.
void wrapTexts(Grid &grid)
{
    grid.setMinimumWidth(grid.fontMetrics().averageCharWidth() * 120);
    grid.setWordWrap(true);
    const auto fit = [&grid](int first, int last) {
        const int room = grid.verticalHeader()->defaultSectionSize() - grid.fontMetrics().height();
        for (int row = first; row <= last; ++row)
            grid.setRowHeight(row, static_cast<QAbstractItemView &>(grid).sizeHintForRow(row) + room);
    };
    QObject::connect(grid.model(), &QAbstractItemModel::rowsInserted, &grid,
                     [fit](const QModelIndex &, int first, int last) { fit(first, last); });
    QObject::connect(grid.horizontalHeader(), &QHeaderView::sectionResized, &grid,
                     [&grid, fit] { fit(0, grid.model()->rowCount() - 1); });
}

} // namespace

Filter Filter::on(const QString &label, const AnyField &field, bool capitals)
{
    Picture picture = Picture::of(field);
    picture.capitals = capitals;
    return {label, picture, [field](const AnyRow &row) { return valueOf(row, field.index); },
            picture.kind == Kind::Text ? Contains : AtLeast};
}

ListWindow::ListWindow(Window &opener, const ListDescription &description, const KeyStart &start,
                       const std::vector<std::pair<QString, QString>> &fixed)
    : Window(Kind::Panel, opener.tables(), &opener), description_(description), start_(start)
{
    setTopic(description.title, description.help);
    build(fixed);
}

ListWindow::ListWindow(const std::filesystem::path &folder, QWidget *parent, ListDescription (*describe)(Tables &))
    : Window(Kind::Panel, folder, parent), description_(describe(tables())), start_(description_.order)
{
    setTopic(description_.title, description_.help);
    build({});
}

void ListWindow::build(const std::vector<std::pair<QString, QString>> &fixed)
{
    auto *filters = new QFormLayout;
    filters->setHorizontalSpacing(12);
    filters->setVerticalSpacing(6);
    filters->setFieldGrowthPolicy(QFormLayout::FieldsStayAtSizeHint);
    body()->addLayout(filters);
    for (const auto &[label, value] : fixed)
        filters->addRow(label, new QLabel(value, this));
    for (const Filter &filter : description_.filters) {
        auto *entry = new Entry(filter.picture, this);
        entry->setPlaceholderText({});
        if (filter.picture.kind == ::Kind::Number)
            entry->clear();
        filters_.push_back(entry);
        picked_.push_back(filter.pick ? new QLabel(this) : nullptr);
        if (filter.pick) {
            auto *row = new QHBoxLayout;
            row->addWidget(entry);
            row->addWidget(picked_.back(), 1);
            filters->addRow(filter.label, row);
        } else {
            filters->addRow(filter.label, entry);
        }
    }
    grid_ = new Grid(description_.columns, this);
    if (description_.longTexts)
        wrapTexts(*grid_);
    grid_->installEventFilter(this);
    body()->addWidget(grid_, 1);
    grid_->chosen = [this] { confirm(); };

    addButtons();
    refresh();
    grid_->setFocus();
}

void ListWindow::addButtons()
{
    if (const auto &command = description_.command) {
        const auto run = [this] { description_.command->run(*this); };
        addButton('&' + command->name, run);
        addEvent({command->name.toUpper(), run});
        addButton("C&errar", [this] { reject(); });
        return;
    }
    addButton("&Confirmar", [this] { confirm(); });
    addButton("C&errar", [this] { reject(); });
    addButton("&Renovar", [this] { refresh(); });
    if (description_.hasHelpButton)
        addButton("Ayuda", [this] { showHelp(); });
}

std::vector<QString> ListWindow::typed() const
{
    std::vector<QString> values;
    for (std::size_t i = 0; i < filters_.size(); ++i) {
        QString value = filters_[i]->value();
        const bool none = filters_[i]->picture().kind == ::Kind::Number && Decimal::parse(toText(value)) == Decimal();
        values.push_back(none ? QString() : description_.filters[i].anyCase ? value.toUpper() : value);
    }
    return values;
}

bool ListWindow::passes(const AnyRow &row, const std::vector<QString> &wanted) const
{
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        if (wanted[i].isEmpty())
            continue;
        const Filter &filter = description_.filters[i];
        const QString value = filter.value(row);
        if (filter.test == Filter::Contains) {
            if (!(filter.anyCase ? value.toUpper() : value).contains(wanted[i]))
                return false;
        } else if (filter.picture.kind == ::Kind::Number
                       ? Decimal::parse(toText(value)) < Decimal::parse(toText(wanted[i]))
                       : value < wanted[i]) {
            return false;
        }
    }
    return true;
}

// Reads on where the last screenful ended. Rows in an order of their own are sorted in memory.
GridModel::NextRow ListWindow::rows()
{
    const AnyRows all = tables().rows(start_);
    if (description_.before) {
        std::vector<AnyRow> sorted;
        for (const AnyRow &row : all)
            if (passes(row, loaded_))
                sorted.push_back(row);
        std::stable_sort(sorted.begin(), sorted.end(), description_.before);
        return [sorted = std::move(sorted), at = std::size_t(0)]() mutable {
            return at < sorted.size() ? std::optional(sorted[at++]) : std::nullopt;
        };
    }
    return [this, wanted = loaded_, at = all.begin()]() mutable -> std::optional<AnyRow> {
        for (; at != std::default_sentinel; ++at) {
            const AnyRow row = *at;
            if (passes(row, wanted))
                return ++at, row;
        }
        return std::nullopt;
    };
}

void ListWindow::refresh()
{
    loaded_ = typed();
    if (work([this] { grid_->load(rows()); }))
        sayEmpty(grid_->empty());
}

void ListWindow::confirm()
{
    if (!description_.confirmCloses)
        return;
    if (const AnyRow *row = grid_->current())
        chosen_ = *row;
    accept();
}

void ListWindow::chooseField()
{
    for (std::size_t i = 0; i < filters_.size(); ++i) {
        if (!filters_[i]->hasFocus() || !description_.filters[i].pick)
            continue;
        QString value = filters_[i]->value(), text = picked_[i]->text();
        description_.filters[i].pick(*this, value, text);
        filters_[i]->setValue(value);
        picked_[i]->setText(text);
    }
}

bool ListWindow::eventFilter(QObject *watched, QEvent *event)
{
    // A changed filter counts when the user goes to the rows.
    if (watched == grid_ && event->type() == QEvent::FocusIn && typed() != loaded_)
        refresh();
    return Window::eventFilter(watched, event);
}

std::optional<AnyRow> chooseRow(Window &opener, const ListDescription &description, const KeyStart &start,
                                const std::vector<std::pair<QString, QString>> &fixed)
{
    ListWindow list(opener, description, start, fixed);
    list.exec();
    return list.chosen();
}

std::optional<AnyRow> chooseRow(Window &opener, const ListDescription &description)
{
    return chooseRow(opener, description, KeyStart(description.order));
}
