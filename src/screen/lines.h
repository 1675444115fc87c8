// The lines that hang below a header: rows of one table that share the beginning of their key, one
// below the other in a grid, with an empty one at the end for a new line. Each is keyed, checked,
// held and stored by itself.
#pragma once

#include "screen/editgrid.h"

struct LineColumn
{
    enum Use { Key, Typed, Shown };

    QString caption;
    AnyField field = {}; // none: computed or looked up
    Use use = Typed;
    bool capitals = false;
    Picture picture = {}; // of a column without a field
    std::function<QString(Tables &, const AnyRow &)> shown = nullptr;
    std::function<void(Window &, QString &value)> pick = nullptr;
};

struct LinesDescription
{
    const TableDefinition *table;
    std::vector<LineColumn> columns;
    // Why a key is refused, such as a branch that doesn't exist.
    std::function<Refusal(Tables &, const AnyRow &)> keyCheck = nullptr;
    std::function<bool(const AnyRow &, int column)> closed = nullptr; // takes no input in this line
    // After each typed value: what follows from it in the same line.
    std::function<void(Tables &, AnyRow &)> derive = nullptr;
    std::function<Refusal(Tables &, const AnyRow &)> beforeStore = nullptr; // also before a delete
    std::function<void(const AnyRow &, Mode)> afterStore = nullptr;
    bool readOnly = false;
};

class KeyedLines : public GridSource
{
public:
    KeyedLines(Window &window, LinesDescription description);

    // The columns for the grid that shows these lines.
    std::vector<EditColumn> columns() const;
    void attach(EditGrid &grid) { grid_ = &grid; }

    // Shows the lines whose keys begin like this header's. `header` gives new lines those fields.
    void load(const AnyRow &header, int headerParts);
    void remove(); // the line under the cursor, after a question
    // Deletes all lines of the header without asking; returns those that stay, with the reason.
    Refusal removeAll();

    int rows() const override { return int(lines_.size()); }
    QString value(int row, int column) const override;
    bool takesInput(int row, int column) const override;
    Refusal put(int row, int column, const QString &value) override;
    Refusal leave(int row) override;

    const AnyRow &line(int row) const { return lines_[std::size_t(row)].row; }
    bool isNew(int row) const { return lines_[std::size_t(row)].row.number() == 0; }
    bool abandon(); // drops what was typed and not stored

private:
    struct Line
    {
        AnyRow row;
        bool keyed = false;         // its key was accepted
        std::vector<QString> shown; // texts of the columns without a field
        std::optional<RowLock> lock;
    };

    Line newLine() const;
    void show(Line &line);
    Refusal putKey(int row, int column, const QString &value);
    Refusal hold(Line &line);
    std::string keyOf(const AnyRow &row) const;
    Refusal store(Line &line);

    Window &window_;
    const LinesDescription description_;
    EditGrid *grid_ = nullptr;
    std::optional<AnyRow> header_;
    int headerParts_ = 0;
    std::vector<Line> lines_;
};
