// What state and company securities are worth. Totals add national values as the panels' lines show them.
#pragma once

#include "analyticbalance/statevaluation.h"
#include "securities/securities.h"

bool isLetter(std::string_view type); // a bill of the treasury or of the central bank

// A new holding of an instrument, in the filing and account of another row. It is valued at market price, or at its
// nominal value when the instrument has matured.
Row<VALESTVD> stateSecurity(const AnyRow &place, const Row<INSTRUME> &instrument);

// The national value of a security of a listed company; 0 for a type that has none.
Amount listedValue(const Row<VALEMPU> &security);

Amount pimpvale(Tables &tables, const Filing &filing, const Account &account); // state securities and trusts
Amount ptotvrva(Tables &tables, const Filing &filing, const Account &account); // of listed companies
Amount pimpvncm(Tables &tables, const Filing &filing, const Account &account); // of the others
