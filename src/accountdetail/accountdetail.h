// The detail behind accounts of the balance: rows that make up an account's amount.
#pragma once

#include "analyticbalance/balance.h"
#include "screen/window.h"

// Shows the detail of a balance line in its panel, and returns when that is closed. With `update`
// its rows can be changed, and closing stores their total with the line, as its amount too when the
// user agrees: read the line again. An account without detail opens nothing.
void openDetail(Window &balance, const Filing &filing, const BalanceLine &line, bool update);
