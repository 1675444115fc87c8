// III.4.v and III.5.iii: deposits and securities in financial institutions.
#include "detailreports/detailreports.h"

#include "detailreports/holdings.h"
#include "statesecurities/values.h"
#include "tables/text.h"

namespace {

// Lists deposits and other securities held in financial institutions, in two variants that share
// the columns of describe. The first prints the deposits alone; the second has pcargatm add the
// certificates and then rewrites three amounts as text. Both builders must fill the thirteen cells
// in column order. This index counts from zero in that list, so it has to change if a column is
// put in before the nominal value.
constexpr std::size_t nominalColumn = 7;

// The two variants differ in the document name given here and in what the caller sets afterwards,
// so a change to the columns reaches both.
Holdings describe(const char *document, bool previsional)
{
    return {
        .document = document,
        .title = previsional
                     ? "III.5.iii -Valores en Instituciones de Intermediación Financiera - Seguros Previsionales"
                     : "III.4.v - Valores en Instituciones de Intermediación Financiera - Seguros no Previsionales",
        .columns = {texts("INSTRUMENTO", 135),
                    texts("INSTITUCIÓN", 170),
                    dates("FECHA ADQ."),
                    dates("FECHA VENC."),
                    {.title = "Plazo Venc.", .width = 40, .decimals = 0, .thousands = false},
                    texts("MONEDA", 115),
                    figures("TIPO DE CAMBIO", 5, 60),
                    {"VALOR NOMINAL MO", 90},
                    {"INTERESES", 75},
                    figures("Tasa", 3, 45),
                    texts("Disp.", 36, Align::Centre),
                    {"VALOR REALIZACION M/O", 90},
                    {"VALOR REALIZACION M/N", 90}},
        .groups = Holdings::Groups::AcrossAdmitted,
        .admittedStays = Holdings::Neighbour::None,
    };
}

// Names comes from the caller, so that pcargatm can go on using the same one for the certificates.
std::vector<Holding> deposits(Tables &tables, const Filing &filing, bool previsional, Names &names)
{
    Rates rates(tables);
    std::vector<Holding> holdings;
    for (const auto &row : asStored(tables.rows(VALIIF::ivaliif, filing))) {
        // The previsional side has one account, the other side three; rows on other accounts are
        // passed over.
        if (!listed(previsional ? "1.2.10.3." : "1.1.2. 1.1.3. 1.2.4.", row[VALIIF::ImpCtaCod]))
            continue;
        const std::string currency = row[VALIIF::valiifmoni];
        // The rate is looked up by currency and date, and the same figure goes into the cell and
        // into the holding itself, so the two can't differ.
        const Decimal rate = rates.of(currency, row[VALIIF::TipCamFec]);
        holdings.push_back(
            {{names.type(row[VALIIF::valiiftit]), names.institution(row[VALIIF::InsId]),
              row[VALIIF::valiiffeca].shown(), row[VALIIF::valiiffchv].shown(), row[VALIIF::valiifpzov],
              names.currency(currency), rate, row[VALIIF::valiifvnom], row[VALIIF::valiifintm], row[VALIIF::valiiftas],
              row[VALIIF::valiifdis], row[VALIIF::valiifvrmo], row[VALIIF::valiifvrmn]},
             row[VALIIF::valiifvrmo],
             row[VALIIF::valiifvrmn],
             row[VALIIF::valiifadm],
             currency,
             rate});
    }
    return holdings;
}

// The deposits, and after them the certificates, which have neither term nor interest.
std::vector<Holding> pcargatm(Tables &tables, const Filing &filing, bool previsional)
{
    Names names(tables);
    // Deposits come first and the certificates are appended, which fixes the order in which the
    // lines are handed over.
    std::vector<Holding> holdings = deposits(tables, filing, previsional, names);
    // Certificates are read from a single account on either side. The accounts 1.1.2. and 1.1.3.,
    // which deposits accepts, have none here.
    for (const auto &row : tables.rows(VALEMPU::ivalemp5, filing, previsional ? "1.2.10.3." : "1.2.4.")) {
        const Row<INSTRUME> &instrument = names.instrument(row[VALEMPU::OblItrId]);
        const std::string currency = row[VALEMPU::ValEmpMonI];
        const Amount own = row[obligationValue.own], national = row[obligationValue.national];
        // Term, interest and rate are given as zeros, while the availability is an empty cell.
        // Unlike the deposits, a certificate shows the exchange rate stored in its row, and its
        // maturity comes from the instrument.
        holdings.push_back({{instrument[INSTRUME::ItrNom],
                             names.institution(row[VALEMPU::ValEmpInsI]),
                             row[VALEMPU::ValEmpFecA].shown(),
                             instrument[INSTRUME::ItrFchVtoF].shown(),
                             0,
                             names.currency(currency),
                             row[VALEMPU::TipCamImp],
                             row[VALEMPU::ValEmpVnMO],
                             0,
                             0,
                             {},
                             own,
                             national},
                            own,
                            national,
                            row[VALEMPU::ValEmpAdm],
                            currency,
                            row[VALEMPU::TipCamImp]});
    }
    // Reduces the admission to "S" or "N", so that a blank or another letter can't stand as a
    // third kind where the groups depend on it. Deposits and certificates are both covered, as
    // this runs after they are joined.
    for (Holding &holding : holdings)
        if (holding.admitted != "S")
            holding.admitted = 'N';
    return holdings;
}

} // namespace

// Prints the deposits with their admission as stored; the reduction to "S" or "N" belongs to
// pcargatm, which isn't called here.
void rvaliif(Tables &tables, Output &output, const Filing &filing, std::string_view side)
{
    Names names(tables);
    printHoldings(tables, output, filing, describe("valIif", side != "N"),
                  deposits(tables, filing, side != "N", names));
}

void rvaliif2(Tables &tables, Output &output, const Filing &filing, std::string_view side)
{
    Holdings report = describe("valIif con valempvd", side != "N");
    report.needsDelivery = true;
    std::vector<Holding> holdings = pcargatm(tables, filing, side != "N");
    // Takes the points out of the text with two decimals and puts that text in place of the
    // number. The cell is read as a figure without a check, so these three columns must hold
    // numbers until now, as both builders ensure. The values kept beside the cells stay numeric.
    for (Holding &holding : holdings) // its lines, unlike its totals, don't mark the thousands of these values
        for (const std::size_t column : {nominalColumn, report.ownColumn, report.nationalColumn})
            holding.cells[column] = psustitu(holding.cells[column].figure()->shown(2), '.', "");
    printHoldings(tables, output, filing, report, std::move(holdings));
}
