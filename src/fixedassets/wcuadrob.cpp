// The fixed-asset table, in two views: values, and their amortisation.
#include "fixedassets/windows.h"

#include "fixedassets/fixedassets.h"
#include "refdata/fields.h"
#include "screen/typedgrid.h"

namespace {

// The fixed-asset grid is described as data and then run as a modal window. One callback reads the
// filing's rows, another hands the typed ones to pactimpb, and the closing and net figures are
// worked out from the row being shown. Columns refer to a view by its position, so these values
// must keep the order of the two entries in the grid's views.
enum View { Values, Amortisation };

// The column is taken by value, altered and returned, so a call can stand directly in the column
// list. The hint is set even when none is given, which replaces one that the column brought along.
TypedColumn in(View view, TypedColumn column, const QString &hint = {})
{
    column.view = view;
    column.hint = hint;
    return column;
}

// The function pointer is captured by value, so the column stays usable after this call. Its
// figure is computed and has no field to be stored in.
TypedColumn workedOut(const QString &caption, Amount (*figure)(const Row<BUSOIMP> &))
{
    return {figureColumn(caption, [figure](const AnyRow &asset) { return figure(Row<BUSOIMP>(asset)); })};
}

Amount netValue(const Row<BUSOIMP> &asset)
{
    // A closing value of 115 with 40 of accumulated amortisation leaves 75.
    return closingValue(asset) - closingAmortisation(asset);
}

} // namespace

void wcuadrob(Window &opener, const Filing &filing)
{
    Tables &tables = opener.tables();
    // The opening figures, busoimp1 and busoimp6, are plain columns, unlike the movements, which
    // are typed. The name and the net value aren't wrapped in a view because they belong to
    // neither.
    const TypedGrid grid{
        .title = "Cuadro de Bienes de Uso, Intangibles e Inversiones Inmobiliarias - Amortizaciones",
        .help = 262164,
        .heading = filingHeading(tables, filing, "Empresa", "Información al"),
        .rows = [&] { return allOf(tables.rows(BUSOIMP::ibusoimp, filing)); },
        .store = [&](const auto &typed) { pactimpb(tables, filing, typed); },
        .columns =
            {
                {nameColumn(" Rubro ", tables, BSUSO::busonom, {BUSOIMP::busocod})},
                in(Values, {Column::of(" Valores al inicio ", BUSOIMP::busoimp1)},
                   "Valores al principio del ejercicio"),
                in(Values, typedColumn(" Aumentos ", BUSOIMP::busoimp2)),
                in(Values, typedColumn(" Disminuciones ", BUSOIMP::busoimp3)),
                in(Values, typedColumn(" Revaluaciones ", BUSOIMP::busoimp4)),
                in(Values, workedOut(" Valores al cierre  ", closingValue), "Valores al cierre del ejercicio"),
                in(Amortisation, {Column::of(" Acum. al inicio  ", BUSOIMP::busoimp6)},
                   "Amortizac. acumuladas al inicio del ej."),
                in(Amortisation, typedColumn(" Ajustes por revaluac. ", BUSOIMP::busoimp7), "Ajustes por revaluación"),
                in(Amortisation, typedColumn(" Bajas  ", BUSOIMP::busoimp8), "Bajas del ejercicio"),
                in(Amortisation, typedColumn(" Tasa  ", BUSOIMP::busoimp9), "Tasa del ejercicio"),
                in(Amortisation, typedColumn(" Importe del ej. ", BUSOIMP::busoimp10), "Importe del ejercicio"),
                in(Amortisation, workedOut(" Acum. al cierre  ", closingAmortisation),
                   "Amortizac. acumuladas al cierre del ej."),
                workedOut(" Valores netos ", netValue),
            },
        .views = {{"VALORES DE ORIGEN Y REVALUACIONES", "VAL&ORES Y REVALUAC."}, {"AMORTIZACIONES", "AM&ORTIZACIONES"}},
        .commands = {{"&Totalizar", &TypedWindow::total}},
    };
    // The callbacks hold tables and filing by reference, so the window must not outlive this call.
    TypedWindow(opener, grid).runModal();
}
