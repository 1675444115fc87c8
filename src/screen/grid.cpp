// The read-only grid.
#include "screen/grid.h"

#include "screen/messages.h"
#include "screen/screenprogress.h"

#include <QApplication>
#include <QHeaderView>
#include <QScrollBar>
#include <QStyle>
#include <QTimer>
#include <algorithm>
#include <numeric>
#include <utility>

namespace {

// Shows rows in a read-only table that reads them in portions from a function handed to load().
// The model keeps each row with its finished texts, and while that function is still set there may
// be more to read; sorting reads everything first. The view works out column widths from the
// masks, the captions and the longest text met so far, and shrinks them when the window is narrow.
// On request it lays a second view of the same model over its right edge, so that one column stays
// visible. Resizing, scrolling and changed widths all lead to placing that second view again.
constexpr int screenful = 60;
constexpr int widestColumn = 48; // characters
constexpr int cellMargins = 20;
constexpr int wideGrid = 900; // from so many pixels on, captions are wrapped

int valueWidth(const QFontMetrics &metrics, const Mask &mask)
{
    const int character = metrics.horizontalAdvance(mask.kind == Kind::Text ? 'n' : '0');
    // Room for separators between groups of digits: a number of width 12 is measured as 12 + 3 =
    // 15 characters. The cap of 48 holds for this estimate only, as a longer choice still widens
    // the column.
    const int points = mask.kind == Kind::Number ? mask.width / 4 : 0;
    int width = character * std::min(mask.width + points, widestColumn);
    for (const auto &choice : mask.choices)
        width = std::max(width, metrics.horizontalAdvance(choice.second));
    return width;
}

// Of a caption that may be broken into two lines.
int wrappedWidth(const QFontMetrics &metrics, const QString &caption)
{
    int least = metrics.size(0, caption).width();
    // Tries a break at each space behind the first character and keeps the narrowest: "Total por
    // mes" is measured as "Total/por mes" and "Total por/mes". A caption that already has a line
    // break is measured as it is.
    for (qsizetype at = 0; !caption.contains('\n') && (at = caption.indexOf(' ', at + 1)) > 0;)
        least = std::min(least, metrics.size(0, caption.left(at) + '\n' + caption.mid(at + 1)).width());
    return least;
}

bool isAmount(const Column &column)
{
    return column.mask.kind == Kind::Number && column.mask.decimals == 2 && column.mask.width >= 12;
}

// Used for the grid and for the view laid over it, so that both have the same row height and their
// rows line up.
void makePlain(QTableView &view)
{
    view.setSelectionBehavior(QTableView::SelectRows);
    view.setSelectionMode(QTableView::SingleSelection);
    view.setEditTriggers(QTableView::NoEditTriggers);
    view.setTabKeyNavigation(false);
    view.setAlternatingRowColors(true);
    view.setShowGrid(false);
    view.setWordWrap(false);
    view.setHorizontalScrollMode(QTableView::ScrollPerPixel);
    view.verticalHeader()->hide();
    view.verticalHeader()->setDefaultSectionSize(view.fontMetrics().height() + 8);
    view.horizontalHeader()->setHighlightSections(false);
    view.horizontalHeader()->setStretchLastSection(true);
}

} // namespace

Column Column::of(const QString &caption, const AnyField &field, bool capitals)
{
    Mask mask = Mask::of(field);
    mask.capitals = capitals;
    // The lambda holds its own copy of the field, so the column doesn't depend on the caller's.
    return {caption, mask, [field](const AnyRow &row) { return valueOf(row, field); }};
}

std::function<QString(const AnyRow &)> lookUp(Tables &tables, AnyTag tag, const std::vector<AnyField> &key,
                                              AnyField shown, const QString &otherwise)
{
    // The tables are held by reference and must outlive the function; the rest is copied. The
    // lookup runs at each call, so once per row when it is read and again when this column is
    // sorted.
    return [&tables, tag, key, shown, otherwise](const AnyRow &row) {
        const auto named = rowNamed(tables, tag, row, key);
        return named ? valueOf(*named, shown) : otherwise;
    };
}

int columnWidthFor(const QFontMetrics &metrics, const QString &caption, const Mask &mask)
{
    return std::max(valueWidth(metrics, mask), metrics.size(0, caption).width()) + 26;
}

// columns_ has to be declared before longest_: members are initialised in the order of their
// declaration, and longest_ takes its size from columns_.
GridModel::GridModel(std::vector<Column> columns, QObject *parent)
    : QAbstractTableModel(parent), columns_(std::move(columns)), longest_(columns_.size())
{
}

void GridModel::load(NextRow next)
{
    beginResetModel();
    lines_.clear();
    next_ = std::move(next);
    endResetModel();
    // Outside the reset, since fetch() announces its rows itself. An order chosen earlier holds
    // for the new rows too, which makes putInOrder() read them all.
    fetch(screenful);
    if (sortedBy_ >= 0)
        putInOrder();
}

void GridModel::loadAll()
{
    guard([this] {
        // fetch() clears next_ at the end of the rows, beyond the limit and on an exception, so
        // the loop ends in each case.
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
    // A row read later would be appended behind the sorted ones, so all must be there first.
    while (next_)
        fetch(limit);
    const Column &column = columns_[std::size_t(sortedBy_)];
    const bool number = column.mask.kind == Kind::Number;
    // What is sorted is a key with the line's number, so each value is worked out once and not at
    // every comparison.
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
        // A text that can't be parsed sorts as Decimal().
        places.push_back({value, number ? Decimal::parse(toText(value)).value_or(Decimal()) : Decimal(), i});
    }
    std::stable_sort(places.begin(), places.end(), [number](const Place &a, const Place &b) {
        return number ? a.number < b.number : a.text < b.text;
    });
    if (order_ == Qt::DescendingOrder)
        std::reverse(places.begin(), places.end());
    std::vector<Line> sorted;
    // Each line number occurs once in places, so no line is moved from twice.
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
    // The pointer leads into lines_ and holds only until the next load, sort or fetch. The -1 of
    // an invalid index gives null.
    return number >= 0 && number < rowCount() ? &lines_[std::size_t(number)].row : nullptr;
}

// Gathers up to `count` rows aside and then inserts them in one go. If reading throws, next_ stays
// null and the rows of this call are dropped.
void GridModel::fetch(int count)
{
    std::vector<Line> lines;
    bool tooMany = false;
    // Windows draw themselves while rows are read; a view that then asks for more finds nothing to ask.
    NextRow next = std::exchange(next_, nullptr);
    while (next && int(lines.size()) < count) {
        const std::optional<AnyRow> row = next();
        // Set only when one more row arrives after the limit is reached: exactly `limit` rows are
        // no error. The extra row is not kept.
        tooMany = row && lines_.size() + lines.size() == limit;
        if (!row || tooMany) {
            next = nullptr;
            break;
        }
        std::vector<QString> texts;
        for (const Column &column : columns_) {
            const QString text = column.mask.shown(column.value(*row));
            texts.push_back(column.mask.capitals ? text.toUpper() : text);
            // Compared by the number of characters, not by pixels; texts.size() - 1 is the current
            // column, as its text has just been added.
            if (QString &longest = longest_[texts.size() - 1]; text.size() > longest.size())
                longest = texts.back();
        }
        // The number continues over all portions: with 60 lines present, the first new one gets
        // 60. putInOrder() uses it to restore the order of reading.
        lines.push_back({*row, std::move(texts), lines_.size() + lines.size()});
    }
    // Put back before the insertion is announced, so that whoever hears of the new rows gets a
    // true answer from canFetchMore().
    next_ = std::move(next);
    if (!lines.empty()) {
        // Both ends are inclusive: 60 rows after 60 others are 60 to 119. Without new rows the
        // range would be reversed, hence the test.
        beginInsertRows({}, int(lines_.size()), int(lines_.size() + lines.size()) - 1);
        std::move(lines.begin(), lines.end(), std::back_inserter(lines_));
        endInsertRows();
    }
    if (tooMany)
        failed(QString("Numero de lineas excedio el limite de %1").arg(limit));
}

int GridModel::rowCount(const QModelIndex &parent) const
{
    // A cell has no children, so below a valid parent there are no rows; the toolkit asks this of
    // a flat table.
    return parent.isValid() ? 0 : int(lines_.size());
}

int GridModel::columnCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(columns_.size());
}

QVariant GridModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid()) // copied from a list without rows
        return {};
    const auto column = std::size_t(index.column());
    // The texts were made in fetch(), so drawing runs no lookups.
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
        return int(Qt::AlignVCenter | (columns_[std::size_t(section)].mask.right() ? Qt::AlignRight : Qt::AlignLeft)) |
               Qt::TextWordWrap;
    return {};
}

bool GridModel::canFetchMore(const QModelIndex &parent) const
{
    return !parent.isValid() && next_;
}

void GridModel::fetchMore(const QModelIndex &)
{
    // The view calls this by itself while scrolling, so errors go to `failed` instead of through
    // the toolkit. It reads 60 * 4 = 240 rows.
    guard([this] { fetch(screenful * 4); });
}

Grid::Grid(std::vector<Column> columns, QWidget *parent) : QTableView(parent)
{
    makePlain(*this);
    const QFontMetrics metrics(font());
    // The width with each caption on one line. From 900 on, a column needs only its values or its
    // broken caption, whichever is wider.
    int plain = 0;
    for (const Column &column : columns)
        plain += columnWidthFor(metrics, column.caption, column.mask);
    for (const Column &column : columns) {
        const int usual = plain < wideGrid ? columnWidthFor(metrics, column.caption, column.mask)
                                           : std::max(columnWidthFor(metrics, {}, column.mask),
                                                      wrappedWidth(metrics, column.caption.trimmed()) + cellMargins);
        // A column marked `whole` escapes the cap of 48: with a mask of 60 characters it gets at
        // least 60 times the width of an 'n'.
        widths_.push_back(std::max(usual, column.whole ? metrics.horizontalAdvance('n') * column.mask.width : 0));
    }
    // The columns are moved away here, so the widths had to be worked out before.
    model_ = new GridModel(std::move(columns), this);
    setModel(model_);
    fitColumns();
    connect(model_, &GridModel::rowsInserted, this, &Grid::fitColumns);
    connect(horizontalHeader(), &QHeaderView::sectionResized, this, [this] {
        // fitColumns() resizes sections too; only with the mouse on the header and a button down
        // was it the user. From then on fitColumns() leaves the widths alone.
        dragged_ |= horizontalHeader()->underMouse() && QApplication::mouseButtons() != Qt::NoButton;
        placeKept();
    });
    connect(this, &QTableView::doubleClicked, this, [this] {
        if (chosen)
            guarded(this, chosen);
    });
    // Told when the grid stands again: it may be drawing itself just now.
    model_->failed = [this](const QString &why) { QTimer::singleShot(0, this, [this, why] { tell(this, why); }); };
}

void Grid::load(GridModel::NextRow next, int place, const Marks &marks)
{
    model_->load(std::move(next));
    const int further = place > 0 ? screenful : 0; // new rows may have pushed the marked one down
    // For place 70 this reads until there are more than 130 rows or none are left. Marks are
    // looked for only among the rows read.
    while (model_->rowCount() <= place + further && model_->canFetchMore({}))
        model_->fetchMore({});
    // Runs upwards, so of several marked rows the topmost wins.
    for (int row = model_->rowCount() - 1; marks && row >= 0; --row)
        if (marks(*model_->row(row)))
            place = row;
    updateGeometries(); // the scroll bars must know all rows before the cursor moves
    go(place < model_->rowCount() ? place : 0);
}

// Where there is no room for all columns, each gets what its rows need, and shares in what is left.
void Grid::fitColumns()
{
    if (dragged_)
        return;
    const QFontMetrics metrics(font());
    const auto caption = [this](std::size_t column) { return model_->columns()[column].caption.trimmed(); };
    const int margin = style()->pixelMetric(QStyle::PM_HeaderMargin, nullptr, horizontalHeader()); // text is cut there
    const int twoLines = metrics.lineSpacing() + metrics.height() + 2 * margin;
    const auto arrow = [&](std::size_t column) { // the toolkit takes so much from the caption that orders the rows
        return int(column) == model_->sortedBy() ? twoLines / 2 + 2 * margin : 0;
    };
    std::vector<int> widths = widths_, spare;
    for (std::size_t i = 0; i < widths.size(); ++i) {
        const int forCaption = wrappedWidth(metrics, caption(i)) + arrow(i);
        // Only the column that orders the rows is widened, to make room for the arrow beside its
        // caption.
        if (arrow(i) > 0)
            widths[i] = std::max(widths[i], forCaption + cellMargins);
        // The extra '0' leaves a character of air behind the longest text. What a column has
        // beyond its need and the margins is its spare width.
        const int needed = std::max(metrics.horizontalAdvance(model_->longest(int(i)) + '0'), forCaption);
        spare.push_back(std::max(0, widths[i] - needed - cellMargins));
    }
    // At least 1, because it is the divisor below.
    const int all = std::max(1, std::accumulate(spare.begin(), spare.end(), 0));
    // Limited to the spare width, so no column falls below its need; what is still too wide is
    // left to scrolling.
    const int tooMuch = std::clamp(std::accumulate(widths.begin(), widths.end(), 0) - viewport()->width(), 0, all);
    bool wrapped = false;
    for (std::size_t i = 0; i < widths.size(); ++i) {
        // Each share is rounded up, so together they save at least tooMuch, yet none exceeds its
        // own spare. With spares of 30 and 70 and 50 too much, the columns give up 15 and 35.
        const int width = widths[i] - (spare[i] * tooMuch + all - 1) / all;
        setColumnWidth(int(i), width);
        wrapped |= metrics.size(0, caption(i)).width() + arrow(i) + cellMargins > width;
    }
    horizontalHeader()->setMinimumHeight(wrapped ? twoLines : 0);
    updateGeometries();
}

void Grid::keepTotalledInView()
{
    const std::vector<Column> &columns = model_->columns();
    // Searched from the right: the last column marked as totalled, or else the last that looks
    // like an amount.
    auto totalled = std::find_if(columns.rbegin(), columns.rend(), std::mem_fn(&Column::totalled));
    if (totalled == columns.rend())
        totalled = std::find_if(columns.rbegin(), columns.rend(), isAmount);
    // Turns the reverse iterator into an index: for column 3 of 5 the distance to rend() is 4,
    // less 1 is 3. If nothing was found the distance is 0 and the result -1.
    keptColumn_ = int(columns.rend() - totalled) - 1;
    if (keptColumn_ < 0)
        return;
    auto *kept = new QTableView(this);
    makePlain(*kept);
    kept->setModel(model_);
    // Has to follow setModel(), which gives the view a selection model of its own. Sharing one
    // keeps the current row the same in both views.
    kept->setSelectionModel(selectionModel());
    // A click there hands the focus to the grid, which then gets the keys.
    kept->setFocusProxy(this);
    kept->setFocusPolicy(Qt::ClickFocus);
    setFocusPolicy(Qt::StrongFocus);
    kept->setFrameShape(NoFrame);
    kept->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    kept->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    auto *edge = new QFrame(kept);
    edge->setFrameShape(VLine);
    edge->setForegroundRole(QPalette::Mid);
    edge->setGeometry(0, 0, 1, QWIDGETSIZE_MAX / 1024);
    connect(kept->verticalScrollBar(), &QScrollBar::valueChanged, this, [this, kept](int row) {
        // placeKept() sets this scroll bar too; only a movement under the mouse is passed on, so
        // the two bars don't drive each other.
        if (kept->underMouse())
            verticalScrollBar()->setValue(row);
    });
    connect(kept, &QTableView::doubleClicked, this, &QTableView::doubleClicked);
    // Clicks on the kept caption count as clicks on the grid's own, so sorting works from there
    // too.
    connect(kept->horizontalHeader(), &QHeaderView::sectionClicked, horizontalHeader(), &QHeaderView::sectionClicked);
    kept_ = kept;
    placeKept();
}

void Grid::placeKept()
{
    if (kept_ == nullptr)
        return;
    const int width = columnWidth(keptColumn_), captions = horizontalHeader()->height();
    const QRect rows = viewport()->geometry();
    for (int column = 0; column < model_->columnCount(); ++column)
        kept_->setColumnHidden(column, column != keptColumn_);
    kept_->setColumnWidth(keptColumn_, width);
    kept_->horizontalHeader()->setFixedHeight(captions);
    // QRect::right() is the last pixel inside, hence the + 1: in a viewport from 0 to 499 a column
    // of 80 starts at 420.
    kept_->setGeometry(rows.right() + 1 - width, rows.top() - captions, width, rows.height() + captions);
    // Shown only while the real column reaches beyond the right edge: at 450 with a width of 80 it
    // ends at 530, more than 500.
    kept_->setVisible(columnViewportPosition(keptColumn_) + width > rows.width());
    // The range goes first, since a scroll bar cuts a value to its range.
    kept_->verticalScrollBar()->setRange(0, verticalScrollBar()->maximum());
    kept_->verticalScrollBar()->setValue(verticalScrollBar()->value());
}

void Grid::resizeEvent(QResizeEvent *event)
{
    // The base class goes first, so that the columns are fitted to the new width.
    QTableView::resizeEvent(event);
    fitColumns();
}

void Grid::updateGeometries()
{
    // The scroll bars are set here, and placeKept() copies their range and value.
    QTableView::updateGeometries();
    placeKept();
}

void Grid::scrollContentsBy(int right, int down)
{
    QTableView::scrollContentsBy(right, down);
    placeKept();
}

void Grid::sort(int column, Qt::SortOrder order)
{
    // The model comes first because fitColumns() asks it which caption carries the arrow. Its
    // reset also drops the current cell, so the cursor is set again at the end.
    model_->sort(column, order);
    horizontalHeader()->setSortIndicator(column, order);
    horizontalHeader()->setSortIndicatorShown(true);
    fitColumns();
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
    // Numbers outside the rows are pulled in, so the callers needn't check. Without rows the index
    // is invalid and there is no current cell.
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
    // On the last row read so far, go() would stay put: at row 59 of 60 the next portion is read
    // first, and then row 60 exists.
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
    // Takes the widths wanted at first, not the present ones, so columns shrunk in a narrow window
    // don't lower the hint. The height is that of 14 rows and the captions.
    const int width =
        std::accumulate(widths_.begin(), widths_.end(), 0) + verticalScrollBar()->sizeHint().width() + 2 * frameWidth();
    return {std::clamp(width, 360, 1800),
            verticalHeader()->defaultSectionSize() * 14 + horizontalHeader()->sizeHint().height()};
}
