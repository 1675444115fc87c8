// Prints all reports of a filing and their index.
#include "statreports/pimprimi.h"

#include "filingreport/filingreport.h"
#include "report/listing.h"

namespace {

using Entries = std::vector<Row<INDICERE>>;

const Listing table{.columns = {texts("Reporte", 630), {.title = "Página", .width = 56, .decimals = 0}}, .border = 1};
// The listing rows keep pointers to these two looks, so they must live longer than the rows.
constexpr RowLook stripes[]{{.height = 16}, {.height = 16, .shade = Shade::Light}}; // lead the eye to the page

void pgeneind(Entries &entries, const std::string &title, int page)
{
    // Numbers run from 1 in the order of printing.
    const int number = int(entries.size()) + 1;
    entries.push_back(
        Row<INDICERE>().set(INDICERE::indnro, number).set(INDICERE::indrep, title).set(INDICERE::indpag, page));
}

void store(Tables &tables, const Entries &entries)
{
    // The table is emptied whatever filing its rows came from. Removals and insertions go into one
    // group and take effect together at the commit.
    Group index(tables);
    for (const auto &old : tables.rows(INDICERE::iindicer))
        index.remove(old);
    for (const auto &entry : entries)
        index.insert(entry);
    index.commit();
}

// From this run's own entries: the table may hold another user's by now.
void rindice(Tables &tables, Output &output, const Filing &filing, const Entries &entries)
{
    std::vector<ListingRow> rows;
    for (const auto &entry : entries) {
        // The first row is plain, the second shaded, and so on. A report without a page number
        // gets a dash.
        const int page = entry[INDICERE::indpag];
        rows.push_back({&stripes[rows.size() % 2], {entry[INDICERE::indrep], page > 0 ? Cell(page) : "-"}});
    }
    printListing(tables, output, {.document = "Indice"}, table, filingHead(tables, filing, {"INDICE"}), rows);
}

} // namespace

void pimprimi(Tables &tables, PrintRun &run, const Filing &filing, const std::vector<IndexedReport> &reports)
{
    Entries entries;
    for (const IndexedReport &report : reports)
        pgeneind(entries, report.title, run.print(report.title, [&] { report.print(tables, run.output(), filing); }));
    // Storing waits for this last step, which a cancel during the reports doesn't reach. The index
    // has no entry for itself.
    run.print("Índice", [&] {
        store(tables, entries);
        rindice(tables, run.output(), filing, entries);
    });
}
