// Obligations, computable investments and their balance.
#include "diversification/cover.h"

#include "diversification/diversification.h"
#include "filingreport/filingreport.h"
#include "mincapital/mincapital.h"

#include <algorithm>

namespace {

using namespace covers;
using Lines = std::vector<ComputableLine>;

// Sets an insurer's obligations against the investments that may cover them. Investments are laid
// out as lines with one amount per kind of obligation, following the categories in force at the
// filing's date, and totalsOf adds them by column. storeTotals keeps these totals in a table, and
// coverBalance compares them with the result of obligationsOf. Obligations are needed before the
// lines, because the share of real estate that counts depends on them. Balances are assets less
// what is owed, so a shortfall is negative throughout.
Amount surplus(const Amount &balance)
{
    return std::max(balance, Amount());
}

// Keeps the sign: a balance of -30 gives -30 and one of 30 gives zero. Callers that need the size
// of the shortfall must negate it.
Amount deficit(const Amount &balance)
{
    return std::min(balance, Amount());
}

// Fills one line and adds up its non-previsional total. An amount that is absent leaves its column
// blank and doesn't count, and the total itself stays blank if nothing counted, which keeps "not
// applicable" apart from zero.
ComputableLine line(const char *caption, std::initializer_list<std::pair<Column, std::optional<Amount>>> amounts)
{
    ComputableLine line{caption};
    std::optional<Amount> &total = line.amounts[NonPrevisionalTotal];
    // Columns from NonPrevisionalTotal on are stored but not added, so previsional amounts don't
    // enter this total.
    for (const auto &[column, amount] : amounts) {
        line.amounts[column] = amount;
        if (column < NonPrevisionalTotal && amount)
            total = total.value_or(0) + *amount;
    }
    return line;
}

// A category that both sides have.
ComputableLine ofBoth(const char *caption, const Diversification &figures, Amount Investments::*amount)
{
    // The member pointer picks the same category out of both sets of investments, so one argument
    // serves the two sides.
    return line(caption,
                {{AnyNonPrevisional, figures.nonPrevisional.*amount}, {Previsional, figures.previsional.*amount}});
}

ComputableLine credits(const char *caption, const Diversification &figures)
{
    // The five names are bound by position, so they depend on the order of figures.credits; the
    // third is the one read elsewhere as credits[Mathematical].
    const auto &[risks, claims, advances, acceptedRisks, acceptedClaims] = figures.credits;
    return line(caption, {{UnexpiredRisks, risks},
                          {PendingClaims, claims},
                          {Mathematical, advances},
                          {AcceptedRisks, acceptedRisks},
                          {AcceptedClaims, acceptedClaims}});
}

// Shares out the real estate: it covers what the other investments leave of the mathematical reserve, then the
// minimum capital.
ComputableLine pcalcf3f(const char *caption, const Amount &realEstate, const Amount &otherCover,
                        const Obligations &owed)
{
    // With real estate of 100, a reserve of 500 and other cover of 450, the reserve takes 50. If
    // the other cover already exceeds the reserve, the difference is negative and surplus makes it
    // zero.
    const Amount ofReserve = surplus(std::min(realEstate, owed.mathematical - otherCover));
    // Of the 50 left in that case, a minimum capital of 30 takes 30. The remaining 20 appear in
    // neither column.
    const Amount ofCapital = surplus(std::min(realEstate - ofReserve, owed.minimumCapital));
    return line(caption, {{Mathematical, ofReserve}, {Capital, ofCapital}});
}

constexpr char state[] = "A. Valores emitidos por\nel Estado Valdoriano";
constexpr char companies[] = "B. Valores emitidos por\nempresas valdorianas";

Lines earlierLines(const Diversification &figures, const Obligations &owed)
{
    const Investments &own = figures.nonPrevisional;
    // Before foreignByIssuerFrom foreign securities are split by what they cover. From then on the
    // reserve column is blank, not zero, and the whole amount goes to the general column.
    const bool inParts = figures.reportDate < foreignByIssuerFrom;
    const auto foreignForReserve = inParts ? std::optional(own.foreignForReserve) : std::nullopt;
    // Must add up what lines C, D and E put in the Mathematical column. If another line gets an
    // amount there, it belongs here too, or real estate would be counted for a part of the reserve
    // already covered.
    const Amount otherCover = foreignForReserve.value_or(0) + own.yearDeposits + figures.credits[Mathematical];
    ComputableLine foreign =
        line("C. Valores extranjeros",
             {{Mathematical, foreignForReserve},
              {AnyNonPrevisional, inParts ? own.foreignGeneral + own.foreignForCapital : own.foreign}});
    foreign.formerly = Mathematical;
    return {
        ofBoth(state, figures, &Investments::state),
        ofBoth(companies, figures, &Investments::companies),
        foreign,
        line("D. Valores en instituc.\nde intermed.financiera", {{Mathematical, own.yearDeposits},
                                                                 {AnyNonPrevisional, own.otherDeposits},
                                                                 {Previsional, figures.previsional.deposits}}),
        credits("E. Créditos de seguros", figures),
        pcalcf3f("F. Valores inmobiliarios", own.realEstate, otherCover, owed),
        line("G. Inversiones lit.E", {{Previsional, 0}}),
        line("H. Inversiones lit.F", {{Previsional, 0}}),
        line("I. Cuotapartes de\nFondos de Inversión", {{AnyNonPrevisional, own.funds}}),
        ofBoth("J. Valores emitidos por\nel B.H.V. y LRM T.M.V.", figures, &Investments::mortgageBank),
    };
}

// Here credits are the only other investment in the Mathematical column, so they alone are passed
// as other cover for the real estate.
Lines laterLines(const Diversification &figures, const Obligations &owed)
{
    const Investments &own = figures.nonPrevisional;
    return {
        ofBoth(state, figures, &Investments::state),
        ofBoth(companies, figures, &Investments::companies),
        ofBoth("C. Depósitos en \nbancos valdorianos", figures, &Investments::deposits),
        line("D1. Colocaciones y\nvalores extranjeros", {{AnyNonPrevisional, own.foreign}}),
        line("D2. Valores emitidos por Org.Int.de Crédito o Gob.Extranjeros",
             {{Previsional, figures.previsional.foreign}}),
        ofBoth("E. Instrumentos emit. por inst.de cobertura de riesgos financieros", figures, &Investments::hedging),
        credits("F1. Créditos de seguros", figures),
        line("F2. Colocaciones en\npréstamos a benef.\ndel sistema de seg.soc.",
             {{Previsional, figures.previsional.loans}}),
        pcalcf3f("G. Valores inmobiliarios", own.realEstate, figures.credits[Mathematical], owed),
        line("H. Créditos con emis.\nde tarjetas de créd.", {{UnexpiredRisks, own.cardCredits}}),
    };
}

// Adds every row that the balance has for the account, and gives zero if there is none.
Amount amountOfVersions(Tables &tables, const Filing &filing, std::string_view account)
{
    Amount sum;
    for (const auto &version : tables.rows(BALANCE::ibalanc2, filing, account))
        sum += version[BALANCE::impperact];
    return sum;
}

// Without stored figures the totals are all zero, and storeTotals then writes those zeros.
ColumnTotals totalsToStore(const Diversification &figures, const Obligations &owed)
{
    if (!figures.stored)
        return {};
    Lines lines = computableLines(figures, owed);
    // The earlier lines don't show card credits, yet the stored totals include them under
    // unexpired risks. The later lines have them as H, so adding them there as well would count
    // them twice.
    if (figures.reportDate < laterCategories)
        lines.push_back(line("", {{UnexpiredRisks, figures.nonPrevisional.cardCredits}}));
    return totalsOf(lines);
}

// Assets that may cover only this obligation: what is left over of them is lost.
Cover tied(const Amount &owed, const Amount &assets)
{
    // Owed 100 with assets of 130 gives a partial balance of 30 and a final one of 0; with assets
    // of 70 both are -30.
    return {owed, assets, assets - owed, deficit(assets - owed)};
}

// The final balance keeps the surplus too: owed 100 with assets of 130 ends at 30, which can make
// up for shortfalls elsewhere.
Cover carried(const Amount &owed, const Amount &assets)
{
    return {owed, assets, assets - owed, assets - owed};
}

} // namespace

// Leaves out the previsional obligations and the minimum capital, which are balanced separately,
// and what reinsurers owe, which is no obligation.
Amount Obligations::nonPrevisional() const
{
    return unexpiredRisks + pendingClaims + cededPremiums + mathematical + acceptedRisks + acceptedClaims + others;
}

Obligations obligationsOf(Tables &tables, const Filing &filing)
{
    const auto latest = [&](const char *account) { return accountAmount(tables, filing, account); };
    const auto all = [&](const char *account) { return amountOfVersions(tables, filing, account); };
    // Some accounts are read with accountAmount and others summed over all their rows, so the two
    // helpers aren't interchangeable. In others, the net of 2.1.3.1. and 1.3.4.3.1. counts only
    // when positive: 50 less 80 adds nothing. Account 15.6. is subtracted there because ceded
    // premiums are an item of their own.
    return {.unexpiredRisks = latest("2.2.1."),
            .pendingClaims = latest("2.2.5."),
            .cededPremiums = latest("15.6."),
            .mathematical = latest("2.2.3.") + all("2.2.4."),
            .acceptedRisks = latest("2.2.2."),
            .acceptedClaims = latest("2.2.6."),
            .others = all("2.1.1.1.") + all("2.1.1.2.") + surplus(all("2.1.3.1.") - all("1.3.4.3.1.")) - all("15.6.") +
                      all("2.1.3.2."),
            .dueFromReinsurers = all("15.2."),
            .previsional = latest("2.2.10.") + latest("2.1.10."),
            .minimumCapital = pobtcapm(tables, filing)};
}

std::vector<ComputableLine> computableLines(const Diversification &figures, const Obligations &owed)
{
    // A filing dated exactly at laterCategories already uses the later lines.
    return figures.reportDate >= laterCategories ? laterLines(figures, owed) : earlierLines(figures, owed);
}

// Blank amounts count as zero, so the difference between blank and zero ends here.
ColumnTotals totalsOf(const std::vector<ComputableLine> &lines)
{
    ColumnTotals totals;
    for (const ComputableLine &line : lines)
        for (std::size_t column = 0; column < totals.size(); ++column)
            totals[column] += line.amounts[column].value_or(0);
    return totals;
}

ColumnTotals storeTotals(Tables &tables, const Filing &filing, const Obligations &owed)
{
    const ColumnTotals totals = totalsToStore(diversificationOf(tables, filing), owed);
    // Takes the filing's row if it exists; otherwise prepares a new one, with its key set, that
    // isn't in the table yet.
    Row<III2> row = tables.find(III2::iiii2, filing, 0).value_or(Row<III2>().set(filing).set(III2::iii2clacod, 0));
    // The non-previsional total isn't written, which is why column 7 is skipped.
    row.set(III2::iii2col1, totals[UnexpiredRisks])
        .set(III2::iii2col2, totals[PendingClaims])
        .set(III2::iii2col3, totals[Mathematical])
        .set(III2::iii2col4, totals[AcceptedRisks])
        .set(III2::iii2col5, totals[AcceptedClaims])
        .set(III2::iii2col6, totals[AnyNonPrevisional])
        .set(III2::iii2col8, totals[Previsional])
        .set(III2::iii2col9, totals[Capital]);
    // Number zero means that the row was made above and must be inserted. An existing row is saved
    // only if a figure changed, so repeating the call with equal figures writes nothing.
    if (row.number() == 0)
        tables.insert(row); // when another user was faster, that row has the same figures
    else if (row.changed())
        tables.save(row);
    return totals;
}

void pactiii2(Tables &tables, const Filing &filing)
{
    storeTotals(tables, filing, obligationsOf(tables, filing));
}

CoverBalance coverBalance(const Obligations &owed, const ColumnTotals &assets)
{
    CoverBalance is;
    // These two come first because ceded premiums are covered from what they leave over.
    is.unexpiredRisks = tied(owed.unexpiredRisks, assets[UnexpiredRisks]);
    is.pendingClaims = tied(owed.pendingClaims, assets[PendingClaims]);
    const Amount overClaims = is.pendingClaims.partial;
    // Uses the partial balances, since the final ones have lost their surplus. With 40 left over
    // from unexpired risks, 30 from claims and 20 due from reinsurers, 60 is available: the
    // claims' part is limited to the 20. Shortfalls add nothing.
    is.cededPremiums =
        tied(owed.cededPremiums,
             surplus(is.unexpiredRisks.partial) + (overClaims > 0 ? std::min(overClaims, owed.dueFromReinsurers) : 0));
    is.mathematical = tied(owed.mathematical, assets[Mathematical]);
    is.acceptedRisks = tied(owed.acceptedRisks, assets[AcceptedRisks]);
    is.acceptedClaims = tied(owed.acceptedClaims, assets[AcceptedClaims]);
    // The one non-previsional obligation whose surplus is carried on, because its investments may
    // cover any of them.
    is.others = carried(owed.others, assets[AnyNonPrevisional]);
    // Shortfalls of the tied obligations are taken from the surplus of the general investments:
    // 100 over and a reserve short by 30 leave 70.
    const Amount left = is.unexpiredRisks.final + is.pendingClaims.final + is.cededPremiums.final +
                        is.mathematical.final + is.acceptedRisks.final + is.acceptedClaims.final + is.others.final;
    is.nonPrevisionalSurplus = tied(0, left);

    is.previsional = carried(owed.previsional, assets[Previsional]);
    is.minimumCapital = carried(owed.minimumCapital, assets[Capital]);
    // What the capital lacks becomes the amount owed, hence the change of sign. If it is short by
    // 50 and 70 is left, the result is 20. A negative remainder counts as no assets, so it doesn't
    // increase the shortfall of the capital.
    is.remainingCapital = carried(-deficit(is.minimumCapital.partial), surplus(left));
    return is;
}
