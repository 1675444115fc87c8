// III.4.vi: the fund shares on the accounts that aren't previsional.
#include "detailreports/detailreports.h"

#include "detailreports/holdings.h"
#include "refdata/refdata.h"

namespace {

// Lists fund shares with their exchange rate and their amounts in both currencies. Each stored row
// is checked against the chart of accounts, given its names and rate, and collected as a Holding
// for printHoldings. The six cells built below must keep the order of these columns.
const Holdings fundShares{
    .document = "III.4.vi - Cuotprts FI. BORRAR",
    .title = "III.4.vi - Cuotapartes de Fondos de Inversión",
    .columns = {texts("ADMINISTRADORA DE FONDOS DE INVERSION", 270),
                texts("FONDO DE INVERSION", 250),
                texts("MONEDA", 160),
                figures("TIPO DE CAMBIO", 5),
                {"IMPORTE MONEDA ORIGEN", 130},
                {"IMPORTE MONEDA NACIONAL", 130}},
    .groups = Holdings::Groups::None,
    .totalsOwn = true,
    .needsDelivery = true,
    .depth = 560,
    .admittedStays = Holdings::Neighbour::Previous,
};

} // namespace

void riii4viv(Tables &tables, Output &output, const Filing &filing)
{
    Names names(tables);
    Rates rates(tables);
    std::vector<Holding> holdings;
    for (const auto &row : asStored(tables.rows(CUOTAPAR::icuotapa, filing))) {
        // The account is looked up by code and date together, so the flag tested next is that of
        // the version the row refers to.
        const auto account = tables.find(PLANCTA::iplancta, row[CUOTAPAR::ImpCtaCod], row[CUOTAPAR::ImpCtaFecD]);
        // A row whose account isn't found is left out, just like one whose flag is other than "N".
        if (!account || (*account)[PLANCTA::basctaafep] != "N")
            continue;
        // A fund that isn't found leaves its name empty; the line and its amounts still count.
        const auto fund = tables.find(FDOSINV::ifdosinv, row[CUOTAPAR::FdIId], row[CUOTAPAR::AFIId]);
        const std::string currency = row[CUOTAPAR::cfimonid];
        const Amount own = row[CUOTAPAR::cfiimpmo], national = row[CUOTAPAR::cfiimpmn];
        holdings.push_back({{names.institution(row[CUOTAPAR::AFIId]), fund ? (*fund)[FDOSINV::fdinom] : "",
                             names.currency(currency), rates.of(currency, row[CUOTAPAR::TipCamFec]), own, national},
                            own,
                            national,
                            row[CUOTAPAR::cfiadm]});
    }
    printHoldings(tables, output, filing, fundShares, std::move(holdings));
}
