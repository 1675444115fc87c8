// III.4.vii: real estate, in the three versions that the chapter has had, and at historic cost.
#include "detailreports/detailreports.h"

#include "detailreports/holdings.h"
#include "realestate/property.h"

namespace {

using Property = Row<VALINMOB>;

// A column, with what a property shows in it.
struct Shown
{
    ListingColumn column;
    // Called by print once for each property, to make the cell that stands under this column.
    std::function<Cell(const Property &)> cell;
};

// Ties a column to a stored field. The field is captured by value, so the function stays usable
// after this call returns. Dates go through day(), and other types convert to a cell as they are.
template <class Value> Shown stored(ListingColumn column, Field<VALINMOB, Value> field)
{
    return {std::move(column), [field](const Property &property) -> Cell {
                if constexpr (std::is_same_v<Value, Date>)
                    return day(property[field]);
                else
                    return property[field];
            }};
}

ListingColumn amounts(const char *title)
{
    return {title, 90};
}

// Building blocks for the versions below. Some are used whole; others lend just their column or
// just their cell, when a version changes the title or the field behind it.
const Shown address = stored(texts("DIRECCION", 160), VALINMOB::valinmdir),
            city = stored(texts("CIUDAD", 85), VALINMOB::valinmciu),
            use = stored(texts("DESTINO", 85), VALINMOB::valinmdes),
            life = stored(figures("VIDA UTIL", 0, 40), VALINMOB::valinmvidu),
            origin = stored(amounts("VALOR DE ORIGEN"), VALINMOB::valinmori),
            acquired = stored(dates("FECHA DE ADQUIS."), VALINMOB::valinmfeca),
            revaluation = stored(amounts("REVALUA-\nCION"), VALINMOB::valinmrev),
            amortisation = stored(amounts("AMORTI-\nZACIONES"), VALINMOB::valinmamo),
            appraised = stored(dates("FECHA TASACION"), VALINMOB::valinmfect),
            result = stored({"RESULTADO POR TASACION", 110}, VALINMOB::valinmres);
// The net value is worked out by a function, not read from a field, so it can't be made with
// stored().
const Shown net{amounts("VALOR NETO"), valinmneto};

// Covers the first two columns, so every version has to begin with the address and the city.
const CommonTitle location{"UBICACION", 0, 1};

Amount storedAppraisal(const Property &property)
{
    return property[VALINMOB::valinmres];
}

// What sets one version of the list apart. The column numbers here and in commonTitles count from
// zero in the order of shown, and must be adjusted whenever a column is added or moved.
struct Version
{
    const char *document;
    std::vector<Shown> shown;
    std::vector<CommonTitle> commonTitles;
    std::size_t netColumn, lastSummed; // the same column where only one sum is shown
    // Gives the number to be summed under lastSummed. It is separate from the cell because a cell
    // may hold text, as in rvalinm3. A version whose last sum isn't the stored appraisal has to
    // replace it.
    std::function<Amount(const Property &)> lastSum = storedAppraisal;
    int headHeight = 252;
    int lineHeight = 34;
    std::string sign = {}, footnote = {};
};

// Turns a Version into a Holdings description and a list of holdings, then prints them. Columns
// and cells are both filled by walking version.shown, which keeps them in step without further
// care.
void print(Tables &tables, Output &output, const Filing &filing, const Version &version)
{
    // The net value gets a total of its own only where its column differs from lastSummed. With
    // both at 8, as in rcostohi, a single sum is asked for.
    Holdings report{.document = version.document,
                    .title = "III.4.vii - Valores Inmobiliarios",
                    .columns = {},
                    .commonTitles = version.commonTitles,
                    .nationalColumn = version.lastSummed,
                    .ownColumn = version.netColumn,
                    .groups = Holdings::Groups::None,
                    .totalsOwn = version.netColumn != version.lastSummed,
                    .nationalSign = version.sign,
                    .footnote = version.footnote,
                    .headHeight = version.headHeight,
                    .lineHeight = version.lineHeight,
                    .depth = 0};
    for (const Shown &shown : version.shown)
        report.columns.push_back(shown.column);
    std::vector<Holding> holdings;
    for (const Property &property : asStored(tables.rows(VALINMOB::ivalinmo, filing))) {
        // The holding starts without cells, and the loop below appends them. Its own value is the
        // book net in every version, even in rcostohi, where the total of that value is switched
        // off and lastSum gives the historic one.
        holdings.push_back({{}, valinmneto(property), version.lastSum(property), property[VALINMOB::valinmadm]});
        for (const Shown &shown : version.shown)
            holdings.back().cells.push_back(shown.cell(property));
    }
    printHoldings(tables, output, filing, report, std::move(holdings));
}

// Counts the days up to the date of the filing, not up to today. A property without an appraisal
// date counts as appraised long ago. Exactly 730 days doesn't: for a filing of 30/06/2006, an
// appraisal of 30/06/2004 is left unmarked and one of 29/06/2004, 731 days before, is marked.
bool appraisedLongAgo(const Property &property)
{
    const Date when = property[VALINMOB::valinmfect];
    return !when || property[VALINMOB::ImpFecInf].daysSince(when) > 730;
}

} // namespace

void rvalinm(Tables &tables, Output &output, const Filing &filing)
{
    // Net value is column 8 and the appraisal result column 10, the last. The default lastSum
    // fits, since that column shows the stored result.
    print(tables, output, filing,
          {.document = "III4vii - Valores Inmobiliario",
           .shown = {address, city, use, origin, acquired, life, revaluation, amortisation, net, appraised, result},
           .commonTitles = {location},
           .netColumn = 8,
           .lastSummed = 10,
           .headHeight = 225});
}

void rvalinm2(Tables &tables, Output &output, const Filing &filing)
{
    // The historic cost comes after the last summed column, so it appears on the lines but gets no
    // total.
    print(tables, output, filing,
          {.document = "Valores Inmob desde marzo 2004",
           .shown = {address,
                     city,
                     use,
                     life,
                     origin,
                     acquired,
                     revaluation,
                     amortisation,
                     net,
                     appraised,
                     result,
                     {{"C. COSTO HISTORICO ORIGINAL", 90, "VALOR NETO"}, valinmchneto}},
           .commonTitles = {location, {"A. VALORES CONTABLES", 4, 8}, {"B. ULTIMA TASACION", 9, 10}},
           .netColumn = 8,
           .lastSummed = 10});
}

void rvalinm3(Tables &tables, Output &output, const Filing &filing)
{
    // Converts the appraisal with the rate that belongs to the property. The cell and the sum both
    // use this function, so a line shows the same amount that is added up.
    const auto national = [&](const Property &property) {
        return property[VALINMOB::valinmresm] * appraisal.rate(tables, property);
    };
    // Two lines of text in one cell: the appraisal in its own currency, with "(*)" when it is old,
    // and below it the converted amount.
    const auto inBothCurrencies = [&](const Property &property) {
        return property[VALINMOB::valinmmoni] + " " + property[VALINMOB::valinmresm].shown(2) +
               (appraisedLongAgo(property) ? " (*)" : "") + "\n$ " + national(property).shown(2);
    };
    // The footnote is part of the version and must be known before print reads the properties,
    // hence a separate pass over the same rows.
    bool marked = false;
    for (const Property &property : tables.rows(VALINMOB::ivalinmo, filing))
        marked = marked || appraisedLongAgo(property);
    // The starting date of the valuation takes column 6, which moves the net value to 9 and the
    // result to 11. As the last column holds text, lastSum supplies the number for its total.
    print(tables, output, filing,
          {.document = "ValInm3 DESDE JUNIO 2006",
           .shown = {address,
                     city,
                     use,
                     life,
                     origin,
                     {dates("FECHA DE ADQUIS. O TASACIÓN"), acquired.cell},
                     stored(dates("FECHA COMIENZO DE VALUACIÓN"), VALINMOB::valinmfecv),
                     {amounts("REVALUACIÓN"), revaluation.cell},
                     {amounts("AMORTIZACIÓN"), amortisation.cell},
                     net,
                     appraised,
                     {{"RESULTADO POR TASACION\n(MO Y MN)", 135}, inBothCurrencies}},
           .commonTitles = {location, {"A. VALORES CONTABLES", 4, 9}, {"B. ULTIMA TASACION", 10, 11}},
           .netColumn = 9,
           .lastSummed = 11,
           .lastSum = national,
           .lineHeight = 39,
           .sign = "$",
           .footnote = marked ? "(*) - La tasación del inmueble tiene más de dos años" : ""});
}

void rcostohi(Tables &tables, Output &output, const Filing &filing)
{
    // Keeps the titles and widths of the book values but reads the fields of the historic cost.
    // lastSum must be replaced here, or the total under the net value would be that of the
    // appraisals.
    print(tables, output, filing,
          {.document = "CostoHist",
           .shown = {address,
                     city,
                     use,
                     life,
                     stored(origin.column, VALINMOB::valinmchva),
                     stored(acquired.column, VALINMOB::valinmchfe),
                     stored(revaluation.column, VALINMOB::valinmchre),
                     stored(amortisation.column, VALINMOB::valinmcham),
                     {net.column, valinmchneto}},
           .commonTitles = {location, {"C. COSTO HISTORICO ORIGINAL", 4, 8}},
           .netColumn = 8,
           .lastSummed = 8,
           .lastSum = valinmchneto});
}
