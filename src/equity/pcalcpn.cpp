// Net equity and its items.
#include "equity/equity.h"

#include "filingreport/filingreport.h"

#include <algorithm>

namespace {

// Works out net equity and its items afresh from the balance and the deduction lines. pcalcpn
// starts from ppatcont, takes off pintang and then each deduction through pcalcite, which also
// gives the amount of a single item. This array decides both which codes pcalcite sums and what
// pcalcpn subtracts.
constexpr std::string_view deductions[] = {"DU", "OA", "CT"};

} // namespace

Amount ppatcont(Tables &tables, const Filing &filing)
{
    Amount equity = accountAmount(tables, filing, "3.");
    for (const auto &version : tables.rows(BALANCE::ibalanc2, filing, "1.4.4."))
        equity -= version[BALANCE::impperact];
    return equity;
}

Amount pintang(Tables &tables, const Filing &filing)
{
    return accountAmount(tables, filing, "1.8.");
}

bool isDeduction(std::string_view item)
{
    return std::ranges::count(deductions, item) > 0;
}

Amount pcalcite(Tables &tables, const Filing &filing, std::string_view item)
{
    if (item == "PC")
        return ppatcont(tables, filing);
    if (item == "IN")
        return pintang(tables, filing);
    Amount sum;
    if (isDeduction(item))
        for (const auto &line : tables.rows(PATNETO1::ipatnet2, filing, item))
            sum += line[PATNETO1::PNDImp];
    return sum;
}

Amount pcalcpn(Tables &tables, const Filing &filing)
{
    Amount net = ppatcont(tables, filing) - pintang(tables, filing);
    // A deduction counts only if the filing has its PATNETO row. With 1000 of equity, 100 of
    // intangibles and 50 under "DU", the result is 850.
    for (const std::string_view item : deductions)
        if (tables.find(PATNETO::ipatneto, filing, item))
            net -= pcalcite(tables, filing, item);
    return net;
}

std::vector<Row<PATNETO>> netEquityItems(Tables &tables, const Filing &filing)
{
    std::vector<Row<PATNETO>> items;
    for (const auto &item : tables.rows(PATNETO::ipatneto, filing))
        items.push_back(item);
    // Items with the same PaNSec are ordered by their number.
    std::ranges::sort(items, {}, [](const auto &item) { return std::pair(item[PATNETO::PaNSec], item.number()); });
    return items;
}
