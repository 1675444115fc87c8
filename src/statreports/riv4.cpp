// IV.4: a month's available funds against what has to be paid, and its lawsuits.
#include "claimschedules/coverage.h"
#include "filingreport/filingreport.h"
#include "report/schedule.h"
#include "statreports/statreports.h"

namespace {

// Whatever is neither an item nor a total, headings included, is shown as a section.
Rank rankOf(const CoverageLine &line)
{
    if (line.rank == CoverageLine::Item)
        return rank::Item;
    return line.rank == CoverageLine::Total ? rank::Total : rank::Section;
}

std::vector<ScheduleLine> linesOf(const Row<ESTCOB> &month)
{
    std::vector<ScheduleLine> lines;
    // The order of the parts is the order on paper. The flag marks the lawsuits, which are counted
    // and so shown without decimals.
    for (const auto &[part, counts] :
         {std::pair(availableLines(), false), {payableLines(), false}, {lawsuitLines(), true}})
        for (const CoverageLine &line : part) {
            lines.push_back({line.label, rankOf(line)});
            // A heading has no amount to ask for, so its value stays unset.
            if (line.rank != CoverageLine::Heading)
                lines.back().value = counts ? Cell(line.of(month).stored(0)) : Cell(line.of(month));
        }
    return lines;
}

} // namespace

void riv4(Tables &tables, Output &output, const Filing &filing, Date month)
{
    // A month that isn't stored still prints, with its head and date but without lines.
    const auto stored = tables.find(ESTCOB::iestcob, filing, month);
    const Titles titles{.title = "IV. 4 -  ESTADO DE COBERTURA DE COMPROMISOS EXIGIBLES  Y ACREEDORES POR SINIESTROS"
                                 "                LIQUIDADOS A  PAGAR",
                        .date = month.shown()};
    printSchedule(tables, output, {.document = "IV4 - Estado de Cobertura"},
                  {.titles = {"C O N C E P T O S", "I M P O R T E S"}}, filingHead(tables, filing, titles),
                  stored ? linesOf(*stored) : std::vector<ScheduleLine>());
}

// Gives the schedule the same parameters as the other reports, with the filing's report date for
// the month.
void riv4AtReportDate(Tables &tables, Output &output, const Filing &filing)
{
    riv4(tables, output, filing, filing.reportDate);
}
