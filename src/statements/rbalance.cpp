// The analytic balance as a list: code, name and amount of each account that the filing holds.
#include "report/listing.h"
#include "statements/statements.h"
#include "tables/text.h"

#include <map>

namespace {

const Listing table{
    .columns = {{.width = 130, .align = Align::Left}, {.width = 446, .align = Align::Left}, {122}},
    .titles = {{"Nivel", 0}, {"Descripción", 1}, {"Importe ", 2}},
    .titlesHeight = 20,
};
const RowLook line{.height = 15, .baseline = 11};

std::vector<ListingRow> rowsOf(Tables &tables, const Filing &filing, const std::string &chapter)
{
    std::map<std::pair<std::string, Date>, Amount> amounts;
    for (const auto &account : tables.rows(BALANCE::ibalanc2, filing, Beginning{chapter}))
        amounts[{account[BALANCE::ImpCtaCod], account[BALANCE::ImpCtaFecD]}] = account[BALANCE::impperact];

    std::vector<ListingRow> rows;
    for (const auto &account : tables.rows(PLANCTA::uplancta)) {
        const std::string code = account[PLANCTA::basctacod];
        if (const auto amount = amounts.find({code, account[PLANCTA::basctafecd]}); amount != amounts.end())
            rows.push_back({&line, {code, account[PLANCTA::basctades], amount->second}});
    }
    return rows;
}

} // namespace

void rbalance(Tables &tables, Output &output, const Filing &filing, std::string_view chapter, std::string_view title)
{
    std::string beginning(trimmed(chapter));
    if (!beginning.empty() && !beginning.ends_with('.'))
        beginning += '.';

    Report report(tables, output,
                  {.document = "Reporte Balance", .form = "", .lineHeight = 15, .issued = false, .pageLabel = ""});
    const auto rows = rowsOf(tables, filing, beginning);
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    const int left = table.left(report);
    const int right = left + table.width();
    report.heading(155, [&](Band &band) {
        constexpr Face bold{.bold = true};
        const std::pair<std::string, std::string> issue[]{
            {"Fecha:", report.date()}, {"Hora:", report.time()}, {"Página:", std::to_string(report.pageNumber())}};
        for (int baseline = 40; const auto &[label, value] : issue) {
            band.text(right - 110, right - 60, baseline, label);
            band.text(right - 60, right, baseline, value, bold, Align::Right);
            baseline += 15;
        }
        band.text(left, right, 92, title, {.points = 11, .bold = true}, Align::Centre);
        band.text(left, left + 130, 112, "Empresa:");
        band.text(left + 130, right, 112, company ? (*company)[EMPRESAS::empnomlar] : "", bold);
        band.text(left, left + 130, 127, "Fecha de la Informacion");
        band.text(left + 130, right, 127, company ? filing.reportDate.shown() : "", bold);
        table.drawTitles(band, left, 153);
        band.rule(left, 152, right, 152);
    });
    printRows(report, table, rows);
    report.print();
}
