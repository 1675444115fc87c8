// The company's address and branches.
#include "example/books.h"

namespace example {

// Completes the filing's PARAME row with address and contact data, then gives the filing a row for
// each branch that EMPRAMAU lists for the company. The PARAME row has to exist already, since it
// is looked up and changed, not created. The branches are committed as one group before pctavis
// runs, so it finds them stored.
void enterCompany(Tables &tables)
{
    auto company = *tables.find(PARAME::inotaste, filing);
    company.set(PARAME::parciacodp, "VD").set(PARAME::parciadir, "Avenida del Puerto 1200");
    company.set(PARAME::parciaciu, "Puerto Velmo").set(PARAME::parciadep, "Velmo").set(PARAME::parciacp, "11000");
    company.set(PARAME::parciatel, "2916 0000").set(PARAME::parciaema, "info@asegnac.example");
    company.set(PARAME::parciatote, 312).set(PARAME::parsoadir, "Avenida del Puerto 1210");
    tables.save(company);

    Group branches(tables); // all that the supervisor authorised
    for (const auto &branch : tables.rows(EMPRAMAU::iempres3, filing.entityType, filing.company))
        branches.insert(Row<RAMASAUT>()
                            .set(filing)
                            .set(RAMASAUT::parramsec, branch[EMPRAMAU::empramsec])
                            .set(RAMASAUT::parramfecd, branch[EMPRAMAU::empramfecd])
                            .set(RAMASAUT::parramfech, branch[EMPRAMAU::empramfech]));
    branches.commit();
    pctavis(tables, filing);
}

} // namespace example
