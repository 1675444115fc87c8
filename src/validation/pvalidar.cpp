// The validation run and the store of its findings.
#include "validation/checks.h"

#include <array>

namespace {

// Runs the four checks on one reading of the balance and replaces the user's stored findings for
// the filing. pvalidar joins the lists, and pguardar puts the removal of the old rows and the
// insertion of the new ones into one Group, committed at the end.
constexpr int lastNumber = 9999; // that a finding can have

// Deletes what earlier validations by this user found in the filing.
void plimperr(Tables &tables, Group &changes, const Filing &filing, const std::string &user)
{
    for (const auto &finding : tables.rows(ERRORES::ierrores, filing, user))
        changes.remove(finding);
}

} // namespace

void pguardar(Tables &tables, const Filing &filing, const std::string &user, const Findings &findings)
{
    Group changes(tables);
    plimperr(tables, changes, filing, user);
    int number = 0;
    for (const Finding &finding : findings) {
        // Numbers start at 1. With 9999 findings all are stored; with 10000 the row numbered 9999
        // holds the notice instead of its finding, and the rest are dropped.
        const bool tooMany = ++number == lastNumber && findings.size() > lastNumber;
        changes.insert(
            Row<ERRORES>()
                .set(filing)
                .set(ERRORES::errusr, user)
                .set(ERRORES::ErrId, number)
                .set(ERRORES::ErrMsg, tooMany ? "Hay más errores. Corrija estos y valide nuevamente." : finding.text)
                .set(ERRORES::ErrTip, std::string(1, finding.kind)));
        if (tooMany)
            break;
    }
    changes.commit();
}

void pvalidar(Tables &tables, const Filing &filing, const std::string &user, bool query)
{
    const CheckedFiling checked = readToCheck(tables, filing);
    Findings all;
    // Braces evaluate from left to right, so this order decides the stored numbers.
    for (Findings &found : std::array{pvalsign(checked), pctrlsdo(checked, query), pval_det(checked, tables.progress()),
                                      pval_ent(checked)})
        std::move(found.begin(), found.end(), std::back_inserter(all));
    pguardar(tables, filing, user, all);
}
