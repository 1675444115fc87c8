// Changes in equity: the filing's statement, line by line, with the total of each line.
#include "refdata/refdata.h"
#include "report/listing.h"
#include "statements/statements.h"
#include "tables/text.h"

namespace {

// Compared with a line's code, not with a count of rows, so spacer rows before it don't matter.
constexpr int lastOfFirstPage = 38; // the final balances; what follows explains them

constexpr int wide = 80;

// The columns must keep the order in which rowsOf fills the cells: the name, evpnimp1 to evpnimp5,
// then their sum. The widths come to 230 + 6 * 80 = 710.
const Listing table{
    .columns = {texts("", 230),
                {"Capital", wide},
                {"Aportes y\ncompromisos\na capitalizar", wide},
                {"Ajustes de\npatrimonio", wide},
                {"Reservas", wide},
                {"Resultados\nacumulados", wide},
                {"Patrimonio\nTotal", wide}},
    .border = 1,
};

// Rows point to these looks instead of copying them, so the looks must outlive the rows.
const RowLook caption{.height = 17, .italic = true};
const RowLook ordinary{.height = 17};
const RowLook total{.height = 26, .baseline = 21, .bold = true, .rule = RowLook::Rule::Figures, .ruleAt = 3};
const RowLook space{.height = 16};
// rowsOf recognises this look by its address; an equal copy would not count as a closing row.
const RowLook closing{.height = 14, .withPrevious = true, .endsPage = true};

// Looks up each stored line's code in EVPATNET for its name and kind. A code that isn't found
// there still prints its amounts, with an empty name and the ordinary look. A filing without lines
// gives no rows at all, which revpatne takes as "no data".
std::vector<ListingRow> rowsOf(Tables &tables, const Filing &filing)
{
    std::vector<ListingRow> rows;
    for (const auto &line : tables.rows(EVPNIMP::ievpnimp, filing)) {
        const int code = line[EVPNIMP::evpncod];
        const auto kind = tables.find(EVPATNET::ievpatne, code);
        const std::string name = kind ? (*kind)[EVPATNET::evpnnom] : "";
        // A name that starts with a blank belongs to the line above and gets no space before it.
        if (!name.empty() && name.front() != ' ')
            rows.push_back({&space, {}});
        // Kind "N" is a caption: its amounts are not printed, even if some are stored.
        if (kind && (*kind)[EVPATNET::evpning] == "N") {
            rows.push_back({&caption, {name}});
        } else {
            const Amount amounts[]{line[EVPNIMP::evpnimp1], line[EVPNIMP::evpnimp2], line[EVPNIMP::evpnimp3],
                                   line[EVPNIMP::evpnimp4], line[EVPNIMP::evpnimp5]};
            std::vector<Cell> cells{name};
            // The last column is calculated here, not stored: 100, 0, 20, 30 and -50 give 100.
            Amount sum;
            for (const auto &amount : amounts) {
                cells.emplace_back(amount);
                sum += amount;
            }
            cells.emplace_back(sum);
            rows.push_back({kind && (*kind)[EVPATNET::evpnsuma] > 0 ? &total : &ordinary, std::move(cells)});
        }
        if (code == lastOfFirstPage)
            rows.push_back({&closing, {}});
    }
    // When the last line is the one with code 38, its closing row is already there and a second
    // one is avoided.
    if (!rows.empty() && rows.back().look != &closing)
        rows.push_back({&closing, {}});
    return rows;
}

// "ASEGNAC2015331": the company's short name and the date, without what file names don't take.
std::string fileName(Tables &tables, const Filing &filing)
{
    // If the company isn't found, the name consists of the date alone.
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    std::string name = company ? std::string(trimmed((*company)[EMPRESAS::empnomcor])) : "";
    for (const int part : {filing.reportDate.year(), filing.reportDate.month(), filing.reportDate.day()})
        name += std::to_string(part);
    std::erase_if(name, [](char c) { return c == '.' || c == '\'' || c == '&'; });
    return name;
}

// In place of the table, and without a head.
void printNoData(Tables &tables, Output &output, const Sheet &sheet)
{
    Report report(tables, output, sheet);
    const auto [left, right, top] = report.margins();
    Band band = report.band(92);
    band.box(left, top, right, 92);
    band.paragraph(left, top, right, 92, "No se dispone de información", {.points = 12, .bold = true});
    report.print();
}

} // namespace

void revpatne(Tables &tables, Output &output, const Filing &filing)
{
    // Built before the rows are read, because the page without data needs the same document and
    // file name.
    const Sheet sheet{.document = "Evolucion Patrimonio Neto", .file = fileName(tables, filing)};
    const auto rows = rowsOf(tables, filing);
    if (rows.empty())
        return printNoData(tables, output, sheet);
    const std::string period = Date(1, 1, filing.reportDate.year()).shown() + "-" + filing.reportDate.shown();
    const Head head{
        {{"Empresa:", companyName(tables, filing)}, {"", "ESTADO DE EVOLUCION DEL PATRIMONIO  - PERIODO  " + period}}};
    printListing(tables, output, sheet, table, head, rows);
}
