// The monthly premiums and claims that the solvency margin rests on. A line stores the month's
// historic amounts; all else follows from them and from the coefficient that carries the month to
// the report date. solvency.h has the windows.
#pragma once

#include "refdata/refdata.h"

// A filing has several tables of each kind, told apart by a letter: "G" general insurance, "V" life
// without mathematical reserve; of claims also "R", for the reinsurance coefficient; of premiums also
// "A" and "C", which are never adjusted.

struct SolvencyMonth
{
    int year, month;
    Decimal coefficient; // 0 where it is missing

    Amount adjusted(const Amount &amount) const { return (amount * coefficient).rounded(2); }
};

// The net is adjusted as a whole: that can differ by a cent from the sum of its adjusted parts.
struct PremiumMonth : SolvencyMonth
{
    Amount premiums, annulments;

    Amount net() const { return premiums - annulments; }
    Amount adjustedPremiums() const { return adjusted(premiums); }
    Amount adjustedAnnulments() const { return adjusted(annulments); }
    Amount adjustedNet() const { return adjusted(net()); }
};

struct ClaimMonth : SolvencyMonth
{
    Amount paid, costs, recoveries, ceded;

    Amount net() const { return paid + costs - recoveries; }
    Amount adjustedPaid() const { return adjusted(paid); }
    Amount adjustedCosts() const { return adjusted(costs); }
    Amount adjustedRecoveries() const { return adjusted(recoveries); }
    Amount adjustedNet() const { return adjusted(net()); }
    Amount adjustedCeded() const { return adjusted(ceded); }
    Amount adjustedRetained() const { return adjustedNet() - adjustedCeded(); }
};

PremiumMonth monthOf(Tables &tables, const Row<SOLVPRI1> &line);
ClaimMonth monthOf(Tables &tables, const Row<SOLVSIN1> &line);

// All months of one of a filing's tables, the oldest first; also those after the report month.
std::vector<PremiumMonth> premiumMonths(Tables &tables, const Filing &filing, std::string_view type);
std::vector<ClaimMonth> claimMonths(Tables &tables, const Filing &filing, std::string_view type);

// Amounts are typed for the months of the report date's quarter only.
bool inReportQuarter(const Filing &filing, int year, int month);

// The one filing that the supervisor let type all months of the tables that are adjusted.
bool exemptFromQuarter(const Filing &filing);

// Leave of a filing's lines those that the next one keeps: the 12 months of premiums and the 36 of claims that
// end with its report month.
void carryPremiums(Tables &tables, const NextPeriod &period, std::vector<AnyRow> &lines);
void carryClaims(Tables &tables, const NextPeriod &period, std::vector<AnyRow> &lines);
