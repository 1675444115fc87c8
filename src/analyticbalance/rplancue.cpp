// The printed chart of accounts.
#include "analyticbalance/windows.h"
#include "report/listing.h"

namespace {

// The cells of each row in rplancue must follow the order of these columns.
const Listing table{
    .columns = {texts("Nivel", 130), texts("Descripción", 424), texts("Desde", 72), texts("Hasta", 72)},
};
// The rows keep a pointer to this, so it has to outlive them.
const RowLook line{.height = 15, .baseline = 11};

// What a filter takes, in words; nothing where it takes all.
std::string conditionsOf(const ChartFilter &filter)
{
    std::string all;
    // A blank adds nothing, 'S' adds the first wording and another character the second. With 'S'
    // for authorisable, 'N' for hidden and a blank between, the text is "solo especialmente
    // autorizables; no ocultas".
    const auto add = [&](char wanted, const char *only, const char *without) {
        if (wanted != ' ')
            all += (all.empty() ? "" : "; ") + std::string(wanted == 'S' ? only : without);
    };
    add(filter.authorisable, "solo especialmente autorizables", "no especialmente autorizables");
    add(filter.reinsurers, "solo para reaseguradoras", "para aseguradoras y no reaseguradoras");
    add(filter.hidden, "ocultas", "no ocultas");
    return all;
}

} // namespace

// Prints the entries that chartEntries picks for the filter, in the order it gives them. The
// heading repeats the filter, so that a partial list can be told from a full one.
void rplancue(Tables &tables, Output &output, const ChartFilter &filter)
{
    std::vector<ListingRow> rows;
    for (const auto &entry : chartEntries(tables, filter))
        rows.push_back({&line,
                        {entry[PLANCTA::basctacod], entry[PLANCTA::basctades], entry[PLANCTA::basctafecd].shown(),
                         entry[PLANCTA::basctafech].shown()}});

    const Head head{
        {{"Plan de Cuentas", filter.prefix}, {"Vigente al:", filter.date.shown()}, {"Cuentas:", conditionsOf(filter)}},
        "PLAN DE CUENTAS"};
    printListing(tables, output, {.document = "Plan de Cuentas"}, table, head, rows);
}
