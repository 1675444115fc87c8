// The lines that hang below a header: rows of one table that share the beginning of their key, one
// below the other in a grid, with an empty one at the end for a new line. Each is keyed, checked,
// held and stored by itself.
//
// The line under the cursor is in one of five states; all others are Stored, or Empty.
//
//     state    what it is                    typing in a cell                    leaving the line
//     Empty    the last line, untouched      Keying; without key columns, New    -
//     Keying   a key is typed over it        only in the key                     drops it, unless that key is its own
//     New      accepted, not yet stored      in the key: Keying                  drops it
//     Stored   only shown                    in the key: Keying; else Held       -
//     Held     kept from other users         in the key: Keying                  stores it
//
// Before more than a key is dropped, the user is asked; also when the form closes.
//
// Going on behind the key ends Keying: the key of a stored line leads to that line, Held; an unknown one begins a
// New line at the end. So a stored line never gets another key, and what was changed in it is dropped, as in a New
// line that gives way to a stored one; to an unknown key a New line takes its amounts along. One whose key another
// user has stored meanwhile is Keying again: going on asks, and then shows his line.
//
// Tab goes from cell to cell and checks the one that it leaves; in the last one it completes the line, which stores
// it. "Confirmar" completes it from any cell, but for an unknown key typed over a stored line. So does Enter, except in
// a key being typed, and before the first amount of a line that isn't stored or has no typed key: there it goes on as
// Tab does. Empty and Stored lines are passed without checks. Where a key may be blank, both lead from the Empty line
// on to its amounts; it stays Empty until something is typed.
#pragma once

#include "screen/editgrid.h"

#include <set>

struct LineColumn
{
    enum Use { Key, Typed, Shown };
    using Check = std::function<Refusal(Tables &, const AnyRow &line)>;

    QString caption;
    AnyField field = {}; // none: computed or looked up
    Use use = Typed;
    bool capitals = false;
    Mask mask = {}; // as the field is stored, unless given
    Derived shown = nullptr;
    Check check = nullptr;                                        // when Tab leaves the cell, and before storing
    std::function<bool(const AnyRow &line)> closed = nullptr;     // takes no input in this line
    std::function<void(Window &, QString &value)> pick = nullptr; // F4: a value from a list
    Check warning = nullptr;                                      // told once, where `check` would refuse
    QString view = {}; // the name of the only one that shows it; hidden, it is still checked and stored
};

// A figure that follows from the line.
LineColumn figureOfLine(const QString &caption, std::function<Decimal(Tables &, const AnyRow &)> figure,
                        int decimals = 2);

// Warns of a year that is probably another figure: the next one of the line before, typed behind an Enter too many.
LineColumn::Check doubtfulYear(AnyField year, Date reportDate);

struct LinesDescription
{
    const TableDefinition *table;
    std::vector<LineColumn> columns; // the cursor passes over those that the grid hides
    int headerParts;                 // so many parts of the lines' key come from the header
    // What a new line holds beside the header's fields of the same name.
    std::function<void(AnyRow &)> prepare = nullptr;
    // Where not all rows under the header are this form's, such as those of other filings.
    std::function<bool(const AnyRow &)> belongs = nullptr;
    // Why a key is refused, such as a branch that doesn't exist; also before a stored line is changed.
    LineColumn::Check keyCheck = nullptr;
    // After each typed value: what follows from it in the stored fields of the line.
    std::function<void(Tables &, AnyRow &)> derive = nullptr;
    // May complete the line, as with a number that nobody types.
    std::function<Refusal(Tables &, AnyRow &)> beforeStore = nullptr;
    LineColumn::Check beforeDelete = nullptr;                       // the user has agreed
    std::function<void(const AnyRow &, Mode)> afterStore = nullptr; // as that of a form
};

class KeyedLines : public GridSource
{
public:
    KeyedLines(Window &window, LinesDescription description, bool readOnly);

    EditGrid &grid() { return *grid_; }
    std::function<void(Mode)> modeChanged;           // of the line under the cursor
    std::function<void()> stored;                    // or deleted
    std::function<void(const QString &)> viewNeeded; // a column that is hidden refuses the line

    void load(const AnyRow &header);
    std::vector<AnyRow> read(); // the header's lines as the table holds them now
    Mode mode() const;
    void showView(const QString &name);
    void comeFromHeader(); // without a typed key, what is typed next is a new line

    bool tab(bool forward); // false before the first cell
    void enter();
    void confirm();
    void remove(); // the line under the cursor, after a question
    // Forgets what was typed and not stored. False when the user wants to keep it.
    bool abandon();

    int rows() const override { return int(lines_.size()); }
    QString value(int row, int column) const override;
    bool takesInput(int row, int column) const override;
    Refusal begin(int row, int column) override;
    Refusal put(int row, int column, const QString &value) override;
    Refusal leave(int row) override;
    int toMend(int left) const override { return refusedAt_ >= 0 ? refusedAt_ : left; }

private:
    enum class State { Empty, Keying, New, Stored, Held };

    struct Line
    {
        AnyRow read;                         // from the table; a new row in the last line
        AnyRow row;                          // with what was typed behind the key
        std::vector<QString> shown;          // values of the columns without a field
        std::optional<AnyRow> typedKey = {}; // the row under a key that isn't checked yet
        bool begun = false;                  // as a new line
        std::optional<RowLock> lock = {};
        std::set<int> warned = {}; // columns

        State state() const;
        bool held() const { return lock && lock->stands(); }
        bool isStored() const { return read.number() != 0; }
        bool changed() const { return row.bytes() != read.bytes(); }
        const AnyRow &typed() const { return typedKey ? *typedKey : row; }
        bool hasOwnKey() const; // no other one is typed over it
        bool unstored() const;  // more than a key was typed
    };

    Line &current() { return lines_[std::size_t(grid_->row())]; }
    AnyRow newRow() const;
    Line lineOf(const AnyRow &row);
    void show(Line &line);
    void revert(Line &line);
    bool wouldOverwrite(const Line &line, const AnyRow &now) const;
    Refusal rebase(Line &line, const AnyRow &now);
    int nextCell(int row, int column, int step) const;
    int firstAmount() const;

    bool takeValue();
    bool mayDrop(Line &line);
    bool blankKeyFits();
    void followCursor();
    void complete(int step);
    bool passKey();
    Refusal findKey(int &row);
    Refusal goToStored(int &row, const AnyRow &stored);
    Refusal beginNew(int &row, const AnyRow &key);
    Refusal hold(Line &line);
    Refusal check(Line &line, int from, int to, bool warns = true);
    Refusal store(Line &line);

    Window &window_;
    const LinesDescription description_;
    const bool readOnly_;
    int keyEnd_ = 0; // the column behind the last key column
    std::optional<AnyRow> header_;
    std::vector<Line> lines_;
    EditGrid *grid_;
    int refusedAt_ = -1; // the column whose check refused last; none when it was something else
};
