// Notes to the financial statements, kept as text with the filing's transfer row.
#include "refdata/refdata.h"
#include "report/report.h"
#include "statements/statements.h"

namespace {

constexpr Face bold{.bold = true};
constexpr Margins margins = marginsOf(false);

// Draws the frame with company and date, and the heading below it; the lowest baseline, 103, has
// to stay within the band of 121 that the caller reserves.
void drawTitle(Band band, const std::string &company, Date reportDate)
{
    band.box(margins.left, 10, margins.right, 71);
    band.text(84, 140, 29, "Empresa:");
    band.text(143, margins.right - 12, 29, company, bold);
    band.text(84, 190, 60, "INFORMACIÓN AL: ");
    band.text(191, 259, 60, reportDate.shown(), bold);
    band.text(margins.left, margins.right, 103, "Notas a los Estados Contables", {.points = 12, .bold = true},
              Align::Centre);
}

} // namespace

void rnotaste(Tables &tables, Output &output, const Filing &filing)
{
    Report report(tables, output,
                  {.document = "Notas a los Estados Contables", .top = 78, .pageLabel = "Pág.", .footerOffset = 37});
    // Without a transfer row the report is printed with neither title nor notes.
    if (const auto transfer = tables.find(TRANSFER::ibalance, filing)) {
        std::string notes = tables.memo(*transfer, TRANSFER::infnottxt);
        // For notes of nothing but blanks the search gives npos, and npos + 1 wraps to 0, so the
        // whole text is erased.
        notes.erase(notes.find_last_not_of(" \t\r\n") + 1); // empty lines at the end would make empty pages
        drawTitle(report.band(121), companyName(tables, filing), filing.reportDate);
        constexpr Face face{.points = 10};
        // The text is broken at the same width and in the same face as it is drawn, so the two
        // must change together.
        for (const auto &line : linesOf(notes, face, margins.right - margins.left, 87))
            report.band(29).text(margins.left, margins.right, 18, line, face);
    }
    report.print();
}
