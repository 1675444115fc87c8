// The branches that enter the minimum capital.
#include "company/company.h"

namespace {

constexpr Date never(30, 12, 1899); // how some rows write that an authorisation has no end

bool counts(Tables &tables, int branch)
{
    if (branch == 8 || branch == 9)
        return false;
    const auto row = tables.find(RAMAS::iramas, branch);
    return row && (*row)[RAMAS::ramcapmin] == "S";
}

} // namespace

int pcntrams(Tables &tables, const Filing &filing, std::string_view source)
{
    int count = 0;
    if (source == "KVN") {
        for (const auto &branch : tables.rows(EMPRAMAU::iempres3, filing.entityType, filing.company)) {
            const Date until = branch[EMPRAMAU::empramfech];
            count += branch[EMPRAMAU::empramfecd] <= filing.reportDate &&
                     (until.empty() || until >= filing.reportDate) && counts(tables, branch[EMPRAMAU::empramsec]);
        }
    } else if (source == "EMP") {
        for (const auto &branch : tables.rows(RAMASAUT::iparame2, filing)) {
            const Date until = branch[RAMASAUT::parramfech];
            count += (until.empty() || until == never) && counts(tables, branch[RAMASAUT::parramsec]);
        }
    }
    return count;
}
