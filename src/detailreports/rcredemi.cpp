// III.4.viii: credits with the issuers of credit cards.
#include "detailreports/detailreports.h"

#include "detailreports/holdings.h"
#include "refdata/refdata.h"

namespace {

// Prints the credits with card issuers, with a total for each currency and one for all. rcredemi
// makes a Holding of each stored row, with seven cells in the order of the columns described here,
// and printHoldings sorts and adds them up.
const Holdings credits{
    .document = "Creditos Emisores Tarjetas Cre",
    .title = "III.4.viii - Créditos con Emisores de tarjetas de Crédito",
    .columns = {texts("INSTITUCIÓN", 260),
                texts("MONEDA", 160),
                figures("TIPO DE CAMBIO", 5),
                {"CRÉDITO MO NETO DE IVA", 125},
                {"IVA CORRESPONDIENTE AL SEGURO", 125},
                {"VALOR REALIZACION M/O", 125},
                {"VALOR REALIZACION M/N", 125}},
    .hasAdmitted = false,
    .headHeight = 233,
    .lineHeight = 49,
};

} // namespace

void rcredemi(Tables &tables, Output &output, const Filing &filing)
{
    auto rows = asStored(tables.rows(CREDTARJ::icredtar, filing));
    // Both sorts are stable, so within a currency the lines run by rate day and then as stored.
    // The last line of a group therefore has its latest day, and its rate converts the group's
    // total.
    std::ranges::stable_sort(rows, {}, [](const auto &row) { return row[CREDTARJ::TipCamFec]; });
    Names names(tables);
    Rates rates(tables);
    std::vector<Holding> holdings;
    for (const auto &row : rows) {
        const std::string currency = row[CREDTARJ::crtmonid];
        const Decimal rate = rates.of(currency, row[CREDTARJ::TipCamFec]);
        // The value includes the tax: 1000 net and 220 of tax make 1220, which at a rate of 40 is
        // 48800 in national currency.
        const Amount net = row[CREDTARJ::crtimpnetm], tax = row[CREDTARJ::crtimpivam], own = net + tax;
        holdings.push_back({.cells = {names.institution(row[CREDTARJ::InsId]), names.currency(currency), rate, net, tax,
                                      own, own * rate},
                            .own = own,
                            .national = own * rate,
                            .currency = currency,
                            .rate = rate});
    }
    printHoldings(tables, output, filing, credits, std::move(holdings));
}
