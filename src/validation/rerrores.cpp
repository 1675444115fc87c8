// The printed list of a validation's findings.
#include "refdata/refdata.h"
#include "report/listing.h"
#include "validation/windows.h"

namespace {

const Listing table{
    .columns = {{.title = "Nº", .width = 45, .decimals = 0}, texts("Errores", 653)},
    .headHeight = 150,
    .border = 1,
};
const RowLook firstLine{.height = 20, .baseline = 15};
const RowLook nextLine{.height = 13, .baseline = 8, .withPrevious = true};

} // namespace

void rerrores(Tables &tables, Output &output, const Filing &filing, const std::string &user)
{
    std::vector<ListingRow> rows;
    for (const auto &finding : tables.rows(ERRORES::ierrores, filing, user)) {
        const RowLook *look = &firstLine;
        for (std::string &line : linesOf(finding[ERRORES::ErrMsg], table.face, table.columns[1].width - 10)) {
            rows.push_back({look, {Cell(), std::move(line)}});
            if (std::exchange(look, &nextLine) == &firstLine)
                rows.back().cells[0] = Decimal(finding[ERRORES::ErrId]);
        }
    }

    const Head head{
        {{"Empresa:", companyName(tables, filing)}, {"Fecha de la información:", filing.reportDate.shown()}},
        "ERRORES DE VALIDACIÓN"};
    printListing(tables, output, {.document = "Errores de Validación"}, table, head, rows);
}
