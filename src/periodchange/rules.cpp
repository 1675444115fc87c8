// The table of rules. What takes more than a line, the room of the table says.
#include "periodchange/rules.h"

#include "cededreinsurance/ceded.h"
#include "equity/equity.h"
#include "fixedassets/fixedassets.h"
#include "solvency/months.h"

#include <algorithm>

namespace {

// The new filing has one, and it is empty.
CarryRule begunAnew(const TableDefinition *table)
{
    // However many rows the old filing had, one blank row replaces them; carriedRows then gives it
    // the new key. A table that is set to be emptied doesn't get this far and receives no row.
    return {.table = table, .carry = [table](Tables &, const NextPeriod &, auto &rows) { rows = {AnyRow(*table)}; }};
}

// The table is taken from the currency field, so the two can't disagree. Without `follow` the
// change moves the day of the rate and stores nothing else.
CarryRule revalued(AnyField currency, AnyField rateDay, decltype(CarryRule::follow) follow = nullptr)
{
    return {.table = currency.table, .currency = currency, .rateDay = rateDay, .follow = std::move(follow)};
}

// Rows that keep their value in national currency too.
CarryRule revalued(const Valued &valued, AnyField national)
{
    // The captures are copies because the rule outlives the arguments it was made from. An amount
    // of 10.55 at a rate of 6.965 gives 73.48075, stored as 73.48.
    return revalued(valued.currency, valued.day, [valued, national](AnyRow &row, const Decimal &rate) {
        row.setDecimal(national, (row.decimal(valued.amount) * rate).rounded(2));
    });
}

// Adds to the revaluation a step that replaces each account by what its kind carries over, one row
// for one row. The kind is captured by reference and must live as long as the static table of
// rules.
CarryRule currentAccounts(const AccountKind &kind)
{
    CarryRule rule = revalued(kind.currency, kind.rateDay);
    // This runs before the revaluation, so a missing rate is judged by the amounts that are
    // carried over and not by those of the old period.
    rule.carry = [&kind](Tables &tables, const NextPeriod &, std::vector<AnyRow> &accounts) {
        for (AnyRow &account : accounts)
            account = kind.carriedOver(tables, account);
    };
    return rule;
}

// followRate works on a typed row, so the general one is converted first and the result is
// assigned back to it.
void followCompanySecurity(AnyRow &row, const Decimal &rate)
{
    Row<VALEMPU> security(row);
    followRate(security, rate);
    row = security;
}

const std::vector<CarryRule> &rules()
{
    // Built at the first call, when the table is first needed, instead of at program start among
    // the other static objects. In the short entries the second value is `copied` and the third is
    // `header`.
    static const std::vector<CarryRule> all{
        begunAnew(ENTREGAS::definition),
        begunAnew(TRANSFER::definition),

        // Computed again when they are needed
        {CAPMIN::definition, CarryRule::Never},
        {III2::definition, CarryRule::Never},
        {ERRORES::definition, CarryRule::Never},
        {TEMPVIIF::definition, CarryRule::Never},

        // Figures of the year so far
        {GTOSIMP::definition, CarryRule::WithinYear},
        {PRYSIXPA::definition, CarryRule::WithinYear},
        {.table = PRIMXMON::definition,
         .copied = CarryRule::WithinYear,
         .currency = PRIMXMON::MonId,
         .rateDay = PRIMXMON::TipCamFec},
        {.table = BUSOIMP::definition, .carry = carryAssets},
        {.table = EVPNIMP::definition, .carry = carryEquity},

        {.table = SOLVPRI1::definition, .carry = carryPremiums},
        {.table = SOLVSIN1::definition, .carry = carryClaims},
        {.table = ECOTRCOM::definition, .header = ESTCOB::definition},

        // Their other concepts go into the opening balance
        currentAccounts(coinsurance),
        currentAccounts(activeReinsurance),
        currentAccounts(cededReinsurance),
        {CCTECO1::definition, CarryRule::Never, CCTECO::definition},
        {CTCTERA1::definition, CarryRule::Never, CTCTERA::definition},
        {CTACTER1::definition, CarryRule::Never, CTACTERP::definition},

        // Properties aren't among these: they keep the rate of their appraisal
        revalued(CTAXMONE::cxmmonid, CTAXMONE::TipCamFec),
        revalued(CREDTARJ::crtmonid, CREDTARJ::TipCamFec),
        revalued(INSTRREG::irmmonid, INSTRREG::TipCamFec),
        revalued(VALEXT::valextmoni, VALEXT::TipCamFec),
        revalued(VALEXTR::valexmonid, VALEXTR::TipCamFec),
        revalued(VALEXT3::valexmonid, VALEXT3::TipCamFec),
        revalued({CUOTAPAR::cfiimpmo, CUOTAPAR::cfimonid, CUOTAPAR::TipCamFec}, CUOTAPAR::cfiimpmn),
        revalued({VALIIF::valiifvrmo, VALIIF::valiifmoni, VALIIF::TipCamFec}, VALIIF::valiifvrmn),
        revalued(VALEMPU::ValEmpMonI, VALEMPU::TipCamFec, followCompanySecurity),
        {.table = VALESTVD::definition,
         .currency = VALESTVD::ValEstMonI,
         .follow = [](AnyRow &row, const Decimal &rate) { row.setDecimal(VALESTVD::valesttc, rate); },
         .indexed = isIndexed},
    };
    return all;
}

} // namespace

// Compares addresses, so pass the definition itself and not a copy of it. A table without a rule
// gets the defaults: copied in any period, with no carry step and no revaluation.
CarryRule carryRule(const TableDefinition &table)
{
    const auto own = std::ranges::find(rules(), &table, &CarryRule::table);
    return own != rules().end() ? *own : CarryRule{&table};
}

// The three roles may stand in any sequence but must fill the first three parts, once each.
// Company, date, entity type, line would do; entity type, company, line, date would not, as the
// rows of a date wouldn't lie together. The first order that fits is taken.
AnyTag filingOrder(const TableDefinition &table)
{
    constexpr Role wanted[] = {Role::EntityType, Role::Company, Role::ReportDate};
    const auto roleOf = [&](const KeyPart &part) { return table.fields[part.field].role; };
    for (std::size_t tag = 0; tag < table.tags.size(); ++tag) {
        const std::span<const KeyPart> parts = table.tags[tag].parts;
        // The size is tested first because first(3) requires at least three parts.
        if (parts.size() >= 3 && std::ranges::all_of(wanted, [&](Role role) {
                return std::ranges::count(parts.first(3), role, roleOf) == 1;
            }))
            return {&table, int(tag)};
    }
    // An empty tag counts as false, which is how rowsOfDate and pinictab recognise a table without
    // filings.
    return {};
}
