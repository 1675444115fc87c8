// III.4.iv and III.5.vi, foreign securities, and III.5.v, the instruments of monetary regulation. Each is listed from
// the table that its panel uses at the report date. None of these tables stores a national value.
#include "detailreports/detailreports.h"

#include "detailreports/holdings.h"
#include "foreignsecurities/foreignsecurities.h"
#include "refdata/refdata.h"

namespace {

// Prints foreign securities and instruments of monetary regulation from the table that fits the
// filing. pvalextx and pirmxfec choose it; the chosen function passes each row to AtRates::add,
// which converts it and appends the closing cells, and then calls print, which appends the
// matching columns and hands all to printHoldings. The cells given to add must agree in number and
// order with the columns given to print.
constexpr char foreignTitle[] = "III.4.iv - Valores extranjeros - Seguros no Previsionales";

const ListingColumn denomination = texts("DENOMINACIÓN", 190), issuer = texts("INSTITUCIÓN", 150),
                    country = texts("PAÍS", 90), maturity = dates("FECHA VENC.");

// Gathers lines that end alike: currency and rate, the nominal value, and the value in both currencies.
class AtRates
{
public:
    explicit AtRates(Tables &tables) : names(tables), tables_(tables), rates_(tables) {}

    void add(std::vector<Cell> cells, const std::string &currency, Date rateDay, const Amount &nominal,
             const Amount &own, const std::string &admitted = {})
    {
        // Each line is converted at the rate of its own day, the same day whose rate is shown in
        // its cell.
        const Amount national = rates_.national(own, currency, rateDay);
        cells.insert(cells.end(),
                     {withRate(names.currency(currency), rates_.of(currency, rateDay)), nominal, own, national});
        // The rate of the Holding stays at its default, since print turns convertsGroups off and
        // no group total reads it.
        holdings_.push_back({std::move(cells), own, national, admitted, currency});
    }

    // Gives the gathered holdings away, so an AtRates serves for one listing.
    void print(Output &output, const Filing &filing, const char *document, const char *title,
               std::vector<ListingColumn> columns, bool hasAdmitted)
    {
        // These four answer to the cells that add appends, in the same order. The national value
        // must stay last, because Holdings takes its position from the number of columns: with
        // ten, the national value is at 9 and the own one at 8.
        columns.insert(columns.end(), {texts("MONEDA\nTIPO DE CAMBIO", 125),
                                       {"VALOR NOMINAL MO", 95},
                                       {"VALOR REALIZACION M/O", 95},
                                       {"VALOR REALIZACION M/N", 100}});
        // Group totals add the national values because lines of one currency may have different
        // rate days: 100 at 40 and 100 at 42 make 8200, where the last rate would give 8400.
        const Holdings report{.document = document,
                              .title = title,
                              .columns = columns,
                              .convertsGroups = false,
                              .hasAdmitted = hasAdmitted,
                              .lineHeight = 21};
        printHoldings(tables_, output, filing, report, std::move(holdings_));
    }

    // Public so that callers make their cells with the same cache of names.
    Names names;

private:
    Tables &tables_;
    Rates rates_;
    std::vector<Holding> holdings_;
};

void rvalext(Tables &tables, Output &output, const Filing &filing)
{
    AtRates lines(tables);
    // This layout stores whether a security is admitted, so its listing has the totals of both
    // kinds.
    for (const auto &row : tables.rows(VALEXT::ivalext4, filing, "1.2.3."))
        lines.add({row[VALEXT::valextden], row[VALEXT::valextinse], lines.names.country(row[VALEXT::paicod]),
                   day(row[VALEXT::valextfece]), day(row[VALEXT::valextfecv])},
                  row[VALEXT::valextmoni], row[VALEXT::TipCamFec], row[VALEXT::valextvnmo], realisationValue(row),
                  row[VALEXT::valextadm]);
    lines.print(output, filing, "ValExt", foreignTitle,
                {denomination, issuer, country, dates("FECHA EMISIÓN"), maturity}, true);
}

// The overloads let printTyped serve two tables: this one stores the issuer's name, the other a
// code to look up. The unused parameter keeps the calls alike.
std::string issuerOf(const Row<VALEXTR> &row, Names &)
{
    return row[VALEXTR::valexinsem];
}

std::string issuerOf(const Row<VALEXT3> &row, Names &names)
{
    return names.institution(row[VALEXT3::valexemico]);
}

// The two later layouts. The nominal value of a term deposit is its capital.
template <class Table>
void printTyped(Tables &tables, Output &output, const Filing &filing, const char *document, const char *title,
                const Rows<Table> &rows)
{
    AtRates lines(tables);
    for (const auto &row : rows) {
        const std::string type = row[Table::valextinid];
        lines.add({lines.names.type(type), row[Table::valexden], issuerOf(row, lines.names),
                   lines.names.country(row[Table::valexpcodi]), day(row[Table::valexfecad]),
                   day(row[Table::valexfecvt])},
                  row[Table::valexmonid], row[Table::TipCamFec],
                  row[type == termDeposit ? Table::valexcapmo : Table::valexvnmo], realisationValue(row));
    }
    // The rows were added without an admitted mark. Asking for both kinds would count all of them
    // as not admitted, so there is only the one total.
    lines.print(output, filing, document, title,
                {texts("TIPO DE INSTRUMENTO", 130), denomination, issuer, country, dates("FECHA ADQ."), maturity},
                false);
}

void riii5v(Tables &tables, Output &output, const Filing &filing)
{
    AtRates lines(tables);
    // Rows with another rate day are left out, so every line is converted at the report date. The
    // value is read as stored, not computed by realisationValue.
    for (const auto &row : tables.rows(INSTRREG::iinstrr2, filing, "1.2.10.7."))
        if (row[INSTRREG::TipCamFec] == filing.reportDate) // as in their panel
            lines.add({row[INSTRREG::irmden], day(row[INSTRREG::irmfchadq])}, row[INSTRREG::irmmonid],
                      filing.reportDate, row[INSTRREG::irmvalnom], row[INSTRREG::irmimpmo], row[INSTRREG::irmadm]);
    lines.print(output, filing, "III.5.v", "III.5.v - Instrumentos de Regulac. Monetaria - Seguros Previsionales",
                {denomination, dates("FECHA ADQ.")}, true);
}

} // namespace

void pvalextx(Tables &tables, Output &output, const Filing &filing, std::string_view side)
{
    // The other side uses the newest layout at any date. For "N" the dates are tested from the
    // latest back: 31/3/2003 fails the first test and passes the second, so it reads VALEXTR.
    // Before 30/6/2002 only company "0001" does so; the rest go to rvalext.
    if (side != "N")
        printTyped(tables, output, filing, "ValExt3", "III.5.vi - Valores extranjeros - Seguros Previsionales",
                   tables.rows(VALEXT3::ivalex31, filing, "1.2.10.8."));
    else if (filing.reportDate >= Date(30, 6, 2003))
        printTyped(tables, output, filing, "ValExt3", foreignTitle, tables.rows(VALEXT3::ivalex31, filing, "1.2.3."));
    else if (filing.reportDate >= Date(30, 6, 2002) || filing.company == "0001")
        printTyped(tables, output, filing, "ValExtr", foreignTitle, tables.rows(VALEXTR::ivalex24, filing, "1.2.3."));
    else
        rvalext(tables, output, filing);
}

void pirmxfec(Tables &tables, Output &output, const Filing &filing)
{
    // The day 31/12/2002 itself already belongs to the later listing, which takes the same account
    // prefix.
    if (filing.reportDate < Date(31, 12, 2002))
        riii5v(tables, output, filing);
    else
        riii4i(tables, output, filing, "1.2.10.7.");
}
