// Signs that accounts must have, or had better have.
#include "validation/checks.h"

namespace {

// Checks the signs of accounts by a table of rules. For each rule pvalsign either tests one
// account's amount or goes through the balance lines that the rule covers, and the shared test
// adds a finding of the rule's kind when the sign is the wrong one.
struct SignRule
{
    const char *accounts;
    enum : std::uint8_t { AndBelow, Alone } reach; // alone: one account, in its latest version
    const char *except;
    // -1 reports negative amounts, +1 positive ones. An amount of zero has neither sign and passes
    // both.
    int wrongSign;
    Finding::Kind kind;
    const char *text;
};

// The second and third rows belong together: what the second leaves out, the third takes up with
// the opposite sign. A code added to one list must be added to the other, or it is tested for both
// signs or for neither.
constexpr SignRule rules[] = {
    {"11.", SignRule::AndBelow, "", -1, Finding::Error, "ERROR: Importe del Nivel {} debe ser positivo"},
    {"12.", SignRule::AndBelow, "12.4.1.2. 12.5.1.2.", -1, Finding::Warning,
     "ADVERTENCIA: Importe del Nivel {} es negativo, si verifica que es correcto, incluya una explicación al respecto "
     "en las Notas a los Estados Contables."},
    {"12.4.1.2. 12.5.1.2.", SignRule::AndBelow, "", +1, Finding::Warning,
     "ADVERTENCIA: Importe del Nivel {} es positivo, si verifica que es correcto, incluya una explicación al respecto "
     "en las Notas a los Estados Contables."},
    {"15.6.", SignRule::Alone, "", -1, Finding::Error, "Nivel {} no puede ser negativo"},
};

} // namespace

Findings pvalsign(const CheckedFiling &checked)
{
    Findings findings;
    for (const SignRule &rule : rules) {
        const auto test = [&](std::string_view code, const Amount &amount) {
            if (amount.sign() == rule.wrongSign)
                findings.push_back({rule.kind, filled(rule.text, {code})});
        };
        if (rule.reach == SignRule::Alone) {
            test(rule.accounts, checked.amount(rule.accounts));
            continue;
        }
        for (const BalanceLine &line : checked.lines)
            if (within(rule.accounts, line.account.code) && !within(rule.except, line.account.code))
                test(line.account.code, line.amount);
    }
    return findings;
}
