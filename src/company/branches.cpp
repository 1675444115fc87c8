// Reads a filing's authorisations.
#include "company/branches.h"

// Walks the filing's RAMASAUT rows and turns each that holds into its RAMAS row, counting both the
// first and the last day as authorised and an empty end as open.
std::vector<Row<RAMAS>> authorisedBranches(Tables &tables, const Filing &filing)
{
    std::vector<Row<RAMAS>> branches;
    for (const auto &authorised : tables.rows(RAMASAUT::iparame2, filing)) {
        const Date from = authorised[RAMASAUT::parramfecd], until = authorised[RAMASAUT::parramfech];
        if (from <= filing.reportDate && (until.empty() || until >= filing.reportDate))
            branches.push_back(tables.find(RAMAS::iramas, authorised[RAMASAUT::parramsec]).value_or(Row<RAMAS>()));
    }
    return branches;
}
