// IV.10: vehicle claims by the year in which they occurred, for own damage and for civil liability.
#include "filingreport/filingreport.h"
#include "report/listing.h"
#include "statreports/statreports.h"

namespace {

// The row titles are column 0, followed by five columns for own damage and the same five for civil
// liability, eleven in all. The common titles count from 0 too, so they cover 1 to 5 and 6 to 10.
Listing listing()
{
    const auto count = [](const char *title) {
        return ListingColumn{.title = title, .width = 80, .decimals = 0, .thousands = false};
    };
    Listing table{.columns = {texts("Por siniestros ocurridos en el año", 80, Align::Centre)},
                  .commonTitles = {{"D A Ñ O S", 1, 5}, {"R E S P O N S A B I L I D A D   C I V I L", 6, 10}},
                  .headHeight = 267,
                  .face = {.narrow = true},
                  .border = 1,
                  .ruled = true};
    // The order of these five has to match the order in which riv10 lists the fields of a year.
    for (int cover = 0; cover < 2; ++cover)
        table.columns.insert(table.columns.end(), {{"SINIESTROS PGDOS Y PEND. DE PAGO"},
                                                   count("NUMERO DE SINIESTROS PAGADOS"),
                                                   {"RECUPEROS Y SALVATAJES NETOS"},
                                                   {"RESERVA DE SINIESTROS PENDIENTES"},
                                                   count("NUMERO DE SINIESTROS RESERVADOS")});
    return table;
}

// Rows keep the address of their look, so the looks are constants that outlive them.
constexpr RowLook yearLine{.height = 19, .endsPagePast = 650};
constexpr RowLook vehicles{.height = 22, .rule = RowLook::Rule::Whole, .pen = 0.5F, .withPrevious = true};

// A label across four columns and its number in the fifth, once for each cover. With the empty
// first cell that makes 1 + 4 + 1 + 4 + 1 = 11 columns, and both numbers stand in the last column
// of their group.
ListingRow vehicleRow(const char *label, int damage, int liability)
{
    const Cell text = Cell(label).spanning(4);
    return {&vehicles, {{}, text, damage, text, liability}};
}

} // namespace

void riv10(Tables &tables, Output &output, const Filing &filing)
{
    const Listing table = listing();
    std::vector<ListingRow> rows;
    Totals totals(table);
    for (const auto &year : tables.rows(SINIESTV::isiniest, filing)) {
        rows.push_back({&yearLine,
                        {std::to_string(year[SINIESTV::sivanio]), year[SINIESTV::sivdsinpim],
                         year[SINIESTV::sivdsinpnr], year[SINIESTV::sivdrecsal], year[SINIESTV::sivdressin],
                         year[SINIESTV::sivdsinres], year[SINIESTV::sivrsinpim], year[SINIESTV::sivrsinpnr],
                         year[SINIESTV::sivrrecsal], year[SINIESTV::sivrressin], year[SINIESTV::sivrsinres]}});
        // Adds the row just pushed. The vehicle rows come after the totals are taken, so their
        // numbers don't enter them.
        totals.add(rows.back().cells);
    }
    rows.push_back({&look::total, totals.cells("TOTALES")});

    // Without a stored balance an empty row stands in, so that the two vehicle rows can still be
    // built; the same absence makes the head a blank one further down.
    const auto stored = tables.find(TRANSFER::ibalance, filing);
    const auto transfer = stored.value_or(Row<TRANSFER>());
    rows.push_back(
        vehicleRow("Vehículos vigentes al cierre ", transfer[TRANSFER::sivdvehvig], transfer[TRANSFER::sivrvehvig]));
    rows.push_back(
        vehicleRow("Vehículos expuestos al cierre", transfer[TRANSFER::sivdvehexp], transfer[TRANSFER::sivrvehexp]));

    const Head head =
        filingHead(tables, filing, {"IV.10 - SINIESTRALIDAD EN LA RAMA VEHICULOS AUTOMOTORES Y REMOLCADOS"});
    printListing(tables, output, {.document = "IV10-Siniestralidad Rama Vehíc", .landscape = true}, table,
                 stored ? head : head.blank(), rows);
}
