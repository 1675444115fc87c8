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
    std::vector<BalanceLine> storedLines() override;
    void addSums();
    Amount sumOf(const std::vector<BalanceLine> &children) const;

    const BalanceLine account_;
    Amount declared_; // the account's amount as last read
    QLabel *sumCaption_ = new QLabel("Importe Integrado =>", this);
    QLabel *sum_ = boldLabel({}, this);
    QLabel *declaredShown_ = boldLabel({}, this);
    bool stored_ = false;
};

IntegrationWindow::IntegrationWindow(Window &opener, const Filing &filing, const BalanceLine &account, bool update)
    : AmountsWindow(opener, filing,
                    {codeColumn("Nivel"), nameColumn("Descripción cuenta"), amountColumn("Importe", Qt::blue)}, update),
      account_(account), declared_(account.amount)
{
    setTopic("Integración de una cuenta", 262203);
    body()->addWidget(boldLabel(fromText(account.account.code + "   " + account.name), this));
    body()->addWidget(&grid_, 1);
    addSums();
    addHelpButton();
    addButton("C&errar", [this] { reject(); });
}

std::vector<BalanceLine> IntegrationWindow::storedLines()
{
    const auto &[code, from] = account_.account;
    if (const auto line = tables().find(BALANCE::ibalanc2, filing_, code, from))
        declared_ = (*line)[BALANCE::impperact];
    return shownChildren(tables(), filing_, account_.account);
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
    declaredShown_->setText(fromText(declared_.shown(2)));
    sums->addWidget(declaredShown_);
    sumCaption_->hide();
    body()->addLayout(sums);
}

Amount IntegrationWindow::sumOf(const std::vector<BalanceLine> &children) const
{
    Amount sum = children.empty() ? declared_ : 0;
    for (const BalanceLine &child : children)
        sum += child.amount;
    return sum;
}

// The amounts typed are stored whatever the user then answers. Other users may have changed amounts while the window
// stood open, and again during the question.
bool IntegrationWindow::mayClose()
{
    const auto storeTyped = [this] {
        stored_ |= unstored() > 0;
        return storeChildren(tables(), filing_, rows_.lines);
    };
    if (!grid_.finish())
        return false;
    if (!store(storeTyped) || unstored() > 0)
        return mayDiscard();
    if (!load())
        return true;
    const Amount sum = sumOf(rows_.lines);
    sum_->setText(fromText(sum.shown(2)));
    sumCaption_->show();
    declaredShown_->setText(fromText(declared_.shown(2)));
    if (rows_.lines.empty())
        tell(this, "Esta cuenta no se integra con otras cuentas");
    if (!update_ || sum == declared_ ||
        wconfirm(this, fromText("El importe integrado de la cuenta " + account_.account.code + " " + account_.name),
                 " difiere del importe declarado en el Balance Analítico. Desea actualizarlo ?") != 'S')
        return true;
    const auto storeSum = [this] {
        return pactporc(tables(), filing_, {{account_.account.code, sumOf(storedLines())}});
    };
    if (!store(storeSum))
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
