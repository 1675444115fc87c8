// Notes to the financial statements, kept as text with the filing's transfer row.
#include "refdata/refdata.h"
#include "report/report.h"
#include "statements/statements.h"

namespace {

constexpr Face bold{.bold = true};

void drawTitle(Band band, const std::string &company, Date reportDate)
{
    band.box(64, 10, 679, 71);
    band.text(78, 140, 29, "Empresa:");
    band.text(143, 532, 29, company, bold);
    band.text(78, 180, 60, "INFORMACIÓN AL: ");
    band.text(185, 253, 60, reportDate.shown(), bold);
    band.text(214, 461, 103, "Notas a los Estados Contables", {.points = 12, .bold = true}, Align::Centre);
}

} // namespace

void rnotaste(Tables &tables, Output &output, const Filing &filing)
{
    Report report(tables, output,
                  {.document = "Notas a los Estados Contables",
                   .top = 78,
                   .pageLabel = "Pág.",
                   .footerOffset = 37,
                   .footerLeft = 39,
                   .footerRight = 620});
    if (const auto transfer = tables.find(TRANSFER::ibalance, filing)) {
        std::string notes = tables.memo(*transfer, TRANSFER::infnottxt);
        notes.erase(notes.find_last_not_of(" \t\r\n") + 1); // empty lines at the end would make empty pages
        drawTitle(report.band(121), companyName(tables, filing), filing.reportDate);
        constexpr Face face{.points = 10};
        for (const auto &line : linesOf(notes, face, 687 - 71, 87))
            report.band(29).text(71, 687, 18, line, face);
    }
    report.print();
}
