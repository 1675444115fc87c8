// The figures of the fixed-asset table.
#include "fixedassets/fixedassets.h"

#include <algorithm>

namespace {

// Typed amounts go into the filing's asset rows, the group rows are then summed again from their
// headings, and what changed is saved in one commit; the same amounts carry a filing over to the
// next. Both jobs walk this list. It leaves out busoimp9, the rate, which is therefore neither
// summed nor cleared. Sums are stored through setSum, so that one too large for its field is
// reported by name.
constexpr Field<BUSOIMP, Decimal> amounts[] = {BUSOIMP::busoimp1, BUSOIMP::busoimp2, BUSOIMP::busoimp3,
                                               BUSOIMP::busoimp4, BUSOIMP::busoimp6, BUSOIMP::busoimp7,
                                               BUSOIMP::busoimp8, BUSOIMP::busoimp10};

bool isGroup(const Row<BUSOIMP> &asset)
{
    // The length of the code decides: "12" is a group, "123" a heading.
    return asset[BUSOIMP::busocod].size() <= 2;
}

void setSum(Tables &tables, AnyRow &asset, const AnyField &field, const Amount &sum)
try {
    asset.setDecimal(field, sum);
} catch (const DoesNotFit &) {
    // The message names the heading as BSUSO has it, or gives the bare code when BSUSO lacks it.
    const std::string code = asset.text(BUSOIMP::busocod);
    const auto heading = tables.find(BSUSO::ibsuso, code);
    throw std::runtime_error((heading ? (*heading)[BSUSO::busonom] : code) + ": la suma " + sum.shown(2) +
                             " no cabe en el campo");
}

void sumUp(Tables &tables, Row<BUSOIMP> &group, const std::vector<Row<BUSOIMP>> &all)
{
    const auto belongs = [code = group[BUSOIMP::busocod]](const Row<BUSOIMP> &asset) {
        // Groups are left out, so a group can't count itself. Group "12" takes "123" and "1205",
        // but not "13".
        return !isGroup(asset) && asset[BUSOIMP::busocod].starts_with(code);
    };
    // Without this return a group that has no headings would have its typed amounts overwritten
    // with 0.
    if (std::ranges::none_of(all, belongs))
        return;
    for (const auto &amount : amounts) {
        Amount sum;
        for (const auto &asset : all)
            sum += belongs(asset) ? asset[amount] : Amount();
        setSum(tables, group, amount, sum);
    }
}

} // namespace

Amount closingValue(const Row<BUSOIMP> &asset)
{
    return asset[BUSOIMP::busoimp1] + asset[BUSOIMP::busoimp2] + asset[BUSOIMP::busoimp3] + asset[BUSOIMP::busoimp4];
}

Amount closingAmortisation(const Row<BUSOIMP> &asset)
{
    return asset[BUSOIMP::busoimp6] + asset[BUSOIMP::busoimp7] + asset[BUSOIMP::busoimp8] + asset[BUSOIMP::busoimp10];
}

void pactimpb(Tables &tables, const Filing &filing, const std::vector<AnyRow> &typed)
{
    const auto codeOf = [](const AnyRow &row) { return row.text(BUSOIMP::busocod); }; // a rebuild may move the rows
    std::vector<Row<BUSOIMP>> all; // as they stand now, so that the sums count what others stored meanwhile
    for (auto asset : tables.rows(BUSOIMP::ibusoimp, filing)) {
        // Only fields changed in the typed row are copied, so the others keep what is stored now.
        const auto own = std::ranges::find(typed, asset[BUSOIMP::busocod], codeOf);
        for (int field = 0; own != typed.end() && field < int(own->table().fields.size()); ++field)
            if (own->changed(field))
                asset.setDecimal(field, own->decimal(field));
        all.push_back(asset);
    }
    Group changes(tables);
    // A second pass, because a group may come before its headings: their typed values must all be
    // in place before it is summed.
    for (auto &asset : all) {
        if (isGroup(asset))
            sumUp(tables, asset, all);
        if (asset.changed())
            changes.save(asset);
    }
    changes.commit();
}

void carryAssets(Tables &tables, const NextPeriod &period, std::vector<AnyRow> &rows)
{
    // Headings that the closing filing lacks are added before the year-end step, so they go
    // through it too.
    for (const auto &heading : tables.rows(BSUSO::ibsuso))
        if (!tables.find(BUSOIMP::ibusoimp, period.from, heading[BSUSO::busocod]))
            rows.push_back(Row<BUSOIMP>().set(BUSOIMP::busocod, heading[BSUSO::busocod]));
    if (!period.yearEnd())
        return;
    for (AnyRow &row : rows) {
        // Taken before the amounts are cleared, as both closing sums need the old figures.
        const Row<BUSOIMP> closed(row);
        for (const auto &amount : amounts)
            row.setDecimal(amount, 0);
        // With 100 at the start, 20 of increases, -5 of decreases and no revaluation, the new year
        // opens at 115 and the movements at 0.
        setSum(tables, row, BUSOIMP::busoimp1, closingValue(closed));
        setSum(tables, row, BUSOIMP::busoimp6, closingAmortisation(closed));
    }
}
