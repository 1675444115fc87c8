// Securities of the state and of national companies. values.h says what they are worth.
#pragma once

#include "accountdetail/accountdetail.h"

DetailPanel wvalestu(const DetailedAccount &of); // of the state, and the trusts that it guarantees
DetailPanel wvalempu(const DetailedAccount &of); // of companies that are listed on the exchange
DetailPanel wvalempn(const DetailedAccount &of); // of those that aren't

// The form of one state security. It asks for what the valuation reads of the row's type.
void tvalestu(Window &opener, const AnyRow &row, Mode mode);
