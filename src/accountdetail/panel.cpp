// What a detail panel does beyond a work list.
#include "accountdetail/panel.h"

#include "screen/messages.h"

namespace {

// Every table of detail rows names its account as the balance does.
WorkList ofAccount(DetailPanel panel, const BalanceLine &line)
{
    const QString code = fromText(line.account.code);
    panel.heading.insert(panel.heading.begin(), {{panel.wording.account, code}, {fromText(line.name), ""}});
    panel.fixed.emplace_back(BALANCE::ImpCtaCod, code);
    panel.fixed.emplace_back(BALANCE::ImpCtaFecD, fromText(line.account.from.stored()).trimmed());
    return panel;
}

} // namespace

DetailWindow::DetailWindow(Window &opener, const DetailPanel &panel, const Filing &filing, const BalanceLine &line,
                           bool update)
    : WorkWindow(opener, ofAccount(panel, line), filing, update), filing_(filing), account_(line.account),
      currentTotal_(panel.total)
{
    showDeclared(line.amount);
}

// Other users may have changed rows and amount while the panel stood open, and rows again during the question.
bool DetailWindow::settle(const Amount &shown)
{
    Amount total, amount;
    const auto read = [&] {
        const auto line = tables().find(BALANCE::ibalanc2, filing_, account_.code, account_.from);
        total = currentTotal_();
        amount = line ? (*line)[BALANCE::impperact] : total; // a line that is gone takes nothing
    };
    if (!work(read, false))
        return false;
    if (total != shown)
        reload();
    showDeclared(amount);
    const bool asked = total != amount;
    const bool taken =
        asked && wconfirm(this, "No coincide el importe declarado en el Balance con la suma de los valores",
                          "Desea actualizar el importe en el Balance por la suma de los valores?") == 'S';
    const auto store = [&] {
        if (asked)
            total = currentTotal_();
        if (taken)
            pactimp(tables(), filing_, account_, total);
        pactdet(tables(), filing_, account_, total);
    };
    return work(store, false);
}
