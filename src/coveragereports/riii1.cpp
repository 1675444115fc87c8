// III.1: the investments that are applied to cover the obligations and the minimum capital.
#include "coveragereports/coveragereports.h"

#include "diversification/cover.h"
#include "filingreport/filingreport.h"
#include "report/listing.h"

namespace {

// Prints a balance that sets each obligation against the assets that cover it, with a partial and
// a final balance per line. The obligations are read first, the asset totals are made from them,
// and coverBalance combines both; the helpers here only lay out its results and compute no amount.
// Each row must fill the six columns below, either with six cells or with one that spans them. The
// column widths add up to 250 + 360 + 4 x 112 = 1058, which is why the sheet is landscape.
const Listing table{.columns = {texts("CONCEPTOS A CUBRIR", 250),
                                {"IMPORTE A", 112},
                                texts("ACTIVOS", 360),
                                {"IMPORTE B", 112},
                                {"SALDO PARCIAL B-A", 112},
                                {"SALDO FINAL", 112}},
                    .border = 1,
                    .ruled = true};

constexpr RowLook section{.height = 21, .bold = true, .shade = Shade::Light, .rule = RowLook::Rule::Whole};
constexpr RowLook ruledLine{.height = 22, .rule = RowLook::Rule::Whole};

Cell figure(const Amount &amount)
{
    return Cell(amount).inBold();
}

// The span of 6 equals the number of columns in the table, so it has to change with them.
ListingRow heading(const char *text)
{
    return {&section, {Cell(text).spanning(6)}};
}

// Cells follow the column order: what is owed (A), what covers it (B), then B-A and the final
// balance. Both balances come ready from the Cover. The assets text is a std::string because one
// of the captions is built at run time from the report date.
ListingRow line(const char *owed, const std::string &assets, const Cover &cover)
{
    return {&ruledLine,
            {owed, figure(cover.owed), assets, figure(cover.assets), figure(cover.partial), figure(cover.final)}};
}

// The three empty cells keep the balances under their own columns, as a surplus has no amounts A
// and B to show. With withPartial false the fifth cell is blank too, but still present, so that
// the final balance stays in the sixth.
ListingRow surplus(const char *caption, const Cover &cover, bool withPartial = true)
{
    return {&ruledLine, {caption, {}, {}, {}, withPartial ? figure(cover.partial) : Cell(), figure(cover.final)}};
}

// The two date tests are independent of each other. The first changes the wording on 30/09/2011
// itself: a report at 30/06/2011 says "+ DPF 360", one at 30/09/2011 says "+ Val. Inmob.". The
// second adds a further line of text up to and including foreignTypedUpTo.
std::string assetsForReserve(Date reportDate)
{
    return std::string("Adelantos a tenedores de pólizas ") +
           (reportDate < Date(30, 9, 2011) ? "+ DPF 360" : "+ Val. Inmob.") +
           (reportDate <= foreignTypedUpTo ? "\n+ valores extranjeros" : "");
}

// The report date affects one caption only, that of the mathematical reserve. The previsional
// cover and the remaining capital each serve two rows, their own line and the surplus that closes
// their section, while the non-previsional surplus has a Cover of its own.
std::vector<ListingRow> rowsOf(const CoverBalance &is, Date reportDate)
{
    return {
        heading("1. COBERTURA NO PREVISIONAL"),
        line("Reserva de riesgos en curso\nde seguro directo  (RRCsd)",
             "Créditos no vencidos otorgados a los asegurados, por primas\nno devengadas, provenientes de contratos de "
             "seguro\ncon cláusula de resolución por no pago de prima",
             is.unexpiredRisks),
        line(
            "Reserva para siniestros pendientes\nde seguro directo (RSPsd)",
            "Siniestros a cobrar no vencidos producto de cesiones\nefectuadas a los reaseguradores + créd. a recuperar "
            "de otras \nentidades aseguradoras fehacientemente confirmados",
            is.pendingClaims),
        line("Prima neta de comisiones no devengada\ny no vencida a pagar por reaseguros pasivos\n(PNCNDNVRP)",
             "Activos remanentes de cobertura de RRCsd y RSPsd", is.cededPremiums),
        line("Reserva matemática seguros directos y\nreaseguros activos (RM)", assetsForReserve(reportDate),
             is.mathematical),
        line("Reserva de riesgos en curso\nde reaseguro activo (RRCra)",
             "Créditos no vencidos otorgados a las entidades cedentes\npor primas no devengadas en virtud de contratos "
             "de RA",
             is.acceptedRisks),
        line("Reserva para siniestros pendientes\nde reaseguro activo (RSPra)",
             "Créditos no vencidos otorgados a las entidades cedentes\npor primas devengadas en virtud de contratos de "
             "RA",
             is.acceptedClaims),
        line("Resto de Obligaciones No Previsionales", "Activos sin restricciones de cobertura", is.others),
        surplus("Superávit cobertura no previsional", is.nonPrevisionalSurplus),
        heading("2. COBERTURA PREVISIONAL"),
        line("Obligaciones previsionales", "Activos para cobertura previsional", is.previsional),
        surplus("Superávit cobertura previsional", is.previsional),
        heading("3. COBERTURA DE CAPITAL MINIMO"),
        line("Capital mínimo", "Inversiones aplicables exclusivamente a la cobertura\nde capital mínimo",
             is.minimumCapital),
        line("Resto de capital mínimo", "Activos remanentes sin restricciones de la cobertura\nno previsional",
             is.remainingCapital),
        surplus("Superávit de capital mínimo", is.remainingCapital, false),
    };
}

} // namespace

void riii1(Tables &tables, Output &output, const Filing &filing)
{
    tables.progress().say("Aguarde por favor, obteniendo los importes para armar el cuadro...");
    // The obligations come first because both the asset totals and the balance are worked out from
    // them.
    const Obligations owed = obligationsOf(tables, filing);
    const ColumnTotals assets = storeTotals(tables, filing, owed);
    // A minimum capital of zero is taken as not yet calculated. The exception leaves before
    // anything is printed, though storeTotals has already run by then.
    if (owed.minimumCapital.isZero())
        throw OutputError("Debe calcular el Capital Mínimo para poder emitir este reporte");
    const CoverBalance balance = coverBalance(owed, assets);
    const Head head = filingHead(tables, filing,
                                 {"III.1) INVERSIONES APLICADAS A LA COBERTURA DE OBLIGACIONES NO PREVISIONALES, "
                                  "OBLIGACIONES PREVISIONALES Y CAPITAL MINIMO"});
    printListing(tables, output, {.document = "Cuadro III.1", .landscape = true}, table, head,
                 rowsOf(balance, filing.reportDate));
}
