// The panel of state securities. The trusts that the state guarantees follow them; those are kept among the
// company securities.
#include "statesecurities/statesecurities.h"

#include "accountdetail/panel.h"
#include "screen/messages.h"
#include "securities/forms.h"
#include "statesecurities/values.h"

namespace {

// Lets the user choose the instrument of a new security, among those that no other panel offers.
std::optional<Row<INSTRUME>> witreli(Window &opener, const DetailedAccount &of)
{
    // State trusts are settled first and may be chosen in two accounts only. Those accounts still
    // offer the other state instruments too, for which the account doesn't matter.
    return chooseInstrument(opener, of.filing.reportDate, [&](std::string_view type) {
        if (isStateTrust(type))
            return listed("1.2.1.99. 1.2.10.1.99.", of.account.code);
        return !isShare(type) && !isObligation(type) && !isTrust(type) && !isCertificate(type) && !isForeign(type);
    });
}

void edit(const DetailedAccount &of, Window &panel, const AnyRow &row, Mode mode)
{
    // The panel mixes rows of two tables, and the table of a row decides its form: one from
    // VALEMPU is a state trust and goes to tobligne, one from VALESTVD goes to tvalestu.
    // Definitions are compared by address.
    if (mode != Mode::Insert)
        return (&row.table() == VALEMPU::definition ? tobligne : tvalestu)(panel, row, mode);
    // A new row has no table of its own to go by, so here the type of the chosen instrument
    // decides. Both helpers take the filing and account from the row given. Without an instrument
    // no form opens.
    const auto instrument = witreli(panel, of);
    if (instrument && isStateTrust((*instrument)[INSTRUME::ItrTItId]))
        tobligne(panel, companySecurity(row, *instrument), mode);
    else if (instrument)
        tvalestu(panel, stateSecurity(row, *instrument), mode);
}

Column worth(const QString &caption, Tables &tables, Amount StateSecurityValue::*figure)
{
    // The column keeps a reference to the tables, which must outlive it. It reads its row as a
    // VALESTVD, so it has to be paired with a company column through orOfCompany.
    return figureColumn(caption, [&tables, figure](const AnyRow &row) {
        return valueOf(tables, Row<VALESTVD>(row), row.text(VALESTVD::valestid)).*figure;
    });
}

// The mortgage bank's securities once showed their value with interest.
Column ownValue(const DetailedAccount &of)
{
    // The date is exclusive: a report of 30/9/2002 shows the value with interest, one of
    // 31/12/2002 no longer does. In that older layout company rows show a zero amount.
    if (listed("1.2.7. 1.2.10.2.", of.account.code) && of.filing.reportDate < Date(31, 12, 2002))
        return orOfCompany(worth(" Vallor realizacion MO ", of.tables, &StateSecurityValue::withInterest),
                           figureColumn({}, [](const AnyRow &) { return Amount(); }));
    return orOfCompany(worth(" Valor Realización MO ", of.tables, &StateSecurityValue::realisation),
                       obligationValue.own);
}

void recomputeChapter10(Window &panel, const Filing &filing)
{
    // The reason is carried out of the work and told once that has ended. An empty one means that
    // there is nothing to tell.
    std::string why;
    panel.work([&] { why = pcargcap(panel.tables(), filing); });
    if (!why.empty())
        tell(&panel, fromText(why));
}

} // namespace

DetailPanel wvalestu(const DetailedAccount &of)
{
    // Taken out of the list below so that its mask can be changed. The capitals apply to state
    // securities; the names of trusts come from the second column of the pair.
    Column name = nameColumn(" Descripcion del instrumento ", of.tables, INSTRUME::ItrNom, {VALESTVD::valestid});
    name.mask.capitals = true;
    // The two row sources are the same two that pimpvale adds up, so the total covers what the
    // panel lists. Both functions outlive this call: bind_front copies the account, and the
    // closing one keeps its own copy of the filing. Chapter 10 is recomputed at closing, as it
    // draws on these securities.
    return {
        .title = "Valores emitidos por el Estado Valdoriano",
        .help = 262242,
        .rows = {VALESTVD::ivalestu, VALEMPU::ivalemp5},
        .columns = {orOfCompany(Column::of(" Fecha Adquisición ", VALESTVD::valestfeca), VALEMPU::ValEmpFecA),
                    orOfCompany(name, nameColumn({}, of.tables, INSTRUME::ItrNom, {VALEMPU::OblItrId})),
                    orOfCompany(Column::of(" Tipo de Valuación ", VALESTVD::valestvalt), VALEMPU::ValEmpValT),
                    ownValue(of),
                    orOfCompany(nameColumn(" Moneda ", of.tables, MONEDAS::MonNom, {VALESTVD::ValEstMonI}),
                                nameColumn({}, of.tables, MONEDAS::MonNom, {VALEMPU::ValEmpMonI})),
                    orOfCompany(worth(" Valor Realización MN ", of.tables, &StateSecurityValue::realisationNational),
                                obligationValue.national)},
        .total = of.total(pimpvale),
        .form = std::bind_front(edit, of),
        .closed = [filing = of.filing](Window &panel) { recomputeChapter10(panel, filing); },
        .wording = securitiesWording,
    };
}
