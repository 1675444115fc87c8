// I.1: the minimum capital of the two groups, and whether net equity reaches it.
#include "capitalreports/capitalreports.h"

#include "equity/equity.h"
#include "filingreport/filingreport.h"
#include "mincapital/mincapital.h"
#include "report/schedule.h"

namespace {

// The further an amount stands to the right, the more it sums up.
constexpr Rank Caption{.bold = true,
                       .column = 3,
                       .extraHeight = 3,
                       .shade = Shade::Light,
                       .rule = RowLook::Rule::Whole,
                       .ruleBelow = true};
constexpr Rank Figure{.indent = 1, .column = 3};
constexpr Rank Basis{.indent = 2, .column = 1};
constexpr Rank Class{.indent = 2, .column = 2};
// One column to the left of Basis, because in group II the class total stands between the bases
// and the margin.
constexpr Rank BasisOfClass{.indent = 3, .column = 0};
constexpr Rank Minimum{.indent = 1, .column = 4, .extraHeight = 3};

} // namespace

void ri1(Tables &tables, Output &output, const Filing &filing)
{
    using M = CAPMIN;
    const auto stored = capitalFor(tables, filing, "I.1");
    if (!stored)
        return;
    const Row<M> &row = *stored;
    const bool reinsurer = isReinsurer(tables, filing);
    // The larger of the amounts by premiums and by claims counts, not their sum: 300 and 450 give
    // 450. With 200 for the insurance that has a mathematical reserve, the margin of group II is
    // 650.
    const Amount withoutReserve = std::max(row[M::cmit2g2], row[M::cmit5g2]);
    // Computed now, while the minimum comes from the stored row; that row must be up to date for
    // the two to be comparable.
    const Amount equity = pcalcpn(tables, filing);
    // Equity of 900 against a minimum of 1000 gives -100, printed with its sign as DEFICIT.
    // Exactly 0 counts as SUPERAVIT.
    const Amount surplus = equity - row[M::cmicapmin];
    // Leaves the cell blank rather than showing 0 where a line does not apply. A reinsurer gets
    // the basic capital for active reinsurance and no minimum for either group; other companies
    // get the reverse.
    const auto onlyIf = [&](bool applies, const auto &field) { return applies ? Cell(row[field]) : Cell(); };

    const std::vector<ScheduleLine> lines{
        {"G R U P O    I", Caption},
        {"I )  CAPITAL BASICO DEL GRUPO I", Figure, row[M::cmicbasg1]},
        {"II)  MARGEN DE SOLVENCIA DEL GRUPO I", Figure, std::max(row[M::cmit2g1], row[M::cmit5g1])},
        {"1)  Monto en función de primas", Basis, row[M::cmit2g1]},
        {"2)  Monto en función de siniestros", Basis, row[M::cmit5g1]},
        {"III)  CAPITAL MINIMO DEL GRUPO I", Minimum, onlyIf(!reinsurer, M::cmig1)},
        {"G R U P O    I I", Caption},
        {"I )  CAPITAL BASICO DEL GRUPO II", Figure, row[M::cmicbasg2]},
        {"II)  MARGEN DE SOLVENCIA DEL GRUPO II", Figure, withoutReserve + row[M::cmitot8]},
        {"A)  SEGUROS DE VIDA QUE NO GENERAN RESERVA MATEM.", Class, withoutReserve},
        {"1)  Monto en función de primas", BasisOfClass, row[M::cmit2g2]},
        {"2)  Monto en función de siniestros", BasisOfClass, row[M::cmit5g2]},
        {"B)  SEGUROS DE VIDA QUE GENERAN RESERVA MATEMATICA", Class, row[M::cmitot8]},
        {"III)  CAPITAL MINIMO DEL GRUPO II", Minimum, onlyIf(!reinsurer, M::cmig2)},
        {"CAPITAL BASICO REASEGUROS ACTIVOS", Caption, onlyIf(reinsurer, M::cmicbasra)},
        {"ACREDITACION DEL CAPITAL MINIMO", Caption},
        {"CAPITAL MINIMO TOTAL", Minimum, row[M::cmicapmin]},
        {"PATRIMONIO NETO", Minimum, equity},
        {surplus < 0 ? "DEFICIT" : "SUPERAVIT", rank::Conclusion, surplus},
    };
    const Titles titles{"CAPITULO I - C A P I T A L    M I N I M O",
                        "I.1)  DETERMINACION Y ACREDITACION DEL CAPITAL MINIMO"};
    printSchedule(tables, output, {.document = "Cuadro I.1"}, {.columns = 5}, filingHead(tables, filing, titles),
                  lines);
}
