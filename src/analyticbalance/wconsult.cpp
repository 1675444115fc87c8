// The chart of accounts, filtered, searched and printed.
#include "analyticbalance/chartgrid.h"
#include "analyticbalance/search.h"
#include "analyticbalance/windows.h"
#include "report/output.h"
#include "screen/button.h"

#include <QButtonGroup>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QScreen>
#include <QVBoxLayout>

namespace {

class ChartWindow : public Window
{
public:
    ChartWindow(Window &opener, Date reportDate);
    bool load();

    void enter(QWidget *from) override;
    void refresh() override { load(); }
    void first() override { grid_->first(); }
    void previous() override { grid_->previous(); }
    void next() override { grid_->next(); }
    void last() override { grid_->last(); }

private:
    QWidget *addFilters(Date reportDate);
    QWidget *addSearches();
    QButtonGroup *addChoice(QHBoxLayout *row, const char *only, const char *without, const char *all);
    ChartFilter filter() const;
    void showParts();
    void print();

    ChartLines lines_{chartColumns()};
    EditGrid *grid_;
    AccountSearch *search_;
    Entry *prefix_ = nullptr, *date_ = nullptr;
    QButtonGroup *authorisable_ = nullptr, *reinsurers_ = nullptr, *hidden_ = nullptr;
};

ChartWindow::ChartWindow(Window &opener, Date reportDate) : Window(Kind::Panel, opener.tables(), &opener)
{
    setTopic("Consulta Plan de Cuentas", 262161);
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    grid_ = new EditGrid(lines_.columns(), EditGrid::Enter::Down, lines_, *this);
    search_ = new AccountSearch(*this, *grid_, lines_, {.code = 0, .name = 1}, AccountSearch::Chapters::ByName);
    grid_->letterTyped = [this](const QString &letter) { search_->byAccount(letter); };
    grid_->rowChanged = [this](int row) {
        if (row >= 0)
            search_->close();
    };
    auto *top = new QHBoxLayout;
    top->addWidget(addFilters(reportDate), 1);
    top->addWidget(addSearches());
    body()->addLayout(top);
    body()->addWidget(grid_, 1);

    auto *foot = new QHBoxLayout;
    foot->addWidget(search_);
    foot->addStretch(1);
    foot->addWidget(makeButton(this, "&Integración", [this] { showParts(); }));
    foot->addWidget(makeButton(this, "I&mprimir", [this] { print(); }));
    foot->addWidget(makeButton(this, "Help", [this] { showHelp(); }));
    foot->addWidget(makeButton(this, "&Cerrar", [this] { reject(); }));
    body()->addLayout(foot);
    addEvent({"UBICAR CUENTA", [this] { search_->byAccount(); }});
    addEvent({"UBICAR CAPÍTULO", [this] { search_->byChapter(); }});
    addEvent({"INTEGRA", [this] { showParts(); }});
    addEvent({"IMPRIMIR", [this] { print(); }});
    resize(std::min(1100, screen()->availableSize().width()), screen()->availableSize().height() * 9 / 10);
    grid_->setFocus();
}

QWidget *ChartWindow::addFilters(Date reportDate)
{
    auto *frame = new QGroupBox("Condiciones para filtrar", this);
    auto *row = new QHBoxLayout(frame);
    row->setSpacing(20);
    prefix_ = new Entry(Picture::text(20), this);
    date_ = new Entry(Picture::day(), this);
    date_->setValue(fromText(reportDate ? reportDate.stored() : ""));
    auto *typed = new QFormLayout;
    typed->addRow("Capítulo", prefix_);
    typed->addRow("Vigente al", date_);
    QPushButton *apply = makeButton(this, "&Filtrar", [this] { load(); });
    apply->setToolTip("Aplicar filtro");
    typed->addRow("", apply);
    row->addLayout(typed);
    authorisable_ = addChoice(row, "Solo especialmente autorizables", "No especialmente autorizables", "Todas");
    reinsurers_ = addChoice(row, "Solo para Reaseguradoras", "Para Aseguradoras y No Reaseguradoras", "Para Todas");
    hidden_ = addChoice(row, "Ocultas", "No ocultas", "Todas");
    return frame;
}

QButtonGroup *ChartWindow::addChoice(QHBoxLayout *row, const char *only, const char *without, const char *all)
{
    auto *group = new QButtonGroup(this);
    auto *choices = new QVBoxLayout;
    for (const auto &[flag, caption] : {std::pair('S', only), {'N', without}, {' ', all}}) {
        auto *choice = new QRadioButton(caption, this);
        choice->setChecked(flag == 'N');
        group->addButton(choice, flag);
        choices->addWidget(choice);
    }
    row->addLayout(choices);
    return group;
}

QWidget *ChartWindow::addSearches()
{
    auto *frame = new QGroupBox("Busqueda", this);
    auto *ways = new QVBoxLayout(frame);
    ways->addWidget(makeButton(this, "Por c&uenta", [this] { search_->byAccount(); }));
    ways->addWidget(makeButton(this, "Por capítu&lo", [this] { search_->byChapter(); }));
    return frame;
}

ChartFilter ChartWindow::filter() const
{
    return {toText(prefix_->value()), Date::parse(toText(date_->value())).value_or(Date()),
            char(reinsurers_->checkedId()), char(authorisable_->checkedId()), char(hidden_->checkedId())};
}

bool ChartWindow::load()
{
    std::vector<Row<PLANCTA>> entries;
    if (!work([&] { entries = chartEntries(tables(), filter()); }))
        return false;
    lines_.lines = std::move(entries);
    grid_->reload();
    grid_->first();
    sayEmpty(lines_.lines.empty());
    return true;
}

// Enter applies a filter that is being typed.
void ChartWindow::enter(QWidget *from)
{
    if (search_->isAncestorOf(from))
        search_->go();
    else if (from == prefix_ || from == date_)
        load();
    else
        grid_->enter();
}

void ChartWindow::showParts()
{
    if (const Row<PLANCTA> *entry = lines_.at(grid_->row()))
        wintplan(*this, *entry);
}

void ChartWindow::print()
{
    PreviewOutput preview(tables().folder(), this);
    work([&] { rplancue(tables(), preview, filter()); });
}

// The accounts that make up one account, by the chart.
class PartsWindow : public Window
{
public:
    PartsWindow(Window &opener, const Row<PLANCTA> &account, std::vector<Row<PLANCTA>> parts)
        : Window(Kind::Panel, opener.tables(), &opener)
    {
        setTopic("Integración de una cuenta", 262161);
        body()->addWidget(new QLabel(
            valueOf(account, PLANCTA::basctacod.index) + "   " + valueOf(account, PLANCTA::basctades.index), this));
        lines_.lines = std::move(parts);
        grid_ = new EditGrid(lines_.columns(), EditGrid::Enter::Down, lines_, *this);
        body()->addWidget(grid_, 1);
        addButton("&Cerrar", [this] { reject(); });
        sayEmpty(lines_.lines.empty());
        grid_->setFocus();
    }

    void first() override { grid_->first(); }
    void previous() override { grid_->previous(); }
    void next() override { grid_->next(); }
    void last() override { grid_->last(); }
    void enter(QWidget *) override { grid_->enter(); }

private:
    ChartLines lines_{chartColumns()};
    EditGrid *grid_;
};

} // namespace

void wconsult(Window &opener)
{
    std::optional<Row<PARAME>> newest;
    if (!opener.work([&] { newest = opener.tables().rows(PARAME::inotaste).backward().first(); }))
        return;
    ChartWindow window(opener, newest ? (*newest)[PARAME::ImpFecInf] : Date());
    if (window.load())
        window.exec();
}

void wintplan(Window &opener, const Row<PLANCTA> &account)
{
    std::vector<Row<PLANCTA>> parts;
    if (opener.work([&] { parts = subaccounts(opener.tables(), accountOf(account)); }))
        PartsWindow(opener, account, std::move(parts)).exec();
}
