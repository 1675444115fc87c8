// A grid that is typed into, one value after the other. What the rows are, and where values go, its
// source knows. Esc is the window's, also in the middle of a value.
#pragma once

#include "screen/form.h"
#include "screen/grid.h"

#include <QColor>
#include <QPersistentModelIndex>
#include <QStyledItemDelegate>

class GridSource
{
public:
    virtual ~GridSource() = default;

    virtual int rows() const = 0;
    virtual QString value(int row, int column) const = 0; // as Input holds it
    virtual bool takesInput(int row, int column) const = 0;
    // The first key in a cell. When it is refused, nothing is typed.
    virtual Refusal begin(int /*row*/, int /*column*/) { return {}; }
    // Takes a typed value. A refused one keeps the user in the cell; an empty refusal says nothing.
    virtual Refusal put(int row, int column, const QString &value) = 0;
    // The cursor leaves a row: what was typed there is stored, or the user stays.
    virtual Refusal leave(int) { return {}; }
    virtual int toMend(int left) const { return left; } // the column in which a refusal leaves him
};

struct EditColumn
{
    QString caption;
    Mask mask;
    std::function<void(Window &, QString &value)> pick = nullptr; // F4: a value from a list
    QColor colour = {};                                           // of its texts; none: the usual one
    QString hint = {};
    bool grows = false; // takes the room that is left; else the last column does
};

class EditGrid : public QTableView
{
public:
    // Which way values are typed. Down is for long columns of values: in a row with one cell that takes input,
    // typing goes there wherever the cursor stands. To the right, the source leads the cursor.
    enum class Enter { Right, Down };

    EditGrid(std::vector<EditColumn> columns, Enter enter, GridSource &source, Window &window);

    void reload(); // the source has other rows or values; the cursor stays on its row number
    void refreshRow(int row);
    int row() const { return currentIndex().row(); }
    void goTo(int row, int column = -1); // no column: the first that takes input

    // Takes the value being typed. False when it is refused: then nothing may go on.
    bool finish();
    void drop(); // forgets what is being typed

    void enter();       // takes the value and goes down
    void chooseField(); // F4
    void first() { goTo(0, currentIndex().column()); }
    void previous() { goTo(std::max(0, row() - 1), currentIndex().column()); }
    void next() { goTo(std::min(source_.rows() - 1, row() + 1), currentIndex().column()); }
    void last() { goTo(source_.rows() - 1, currentIndex().column()); }

    std::function<void(int row)> rowChanged; // another row is current
    // A letter typed where only figures fit, or anything where nothing fits: it begins a search.
    std::function<void(const QString &start)> searchTyped;

    QSize sizeHint() const override;
    void keyboardSearch(const QString &) override {} // a key that fits no cell must not lead to another row

protected:
    using QTableView::edit;
    bool edit(const QModelIndex &cell, EditTrigger trigger, QEvent *event) override;
    void closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint) override;
    QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override;
    void currentChanged(const QModelIndex &current, const QModelIndex &previous) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void inputMethodEvent(QInputMethodEvent *event) override;

private:
    class Model;
    class Delegate;

    QModelIndex nextCell(int step) const;   // the next or previous one that takes input
    int firstInput(int row) const;          // a column; -1 when the row takes no input
    bool isOpen(int row, int column) const; // shown, and takes input
    int typedColumn() const;                // into which typing goes in the current row; -1: none
    bool offersList(const QModelIndex &cell) const;
    bool take(Input &input); // the typed value; false when it is refused
    bool refused(const Refusal &why);
    void goBack(int row, int column, const Refusal &why);
    QWidget *editor() const; // while something is being typed
    static void stayIn(QWidget *editor);

    std::vector<EditColumn> columns_;
    GridSource &source_;
    Window &window_;
    Model *model_;
    const Enter enter_;
    int wanted_ = 0;
    QPersistentModelIndex typing_; // the cell that the editor stands in
    bool pastEnd_ = false;         // Enter was pressed in the last row: what follows has no row
    bool taking_ = false;          // the typed value
    bool goingBack_ = false;       // to where a value or a row was refused
};
