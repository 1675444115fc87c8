// The window that shows every typed grid.
#include "screen/typedgrid.h"

#include "screen/holding.h"
#include "screen/messages.h"

#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QScreen>
#include <QTimer>
#include <QVBoxLayout>
#include <algorithm>

namespace {

// Room for twelve digits, which nearly all figures are content with; a longer one widens its column.
constexpr char usualFigure[] = "-9.999.999.999,99";
// Added twice by widthOf: a text 80 pixels wide gets a column of 108.
constexpr int cellMargins = 14;
constexpr int enoughForNames = 200; // pixels

} // namespace

TypedColumn typedColumn(const QString &caption, AnyField field, bool capitals)
{
    return {Column::of(caption, field, capitals), field};
}

// The functions made here refer to the columns of the description instead of copying them, so it
// must outlive the lines. The constructor passes its own member, which is declared before lines_
// and so is ready first.
std::vector<MemoryLines<TypedWindow::Line>::Column> TypedWindow::columnsOf(const TypedGrid &description)
{
    std::vector<MemoryLines<Line>::Column> columns;
    for (const TypedColumn &column : description.columns) {
        // Taken before the new column is added, so it is the column's own index, which is also its
        // place in Line::loaded.
        const std::size_t place = columns.size();
        auto &made = columns.emplace_back();
        made.look = {
            .caption = column.shows.caption, .mask = column.shows.mask, .hint = column.hint, .grows = place == 0};
        made.value = [&column, place](const Line &line) {
            // A column with a field reads the row, and so shows what was typed. One without keeps
            // the text from loading.
            return column.field ? valueOf(line.row, column.field) : line.loaded[place];
        };
        if (column.field)
            made.typed = [&column](Line &line, const QString &value) { setValue(line.row, column.field, value); };
        if (column.closed)
            made.closed = [&column](const Line &line) { return column.closed(line.row); };
        if (column.refuses)
            made.refuses = [&column](const Line &line, const QString &value) {
                return column.refuses(line.row, value);
            };
    }
    return columns;
}

TypedWindow::TypedWindow(Window &opener, TypedGrid description)
    : Window(Kind::Panel, opener.tables(), &opener), description_(std::move(description)),
      lines_(columnsOf(description_), true), grid_(lines_.columns(), EditGrid::Enter::Down, lines_, *this)
{
    setTopic(description_.title, description_.help);
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    showStatusLine();
    if (!description_.heading.empty())
        body()->addLayout(layOut(description_.heading, this));
    if (!description_.views.empty())
        body()->addWidget(viewTitle_ = plainLabel({}, this, true), 0, Qt::AlignHCenter);
    body()->addWidget(&grid_, 1);
    for (int column = 1; column < int(description_.columns.size()); ++column)
        grid_.setColumnWidth(column, widthOf(column));
    // Must come before showView, which sets the text of the button made here.
    addCommands();
    if (!description_.views.empty())
        showView(0);
    grid_.horizontalHeader()->setSectionResizeMode(0, QHeaderView::Interactive);
    // From here on the width counts as given by the window, not dragged, so fitColumns may change
    // it.
    namesWidth_ = grid_.columnWidth(0);
    grid_.viewport()->installEventFilter(this);
    connect(grid_.selectionModel(), &QItemSelectionModel::currentChanged, this, &TypedWindow::passName);
    connect(grid_.model(), &QAbstractItemModel::dataChanged, this, [this] {
        showMode(unstored() ? "Sin grabar" : "");
        fitColumns();
    });
    grid_.setFocus();
}

void TypedWindow::addCommands()
{
    if (!description_.views.empty()) {
        const auto change = [this] {
            // An entry that can't be finished keeps the user in the present view. With two views,
            // 1 leads back to 0.
            if (grid_.finish())
                showView((view_ + 1) % description_.views.size());
        };
        addEvent({"CAMBIAR", change});
        (viewButton_ = addButton({}, change))->setDefault(false);
    }
    for (const TypedCommand &command : description_.commands) {
        const auto run = [this, &command] { command.run(*this); };
        // "Gra&bar" becomes the command "GRABAR", while "&Confirmar" gets only its button.
        if (const QString name = QString(command.caption).remove('&'); name != "Confirmar") // which every menu has
            addEvent({name.toUpper(), run});
        addButton(command.caption, run)->setDefault(false);
    }
    addHelpButton();
    addButton(description_.close, [this] { reject(); });
}

void TypedWindow::runModal()
{
    if (!load())
        return;
    // As large as the rows need, where the screen allows it.
    const int rows = std::max(lines_.rows(), 8) * grid_.verticalHeader()->defaultSectionSize();
    const int height = rows + grid_.horizontalHeader()->sizeHint().height() + 2 * grid_.frameWidth();
    // What the grid needs beyond its own size hint. It may be negative, and then the window
    // shrinks, though not below its minimum hint.
    const QSize missing = QSize(widestView(), height) - grid_.sizeHint();
    resize((sizeHint() + missing).expandedTo(minimumSizeHint()).boundedTo(screen()->availableSize() * 0.94));
    exec();
}

void TypedWindow::showView(std::size_t view)
{
    view_ = view;
    for (int column = 0; column < int(description_.columns.size()); ++column)
        grid_.setColumnHidden(column, !inView(column, view));
    const TypedView &next = description_.views[(view + 1) % description_.views.size()];
    viewTitle_->setText(description_.views[view].title);
    viewButton_->setText(next.button);
    viewButton_->setToolTip("Ir a " + next.title);
    fitColumns();
    // The cursor can't stay in a column that the new view hides.
    if (grid_.isColumnHidden(grid_.currentIndex().column()))
        grid_.goTo(grid_.row());
}

bool TypedWindow::inView(int column, std::size_t view) const
{
    const int own = description_.columns[std::size_t(column)].view;
    return own == TypedColumn::everyView || own == int(view);
}

// For its caption and all that it holds.
int TypedWindow::widthOf(int column) const
{
    const Column &shows = description_.columns[std::size_t(column)].shows;
    const QFontMetrics metrics = grid_.fontMetrics();
    // A mask of width 8 takes the last 10 characters, "999.999,99"; the extra quarter makes room
    // for the separators. A wide mask gets the whole text.
    const QString usual = QString(usualFigure).right(shows.mask.width + shows.mask.width / 4);
    int width = std::max(metrics.size(0, shows.caption).width(), metrics.horizontalAdvance(usual));
    for (int row = 0; row < lines_.rows(); ++row)
        width = std::max(width, metrics.horizontalAdvance(shows.mask.shown(lines_.value(row, column))));
    return width + 2 * cellMargins;
}

int TypedWindow::widestView() const
{
    int widest = 0;
    // Without views it still runs once, and the columns that belong to every view are counted.
    for (std::size_t view = 0; view < std::max<std::size_t>(description_.views.size(), 1); ++view) {
        int width = grid_.style()->pixelMetric(QStyle::PM_ScrollBarExtent);
        for (int column = 0; column < int(description_.columns.size()); ++column)
            width += inView(column, view) ? widthOf(column) : 0;
        widest = std::max(widest, width);
    }
    return widest;
}

// The names take the room that is left. Where that is too little for them, the grid is wider than the window.
void TypedWindow::fitColumns()
{
    int room = grid_.viewport()->width();
    for (int column = 1; column < int(description_.columns.size()); ++column)
        if (!grid_.isColumnHidden(column)) {
            // Columns only grow here, so one that the user made wider stays so.
            grid_.setColumnWidth(column, std::max(grid_.columnWidth(column), widthOf(column)));
            room -= grid_.columnWidth(column);
        }
    // In a viewport of 600 with other columns taking 270, the names get 330. If only 90 were left
    // and the names needed 260, they would get 200 and the grid would scroll. The new width is
    // remembered, so that the next call can tell whether the user has changed it.
    if (grid_.columnWidth(0) == namesWidth_) // the user hasn't dragged it
        grid_.setColumnWidth(0, namesWidth_ = std::max(room, std::min(widthOf(0), enoughForNames)));
}

bool TypedWindow::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Resize)
        QTimer::singleShot(0, this, &TypedWindow::fitColumns); // once the grid knows its size too
    return Window::eventFilter(watched, event);
}

// From the right the cursor goes round to the row's end, else on to the first value.
void TypedWindow::passName(const QModelIndex &current, const QModelIndex &previous)
{
    if (current.column() != 0)
        return;
    const int first = shownColumn(1, 1), last = shownColumn(int(description_.columns.size()) - 1, -1);
    // Coming from the first value of the same row without a mouse button means moving left, so the
    // cursor goes to the last value. A click on the name leads to the first.
    const bool leftward = previous == current.siblingAtColumn(first) && QApplication::mouseButtons() == Qt::NoButton;
    grid_.goTo(current.row(), leftward ? last : first);
}

int TypedWindow::shownColumn(int from, int step) const
{
    // Starting at column 1 with 1 and 2 hidden, this gives 3. It counts on a shown column lying in
    // that direction.
    while (grid_.isColumnHidden(from))
        from += step;
    return from;
}

bool TypedWindow::load()
{
    // Filled apart from lines_, so a failed read leaves the rows on the screen as they were.
    std::vector<Line> lines;
    const auto read = [&] {
        for (const AnyRow &row : description_.rows()) {
            Line &line = lines.emplace_back(Line{row, {}});
            // Every column adds a text, even one without a field, so that places in loaded match
            // the columns. Where there is a field, the text must equal what valueOf gives for it,
            // since unstored and yieldToOthers compare the two.
            for (const TypedColumn &column : description_.columns)
                line.loaded.push_back(column.shows.value(row));
        }
    };
    if (!work(read, false))
        return false;
    lines_.lines = std::move(lines);
    grid_.reload();
    fitColumns();
    sayEmpty(lines_.lines.empty());
    return true;
}

bool TypedWindow::unstored() const
{
    // Compares values instead of asking the rows, so a value typed back to what was loaded doesn't
    // count as a change.
    return std::ranges::any_of(lines_.lines, [&](const Line &line) {
        for (std::size_t i = 0; i < line.loaded.size(); ++i)
            if (const AnyField &field = description_.columns[i].field;
                field && valueOf(line.row, field) != line.loaded[i])
                return true;
        return false;
    });
}

// Takes back what was typed where another user has stored something else since the line was read.
QStringList TypedWindow::yieldToOthers(Line &line)
{
    QStringList told;
    // A new row has nothing stored to compare with, and an unchanged one has nothing to lose.
    if (line.row.number() == 0 || !line.row.changed())
        return told;
    const std::optional<AnyRow> now = tables().again(line.row);
    // The exception ends the whole write before description_.store is reached, so no row of the
    // grid is handed over.
    if (!now)
        throw std::runtime_error("No se encontro el registro");
    for (std::size_t i = 0; i < line.loaded.size(); ++i) {
        const TypedColumn &column = description_.columns[i];
        if (!column.field)
            continue;
        const QString typed = valueOf(line.row, column.field), theirs = valueOf(*now, column.field);
        // Only a clash of three different values goes on. If 100 was loaded, 120 typed and 130
        // stored by another, the 120 is taken back; if the other also stored 120, or left the 100,
        // nothing is said.
        if (typed == line.loaded[i] || theirs == line.loaded[i] || theirs == typed)
            continue;
        const Column &shows = column.shows;
        told << QString("%1, %2: otro usuario grabó %3. Lo que usted escribió, %4, no se grabó")
                    .arg(line.loaded[0].trimmed(), shows.caption.simplified(), shows.mask.shown(theirs),
                         shows.mask.shown(typed));
        // Back to the loaded value, not to the other user's, so that this field no longer counts
        // as changed here.
        setValue(line.row, column.field, line.loaded[i]);
    }
    return told;
}

bool TypedWindow::store()
{
    // Gathered outside the work, so that the messages come once it has ended, whether or not it
    // succeeded.
    QStringList told;
    const auto write = [&] {
        std::vector<AnyRow> rows;
        for (Line &line : lines_.lines) {
            told << yieldToOthers(line);
            rows.push_back(line.row);
        }
        description_.store(rows);
    };
    // The value being typed must be in its row before the rows are copied; if it is refused,
    // nothing is written.
    const bool stored = grid_.finish() && work(write, false);
    for (const QString &text : told)
        tell(this, text);
    return stored;
}

void TypedWindow::refresh()
{
    // Without storing, the open entry is dropped first, and load then replaces the typed values
    // with those read anew.
    if (!description_.refreshStores)
        grid_.drop();
    if (description_.refreshStores ? total() : load())
        grid_.first();
}

bool TypedWindow::mayClose()
{
    // Closing stores first. If that fails, the window still closes when no typed value differs
    // from the loaded one; otherwise the user is asked whether to drop the changes. An entry that
    // can't be finished keeps the window open without a question.
    return grid_.finish() && (store() || !unstored() || ask(this, dropChanges));
}
