// Lists over one table: typed filters above a grid of its rows. A selection list hands back the
// row that the user chooses; a view only shows.
#pragma once

#include "screen/grid.h"
#include "screen/window.h"

struct Filter
{
    enum Test { Contains, AtLeast }; // an empty filter passes every row

    QString label;
    Picture picture;
    // What the filter is held against, as Input holds a value.
    std::function<QString(const AnyRow &)> value;
    Test test = Contains;
    bool anyCase = false;
    // F4 on the filter: picks its value from a list. The text beside it is the list's as well.
    std::function<void(Window &, QString &value, QString &text)> pick = nullptr;
    int pickedWidth = 0;

    static Filter on(const QString &label, const AnyField &field, bool capitals = false);
};

class ListWindow;

// What a list offers beside its rows, such as printing them.
struct ListCommand
{
    QString name; // "Imprimir"
    std::function<void(ListWindow &)> run;
};

struct ListDescription
{
    QString title;
    int help;
    AnyTag order;
    std::vector<Filter> filters;
    std::vector<Column> columns;
    // Another order than the tag's: whether one row stands before another.
    std::function<bool(const AnyRow &, const AnyRow &)> before = nullptr;
    bool confirmCloses = true; // also when there is nothing to hand back
    bool hasHelpButton = true;
    std::optional<ListCommand> command = {}; // its button takes the place of all but "Cerrar"
    bool longTexts = false;                  // a row has as many lines as its texts ask for
};

class ListWindow : public Window
{
public:
    // `start` holds the key parts that all listed rows share. `fixed` shows them.
    ListWindow(Window &opener, const ListDescription &description, const KeyStart &start,
               const std::vector<std::pair<QString, QString>> &fixed = {});
    // One that stays open beside the main window; its description may look things up in its tables.
    ListWindow(const std::filesystem::path &folder, QWidget *parent, ListDescription (*describe)(Tables &));

    const std::optional<AnyRow> &chosen() const { return chosen_; }
    Grid &grid() { return *grid_; }
    Entry &filter(std::size_t number) { return *filters_[number]; }

    void confirm() override;
    void refresh() override;
    void first() override { grid_->first(); }
    void previous() override { grid_->previous(); }
    void next() override { grid_->next(); }
    void last() override { grid_->last(); }
    void chooseField() override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void build(const std::vector<std::pair<QString, QString>> &fixed);
    void addButtons();
    GridModel::NextRow rows();
    bool passes(const AnyRow &row, const std::vector<QString> &wanted) const;
    std::vector<QString> typed() const;

    const ListDescription description_;
    const KeyStart start_;
    std::vector<Entry *> filters_;
    std::vector<QLabel *> picked_;
    std::vector<QString> loaded_; // the filters' values at the last load
    Grid *grid_ = nullptr;
    std::optional<AnyRow> chosen_;
};

// Opens a selection list and waits for the choice; nothing when it was closed without one.
std::optional<AnyRow> chooseRow(Window &opener, const ListDescription &description, const KeyStart &start,
                                const std::vector<std::pair<QString, QString>> &fixed = {});
std::optional<AnyRow> chooseRow(Window &opener, const ListDescription &description);
