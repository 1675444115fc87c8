// Securities issued abroad. They are kept in three tables, each for its years: VALEXT before 30/06/2002,
// VALEXTR before 30/06/2003 and VALEXT3 since. None stores a value in national currency. typed.h
// has what the last two share.
#pragma once

#include "accountdetail/accountdetail.h"

DetailPanel wvalext(const DetailedAccount &of);  // of VALEXT
DetailPanel wvalextr(const DetailedAccount &of); // of VALEXTR
DetailPanel wvalext3(const DetailedAccount &of); // of VALEXT3

constexpr WorkWording foreignWording{.remove = securitiesWording.remove,
                                     .account = "Afectan la cuenta:",
                                     .declared = securitiesWording.declared,
                                     .total = securitiesWording.total};

inline constexpr char termDeposit[] = "DP";

// Whether an account takes securities of this type of instrument at a report date.
bool takesForeignType(Date reportDate, std::string_view account, std::string_view type);
// Whether it takes them only when the supervisor has authorised the security to the company (VALAUT).
bool needsAuthorisation(std::string_view account, std::string_view type);

// What a security is worth in its own currency: a term deposit its capital and interest.
Amount realisationValue(const Row<VALEXT> &security);
Amount realisationValue(const Row<VALEXTR> &security);
Amount realisationValue(const Row<VALEXT3> &security);

// The same in national currency, at the rate that it names; 0 without that rate.
Amount nationalValue(Tables &tables, const Row<VALEXTR> &security);
Amount nationalValue(Tables &tables, const Row<VALEXT3> &security);

// The total of an account's national values.
Amount pimpvext(Tables &tables, const Filing &filing, const Account &account);
template <class Table> Amount pimpvexm(Tables &tables, const Filing &filing, const Account &account);
template <> Amount pimpvexm<VALEXTR>(Tables &tables, const Filing &filing, const Account &account);
template <> Amount pimpvexm<VALEXT3>(Tables &tables, const Filing &filing, const Account &account);
