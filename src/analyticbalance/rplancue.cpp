// The printed chart of accounts.
#include "analyticbalance/windows.h"
#include "report/listing.h"

namespace {

constexpr int headingHeight = 130;

const Listing table{
    .columns = {{.width = 130, .align = Align::Left},
                {.width = 420, .align = Align::Left},
                {.width = 72, .align = Align::Left},
                {.width = 72, .align = Align::Left}},
    .titles = {{"Nivel", 0}, {"Descripción", 1}, {"Desde", 2}, {"Hasta", 3}},
    .titlesHeight = 20,
};
const RowLook line{.height = 15, .baseline = 11};

// What a filter takes, in words; nothing where it takes all.
std::string conditionsOf(const ChartFilter &filter)
{
    std::string all;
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

void rplancue(Tables &tables, Output &output, const ChartFilter &filter)
{
    std::vector<ListingRow> rows;
    for (const auto &entry : chartEntries(tables, filter))
        rows.push_back({&line,
                        {entry[PLANCTA::basctacod], entry[PLANCTA::basctades], entry[PLANCTA::basctafecd].shown(),
                         entry[PLANCTA::basctafech].shown()}});

    Labelled conditions{
        {"Plan de Cuentas", ""}, {"Vigente al:", filter.date.shown()}, {"Cuentas:", conditionsOf(filter)}};
    if (!filter.prefix.empty())
        conditions[0].second = filter.prefix;
    Report report(tables, output, {.document = "Plan de Cuentas"});
    const int left = table.left(report);
    report.heading(headingHeight, [&](Band &band) {
        drawHeading(band, left, 30, left + table.width(), conditions);
        table.drawTitles(band, left, headingHeight - 4);
        band.rule(left, headingHeight - 4, left + table.width(), headingHeight - 4);
    });
    printRows(report, table, rows);
    report.print();
}
