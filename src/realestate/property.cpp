// The values of a property.
#include "realestate/property.h"

using P = VALINMOB;

// Book value: original plus revaluation less amortisation, so 1000 + 200 - 150 = 1050. Nothing
// keeps it from being negative.
Amount valinmneto(const Row<VALINMOB> &property)
{
    return property[P::valinmori] + property[P::valinmrev] - property[P::valinmamo];
}

// The same sum over the historic cost, which valinmcomp uses as a ceiling.
Amount valinmchneto(const Row<VALINMOB> &property)
{
    return property[P::valinmchva] + property[P::valinmchre] - property[P::valinmcham];
}

// Chooses between book value, appraisal and historic cost; the order of the cases matters. With
// net 100, historic 120 and dates that all differ, an appraisal of 150 gives 120, one of 110 gives
// 110, one of 80 gives 80, and one of 0 gives the net 100.
Amount valinmcomp(const Row<VALINMOB> &property)
{
    const Amount appraised = property[P::valinmres], net = valinmneto(property), historic = valinmchneto(property);
    const bool valuedFromAppraisal = property[P::valinmfect] == property[P::valinmfecv];
    const bool bookedAtAppraisal = property[P::valinmfect] == property[P::valinmfeca];
    // Both ends are excluded: reports of 31 December 2003 and of 30 June 2006 aren't capped by
    // this.
    const bool cappedAtCost = property[P::ImpFecInf] > Date(31, 12, 2003) && property[P::ImpFecInf] < Date(30, 6, 2006);

    if (appraised > net && !valuedFromAppraisal && appraised > historic)
        return historic;
    // An appraisal of zero means there is none. The test matters here when the net is negative, as
    // zero would then be the greater.
    if (appraised > net && !valuedFromAppraisal && !appraised.isZero())
        return appraised;
    if (appraised < net && !bookedAtAppraisal && !appraised.isZero())
        return appraised;
    // Reached, for instance, when the appraisal equals the net: with both at 150 and a historic
    // cost of 120 the result is 120 within the capped dates and 150 outside them.
    if (appraised > historic && !bookedAtAppraisal && cappedAtCost)
        return historic;
    return net;
}

std::string neitherAdmittedNorNot(const Row<VALINMOB> &property)
{
    if (property[P::valinmadm] != "S" && property[P::valinmadm] != "N")
        return "Campo Admitido fuera del rango";
    return {};
}

// The two dates may be equal; a start of valuation after the report date is refused.
std::string valuedAfterReport(const Row<VALINMOB> &property)
{
    if (property[P::valinmfecv] > property[P::ImpFecInf])
        return "La fecha de comienzo de valuación, no puede ser posterior a la fecha de la información";
    return {};
}

std::string valuedAfterAppraisal(const Row<VALINMOB> &property)
{
    // Without a date of appraisal there is nothing to compare with, so the property passes.
    if (property[P::valinmfect] && property[P::valinmfecv] > property[P::valinmfect])
        return "La fecha de comienzo de valuación de VALORES CONTABLES, no puede ser mayor que la fecha de la última "
               "tasación";
    return {};
}

std::string acquiredAfterAppraisal(const Row<VALINMOB> &property)
{
    if (property[P::valinmfect] && property[P::valinmchfe] > property[P::valinmfect])
        return "La fecha de adquisición del inmueble, no puede ser posterior a la fecha de la última tasación";
    return {};
}

std::string appraisedWithinYear(const Row<VALINMOB> &property)
{
    const Date booked = property[P::valinmfeca], appraised = property[P::valinmfect];
    // Equal dates mean that the book value comes from that very appraisal, so they give no
    // warning. Neither does a distance of exactly 365 days, nor a missing date.
    if (booked && appraised && booked != appraised && appraised.daysSince(booked) < 365)
        return "Hay una diferencia menor a un año entre la fecha de adquisición o tasación de VALORES CONTABLES y la "
               "de la última tasación, podría haber un error";
    return {};
}
