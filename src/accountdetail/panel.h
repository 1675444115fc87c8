// Detail panels: the rows behind one account of the balance, with their total set against its
// amount. A panel is a description; what its window does is the same for all.
#pragma once

#include "analyticbalance/balance.h"
#include "screen/filters.h"
#include "screen/form.h"
#include "screen/grid.h"

class DetailWindow;
class QLabel;

// The account that a panel is described for.
struct DetailedAccount
{
    Tables &tables;
    Filing filing;
    Account account;
};

// A command that only one panel has.
struct DetailCommand
{
    QString name; // "&" marks its access key
    std::function<void(DetailWindow &)> run;
};

// The words in which panels differ.
struct DetailWording
{
    const char *change, *remove; // commands
    const char *declared, *total;
};
constexpr DetailWording plainWording{"Confirmar", "borrar", "Importe  en Balance:", "Total "};
constexpr DetailWording nationalWording{"Modificar", "borrar", "Importe MN en Balance:", "Total MN"};
constexpr DetailWording securitiesWording{"Modificar", "Eliminar", "Importe MN declarado en Balance:", "TOTAL MN:"};

struct DetailPanel
{
    QString title;
    int help;
    std::vector<AnyTag> rows; // the tables that hold them, listed one after the other in these orders
    std::vector<Column> columns;
    std::function<Amount(Tables &, const Filing &, const Account &)> total; // in national currency
    // Opens the form for a row; a new one holds the filing and the account. It may first ask what kind
    // of row is wanted, choose between forms, or refuse.
    std::function<void(Window &, const AnyRow &, Mode)> form;

    // Which rows are listed: those that the panel takes and the user's filters pass. Filters never
    // change the total.
    std::function<bool(const AnyRow &)> takes = nullptr;
    std::vector<Filter> filters = {};
    bool headersSort = false;

    std::vector<DetailCommand> commands = {};
    QStringList lacks = {}; // buttons that the others have
    bool fixedRows = false; // they come and go with those of another account
    // Follows when closing has stored the total. `taken`: it became the account's amount.
    std::function<void(Window &, bool taken)> closed = nullptr;

    DetailWording wording = plainWording;
    bool plainTotal = false; // without thousands points
};

using DescribePanel = DetailPanel (*)(const DetailedAccount &);

class DetailWindow : public Window
{
public:
    DetailWindow(Window &opener, DetailPanel panel, const Filing &filing, const BalanceLine &line, bool update);

    Grid &grid() { return *grid_; }

    void confirm() override { edit(Mode::Update); }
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
    AnyRow emptyRow(const TableDefinition &table) const; // of this account
    KeyStart keyOf(AnyTag order) const;
    bool lists(const AnyRow &row) const;

    const DetailPanel panel_;
    const Filing filing_;
    const BalanceLine line_; // as the balance shows it
    const bool update_;
    Filters *filters_;
    Grid *grid_;
    QLabel *totalShown_;
    std::optional<Amount> total_; // none when it couldn't be computed
};
