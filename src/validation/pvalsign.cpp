// Signs that accounts must have, or had better have.
#include "validation/checks.h"

namespace {

struct SignRule
{
    const char *accounts; // with all below them
    const char *except;
    int wrongSign;
    Finding::Kind kind;
    const char *text;
};

constexpr SignRule rules[] = {
    {"11.", "", -1, Finding::Error, "ERROR: Importe del Nivel {} debe ser positivo"},
    {"12.", "12.4.1.2. 12.5.1.2.", -1, Finding::Warning,
     "ADVERTENCIA: Importe del Nivel {} es negativo, si verifica que es correcto, incluya una explicación al respecto "
     "en las Notas a los Estados Contables."},
    {"12.4.1.2. 12.5.1.2.", "", +1, Finding::Warning,
     "ADVERTENCIA: Importe del Nivel {} es positivo, si verifica que es correcto, incluya una explicación al respecto "
     "en las Notas a los Estados Contables."},
};

} // namespace

Findings pvalsign(const CheckedFiling &checked)
{
    Findings findings;
    for (const SignRule &rule : rules)
        for (const BalanceLine &line : checked.lines)
            if (line.amount.sign() == rule.wrongSign && within(rule.accounts, line.account.code) &&
                !within(rule.except, line.account.code))
                findings.push_back({rule.kind, filled(rule.text, {line.account.code})});
    if (checked.amount("15.6.").sign() < 0) // alone: the accounts below it may be negative
        findings.push_back({Finding::Error, "Nivel 15.6. no puede ser negativo"});
    return findings;
}
