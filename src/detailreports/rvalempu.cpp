// III.4.iii and III.5.iv: securities of national companies.
#include "detailreports/detailreports.h"

#include "detailreports/holdings.h"
#include "statesecurities/values.h"

namespace {

// Lists company securities, quoted and unlisted, for one side of the business. The filing's date
// and company decide which accounts belong to it, and the account and type of each row decide
// which stored fields fill its line. Some columns therefore have a double heading, as shares and
// other securities show different figures in them. The ten cells of holdingOf must keep this
// order.
const Holdings companySecurities{
    .document = "Valempvd",
    .columns =
        {texts("TIPO DE INSTRUMENTO", 110),
         texts("DESCRIPCION", 130),
         texts("INSTITUCIÓN", 150),
         dates("FECHA ADQ."),
         texts("MONEDA\nTIPO DE CAMBIO", 120),
         {"VALOR NOMINAL MO", 90},
         {"VALOR NETO ADQ./ PRECIO ADQ.", 90},
         {.title = "ÚLT. COTIZ. MERCADO/ PRECIO MERCADO SIN CUPÓN", .width = 100, .decimals = 5, .thousands = false},
         {"VALOR REALIZACION M/O", 95},
         {"VALOR REALIZACION M/N", 100}},
    .headHeight = 233,
    .lineHeight = 37,
};

// The account of unlisted securities was split in March 2003; one company did so a quarter earlier.
std::string_view accountsOf(const Filing &filing, bool previsional)
{
    if (previsional)
        return "1.2.10.4.";
    // This company's filing for December 2002 accepts the undivided account and both its parts, so
    // rows are found under either form.
    if (filing.company == "0001" && filing.reportDate == Date(31, 12, 2002))
        return "1.2.2.1. 1.2.2.2. 1.2.2.2.1. 1.2.2.2.2.";
    // The date itself already belongs to the split: a filing of 31/3/2003 reads the two parts, one
    // of 31/12/2002 the undivided 1.2.2.2.
    return filing.reportDate < Date(31, 3, 2003) ? "1.2.2.1. 1.2.2.2." : "1.2.2.1. 1.2.2.2.1. 1.2.2.2.2.";
}

// Currency and rate are passed once more after the admission, apart from the cell that joins them
// as text; the reports without groups leave them out.
Holding holdingOf(const Row<VALEMPU> &row, Names &names)
{
    const std::string type = row[VALEMPU::valEmpTitI], currency = row[VALEMPU::ValEmpMonI];
    const bool quoted = listed("1.2.2.1. 1.2.10.4.", row[VALEMPU::ImpCtaCod]), share = isShare(type);
    // Quoted securities are described by their instrument, but shares only from
    // sharesHaveInstruments on. Earlier shares and all unlisted securities show the description
    // stored in the row.
    const bool byInstrument = quoted && (!share || row[VALEMPU::ImpFecInf] >= sharesHaveInstruments);
    // Being unlisted comes first: an unlisted share takes unlistedValue, not listedShareValue. The
    // same pair of fields must supply both the cells and the values after them, or lines and
    // totals would differ.
    const CompanyValue &value = !quoted ? unlistedValue : share ? listedShareValue : obligationValue;
    return {{names.type(type), row[byInstrument ? VALEMPU::OblItrId : VALEMPU::ValEmpDen],
             quoted ? names.institution(row[VALEMPU::ValEmpInsI]) : row[VALEMPU::ValENCEmi],
             day(row[VALEMPU::ValEmpFecA]), withRate(names.currency(currency), row[VALEMPU::TipCamImp]),
             row[VALEMPU::ValEmpVnMO], row[share ? VALEMPU::ValEmpVNAd : VALEMPU::ValEmpPreA],
             row[share ? VALEMPU::ValEmpUltC : VALEMPU::ONNPreSC], row[value.own], row[value.national]},
            row[value.own],
            row[value.national],
            row[VALEMPU::ValEmpAdm],
            currency,
            row[VALEMPU::TipCamImp]};
}

} // namespace

void rvalempu(Tables &tables, Output &output, const Filing &filing, std::string_view side)
{
    // Anything but "N" counts as the previsional side, a blank included.
    const bool previsional = side != "N";
    Names names(tables);
    std::vector<Holding> holdings;
    for (const auto &row : asStored(tables.rows(VALEMPU::ivalempu, filing)))
        if (listed(accountsOf(filing, previsional), row[VALEMPU::ImpCtaCod]))
            holdings.push_back(holdingOf(row, names));

    Holdings report = companySecurities;
    report.title = previsional
                       ? "III.5.iv - Valores emitidos por empresas públicas o privadas - Seguros Previsionales"
                       : "III.4.iii - Valores emitidos por empresas públicas o privadas - Seguros no Previsionales";
    printHoldings(tables, output, filing, report, std::move(holdings));
}
