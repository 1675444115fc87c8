// The window in which the balance is typed, and the way from it into the detail panels of all rooms.
#pragma once

#include "accountdetail/panel.h"

// The analytic balance: amounts are typed, totalled, checked, printed and exported. Without `update`
// it is only looked at.
void wbalance(Window &opener, const Filing &filing, bool update);

// Shows the detail of a balance line in its panel, and returns when that is closed. With `update`
// its rows can be changed, and closing stores their total with the line, as its amount too when the
// user agrees: read the line again. An account without detail opens nothing.
void openDetail(Window &balance, const Filing &filing, const BalanceLine &line, bool update);

// The panel that shows an account's detail, or what the user is told instead; neither: no detail.
struct DetailRoute
{
    DescribePanel panel = nullptr;
    std::string_view message = {};
};
DetailRoute detailRoute(const Filing &filing, std::string_view accountCode, char detail);

// The stored row of a line, with what the panel of its detail adds up to now as its detail total.
Row<BALANCE> withDetailTotal(Tables &tables, Row<BALANCE> row, const BalanceLine &line);

// Stores that for all lines of a filing, and the accounts of chapter 10, once the rows behind them are worth something
// else. The other amounts stay, so that the validation tells where they differ. Returns why chapter 10 had to stay too.
std::string followDetails(Tables &tables, const Filing &filing);
void refreshDetailTotals(Tables &tables); // the same for the filing in force
