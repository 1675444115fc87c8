// The printed list of a validation's findings.
#include "filingreport/filingreport.h"
#include "report/listing.h"
#include "validation/windows.h"

namespace {

// Prints the findings stored for a filing and user as a bordered table of number and text:
// rerrores makes one row of each record in the order of ierrores, then hands the rows and the
// filing's head to printListing.
const Listing table{
    .columns = {{.title = "Nº", .width = 45, .decimals = 0}, texts("Errores", 653)},
    .border = 1,
};

} // namespace

void rerrores(Tables &tables, Output &output, const Filing &filing, const std::string &user)
{
    std::vector<ListingRow> rows;
    for (const auto &finding : tables.rows(ERRORES::ierrores, filing, user))
        rows.push_back({&look::line, {Decimal(finding[ERRORES::ErrId]), finding[ERRORES::ErrMsg]}});
    const Head head =
        filingHead(tables, filing, {.title = "ERRORES DE VALIDACIÓN", .dateLabel = "Fecha de la información:"});
    printListing(tables, output, {.document = "Errores de Validación"}, table, head, rows);
}
