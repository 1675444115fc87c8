// Foreign securities before 30/06/2002: each is known by its denomination.
#include "foreignsecurities/foreignsecurities.h"

#include "company/windows.h"
#include "securities/forms.h"

namespace {

// Sets up the list of an account's securities in VALEXT and the form that edits one of them. The
// three fields named here, amount, currency and rate date, are handed to the currency and amount
// fields of the form, to the proposed values of a row and to the national value and rate columns.
// Changing one of them therefore changes all those places together. The total under the list comes
// from pimpvext, which reads the same fields by itself and has to be kept in step.
constexpr Valued realisation{VALEXT::valextvmmo, VALEXT::valextmoni, VALEXT::TipCamFec};

FormField ratingField()
{
    // The code is entered and its description is looked up in TIPCAL.
    FormField rating = codeField("Calificación", VALEXT::valextcalc, TIPCAL::valextcald, "Calificaciones");
    // Marks the lookup as optional, since a security may have no rating. This has to be set on the
    // finished field, as codeField is given no argument for it.
    rating.names->optional = true;
    return rating;
}

// One constant description serves every row, because this table has no type of instrument that
// would change the layout; the later tables build theirs for each row. The denomination is both
// needed and part of the key. Maturity is paired with the date of issue here, where the later
// tables pair it with the date of acquisition. The realisation value is a typed field, with its
// national equivalent beside it.
const FormDescription form{
    .title = "Valores extranjeros ",
    .help = 262243,
    .table = VALEXT::definition,
    .fields = {asKey(needed({.label = "Denominación", .field = VALEXT::valextden})),
               {.label = "Institución Emisora", .field = VALEXT::valextinse, .capitals = true},
               codeField("País", VALEXT::paicod, PAISES::painom, "Países", wqz01y0),
               {.label = "Institución Garante", .field = VALEXT::valextinsg, .capitals = true},
               {.label = "Fecha Emisión", .field = VALEXT::valextfece},
               beside(maturityField("Fecha Vencimiento", VALEXT::valextfecv, VALEXT::valextfece, "la emisión")),
               currencyField(realisation),
               {.label = "Valor Nominal MO", .field = VALEXT::valextvnmo},
               {.label = "Valor Cotización MO", .field = VALEXT::valextcomo, .beside = true},
               amountField("Valor de Realización MO", "Valor de Realización MN", realisation),
               ratingField(),
               {.label = "Institución Calificadora", .field = VALEXT::valextinsc, .capitals = true},
               {.label = "Fecha Ultima Calificación", .field = VALEXT::valextfecc},
               {.label = "Otra calificación", .field = VALEXT::valextcal, .beside = true},
               flagField("Entidad Relacionada", VALEXT::valextemir),
               beside(flagField("Disponible", VALEXT::valextdis)),
               beside(flagField("Admitido", VALEXT::valextadm))},
};

void tvalext(Window &opener, const AnyRow &row, Mode mode)
{
    // The row goes through proposed before it reaches the editor, together with the mode, the
    // valuation fields and the two flags for admitted and available.
    editRow(opener, form, proposed(row, mode, realisation, {VALEXT::valextadm, VALEXT::valextdis}), mode);
}

} // namespace

DetailPanel wvalext(const DetailedAccount &of)
{
    // The lookup columns below are built on these tables, which belong to the caller and have to
    // remain while the panel is in use.
    Tables &tables = of.tables;
    // Title and help number are taken from the form, so that list and form agree. The description
    // of an account is looked up by its code together with its starting date, as one code can
    // stand for several versions of the account. The national value is computed for each row and
    // is the column marked as totalled. Opening a row goes to tvalext by way of afterDenomination,
    // which is told the field that holds the denomination.
    return {
        .title = form.title,
        .help = form.help,
        .rows = {VALEXT::ivalext},
        .columns = {Column::of(" Denominación  ", VALEXT::valextden),
                    Column::of(" Institución Emisora  ", VALEXT::valextinse, true),
                    nameColumn(" País ", tables, PAISES::painom, {VALEXT::paicod}),
                    nameColumn(" Moneda ", tables, MONEDAS::MonNom, {VALEXT::valextmoni}),
                    Column::of(" Valor de Realización MO ", VALEXT::valextvmmo),
                    totalled(nationalColumn(" Valor de Realización MN ", tables, realisation)),
                    rateColumn(" Importe Tipo de Cambio ", tables, realisation),
                    Column::of(" Tipo de entidad ", VALEXT::TipEntCod),
                    Column::of(" Código de Empresa ", VALEXT::EmpCod),
                    Column::of(" Fecha de la Informacion ", VALEXT::ImpFecInf),
                    Column::of(" Nro de Transferencia ", VALEXT::ImpNroTrf),
                    Column::of(" Código cuenta ", VALEXT::ImpCtaCod),
                    Column::of(" Fecha vig.desde ", VALEXT::ImpCtaFecD),
                    nameColumn(" Descripción ", tables, PLANCTA::basctades, {VALEXT::ImpCtaCod, VALEXT::ImpCtaFecD}),
                    Column::of(" Código de País ", VALEXT::paicod, true),
                    Column::of(" Fecha Emisión Val.Extr. ", VALEXT::valextfece),
                    Column::of(" Fecha Vencim.Val.Extr. ", VALEXT::valextfecv),
                    Column::of(" Emitido p/Entidad Relacionada ", VALEXT::valextemir, true),
                    Column::of(" Valor Nominal MO ", VALEXT::valextvnmo),
                    Column::of(" Institución Garante Val.Ext. ", VALEXT::valextinsg, true),
                    Column::of(" Valor Cotizacion MO ", VALEXT::valextcomo),
                    Column::of(" Identif.moneda val.ext. ", VALEXT::valextmoni, true),
                    Column::of(" Fecha Tipo de Cambio ", VALEXT::TipCamFec),
                    Column::of(" ValextCal ", VALEXT::valextcal),
                    Column::of(" Código Calificación Valor Extr ", VALEXT::valextcalc, true),
                    {" Descripción Calificación V.Ext ", Mask::text(40, true),
                     lookUp(tables, TIPCAL::itipcal, {VALEXT::valextcalc}, TIPCAL::valextcald)},
                    Column::of(" Institución Calificadora ", VALEXT::valextinsc, true),
                    Column::of(" Fecha Ultima Calificación ", VALEXT::valextfecc),
                    Column::of(" Valor Extranjero Disponible ", VALEXT::valextdis, true),
                    Column::of(" Valor Extr. Admitido ", VALEXT::valextadm, true)},
        .total = of.total(pimpvext),
        .form = afterDenomination(VALEXT::valextden, tvalext),
        .lacks = {"Visualizar"},
        .wording = foreignWording,
    };
}
