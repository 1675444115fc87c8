// I.2.i and I.2.ii: the steps from premiums and from claims to the solvency margin. The last line of
// each is the stored minimum, for which nothing was rounded on the way: it may differ by a cent from the
// lines above it.
#include "capitalreports/capitalreports.h"

#include "filingreport/filingreport.h"
#include "mincapital/mincapital.h"
#include "report/schedule.h"

namespace {

using namespace rank;
using Lines = std::vector<ScheduleLine>;

constexpr Rank Step{.extraHeight = 3, .shade = Shade::Light, .rule = RowLook::Rule::Whole, .ruleBelow = true};

// What sets the four pages apart: which margin is taken from the row, which function lays out its
// steps and which stored field closes it.
struct MarginPage
{
    std::string table;
    Titles titles;
    SolvencyMargin (*margin)(const Row<CAPMIN> &);
    // Receives the page itself, so that the steps can ask printed() how to add the scale.
    Lines (*steps)(const MarginPage &, const SolvencyMargin &, const Amount &minimum);
    Field<CAPMIN, Decimal> minimum;
    bool addsPrintedParts = true; // of the scale, and not the exact ones

    // Decides whether the total agrees with the lines above it. Parts of 100.004 and 50.004 print
    // as 100.00 and 50.00; added as printed they give 150.00, added exactly 150.01.
    MarginScale printed(const MarginScale &scale) const
    {
        return addsPrintedParts ? MarginScale{scale.first.rounded(2), scale.excess.rounded(2)} : scale;
    }
};

// One of two lines carries what remains of a total after reinsurance.
ScheduleLine retained(bool overHalf, const ClaimSums &reinsurance, const MarginScale &scale, const std::string &total)
{
    // Both lines are printed, and the one whose condition fails shows 0. With X = 1000 and Y =
    // 400, A is 0.6, and a total of 500 leaves 300 on the first line. With Y = 700, A is 0.3, so
    // the floor of 0.5 applies and 250 stands on the second. A of exactly 0.5 belongs to the
    // second line.
    return {(overHalf ? "SI  A > 0.5  entonces A  x  " : "SI  A <= 0.5  entonces 0.5  x  ") + total, Plain,
            reinsurance.retainsOverHalf() == overHalf ? reinsurance.retained(scale.total()).rounded(2) : 0};
}

Lines byPremiums(const MarginPage &page, const SolvencyMargin &margin, const Amount &minimum)
{
    // When the parts are already rounded here, rounding them again below changes nothing; when
    // they are exact, it affects only what is shown.
    const MarginScale scale = page.printed(margin.total1());
    const ClaimSums &claims = margin.reinsurance;
    return {
        {"PRIMAS", Plain, margin.premiums},
        {"HASTA 10 VECES CAP.BASICO UNA RAMA x 0.18", Plain, scale.first.rounded(2)},
        {"EXCESO x 0.16", Plain, scale.excess.rounded(2)},
        {"T O T A L  (1)", Step, scale.total().rounded(2)},
        {.label = "SINIESTROS", .rank = Plain, .value = claims.net, .sign = "X  ="},
        {.label = "SINIESTROS A CARGO DEL REASEG.", .rank = Plain, .value = claims.ceded, .sign = "Y  ="},
        {.label = "",
         .rank = Step,
         .value = Cell(claims.retention().rounded(10)).withDecimals(10),
         .sign = "A  =  (  X  -  Y  )  /  X  ="},
        retained(true, claims, scale, "TOTAL(1)"),
        retained(false, claims, scale, "TOTAL(1)"),
        {"Cuantía mínima en función de primas TOTAL(2)", Conclusion, minimum},
    };
}

// Ends with the same reinsurance step as the page by premiums, applied to TOTAL(4), but does not
// repeat X, Y and A.
Lines byClaims(const MarginPage &page, const SolvencyMargin &margin, const Amount &minimum)
{
    const MarginScale scale = page.printed(margin.total4());
    return {
        {"SINIESTROS", Plain, margin.claims},
        {"RESERVA SIN. PEND. AL FINAL DEL PERIODO", Plain, margin.reserveAtEnd},
        {"RESERVA SIN. PEND. AL COMIENZO DEL PERIODO", Plain, margin.reserveAtStart},
        {"T O T A L  (3)", Step, margin.total3()},
        {"TOTAL (3)  /  3  =", Plain, margin.yearlyClaims().rounded(2)},
        {"HASTA 7 VECES CAP. BASICO 1 RAMA  X  0.26", Plain, scale.first.rounded(2)},
        {"EXCESO  X  0,23", Plain, scale.excess.rounded(2)},
        {"T O T A L  (4)", Step, scale.total().rounded(2)},
        retained(true, margin.reinsurance, scale, "TOTAL(4)"),
        retained(false, margin.reinsurance, scale, "TOTAL(4)"),
        {"Cuantía mínima en función de siniestros TOTAL(5)", Conclusion, minimum},
    };
}

void print(Tables &tables, Output &output, const Filing &filing, const MarginPage &page)
{
    // Without a stored row nothing is printed, as capitalFor() has already told the user.
    if (const auto row = capitalFor(tables, filing, page.table))
        printSchedule(tables, output, {.document = "Cuadro " + page.table}, {}, filingHead(tables, filing, page.titles),
                      page.steps(page, page.margin(*row), (*row)[page.minimum]));
}

constexpr char lifeTitle[] = "MARGEN DE SOLVENCIA  -  SEGUROS DE VIDA QUE NO GENERAN RESERVAS MATEMATICAS";

} // namespace

void ri2i1(Tables &tables, Output &output, const Filing &filing)
{
    const Titles titles{"MARGEN DE SOLVENCIA - SEGUROS GENERALES", "I.2.i.1) Monto en función de primas"};
    // The fields follow the numbers of the totals: cmit2 closes the pages by premiums as TOTAL(2),
    // cmit5 those by claims as TOTAL(5). The ending g1 goes with generalMargin and g2 with
    // lifeMargin; a mixed pair would close a page with a minimum that its steps do not lead to.
    print(tables, output, filing, {"I.2.i.1", titles, generalMargin, byPremiums, CAPMIN::cmit2g1});
}

void ri2i2(Tables &tables, Output &output, const Filing &filing)
{
    const Titles titles{"MARGEN DE SOLVENCIA  -  SEGUROS GENERALES", "I.2.i.2)  Monto en función de siniestros"};
    // The only page that adds the exact parts, so its TOTAL (4) may be a cent away from the sum of
    // the two printed lines.
    print(tables, output, filing,
          {.table = "I.2.i.2",
           .titles = titles,
           .margin = generalMargin,
           .steps = byClaims,
           .minimum = CAPMIN::cmit5g1,
           .addsPrintedParts = false});
}

void ri2ii1(Tables &tables, Output &output, const Filing &filing)
{
    const Titles titles{lifeTitle, "I.2.ii.1)  Monto en función de primas"};
    print(tables, output, filing, {"I.2.ii.1", titles, lifeMargin, byPremiums, CAPMIN::cmit2g2});
}

void ri2ii2(Tables &tables, Output &output, const Filing &filing)
{
    const Titles titles{lifeTitle, "I.2.ii.2)  Monto en función de siniestros"};
    print(tables, output, filing, {"I.2.ii.2", titles, lifeMargin, byClaims, CAPMIN::cmit5g2});
}
