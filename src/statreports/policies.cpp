// IV.6 and IV.7: how the number of policies moved. The balance keeps them as the amounts of its
// chapters 6 and 7, those that left the portfolio below zero.
#include "filingreport/accountgrid.h"
#include "statreports/statreports.h"

namespace {

// The chapter must end in a point, as "6." does, to give 6.1.{n}. A leading minus turns the sign
// of the two columns that the balance keeps below zero, so they print as positive counts and the
// closing column has to subtract them. With 100 policies at the start, 20 new, and -5 and -3 in
// the balance, the report shows 5 and 3, and 100 + 20 - 5 - 3 = 112 at the close.
std::vector<GridColumn> movements(const std::string &chapter, const char *atStart)
{
    return {{atStart, {chapter + "1.{n}."}},
            {"NUMERO DE POLIZAS DE LA NUEVA PRODUCCION", {chapter + "2.{n}."}},
            {"POLIZAS ANULADAS", {"-" + chapter + "3.{n}."}},
            {"NUMERO DE POLIZAS EXTINGUIDAS", {"-" + chapter + "4.{n}."}},
            {.title = "EN CARTERA AL CIERRE DEL PERIODO", .sumOf = {1, 2, -3, -4}}};
}

// The third member is the indent. The subtotals read accounts of their own, 1 and 2, so a row
// added here doesn't change them.
const std::vector<GridRow> lifeRows{
    {"INDIVIDUALES"},
    {"- VIDA", "1.1", 1},
    {"Vida", "1.1.1", 3},
    {"Muerte", "1.1.2", 3},
    {"Mixto", "1.1.3", 3},
    {"- OTROS", "1.2", 1},
    {"- RENTA PREVISIONAL", "1.3", 1},
    {"TOTAL INDIVIDUALES", "1", 0, &look::subtotal},
    {"GRUPALES"},
    {"- VIDA", "2.1", 1},
    {"Vida", "2.1.1", 3},
    {"Muerte", "2.1.2", 3},
    {"Mixto", "2.1.3", 3},
    {"- OTROS", "2.2", 1},
    {"- COLECTIVO PREVISIONAL", "2.3", 1},
    {"TOTAL GRUPALES", "2", 0, &look::subtotal},
    {"TOTAL GENERAL", "", 0, &look::total},
};

} // namespace

void riv6(Tables &tables, Output &output, const Filing &filing)
{
    // The general branches are read from the tables at each printing and bring no total row, hence
    // the total asked for below.
    const std::vector<GridRow> branches = branchRows(tables, generalBranch);
    printGrid(tables, output, filing,
              {.sheet = {.document = "IV6 - Detalle Pólizas Grupo I", .landscape = true},
               .titles = {.title = "IV.6 - DETALLE DEL NUMERO DE POLIZAS DEL GRUPO I POR RAMAS",
                          .undatedWithoutCompany = true},
               .rowTitle = "SEGUROS GENERALES",
               .columns = movements("6.", "EN CARTERA AL COMIENZO DEL EJERCICIO"),
               .decimals = 0,
               .rows = branches,
               .total = "TOTALES"});
}

void riv7(Tables &tables, Output &output, const Filing &filing)
{
    // No total is asked for here, since lifeRows ends with its own.
    printGrid(tables, output, filing,
              {.sheet = {.document = "IV7 - Detalle Polizas Grupo II", .landscape = true},
               .titles = {.title = "IV.7 - DETALLE DEL NUMERO DE POLIZAS DEL GRUPO II POR RAMAS",
                          .undatedWithoutCompany = true},
               .columns = movements("7.", "EN CARTERA AL INICIO DEL EJERCICIO"),
               .decimals = 0,
               .rows = lifeRows});
}
