// The filing in force, its branches and its version stamp.
#include "appshell/session.h"

#include "company/branches.h"
#include "refdata/refdata.h"

namespace {

// A new delivery goes on where the company's earliest one stands.
void addDeliveries(Tables &tables, Date reportDate)
{
    // A company may have several data rows; the first in index order decides what is carried over,
    // because the later ones find the row it inserted.
    for (const auto &data : tables.rows(PARAME::inotaste)) {
        const Filing earliest = data.filing();
        const Filing now{earliest.entityType, earliest.company, reportDate, 0};
        // A delivery that already stands at this date is left as it is, so a repeated run adds
        // nothing.
        if (tables.find(ENTREGAS::ientreg1, now))
            continue;
        auto delivery = Row<ENTREGAS>().set(now);
        if (const auto before = tables.find(ENTREGAS::ientreg1, earliest))
            delivery.set(ENTREGAS::infulttrf, (*before)[ENTREGAS::infulttrf])
                .set(ENTREGAS::infauterr, (*before)[ENTREGAS::infauterr]);
        tables.insert(delivery);
    }
}

} // namespace

void pdatemp(Tables &tables, Session &session)
{
    const auto filing = filingInForce(tables);
    // Without a filing in force the session gets an empty one, which hasFiling() reports as false,
    // and no deliveries are added for want of a date.
    session.filing = filing.value_or(Filing());
    session.company = companyName(tables, session.filing);
    if (filing)
        addDeliveries(tables, filing->reportDate);
}

Branches pverrama(Tables &tables, const Filing &filing)
{
    Branches branches;
    for (const Row<RAMAS> &branch : authorisedBranches(tables, filing)) {
        const std::string code = branch[RAMAS::ramcod];
        if (code == "VI")
            branches.life = true;
        else if (code == "VP")
            branches.pensionLife = true;
        else
            branches.others = true;
        // Tested apart from the chain above, since vehicles also count among the others: "VE" sets
        // both flags, while "VI" sets life alone.
        if (code == "VE")
            branches.vehicles = true;
    }
    return branches;
}

void pactvers(Tables &tables, const Filing &filing, std::string_view version)
{
    Group changes(tables);
    // Rows that already carry this version are not written again.
    for (auto data : tables.rows(PARAME::inotaste, filing))
        if (data[PARAME::parver] != version)
            changes.save(data.set(PARAME::parver, version));
    changes.commit();
}
