// The windows that the balance window opens on its accounts, and those of the chart of accounts.
#pragma once

#include "analyticbalance/analyticbalance.h"
#include "screen/window.h"

class Output;

// Without `update` these windows only show.

// The accounts that make up one account, whose sum becomes its amount if the user agrees. Whether
// anything was stored: then the balance must be read again.
bool wintegra(Window &balance, const Filing &filing, const BalanceLine &account, bool update);

// An account's reference to the notes.
void weditarc(Window &balance, const Filing &filing, const BalanceLine &account, bool update);

// Which chapter to print: a code, blank for the whole balance, nothing when none was given.
std::optional<std::string> wpedirca(Window &opener);
std::string wseleccc(Window &opener); // a chapter's account; blank without a choice

// The chart of accounts, to look through; begins with the accounts in force for the newest filing.
void wconsult(Window &opener);
void wintplan(Window &opener, const Row<PLANCTA> &account); // the accounts that make up one
void rplancue(Tables &tables, Output &output, const ChartFilter &filter);
