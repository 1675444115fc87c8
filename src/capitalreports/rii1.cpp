// II.1: the reserves for risks in course, the mathematical reserves and those for pending claims, each
// gross and net of the reinsurers' share.
#include "capitalreports/capitalreports.h"
#include "filingreport/accountgrid.h"
#include "tables/text.h"

namespace {

// Lays out the reserve tables of II.1 as grids of accounts: columns name account codes or sums of
// other columns, rows are the branches, and `printGrid` does the rest. Columns are referred to by
// number from 1, a negative number subtracting, so moving or inserting one means renumbering each
// `sumOf`. The codes of the reinsurers' share start with a minus sign, which turns their sign
// round before the net column subtracts them. Risks in course and pending claims share the rows of
// `reserveRows`, while the mathematical reserves have a single row for life.
constexpr int lifeBranch = 8;

// The general branches, then life, whatever its flag.
std::vector<GridRow> reserveRows(Tables &tables)
{
    std::vector<GridRow> rows{{"SEGUROS GENERALES"}};
    // Life is skipped here because it gets its own row below, outside the general group; otherwise
    // it could appear twice.
    for (const GridRow &branch : branchRows(tables, generalBranch))
        if (branch.n != std::to_string(lifeBranch))
            rows.push_back({branch.label, branch.n, 1});
    // If the branch is not in the table RAMAS, the grid simply has no life row.
    if (const auto life = tables.find(RAMAS::iramas, lifeBranch))
        rows.push_back({capitals((*life)[RAMAS::RamDes]), std::to_string(lifeBranch)});
    return rows;
}

// One of the two parts of II.1.iii.
struct PendingClaims
{
    std::string part, business;
    std::vector<std::pair<const char *, const char *>> gross; // the account that names a column, and its amounts
    Codes ceded;
};

const PendingClaims rii1iii{"I",
                            "SEGURO DIRECTO",
                            {{"2.2.5.3.", "2.2.5.3.{n}."},
                             {"2.2.5.1.", "2.2.5.1.1.{n}."},
                             {"2.2.5.2.", "2.2.5.2.1.{n}."},
                             {"2.2.5.4.", "2.2.5.4.1.{n}."}},
                            {"-2.2.5.1.2.{n}.", "-2.2.5.2.2.{n}.", "-2.2.5.4.2.{n}."}};

const PendingClaims rii1iii_{
    "II", "REASEGURO ACTIVO", {{"2.2.6.3.", "2.2.6.3.{n}."}, {"2.2.6.1.", "2.2.6.1.1.{n}."}}, {"-2.2.6.1.2.{n}."}};

// Builds the columns from the part it is given, so both parts share one layout: the kinds of gross
// reserve, their total, the ceded share and the net.
void printPending(Tables &tables, Output &output, const Filing &filing, const PendingClaims &claims)
{
    std::vector<GridColumn> columns;
    std::vector<int> kinds;
    for (const auto &[named, code] : claims.gross) {
        columns.push_back({capitals(accountName(tables, filing, named)), {code}});
        // Taken after the push, so the first column is number 1, as `sumOf` expects.
        kinds.push_back(int(columns.size()));
    }
    const int total = int(columns.size()) + 1;
    columns.push_back({.title = "TOTAL RESERVAS", .sumOf = kinds, .label = "(1)"});
    columns.push_back({.title = "RESERVAS A CARGO DEL REASEG.", .codes = claims.ceded, .label = "(2)"});
    columns.push_back({.title = "RESERVAS NETAS", .sumOf = {total, -(total + 1)}, .label = "(1 - 2)"});
    const std::vector<GridRow> rows = reserveRows(tables);
    printGrid(
        tables, output, filing,
        {.sheet = {.document = "II1iii - Siniestros Pendientes " + claims.part, .landscape = true},
         .titles = {"II.1.iii - RESERVAS DE SINIESTROS PENDIENTES", "PARTE " + claims.part + " - " + claims.business},
         .rowTitle = "SECCION",
         .columns = columns,
         .rows = rows,
         .total = "TOTALES"});
}

} // namespace

void rii1i(Tables &tables, Output &output, const Filing &filing)
{
    const std::vector<GridColumn> columns{
        {.title = "TOTAL RESERVAS PARA\nRIESGOS EN CURSO", .codes = {"2.2.1.1.{n}.", "2.2.2.1.{n}."}, .label = "(1)"},
        {.title = "RESERVAS A CARGO DEL\nREASEG./RETROCES.",
         .codes = {"-2.2.1.2.{n}.", "-2.2.2.2.{n}."},
         .label = "(2)"},
        {.title = "RESERVAS PARA RIESGOS\nEN CURSO NETAS", .sumOf = {1, -2}, .label = "(1 - 2)"},
    };
    const std::vector<GridRow> rows = reserveRows(tables);
    printGrid(tables, output, filing,
              {.sheet = {.document = "II1i - Reservas de Riesgo en C", .landscape = true},
               .titles = {"II.1.i - RESERVAS DE RIESGO EN CURSO"},
               .rowTitle = "SECCION",
               .columns = columns,
               .rows = rows,
               .total = "TOTALES"});
}

void rii1ii(Tables &tables, Output &output, const Filing &filing)
{
    const std::vector<GridColumn> columns{
        {.title = "TOTAL RESERVAS MATEMÁTICAS", .codes = {"2.2.3.1.", "2.2.4.1."}, .label = "(1)"},
        {.title = "RESERVAS A CARGO DEL REASEG./RETROC.", .codes = {"-2.2.3.2.", "-2.2.4.2."}, .label = "(2)"},
        {.title = "RESERVAS MATEMÁTICAS NETAS", .sumOf = {1, -2}, .label = "(3 = 1 - 2)"},
    };
    // The row keeps the address of this look, so it has to outlive the row; being static, it does.
    static constexpr RowLook only{.height = 36, .bold = true};
    // These codes have no {n} in them, unlike those of the other tables, so one row takes the
    // place of the list of branches and no total is needed.
    printGrid(tables, output, filing,
              {.sheet = {.document = "II1ii  - Reservas Matemáticas", .landscape = true},
               .titles = {"II.1.ii - RESERVAS MATEMÁTICAS"},
               .rowTitle = "SECCION",
               .columns = columns,
               .rows = {{.label = "VIDA", .n = "", .look = &only}}});
}

void pii1iiir(Tables &tables, Output &output, const Filing &filing)
{
    printPending(tables, output, filing, rii1iii);
    printPending(tables, output, filing, rii1iii_);
}
