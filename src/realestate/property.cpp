// The values of a property.
#include "realestate/property.h"

using P = VALINMOB;

Amount valinmneto(const Row<VALINMOB> &property)
{
    return property[P::valinmori] + property[P::valinmrev] - property[P::valinmamo];
}

Amount valinmchneto(const Row<VALINMOB> &property)
{
    return property[P::valinmchva] + property[P::valinmchre] - property[P::valinmcham];
}

Amount valinmcomp(const Row<VALINMOB> &property)
{
    const Amount appraised = property[P::valinmres], net = valinmneto(property), historic = valinmchneto(property);
    const bool valuedFromAppraisal = property[P::valinmfect] == property[P::valinmfecv];
    const bool bookedAtAppraisal = property[P::valinmfect] == property[P::valinmfeca];
    const bool cappedAtCost = property[P::ImpFecInf] > Date(31, 12, 2003) && property[P::ImpFecInf] < Date(30, 6, 2006);

    if (appraised > net && !valuedFromAppraisal && appraised > historic)
        return historic;
    if (appraised > net && !valuedFromAppraisal && !appraised.isZero())
        return appraised;
    if (appraised < net && !bookedAtAppraisal && !appraised.isZero())
        return appraised;
    if (appraised > historic && !bookedAtAppraisal && cappedAtCost)
        return historic;
    return net;
}
