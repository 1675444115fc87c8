// Which panel shows the detail of an account.
#include "balancewindow/balancewindow.h"

#include "accountdetail/accountdetail.h"
#include "currentaccounts/currentaccounts.h"
#include "foreignsecurities/foreignsecurities.h"
#include "institutionsecurities/institutionsecurities.h"
#include "screen/messages.h"
#include "statesecurities/statesecurities.h"

namespace {

// The first row that fits decides.
constexpr struct
{
    // One or more account codes with a blank between them, matched through listed().
    std::string_view accounts;
    Date from, end; // report dates from the one on and before the other; empty: no bound
    DescribePanel panel;
    // The row does not fit this company, which goes on to the later rows. For 1.2.3. at 31/3/2002,
    // company 0001 passes over the first row, is too early for the second and gets wvalextr;
    // another company gets wvalext. At 30/6/2002 the first row no longer fits anyone, as its end
    // is exclusive.
    std::string_view exceptCompany = {};
    std::string_view message = {};
} routes[] = {
    {"1.2.3.", {}, {30, 6, 2002}, wvalext, "0001"},
    {"1.2.3.", {30, 6, 2003}, {}, wvalext3},
    {"1.2.3.", {}, {}, wvalextr},
    {"1.2.10.8.", {}, {}, wvalext3},
    {"1.1.2. 1.1.3. 1.2.9.1.", {}, {}, wvaliif},
    {"1.2.4. 1.2.10.3.", {}, {}, wvaliif2},
    {"1.2.1.1. 1.2.1.2. 1.2.1.99. 1.2.7. 1.2.10.1.1. 1.2.10.1.2. 1.2.10.1.99. 1.2.10.2.", {}, {}, wvalestu},
    {"1.2.2.2.", {}, {31, 3, 2003}, wvalempn},
    {"1.2.2.2.", {}, {}, nullptr, "", "Desde el 31/3/2003 el cuadro de detalle se ingresa en el nivel 1.2.2.2.1."},
    {"1.2.2.2.1.", {31, 3, 2003}, {}, wvalempn},
    {"1.2.2.2.2.", {}, {}, wvalempn},
    {"1.2.2.1. 1.2.10.4.", {}, {}, wvalempu},
    {"1.2.6. 1.2.10.4.3.", {}, {}, wcfdosin},
    {"1.2.10.7.", {}, {31, 12, 2002}, winstrre},
    {"1.2.10.7.", {}, {}, wvalestu},
    {"1.3.2. 2.1.2.", {}, {}, wccteco},
    {"1.3.3. 2.1.5.", {}, {}, wctctere},
    {"1.3.8.", {}, {}, wcredtar},
    {"8.1.1. 8.1.2. 8.2.1. 8.2.2.", {}, {}, wpysxpai},
    {"3.4.5.", {}, {}, wresvalf},
    {"1.3.5.1. 15.7. 1.3.5.9.1.", {}, {}, wimpxemp},
    {"4.1.3.1.5. 4.1.3.2.5.", {}, {}, wgastos},
    {"1.4.3. 1.4.8. 2.4.9.", {}, {}, wdetalle},
};

} // namespace

DetailRoute detailRoute(const Filing &filing, std::string_view accountCode, char detail)
{
    // This mark outranks the table, whatever the account and the date.
    if (detail == 'M')
        return {wdetxmon, {}};
    // A row with dates or an exception must stand before the general row for the same account, or
    // it would not be reached. The start needs no test for emptiness, as an empty date bounds
    // nothing, but an empty end does.
    for (const auto &route : routes)
        if (listed(route.accounts, accountCode) && filing.reportDate >= route.from &&
            (route.end.empty() || filing.reportDate < route.end) &&
            (route.exceptCompany.empty() || route.exceptCompany != filing.company))
            return {route.panel, route.message};
    // Also reached by a listed account outside its dates, such as 1.2.2.2.1. before 31/3/2003.
    return {};
}

void openDetail(Window &balance, const Filing &filing, const BalanceLine &line, bool update)
{
    balance.say({});
    const DetailRoute route = detailRoute(filing, line.account.code, line.detail);
    // A panel goes before a message, and exec() holds the caller here until the detail window is
    // closed.
    if (route.panel != nullptr)
        DetailWindow(balance, route.panel({balance.tables(), filing, line.account}), filing, line, update).exec();
    else if (!route.message.empty())
        tell(&balance, fromText(std::string(route.message)));
}
