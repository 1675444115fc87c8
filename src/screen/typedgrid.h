// Typed grids: a fixed set of rows whose values are typed down the columns and stored together, on request
// and when the window closes. Only what this user changed is written, so one who only looks undoes nothing; and
// what another user has stored in the same place since stays.
//
//     const TypedGrid grid{.title = "Reservas", .help = 262191, .rows = readRows, .store = storeRows,
//                          .columns = {{name}, typedColumn("Importe", EVPNIMP::evpnimp4)}};
//     TypedWindow(opener, grid).runModal();
#pragma once

#include "screen/heading.h"
#include "screen/memorylines.h"

class TypedWindow;

struct TypedColumn
{
    static constexpr int everyView = -1;

    Column shows;        // without `field`: of the row as it was loaded
    AnyField field = {}; // where a typed value goes; none: only shown
    QString hint = {};
    int view = everyView;
    std::function<bool(const AnyRow &)> closed = nullptr;                      // takes no input in this row
    std::function<Refusal(const AnyRow &, const QString &)> refuses = nullptr; // a typed value
};
TypedColumn typedColumn(const QString &caption, AnyField field, bool capitals = false);

// Some of the columns, where all don't fit. A button leads from one view to the next.
struct TypedView
{
    QString title;
    QString button; // that leads to this view
};

struct TypedCommand
{
    QString caption; // "&" marks its access key; without it, the name of the command
    std::function<void(TypedWindow &)> run;
};

struct TypedGrid
{
    QString title;
    int help;
    Heading heading = {};
    std::function<std::vector<AnyRow>()> rows;
    std::function<void(const std::vector<AnyRow> &)> store; // gets all rows, with what was typed into them
    std::vector<TypedColumn> columns;                       // the first names the row, and the cursor passes over it
    std::vector<TypedView> views = {};
    std::vector<TypedCommand> commands = {};
    bool refreshStores = true; // else it forgets what was typed
    const char *close = "Sal&ir";
};

template <class Table> std::vector<AnyRow> allOf(const Rows<Table> &rows)
{
    std::vector<AnyRow> all;
    for (const AnyRow &row : rows)
        all.push_back(row);
    return all;
}

class TypedWindow : public Window
{
public:
    TypedWindow(Window &opener, TypedGrid description);
    void runModal();

    EditGrid &grid() { return grid_; }
    // Stores what was typed and shows the rows as they stand then. False when that failed: the user knows why.
    bool total() { return store() && load(); }

    void confirm() override { grid_.enter(); }
    void refresh() override;
    void first() override { grid_.first(); }
    void previous() override { grid_.previous(); }
    void next() override { grid_.next(); }
    void last() override { grid_.last(); }
    bool mayClose() override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    struct Line
    {
        AnyRow row;
        std::vector<QString> loaded; // what each column showed then
    };
    static std::vector<MemoryLines<Line>::Column> columnsOf(const TypedGrid &description);

    void addCommands();
    void showView(std::size_t view);
    bool inView(int column, std::size_t view) const;
    int widthOf(int column) const;
    int widestView() const;
    void fitColumns();
    void passName(const QModelIndex &current, const QModelIndex &previous);
    int shownColumn(int from, int step) const;
    bool load();
    bool store();
    QStringList yieldToOthers(Line &line);
    bool unstored() const;

    const TypedGrid description_;
    MemoryLines<Line> lines_;
    EditGrid grid_;
    std::size_t view_ = 0;
    int namesWidth_ = 0; // as the names were last given room
    QLabel *viewTitle_ = nullptr;
    QPushButton *viewButton_ = nullptr;
};
