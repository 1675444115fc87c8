// IV.9: premiums, reserves and claims of life insurance by kind of policy, which is chapter 9 of the balance.
#include "filingreport/accountgrid.h"
#include "statreports/statreports.h"

namespace {

constexpr int subjects = 10; // 9.1. to 9.10.

// The second member is the part of the account that replaces {n} in each column; a row without one
// is a heading.
const std::vector<GridRow> rows{
    {"INDIVIDUALES"},
    {"- VIDA", "1.1"},
    {"    Vida", "1.1.1"},
    {"    Muerte", "1.1.2"},
    {"    Mixtos", "1.1.3"},
    {"- OTROS", "1.2"},
    {"TOTAL", "1", 0, &look::subtotal},
    {"GRUPALES"},
    {"- VIDA", "2.1"},
    {"    Vida", "2.1.1"},
    {"    Muerte", "2.1.2"},
    {"    Mixtos", "2.1.3"},
    {"- OTROS", "2.2"},
    {"TOTAL", "2", 0, &look::subtotal},
    {"TOTAL GENERAL", "", 0, &look::total},
};

} // namespace

void piv9(Tables &tables, Output &output, const Filing &filing)
{
    std::vector<GridColumn> columns;
    for (int subject = 1; subject <= subjects; ++subject) {
        // Each subject is a column titled with its account's name in the chart, so a renamed
        // account renames the column. For subject 3 the pattern is 9.3.{n}., and the row "
        // Muerte" under INDIVIDUALES reads 9.3.1.1.2.
        const std::string account = "9." + std::to_string(subject) + ".";
        columns.push_back({accountName(tables, filing, account), {account + "{n}."}});
    }
    printGrid(
        tables, output, filing,
        {.sheet = {.document = "IV9 - Composición Grupo II", .landscape = true},
         .titles =
             {"IV.9 - COMPOSICION DE PRIMAS, RESERVAS TECNICAS Y SINIESTROS PAGADOS DEL GRUPO II - SEGUROS DE VIDA"},
         .columns = columns,
         .rows = rows});
}
