// Lists over one table: typed filters above a grid of its rows. A selection list hands back the
// row that the user chooses; a view only shows.
#pragma once

#include "screen/filters.h"
#include "screen/grid.h"
#include "screen/window.h"

class ListWindow;

// What a list offers beside its rows, such as printing them.
struct ListCommand
{
    QString name; // "Imprimir"
    std::function<void(ListWindow &)> run;
    QString caption = {}; // of its button, where that isn't its name
    QString leave = {};   // the button and entry that close the list, where they aren't "Cerrar"
};

struct ListDescription
{
    QString title;
    int help;
    AnyTag order;
    std::vector<Filter> filters;
    std::vector<Column> columns;
    std::function<bool(const AnyRow &)> takes = nullptr; // only these rows
    // Another order than the tag's: whether one row stands before another.
    std::function<bool(const AnyRow &, const AnyRow &)> precedes = nullptr;
    bool confirmCloses = true;
    bool hasHelpButton = true;
    std::optional<ListCommand> command = {}; // its button takes the place of all but "Cerrar"
    bool longTexts = false;                  // a row has as many lines as its texts ask for
    QString pickCommand = {};                // F4 stands in the menu under this name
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

    void confirm() override;
    void refresh() override;
    void first() override { grid_->first(); }
    void previous() override { grid_->previous(); }
    void next() override { grid_->next(); }
    void last() override { grid_->last(); }
    void chooseField() override { filters_->choose(*this); }

private:
    void build(const std::vector<std::pair<QString, QString>> &fixed);
    void addButtons();
    bool lists(const AnyRow &row) const;
    GridModel::NextRow rows();

    const ListDescription description_;
    const KeyStart start_;
    Filters *filters_ = nullptr;
    Grid *grid_ = nullptr;
    std::optional<AnyRow> chosen_;
};

// Opens a selection list and waits for the choice; nothing when it was closed without one.
std::optional<AnyRow> chooseRow(Window &opener, const ListDescription &description, const KeyStart &start,
                                const std::vector<std::pair<QString, QString>> &fixed = {});
std::optional<AnyRow> chooseRow(Window &opener, const ListDescription &description);
