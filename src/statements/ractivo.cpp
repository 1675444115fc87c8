// Assets: the left side of the statement of financial position, in two versions by report date.
#include "filingreport/statement.h"
#include "statements/statements.h"

namespace {

using namespace rank;

// Some accounts have a line in one version only.
const std::vector<StatementLine> lines{
    {"DISPONIBLIDADES", Heading, {"1.1."}},
    {"Caja", Item, {"1.1.1."}},
    {"Bancos Cuenta Corriente", Item, {"1.1.2."}, Version::First},
    {"Bancos Caja de Ahorro ", Item, {"1.1.3."}, Version::First},
    {"INVERSIONES EN ACTIVOS FINANCIEROS", Heading, {"1.2."}},
    {"Valores Públicos emitidos por el Estado Valdoriano", Item, {"1.2.1."}},
    {"Valores emitidos por empresas valdorianas", Item, {"1.2.2."}},
    {"Valores extranjeros", Item, {"1.2.3."}},
    {"Valores en Instituciones de Intermediación Financiera", Item, {"1.2.4."}},
    {"Préstamos sobre pólizas de vida", Item, {"1.2.5."}},
    {"Cuotapartes de Fondos de Inversión", Item, {"1.2.6."}},
    {"Valores emitidos por el Bco. Hipot. del Valdoria", Item, {"1.2.7."}},
    {"Instrumentos financieros emitidos por inst. valdorianas ", Item, {"1.2.8."}, Version::Second},
    {"Otras inversiones", Item, {"1.2.9."}},
    {"Inversiones en Activos Financ. - Seg. Prev.", Item, {"1.2.10."}},
    {"CREDITOS DE SEGUROS", Heading, {"1.3."}},
    {"Deudores por primas - Seguros no Prev.", Item, {"1.3.1."}},
    {"Previsión para incobrabilidad primas Seg. no Prev.", Item, {"1.3.9."}},
    {"Cuenta Corriente - Coaseguros Recibidos", Item, {"1.3.2."}},
    {"Cuente Corriente - Reaseguros Activos", Item, {"1.3.3."}},
    {"Créditos por reaseguros pasivos Seg. no Prev.", Item, {"1.3.4."}},
    {"Créditos por siniestros a recuperar", Item, {"1.3.5."}},
    {"Créditos con emisores de tarjetas de crédito", Item, {"1.3.8."}, Version::Second},
    {"Deudores por primas - Seg. Prev.", Item, {"1.3.10."}},
    {"Previsión para incobrabilidad primas Seg. Prev.", Item, {"1.3.11."}},
    {"Créditos por reaseguros pasivos Seg. Prev.", Item, {"1.3.7."}},
    {"OTROS CREDITOS", Heading, {"1.4."}},
    {"Casa Matriz Cuenta Corriente", Item, {"1.4.1."}},
    {"Empresas controlantes, controladas, vinculadas", Item, {"1.4.2."}},
    {"Pagos adelantados", Item, {"1.4.3."}},
    {"DGI - I.V.A. saldo a favor", Item, {"1.4.5."}},
    {"Varios", Item, {"1.4.8."}},
    {"Previsión para incobrabilidad otros créditos", Item, {"1.4.9."}},
    {"Activos por impuestos diferidos", Item, {"1.4.10."}},
    {"RECUPEROS Y SALVATAJES", Heading, {"1.5."}},
    {"Recuperos y salvatajes", Item, {"1.5.1."}},
    {"Previsión por recuperos y salvatajes", Item, {"1.5.9."}},
    {"INVERSIONES INMOBILIARIAS", Heading, {"1.6."}},
    {"Valores inmobiliarios", Item, {"1.6.1."}},
    {"Amortización acumulada valores inmobiliarios", Item, {"1.6.2."}},
    {"Rentas a cobrar valores inmobiliarios", Item, {"1.6.3."}},
    {"BIENES DE USO", Heading, {"1.7."}},
    {"Inmuebles asiento de la empresa", Item, {"1.7.1."}},
    {"Muebles y útiles", Item, {"1.7.2."}},
    {"Vehículos", Item, {"1.7.3."}},
    {"Equipos de computación", Item, {"1.7.4."}},
    {"Otros", Item, {"1.7.9."}},
    {"INTANGIBLES", Heading, {"1.8."}},
    {"TOTAL DEL ACTIVO", Total, {"1."}},
    {"CUENTAS DE ORDEN Y CONTINGENCIA", Heading, sumOf("21.1.1.", "21.2.1.")},
};

// Prints the asset lines of one version as a statement. Both versions share the list, the title
// and the date label; the document name and the choice of lines are what differs. The report date
// is not looked at here, so the caller settles which version suits the filing by calling ractivo
// or ractivov.
void printAssets(Tables &tables, Output &output, const Filing &filing, const char *document, Version version)
{
    // One sheet for both ways out, so a report without a statement goes out under the same
    // document name and settings as a full one.
    const Sheet sheet{.document = document, .formInPreview = false};
    // Looked up by entity type and company, not by report date. When the company is not on file, a
    // report to which nothing was added is printed and the statement is not reached.
    if (!tables.find(EMPRESAS::iempresa, filing.entityType, filing.company))
        return Report(tables, output, sheet).print();
    // versionOf picks from the shared list: 1.1.2. and 1.1.3. are marked for the first version,
    // 1.2.8. and 1.3.8. for the second, and a line without a mark serves both. An account meant
    // for one version needs that mark, or it would show in the other too.
    printStatement(tables, output, filing,
                   {.sheet = sheet,
                    .titles = {.title = "ACTIVO", .dateLabel = "ESTADO DE SITUACION PATRIMONIAL AL:"},
                    .lines = versionOf(lines, version)});
}

} // namespace

// The first version, with the two kinds of bank account as lines of their own.
void ractivo(Tables &tables, Output &output, const Filing &filing)
{
    printAssets(tables, output, filing, "Activo", Version::First);
}

// The second version, without lines for 1.1.2. and 1.1.3., though their heading 1.1. stays. The
// title is the same as in the first, so the document name tells the two apart.
void ractivov(Tables &tables, Output &output, const Filing &filing)
{
    printAssets(tables, output, filing, "Activo Version2", Version::Second);
}
