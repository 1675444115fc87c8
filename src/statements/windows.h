// The windows of the financial statements.
#pragma once

#include "screen/window.h"

// Asks for a title and where to print, and lists the analytic balance: the accounts below a chapter,
// or all when it is blank.
void rbalance(Window &opener, const Filing &filing, const std::string &chapter);
