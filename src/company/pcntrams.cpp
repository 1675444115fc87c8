// The number of branches on the cover page.
#include "company/branches.h"

namespace {

bool counts(Tables &tables, int branch)
{
    if (branch == 8 || branch == 9)
        return false;
    const auto row = tables.find(RAMAS::iramas, branch);
    return row && (*row)[RAMAS::ramcapmin] == "S";
}

} // namespace

// The two sources mean different things by the end of an authorisation, so they can't share a test. In the register
// it is a day, up to which a branch counts. In a filing, a branch counts while it has none, which may also be
// written 30/12/1899; one that is still to come excludes it already.
int pcntrams(Tables &tables, const Filing &filing, BranchesOf source)
{
    int count = 0;
    if (source == BranchesOf::Register) {
        for (const auto &branch : tables.rows(EMPRAMAU::iempres3, filing.entityType, filing.company)) {
            const Date until = branch[EMPRAMAU::empramfech];
            count += branch[EMPRAMAU::empramfecd] <= filing.reportDate &&
                     (until.empty() || until >= filing.reportDate) && counts(tables, branch[EMPRAMAU::empramsec]);
        }
    } else {
        constexpr Date none(30, 12, 1899);
        for (const auto &branch : tables.rows(RAMASAUT::iparame2, filing)) {
            const Date until = branch[RAMASAUT::parramfech];
            count += (until.empty() || until == none) && counts(tables, branch[RAMASAUT::parramsec]);
        }
    }
    return count;
}
