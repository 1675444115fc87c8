// What the minimum capital takes from the balance: reserves for pending claims, and the figures of life
// insurance with mathematical reserve.
#include "mincapital/mincapital.h"

namespace {

// An account's amounts in those of its versions that haven't ended, the oldest first.
std::vector<Amount> amountsOf(Tables &tables, const Filing &filing, std::string_view account)
{
    std::vector<Amount> amounts;
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing, account)) {
        const auto entry = tables.find(PLANCTA::iplancta, account, line[BALANCE::ImpCtaFecD]);
        if (entry && (*entry)[PLANCTA::basctafech] >= filing.reportDate)
            amounts.push_back(line[BALANCE::impperact]);
    }
    return amounts;
}

Amount sum(Tables &tables, const Filing &filing, std::initializer_list<std::string_view> accounts)
{
    Amount total;
    for (const std::string_view account : accounts)
        for (const Amount &amount : amountsOf(tables, filing, account))
            total += amount;
    return total;
}

Amount last(Tables &tables, const Filing &filing, std::string_view account)
{
    const std::vector<Amount> amounts = amountsOf(tables, filing, account);
    return amounts.empty() ? Amount() : amounts.back();
}

} // namespace

// Those of general insurance are the reserves of all branches less those of life, 8 and 9.
Amount generalReserveAtStart(Tables &tables, const Filing &filing)
{
    return sum(tables, filing, {"17.1.", "17.2."}) -
           sum(tables, filing,
               {"17.1.1.8.", "17.1.2.8.", "17.1.3.8.", "17.1.4.8.", "17.2.1.8.", "17.2.2.8.", "17.2.3.8.", //
                "17.1.1.9.", "17.1.2.9.", "17.1.3.9.", "17.1.4.9.", "17.2.1.9.", "17.2.2.9.", "17.2.3.9."});
}

Amount generalReserveAtEnd(Tables &tables, const Filing &filing)
{
    return sum(tables, filing, {"2.2.5.1.1.", "2.2.5.2.1.", "2.2.5.3.", "2.2.5.4.1.", "2.2.6.1.1.", "2.2.6.3."}) -
           sum(tables, filing,
               {"2.2.5.1.1.8.", "2.2.5.2.1.8.", "2.2.5.3.8.", "2.2.5.4.1.8.", "2.2.6.1.1.8.", "2.2.6.3.8."});
}

// Those of life are of life without mathematical reserve, 8.2, and of group disability and death.
Amount lifeReserveAtStart(Tables &tables, const Filing &filing)
{
    return sum(tables, filing,
               {"17.1.1.8.2.", "17.1.2.8.2.", "17.1.3.8.2.", "17.2.1.8.2.", "17.2.2.8.2.", "17.2.3.8.2."}) +
           sum(tables, filing,
               {"17.1.1.9.1.", "17.1.2.9.1.", "17.1.3.9.1.", "17.1.4.9.1.", //
                "17.2.1.9.1.", "17.2.2.9.1.", "17.2.3.9.1.", "17.2.4.9.1."});
}

Amount prspvida(Tables &tables, const Filing &filing)
{
    return sum(tables, filing,
               {"2.2.5.1.1.8.2.", "2.2.5.2.1.8.2.", "2.2.5.3.8.2.", "2.2.5.4.1.8.2.", //
                "2.2.6.1.1.8.2.", "2.2.6.3.8.2."}) +
           sum(tables, filing,
               {"2.2.10.1.1.1.", "2.2.10.1.1.2.1.", "2.2.10.1.1.3.1.", // death
                "2.2.10.1.2.1.", "2.2.10.1.2.2.1.", "2.2.10.1.2.3.1.", // transitory subsidy
                "2.2.10.1.3.1.", "2.2.10.1.3.2.1.", "2.2.10.1.3.3.1.", // total disability
                "2.2.10.1.4.1.", "2.2.10.1.5.1."});
}

MathematicalReserveMargin ptotal8(Tables &tables, const Filing &filing)
{
    return {
        .insured = last(tables, filing, "14.1."),
        .reserve = sum(tables, filing,
                       {"2.2.3.1.", "2.2.4.1.", "2.2.10.1.1.1.", "2.2.10.1.2.1.", "2.2.10.1.3.1.", "2.2.10.2."}),
        .cededInsured = last(tables, filing, "14.3."),
        .cededReserve = -sum(tables, filing, {"2.2.3.2.", "2.2.4.2."}), // negative in the balance
    };
}
