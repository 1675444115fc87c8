// The way from the balance into the panels of all rooms.
#include "accountdetail/accountdetail.h"

#include "accountdetail/panel.h"
#include "institutionsecurities/institutionsecurities.h"
#include "screen/messages.h"

#include <algorithm>

namespace {

// The names on the left are matched against the panel name that detailRoute gives; a route to a
// name missing here ends in the notice that the panel is not available yet.
constexpr struct
{
    std::string_view name;
    DetailPanel (*describe)(const DetailedAccount &);
} panels[] = {
    {"wdetxmon", wdetxmon}, {"wpysxpai", wpysxpai}, {"wresvalf", wresvalf}, {"wimpxemp", wimpxemp},
    {"wgastos", wgastos},   {"wdetalle", wdetalle}, {"wvaliif", wvaliif},
};

} // namespace

void openDetail(Window &balance, const Filing &filing, const BalanceLine &line, bool update)
{
    balance.say({});
    const DetailRoute route = detailRoute(filing, line.account.code, line.detail);
    // Message and panel are independent: a route can tell the user something and still open a
    // panel, or end here with the message alone.
    if (!route.message.empty())
        tell(&balance, fromText(std::string(route.message)));
    if (route.panel.empty())
        return;
    // The match is by exact name, and the panel is described for this filing and account only once
    // its entry is found.
    const auto *panel = std::ranges::find(panels, route.panel, [](const auto &known) { return known.name; });
    if (panel == std::end(panels))
        balance.say("El cuadro de detalle de la cuenta " + fromText(line.account.code) + " todavía no está disponible");
    else
        DetailWindow(balance, panel->describe({balance.tables(), filing, line.account}), filing, line, update).exec();
}
