// Fixed assets, intangibles and real estate: values, amortisation and what remains.
#include "filingreport/filingreport.h"
#include "fixedassets/fixedassets.h"
#include "report/listing.h"
#include "statements/statements.h"

namespace {

// Prints a landscape table of fixed assets with their values, amortisation and net remainder.
// rowsOf reads the filing's asset rows, fills one cell for each column of table and gathers the
// totals; rbuso puts the filing's head above them and prints. Rows point to the RowLook constants
// by address, so these must outlive the rows.
constexpr int wide = 77;

// The pairs in commonTitles count columns from 0, both ends included: 1 to 5 runs from the opening
// to the closing values, 9 to 10 covers Tasa and Importe. A column added or moved means new pairs
// here and a new order of cells in rowsOf.
const Listing table{
    .columns = {texts("RUBRO", 174),
                {"Valores al inicio del ejerc.", wide, "(1)"},
                {"Aumentos", wide, "(2)"},
                {"Disminuciones", wide, "(3)"},
                {"Revaluaciones", wide, "(4)"},
                {"Valores al cierre del periodo", wide, "(1+2+3+4)"},
                {"Acumuladas al inicio del ej.", wide, "(6)"},
                {"Ajustes por revaluac.", wide, "(7)"},
                {"Bajas del ejercicio", wide, "(8)"},
                {.title = "Tasa", .width = 40, .summed = false},
                {"Importe", wide, "(9)"},
                {"Acumuladas al cierre del periodo", wide, "(6+7+8+9)"},
                {"VALORES NETOS", wide, "(5-10)"}},
    .commonTitles = {{"VALORES DE ORIGEN Y REVALUACIONES", 1, 5}, {"AMORTIZACIONES", 6, 11}, {"Del ejercicio", 9, 10}},
    .headEveryPage = false,
    .face = {.narrow = true},
    .border = 1,
    .ruled = true,
};

const RowLook detail{.height = 19};
const RowLook aboveGroup{.height = 16, .rule = RowLook::Rule::Whole, .ruleAt = 8, .pen = 0.5F};
// Takes the place of aboveGroup when a group opens the table: lower, and without a rule.
const RowLook belowTitles{.height = 8};
const RowLook groupName{.height = 19, .bold = true, .withPrevious = true};
const RowLook belowGroup{.height = 16, .rule = RowLook::Rule::Whole, .ruleAt = 8, .pen = 0.5F, .withPrevious = true};
const RowLook aboveTotal{.height = 8, .withPrevious = true};

std::vector<ListingRow> rowsOf(Tables &tables, const Filing &filing)
{
    std::vector<ListingRow> rows;
    Totals totals(table);
    for (const auto &asset : tables.rows(BUSOIMP::ibusoimp, filing)) {
        const std::string code = asset[BUSOIMP::busocod];
        const auto heading = tables.find(BSUSO::ibsuso, code);
        const Amount atEnd = closingValue(asset), amortised = closingAmortisation(asset);
        // A code of two characters marks a group; one of another length is treated as a detail
        // row.
        const bool group = code.size() == 2;
        // The cells must keep the order of the columns. Without a heading the name stays blank and
        // the row is still printed; a group shows no rate.
        std::vector<Cell> cells{heading ? (*heading)[BSUSO::busonom] : "",
                                asset[BUSOIMP::busoimp1],
                                asset[BUSOIMP::busoimp2],
                                asset[BUSOIMP::busoimp3],
                                asset[BUSOIMP::busoimp4],
                                atEnd,
                                asset[BUSOIMP::busoimp6],
                                asset[BUSOIMP::busoimp7],
                                asset[BUSOIMP::busoimp8],
                                group ? Cell() : asset[BUSOIMP::busoimp9],
                                asset[BUSOIMP::busoimp10],
                                amortised,
                                atEnd - amortised};
        if (group) {
            rows.push_back({rows.empty() ? &belowTitles : &aboveGroup, {}});
            rows.push_back({&groupName, std::move(cells)});
            rows.push_back({&belowGroup, {}});
        } else {
            // Has to come before the move below, after which cells can no longer be relied on.
            // Only detail rows are added; the amounts of a group are shown but not totalled.
            totals.add(cells);
            rows.push_back({&detail, std::move(cells)});
        }
    }
    // The total follows even when the filing has no assets.
    rows.push_back({&aboveTotal, {}});
    rows.push_back({&look::total, totals.cells("TOTALES")});
    return rows;
}

} // namespace

void rbuso(Tables &tables, Output &output, const Filing &filing)
{
    const Sheet sheet{.document = "Bienes de Uso", .landscape = true};
    // Without the filing's transfer row, a report with nothing added is printed instead of the
    // table.
    if (!tables.find(TRANSFER::ibalance, filing))
        return Report(tables, output, sheet).print();
    const Head head = filingHead(
        tables, filing, {"CUADRO DE BIENES DE USO, INTANGIBLES E INVERSIONES INMOBILIARIAS - AMORTIZACIONES (EN $)"});
    printListing(tables, output, sheet, table, head, rowsOf(tables, filing));
}
