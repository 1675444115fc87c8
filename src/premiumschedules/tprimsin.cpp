// Monthly premiums that are never adjusted.
#include "premiumschedules/premiumschedules.h"

#include "refdata/fields.h"
#include "solvency/monthlytable.h"

// Edits the premiums by month under the given type. "A" selects the first title and any other type
// the second. The net figure is worked out from the month, while the other two columns are stored
// fields.
void tprimsin(Window &opener, const Filing &filing, const char *type)
{
    // The string_view makes this a comparison of text; two plain pointers would be compared by
    // address.
    const MonthlyTable table{
        .title = std::string_view(type) == "A" ? "Primas sin ajustar - Seguros de Vida que generan Reserva Matemática"
                                               : "Primas sin ajustar - Seguro Colectivo",
        .help = 69,
        .kind = premiumTables,
        .type = type,
        .amounts = {{" Primas ", SOLVPRI1::solvpripri},
                    {" Anulaciones ", SOLVPRI1::solvprianu},
                    monthFigure(" Primas netas ", &PremiumMonth::net)},
        .adjusted = false,
        .heading = filingHeading(opener.tables(), filing, "Empresa", "Información al"),
    };
    editMonths(opener, table, filing);
}
