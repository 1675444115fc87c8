// What follows from a property's row and is never stored. realestate.h has the windows.
#pragma once

#include "refdata/refdata.h"

// Original or appraised value, plus revaluation, less amortisation.
Amount valinmneto(const Row<VALINMOB> &property);

// The same at historic cost.
Amount valinmchneto(const Row<VALINMOB> &property);

// The computable amount: one of these two, or the last appraisal (`valinmres`).
Amount valinmcomp(const Row<VALINMOB> &property);

// The last appraisal in its own currency, as filings hold it since April 2006.
inline const Valued appraisal{VALINMOB::valinmresm, VALINMOB::valinmmoni, VALINMOB::TipCamFec};

// What is wrong with a property, in the user's language; empty when nothing is.
std::string neitherAdmittedNorNot(const Row<VALINMOB> &property);
std::string valuedAfterReport(const Row<VALINMOB> &property);
std::string valuedAfterAppraisal(const Row<VALINMOB> &property);
std::string acquiredAfterAppraisal(const Row<VALINMOB> &property);
std::string appraisedWithinYear(const Row<VALINMOB> &property); // may be true, and only warns
