// The integration of an account: the accounts that make it up, and their sum.
#include "analyticbalance/accountswindow.h"
#include "analyticbalance/windows.h"
#include "screen/messages.h"

#include <QHBoxLayout>
#include <QLabel>

namespace {

class IntegrationWindow : public AmountsWindow
{
public:
    IntegrationWindow(Window &opener, const Filing &filing, const BalanceLine &account, bool update);
    bool stored() const { return stored_; }

    bool mayClose() override;

private:
    std::vector<BalanceLine> storedLines() override { return shownChildren(tables(), filing_, account_.account); }
    void addSums();
    Amount showSum();

    const BalanceLine account_;
    QLabel *sumCaption_ = new QLabel("Importe Integrado =>", this);
    QLabel *sum_ = boldLabel({}, this);
    bool stored_ = false;
};

IntegrationWindow::IntegrationWindow(Window &opener, const Filing &filing, const BalanceLine &account, bool update)
    : AmountsWindow(opener, filing,
                    {codeColumn("Nivel"), nameColumn("Descripción cuenta"), amountColumn("Importe", Qt::blue)}, update),
      account_(account)
{
    setTopic("Integración de una cuenta", 262203);
    body()->addWidget(boldLabel(fromText(account.account.code + "   " + account.name), this));
    body()->addWidget(&grid_, 1);
    addSums();
    addHelpButton();
    addButton("&Cerrar", [this] { reject(); });
}

// Side by side; the sum is seen only once closing has made it.
void IntegrationWindow::addSums()
{
    auto *sums = new QHBoxLayout;
    sums->setContentsMargins(0, 0, 8, 0);
    sums->addWidget(sumCaption_);
    sums->addWidget(sum_);
    sums->addStretch(1);
    sums->addWidget(new QLabel("Importe Declarado =>", this));
    sums->addWidget(boldLabel(fromText(account_.amount.shown(2)), this));
    sumCaption_->hide();
    body()->addLayout(sums);
}

Amount IntegrationWindow::showSum()
{
    Amount sum = rows_.lines.empty() ? account_.amount : 0;
    for (const BalanceLine &child : rows_.lines)
        sum += child.amount;
    sum_->setText(fromText(sum.shown(2)));
    sumCaption_->show();
    return sum;
}

// The amounts typed are stored whatever the user then answers.
bool IntegrationWindow::mayClose()
{
    const auto storeTyped = [this] {
        stored_ |= storeChildren(tables(), filing_, rows_.lines);
        return std::vector<std::string>();
    };
    if (!grid_.finish())
        return false;
    if (!store(storeTyped) || unstored() > 0)
        return mayDiscard();
    const Amount sum = showSum();
    if (rows_.lines.empty())
        tell(this, "Esta cuenta no se integra con otras cuentas");
    if (!update_ || sum == account_.amount ||
        wconfirm(this, fromText("El importe integrado de la cuenta " + account_.account.code + " " + account_.name),
                 " difiere del importe declarado en el Balance Analítico. Desea actualizarlo ?") != 'S')
        return true;
    if (!store([&] { return pactporc(tables(), filing_, {{account_.account.code, sum}}); }))
        return false;
    stored_ = true;
    return true;
}

} // namespace

bool wintegra(Window &balance, const Filing &filing, const BalanceLine &account, bool update)
{
    IntegrationWindow window(balance, filing, account, update);
    if (window.load())
        window.exec();
    return window.stored();
}
