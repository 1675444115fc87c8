// Chapter 10: the filing's state and foreign securities in dollars.
#include "analyticbalance/statevaluation.h"

#include "refdata/refdata.h"

namespace {

// Both totals are in dollars. They stay exact fractions while rows are added up, and pcargcap
// rounds them once, when it sets an account's amount.
struct Sum
{
    Fraction nominal, realisation;
};

// What the chapter tells apart.
struct Securities
{
    Sum bonds, bills;         // of the central government
    Sum mortgageBank, others; // other issuers of the state
    Sum foreign;
};

// Each row ends in at most one of the sums, and a row that meets no test is left out. The caller
// must have made sure that dollar isn't zero, since it divides here.
void addStateSecurities(Tables &tables, const Filing &filing, const Decimal &dollar, Securities &sums)
{
    // One valuation serves the whole loop, so that instruments and quotes shared by many rows are
    // looked up once.
    StateValuation valuation(tables);
    for (const auto &row : tables.rows(VALESTVD::ivalestu, filing)) {
        const std::string account = row[VALESTVD::ImpCtaCod], type = row[VALESTVD::ValEstTIt];
        const StateSecurityValue worth = valuation.of(row, row[VALESTVD::ItrId]);
        // valesttc turns the row's currency into national money, and the division turns that into
        // dollars: with valesttc 5 and dollar 40, a nominal of 800 counts as 100. Rows in dollars
        // skip both steps and keep their exact amount.
        const Fraction rate = row[VALESTVD::ValEstMonI] == "US" ? Fraction(1) : row[VALESTVD::valesttc] / dollar;
        const Fraction nominal = row[VALESTVD::valestvnom];
        // Unless valued at "PM", a row counts with its price as a percentage plus the coupon:
        // nominal 1000, price 98 and coupon 12 give 992.
        const Fraction priced = row[VALESTVD::valestvalt] == "PM"
                                    ? Fraction(worth.realisation)
                                    : nominal * row[VALESTVD::valestpres] / 100 + worth.coupon;
        const auto add = [&](Sum &sum, const Fraction &realisation) {
            sum.nominal += nominal * rate;
            sum.realisation += realisation * rate;
        };
        // The order of the tests matters. These accounts win over the type, so a letter booked
        // here counts as a bond; a BBR falls through to the other issuers.
        if (listed("1.2.1.1. 1.2.10.1.1. 1.2.1.99. 1.2.10.1.99.", account) && type != "BBR")
            add(sums.bonds, priced);
        else if (type.starts_with("LT"))
            add(sums.bills, worth.realisation);
        else if (listed("1.2.7. 1.2.10.2.", account))
            add(sums.mortgageBank, worth.realisation);
        else if (listed("BBR LRM LBUI", type))
            add(sums.others, priced);
    }
}

void addForeignSecurities(Tables &tables, const Filing &filing, const Decimal &dollar, Securities &sums)
{
    for (const auto &row : tables.rows(VALEXT3::ivalex25, filing)) {
        const std::string currency = row[VALEXT3::valexmonid];
        // The row's own date picks its currency's rate, whereas dollar was taken at the report
        // date.
        const Fraction rate =
            currency == "US" ? Fraction(1) : exchangeRate(tables, currency, row[VALEXT3::TipCamFec]) / dollar;
        // A deposit counts with the same balance in both totals; other rows have a nominal and a
        // market amount of their own.
        const bool deposit = row[VALEXT3::valextinid] == "DP";
        const Amount balance = row[VALEXT3::valexcapmo] + row[VALEXT3::valexintde];
        sums.foreign.nominal += (deposit ? balance : row[VALEXT3::valexvnmo]) * rate;
        sums.foreign.realisation += (deposit ? balance : row[VALEXT3::valexvmmo]) * rate;
    }
}

} // namespace

// For callers without a group of their own: the changes are collected and committed here. When a
// reason is returned, nothing was added to them.
std::string pcargcap(Tables &tables, const Filing &filing)
{
    Group changes(tables);
    std::string why = pcargcap(tables, filing, changes);
    changes.commit();
    return why;
}

// Leaves the commit to the caller. The answer is empty on success, but also for a filing without
// type, company or date, where nothing is done.
std::string pcargcap(Tables &tables, const Filing &filing, Group &changes)
{
    if (filing.entityType.empty() || filing.company.empty() || filing.reportDate.empty())
        return {};
    // A filing without its ENTREGAS row gets 0 as well, and so the same message as a missing rate.
    // The test below keeps zero out of the divisions.
    const Decimal dollar = tables.find(ENTREGAS::ientreg1, filing) ? exchangeRate(tables, "US", filing.reportDate) : 0;
    if (dollar.isZero())
        return std::string("No está disponible el tipo de cambio del dólar") + whereRatesAre;
    Securities sums;
    addStateSecurities(tables, filing, dollar, sums);
    addForeignSecurities(tables, filing, dollar, sums);

    std::map<Account, Amount> amounts;
    const auto set = [&](const std::string &code, const Fraction &amount, Date from = {1, 1, 1996}) {
        amounts[{code, from}] = amount.rounded(2);
    };
    // Fills one branch of the chapter, for the nominal or the realisation amounts as the member
    // pointer says. The code must end in a dot, since the rest is appended: "10.1." and "1.2."
    // make "10.1.1.2.".
    const auto half = [&](const std::string &code, Fraction Sum::*of) {
        const Fraction bonds = sums.bonds.*of, bills = sums.bills.*of, foreign = sums.foreign.*of;
        const Fraction mortgageBank = sums.mortgageBank.*of, others = sums.others.*of;
        const Fraction total = bonds + bills + mortgageBank + others + foreign;
        const Date split(1, 12, 2002); // since when other issuers are told apart
        set(code, total);
        set(code + "1.", bonds + bills);
        set(code + "1.1.", bonds);
        set(code + "1.2.", bills);
        set(code + "2.", mortgageBank + others);
        set(code + "2.1.", mortgageBank, split);
        set(code + "2.2.", others, split);
        set(code + "2.3.", 0, split);
        set(code + "3.", foreign);
        // Unrounded, so that "10." is rounded from the exact sum: two halves of 0.004 show 0.00
        // each, but 0.01 together.
        return total;
    };
    set("10.", half("10.1.", &Sum::nominal) + half("10.2.", &Sum::realisation));
    pcrearct(tables, filing, amounts, changes);
    return {};
}

void pcargcta(Tables &tables, const Filing &filing, std::string_view accountCode)
{
    // Without a rate there is nothing to divide by, and no detail rows are written.
    const Decimal rate = exchangeRate(tables, "UR", filing.reportDate);
    if (rate.isZero())
        return;
    Group details(tables);
    // One detail row for each balance line of the account, with its amount in the other currency:
    // 1000 at a rate of 8 is stored as 125.00.
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing, accountCode)) {
        details.insert(Row<CTAXMONE>()
                           .set(filing)
                           .set(CTAXMONE::ImpCtaCod, accountCode)
                           .set(CTAXMONE::ImpCtaFecD, line[BALANCE::ImpCtaFecD])
                           .set(CTAXMONE::cxmmonid, "UR")
                           .set(CTAXMONE::cxmimpmo, (line[BALANCE::impperact] / rate).rounded(2))
                           .set(CTAXMONE::TipCamFec, filing.reportDate));
    }
    details.commit();
}
