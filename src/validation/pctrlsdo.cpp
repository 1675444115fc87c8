// Opening balances: what a filing carries over agrees with where it comes from.
#include "validation/checks.h"

namespace {

enum class Test { Policies, OtherAccounts, StartOfYear };

// Companies for which the supervisor waives a test.
constexpr struct
{
    Test test;
    std::string_view entityType; // blank: any
    std::string_view company;
    Date from, until;
} waived[] = {
    {Test::Policies, "A", "0002", {1, 1, 2013}, {31, 12, 2013}},
    {Test::Policies, "A", "0016", {30, 6, 2013}, {31, 12, 2013}},
    {Test::OtherAccounts, "", "0016", {1, 1, 2013}, {31, 12, 2013}},
    {Test::StartOfYear, "", "0016", {1, 1, 2013}, {31, 12, 2013}},
};

bool applies(Test test, const Filing &filing)
{
    for (const auto &waiver : waived)
        if (waiver.test == test && waiver.company == filing.company &&
            (waiver.entityType.empty() || waiver.entityType == filing.entityType) && waiver.from <= filing.reportDate &&
            filing.reportDate <= waiver.until)
            return false;
    return true;
}

// The previous amounts of some accounts, or of all but these, against the filing of the previous year's end.
void compare(const CheckedFiling &checked, Findings &findings, const char *accounts, bool allBut = false)
{
    for (const BalanceLine &line : checked.lines) {
        const auto then = checked.yearEnd.find(line.account.code);
        if (within(accounts, line.account.code) != allBut && then != checked.yearEnd.end() &&
            then->second != line.previous)
            findings.push_back(
                {Finding::Warning,
                 filled("ADVERTENCIA: El importe anterior del Nivel {}: {} no coincide con el importe al "
                        "cierre del ejercicio anterior: {}",
                        {line.account.code, line.previous.shown(2), then->second.shown(2)})});
    }
}

void pctrlg1p(const CheckedFiling &checked, Findings &findings) // policies, group I
{
    compare(checked, findings, "6.");
}

void pctrlg2p(const CheckedFiling &checked, Findings &findings) // policies, group II
{
    compare(checked, findings, "7. 9.");
}

void pctrlcom(const CheckedFiling &checked, Findings &findings)
{
    compare(checked, findings, "6. 7. 9.", true);
}

// Accounts that tell the beginning of the fiscal year keep their amounts until its end.
void compareWithStartOfYear(const CheckedFiling &checked, Findings &findings)
{
    for (const BalanceLine &line : checked.lines)
        if (within("6.1. 7.1. 9.3. 9.7.", line.account.code) && line.amount != line.previous)
            findings.push_back(
                {Finding::Error, filled("El importe del Nivel {}: {} no coincide con el importe al comienzo del "
                                        "ejercicio: {}",
                                        {line.account.code, line.amount.shown(2), line.previous.shown(2)})});
}

} // namespace

Findings pctrlsdo(const CheckedFiling &checked, bool query)
{
    Findings findings;
    const Filing &filing = checked.filing;
    if (query || filing.reportDate.month() == 3) {
        if (applies(Test::Policies, filing)) {
            pctrlg1p(checked, findings);
            pctrlg2p(checked, findings);
        }
        if (applies(Test::OtherAccounts, filing))
            pctrlcom(checked, findings);
    } else if (!checked.first && applies(Test::StartOfYear, filing)) {
        compareWithStartOfYear(checked, findings);
    }
    return findings;
}
