// Grids that are typed into.
#include "screen/editgrid.h"

#include "screen/holding.h"
#include "screen/look.h"
#include "screen/messages.h"

#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QPainter>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QTimer>
#include <algorithm>

// Shows the rows of a GridSource in a table and edits them one cell at a time. Model asks the
// source afresh for each value and keeps only the row count; Delegate paints the cells and makes
// the Input that stands in a cell while one types. A typed value goes through closeEditor() and
// take() to put(); a row is left through currentChanged(), which calls leave(). Either may refuse,
// and then stayIn() or goBack() return the user to the place. typing_, taking_ and goingBack_ keep
// these steps apart, since the toolkit calls back into the grid in the middle of them.
constexpr QMargins fieldFrame(2, 2, 2, 2);
constexpr int listButton = 22; // pixels at the right of a cell that has a list
constexpr int rowsAhead = 4;   // that stay in view below the one that Enter goes to

namespace {

// The row to which Ctrl with Home, PageUp, PageDown or End leads; nothing for other keys.
std::optional<int> rowOfKey(const QKeyEvent &key, int row, int rows)
{
    // Compared for equality, so that Ctrl with Shift and End, for one, isn't taken for a jump.
    if (key.modifiers() != Qt::ControlModifier)
        return {};
    switch (key.key()) {
    case Qt::Key_Home:
        return 0;
    // At row 0 this gives -1, as End does in an empty grid. keyPressEvent() checks the range, so
    // the key is used up without a move.
    case Qt::Key_PageUp:
        return row - 1;
    case Qt::Key_PageDown:
        return row + 1;
    case Qt::Key_End:
        return rows - 1;
    default:
        return {};
    }
}

} // namespace

class EditGrid::Model : public QAbstractTableModel
{
public:
    // Both are held by reference: pass the grid's own vector of columns, not a temporary one.
    Model(const std::vector<EditColumn> &columns, GridSource &source, QObject *parent)
        : QAbstractTableModel(parent), columns_(columns), source_(source)
    {
    }

    // The count at the last reload(), not the source's present one: a view has to be told by a
    // reset before the number changes.
    int rowCount(const QModelIndex &parent) const override { return parent.isValid() ? 0 : rows_; }
    int columnCount(const QModelIndex &parent) const override { return parent.isValid() ? 0 : int(columns_.size()); }

    QVariant data(const QModelIndex &index, int role) const override
    {
        if (!index.isValid()) // copied from an empty grid
            return {};
        const EditColumn &column = columns_[std::size_t(index.column())];
        const Mask &mask = column.mask;
        if (role == Qt::DisplayRole) {
            // An empty value bypasses the mask's format, so that its cell stays blank.
            const QString value = source_.value(index.row(), index.column());
            return value.isEmpty() ? value : mask.shown(value);
        }
        // The raw value, without the mask's format; setEditorData() fills the editor with it.
        if (role == Qt::EditRole)
            return source_.value(index.row(), index.column());
        if (role == Qt::TextAlignmentRole)
            return QVariant::fromValue(Qt::AlignVCenter | (mask.right() ? Qt::AlignRight : Qt::AlignLeft));
        return lookOf(column, role);
    }

    QVariant headerData(int section, Qt::Orientation orientation, int role) const override
    {
        const EditColumn &column = columns_[std::size_t(section)];
        if (orientation == Qt::Horizontal && role == Qt::DisplayRole)
            return column.caption;
        if (orientation == Qt::Horizontal && role == Qt::TextAlignmentRole)
            return QVariant::fromValue(Qt::AlignVCenter | (column.mask.right() ? Qt::AlignRight : Qt::AlignLeft));
        return orientation == Qt::Horizontal ? lookOf(column, role) : QVariant();
    }

    Qt::ItemFlags flags(const QModelIndex &index) const override
    {
        const Qt::ItemFlags flags = QAbstractTableModel::flags(index);
        const bool open = index.isValid() && source_.takesInput(index.row(), index.column());
        return open ? flags | Qt::ItemIsEditable : flags;
    }

    void reload()
    {
        const int rows = source_.rows();
        // With as many rows as before, the values are only announced as changed, which leaves the
        // cursor and an open editor in place. A reset ends both: 10 rows that become 10 others
        // keep the cursor, 11 don't.
        if (rows == rows_) {
            if (rows > 0)
                emit dataChanged(index(0, 0), index(rows - 1, int(columns_.size()) - 1));
            return;
        }
        beginResetModel();
        // Set between the two calls, because rowCount() answers from it and views ask again as
        // soon as the reset ends.
        rows_ = rows;
        endResetModel();
    }

    void refreshRow(int row) { emit dataChanged(index(row, 0), index(row, int(columns_.size()) - 1)); }

private:
    // Shared by cells and captions. For any other role it gives an invalid QVariant, with which
    // the view falls back on its own look.
    static QVariant lookOf(const EditColumn &column, int role)
    {
        if (role == Qt::ForegroundRole && column.colour.isValid())
            return readable(column.colour);
        return role == Qt::ToolTipRole && !column.hint.isEmpty() ? column.hint : QVariant();
    }

    const std::vector<EditColumn> &columns_;
    GridSource &source_;
    int rows_ = 0;
};

class EditGrid::Delegate : public QStyledItemDelegate
{
public:
    explicit Delegate(EditGrid &grid) : QStyledItemDelegate(&grid), grid_(grid) {}

    // A row that is typed into is marked faintly, so that its colours stay; its cell looks like a field.
    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override
    {
        QStyleOptionViewItem look = option;
        // Here the row's mark and the field show where typing goes; a focus frame on the cursor's
        // cell could point elsewhere.
        if (grid_.enter_ == Enter::Down)
            look.state &= ~QStyle::State_HasFocus;
        // Rows that take no input keep the ordinary selection colour.
        if (grid_.enter_ == Enter::Down && (look.state & QStyle::State_Selected) &&
            grid_.firstInput(index.row()) >= 0) {
            look.state &= ~QStyle::State_Selected;
            const int typed = grid_.typedColumn();
            const bool field = index.column() == typed;
            QColor mark = look.palette.color(QPalette::Active, QPalette::Highlight);
            // The cell that typing goes to gets the full colour, of which only the rim stays
            // visible. If several cells are open and the cursor is on none of them, typedColumn()
            // is -1: then the cursor's cell is marked with 0.4 and the rest of the row with 0.18.
            mark.setAlphaF(field ? 1 : typed < 0 && index == grid_.currentIndex() ? 0.4F : 0.18F);
            painter->fillRect(look.rect, look.palette.base()); // over the view's own mark
            painter->fillRect(look.rect, mark);
            if (field)
                painter->fillRect(look.rect.marginsRemoved(fieldFrame), look.palette.base());
        }
        // The editor is smaller than the cell by fieldFrame, so this fill shows as a rim of 2
        // pixels around it. The text isn't painted, as the editor shows it.
        if (grid_.state() == EditingState && grid_.typing_ == index) // the frame around the editor
            return painter->fillRect(look.rect, look.palette.color(QPalette::Active, QPalette::Highlight));
        // The text gives up the button's width in all cells with a list, though only the current
        // one shows the button; so it doesn't shift when the cursor comes.
        if (grid_.offersList(index)) {
            look.rect.setWidth(look.rect.width() - listButton);
            if (index == grid_.currentIndex()) {
                // right() is the last pixel inside, hence the + 1. A cell from 100 that is 80 wide
                // is cut to 58 and ends at 157; the button goes from 158 to 179, the cell's old
                // end.
                const QRect button(look.rect.right() + 1, look.rect.top(), listButton, look.rect.height());
                painter->fillRect(button.marginsRemoved(fieldFrame), look.palette.base());
                QIcon(":/icons/list.svg").paint(painter, button.adjusted(3, 0, -3, 0));
            }
        }
        QStyledItemDelegate::paint(painter, look, index);
    }

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &, const QModelIndex &index) const override
    {
        // The only place where typing_ is set. As a persistent index it becomes invalid when the
        // model is reset, by which closeEditor() knows that the value has no cell any more.
        grid_.typing_ = index;
        Input *input = makeInput(grid_.columns_[std::size_t(index.column())].mask, parent);
        if (auto *entry = dynamic_cast<Entry *>(input)) {
            entry->setFrame(false);
            if (grid_.offersList(index))
                entry->offerList();
            // With a style margin of 3, the cell's text begins 4 pixels in. The editor begins 2
            // pixels in and QLineEdit adds 2 of its own, so 3 - 1 - 2 = 0 remains to be added.
            const int margin = grid_.style()->pixelMetric(QStyle::PM_FocusFrameHMargin) - 1 - fieldFrame.left();
            entry->setTextMargins(margin, 0, margin, 0); // the text stays where the cell showed it
        }
        return input->widget();
    }

    void setEditorData(QWidget *editor, const QModelIndex &index) const override
    {
        if (editor->property("shown").toBool()) // what is being typed isn't overwritten by a reload
            return;
        editor->setProperty("shown", true);
        const QString value = index.data(Qt::EditRole).toString();
        if (auto *choice = dynamic_cast<Choice *>(editor); choice && !value.isEmpty() && choice->findData(value) < 0)
            choice->addItem(value, value); // a code that has left its table stays what it is
        // The editor is a QWidget that is also an Input, so this casts across from one base to the
        // other.
        dynamic_cast<Input *>(editor)->setValue(value);
        if (auto *entry = dynamic_cast<Entry *>(editor))
            entry->selectWhole();
    }

    // Empty on purpose: closeEditor() passes the value on through take(), where a refusal can
    // still keep the editor open.
    void setModelData(QWidget *, QAbstractItemModel *, const QModelIndex &) const override {}

    void updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option, const QModelIndex &) const override
    {
        editor->setGeometry(option.rect.marginsRemoved(fieldFrame));
    }

    bool eventFilter(QObject *editor, QEvent *event) override
    {
        // The filter sees the editor's events first. True ends an event here, false lets the
        // editor have it.
        auto *key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
        if (key != nullptr && key->key() == Qt::Key_Escape)
            return false; // it is the window's
        if (key != nullptr)
            grid_.scrollTo(grid_.typing_); // nobody types where he doesn't see it
        // The grid's key handler calls finish() before it moves, so the value is taken first, and
        // a refused one keeps the cursor.
        if (key != nullptr && rowOfKey(*key, grid_.row(), grid_.source_.rows()))
            return grid_.keyPressEvent(key), true;
        // The value is dropped before the letter is passed on; with the editor still open, the
        // grid would go on treating the cell as being typed into.
        if (key != nullptr && beginsSearch(*key, editor))
            return grid_.drop(), grid_.keyPressEvent(key), true;
        // The base class takes the loss of focus as the end of editing. Where staysTyping() says
        // true it never hears of it, and the editor remains.
        return (event->type() == QEvent::FocusOut && staysTyping(editor, *static_cast<QFocusEvent *>(event))) ||
               QStyledItemDelegate::eventFilter(editor, event);
    }

private:
    // A letter typed over a whole figure, as in a cell that isn't open.
    bool beginsSearch(const QKeyEvent &key, QObject *editor) const
    {
        const auto *entry = dynamic_cast<Entry *>(editor);
        // The whole text must be selected, as it is just after opening: a letter after a freshly
        // typed 12 belongs to the editor. An empty field counts as selected too, since both texts
        // are empty.
        return grid_.searchTyped && entry != nullptr && entry->mask().kind == Kind::Number && !entry->holds() &&
               entry->selectedText() == entry->text() && !isCommand(key) && !key.text().isEmpty() &&
               key.text().front().isLetter();
    }

    // Who opens a menu, or looks a figure up in another window, comes back to what he was typing. So does who scrolls
    // by the bar, or widens a column.
    bool staysTyping(QObject *editor, const QFocusEvent &left) const
    {
        if (isBrief(left))
            return true;
        // What remains is a click inside the grid but outside its viewport, that is, on a header
        // or a scroll bar.
        if (left.reason() != Qt::MouseFocusReason || !grid_.underMouse() || grid_.viewport()->underMouse())
            return false;
        // The focus is still on its way to the other widget, so it is fetched back afterwards.
        // With the editor as context, the call lapses if the editor is deleted meanwhile.
        QTimer::singleShot(0, editor, [editor] { static_cast<QWidget *>(editor)->setFocus(Qt::PopupFocusReason); });
        return true;
    }

    EditGrid &grid_;
};

EditGrid::EditGrid(std::vector<EditColumn> columns, Enter enter, GridSource &source, Window &window)
    : QTableView(&window), columns_(std::move(columns)), source_(source), window_(window), enter_(enter)
{
    setSelectionMode(SingleSelection);
    setEditTriggers(AnyKeyPressed | EditKeyPressed | DoubleClicked);
    setAlternatingRowColors(true);
    setShowGrid(false);
    setWordWrap(false);
    verticalHeader()->hide();
    horizontalHeader()->setHighlightSections(false);
    horizontalHeader()->setStretchLastSection(true);
    const QFontMetrics metrics(font());
    verticalHeader()->setMinimumSectionSize(metrics.height());
    verticalHeader()->setDefaultSectionSize(metrics.height() + (enter_ == Enter::Down ? 5 : 10)); // many rows
    // The model keeps a reference to columns_, so the member is passed, not the parameter, which
    // has been moved from.
    model_ = new Model(columns_, source_, this);
    setModel(model_);
    setItemDelegate(new Delegate(*this));
    for (std::size_t i = 0; i < columns_.size(); ++i) {
        const int width =
            columnWidthFor(metrics, columns_[i].caption, columns_[i].mask) + (columns_[i].pick ? listButton : 0);
        setColumnWidth(int(i), width);
        wanted_ += width;
        // A column that stretches takes over the spare room, so the last one must give it up.
        if (columns_[i].grows) {
            horizontalHeader()->setStretchLastSection(false);
            horizontalHeader()->setSectionResizeMode(int(i), QHeaderView::Stretch);
        }
    }
    // Double click is taken off the triggers, since it would open the very cell that was clicked.
    // Instead it opens the cell that typing goes to or, where there is none, acts as enter().
    if (enter_ == Enter::Down) {
        setSelectionBehavior(SelectRows);
        setEditTriggers(AnyKeyPressed | EditKeyPressed);
        connect(this, &QTableView::doubleClicked, this, [this] {
            guarded(this, [this] {
                typedColumn() < 0 ? this->enter() : edit(currentIndex().siblingAtColumn(typedColumn()));
            });
        });
    }
    // Comes last, as it needs model and delegate. No cell is current yet, so row and column are
    // -1: the cursor goes to row 0 and its first open column. rowChanged can't be set yet, so
    // nobody is told.
    reload();
}

void EditGrid::reload()
{
    // Read before the model reloads, since a reset leaves no current index to ask.
    const QModelIndex at = currentIndex();
    const int row = at.row(), column = at.column();
    model_->reload();
    // Row 9 of what are now 5 rows becomes row 4. The test for rows comes first because clamp()
    // needs an upper bound that isn't below the lower one.
    if (source_.rows() > 0 && !currentIndex().isValid())
        goTo(std::clamp(row, 0, source_.rows() - 1), column);
}

void EditGrid::refreshRow(int row)
{
    model_->refreshRow(row);
}

void EditGrid::goTo(int row, int column)
{
    if (row < 0 || row >= source_.rows())
        return;
    // A row without input gives -1 from firstInput(); the cursor then stands in column 0, so that
    // such rows can be walked through too.
    setCurrentIndex(model_->index(row, std::max(column < 0 ? firstInput(row) : column, 0)));
}

int EditGrid::firstInput(int row) const
{
    // Without a current cell the row is -1; the loop then doesn't run and the source isn't asked.
    for (int column = 0; row >= 0 && column < int(columns_.size()); ++column)
        if (isOpen(row, column))
            return column;
    return -1;
}

bool EditGrid::isOpen(int row, int column) const
{
    return !isColumnHidden(column) && source_.takesInput(row, column);
}

int EditGrid::typedColumn() const
{
    // If only column 2 is open, the answer is 2 wherever the cursor stands. If 2 and 4 are open,
    // it is the cursor's column when that is one of them, else -1.
    const int first = firstInput(row()), current = currentIndex().column();
    for (int column = first + 1; first >= 0 && column < int(columns_.size()); ++column)
        if (isOpen(row(), column)) // among several, the cursor chooses
            return isOpen(row(), current) ? current : -1;
    return first;
}

bool EditGrid::refused(const Refusal &why)
{
    // A Refusal has three states: none at all, an empty text that refuses without a word, and a
    // text that is shown.
    if (why && !why->isEmpty())
        tell(this, *why);
    return why.has_value();
}

// The toolkit comes here with every key and click, and opens an editor for those that are triggers.
bool EditGrid::edit(const QModelIndex &cell, EditTrigger trigger, QEvent *event)
{
    const int row = cell.row(), column = cell.column();
    // The toolkit's own conditions are tested first, so that begin() is asked only when an editor
    // is about to open, not at each click.
    if ((editTriggers() & trigger) && state() != EditingState && cell.isValid() && source_.takesInput(row, column)) {
        // True tells the toolkit that the event is dealt with; no editor opens, and the key is
        // lost.
        if (!goesThrough(window_, [&] { return source_.begin(row, column); }))
            return goTo(row, source_.toMend(column)), true;
        // begin() may change the row's values, so the whole row is painted anew.
        refreshRow(row);
        scrollTo(cell); // the wheel may have turned it away
    }
    return QTableView::edit(cell, trigger, event);
}

bool EditGrid::take(Input &input)
{
    // Set for the whole call, because a message or the storing may take the focus from the editor
    // and so lead to closeEditor() again. It is reset on every way out.
    const QScopedValueRollback<bool> taking(taking_, true);
    const int row = typing_.row(), column = typing_.column();
    const QString value = input.value();
    Refusal why = input.refusal();
    // An unchanged value never reaches put(), so merely passing through a cell changes nothing.
    if (!why && value == source_.value(row, column))
        return true;
    // If work() fails, put() may not have set a refusal. One is set here, or the value would pass
    // for stored.
    if (!why && !window_.work([&] { why = source_.put(row, column, value); }, false))
        why = refusedSilently;
    if (refused(why))
        return false;
    // put() may leave fewer rows: if row 7 was typed into and 7 rows remain, row 6 is refreshed.
    refreshRow(std::min(row, source_.rows() - 1));
    return true;
}

// The toolkit comes here however the cell is left; the cursor may have moved on. An editor whose value is refused
// stays.
void EditGrid::closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint)
{
    if (taking_) // a box about the value has the keyboard for a moment
        return;
    // Dropped without asking the source: either the user gave the value up, or a reset took its
    // cell away.
    const bool drops = hint == QAbstractItemDelegate::RevertModelCache || !typing_.isValid();
    if (drops || take(dynamic_cast<Input &>(*editor)))
        QTableView::closeEditor(editor, hint);
    else
        stayIn(editor);
}

QWidget *EditGrid::editor() const
{
    QWidget *focus = focusWidget(); // also while another window has the keyboard
    // The state alone isn't enough: the focus may be on something that is no Input, and then
    // callers get null.
    return state() == EditingState && dynamic_cast<Input *>(focus) != nullptr ? focus : nullptr;
}

void EditGrid::stayIn(QWidget *editor)
{
    const bool leaving = editor->window()->focusWidget() != editor; // by a click, which yet ends the selection
    editor->setFocus();
    if (auto *entry = dynamic_cast<Entry *>(editor))
        leaving ? QTimer::singleShot(0, entry, &Entry::selectWhole) : entry->selectWhole();
}

bool EditGrid::finish()
{
    if (QWidget *typing = editor())
        closeEditor(typing, QAbstractItemDelegate::NoHint);
    // closeEditor() returns nothing, so whether the value was accepted is read from whether the
    // editor is still there.
    return taking_ || editor() == nullptr; // a box about one value doesn't keep the others from being stored
}

void EditGrid::drop()
{
    // Goes straight to the base class, past take(), so the value is neither checked nor stored.
    if (QWidget *typing = editor())
        QTableView::closeEditor(typing, QAbstractItemDelegate::RevertModelCache);
}

QModelIndex EditGrid::nextCell(int step) const
{
    int row = currentIndex().row(), column = currentIndex().column();
    for (;;) {
        // With three columns, a step forward from row 0, column 2 gives column 3, which becomes
        // row 1, column 0. Backwards from column 0 it goes to the last column of the row above.
        // The search ends at the latest where the rows do.
        column += step;
        if (column < 0 || column >= int(columns_.size())) {
            row += step;
            column = step > 0 ? 0 : int(columns_.size()) - 1;
        }
        if (row < 0 || row >= source_.rows())
            return {};
        if (isOpen(row, column))
            return model_->index(row, column);
    }
}

void EditGrid::enter()
{
    if (!finish())
        return;
    if (row() + 1 >= source_.rows()) {
        // The cursor stays, and keyPressEvent() refuses further characters, so that a figure meant
        // for a next row doesn't overwrite this one.
        pastEnd_ = true;
        return;
    }
    const QModelIndex cell = model_->index(row() + 1, currentIndex().column());
    // Scrolled before the cursor moves: going from row 9 to 10, row 14 is brought into view first,
    // or the last row if there are fewer.
    scrollTo(cell.siblingAtRow(std::min(cell.row() + rowsAhead, source_.rows() - 1)));
    setCurrentIndex(cell);
}

bool EditGrid::offersList(const QModelIndex &cell) const
{
    return cell.isValid() && columns_[std::size_t(cell.column())].pick && source_.takesInput(cell.row(), cell.column());
}

void EditGrid::chooseField()
{
    const QModelIndex cell = currentIndex();
    if (!cell.isValid() || !source_.takesInput(cell.row(), cell.column()))
        return;
    const EditColumn &column = columns_[std::size_t(cell.column())];
    // A cell with fixed choices has its list in the editor itself, so the editor must be open
    // before the list can drop down.
    if (!column.mask.choices.empty() && editor() == nullptr)
        edit(cell);
    if (auto *choice = dynamic_cast<Choice *>(editor()))
        return choice->showPopup();
    if (!column.pick)
        return;
    QString value = source_.value(cell.row(), cell.column());
    // pick changes the value in place. The result only goes into the editor, and reaches the
    // source like a typed one, when the cell is left.
    column.pick(window_, value);
    if (editor() == nullptr)
        edit(cell);
    // Asked again, because begin() may have refused and then no editor has opened.
    if (QWidget *typing = editor()) {
        dynamic_cast<Input *>(typing)->setValue(value);
        stayIn(typing);
    }
}

QModelIndex EditGrid::moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers)
{
    // Tab and Shift+Tab skip closed cells, also across rows. Where no open cell follows, the
    // cursor stays.
    if (action == MoveNext || action == MovePrevious) {
        const QModelIndex next = nextCell(action == MoveNext ? 1 : -1);
        return next.isValid() ? next : currentIndex();
    }
    return QTableView::moveCursor(action, modifiers);
}

void EditGrid::currentChanged(const QModelIndex &current, const QModelIndex &previous)
{
    QTableView::currentChanged(current, previous);
    pastEnd_ = false;
    // An editor still open in the cell just left means that take() refused. It has already given
    // the reason, so goBack() gets none.
    if (!taking_ && !goingBack_ && state() == EditingState && typing_ == previous) // the value was refused
        return goBack(previous.row(), previous.column(), {});
    // Within a row nothing is stored. On the way back leave() isn't asked for the row entered by
    // mistake, nor is rowChanged called, as it never heard of that row. The first cell ever to
    // become current is reported.
    if (goingBack_ || !previous.isValid() || current.row() == previous.row()) {
        if (!previous.isValid() && current.isValid() && rowChanged)
            rowChanged(current.row());
        return;
    }
    Refusal why;
    const int left = previous.row(), column = previous.column();
    // After a reload the row left may no longer exist; then there is nothing to store.
    if (left < source_.rows() && !window_.work([&] { why = source_.leave(left); }, false))
        why = refusedSilently;
    if (why)
        goBack(left, source_.toMend(column), why);
    else if (rowChanged)
        rowChanged(current.row());
}

// The cursor has moved already; it goes back when the toolkit is done with the move.
void EditGrid::goBack(int row, int column, const Refusal &why)
{
    // The reason is captured by copy, since the caller's is gone when this runs.
    QTimer::singleShot(0, this, [this, row, column, why] {
        goingBack_ = true;
        goTo(row, column);
        goingBack_ = false;
        if (QWidget *typing = editor())
            stayIn(typing);
        // Told last, when cursor and editor are back in place, as a message may take the keyboard.
        refused(why);
    });
}

void EditGrid::mousePressEvent(QMouseEvent *event)
{
    pastEnd_ = false;
    if (state() == EditingState) // the value that the click took the cursor from was refused
        return;
    QRect button = visualRect(currentIndex());
    button.setLeft(button.right() - listButton);
    // Only the current cell shows the button; elsewhere the same spot just moves the cursor. The
    // choice starts after the click has been handled, since it may open a window.
    if (offersList(currentIndex()) && button.contains(event->position().toPoint()))
        QTimer::singleShot(0, this, [this] { guarded(this, [this] { window_.chooseField(); }); });
    else
        QTableView::mousePressEvent(event);
}

// By itself the toolkit would take the cursor along, away from a value that was refused.
void EditGrid::mouseMoveEvent(QMouseEvent *event)
{
    if (state() != EditingState)
        QTableView::mouseMoveEvent(event);
}

// The calculator or the calendar, for a cell that takes a figure or a day.
void EditGrid::contextMenuEvent(QContextMenuEvent *event)
{
    if (event->reason() == QContextMenuEvent::Keyboard && typedColumn() >= 0)
        goTo(row(), typedColumn());
    // Persistent, because it is used only after the event: if a reset comes between, it turns
    // invalid and nothing opens.
    const QPersistentModelIndex cell =
        event->reason() == QContextMenuEvent::Keyboard ? currentIndex() : indexAt(event->pos());
    const auto open = [this, cell] {
        // A click on another cell has moved the cursor there by now. If the two differ, a refusal
        // has taken it back, and the tool would open for the wrong cell.
        if (!cell.isValid() || cell != currentIndex() || !source_.takesInput(cell.row(), cell.column()))
            return;
        const Mask &mask = columns_[std::size_t(cell.column())].mask;
        if (!mask.choices.empty() || (mask.kind != Kind::Number && mask.kind != Kind::Day))
            return;
        if (editor() == nullptr)
            edit(cell);
        if (auto *entry = dynamic_cast<Entry *>(editor()))
            entry->openTool();
    };
    // Once the toolkit is done with the click: what the cursor left may have taken it back.
    QTimer::singleShot(0, this, [this, open] { guarded(this, open); });
}

void EditGrid::keyPressEvent(QKeyEvent *event)
{
    if (const std::optional<int> to = rowOfKey(*event, row(), source_.rows())) {
        const int column = currentIndex().column();
        // The value is taken before the move. The cursor keeps its column if that is open in the
        // new row, else goes to the first open one.
        if (finish() && *to >= 0 && *to < source_.rows())
            goTo(*to, isOpen(*to, column) ? column : -1);
        return;
    }
    const bool leaves = event->key() == Qt::Key_Up || event->key() == Qt::Key_Down || event->key() == Qt::Key_PageUp ||
                        event->key() == Qt::Key_PageDown;
    // Taken before the view moves the cursor, so that a refused value never loses its cell.
    if (leaves && !finish())
        return;
    const QChar typed = event->text().isEmpty() ? QChar() : event->text().front();
    const bool types = !typed.isNull() && !isCommand(*event);
    // Keys that act on the cell's text as if it were selected in a field.
    const bool cuts = event->matches(QKeySequence::Cut);
    const bool edits = event->key() == Qt::Key_F2 || event->key() == Qt::Key_Delete ||
                       event->key() == Qt::Key_Backspace || event->matches(QKeySequence::Paste) || cuts;
    // Moves to the typing cell before anything is judged, so that the tests below look at the cell
    // that will get the key.
    if (enter_ == Enter::Down && (types || edits) && typedColumn() >= 0)
        goTo(row(), typedColumn());
    const QModelIndex cell = currentIndex();
    const bool takesInput = cell.isValid() && source_.takesInput(cell.row(), cell.column());
    // In a cell for figures x is foreign and 5 isn't; in a closed cell both are, so both begin a
    // search there, while a minus sign doesn't.
    const bool foreign = takesInput ? typed.isLetter() && columns_[std::size_t(cell.column())].mask.kind != Kind::Text
                                    : typed.isLetterOrNumber();
    if (types && foreign && searchTyped)
        return searchTyped(typed);
    // Survives only plain typing: after Enter in the last row each further digit is refused, but
    // F2 or Delete clears the flag and works on that row.
    pastEnd_ = pastEnd_ && types && !edits;
    if (pastEnd_ && typed.isPrint()) {
        window_.say("Es el último renglón (F2 lo corrige)");
        return QApplication::beep();
    }
    if (cuts && (!takesInput || !columns_[std::size_t(cell.column())].mask.choices.empty())) {
        QKeyEvent copies(QEvent::KeyPress, Qt::Key_C, Qt::ControlModifier); // what can't be taken away
        return QTableView::keyPressEvent(&copies);
    }
    if (!edits || !takesInput || state() == EditingState)
        return QTableView::keyPressEvent(event);
    // The editor opens with its text selected and then gets the same key, so Delete empties the
    // cell and Paste replaces its value.
    edit(cell);
    if (QWidget *typing = editor())
        QApplication::sendEvent(typing, event);
}

// An accented letter of two keys. The toolkit would open the cell with it, and lose it.
void EditGrid::inputMethodEvent(QInputMethodEvent *event)
{
    // Carried as a key without a code, since keyPressEvent() goes by the text. While the accent
    // still waits for its letter, the commit string is empty and nothing is sent.
    QKeyEvent letter(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, event->commitString());
    if (!event->commitString().isEmpty())
        keyPressEvent(&letter);
}

QSize EditGrid::sizeHint() const
{
    const int width = wanted_ + verticalScrollBar()->sizeHint().width() + 2 * frameWidth();
    // Wanted widths of 200 and 1500 become 360 and 1100; the height has room for twelve rows below
    // the header.
    return {std::clamp(width, 360, 1100),
            verticalHeader()->defaultSectionSize() * 12 + horizontalHeader()->sizeHint().height()};
}
