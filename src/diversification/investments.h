// The investments of a filing by category. Some amounts are typed into its DIVINVNP row, the others are sums of
// detail rows by institution, issuer, trust and fund. The tables of single securities feed none of them.
#pragma once

#include "validation/validation.h"

#include <array>

enum class Side : char { NonPrevisional = 'N', Previsional = 'S' };

inline constexpr Date laterCategories{1, 7, 2011};      // from this report date on the categories are others
inline constexpr Date foreignTypedUpTo{31, 3, 2003};    // later the foreign securities are a sum of detail rows
inline constexpr Date foreignByIssuerFrom{30, 6, 2003}; // only from then on the reports show them so

// ---- Detail rows

// One amount of the detail rows of a table.
struct DetailAmount
{
    enum class Cards { Any, Without, Only }; // institutions that issue credit cards

    AnyField amount, side, institution;
    Cards cards = Cards::Any;

    bool takes(const AnyRow &row, Side wanted) const;
    std::vector<AnyRow> rows(Tables &tables, const Filing &filing, Side wanted) const; // in the order of their keys
    Amount sum(Tables &tables, const Filing &filing, Side wanted) const;

    bool operator==(const DetailAmount &) const = default;
};

namespace holding {
inline constexpr DetailAmount shares{VALXEMIS::vxeacc, VALXEMIS::vxeprev, VALXEMIS::ecbid};
inline constexpr DetailAmount bonds{VALXEMIS::vxeobl, VALXEMIS::vxeprev, VALXEMIS::ecbid};
inline constexpr DetailAmount trusts{FIDXCONT::fcimp, FIDXCONT::fcprev, FIDXCONT::ffidinsfid};
inline constexpr DetailAmount funds{FINVXADM::fiaimp, FINVXADM::fdiprev, FINVXADM::AFIId};
inline constexpr DetailAmount foreign{VEXXEMIS::veimp, VEXXEMIS::veprev, VEXXEMIS::valexemico};

constexpr DetailAmount inInstitutions(AnyField amount, DetailAmount::Cards cards = DetailAmount::Cards::Without)
{
    return {amount, INVXINST::iifprev, INVXINST::InsId, cards};
}
inline constexpr DetailAmount yearDeposits = inInstitutions(INVXINST::iifimp360);
inline constexpr DetailAmount otherDeposits = inInstitutions(INVXINST::iifimpotr);
inline constexpr DetailAmount previsionalDeposits = inInstitutions(INVXINST::iifimppre);
inline constexpr DetailAmount cardCredits = inInstitutions(INVXINST::iifimpotr, DetailAmount::Cards::Only);
} // namespace holding

// ---- The figures

// Those of one side. What it doesn't have is 0.
struct Investments
{
    Amount state, mortgageBank, hedging;
    Amount shares, bonds, trusts, funds;
    Amount companies; // these together; with what else belongs to them at the report date
    Amount yearDeposits, otherDeposits;
    Amount deposits; // those that count at the report date
    Amount foreignGeneral, foreignForCapital, foreignForReserve;
    Amount foreign;
    Amount insuranceCredits, realEstate, cardCredits; // non-previsional
    Amount loans, letterE, letterF;                   // previsional
};

struct Diversification
{
    Date reportDate;
    bool stored; // whether the filing has its row; without it the typed amounts are 0
    Investments nonPrevisional, previsional;
    std::array<Amount, 5> credits; // of insurance, by the column of III.2 that they cover

    const Investments &of(Side side) const { return side == Side::Previsional ? previsional : nonPrevisional; }
};
Diversification diversificationOf(Tables &tables, const Filing &filing);

// The three typed parts of the foreign securities together.
Amount typedForeign(const AnyRow &row);

// Whether a DIVINVNP row holds any amount of a side.
bool holdsAmounts(const AnyRow &row, Side side);

// ---- The lines of the screens

struct InvestmentLine
{
    const char *caption; // that of a category begins with its letter: "(A)"
    Amount Investments::*amount;
    const DetailAmount *detail = nullptr;
    AnyField typed = {};
    Amount (*whileTyped)(const AnyRow &) = nullptr; // follows the typed row, not the stored one

    bool category() const { return caption[0] == '('; } // else it is a part of the one above
};
std::vector<InvestmentLine> linesOf(Side side, Date reportDate);

// ---- Checks. The legal limits aren't among them, and they always say so.

Findings checkDiversification(Tables &tables, const Filing &filing, Side side); // pval_div, pvalprev, pval_pre
Findings plim_agr();                                                            // of the limits by group

inline constexpr char noDiversification[] = "debe ingresar datos en Diversificación de Inversiones";
