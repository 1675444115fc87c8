// V.2 and V.3: what the company holds, owes, gained and lost with non-residents.
#include "filingreport/statement.h"
#include "statreports/statreports.h"

namespace {

using rank::Item, rank::Section;

// The lines print in this order. Each section names an account of its own, 11.1. or 11.2., rather
// than a sum of the items under it, so an item added here doesn't change the amount of its
// section.
const std::vector<StatementLine> balances{
    {"ACTIVO", Section, {"11.1."}},
    {"Créditos de Seguros", Item, {"11.1.1."}},
    {"Otros Créditos", Item, {"11.1.2."}},
    {"Recuperos y Salvatajes", Item, {"11.1.3."}},
    {"PASIVO", Section, {"11.2."}},
    {"Deudas por Reaseguros", Item, {"11.2.1."}},
    {"Deudas Financieras", Item, {"11.2.2."}},
    {"Deudas Diversas", Item, {"11.2.3."}},
};

// V.3 goes deeper than the Section and Item of V.2, so it has five ranks of its own. This is the
// outermost, without indent and the only one shaded; the indents then grow through 1, 2 and 4 to
// 6.
constexpr Rank Side{.bold = true, .underlined = true, .extraHeight = 5, .shade = Shade::Light};
constexpr Rank Origin{.indent = 1, .bold = true, .underlined = true, .extraHeight = 3};
constexpr Rank Kind{.indent = 2, .bold = true};
// From here down the text is plain and the indent alone tells the level.
constexpr Rank Business{.indent = 4};
constexpr Rank Detail{.indent = 6};

// The losses repeat the tree of the gains under 12.5. instead of 12.4.: 12.4.1.1.1.2. and
// 12.5.1.1.1.2. are both "b) Otros". Only the losses have a line for administration and sales.
// Labels recur, "Seguros de Vida" four times, so the account code is what tells lines apart. The
// rank is set by hand and doesn't follow from the length of the code: 12.5.3. has as many parts as
// 12.5.1. and yet is a Kind.
const std::vector<StatementLine> results{
    {"GANANCIAS CON NO RESIDENTES", Side, {"12.4."}},
    {"Por Servicios de Seguros", Origin, {"12.4.1."}},
    {"Primas recibidas", Kind, {"12.4.1.1."}},
    {"Seguros Generales", Business, {"12.4.1.1.1."}},
    {"a) Operaciones relacionadas con el comercio de bienes", Detail, {"12.4.1.1.1.1."}},
    {"b) Otros", Detail, {"12.4.1.1.1.2."}},
    {"Seguros de Vida", Business, {"12.4.1.1.2."}},
    {"Reaseguros Activos", Business, {"12.4.1.1.3."}},
    {"Indemnizaciones pagadas", Kind, {"12.4.1.2."}},
    {"Seguros Generales", Business, {"12.4.1.2.1."}},
    {"a) Operaciones relacionadas con el comercio de bienes", Detail, {"12.4.1.2.1.1."}},
    {"b) Otros", Detail, {"12.4.1.2.1.2."}},
    {"Seguros de Vida", Business, {"12.4.1.2.2."}},
    {"Reaseguros Activos", Business, {"12.4.1.2.3."}},
    {"Por Resultados Financieros", Origin, {"12.4.2."}},
    {"PÉRDIDAS CON NO RESIDENTES", Side, {"12.5."}},
    {"Por Servicios de Seguros", Origin, {"12.5.1."}},
    {"Primas pagadas", Kind, {"12.5.1.1."}},
    {"Seguros Generales", Business, {"12.5.1.1.1."}},
    {"a) Operaciones relacionadas con el comercio de bienes", Detail, {"12.5.1.1.1.1."}},
    {"b) Otros", Detail, {"12.5.1.1.1.2."}},
    {"Seguros de Vida", Business, {"12.5.1.1.2."}},
    {"Reaseguros Activos", Business, {"12.5.1.1.3."}},
    {"Indemnizaciones recibidas", Kind, {"12.5.1.2."}},
    {"Seguros Generales", Business, {"12.5.1.2.1."}},
    {"a) Operaciones relacionadas con el comercio de bienes", Detail, {"12.5.1.2.1.1."}},
    {"b) Otros", Detail, {"12.5.1.2.1.2."}},
    {"Seguros de Vida", Business, {"12.5.1.2.2."}},
    {"Reaseguros Activos", Business, {"12.5.1.2.3."}},
    {"Por Resultados Financieros", Origin, {"12.5.2."}},
    {"Gastos de Administración y Ventas", Kind, {"12.5.3."}},
};

} // namespace

void rv2(Tables &tables, Output &output, const Filing &filing)
{
    // The schedule has one amount column, "SALDO"; the empty title before it heads the labels.
    printStatement(tables, output, filing,
                   {.sheet = {.document = "V2 - Detalle Deb. y Cred.", .formInPreview = false},
                    .titles = {.title = "V.2 -DETALLE DE DEBITOS Y CREDITOS CON NO RESIDENTES",
                               .undatedWithoutCompany = true,
                               .dateLabel = "ESTADO DE SITUACION PATRIMONIAL AL:"},
                    .schedule = {.titles = {"", "SALDO"}},
                    .lines = balances,
                    .withNotes = false});
}

void rv3versi(Tables &tables, Output &output, const Filing &filing)
{
    // The report date isn't looked at here, although the document is named for the reports since
    // 31/12/2002. The caller has to choose this layout for the right dates. Unlike V.2 it sets no
    // column titles and no date label of its own.
    printStatement(
        tables, output, filing,
        {.sheet = {.document = "V3 desde 31/12/2002", .formInPreview = false},
         .titles = {.title = "V.3 - DETALLE DE CUENTAS DE RESULTADOS CON NO RESIDENTES", .undatedWithoutCompany = true},
         .schedule = {},
         .lines = results,
         .withNotes = false});
}
