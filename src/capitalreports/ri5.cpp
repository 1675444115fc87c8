// I.5: the items of net equity, the deductions with their lines.
#include "capitalreports/capitalreports.h"

#include "equity/equity.h"
#include "filingreport/filingreport.h"
#include "report/schedule.h"

// Lists the items of net equity as headings with their computed amounts, and closes with the net
// equity itself.
void ri5(Tables &tables, Output &output, const Filing &filing)
{
    std::vector<ScheduleLine> lines;
    for (const auto &item : netEquityItems(tables, filing)) {
        const std::string code = item[PATNETO::PaNCod];
        lines.push_back({item[PATNETO::PaNDes], rank::Heading, pcalcite(tables, filing, code)});
        // Only deductions are broken down, and their lines must follow directly after their
        // heading, since the order of the vector is that of the page.
        if (isDeduction(code))
            for (const auto &line : tables.rows(PATNETO1::ipatnet2, filing, code))
                lines.push_back({line[PATNETO1::PNDDes], rank::Item, line[PATNETO1::PNDImp]});
    }
    // Computed by `pcalcpn`, not added up from the lines above, where a deduction stands both as a
    // heading and in its detail.
    lines.push_back({"Patrimonio Neto", rank::Conclusion, pcalcpn(tables, filing)});
    printSchedule(tables, output, {.document = "I5 - Patrimonio Neto"}, {.columns = 2},
                  filingHead(tables, filing, {"I.5 - Acreditación del Patrimonio Neto"}), lines);
}
