// The panels of current accounts and of credits with card issuers. accounts.h has their totals, and editor.h
// what the windows of all current accounts share.
#pragma once

#include "accountdetail/panel.h"

DetailPanel wccteco(const DetailedAccount &of);  // with coinsurers
DetailPanel wctctere(const DetailedAccount &of); // with the companies whose risks were accepted in reinsurance
DetailPanel wcredtar(const DetailedAccount &of); // credits with card issuers
