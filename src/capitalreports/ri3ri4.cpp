// I.3 and I.4: the newest months of premiums and claims, as many as their period is long. One that lies
// before the period, because a later one is missing, is marked and left out of the totals: these are
// the very sums that the solvency margin begins with.
#include "capitalreports/capitalreports.h"

#include "company/branches.h"
#include "filingreport/filingreport.h"
#include "mincapital/mincapital.h"
#include "report/listing.h"

#include <algorithm>

namespace {

// Builds the month tables of premiums and claims from one template, `print`, so the two differ
// only in the `Printer` they are given: where the months come from, their columns and their look.
// Each public function describes its table in a `MonthsPage` and hands it over. `print` fetches
// the newest months, turns them into cells, adds up those that count, and ends with the totals, a
// remark on how many months were reported and, for one table, a concluding formula. The cells of a
// row must keep the order in which `listingOf` lays out the columns.
template <class Month> struct AmountColumn
{
    const char *title;
    // A std::function takes a pointer to a data member as readily as one to a member function, so
    // a column can name either.
    std::function<Amount(const Month &)> of;
};

// What tells the tables of premiums from those of claims.
template <class Month> struct Printer
{
    std::vector<Month> (*months)(Tables &, const Filing &, std::string_view type);
    std::vector<AmountColumn<Month>> columns;
    Face face;
    RowLook line;
};

const Printer<PremiumMonth> ri3{
    .months = premiumMonths,
    .columns = {{"Primas", &PremiumMonth::premiums},
                {"Primas actualizadas", &PremiumMonth::adjustedPremiums},
                {"Anulaciones", &PremiumMonth::annulments},
                {"Anulaciones actualizadas", &PremiumMonth::adjustedAnnulments},
                {"Primas netas", &PremiumMonth::net},
                {"Primas Netas Actualizadas", &PremiumMonth::adjustedNet}},
    .face = {},
    .line = look::line,
};

const Printer<ClaimMonth> ri4{
    .months = claimMonths,
    .columns = {{"Importe Siniestros", &ClaimMonth::paid},
                {"Siniestros pag.actualizados", &ClaimMonth::adjustedPaid},
                {"Gastos liquidación", &ClaimMonth::costs},
                {"Gastos liquidación actualizado", &ClaimMonth::adjustedCosts},
                {"Sin Recup.terceros y salvataje", &ClaimMonth::recoveries},
                {"Siniestros recup.actualizados", &ClaimMonth::adjustedRecoveries},
                {"Neto", &ClaimMonth::net},
                {"Valor actual neto", &ClaimMonth::adjustedNet},
                {"Sin.de Reaseg.Pasivos", &ClaimMonth::ceded},
                {"Valor actual reaseg.pasivos", &ClaimMonth::adjustedCeded},
                {"Valor act.neto-\nreaseg.pasivos", &ClaimMonth::adjustedRetained}},
    .face = {.points = 7, .narrow = true},
    .line = {.height = 12}, // three years on one page
};

enum Insurance { General, Life };

// Holds references, so the table and the printer must outlive the page; the callers build it in
// the call to `print` itself. A null `conclusion` leaves out the last line.
template <class Month> struct MonthsPage
{
    const MarginTable &table;
    Insurance insurance;
    std::string heading;
    const Printer<Month> &printer;
    std::string (*conclusion)(const std::vector<Month> &counted) = nullptr; // a last line
};

constexpr RowLook remark{.height = 17, .withPrevious = true};
constexpr RowLook totalLook{.height = 20,
                            .bold = true,
                            .shade = Shade::Medium,
                            .rule = RowLook::Rule::Whole,
                            .ruleBelow = true,
                            .withPrevious = true};

bool hasLife(Tables &tables, const Filing &filing)
{
    return std::ranges::any_of(authorisedBranches(tables, filing),
                               [](const Row<RAMAS> &branch) { return branch[RAMAS::ramcod] == "VI"; });
}

template <class Month>
std::vector<Month> newestMonths(Tables &tables, const Filing &filing, const MonthsPage<Month> &page)
{
    std::vector<Month> months = page.printer.months(tables, filing, page.table.type);
    // A negative distance is a month after the report date. These go first, or they would take
    // places among the newest months below.
    std::erase_if(months, [&](const Month &month) { return monthsBefore(filing, month) < 0; });
    // Keeps the tail, so the months must come oldest first: with 15 months and a table of 12, the
    // first 3 are erased. With fewer than the table asks for, all stay.
    if (std::ssize(months) > page.table.months)
        months.erase(months.begin(), months.end() - page.table.months);
    return months;
}

template <class Month> Listing listingOf(const Printer<Month> &printer)
{
    // Month, year and coefficient lead in each table, and `print` fills them in this order. A sum
    // of coefficients would mean nothing, so that column is not summed.
    Listing listing{.columns = {texts("Mes", 40, Align::Right),
                                texts("Año", 44, Align::Right),
                                {.title = "Coeficiente ajuste", .width = 80, .decimals = 6, .summed = false}},
                    .face = printer.face,
                    .border = 1,
                    .ruled = true};
    for (const auto &column : printer.columns)
        listing.columns.push_back({column.title});
    return listing;
}

template <class Month> void print(Tables &tables, Output &output, const Filing &filing, const MonthsPage<Month> &page)
{
    // A filing without the life branch gets no life table and no message either, unlike one that
    // has the branch but no months.
    if (page.insurance == Life && !hasLife(tables, filing))
        return;
    const std::vector<Month> months = newestMonths(tables, filing, page);
    if (months.empty())
        return rsindato(page.table.name);

    const Listing listing = listingOf(page.printer);
    std::vector<ListingRow> rows;
    std::vector<Month> counted;
    Totals totals(listing);
    for (const Month &month : months) {
        // A month can be among the newest and still not count, when gaps let older ones move up.
        // It is printed with an asterisk but kept out of `counted` and the totals.
        const bool counts = page.table.counts(filing, month);
        std::vector<Cell> cells{(counts ? "" : "* ") + std::to_string(month.month), std::to_string(month.year),
                                month.coefficient};
        for (const auto &column : page.printer.columns)
            cells.push_back(column.of(month));
        if (counts) {
            // Asked only of months that enter the totals; a marked month may be printed whatever
            // its coefficient.
            requireCoefficient(tables, filing, month);
            counted.push_back(month);
            // Must come before the cells are moved into the row below, which leaves them empty.
            totals.add(cells);
        }
        rows.push_back({&page.printer.line, std::move(cells)});
    }
    std::vector<Cell> sums = totals.cells("TOTALES");
    sums.front().align = Align::Left;
    rows.push_back({&totalLook, std::move(sums)});

    const auto addRemark = [&](std::string text) {
        // One cell across the whole table: 3 leading columns and 6 of premiums make 9, or 14 with
        // the 11 of claims.
        rows.push_back({&remark, {Cell(std::move(text)).spanning(int(listing.columns.size())).aligned(Align::Left)}});
    };
    // With 12 months listed of which 10 count, in a table of 12, this reads "10 de 12" and
    // explains the asterisk. When all listed months count, the explanation is dropped.
    addRemark("Meses informados: " + std::to_string(counted.size()) + " de " + std::to_string(page.table.months) +
              (counted.size() < months.size() ? "     (*) Anterior al período: no entra en los totales" : ""));
    if (page.conclusion)
        addRemark(page.conclusion(counted));

    const std::string name(page.table.name);
    const Titles titles{page.insurance == Life ? "SEGUROS DE VIDA QUE NO GENERAN RESERVAS MATEMATICAS"
                                               : "SEGUROS GENERALES",
                        name + ") " + page.heading};
    printListing(tables, output, {.document = "Cuadro " + name, .landscape = true}, listing,
                 filingHead(tables, filing, titles), rows);
}

// Takes the counted months alone, so X and Y leave out the marked ones as the totals do. With X =
// 1000 and Y = 250, A is 750 / 1000 = 0.75, shown with ten decimals.
std::string reinsuranceCoefficient(const std::vector<ClaimMonth> &counted)
{
    const ClaimSums sums = sumsOf(counted);
    return "X  =  " + sums.net.shown(2) + "          Y  =  " + sums.ceded.shown(2) +
           "          A  =  (  X  -  Y  )  /  X  =  " + sums.retention().rounded(10).shown(10);
}

constexpr char premiums[] = "DETERMINACION DE PRIMAS PARA MARGEN DE SOLVENCIA";
constexpr char claims[] = "DETERMINACION DE SINIESTROS PARA MARGEN DE SOLVENCIA";

} // namespace

void pi3i(Tables &tables, Output &output, const Filing &filing)
{
    // The month type is spelled out because it cannot be deduced from a braced list.
    print<PremiumMonth>(tables, output, filing, {tableI3i, General, premiums, ri3});
}

void pi3ii(Tables &tables, Output &output, const Filing &filing)
{
    print<PremiumMonth>(tables, output, filing, {tableI3ii, Life, premiums, ri3});
}

void pi4i(Tables &tables, Output &output, const Filing &filing)
{
    print<ClaimMonth>(tables, output, filing, {tableI4i, General, claims, ri4});
}

void pi4ii(Tables &tables, Output &output, const Filing &filing)
{
    print<ClaimMonth>(tables, output, filing, {tableI4ii, Life, claims, ri4});
}

void pi4iii(Tables &tables, Output &output, const Filing &filing)
{
    // The same claim columns as the other two tables of claims; what sets this one apart is the
    // formula printed under the totals.
    print<ClaimMonth>(tables, output, filing,
                      {tableI4iii, Life, "DETERMINACION DEL COEFICIENTE DE REASEGURO", ri4, reinsuranceCoefficient});
}
