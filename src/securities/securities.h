// What all securities share: their instruments, and the values of those that national companies issue, which
// stand behind the accounts of several panels. forms.h has the pickers, fields and forms.
#pragma once

#include "refdata/refdata.h"

// ---- Types of instrument

bool isShare(std::string_view type);
bool isObligation(std::string_view type);  // of a company, mortgage notes too
bool isTrust(std::string_view type);       // a financial trust
bool isStateTrust(std::string_view type);  // one that the state guarantees
bool isCertificate(std::string_view type); // of deposit
bool isForeign(std::string_view type);

// ---- Instruments

// The latest rating of an instrument; blank when it has none.
std::string pobtcali(Tables &tables, std::string_view instrument);

// Why an instrument can't have been acquired on a day, in the user's language. Empty: it can.
std::string pvalfch(const Row<INSTRUME> &instrument, Date acquired);

// ---- Company securities

// The fields that hold the realisation value of one. Each kind has a pair of its own.
struct CompanyValue
{
    Field<VALEMPU, Decimal> own, national; // in its currency, and in the national one

    constexpr Valued valued() const { return {own, VALEMPU::ValEmpMonI, VALEMPU::TipCamFec}; }
};
inline constexpr CompanyValue listedShareValue{VALEMPU::AccVrMO, VALEMPU::AccVRMN};
inline constexpr CompanyValue obligationValue{VALEMPU::ValEmpVrMO, VALEMPU::ValEmpVrMN}; // trusts and certificates too
inline constexpr CompanyValue unlistedValue{VALEMPU::ValENCVRMO, VALEMPU::ValENCVRMN};

// From this report date on a listed share names its instrument; before, it is described in words.
inline constexpr Date sharesHaveInstruments{30, 9, 2006};

// A new holding of an instrument, in the filing and account of a row of any detail table.
Row<VALEMPU> companySecurity(const AnyRow &place, const Row<INSTRUME> &instrument);

// The first number from 1 that no company security of the filing has; 0 when all are taken.
int freeShareNumber(Tables &tables, const Filing &filing);
