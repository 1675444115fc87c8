// Income statement: the results from January to the report date.
#include "filingreport/statement.h"
#include "statements/statements.h"

namespace {

using namespace rank;
using enum Source::Notes;

// The reserves vary in other accounts since September 2003, the second version.
const std::vector<StatementLine> lines{
    {"RESULTADOS OPERATIVOS", Section, {"4.1."}},
    {"Primas retenidas netas devengadas", Subheading, {"4.1.1."}},
    {"Primas emitidas netas de anulacs.", Item},
    {"directo", SubItem, sumOf("4.1.1.1.1.", "4.1.1.1.2.", "4.1.1.1.7.")},
    {"tomado", SubItem, sumOf("4.1.1.2.1.", "4.1.1.2.2.")},
    {"(-) Primas cedidas en reaseguro netas de anulacs.", Item,
     sumOf("4.1.1.1.3.", "4.1.1.1.4.", "4.1.1.2.3.", "4.1.1.2.4.")},
    {"Variación reserva de riesgos en curso y rva. matemática",
     Item,
     {latest("4.1.1.1.5.", None), summed("4.1.1.1.6.", None), summed("4.1.1.2.5.", None), summed("4.1.1.2.6.", None)},
     Version::First},
    {"Variación reserva de riesgos en curso y rva. matemática", Item,
     sumOf("4.1.1.1.8.", "4.1.1.1.9.", "4.1.1.1.10.", "4.1.1.1.11.", "4.1.1.2.8.", "4.1.1.2.9.", "4.1.1.2.10.",
           "4.1.1.2.11."),
     Version::Second},
    {"(-) Siniestros netos devengados", Subheading, {"4.1.2."}},
    {"Siniestros", Item, sumOf("4.1.2.1.1.", "4.1.2.1.14.", "4.1.2.2.1.")},
    {"Gastos de liquidación", Item, sumOf("4.1.2.1.12.", "4.1.2.2.8.")},
    {"(-) Siniestros recuperados de terceros netos", Item,
     sumOf("4.1.2.1.10.", "4.1.2.1.11.", "4.1.2.1.13.", "4.1.2.1.9.", "4.1.2.2.10.", "4.1.2.2.9.")},
    {"(-) Siniestros recuperados de reaseguradores", Item, sumOf("4.1.2.1.2.", "4.1.2.2.2.")},
    {"(-) Gastos de liquidación recuperados", Item, sumOf("4.1.2.1.8.", "4.1.2.2.18.")},
    {"Variación reserva para siniestros pendientes", Item, sumOf("4.1.2.1.5.", "4.1.2.1.6.", "4.1.2.2.5.")},
    {"(-) Gastos de adquisición netos", Subheading},
    {"Comisiones seg. directo", Item, {latest("4.1.3.1.1.")}},
    {"Comisiones reaseguros activo", Item, {latest("4.1.3.2.1.")}},
    {"Otros gastos de producción", Item, sumOf("4.1.3.1.2.", "4.1.3.2.2.")},
    {"Primas pagadas por reaseguros exceso de pérdida", Item, sumOf("4.1.3.1.8.", "4.1.3.2.8.")},
    {"Participa. utilidades reaseg. aceptado", Item, {latest("4.1.5.")}},
    {"(-) Gastos de producción de cargo del reasegurador", Item, sumOf("4.1.3.1.7.", "4.1.3.2.7.")},
    {"(-) Participac. utilidades reaseg. cedido", Item, {latest("4.1.6.")}},
    {"(-) Gastos de explotación", Subheading},
    {"Retribuciones y cargas sociales", Item, {summed("4.1.3.1.4.", Replace), summed("4.1.3.2.4.", Replace)}},
    {"Otros gastos de explotación", Item, sumOf("4.1.3.1.5.", "4.1.3.2.5.")},
    {"RESULTADOS FINANCIEROS", Section, {"4.2."}},
    {"Resultados por financiación sobre primas", Item, {"4.2.1."}},
    {"(-) Intereses técnicos vida", Item, {"4.2.2."}},
    {"Intereses por depósitos en gtía. netos", Item, {"4.2.3."}},
    {"Rentas por inversiones financieras", Item, {"4.2.4."}},
    {"Rentas por inversiones inmobiliarias", Item, {"4.2.5."}},
    {"Otros resultados financieros", Item, {"4.2.6."}},
    {"RESULTADO POR DESVALORIZACION MONETARIA", Section, {"4.5."}},
    {"Ganancia por desvalorización monetaria", Item, {"4.5.1."}},
    {"Pérdida por desvalorización monetaria", Item, {"4.5.2."}},
    {"RESULTADOS EXTRAORDINARIOS", Section, {"4.6."}},
    {"AJUSTES RESULTADOS DE EJERCICIOS ANTERIORES", Section, {"4.3."}},
    {"RESULTADO ANTES DE TEVU", Result, totalOf("4.1.", "4.2.", "4.3.", "4.5.", "4.6.")},
    {"TEVU", Section, {"4.4."}},
    {"RESULTADO NETO", Result, {"4."}},
};

} // namespace

// Chooses the table's version by report date and hands it to printStatement, which reads the
// balance and draws the page. A "(-)" in a label changes no amount, since figures are taken with
// the sign they have in the balance. The results aren't added up from the lines above them:
// RESULTADO ANTES DE TEVU reads accounts 4.1., 4.2., 4.3., 4.5. and 4.6., and RESULTADO NETO reads
// account 4., so a line added under a section leaves both as they were.
void restadod(Tables &tables, Output &output, const Filing &filing)
{
    // The comparison is strict: 29/9/2003 still gives the first version, 30/9/2003 the second. The
    // two lines for the change in reserves carry the same label but read different accounts, such
    // as 4.1.1.1.5. against 4.1.1.1.8., and their version marks keep them from being printed
    // together.
    const Version version = filing.reportDate < Date(30, 9, 2003) ? Version::First : Version::Second;
    // For a report date in June 2004 this starts with "1/1/2004-", followed by the date as shown()
    // writes it. The first day is fixed text; just its year comes from the filing.
    const std::string period = "1/1/" + std::to_string(filing.reportDate.year()) + "-" + filing.reportDate.shown();
    // versionOf works on a copy, so the shared table stays whole for the next filing, whatever its
    // date. Of the three amount columns, items and sub-items use the first, sections and results
    // the last.
    printStatement(tables, output, filing,
                   {.sheet = {.document = "Estado de Resultados"},
                    .titles = {.dateLabel = "ESTADO DE RESULTADOS - PERIODO  ", .date = period},
                    .schedule = {.columns = 3},
                    .lines = versionOf(lines, version)});
}
