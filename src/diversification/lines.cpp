// The categories of each side and regime, and the checks of their amounts.
#include "diversification/investments.h"

namespace {

using Lines = std::vector<InvestmentLine>;
using I = Investments;

constexpr char state[] = "(A) Valores emitidos por el Estado Valdoriano";
constexpr char mortgageBank[] = "(B) Valores emitidos por el BHV e Instr. de Regul. Monetaria";
constexpr char institutions[] = "(C) Valores en Instituciones de Interm. Financiera";
// Neither a detail nor a typed field: the amount is computed by investmentsOf and can't be typed.
constexpr InvestmentLine companies{"(D) Valores emitidos por empresas valdorianas", &I::companies};
constexpr InvestmentLine shares{"Acciones", &I::shares, &holding::shares};
constexpr InvestmentLine bonds{"Obligaciones", &I::bonds, &holding::bonds};
constexpr InvestmentLine trusts{"Fideicomisos Financieros", &I::trusts, &holding::trusts};
constexpr InvestmentLine funds{"Fondos de Inversión", &I::funds, &holding::funds};
constexpr InvestmentLine credits{"(F) Créditos de seguros, netos de IVA", &I::insuranceCredits};
constexpr InvestmentLine realEstate{"(G) Valores Inmobiliarios", &I::realEstate, nullptr, DIVINVNP::dnpvalinm};

// A function, not a constant like the other three lists, because the foreign securities change
// within this regime: typed in three parts up to 31/03/2003, a sum of detail rows after it.
Lines earlierNonPrevisional(bool foreignTyped)
{
    Lines lines{
        {state, &I::state, nullptr, DIVINVNP::dnpvalestu},
        {mortgageBank, &I::mortgageBank, nullptr, DIVINVNP::dnpvalbhv},
        {institutions, &I::deposits, &holding::otherDeposits},
        {"Depósitos a 360", &I::yearDeposits},
        {"Otras inversiones", &I::otherDeposits},
        companies,
        shares,
        bonds,
        trusts,
        {"(E) Cuotapartes de Fondos de Inversión", &I::funds, &holding::funds},
        credits,
        realEstate,
        {"(H) Valores extranjeros", &I::foreign, &holding::foreign, {}, foreignTyped ? typedForeign : nullptr},
    };
    // The parts go to the end because (H) is the last category, and a part belongs to the category
    // above it. A category added after (H) would take them over.
    if (foreignTyped)
        lines.insert(lines.end(),
                     {{"para todo menos RM", &I::foreignGeneral, nullptr, DIVINVNP::dnpvalextg},
                      {"por nuevos aportes de capital", &I::foreignForCapital, nullptr, DIVINVNP::dnpvalextn},
                      {"para RM", &I::foreignForReserve, nullptr, DIVINVNP::dnpvalextv}});
    return lines;
}

// Here the mortgage bank is a part of (B), in keeping with investmentsOf, which adds it to the
// companies from 01/07/2011 on. The card credits get a category of their own, and the year
// deposits no longer have a line.
const Lines laterNonPrevisional{
    {state, &I::state, nullptr, DIVINVNP::dnpvalestu},
    {"(B) Valores emitidos por  empresas públicas o Privadas, Fideicomisos Financieros y Fondos de Inversión, "
     "valdorianos",
     &I::companies},
    shares,
    bonds,
    trusts,
    funds,
    {"Valores BHV", &I::mortgageBank, nullptr, DIVINVNP::dnpvalbhv},
    {"(C) Depósitos en el TMV y en instituciones de intermediación financiera", &I::deposits, &holding::otherDeposits},
    {"(D) Valores extranjeros", &I::foreign, &holding::foreign},
    {"(E) Instrumentos financieros emitidos por instituciones valdorianas que tengan por objeto la cobertura de "
     "riesgos financieros",
     &I::hedging, nullptr, DIVINVNP::dnpcobrf},
    credits,
    realEstate,
    {"(H) Créditos con emisores de tarjetas de crédito", &I::cardCredits, &holding::cardCredits},
};

// (E) and (F) have no typed field, so the screen shows what the stored row holds and doesn't let
// it be changed. The funds are a part of (D) here, while the non-previsional list of the same
// dates gives them a category.
const Lines earlierPrevisional{
    {state, &I::state, nullptr, DIVINVNP::dipvalest},
    {mortgageBank, &I::mortgageBank, nullptr, DIVINVNP::dipvalbhv},
    {institutions, &I::deposits, &holding::previsionalDeposits},
    companies,
    shares,
    bonds,
    trusts,
    {"Cuotapartes de Fondos de Inversión", &I::funds, &holding::funds},
    {"(E) Valores represent. de invers. Lit. E art. 123 Ley 40917", &I::letterE},
    {"(F) Coloc. en Inst. Públicas y Priv. Lit. F Art. 123 ley 40917", &I::letterF},
};

// The details point to the constants of holding, and the screens compare these pointers to find
// the button for a line; a copy with equal values wouldn't match.
const Lines laterPrevisional{
    {"(A) Valores emitidos por el Estado Valdoriano e Instr. de Regulación Monetaria emit. por el TMV", &I::state,
     nullptr, DIVINVNP::dipvalest},
    {"(B) Valores emitidos por Empresas Públicas o Privadas, Fideicomisos Financieros y Fondos de Inversión, "
     "valdorianos",
     &I::companies},
    shares,
    bonds,
    trusts,
    funds,
    {"Valores BHV", &I::mortgageBank, nullptr, DIVINVNP::dipvalbhv},
    {"(C) Depósitos en el TMV y en instituciones de intermediación financiera instaladas en el país", &I::deposits,
     &holding::previsionalDeposits},
    {"(D) Valores de renta fija emitidos por organismos internacionales de crédito o por gobiernos extranjeros",
     &I::foreign, &holding::foreign},
    {"(E) Instrumentos financieros emitidos por inst. valdorianas que tengan por objeto la cobertura de riesgos "
     "financieros",
     &I::hedging, nullptr, DIVINVNP::dipcobrf},
    {"(F) Colocaciones en préstamos personales a afiliados y beneficiarios del sistema de seguridad social", &I::loans},
};

Finding unchecked(const std::string &limits)
{
    return {Finding::Warning, "ADVERTENCIA: El sistema no controla los límites legales de " + limits};
}

} // namespace

std::vector<InvestmentLine> linesOf(Side side, Date reportDate)
{
    // The first day counts as later: 30/06/2011 still gets the earlier categories, 01/07/2011 the
    // new ones.
    const bool later = reportDate >= laterCategories;
    if (side == Side::Previsional)
        return later ? laterPrevisional : earlierPrevisional;
    // A report of 31/03/2003 gets the three typed parts under (H), one of 30/06/2003 doesn't.
    return later ? laterNonPrevisional : earlierNonPrevisional(reportDate <= foreignTypedUpTo);
}

// Works on what the tables hold, not on a form that is still being typed.
Findings checkDiversification(Tables &tables, const Filing &filing, Side side)
{
    const Diversification figures = diversificationOf(tables, filing);
    Findings found;
    // No early return: detail rows can exist without this row, and their sums are still checked
    // below.
    if (!figures.stored)
        found.push_back({Finding::Error, std::string("ERROR: ") + noDiversification});
    // The parts are checked as well as their category: with shares 100, bonds -20 and nothing
    // else, (D) is 80 and passes, but Obligaciones is reported.
    for (const InvestmentLine &line : linesOf(side, filing.reportDate))
        if (figures.of(side).*line.amount < 0)
            found.push_back({Finding::Error, std::string("ERROR: Importe negativo en ") + line.caption});
    // Comes even when no error was found, so the result is never empty.
    found.push_back(unchecked("diversificación"));
    return found;
}

Findings plim_agr()
{
    return {unchecked("agrupación")};
}
