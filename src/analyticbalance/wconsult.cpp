// The chart of accounts, filtered, searched and printed.
#include "analyticbalance/accountswindow.h"
#include "analyticbalance/search.h"
#include "analyticbalance/windows.h"
#include "report/output.h"
#include "screen/button.h"
#include "screen/look.h"

#include <QButtonGroup>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QScreen>
#include <QVBoxLayout>

namespace {

// Entries of the chart, only shown.
class EntriesWindow : public AccountsWindow<Row<PLANCTA>>
{
protected:
    explicit EntriesWindow(Window &opener) : AccountsWindow(opener, columns(), false) {}

private:
    static Columns columns()
    {
        const auto column = [](const char *caption, const AnyField &field, bool grows = false) {
            return Columns::value_type{{.caption = caption, .mask = Mask::of(field), .grows = grows},
                                       [field](const Row<PLANCTA> &entry) { return valueOf(entry, field); }};
        };
        return {column(" Nivel ", PLANCTA::basctacod), column(" Descripción ", PLANCTA::basctades, true),
                column(" Vigente desde ", PLANCTA::basctafecd), column(" Vigente hasta ", PLANCTA::basctafech)};
    }
};

class ChartWindow : public EntriesWindow
{
public:
    ChartWindow(Window &opener, Date reportDate);
    bool load();

    void enter(QWidget *from) override;
    void refresh() override { load(); }

private:
    QWidget *addFilters(Date reportDate);
    QLayout *addSearches();
    QButtonGroup *addChoice(QGridLayout *places, const char *only, const char *without, const char *all);
    std::optional<ChartFilter> filter(); // nothing while the date is none
    void showParts();
    void print();

    AccountSearch search_{*this, grid_, rows_, {.code = 0, .name = 1}, AccountSearch::Chapters::ByName};
    Entry *prefix_ = nullptr, *date_ = nullptr;
    QButtonGroup *authorisable_ = nullptr, *reinsurers_ = nullptr, *hidden_ = nullptr;
};

ChartWindow::ChartWindow(Window &opener, Date reportDate) : EntriesWindow(opener)
{
    setTopic("Consulta Plan de Cuentas", 262161);
    body()->addWidget(addFilters(reportDate));
    body()->addLayout(addSearches());
    body()->addWidget(&grid_, 1);

    foot()->addWidget(makeButton(this, "&Integración", [this] { showParts(); }));
    foot()->addWidget(makeButton(this, "I&mprimir", [this] { print(); }));
    foot()->addWidget(makeButton(this, "Help", [this] { showHelp(); }));
    foot()->addWidget(makeButton(this, "C&errar", [this] { reject(); }));
    addEvent({"UBICAR CUENTA", [this] { search_.byAccount(); }});
    addEvent({"UBICAR CAPÍTULO", [this] { search_.byChapter(); }});
    addEvent({"INTEGRA", [this] { showParts(); }});
    addEvent({"IMPRIMIR", [this] { print(); }});
    resize(std::min(1100, screen()->availableSize().width()), screen()->availableSize().height() * 9 / 10);
}

QWidget *ChartWindow::addFilters(Date reportDate)
{
    auto *frame = new QGroupBox("Condiciones para filtrar", this);
    auto *places = new QGridLayout(frame);
    places->setHorizontalSpacing(partGap);
    places->setVerticalSpacing(4);
    prefix_ = new Entry(Mask::text(20), this);
    date_ = new Entry(Mask::day(), this);
    prefix_->setMinimumWidth(date_->sizeHint().width()); // it gives way on a small screen
    date_->setValue(fromText(reportDate ? reportDate.stored() : ""));
    QPushButton *apply = makeButton(this, "&Filtrar", [this] { load(); });
    apply->setToolTip("Aplicar filtro");
    places->addWidget(new QLabel("Capítulo", this), 0, 0);
    places->addWidget(prefix_, 0, 1);
    places->addWidget(new QLabel("Vigente al", this), 1, 0);
    places->addWidget(date_, 1, 1);
    places->addWidget(apply, 2, 1, Qt::AlignLeft);
    authorisable_ = addChoice(places, "Solo especialmente autorizables", "No especialmente autorizables", "Todas");
    reinsurers_ = addChoice(places, "Solo para Reaseguradoras", "Para Aseguradoras y No Reaseguradoras", "Para Todas");
    hidden_ = addChoice(places, "Ocultas", "No ocultas", "Todas");
    return frame;
}

QButtonGroup *ChartWindow::addChoice(QGridLayout *places, const char *only, const char *without, const char *all)
{
    auto *group = new QButtonGroup(this);
    const int column = places->columnCount();
    for (const auto &[flag, caption] : {std::pair('S', only), {'N', without}, {' ', all}}) {
        auto *choice = new QRadioButton(caption, this);
        choice->setChecked(flag == 'N');
        places->addWidget(choice, int(group->buttons().size()), column);
        group->addButton(choice, flag);
    }
    connect(group, &QButtonGroup::idClicked, this, [this] {
        if (search_.isVisible() && rows_.lines.empty()) // as Enter in the search does
            load();
    });
    return group;
}

QLayout *ChartWindow::addSearches()
{
    auto *ways = new QHBoxLayout;
    ways->setSpacing(fieldGap);
    ways->addWidget(new QLabel("Busqueda", this));
    ways->addWidget(makeButton(this, "Por cue&nta", [this] { search_.byAccount(); }));
    ways->addWidget(makeButton(this, "Por capít&ulo", [this] { search_.byChapter(); }));
    ways->addSpacing(fieldGap);
    ways->addWidget(&search_);
    ways->addStretch(1);
    return ways;
}

std::optional<ChartFilter> ChartWindow::filter()
{
    if (const QString problem = date_->problem(); !problem.isEmpty()) {
        tell(this, problem);
        date_->setFocus();
        date_->selectAll();
        return std::nullopt;
    }
    return ChartFilter{toText(prefix_->value()), Date::parse(toText(date_->value())).value_or(Date()),
                       char(reinsurers_->checkedId()), char(authorisable_->checkedId()), char(hidden_->checkedId())};
}

// What a search has missed so far may be among the new rows.
bool ChartWindow::load()
{
    const bool searching = search_.isVisible();
    const std::optional<ChartFilter> wanted = filter();
    if (!wanted || !list([&] { return chartEntries(tables(), *wanted); }, true))
        return false;
    grid_.setFocus();
    grid_.first();
    if (searching)
        search_.go();
    return true;
}

// Enter in a filter applies it. A search in an empty list first tries the filters as they are now.
void ChartWindow::enter(QWidget *from)
{
    if (search_.isAncestorOf(from) && !rows_.lines.empty())
        search_.go();
    else if (from != &grid_)
        load();
}

void ChartWindow::showParts()
{
    if (current() != nullptr)
        wintplan(*this, *current());
}

void ChartWindow::print()
{
    PreviewOutput preview(tables().folder(), this);
    if (const std::optional<ChartFilter> wanted = filter())
        work([&] { rplancue(tables(), preview, *wanted); });
}

// The accounts that make up one account, by the chart.
class PartsWindow : public EntriesWindow
{
public:
    PartsWindow(Window &opener, const Row<PLANCTA> &entry) : EntriesWindow(opener), account_(accountOf(entry))
    {
        setTopic("Integración de una cuenta", 262161);
        body()->addWidget(boldLabel(fromText(account_.code + "   " + entry[PLANCTA::basctades]), this));
        body()->addWidget(&grid_, 1);
        addButton("C&errar", [this] { reject(); });
    }

    bool load()
    {
        return list([this] { return subaccounts(tables(), account_); }, true);
    }
    void refresh() override { load(); }

private:
    const Account account_;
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
    PartsWindow window(opener, account);
    if (window.load())
        window.exec();
}
