// The total and the compliance of ceded reinsurance accounts.
#include "cededreinsurance/ceded.h"

#include "tables/text.h"

namespace {

// Describes the accounts of ceded reinsurance for the shared account code, and holds the rules of
// their own: the total of one side, whether an account complies, and the name of the file that
// proves a rating. The regime of an account decides which test `complies` applies, and
// `ratingDocument` builds on that answer.
constexpr int worstRating = 7;
// Under the old regime, companies count that were in the register before these.
constexpr std::string_view firstLateReinsurer = "0094", firstLateBroker = "0033";

// A `counts` test makes an amount depend on the report date: deposits count before 30/06/2003, the
// provision from 31/12/2012 on, and the claims reserve on no date.
constexpr AccountItem items[] = {
    {CTACTERP::ccrpsdo, "Saldo inicial", " Saldo Inicial "},
    {CTACTERP::ccrpgocob, "Pagos o cobros", " Pagos o Cobros "},
    {CTACTERP::ccrpprirea, "Primas de reaseguro", " Primas de Reaseg "},
    {CTACTERP::ccrpint, "Intereses a pagar s/dep. en garantía", " Intereses a pagar s/dep.en gtí "},
    {CTACTERP::ccrpcom, "Comisiones de reaseguro", " Comisiones de reaseguro "},
    {CTACTERP::ccrpsin, "Siniestros a cargo del reasegurador", " Siniestros a cargo del reasegu "},
    {CTACTERP::ccrpdep, "Depósitos en garantía", " Depositos en garantía ",
     [](Date reportDate) { return reportDate < Date(30, 6, 2003); }},
    {CTACTERP::ccrppar, "Participación en los beneficios", " Participación en los benef. "},
    {.field = CTACTERP::ccrpinc,
     .label = "Previsión para incobrables",
     .counts = [](Date reportDate) { return reportDate >= Date(31, 12, 2012); },
     .standing = true},
    {.field = CTACTERP::ccrprsreas,
     .label = "Rva. siniestros a cargo reaseg.",
     .counts = [](Date) { return false; },
     .standing = true},
};

Refusal onlyBrokers(const Row<EMPRESAS> &company, const AnyRow &)
{
    return company[EMPRESAS::TipEntCod] == "C" ? Refusal() : Refusal("La empresa debe ser un corredor");
}

Refusal onlyReinsurers(const Row<EMPRESAS> &company, const AnyRow &)
{
    return company[EMPRESAS::emprea] == "S" ? Refusal() : Refusal("La empresa debe ser una reaseguradora");
}

} // namespace

// Declared extern in the header, which gives it external linkage; a constexpr without that would
// be private to this file.
constexpr AccountKind cededReinsurance{
    .items = items,
    .currency = CTACTERP::ccrpmonid,
    .rateDay = CTACTERP::ccrptcfch,
    .isNew = CTACTERP::ccrpnew,
    .conceptText = CTACTER1::ccrpotdes,
    .conceptAmount = CTACTER1::ccrpotimp,
};

// A blank code for no broker would come before every late one, and always comply.
const NamedCompany cededBroker{CTACTERP::ccrpcorren, CTACTERP::ccrpcorrid, onlyBrokers, CTACTERP::ccrpcorrno, "9000"};
const NamedCompany cededReinsurer{CTACTERP::ccrpreaent, CTACTERP::ccrpreaid, onlyReinsurers, CTACTERP::ccrpreanor};

Amount pcalctot(Tables &tables, const Filing &filing, std::string_view previsional)
{
    Amount sum;
    // The rows of both sides come back, so the side is picked here; the regime is not looked at.
    // Each account is converted before it is added, as they may be in different currencies.
    for (const auto &account : tables.rows(CTACTERP::ictacte2, filing))
        if (account[CTACTERP::ccrpafepre] == previsional)
            sum += cededReinsurance.national(tables, account);
    return sum;
}

bool ofNewRegime(const AnyRow &account)
{
    return account.text(CTACTERP::ccrpregant) == "N";
}

bool complies(Tables &tables, const Row<CTACTERP> &account)
{
    // Either an early reinsurer or an early broker is enough. The codes are compared as text,
    // which follows their numbers only while they have the same width: "0093" passes, "0094" does
    // not.
    if (account[CTACTERP::ccrpregant] == "S")
        return account[CTACTERP::ccrpreaid] < firstLateReinsurer || account[CTACTERP::ccrpcorrid] < firstLateBroker;
    const auto rating = tables.find(CALIFICA::icalific, account[CTACTERP::calcod], account[CTACTERP::calinscod]);
    // A rating not found counts as level 0, which falls below the accepted range of 1 to 7.
    const int level = rating ? (*rating)[CALIFICA::calniv] : 0;
    return ofNewRegime(account) && level >= 1 && level <= worstRating;
}

std::string pnombrep(const Filing &filing, std::string_view reinsurer)
{
    const std::string day = filing.reportDate.shown(); // "31/12/2012"
    // For 31/12/2012 the pieces are "31", "12" and "12", so the name is the entity type and
    // company, then "-31-12-12-" and the reinsurer. The extension is added after `fileNameOf` has
    // dealt with the rest.
    return fileNameOf(filing.entityType + filing.company + "-" + day.substr(0, 2) + "-" + day.substr(3, 2) + "-" +
                      day.substr(8) + "-" + std::string(reinsurer)) +
           ".pdf";
}

std::string ratingDocument(Tables &tables, const Row<CTACTERP> &account)
{
    // An account of the old regime can comply too, but has no rating to prove, so the regime is
    // tested as well.
    const bool asked = ofNewRegime(account) && complies(tables, account);
    return asked ? pnombrep(account.filing(), account[CTACTERP::ccrpreaid]) : std::string();
}
