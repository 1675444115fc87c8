// The printed list of a validation's findings.
#include "report/listing.h"
#include "validation/windows.h"

namespace {

constexpr int headingHeight = 130;

const Listing table{
    .columns = {{.width = 45, .decimals = 0}, {.width = 645, .align = Align::Left}},
    .titles = {{"Nº", 0}, {"Errores", 1}},
    .titlesHeight = 24,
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

    Report report(tables, output, {.document = "Errores de Validación"});
    const int left = (report.width() - table.width()) / 2;
    report.heading(headingHeight, [&, company = companyName(tables, filing)](Band &band) {
        drawHeading(band, left, 40, left + table.width(),
                    {{"Empresa:", company}, {"Fecha de la información:", filing.reportDate.shown()}});
        table.drawTitles(band, left, headingHeight);
    });
    printRows(report, table, rows);
    report.print();
}
