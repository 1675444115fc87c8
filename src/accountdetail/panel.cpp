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

DetailWindow::DetailWindow(Window &opener, DetailPanel panel, const Filing &filing, const BalanceLine &line,
                           bool update)
    : WorkWindow(opener, ofAccount(std::move(panel), line), filing, update), filing_(filing), line_(line)
{
    showDeclared(line.amount);
}

bool DetailWindow::settle(const Amount &total)
{
    const bool taken = total != line_.amount &&
                       wconfirm(this, "No coincide el importe declarado en el Balance con la suma de los valores",
                                "Desea actualizar el importe en el Balance por la suma de los valores?") == 'S';
    const auto store = [&] {
        if (taken)
            pactimp(tables(), filing_, line_.account, total);
        pactdet(tables(), filing_, line_.account, total);
    };
    return work(store, false);
}
