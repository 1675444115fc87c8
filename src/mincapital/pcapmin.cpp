// The computation of the minimum capital: gathers what the formulas need and stores what they give.
#include "mincapital/mincapital.h"

#include "company/branches.h"

namespace {

using M = CAPMIN;

// Gathers the figures for a filing's minimum capital into one CAPMIN row, applies the formulas and
// stores the row. `pcapmin` leads: branches and basic capital come first, because they decide
// which tables are read; claims, premiums and balance figures then go into the row. `conclude`
// comes last, since it builds the margins by reading those fields back from the row.
CountedBranches countedBranches(Tables &tables, const Filing &filing)
{
    CountedBranches counted;
    for (const Row<RAMAS> &branch : authorisedBranches(tables, filing)) {
        if (branch[RAMAS::ramcapmin] != "S")
            continue;
        ++counted.count;
        // The life branches are counted in `count` too, and `general` takes them off again: VI, VP
        // and three others give a count of 5 and 3 general branches.
        counted.life |= branch[RAMAS::ramcod] == "VI";
        counted.pensionLife |= branch[RAMAS::ramcod] == "VP";
    }
    if (counted.count == 0)
        throw MissingInput("Error: la empresa tiene que tener al menos una rama autorizada por la KVN vigente al " +
                           monthText(filing.reportDate));
    return counted;
}

// That of the last quarter's end up to the report month.
Row<CAPBAS> basicCapitalAt(Tables &tables, Date reportDate)
{
    // Goes back by the remainder of the month divided by 3: August (8, remainder 2) uses June,
    // while December (remainder 0) uses itself.
    const Date day = reportDate.plusMonths(-(reportDate.month() % 3));
    const auto row = tables.find(CAPBAS::icapbas, day.year(), day.month());
    if (!row)
        throw MissingInput("Falta información sobre el Capital Básico del mes " + monthText(day));
    return *row;
}

MinimumCapital withoutMargins(Tables &tables, const Filing &filing)
{
    const CountedBranches branches = countedBranches(tables, filing);
    const Row<CAPBAS> basic = basicCapitalAt(tables, filing.reportDate);
    return {.branches = branches,
            .reinsurer = isReinsurer(tables, filing),
            .basicCapital = basic[CAPBAS::capbasimp],
            .pensionAddition = basic[CAPBAS::capbasadip]};
}

void takeClaims(Tables &tables, const Filing &filing, const CountedBranches &branches, Row<M> &row)
{
    // A group that doesn't apply gets zero sums without its table being read, so gaps in that
    // table can't stop the computation.
    const auto take = [&](bool applies, const MarginTable &table, const auto &net, const auto &ceded) {
        const ClaimSums sums = applies ? claimsOf(tables, filing, table) : ClaimSums();
        row.set(net, sums.net).set(ceded, sums.ceded);
    };
    take(branches.general() > 0, tableI4i, M::cmix1, M::cmiy1);
    take(branches.life, tableI4ii, M::cmix2, M::cmiy2);
    // Life has a second pair of sums, from which `lifeMargin` takes the share kept after
    // reinsurance; the claims themselves come from the pair above.
    take(branches.life, tableI4iii, M::cmix2bis, M::cmiy2bis);
}

void takePremiums(Tables &tables, const Filing &filing, const CountedBranches &branches, Row<M> &row)
{
    const Amount general = branches.general() > 0 ? premiumsOf(tables, filing, tableI3i) : 0;
    const Amount life = branches.life ? premiumsOf(tables, filing, tableI3ii) : 0;
    row.set(M::cmitc4g1, general).set(M::cmitc4g2, life);
}

void takeBalance(Tables &tables, const Filing &filing, const CountedBranches &branches, Row<M> &row)
{
    if (branches.general() > 0) {
        row.set(M::cmirpcomg1, generalReserveAtStart(tables, filing));
        row.set(M::cmirpfing1, generalReserveAtEnd(tables, filing));
    }
    if (branches.life) {
        row.set(M::cmirpcomg2, lifeReserveAtStart(tables, filing));
        row.set(M::cmirpfing2, prspvida(tables, filing));
    }
    // Fetched whether or not a life branch counts. It is stored with two decimals, and `conclude`
    // reads that rounded figure.
    row.set(M::cmitot8, ptotal8(tables, filing).total8().rounded(2));
}

void conclude(MinimumCapital &capital, Row<M> &row)
{
    const SolvencyMargin general = capital.branches.general() > 0 ? generalMargin(row) : SolvencyMargin();
    const SolvencyMargin life = lifeMargin(row);
    // Both margins must be set before the list below is built, because the group results and the
    // total are computed from them.
    capital.marginI = general.margin();
    capital.marginII = life.margin() + row[M::cmitot8];

    // Each value is rounded by itself, from exact fractions. Groups of 10.004 and 20.004 are
    // stored as 10.00 and 20.00, but their total as 30.01.
    const std::pair<Field<M, Decimal>, Fraction> results[] = {
        {M::cmit2g1, general.total2()},
        {M::cmit5g1, general.total5()},
        {M::cmit2g2, life.total2()},
        {M::cmit2g2bis, life.total2()},
        {M::cmit5g2, life.total5()},
        {M::cmit5g2bis, life.reinsurance.retained(life.premiums)},
        {M::cmicbasg1, capital.basicI()},
        {M::cmicbasg2, capital.basicII()},
        {M::cmicbasra, capital.basicForReinsurance()},
        {M::cmig1, capital.groupI()},
        {M::cmig2, capital.groupII()},
        {M::cmicapmin, capital.total()},
    };
    for (const auto &[field, value] : results)
        row.set(field, value.rounded(2));
}

// The filing's row goes, and another one may take its place: also when a second user's run has just stored one.
void replaceRow(Tables &tables, const Filing &filing, const std::optional<Row<M>> &row)
{
    // Removal and insertion are committed together. The stored row has to go first, as the new one
    // has the same key. Without a `row` only the removal takes place.
    Group changes(tables);
    if (const auto stored = tables.find(M::icapmin, filing, 0))
        changes.remove(*stored);
    if (row)
        changes.insert(*row);
    changes.commit();
}

} // namespace

bool isReinsurer(Tables &tables, const Filing &filing)
{
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    // A company that isn't found counts as no reinsurer.
    return company && (*company)[EMPRESAS::emprea] == "S";
}

SolvencyMargin generalMargin(const Row<CAPMIN> &row)
{
    return {.basicCapital = row[M::cmicbas1ra],
            .premiums = row[M::cmitc4g1],
            .claims = row[M::cmix1],
            .reserveAtEnd = row[M::cmirpfing1],
            .reserveAtStart = row[M::cmirpcomg1],
            .reinsurance = {row[M::cmix1], row[M::cmiy1]}};
}

SolvencyMargin lifeMargin(const Row<CAPMIN> &row)
{
    // Relies on the flag that `pcapmin` writes before it calls `conclude`. Without it every figure
    // of the life margin is empty.
    if (row[M::cmiciavid] != "S")
        return {};
    return {.basicCapital = row[M::cmicbas1ra],
            .premiums = row[M::cmitc4g2],
            .claims = row[M::cmix2],
            .reserveAtEnd = row[M::cmirpfing2],
            .reserveAtStart = row[M::cmirpcomg2],
            .reinsurance = {row[M::cmix2bis], row[M::cmiy2bis]}};
}

Fraction pcapmin(Tables &tables, const Filing &filing)
{
    // Comes before anything that can throw, so that a failure in the steps below never leaves an
    // earlier result standing.
    replaceRow(tables, filing, {});
    MinimumCapital capital = withoutMargins(tables, filing);
    Row<M> row;
    row.set(filing).set(M::cmiclacod, 0).set(M::cmiciavid, capital.branches.life ? "S" : "N");
    row.set(M::cmicbas1ra, capital.basicCapital);
    // Outside the `try`: when claims are missing, no row is stored.
    takeClaims(tables, filing, capital.branches, row);
    try {
        takePremiums(tables, filing, capital.branches, row);
    } catch (const MissingInput &) {
        // Here the claims are complete, so the row is kept with them although there is no result.
        // Only `MissingInput` is caught; a cancel passes through and stores nothing.
        replaceRow(tables, filing, row);
        throw;
    }
    takeBalance(tables, filing, capital.branches, row);
    conclude(capital, row);
    replaceRow(tables, filing, row);
    // The caller gets the exact fraction, while the row holds it with two decimals, which is what
    // `pobtcapm` returns.
    return capital.total();
}

Amount pobtcapm(Tables &tables, const Filing &filing)
{
    const auto row = tables.find(M::icapmin, filing);
    return row ? (*row)[M::cmicapmin] : Amount();
}
