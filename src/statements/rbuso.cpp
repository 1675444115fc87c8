// Fixed assets, intangibles and real estate: values, amortisation and what remains.
#include "report/listing.h"
#include "statements/statements.h"

namespace {

constexpr int groups = 26, labels = 90; // where the levels of the titles begin

const Listing table{
    .columns = {{.width = 186, .align = Align::Left},
                {76},
                {76},
                {76},
                {76},
                {76},
                {76},
                {76},
                {76},
                {.width = 40, .summed = false},
                {76},
                {76},
                {76}},
    .titles = {{"RUBRO", 0},
               {"VALORES DE ORIGEN Y REVALUACIONES", 1, 5, 0, groups},
               {"Valores al inicio del ejerc.", 1, 1, groups, labels},
               {"(1)", 1, 1, labels},
               {"Aumentos", 2, 1, groups, labels},
               {"(2)", 2, 1, labels},
               {"Disminuciones", 3, 1, groups, labels},
               {"(3)", 3, 1, labels},
               {"Revaluaciones", 4, 1, groups, labels},
               {"(4)", 4, 1, labels},
               {"Valores al cierre del periodo", 5, 1, groups, labels},
               {"(1+2+3+4)", 5, 1, labels},
               {"AMORTIZACIONES", 6, 6, 0, groups},
               {"Acumuladas al inicio del ej.", 6, 1, groups, labels},
               {"(6)", 6, 1, labels},
               {"Ajustes por revaluac.", 7, 1, groups, labels},
               {"(7)", 7, 1, labels},
               {"Bajas del ejercicio", 8, 1, groups, labels},
               {"(8)", 8, 1, labels},
               {"Del ejercicio", 9, 2, groups, 2 * groups},
               {"Tasa", 9, 1, 2 * groups},
               {"Importe", 10, 1, 2 * groups, labels},
               {"(9)", 10, 1, labels},
               {"Acumuladas al cierre del periodo", 11, 1, groups, labels},
               {"(6+7+8+9)", 11, 1, labels},
               {"VALORES NETOS", 12, 1, 0, labels},
               {"(5-10)", 12, 1, labels}},
    .titlesHeight = 110,
    .face = {.narrow = true},
    .border = 2,
    .ruled = true,
};

const RowLook detail{.height = 19};
const RowLook underTitles{.height = 16};
const RowLook separator{.height = 16, .rule = RowLook::Rule::Whole, .ruleAt = 8, .pen = 0.5F};
const RowLook underGroup{.height = 16, .rule = RowLook::Rule::Whole, .ruleAt = 8, .pen = 0.5F, .withPrevious = true};
const RowLook total{.height = 51, .baseline = 31, .bold = true, .rule = RowLook::Rule::Whole};

std::vector<ListingRow> rowsOf(Tables &tables, const Filing &filing)
{
    std::vector<ListingRow> rows;
    Totals totals(table);
    for (const auto &asset : tables.rows(BUSOIMP::ibusoimp, filing)) {
        const std::string code = asset[BUSOIMP::busocod];
        const auto heading = tables.find(BSUSO::ibsuso, code);
        const Amount atEnd =
            asset[BUSOIMP::busoimp1] + asset[BUSOIMP::busoimp2] + asset[BUSOIMP::busoimp3] + asset[BUSOIMP::busoimp4];
        const Amount amortised =
            asset[BUSOIMP::busoimp6] + asset[BUSOIMP::busoimp7] + asset[BUSOIMP::busoimp8] + asset[BUSOIMP::busoimp10];
        const bool group = code.size() == 2;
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
        if (group)
            rows.push_back({rows.empty() ? &underTitles : &separator, {}});
        else
            totals.add(cells);
        rows.push_back({&detail, std::move(cells)});
        if (group)
            rows.push_back({&underGroup, {}});
    }
    rows.push_back({&total, totals.cells("TOTALES")});
    return rows;
}

} // namespace

void rbuso(Tables &tables, Output &output, const Filing &filing)
{
    Report report(tables, output, {.document = "Bienes de Uso", .landscape = true, .footerLeft = 30});
    if (!tables.find(TRANSFER::ibalance, filing))
        return report.print();
    const auto rows = rowsOf(tables, filing);
    const int left = table.left(report);
    Band band = report.band(267);
    drawHeading(band, left, 40, left + table.width(),
                {{"Empresa:", companyName(tables, filing)}, {"Información al: ", filing.reportDate.shown()}}, 2);
    band.text(left, left + table.width(), 130,
              "CUADRO DE BIENES DE USO, INTANGIBLES E INVERSIONES INMOBILIARIAS - AMORTIZACIONES (EN $)",
              {.points = 10, .bold = true}, Align::Centre);
    table.drawTitles(band, left, 267);
    printRows(report, table, rows);
    report.print();
}
