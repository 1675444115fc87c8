// Work lists: rows of a filing, added, changed and deleted through their form, with their total below.
// A list is a description; what its window does is the same for all.
//
//     const WorkList list{.title = "Siniestros a pagar", .help = 262232, .rows = {SINAPAGA::isinapag},
//                         .columns = {Column::of("Importe", SINAPAGA::spimp)}, .form = tsinapag};
//     WorkWindow(opener, list, filing).exec();
#pragma once

#include "screen/filters.h"
#include "screen/form.h"
#include "screen/grid.h"
#include "screen/heading.h"

class QLabel;
class WorkWindow;

// A command that only one list has.
struct WorkCommand
{
    QString name; // "&" marks its access key
    std::function<void(WorkWindow &)> run;
};

// The words in which lists differ.
struct WorkWording
{
    const char *change = "Modificar", *remove = "borrar", *view = "Vis&ualizar";
    const char *refresh = "Refrescar", *close = "Sal&ir";
    const char *account = "";                    // a detail panel's label before its account
    const char *declared = "", *total = "Total"; // labels: of the amount that the total is set against, and its own
    // Told when a command finds no row; an empty text tells nothing.
    const char *noneToChange = "No existen registros para modificar";
    const char *noneToRemove = "No existen registros para eliminar";
    const char *noneToView = "No existen registros para visualizar";
};

struct WorkList
{
    QString title;
    int help;
    Heading heading = {};
    std::vector<AnyTag> rows; // the tables that hold them, listed one after the other in these orders
    std::vector<Column> columns;
    std::function<Amount()> total = nullptr; // of all rows, listed or not; asked for once a load
    // Opens the form for a row; a new one holds the filing and what is `fixed`. It may first ask what kind
    // of row is wanted, choose between forms, or refuse.
    std::function<void(Window &, const AnyRow &, Mode)> form;

    // Which rows of the filing are listed: those that have these values in the fields of these names, that the
    // list takes, and that the user's filters pass.
    std::vector<std::pair<AnyField, QString>> fixed = {};
    std::function<bool(const AnyRow &)> takes = nullptr;
    std::vector<Filter> filters = {};
    QString filterCaption = {}; // of a frame around them
    bool headersSort = false;

    std::vector<WorkCommand> commands = {};
    QStringList lacks = {};                         // buttons that the others have
    bool fixedRows = false;                         // they come and go with those of another list
    bool enterChanges = true;                       // and so does a double click
    std::function<void(Window &)> closed = nullptr; // follows when a list that could be changed closes

    WorkWording wording = {};
    bool plainTotal = false; // without thousands points
};

// A field of the row of another table whose primary key these fields hold, as a code's name.
Column nameColumn(const QString &caption, Tables &tables, AnyField shown, std::vector<AnyField> key);
// An amount that follows from the row, or with more decimals a rate.
Column figureColumn(const QString &caption, std::function<Decimal(const AnyRow &)> figure, int decimals = 2);

class WorkWindow : public Window
{
public:
    // Without `update` the rows are only looked at.
    WorkWindow(Window &opener, WorkList list, const Filing &filing, bool update = true);

    Grid &grid() { return *grid_; }
    void reload(); // the cursor stays on its row, or at its place when that is gone

    void confirm() override;
    void refresh() override { load(); }
    void first() override { grid_->first(); }
    void previous() override { grid_->previous(); }
    void next() override { grid_->next(); }
    void last() override { grid_->last(); }
    void chooseField() override { filters_->choose(*this); }
    bool mayClose() override;

protected:
    void showDeclared(const Amount &amount); // above the total
    // Closing a list that could be changed does this with its total. False when it failed.
    virtual bool settle(const Amount & /*total*/) { return true; }

private:
    QLabel *addTotal(int row, const QString &label);
    void addCommands();
    void edit(Mode mode);
    void load(int place = 0, const Grid::Marks &marks = nullptr);
    GridModel::NextRow rows();
    AnyRow emptyRow(const TableDefinition &table) const;
    KeyStart keyOf(AnyTag order) const;
    bool lists(const AnyRow &row) const;

    const WorkList list_;
    const Filing filing_;
    const bool update_;
    Filters *filters_;
    Grid *grid_;
    QGridLayout *totals_ = nullptr;
    QLabel *totalShown_ = nullptr;
    QLabel *declaredShown_ = nullptr;
    std::optional<Amount> total_; // none when it couldn't be computed
};
