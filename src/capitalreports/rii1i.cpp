// II.1.i: the reserves for risks in course of each branch, gross and net of the reinsurers' share.
#include "capitalreports/capitalreports.h"
#include "filingreport/accountgrid.h"
#include "tables/text.h"

namespace {

// Prints risks in course as a grid with a row for each general branch and one for life, and with
// three columns: the gross reserve, the reinsurers' share and the difference.
constexpr int lifeBranch = 8;

// The general branches, then life, whatever its flag.
std::vector<GridRow> reserveRows(Tables &tables)
{
    std::vector<GridRow> rows{{"SEGUROS GENERALES"}};
    // Life is left out of the general group even if its flag puts it there, since it is added on
    // its own below.
    for (const GridRow &branch : branchRows(tables, generalBranch))
        if (branch.n != std::to_string(lifeBranch))
            rows.push_back({branch.label, branch.n, 1});
    if (const auto life = tables.find(RAMAS::iramas, lifeBranch))
        rows.push_back({capitals((*life)[RAMAS::RamDes]), std::to_string(lifeBranch)});
    return rows;
}

} // namespace

void rii1i(Tables &tables, Output &output, const Filing &filing)
{
    // `sumOf` counts columns from 1. The minus before the ceded codes turns their sign round, so
    // that the third column can subtract: 100 gross and 30 ceded leave 70.
    const std::vector<GridColumn> columns{
        {.title = "TOTAL RESERVAS PARA\nRIESGOS EN CURSO", .codes = {"2.2.1.1.{n}.", "2.2.2.1.{n}."}, .label = "(1)"},
        {.title = "RESERVAS A CARGO DEL\nREASEG./RETROCES.",
         .codes = {"-2.2.1.2.{n}.", "-2.2.2.2.{n}."},
         .label = "(2)"},
        {.title = "RESERVAS PARA RIESGOS\nEN CURSO NETAS", .sumOf = {1, -2}, .label = "(1 - 2)"},
    };
    printGrid(tables, output, filing,
              {.sheet = {.document = "II1i - Reservas de Riesgo en C", .landscape = true},
               .titles = {"II.1.i - RESERVAS DE RIESGO EN CURSO"},
               .rowTitle = "SECCION",
               .columns = columns,
               .rows = reserveRows(tables),
               .total = "TOTALES"});
}
