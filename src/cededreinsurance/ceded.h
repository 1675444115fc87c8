// The current accounts of ceded reinsurance: one for each broker, reinsurer, currency, side and regime.
// The old regime, up to 30/06/2010, trusts the register of companies; the new one asks for a rating.
#pragma once

#include "currentaccounts/accounts.h"
#include "refdata/fields.h"

extern const AccountKind cededReinsurance; // CTACTERP
extern const NamedCompany cededBroker, cededReinsurer;

// The total of a filing's accounts of one side, "S" or "N", under both regimes and in national currency.
Amount pcalctot(Tables &tables, const Filing &filing, std::string_view previsional);

bool ofNewRegime(const AnyRow &account);

// Whether the reinsurer meets what the account's regime asks of it.
bool complies(Tables &tables, const Row<CTACTERP> &account);

// The name of the PDF file that proves a reinsurer's rating, in the working folder and in the filing's copy.
std::string pnombrep(const Filing &filing, std::string_view reinsurer);
// That of an account; empty unless it complies under the new regime.
std::string ratingDocument(Tables &tables, const Row<CTACTERP> &account);
