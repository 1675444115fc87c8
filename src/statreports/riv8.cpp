// IV.8: premiums and claims of accepted and of ceded reinsurance, by country.
#include "filingreport/filingreport.h"
#include "report/listing.h"
#include "statreports/statreports.h"

#include <array>
#include <map>

namespace {

constexpr std::string_view home = "VD";
// The order is that of the table's figure columns: "8.2.1." has index 2 here and fills "PRIMAS
// PAGADAS", the third of them. Moving one means moving the other.
constexpr std::array accounts{"8.1.1.", "8.1.2.", "8.2.1.", "8.2.2."};
using Amounts = std::array<Amount, accounts.size()>;

const Listing table{
    .columns = {texts("PAISES", 200),
                {"PRIMAS COBRADAS"},
                {"SINIESTROS PAGADOS"},
                {"PRIMAS PAGADAS"},
                {"SINIESTROS RECUPERADOS"}},
    .commonTitles = {{"REASEGURO ACEPTADO", 1, 2}, {"REASEGURO CEDIDO", 3, 4}},
    .headHeight = 265,
    .border = 1,
    .ruled = true,
};

constexpr RowLook countryLine{.height = 34, .endsPagePast = 615};

// Of two versions of an account the later one counts.
std::map<std::string, Amounts> amountsByCountry(Tables &tables, const Filing &filing)
{
    // A country gets a full set of zero amounts when it is first met, so one with a single account
    // still fills its row. Amounts are assigned and not added, which is how a later version
    // replaces an earlier one.
    std::map<std::string, Amounts> amounts;
    for (std::size_t column = 0; column < accounts.size(); ++column)
        for (const auto &row : tables.rows(PRYSIXPA::iprysixp, filing, accounts[column]))
            amounts[row[PRYSIXPA::pyspaicod]][column] = row[PRYSIXPA::pysimp];
    return amounts;
}

} // namespace

void riv8(Tables &tables, Output &output, const Filing &filing)
{
    std::vector<ListingRow> rows;
    Totals abroad(table), all(table);
    for (const auto &[code, amounts] : amountsByCountry(tables, filing)) {
        const auto country = tables.find(PAISES::ipaises, code);
        // A country that isn't in the table, or has no amount other than zero, is left out before
        // the sums, so the totals agree with the rows shown.
        if (!country || amounts == Amounts{})
            continue;
        std::vector<Cell> cells{(*country)[PAISES::painom]};
        cells.insert(cells.end(), amounts.begin(), amounts.end());
        all.add(cells);
        // The cells have to be added to both totals before they are moved into their row.
        if (code != home)
            abroad.add(cells);
        // The home country goes to the top wherever its code falls. The others are appended in the
        // order of their codes, as the map gives them.
        rows.insert(code == home ? rows.begin() : rows.end(), {&countryLine, std::move(cells)});
    }
    rows.push_back({&look::subtotal, abroad.cells("TOTAL EXTRANJERO")});
    rows.push_back({&look::total, all.cells("TOTALES")});

    const Head head =
        filingHead(tables, filing,
                   {"IV.8 - CLASIFICACION POR PAISES DE LAS PRIMAS Y LOS SINIESTROS DEL REASEGURO ACEPTADO Y CEDIDO"});
    // The head is blank when the filing has no delivery on record, whatever rows there are.
    printListing(tables, output, {.document = "IV8 - Clasificación x Pais PyS", .landscape = true}, table,
                 tables.find(ENTREGAS::ientreg1, filing) ? head : head.blank(), rows);
}
