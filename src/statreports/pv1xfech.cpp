// V.1: state and foreign securities in dollars, which is chapter 10 of the balance. That chapter counts
// foreign securities only in their latest layout, so the earlier versions add up their own.
#include "filingreport/filingreport.h"
#include "refdata/refdata.h"
#include "report/listing.h"
#include "statreports/statreports.h"

#include <algorithm>
#include <set>

namespace {

// Chapter 10 has the same rows under both halves, so a row is named by what follows the half: "3."
// stands for 10.1.3. and 10.2.3.
const std::string nominal = "10.1.", realisation = "10.2.", foreignRow = "3.";

const Listing table{
    .columns = {texts("Valores", 300), {"Valor nominal"}, {"Valor de realización"}}, .border = 1, .ruled = true};
constexpr RowLook group{.height = 24, .bold = true};

// The sums stay exact fractions and are rounded once, when printed. Three values of 0.004 thus
// give 0.01; rounded one by one they would give 0.
struct Dollars
{
    Fraction nominal, realisation;

    void add(const Amount &nominalValue, const Amount &realisationValue, const Fraction &rate)
    {
        nominal += rate * nominalValue;
        realisation += rate * realisationValue;
    }
};

// The currency's rate is that of the day given, but the dollar's is that of the report date, which
// must exist as it is the divisor. With rates of 30 and 15 the factor is 2, so 100 units count as
// 200 dollars.
Fraction inDollars(Tables &tables, const Filing &filing, const std::string &currency, Date day)
{
    return currency == "US" ? Fraction(1)
                            : exchangeRate(tables, currency, day) / exchangeRate(tables, "US", filing.reportDate);
}

// The chart says "Valor nominal - Gobierno Central".
std::string labelOf(Tables &tables, const Filing &filing, const std::string &row)
{
    // The name is taken from the nominal half even for a row found only in the other. A name that
    // doesn't start like its half's stays whole.
    const std::string name = accountName(tables, filing, nominal + row),
                      start = accountName(tables, filing, nominal) + " - ";
    return name.starts_with(start) ? name.substr(start.size()) : name;
}

void printSecurities(Tables &tables, Output &output, const Filing &filing, const std::optional<Dollars> &foreign)
{
    // A set, so a row that stands in both halves prints once and one that stands in a single half
    // isn't lost. Text order puts "1." ahead of "1.2.".
    std::set<std::string> below; // "1.", "1.2."
    for (const std::string &half : {nominal, realisation})
        for (const auto &line : tables.rows(BALANCE::ibalanc2, filing, Beginning{half}))
            below.insert(line[BALANCE::ImpCtaCod].substr(half.size()));
    // The accounts 10.1. and 10.2. themselves leave an empty text, which would become a row of
    // depth -1.
    below.erase("");
    // Added even when the balance has no such row, or the foreign sums would have no place to
    // print.
    if (foreign)
        below.insert(foreignRow);

    std::vector<ListingRow> rows;
    Totals totals(table);
    for (const std::string &row : below) {
        // "1." has depth 0 and "1.2." has depth 1.
        const int depth = int(std::ranges::count(row, '.')) - 1;
        // Here the sums of the caller take the place of the balance's amounts.
        const bool own = foreign && row == foreignRow;
        rows.push_back({depth == 0 ? &group : &look::line,
                        {Cell(labelOf(tables, filing, row)).indented(depth),
                         own ? foreign->nominal.rounded(2) : accountAmount(tables, filing, nominal + row),
                         own ? foreign->realisation.rounded(2) : accountAmount(tables, filing, realisation + row)}});
        // Deeper rows are already contained in their group, and adding them would count them
        // twice.
        if (depth == 0)
            totals.add(rows.back().cells);
    }
    rows.push_back({&look::total, totals.cells("TOTALES")});
    printListing(tables, output, {.document = "V1 - Inversiones Balanza de Pagos"}, table,
                 filingHead(tables, filing, {"V.1 - INVERSIONES PARA BALANZA DE PAGOS", "En dólares"}), rows);
}

void rv1(Tables &tables, Output &output, const Filing &filing)
{
    Dollars foreign;
    for (const auto &row : tables.rows(VALEXT::ivalext, filing))
        foreign.add(row[VALEXT::valextvnmo], row[VALEXT::valextvmmo],
                    inDollars(tables, filing, row[VALEXT::valextmoni], row[VALEXT::TipCamFec]));
    printSecurities(tables, output, filing, foreign);
}

void rv1segun(Tables &tables, Output &output, const Filing &filing)
{
    Dollars foreign;
    for (const auto &row : tables.rows(VALEXTR::ivalextr, filing)) {
        // A deposit counts in both columns with its capital plus interest: 1000 and 20 give 1020
        // as nominal and as realisation value.
        const bool deposit = row[VALEXTR::valextinid] == "DP";
        const Amount balance = row[VALEXTR::valexcapmo] + row[VALEXTR::valexintde];
        foreign.add(deposit ? balance : row[VALEXTR::valexvnmo], deposit ? balance : row[VALEXTR::valexvmmo],
                    inDollars(tables, filing, row[VALEXTR::valexmonid], row[VALEXTR::TipCamFec]));
    }
    printSecurities(tables, output, filing, foreign);
}

void rv1terce(Tables &tables, Output &output, const Filing &filing)
{
    // With no sums given, the foreign row prints from the balance like the others.
    printSecurities(tables, output, filing, std::nullopt);
}

} // namespace

void pv1xfech(Tables &tables, Output &output, const Filing &filing)
{
    const Date date = filing.reportDate;
    // Each date belongs to the later version: a report of 30/6/2002 takes rv1segun, and one of
    // 30/6/2003 takes rv1terce.
    const auto version = date < Date(30, 6, 2002) ? rv1 : date < Date(30, 6, 2003) ? rv1segun : rv1terce;
    version(tables, output, filing);
}
