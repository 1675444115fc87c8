// The rows that carry a filing, and what hangs on them.
#include "company/company.h"

#include "refdata/refdata.h"

namespace {

// In the order in which users are told of them.
constexpr Dependant ofTransfer[] = {
    // clang-format off
    {CCTECO::iccteco3, " CCteCO "},     // the company as another one's coinsurer
    {VEXXEMIS::ivexxemi, " VExxEmisor "},
    {INVXINST::iinvxin3, " InvXInst "},
    {EMPINSCA::iempins3, " EmpInsCal "},
    {CTACTERP::ictacte6, " CtaCteRP "}, // as a reinsurer
    {CTACTERP::ictacte7, " CtaCteRP "}, // as a broker
    {CTACTERP::ictacte5, " CtaCteRP "},
    {PRIMXMON::iprimxm3, " PrimxMon "},
    {TEMPVIIF::itempvi1, " Tempviif "},
    {FINVXADM::ifinvxa3, " FInvxAdm "},
    {FIDXCONT::ifidxco3, " FidxCont "},
    {SINIESTV::isinies1, " SiniestVehiculos "},
    {APORTESC::iaporte1, " AportesCapital "},
    {ESTCOB::iestcob1, " EstCob "},
    {VALXEMIS::ivalxem3, " ValxEmis "},
    {VALINMOB::ivalinm1, " ValInmo1 "},
    {SINAPAGA::isinapa2, " SinaPagar "}, // as the other insurer
    {SINAPAGA::isinapa1, " SinaPagar "},
    {PATNETO::ipatnet1, " PatNeto "},
    {OTRPATR::iotrpat1, " OtrPatr "},
    {III2::iiii21, " III2 "},
    {SOLVSIN1::ii4i12, " SolvSin1 "},
    {SOLVPRI1::ii3i12, " SolvPri1 "},
    {EVPNIMP::ievpnim2, " EVPNImp "},
    {ERRORES::ierrore1, " Errores "},
    {DIVINVNP::idivinv1, " DivInvNP "},
    {CAPMIN::icapmin1, " CapMin "},
    {BUSOIMP::ibusoim2, " BUsoImp "},
    {BALANCE::ibalanc2, " Balance "},
    {PARAME::iaporte2, " Parame "},
    // clang-format on
};

} // namespace

int pobtultt(Tables &tables, const Filing &filing)
{
    if (!tables.find(ENTREGAS::ientreg1, filing))
        return 0;
    const auto last =
        tables.rows(TRANSFER::ibalance, filing.company, filing.entityType, filing.reportDate).backward().first();
    return last ? (*last)[TRANSFER::ImpNroTrf] : -1;
}

std::string transferInUse(Tables &tables, const Filing &filing, AnyTag ownLines)
{
    std::vector<Dependant> others;
    std::copy_if(std::begin(ofTransfer), std::end(ofTransfer), std::back_inserter(others),
                 [&](const Dependant &dependant) { return dependant.tag.table != ownLines.table; });
    return refuseDeletion(tables, others, filing.company, filing.entityType, filing.reportDate, filing.transfer);
}
