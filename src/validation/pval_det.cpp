// Each shown line against the total of its detail rows and against the sum of its sub-accounts, and the hidden
// ones that still hold an amount.
#include "validation/checks.h"

namespace {

constexpr Date movedDown(31, 3, 2003); // the detail of 1.2.2.2. is entered in 1.2.2.2.1. from then on

bool hasDetailRows(const BalanceLine &line, Date reportDate)
{
    // For these two accounts the date decides and the line's own mark is ignored, so that just one
    // of them has the detail: 1.2.2.2. on 31/12/2002, 1.2.2.2.1. on 31/3/2003.
    if (line.account.code == "1.2.2.2.")
        return reportDate < movedDown;
    if (line.account.code == "1.2.2.2.1.")
        return reportDate >= movedDown;
    return line.detail == '*';
}

// In columns, as these findings stand below each other.
std::string wide(const Amount &amount)
{
    const std::string text = figure(amount);
    // "-1234,50" has 8 characters and gets 7 blanks in front. The test also protects the unsigned
    // subtraction; a longer figure is left whole.
    return text.size() < 15 ? std::string(15 - text.size(), ' ') + text : text;
}

Finding differs(const char *text, const BalanceLine &line, const Amount &amount, const Amount &other)
{
    return {Finding::Error, filled(text, {line.account.code, wide(amount), wide(other)})};
}

void compareDetails(const CheckedFiling &checked, const BalanceLine &line, Findings &findings)
{
    const Amount difference = (line.amount - line.detailTotal).absolute();
    const auto report = [&](const char *text) {
        findings.push_back(differs(text, line, line.amount, line.detailTotal));
    };
    constexpr char notTheTotal[] = "El importe del Nivel {} no coincide con el total del cuadro de detalle "
                                   "correspondiente: {} - {}";
    // A difference of exactly 1 still passes.
    if (hasDetailRows(line, checked.filing.reportDate) && difference > 1)
        report(notTheTotal);
    if (line.detail != 'M')
        return;
    // An account with rows in foreign currency is measured against its own amount: 1000000 allows
    // a difference of 500. For small amounts this is stricter than the fixed 1, and an amount of 0
    // allows none.
    if (!checked.foreign.contains(line.account)) {
        if (difference > 1)
            report(notTheTotal);
    } else if (difference > (line.amount * Decimal(5, 4)).absolute()) {
        report("Existe una diferencia de más del 0,05 % entre el importe del Nivel {} y el total del cuadro de detalle "
               "correspondiente: {} - {}");
    }
}

void compareParents(const CheckedFiling &checked, Findings &findings)
{
    std::map<int, Amount> own, ofChildren; // by the account's place in the chart
    for (const BalanceLine &line : checked.lines) {
        // A hidden line counts neither as a parent's amount nor in its parent's sum.
        if (!line.shown)
            continue;
        own[line.place] = line.amount;
        if (line.parent != 0)
            ofChildren[line.parent] += line.amount;
    }
    for (const auto &[place, sum] : ofChildren) {
        // No tolerance here, unlike the detail totals. For a parent without a shown line,
        // own[place] adds an empty amount, which is then compared with the sum.
        if (sum == own[place])
            continue;
        // Finds the account again by its place, since the maps hold no code; if no line of the
        // filing has that place, nothing is reported.
        for (const BalanceLine &line : checked.lines)
            if (line.place == place)
                findings.push_back(differs("El importe del Nivel {} no coincide con la suma de sus subniveles: {} - {}",
                                           line, own[place], sum));
    }
}

// No total counts these amounts, but the reports by branch print them.
void findLeftBehind(const CheckedFiling &checked, Findings &findings)
{
    constexpr char text[] =
        "ADVERTENCIA: El Nivel {} está oculto porque su rama no está autorizada, pero tiene importe: {}";
    // An account that is hidden for another reason than its branch isn't in withoutBranch and
    // gives no warning.
    for (const BalanceLine &line : checked.lines)
        if (!line.shown && !line.amount.isZero() && checked.withoutBranch.contains(line.account))
            findings.push_back({Finding::Warning, filled(text, {line.account.code, figure(line.amount)})});
}

} // namespace

Findings pval_det(const CheckedFiling &checked, Progress &progress)
{
    Findings findings;
    for (const BalanceLine &line : checked.lines) {
        if (!line.shown)
            continue;
        progress.say(std::to_string(line.place) + " - " + line.account.code + " - " + line.name);
        // Place 0 marks an account that the chart lacks. Its details are still compared below.
        if (line.place == 0)
            findings.push_back(
                {Finding::Error, filled("El Nivel {} no está en el Plan de Cuentas", {line.account.code})});
        compareDetails(checked, line, findings);
    }
    // Clears the last account from the display before the checks that go over the filing as a
    // whole. Their findings follow those of the single lines.
    progress.say("");
    compareParents(checked, findings);
    findLeftBehind(checked, findings);
    return findings;
}
