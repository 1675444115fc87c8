// The read-only grid.
#include "screen/grid.h"

#include "screen/messages.h"
#include "screen/screenprogress.h"

#include <QHeaderView>
#include <QScrollBar>
#include <QTimer>
#include <algorithm>
#include <numeric>
#include <utility>

namespace {

constexpr int screenful = 60;
constexpr int widestColumn = 48; // characters

} // namespace

Column Column::of(const QString &caption, const AnyField &field, bool capitals)
{
    Mask mask = Mask::of(field);
    mask.capitals = capitals;
    return {caption, mask, [field](const AnyRow &row) { return valueOf(row, field); }};
}

std::function<QString(const AnyRow &)> lookUp(Tables &tables, AnyTag tag, const std::vector<AnyField> &key,
                                              AnyField shown, const QString &otherwise)
{
    return [&tables, tag, key, shown, otherwise](const AnyRow &row) {
        const auto named = rowNamed(tables, tag, row, key);
        return named ? valueOf(*named, shown) : otherwise;
    };
}

int columnWidthFor(const QFontMetrics &metrics, const QString &caption, const Mask &mask)
{
    const int character = metrics.horizontalAdvance(mask.kind == Kind::Text ? 'n' : '0');
    const int points = mask.kind == Kind::Number ? mask.width / 4 : 0;
    int text = character * std::min(mask.width + points, widestColumn);
    for (const auto &choice : mask.choices)
        text = std::max(text, metrics.horizontalAdvance(choice.second));
    return std::max(text, metrics.size(0, caption).width()) + 26;
}

GridModel::GridModel(std::vector<Column> columns, QObject *parent)
    : QAbstractTableModel(parent), columns_(std::move(columns))
{
}

void GridModel::load(NextRow next)
{
    beginResetModel();
    lines_.clear();
    next_ = std::move(next);
    endResetModel();
    fetch(screenful);
    if (sortedBy_ >= 0)
        putInOrder();
}

void GridModel::loadAll()
{
    guard([this] {
        while (next_)
            fetch(limit);
    });
}

void GridModel::sort(int column, Qt::SortOrder order)
{
    sortedBy_ = column;
    order_ = order;
    guard([this] { putInOrder(); });
}

void GridModel::putInOrder()
{
    while (next_)
        fetch(limit);
    const Column &column = columns_[std::size_t(sortedBy_)];
    const bool number = column.mask.kind == Kind::Number;
    struct Place
    {
        QString text;
        Decimal number;
        std::size_t line;
    };
    std::ranges::sort(lines_, {}, &Line::loaded); // equal values stay in that order, whatever was sorted before
    std::vector<Place> places;
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        const QString value = column.value(lines_[i].row);
        places.push_back({value, number ? Decimal::parse(toText(value)).value_or(Decimal()) : Decimal(), i});
    }
    std::stable_sort(places.begin(), places.end(), [number](const Place &a, const Place &b) {
        return number ? a.number < b.number : a.text < b.text;
    });
    if (order_ == Qt::DescendingOrder)
        std::reverse(places.begin(), places.end());
    std::vector<Line> sorted;
    for (const Place &place : places)
        sorted.push_back(std::move(lines_[place.line]));
    beginResetModel();
    lines_ = std::move(sorted);
    endResetModel();
}

// For what the toolkit calls, which knows no exceptions.
void GridModel::guard(const std::function<void()> &job)
{
    try {
        job();
    } catch (const std::exception &error) {
        failed(QString::fromUtf8(error.what()));
    }
}

const AnyRow *GridModel::row(int number) const
{
    return number >= 0 && number < rowCount() ? &lines_[std::size_t(number)].row : nullptr;
}

void GridModel::fetch(int count)
{
    std::vector<Line> lines;
    bool tooMany = false;
    // Windows draw themselves while rows are read; a view that then asks for more finds nothing to ask.
    NextRow next = std::exchange(next_, nullptr);
    while (next && int(lines.size()) < count) {
        const std::optional<AnyRow> row = next();
        tooMany = row && lines_.size() + lines.size() == limit;
        if (!row || tooMany) {
            next = nullptr;
            break;
        }
        std::vector<QString> texts;
        for (const Column &column : columns_) {
            const QString text = column.mask.shown(column.value(*row));
            texts.push_back(column.mask.capitals ? text.toUpper() : text);
        }
        lines.push_back({*row, std::move(texts), lines_.size() + lines.size()});
    }
    next_ = std::move(next);
    if (!lines.empty()) {
        beginInsertRows({}, int(lines_.size()), int(lines_.size() + lines.size()) - 1);
        std::move(lines.begin(), lines.end(), std::back_inserter(lines_));
        endInsertRows();
    }
    if (tooMany)
        failed(QString("Numero de lineas excedio el limite de %1").arg(limit));
}

int GridModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(lines_.size());
}

int GridModel::columnCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(columns_.size());
}

QVariant GridModel::data(const QModelIndex &index, int role) const
{
    const auto column = std::size_t(index.column());
    if (role == Qt::DisplayRole)
        return lines_[std::size_t(index.row())].texts[column];
    if (role == Qt::TextAlignmentRole)
        return QVariant::fromValue(Qt::AlignVCenter | (columns_[column].mask.right() ? Qt::AlignRight : Qt::AlignLeft));
    return {};
}

QVariant GridModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation == Qt::Vertical)
        return {};
    if (role == Qt::DisplayRole)
        return columns_[std::size_t(section)].caption.trimmed();
    if (role == Qt::TextAlignmentRole)
        return QVariant::fromValue(Qt::AlignVCenter |
                                   (columns_[std::size_t(section)].mask.right() ? Qt::AlignRight : Qt::AlignLeft));
    return {};
}

bool GridModel::canFetchMore(const QModelIndex &parent) const
{
    return !parent.isValid() && next_;
}

void GridModel::fetchMore(const QModelIndex &)
{
    guard([this] { fetch(screenful * 4); });
}

Grid::Grid(std::vector<Column> columns, QWidget *parent) : QTableView(parent)
{
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setEditTriggers(NoEditTriggers);
    setTabKeyNavigation(false);
    setAlternatingRowColors(true);
    setShowGrid(false);
    setWordWrap(false);
    verticalHeader()->hide();
    const QFontMetrics metrics(font());
    verticalHeader()->setDefaultSectionSize(metrics.height() + 8);
    horizontalHeader()->setHighlightSections(false);
    horizontalHeader()->setStretchLastSection(true);

    std::vector<int> widths;
    for (const Column &column : columns) {
        if (column.mask.kind == Kind::Text && widths.size() + 1 < columns.size())
            texts_.push_back(int(widths.size()));
        widths.push_back(std::max(columnWidthFor(metrics, column.caption, column.mask),
                                  column.whole ? metrics.horizontalAdvance('n') * column.mask.width : 0));
        wanted_ += widths.back();
    }
    model_ = new GridModel(std::move(columns), this);
    setModel(model_);
    for (std::size_t i = 0; i < widths.size(); ++i)
        setColumnWidth(int(i), widths[i]);
    connect(this, &QTableView::doubleClicked, this, [this] {
        if (chosen)
            guarded(this, chosen);
    });
    // Told when the grid stands again: it may be drawing itself just now.
    model_->failed = [this](const QString &why) { QTimer::singleShot(0, this, [this, why] { tell(this, why); }); };
}

void Grid::load(GridModel::NextRow next, int place)
{
    model_->load(std::move(next));
    narrowColumns();
    while (model_->rowCount() <= place && model_->canFetchMore({}))
        model_->fetchMore({});
    go(place < model_->rowCount() ? place : 0);
}

// Where there is no room for all columns, those with texts get what the first rows need, and share
// in what is left.
void Grid::narrowColumns()
{
    const int tooMuch = wanted_ - viewport()->width();
    if (!isVisible() || empty() || tooMuch <= 0 || std::exchange(narrowed_, true))
        return;
    std::vector<int> spare;
    for (const int column : texts_) {
        const int needed = std::max(sizeHintForColumn(column), horizontalHeader()->sectionSizeHint(column));
        spare.push_back(std::max(0, columnWidth(column) - needed));
    }
    const int all = std::accumulate(spare.begin(), spare.end(), 0);
    for (std::size_t i = 0; i < texts_.size() && all > 0; ++i)
        setColumnWidth(texts_[i], columnWidth(texts_[i]) - (spare[i] * std::min(tooMuch, all) + all - 1) / all);
}

void Grid::showEvent(QShowEvent *event)
{
    QTableView::showEvent(event);
    narrowColumns();
}

void Grid::sort(int column, Qt::SortOrder order)
{
    model_->sort(column, order);
    horizontalHeader()->setSortIndicator(column, order);
    horizontalHeader()->setSortIndicatorShown(true);
    go(0);
}

void Grid::sortByHeaders()
{
    connect(horizontalHeader(), &QHeaderView::sectionClicked, this,
            [this](int column) { sort(column, model_->ascendsBy(column) ? Qt::DescendingOrder : Qt::AscendingOrder); });
}

const AnyRow *Grid::current() const
{
    return model_->row(currentIndex().row());
}

void Grid::go(int row)
{
    row = std::clamp(row, 0, std::max(0, model_->rowCount() - 1));
    setCurrentIndex(model_->index(row, std::max(0, currentIndex().column())));
}

void Grid::first()
{
    go(0);
}

void Grid::previous()
{
    go(currentIndex().row() - 1);
}

void Grid::next()
{
    if (currentIndex().row() + 1 == model_->rowCount() && model_->canFetchMore({}))
        model_->fetchMore({});
    go(currentIndex().row() + 1);
}

void Grid::last()
{
    model_->loadAll();
    go(model_->rowCount() - 1);
}

QSize Grid::sizeHint() const
{
    const int width = wanted_ + verticalScrollBar()->sizeHint().width() + 2 * frameWidth();
    return {std::clamp(width, 360, 1600),
            verticalHeader()->defaultSectionSize() * 14 + horizontalHeader()->sizeHint().height()};
}
