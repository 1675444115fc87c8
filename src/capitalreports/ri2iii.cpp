// I.2.iii: the solvency margin of life insurance with mathematical reserve, from the balance as it stands.
#include "capitalreports/capitalreports.h"

#include "filingreport/filingreport.h"
#include "mincapital/mincapital.h"
#include "report/listing.h"

namespace {

// The common titles span columns 0 to 2 and 3 to 5, so adding or moving a column means changing
// these bounds too.
const Listing capitals{
    .columns = {{.title = "Capitales asegurados", .label = "(a)"},
                {.title = "Reserva matemática totales", .label = "(b)"},
                {.title = "Capitales en riesgo", .label = "(c) = a - b"},
                {.title = "Capitales asegurados", .label = "(d)"},
                {.title = "Reserva matemática", .label = "(e)"},
                {.title = "Capitales en riesgo", .label = "(f) = d - e"}},
    .commonTitles = {{"Seguro directo y reaseguro activo", 0, 2}, {"Reaseguro cedido", 3, 5}},
    .border = 1,
    .ruled = true,
};

// Below them: a quotient, what follows from it, the name of the total and its amount.
const Listing formulas{.columns = {texts("", 110), texts("", 330), texts("", 110, Align::Right), {""}}, .border = 1};

// The rows refer to these looks by address, so they are kept at namespace scope, where they
// outlive the report.
constexpr RowLook amounts{.height = 36, .bold = true};
constexpr RowLook opening{.height = 32, .baseline = 24, .rule = RowLook::Rule::Whole};
constexpr RowLook step{.height = 26, .bold = true, .shade = Shade::Light};

} // namespace

void ri2iii(Tables &tables, Output &output, const Filing &filing)
{
    const auto row = capitalFor(tables, filing, "I.2.iii");
    if (!row)
        return;
    // The stored row only tells whether the company has this branch; the amounts are computed
    // anew. Without the branch the page is still printed, from a default margin.
    const auto life = (*row)[CAPMIN::cmiciavid] == "S" ? ptotal8(tables, filing) : MathematicalReserveMargin();
    const Titles titles{"MARGEN DE SOLVENCIA", "I.2.iii) SEGUROS DE VIDA QUE GENERAN RESERVA MATEMATICA"};

    // The two listings differ in their columns but share one page, so the report is made here,
    // filled twice and printed at the end.
    Report report(tables, output, {.document = "Cuadro I.2.iii", .landscape = true});
    addListing(
        report, capitals, filingHead(tables, filing, titles),
        {{&amounts,
          {life.insured, life.reserve, life.atRisk(), life.cededInsured, life.cededReserve, life.cededAtRisk()}}});
    // The formulas are fixed text, and only the totals carry amounts. With b = 1000 and e = 100, B
    // is 0.9 and TOTAL (6) is 0.04 x 1000 x 0.9 = 36; with e = 300, B is 0.7 and 0.85 takes its
    // place, giving 34. With c = 50000 and f = 40000, C is 0.2, so 0.5 applies and TOTAL (7) is
    // 75. Each total is rounded by itself: 36.004 and 75.004 print as 36.00 and 75.00, but their
    // sum as 111.01.
    printRows(report, formulas,
              {
                  {&opening, {"B = ( b - e ) / b =", "Si B > 0.85 entonces 0.04 * b * B       ="}},
                  {&look::line, {{}, "Si B<= 0.85 entonces 0.04 * b * 0.85 ="}},
                  {&step, {{}, {}, "TOTAL (6)  =", life.total6().rounded(2)}},
                  {&opening, {"C = ( c - f ) / c =", "Si C > 0.5 entonces 0.003 * c * C      ="}},
                  {&look::line, {{}, "Si C <= 0.5 entonces 0.003 * c * 0.5 ="}},
                  {&step, {{}, {}, "TOTAL (7) =", life.total7().rounded(2)}},
                  {&opening, {"Cuantía mínima seguros de vida que generen"}},
                  {&look::line, {"reserva matemática = TOTAL(6) + TOTAL(7) ="}},
                  {&look::total, {{}, {}, "TOTAL (8) =", life.total8().rounded(2)}},
              });
    report.print();
}
