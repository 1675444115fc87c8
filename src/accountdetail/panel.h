// Detail panels: the rows behind one account of the balance, with their total set against its
// amount. A panel is a description; what its window does is the same for all.
#pragma once

#include "analyticbalance/balance.h"
#include "screen/filters.h"
#include "screen/form.h"
#include "screen/grid.h"

class DetailWindow;
class QLabel;

// A command that only one panel has.
struct DetailCommand
{
    QString name;
    std::function<void(DetailWindow &)> run;
};

struct DetailPanel
{
    QString title;
    int help;
    std::vector<AnyTag> rows; // the tables that hold them, listed one after the other in these orders
    std::vector<Column> columns;
    std::function<Amount(Tables &, const Filing &, const Account &)> total; // in national currency
    // Opens the form for a row. A new one holds the filing and the account.
    std::function<void(Window &, const AnyRow &, Mode)> form;

    std::vector<Filter> filters = {}; // of the list; the total covers all rows
    // Asks what must be known before a new row; nothing when there will be none.
    std::function<std::optional<AnyRow>(DetailWindow &)> newRow = nullptr;
    std::function<void(DetailWindow &)> closed = nullptr; // follows when the total is stored
    std::vector<DetailCommand> commands = {};
    std::string_view fixedRows = {}; // accounts whose rows come and go with those of another one
    bool headersSort = false;
    bool hasHelpButton = true;

    QString change = "Confirmar";
    QString remove = "Borrar";
    QString declaredLabel = "Importe  en Balance:";
    QString totalLabel = "Total ";
    bool plainTotal = false; // without thousands points
};

class DetailWindow : public Window
{
public:
    DetailWindow(Window &opener, const DetailPanel &panel, const Filing &filing, const BalanceLine &line, bool update);

    const Filing &filing() const { return filing_; }
    const Account &account() const { return line_.account; }
    Grid &grid() { return *grid_; }
    AnyRow emptyRow(const TableDefinition &table) const; // of this account

    void confirm() override { edit(Mode::Update); }
    void remove() override { edit(Mode::Delete); }
    void refresh() override { load(0); }
    void first() override { grid_->first(); }
    void previous() override { grid_->previous(); }
    void next() override { grid_->next(); }
    void last() override { grid_->last(); }
    void chooseField() override { filters_->choose(*this); }
    bool mayClose() override; // settles the total with the balance

private:
    void addHeader();
    void addTotals();
    void addCommands();
    void edit(Mode mode);
    void load(int place);
    GridModel::NextRow rows();
    KeyStart keyOf(AnyTag order) const;
    bool belongs(const AnyRow &row) const;

    const DetailPanel panel_;
    const Filing filing_;
    const BalanceLine line_; // as the balance shows it
    const bool update_;
    Filters *filters_;
    Grid *grid_;
    QLabel *totalShown_;
    std::optional<Amount> total_; // none when it couldn't be computed
};

// The panels, by the names that the routing of accounts knows.
DetailPanel wdetxmon(Tables &tables); // currency
DetailPanel wpysxpai(Tables &tables); // country
DetailPanel wresvalf(Tables &tables); // instrument
DetailPanel wimpxemp(Tables &tables); // company
DetailPanel wgastos(Tables &tables);  // expense
DetailPanel wdetalle(Tables &tables); // concept
DetailPanel wvaliif(Tables &tables);  // deposits in banks
