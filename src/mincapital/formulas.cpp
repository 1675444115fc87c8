// The formulas of the solvency margin and the minimum capital.
#include "mincapital/formulas.h"

#include <algorithm>

namespace {

// Evaluates the solvency margin and the minimum capital on exact fractions, without rounding. For
// each group the margin is the larger of a premium result and a claims result, each scaled in two
// bands and then reduced for reinsurance. `MinimumCapital` sets those margins against the basic
// capital, so `marginI` and `marginII` must be filled in before its group results or total are
// asked for.
Fraction percent(int rate)
{
    return Fraction(rate) / 100;
}

// With a limit of 1000 and rates of 18% and 16%, 1500 gives 180 and 80. An amount equal to the
// limit has no excess.
MarginScale scale(const Fraction &amount, const Fraction &limit, const Fraction &rate, const Fraction &rateBeyond)
{
    if (amount > limit)
        return {limit * rate, (amount - limit) * rateBeyond};
    return {amount * rate, 0};
}

} // namespace

// Reinsurance

Fraction ClaimSums::retention() const
{
    return (net - ceded) / net;
}

bool ClaimSums::retainsOverHalf() const
{
    return retention() > percent(50);
}

Fraction ClaimSums::retained(const Fraction &amount) const
{
    // With X 200 and Y 150 the retention is 25%, which is raised to 50%: 1000 becomes 500.
    return std::max(retention(), percent(50)) * amount;
}

// The margin by premiums and by claims

MarginScale SolvencyMargin::total1() const
{
    return scale(premiums, 10 * basicCapital, percent(18), percent(16));
}

Fraction SolvencyMargin::total2() const
{
    return reinsurance.retained(total1().total());
}

Amount SolvencyMargin::total3() const
{
    return claims + reserveAtEnd - reserveAtStart;
}

Fraction SolvencyMargin::yearlyClaims() const
{
    return Fraction(total3()) / 3;
}

MarginScale SolvencyMargin::total4() const
{
    return scale(yearlyClaims(), 7 * basicCapital, percent(26), percent(23));
}

Fraction SolvencyMargin::total5() const
{
    return reinsurance.retained(total4().total());
}

Fraction SolvencyMargin::margin() const
{
    return std::max(total2(), total5());
}

// Life with mathematical reserve

Fraction MathematicalReserveMargin::total6() const
{
    const Fraction kept = (reserve - cededReserve) / reserve; // B
    // With b 1000 and e 300, B is 70% and is raised to 85%: 40 becomes 34.
    return percent(4) * reserve * std::max(kept, percent(85));
}

Fraction MathematicalReserveMargin::total7() const
{
    const Fraction kept = (atRisk() - cededAtRisk()) / atRisk(); // C
    // The 3 must be a `Fraction` before the division, as 3 / 1000 in integers is 0.
    return Fraction(3) / 1000 * atRisk() * std::max(kept, percent(50));
}

// The minimum capital

Fraction MinimumCapital::basicI() const
{
    if (branches.general() == 0)
        return 0;
    if (branches.pensionLife && !branches.life)
        return basicCapital;
    // A sixth more for each general branch after the first: 6000 with four branches gives 9000.
    return basicCapital + Fraction(basicCapital) / 6 * (branches.general() - 1);
}

Fraction MinimumCapital::basicII() const
{
    if (!branches.life)
        return 0;
    return branches.pensionLife ? basicCapital + pensionAddition : basicCapital;
}

Fraction MinimumCapital::basicForReinsurance() const
{
    return reinsurer ? 10 * basicCapital : 0;
}

Fraction MinimumCapital::groupI() const
{
    return reinsurer || branches.general() == 0 ? 0 : std::max(basicI(), marginI);
}

Fraction MinimumCapital::groupII() const
{
    return reinsurer || !branches.life ? 0 : std::max(basicII(), marginII);
}

Fraction MinimumCapital::total() const
{
    // A reinsurer's margins are added before the comparison; otherwise each group is compared by
    // itself.
    return reinsurer ? std::max(marginI + marginII, basicForReinsurance()) : groupI() + groupII();
}
