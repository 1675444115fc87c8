// III.4.i, III.4.ii, III.5.i, III.5.ii and the later III.5.v: state securities, as their panel values them.
#include "detailreports/detailreports.h"

#include "detailreports/holdings.h"
#include "statesecurities/values.h"
#include "tables/text.h"

namespace {

// Prints the state securities of one account, chosen by its prefix. Rows of two tables become a
// common Security: ofState takes the values worked out by StateValuation, ofTrust those stored in
// the row. Security::holding then turns either into a printed line. Its cells must keep the order
// of the columns in stateSecurities. The headings are found by the exact prefix, closing point
// included.
const std::map<std::string_view, std::string> titles{
    {"1.2.1.", "III.4.i - Valores emitidos por el Estado Valdoriano - Seguros no Previsionales"},
    {"1.2.7.", "III.4.ii - Valores emitidos por el BHV - Seguros no Previsionales"},
    {"1.2.10.1.", "III.5.i - Valores emitidos por el Estado Valdoriano - Seguros Previsionales"},
    {"1.2.10.2.", "III.5.ii - Valores emitidos por el BHV - Seguros Previsionales"},
    {"1.2.10.7.", "III.5.v - Instrumentos de Regulación Monetaria - Seguros Previsionales"},
};

// Columns count from zero: the common title over 5 and 6 spans the two that a letter fills, and
// the one over 7 to 10 those from "Autorizac." to "Vencim.". Moving a column means changing these
// numbers and the cells in Security::holding with it.
const Holdings stateSecurities{
    .document = "III4i -ValEstVd desde junio/08",
    .columns = {texts("INSTRUMENTO", 190),
                dates("FECHAS  ADQ. Y  VENC."),
                texts("TIPO  VAL.", 36, Align::Centre),
                texts("MONEDA\nTIPO DE CAMBIO", 125),
                {"VALOR NOMINAL MO", 95},
                figures("Tasa int. %", 5, 55),
                {"Int. NO dev.", 80},
                dates("Autorizac."),
                figures("Precio adq.", 5, 55),
                figures("Ajuste", 5, 50),
                dates("Vencim."),
                {"VALOR REALIZACION M/O", 95},
                {"VALOR REALIZACION M/N", 100}},
    .commonTitles = {{"LETRAS TESORERÍA", 5, 6}, {"FONDEO", 7, 10}},
    .groups = Holdings::Groups::None,
    .total = "TOTAL",
    .headHeight = 221,
    .lineHeight = 21,
    .depth = 560,
    .lineDepth = 0,
    .admittedStays = Holdings::Neighbour::None,
};

// What a line shows, whichever table its row comes from.
struct Security
{
    std::string instrument;
    Date acquired, matures;
    std::string valuation, admitted, currency;
    Decimal rate, nominal, own, national;
    Decimal price;          // of acquisition
    Cell adjustment = {};   // to that
    Cell interestRate = {}; // of a letter

    // The thirteen cells follow the column order; after them come both realisation values and the
    // admission, where anything but "S", blank included, becomes "N". The cells under "Autorizac."
    // and "Vencim." stay empty on every line, as the maturity is shown below the acquisition date
    // in the second column.
    Holding holding(Names &names) const
    {
        // Having an interest rate marks a letter here. Its undue interest is the nominal less the
        // value: 1000 against 980 shows 20, while a value of 1000 or more leaves the cell empty
        // instead of showing zero or a negative amount.
        const bool funded = listed("FV PF", valuation), discounted = !interestRate.empty() && nominal > own;
        return {{names.instrument(instrument)[INSTRUME::ItrNom],
                 acquired.shown() + "\n" + matures.shown(),
                 valuation,
                 withRate(names.currency(currency), rate),
                 nominal,
                 interestRate,
                 discounted ? nominal - own : Cell(),
                 {},
                 funded ? price : Cell(),
                 funded ? adjustment : Cell(),
                 {},
                 own,
                 national},
                own,
                national,
                admitted == "S" ? "S" : "N"};
    }
};

// The rate is handed on for letters alone, because holding() takes a filled interestRate as the
// sign of one. The adjustment is the sum of two stored parts.
Security ofState(const Row<VALESTVD> &row, const StateSecurityValue &worth)
{
    return {.instrument = row[VALESTVD::valestid],
            .acquired = row[VALESTVD::valestfeca],
            .matures = row[VALESTVD::valestfchv],
            .valuation = row[VALESTVD::valestvalt],
            .admitted = row[VALESTVD::valestadm],
            .currency = row[VALESTVD::ValEstMonI],
            .rate = row[VALESTVD::valesttc],
            .nominal = row[VALESTVD::valestvnom],
            .own = worth.realisation,
            .national = worth.realisationNational,
            .price = row[VALESTVD::valestprea],
            .adjustment = row[VALESTVD::valestajuf] + row[VALESTVD::valestajuc],
            .interestRate = isLetter(row[VALESTVD::ValEstTIt]) ? row[VALESTVD::valestcupc] : Cell()};
}

// These rows carry no maturity of their own here, so it is read from the instrument. Adjustment
// and interest rate keep their empty defaults, which leaves both letter columns blank.
Security ofTrust(const Row<VALEMPU> &row, Names &names)
{
    return {.instrument = row[VALEMPU::OblItrId],
            .acquired = row[VALEMPU::ValEmpFecA],
            .matures = names.instrument(row[VALEMPU::OblItrId])[INSTRUME::ItrFchVtoF],
            .valuation = row[VALEMPU::ValEmpValT],
            .admitted = row[VALEMPU::ValEmpAdm],
            .currency = row[VALEMPU::ValEmpMonI],
            .rate = row[VALEMPU::TipCamImp],
            .nominal = row[VALEMPU::ValEmpVnMO],
            .own = row[obligationValue.own],
            .national = row[obligationValue.national],
            .price = row[VALEMPU::ValEmpPreA]};
}

} // namespace

void riii4i(Tables &tables, Output &output, const Filing &filing, std::string_view prefix)
{
    // The prefix may arrive padded with blanks. They must go before it is used to find the title
    // and to build the longer account with "99." at its end.
    const std::string accounts(withoutTrailingBlanks(prefix));
    auto rows = asStored(tables.rows(VALESTVD::ivalest5, filing, Beginning{accounts}));
    // Orders by the stored bytes of currency, then of instrument type. Being stable, the sort
    // leaves rows that agree in both in the order in which they were read.
    std::ranges::stable_sort(rows, {}, [](const AnyRow &row) {
        return std::pair(row.bytes(VALESTVD::ValEstMonI.index), row.bytes(VALESTVD::ValEstTIt.index));
    });

    Names names(tables);
    StateValuation valuation(tables);
    std::vector<Holding> holdings;
    for (const auto &row : rows)
        holdings.push_back(ofState(row, valuation.of(row, row[VALESTVD::valestid])).holding(names));
    // Just the two accounts of state issues have these further securities: for "1.2.1." they are
    // read from "1.2.1.99.". They are added after the sort, so they follow the other lines
    // whatever their currency.
    if (listed("1.2.1. 1.2.10.1.", accounts))
        for (const auto &row : tables.rows(VALEMPU::ivalemp5, filing, accounts + "99."))
            holdings.push_back(ofTrust(row, names).holding(names));

    // The shared description is constant, so the title goes into a copy. A prefix that isn't in
    // the map still prints, with no title set.
    Holdings report = stateSecurities;
    if (const auto title = titles.find(accounts); title != titles.end())
        report.title = title->second;
    printHoldings(tables, output, filing, report, std::move(holdings));
}
