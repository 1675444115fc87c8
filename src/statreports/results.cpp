// IV.1, IV.3 and IV.5: the operating results by branch. Below each of their accounts p the chart has
// p.h.k.n.: h is 1 for direct insurance and 2 for active reinsurance, k the kind of result, n the branch.
#include "filingreport/accountgrid.h"
#include "statreports/statreports.h"

#include <numeric>

namespace {

// The values are written into the account codes as they stand, so they have to stay equal to the h
// of the chart.
enum Half { Direct = 1, Reinsurance = 2 };

struct ResultColumn
{
    const char *title;
    std::vector<int> kinds;
    // Starts as a copy of kinds, so a column names the kinds of active reinsurance just where they
    // differ. It has to be declared after kinds, which is initialised first.
    std::vector<int> ofReinsurance = kinds;
};

struct ResultReport
{
    std::string document, title;
    std::string account;
    std::vector<ResultColumn> columns;
    std::vector<int> withoutBranches = {}; // kinds that have a row of their own

    // Account "4.1.1.", half 1 and kind 7 give "4.1.1.1.7.", the level just above the branches.
    std::string code(Half half, int kind) const
    {
        return account + std::to_string(half) + "." + std::to_string(kind) + ".";
    }
    // The accounts of one column, with "{n}" left where the branch goes. "Primas" of IV.1, with
    // kinds 1 and 7, gives "4.1.1.2.1.{n}." and "4.1.1.2.7.{n}." for active reinsurance.
    Codes codes(Half half, const ResultColumn &column) const
    {
        Codes all;
        for (const int kind : half == Direct ? column.kinds : column.ofReinsurance)
            all.push_back(code(half, kind) + "{n}.");
        return all;
    }
};

// The second half ends with the first one's net figures, and the sum of both.
AccountGrid halfOf(Tables &tables, const Filing &filing, const ResultReport &report, Half half)
{
    std::vector<GridColumn> columns;
    Codes direct;
    for (const ResultColumn &column : report.columns) {
        columns.push_back({column.title, report.codes(half, column)});
        // The codes of direct insurance are gathered whichever half is being built; the second
        // half needs them all in a single column.
        std::ranges::copy(report.codes(Direct, column), std::back_inserter(direct));
    }
    // Sums name their columns by number, counted from 1 because the row titles come before them.
    // The list is sized before "Neto" is added, so that column doesn't add itself.
    std::vector<int> all(columns.size());
    std::iota(all.begin(), all.end(), 1);
    columns.push_back({.title = "Neto", .sumOf = all});
    // The number of "Neto" itself, as it is the last column so far. IV.1 has five columns of
    // kinds, so net is 6, the direct figures take 7 and "Total" adds 6 and 7.
    const int net = int(columns.size());
    if (half == Reinsurance) {
        columns.push_back({"Neto seguro directo", direct});
        columns.push_back({.title = "Total", .sumOf = {net, net + 1}});
    }

    auto rows = branchRows(tables);
    // These accounts have no branch level, so their figures go straight under "Neto", and those of
    // direct insurance under the column after it in the second half. For kind 4 of IV.5 that puts
    // 4.1.3.2.4. in column 5 and 4.1.3.1.4. in column 6.
    for (const int kind : report.withoutBranches)
        rows.push_back({.label = accountName(tables, filing, report.code(half, kind)),
                        .own = {{net, {report.code(half, kind)}}, {net + 1, {report.code(Direct, kind)}}}});

    return {.sheet = {.document = report.document + (half == Direct ? " (I)" : " (II)"), .landscape = true},
            .titles = {report.title, half == Direct ? "SEGURO DIRECTO" : "REASEGURO ACTIVO"},
            .rowTitle = "Rama",
            .columns = columns,
            .rows = rows,
            .total = "TOTALES"};
}

void printHalves(Tables &tables, Output &output, const Filing &filing, const ResultReport &report)
{
    for (const Half half : {Direct, Reinsurance})
        printGrid(tables, output, filing, halfOf(tables, filing, report, half));
}

} // namespace

void piv1(Tables &tables, Output &output, const Filing &filing)
{
    printHalves(tables, output, filing,
                {.document = "IV1 - Primas Devengadas",
                 .title = "IV.1 - PRIMAS DEVENGADAS",
                 .account = "4.1.1.",
                 .columns = {{"Primas", {1, 7}},
                             {"Anulaciones", {2}},
                             {"Cedidas netas", {3, 4}},
                             {"Var. riesgos en curso", {5, 8, 9}},
                             {"Var. reserva matemática", {6, 10, 11}}}});
}

void piv3(Tables &tables, Output &output, const Filing &filing)
{
    // Kind 8 changes its column between the halves: it is "Gastos recuperados" in direct insurance
    // but "Gastos de liquidación" in active reinsurance, where kind 18 takes the former's place.
    printHalves(tables, output, filing,
                {.document = "IV3 - Siniestros y Gastos de Liq.",
                 .title = "IV.3 - SINIESTROS Y GASTOS DE LIQUIDACION",
                 .account = "4.1.2.",
                 .columns = {{"Siniestros", {1}},
                             {"Rescates", {14}},
                             {"Gastos de liquidación", {12}, {8}},
                             {"Recuperos de terceros", {9, 10, 11, 13}},
                             {"Recuperado de reaseguradores", {2}},
                             {"Gastos recuperados", {8}, {18}},
                             {"Var. reserva", {5, 6}}}});
}

void piv5(Tables &tables, Output &output, const Filing &filing)
{
    printHalves(tables, output, filing,
                {.document = "IV5 - Gastos de Prod. y Explot.",
                 .title = "IV.5 - GASTOS DE PRODUCCION Y EXPLOTACION",
                 .account = "4.1.3.",
                 .columns = {{"Comisiones", {1}},
                             {"Otros gastos de producción", {2}},
                             {"Exceso de pérdida", {8}},
                             {"A cargo del reasegurador", {7}}},
                 .withoutBranches = {4, 5}});
}
