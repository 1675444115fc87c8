// The integration of an account: the accounts that make it up, and their sum.
#include "analyticbalance/windows.h"
#include "appshell/appshell.h"
#include "screen/memorylines.h"
#include "screen/messages.h"

#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

namespace {

using Children = MemoryLines<BalanceLine>;

const std::vector<Children::Column> &columns()
{
    static const std::vector<Children::Column> all{
        {{.caption = "Nivel", .picture = Picture::text(20)},
         [](const BalanceLine &line) { return fromText(line.account.code); }},
        {{.caption = "Descripción cuenta", .picture = Picture::text(70), .grows = true},
         [](const BalanceLine &line) { return fromText(line.name); }},
        {{.caption = "Importe", .picture = Picture::of(BALANCE::impperact), .colour = Qt::blue},
         [](const BalanceLine &line) { return fromText(line.amount.stored(2)); },
         [](BalanceLine &line, const QString &typed) { line.amount = *Decimal::parse(toText(typed)); }},
    };
    return all;
}

class IntegrationWindow : public Window
{
public:
    IntegrationWindow(Window &opener, const Filing &filing, const BalanceLine &account, bool update);
    bool load();
    bool stored() const { return stored_; }

    void confirm() override { grid_->enter(); }
    void refresh() override;
    void first() override { grid_->first(); }
    void previous() override { grid_->previous(); }
    void next() override { grid_->next(); }
    void last() override { grid_->last(); }
    bool mayClose() override;

private:
    void addSums();
    Amount showSum();

    const Filing filing_;
    const BalanceLine account_;
    const bool update_;
    Children children_;
    EditGrid *grid_;
    QLabel *sumLabel_ = nullptr, *sum_ = nullptr;
    bool stored_ = false;
};

IntegrationWindow::IntegrationWindow(Window &opener, const Filing &filing, const BalanceLine &account, bool update)
    : Window(Kind::Panel, opener.tables(), &opener), filing_(filing), account_(account), update_(update),
      children_(columns(), update)
{
    setTopic("Integración de una cuenta", 262203);
    auto *name = new QLabel(fromText(account.account.code + "   " + account.name), this);
    name->setTextFormat(Qt::PlainText);
    body()->addWidget(name);
    grid_ = new EditGrid(children_.columns(), EditGrid::Enter::Down, children_, *this);
    body()->addWidget(grid_, 1);
    addSums();
    addButton("Ayuda", [this] { showHelp(); })->setDefault(false);
    addButton("&Cerrar", [this] { reject(); });
    grid_->setFocus();
}

void IntegrationWindow::addSums()
{
    auto *sums = new QGridLayout;
    sums->setColumnStretch(0, 1);
    sums->setColumnMinimumWidth(2, fontMetrics().horizontalAdvance("-999.999.999.999,99"));
    const auto add = [&](const QString &label, const QString &value) {
        const int row = sums->rowCount();
        auto *caption = new QLabel(label, this), *shown = new QLabel(value, this);
        sums->addWidget(caption, row, 1);
        sums->addWidget(shown, row, 2, Qt::AlignRight);
        return std::pair(caption, shown);
    };
    add("Importe Declarado =>", fromText(account_.amount.shown(2)));
    std::tie(sumLabel_, sum_) = add("Importe Integrado =>", {});
    sumLabel_->hide();
    body()->addLayout(sums);
}

bool IntegrationWindow::load()
{
    std::vector<BalanceLine> children;
    if (!work([&] { children = shownChildren(tables(), filing_, account_.account); }))
        return false;
    children_.lines = std::move(children);
    grid_->reload();
    sayEmpty(children_.lines.empty());
    return true;
}

void IntegrationWindow::refresh()
{
    grid_->drop();
    if (load())
        grid_->first();
}

Amount IntegrationWindow::showSum()
{
    Amount sum;
    for (const BalanceLine &child : children_.lines)
        sum += child.amount;
    sum_->setText(fromText((children_.lines.empty() ? account_.amount : sum).shown(2)));
    sumLabel_->show();
    return sum;
}

// The amounts typed are stored whatever the user then answers.
bool IntegrationWindow::mayClose()
{
    if (!grid_->finish())
        return false;
    if (update_ && !work([&] { stored_ = storeChildren(tables(), filing_, children_.lines) || stored_; }, false))
        return ask(this, "Descarta modificaciones (S/N)");
    const Amount sum = showSum();
    if (children_.lines.empty()) {
        tell(this, "Esta cuenta no se integra con otras cuentas");
        return true;
    }
    if (!update_ || sum == account_.amount ||
        wconfirm(this, fromText("El importe integrado de la cuenta " + account_.account.code + " " + account_.name),
                 " difiere del importe declarado en el Balance Analítico. Desea actualizarlo ?") != 'S')
        return true;
    std::vector<std::string> missing;
    if (!work([&] { missing = pactporc(tables(), filing_, {{account_.account.code, sum}}); }, false))
        return false;
    for (const std::string &text : missing)
        tell(this, fromText(text));
    return stored_ = true;
}

} // namespace

bool wintegra(Window &balance, const Filing &filing, const BalanceLine &account, bool update)
{
    IntegrationWindow window(balance, filing, account, update);
    if (window.load())
        window.exec();
    return window.stored();
}
