// Loss experience of the vehicle branch.
#include "claimschedules/claimschedules.h"

#include "company/filingform.h"

namespace {

// Edits a filing's vehicle counts and, below them, its claims by year of occurrence. One transfer
// form carries two views, damage and liability, which share the lines of SINIESTV and the year
// column but show their own figures. The header has two pairs of fields under the same two
// captions, so only the view tells them apart. All the work of opening, checking and saving is
// left to editTransfer.
constexpr char exposed[] = "Vehículos expuestos al cierre", inForce[] = "Vehículos vigentes al cierre ";

std::vector<LineColumn> columns(Date reportDate)
{
    using S = SINIESTV;
    // The view names here must match those in the form's list of views below. The year has none,
    // as it is the key of the line in both.
    return {{.caption = " Año de ocurrencia del siniestro ",
             .field = S::sivanio,
             .use = LineColumn::Key,
             .warning = doubtfulYear(S::sivanio, reportDate)}, // and no year of two digits: a count may be one
            {.caption = " Siniestros Pgdos y Pend. Pago ", .field = S::sivdsinpim, .view = "damage"},
            {.caption = " Nro. Siniestros Pagados ", .field = S::sivdsinpnr, .view = "damage"},
            {.caption = " Recuperos y Salvatajes ", .field = S::sivdrecsal, .view = "damage"},
            {.caption = " Reserva Siniestros Pend. ", .field = S::sivdressin, .view = "damage"},
            {.caption = " Nro. Siniestros Reservados ", .field = S::sivdsinres, .view = "damage"},
            {.caption = " Siniestros Pgdos y Pend.Pago ", .field = S::sivrsinpim, .view = "liability"},
            {.caption = " Nro Siniestros Pagados ", .field = S::sivrsinpnr, .view = "liability"},
            {.caption = " Recuperos y Salvatajes ", .field = S::sivrrecsal, .view = "liability"},
            {.caption = " Rvas. Siniestros Pendientes ", .field = S::sivrressin, .view = "liability"},
            {.caption = " Nro Siniestros Reservados ", .field = S::sivrsinres, .view = "liability"}};
}

} // namespace

void tsiniest(Window &opener, const Filing &filing)
{
    using T = TRANSFER;
    // Each view names its own two header fields, so a new count has to be added both to the fields
    // and to its view.
    const TransferForm form{
        .title = "Siniestralidad Vehiculos",
        .help = 74,
        .fields = {{exposed, T::sivdvehexp},
                   {inForce, T::sivdvehvig},
                   {exposed, T::sivrvehexp},
                   {inForce, T::sivrvehvig}},
        .lines =
            LinesDescription{.table = SINIESTV::definition, .columns = columns(filing.reportDate), .headerParts = 4},
        .linesCaption = "DAÑOS",
        .views = {{"damage", "&DAÑOS", "DAÑOS", {T::sivdvehexp, T::sivdvehvig}},
                  {"liability", "&RESP. CIVIL", "RESPONSABILIDAD CIVIL", {T::sivrvehexp, T::sivrvehvig}}},
    };
    editTransfer(opener, form, filing);
}
