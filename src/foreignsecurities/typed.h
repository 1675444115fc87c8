// What the two layouts share in which a foreign security has a type of instrument: VALEXTR and VALEXT3.
#pragma once

#include "company/windows.h"
#include "foreignsecurities/foreignsecurities.h"
#include "securities/forms.h"

// Everything that depends only on the fields common to both layouts is written once, as a template
// over the table: choosing the type of a new row, building its form, and the columns of its list.
// Amounts come from the realisationValue and nationalValue overloads for that table, so form and
// list show the same figures. A new row needs its type first, because the form is laid out by it.
inline constexpr char foreignTitle[] = "Valores Extranjeros ";

template <class Table> struct TypedSecurities
{
    // The amount, its currency and the date of its rate. The currency field of the form is built
    // from these.
    static constexpr Valued valued{Table::valexvmmo, Table::valexmonid, Table::TipCamFec};

    // A generic row is turned into one of this table, which is what selects the right overload.
    static Amount own(const AnyRow &row) { return realisationValue(Row<Table>(row)); }
    static Amount national(Tables &tables, const AnyRow &row) { return nationalValue(tables, Row<Table>(row)); }

    // A new row of the type that the user chooses among those that its account takes.
    static std::optional<Row<Table>> welegirt(Window &opener, const AnyRow &empty)
    {
        const Date reportDate = empty.filing().reportDate;
        Row<Table> row(empty);
        // Offers only types that the row's account takes at the report date of its filing.
        const auto taken = [&](std::string_view type) {
            return takesForeignType(reportDate, row[Table::ImpCtaCod], type);
        };
        std::string type;
        // Without a choice there is no row, and the caller has to stop there.
        if (!chooseType(opener, taken, type))
            return {};
        // The rate date starts as the report date, so the national value is worked out at that
        // day's rate.
        return row.set(Table::valextinid, type).set(Table::TipCamFec, reportDate);
    }

    // The form of a row. `naming` are the fields that say which security it is, `closing` those that come last.
    static FormDescription form(const Row<Table> &row, Mode mode, int help, const std::vector<FormField> &naming,
                                const std::vector<FormField> &closing = {})
    {
        FormDescription form{.title = foreignTitle, .help = help, .table = Table::definition, .fields = {}};
        // Fields appear in the order in which they are added, so the calls below set the layout.
        const auto add = [&](const std::vector<FormField> &fields) {
            form.fields.insert(form.fields.end(), fields.begin(), fields.end());
        };
        add({lookedUpField("Tipo de instrumento", TPOITRCA::TItNom, {Table::valextinid})});
        add(naming);
        add({codeField("País de la institución", Table::valexpcodi, PAISES::painom, "Países", wqz01y0),
             acquiredField("Fecha adquisición", Table::valexfecad),
             beside(maturityField("Fecha vencimiento", Table::valexfecvt, Table::valexfecad)),
             mendableKey(currencyField(valued), mode)});
        // The type is read once, while the form is built. A term deposit has its capital and
        // interest typed and their sum shown: 1000 and 50 give 1050. For other types the
        // realisation value is itself typed, in valexvmmo.
        if (row[Table::valextinid] == termDeposit)
            add({{.label = "Capital MO", .field = Table::valexcapmo},
                 {.label = "Intereses MO", .field = Table::valexintde, .beside = true},
                 figureField("Valor Realización MO", [](Tables &, const AnyRow &typed) { return own(typed); })});
        else
            add({{.label = "Valor Nominal MO", .field = Table::valexvnmo},
                 {.label = "Valor Realización MO", .field = Table::valexvmmo}});
        // Worked out from the typed row for either kind, since the table has no field for it.
        add({beside(forBalance(figureField("Valor de realización MN", national)))});
        add(closing);
        return form;
    }

    static Column typeColumn(Tables &tables)
    {
        return nameColumn(" Tipo de instrumento ", tables, TPOITRCA::TItNom, {Table::valextinid});
    }
    static Column countryColumn(Tables &tables)
    {
        return nameColumn(" Pais Institucion  ", tables, PAISES::painom, {Table::valexpcodi});
    }
    static Column currencyColumn(Tables &tables)
    {
        return nameColumn(" Moneda ", tables, MONEDAS::MonNom, {Table::valexmonid});
    }
    static Column ownColumn() { return figureColumn(" Valor Realización MO ", own); }
    static Column nationalColumn(Tables &tables)
    {
        // The column keeps a reference to tables, which must live as long as the column does.
        return figureColumn(" Valor de realización MN ",
                            [&tables](const AnyRow &row) { return national(tables, row); });
    }
};
