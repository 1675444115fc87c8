// The values and totals of state and company securities.
#include "statesecurities/values.h"

#include "accountdetail/totals.h"

// The form of a state security words its accrued interest by this: "Interés corrido (%)" for these
// four types, "Cupón corrido (%)" for the others that have such a figure.
bool isLetter(std::string_view type)
{
    return listed("LT LRM LTUI LRUI", type);
}

Row<VALESTVD> stateSecurity(const AnyRow &place, const Row<INSTRUME> &instrument)
{
    const Date matures = instrument[INSTRUME::ItrFchVtoF];
    // takeLike has to come before the chain below, which reads the report date from the new row's
    // own filing.
    Row<VALESTVD> row;
    row.takeLike(place);
    // The maturity must lie strictly before the report date to give VE. With a report of 31/12, an
    // instrument that matured on 30/12 is VE, while one that matures on 31/12 is still PM. So is
    // one without a maturity date.
    return row.set(VALESTVD::valestid, instrument[INSTRUME::ItrId])
        .set(VALESTVD::ItrId, instrument[INSTRUME::ItrId])
        .set(VALESTVD::ValEstTIt, instrument[INSTRUME::ItrTItId])
        .set(VALESTVD::ValEstMonI, instrument[INSTRUME::ItrMonId])
        .set(VALESTVD::valestfchv, matures)
        .set(VALESTVD::valestvalt, matures && matures < row.filing().reportDate ? "VE" : "PM")
        .set(VALESTVD::valestadm, "S")
        .set(VALESTVD::valestcotm, "S");
}

Amount listedValue(const Row<VALEMPU> &security)
{
    const std::string type = security[VALEMPU::valEmpTitI];
    // Shares keep their national value in a field of their own; the other three kinds share that
    // of the obligations.
    if (isShare(type))
        return security[listedShareValue.national];
    return isObligation(type) || isTrust(type) || isStateTrust(type) ? security[obligationValue.national] : Amount();
}

Amount pimpvale(Tables &tables, const Filing &filing, const Account &account)
{
    StateValuation valuation(tables);
    Amount sum = sumOf(tables, VALEMPU::ivalemp5, obligationValue.national, filing, account);
    // The company rows above hold a figure that can be added as it stands, but a state security
    // has to be valued row by row.
    for (const auto &security : tables.rows(VALESTVD::ivalest5, filing, account.code, account.from))
        sum += valuation.of(security, security[VALESTVD::valestid]).realisationNational;
    return sum;
}

Amount ptotvrva(Tables &tables, const Filing &filing, const Account &account)
{
    Amount sum;
    // Goes through listedValue, as the panel's column does, because the field to add depends on
    // the type of each row.
    for (const auto &security : tables.rows(VALEMPU::ivalemp5, filing, account.code, account.from))
        sum += listedValue(security);
    return sum;
}

Amount pimpvncm(Tables &tables, const Filing &filing, const Account &account)
{
    return sumOf(tables, VALEMPU::ivalemp5, unlistedValue.national, filing, account);
}
