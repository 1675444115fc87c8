// The analytic balance as a list: code, name and amount of each account that the filing holds.
#include "report/listing.h"
#include "statements/statements.h"
#include "tables/text.h"

#include <map>

namespace {

// Prints the accounts of one chapter of a filing as a list. rbalance settles the chapter's prefix
// and reads the company, rowsOf joins the filing's amounts to the chart of accounts, and drawHead
// draws the head through a callback given to addListing. The column widths set here also place the
// texts of the head.
const Listing table{.columns = {texts("Nivel", 130), texts("Descripción", 446), {"Importe ", 122}}};
const RowLook line{.height = 15, .baseline = 12};

std::vector<ListingRow> rowsOf(Tables &tables, const Filing &filing, const std::string &chapter)
{
    // Keyed by code and date, since the chart may hold one code with several dates. Were two rows
    // to share both, the later amount would replace the earlier.
    std::map<std::pair<std::string, Date>, Amount> amounts;
    for (const auto &account : tables.rows(BALANCE::ibalanc2, filing, Beginning{chapter}))
        amounts[{account[BALANCE::ImpCtaCod], account[BALANCE::ImpCtaFecD]}] = account[BALANCE::impperact];

    std::vector<ListingRow> rows;
    // The chart sets the order of the list. An amount whose code and date it lacks is not shown,
    // nor is an account without an amount in the filing.
    for (const auto &account : tables.rows(PLANCTA::uplancta)) {
        const std::string code = account[PLANCTA::basctacod];
        if (const auto amount = amounts.find({code, account[PLANCTA::basctafecd]}); amount != amounts.end())
            rows.push_back({&line, {code, account[PLANCTA::basctades], amount->second}});
    }
    return rows;
}

void drawHead(Band &band, const Report &report, std::string_view title, std::string_view company,
              std::string_view reportDate)
{
    constexpr Face bold{.bold = true};
    const int left = report.margins().left + 5; // where the texts of the rows begin
    const int right = report.margins().right - 5;
    // Lines the values up with the second column, 130 to the right of the labels.
    const int second = left + table.columns[0].width;

    const std::pair<std::string, std::string> issue[]{
        {"Fecha:", report.date()}, {"Hora:", report.time()}, {"Página:", std::to_string(report.pageNumber())}};
    for (int baseline = 46; const auto &[label, value] : issue) {
        band.text(right - 100, right - 55, baseline, label);
        band.text(right - 55, right, baseline, value, bold, Align::Right);
        baseline += 13;
    }
    band.text(left, right, 86, title, {.points = 11, .bold = true}, Align::Centre);
    band.text(left, second, 108, "Empresa:");
    band.text(second, right, 108, company, bold);
    band.text(left, second, 123, "Fecha de la Informacion");
    band.text(second, right, 123, reportDate, bold);
}

} // namespace

void rbalance(Tables &tables, Output &output, const Filing &filing, std::string_view chapter, std::string_view title)
{
    std::string beginning(trimmed(chapter));
    // With the point, chapter 1 becomes 1., which codes such as 11. do not begin with; an empty
    // chapter gets none.
    if (!beginning.empty() && !beginning.ends_with('.'))
        beginning += '.';

    Report report(tables, output,
                  {.document = "Reporte Balance", .form = "", .lineHeight = 15, .issued = false, .pageLabel = ""});
    const auto rows = rowsOf(tables, filing, beginning);
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    // An unknown company leaves name and date blank, but the rows are still listed.
    const std::string name = company ? (*company)[EMPRESAS::empnomlar] : "";
    const std::string date = company ? filing.reportDate.shown() : "";
    // The callback refers to locals of this function, so the report has to be printed before it
    // returns.
    addListing(
        report, table, 133, [&](Band &band) { drawHead(band, report, title, name, date); }, rows);
    report.print();
}
