// Liabilities and equity: the right side of the statement of financial position, in two versions by
// report date.
#include "filingreport/statement.h"
#include "statements/statements.h"

namespace {

using namespace rank;

// The equity adjustments have lines in the second version only.
const std::vector<StatementLine> lines{
    {"DEUDAS POR SEGUROS", Heading, {"2.1."}},
    {"Deudas con asegurados", Item, {"2.1.1.", summed("2.1.10.1.")}},
    {"Cuenta Corriente - Coaseguros otorgados", Item, {"2.1.2."}},
    {"Cuenta Corriente - Reaseguros Activos", Item, {"2.1.5."}},
    {"Deudas por reaseguros pasivos", Item, sumOf("2.1.10.2.", "2.1.3.")},
    {"Deudas con intermediarios", Item, {"2.1.4."}},
    {"RESERVAS TECNICAS", Heading, {"2.2."}},
    {"Rvas. técnicas de riesgos en curso Seg. Dir.", Item, {"2.2.1."}},
    {"Rvas. técnicas de riesgo en curso Reas. Act.", Item, {"2.2.2."}},
    {"Rvas. técnicas matemáticas Seg. Dir.", Item, {"2.2.3."}},
    {"Rvas. técnicas matemáticas Reas. Act.", Item, {"2.2.4."}},
    {"Rvas. técnicas para siniestros pend. Seg. Dir.", Item, {"2.2.5."}},
    {"Rvas. técnicas para siniestros pend. Reas. Act. ", Item, {"2.2.6."}},
    {"Rvas. técnicas seguros Colect. de Inv. y Fallec.", Item, {"2.2.10.1."}},
    {"Rvas. técnicas Renta Vitalicia Previsional", Item, {"2.2.10.2."}},
    {"DEUDAS FINANCIERAS", Heading, {"2.3."}},
    {"DEUDAS DIVERSAS", Heading, {"2.4."}},
    {"Cobros anticipados", Item, {"2.4.1."}},
    {"Dividendos a pagar", Item, {"2.4.2."}},
    {"Acreedores por sueldos y jornales", Item, {"2.4.3."}},
    {"Acreedores por cargas sociales", Item, {"2.4.4."}},
    {"Acreedores fiscales", Item, {"2.4.5."}},
    {"Pasivos por impuestos diferidos", Item, {"2.4.7."}},
    {"Otras deudas diversas", Item, {"2.4.9."}},
    {"TOTAL DEL PASIVO", Total, {"2."}},
    {"CAPITAL", Heading, {"3.1."}},
    {"Captal integrado", Item, {"3.1.1."}},
    {"Ajuste por reexpresión", Item, {"3.1.2."}},
    {"Capital suscrito no integrado", Item, {"3.1.3."}},
    {"Suscriptores de acciones", Item, {"3.1.4."}},
    {"APORTES A CAPITALIZAR AJUSTADOS POR INFLACIÓN", Heading, {"3.2."}},
    {"Aportes a capitalizar", Item, {"3.2.1."}},
    {"Ajuste por reexpresión", Item, {"3.2.2."}},
    {"AJUSTES AL PATRIMONIO", Heading, {"3.3."}, Version::Second},
    {"Revaluación de Inversiones", Item, {"3.3.1."}, Version::Second},
    {"Revaluación de Bienes de Uso", Item, {"3.3.2."}, Version::Second},
    {"Ajuste por reexpresión", Item, {"3.3.3."}, Version::Second},
    {"RESERVAS", Heading, {"3.4."}},
    {"Reserva legal", Item, {"3.4.1."}},
    {"Reserva estatutaria", Item, {"3.4.2."}},
    {"Reserva voluntaria", Item, {"3.4.3."}},
    {"Reserva valuación a Fondeo - Régimen Transitorio", Item, {"3.4.5."}},
    {"Ajuste por reexpresión", Item, {"3.4.4."}},
    {"RESULTADOS ACUMULADOS AJUSTADOS POR INFLACION", Heading, {"3.5."}},
    {"Resultados acumulados", Item, {"3.5.1."}},
    {"Ajuste por reexpresión", Item, {"3.5.2."}},
    {"RESULTADO DEL EJERCICIO AJUSTADO POR INFLACION", Heading, {"3.6."}},
    {"TOTAL DEL PATRIMONIO", Total, {"3."}},
    {"TOTAL DEL PASIVO + PATRIMONIO", Total, totalOf("2.", "3.")},
    {"CUENTAS DE ORDEN Y CONTINGENCIA", Heading, {latest("21.1.2."), summed("21.2.2.")}},
};

// Both reports are built here and differ in their document name and lines. The first version drops
// the four lines of AJUSTES AL PATRIMONIO, 3.3. to 3.3.3.; the second keeps the whole table, as no
// line is marked for the first alone. The totals read accounts 2. and 3. themselves, so dropping
// lines changes no total.
Statement liabilities(const char *document, Version version)
{
    // With inForce, balance lines whose account version ended before the report date are passed
    // over, for amounts and notes alike. Order within a line's sources matters too: in "Deudas con
    // asegurados" 2.1.1. comes first because its note replaces what was gathered before, while
    // 2.1.10.1. appends. The other way round, a note of 2.1.1. would wipe out those of 2.1.10.1.
    return {.sheet = {.document = document},
            .titles = {.title = "PASIVO",
                       .undatedWithoutCompany = true,
                       .dateLabel = "ESTADO DE SITUACION PATRIMONIAL AL:"},
            .lines = versionOf(lines, version),
            .inForce = true};
}

} // namespace

// Doesn't look at the report date: the caller has to choose between this and rpasivov. A filing of
// a later date would be printed here without the lines for equity adjustments, and nothing would
// tell.
void rpasivo(Tables &tables, Output &output, const Filing &filing)
{
    printStatement(tables, output, filing, liabilities("Pasivo hasta 31/3/2013", Version::First));
}

// The counterpart for later filings, equally without a check of the date. For an earlier filing it
// would print the 3.3. lines too, with 0 where the balance holds nothing for them.
void rpasivov(Tables &tables, Output &output, const Filing &filing)
{
    printStatement(tables, output, filing, liabilities("PasivoV2 desde junio 2013", Version::Second));
}
