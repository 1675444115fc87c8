// The two panels of company securities: those that are listed on the exchange, and those that aren't.
#include "statesecurities/statesecurities.h"

#include "accountdetail/panel.h"
#include "screen/messages.h"
#include "securities/forms.h"
#include "statesecurities/values.h"

namespace {

// Passed to chooseType, so that a new security in the listed panel is a share, an obligation or a
// trust.
bool isListedType(std::string_view type)
{
    return isShare(type) || isObligation(type) || isTrust(type);
}

// Asks for the type of a new security, starting from the last one, and then for its instrument.
std::optional<Row<VALEMPU>> wnuevemp(Window &panel, const AnyRow &place, std::string &type)
{
    const Date reportDate = place.filing().reportDate;
    // The type goes in as the last choice and comes out as the new one, which is where the next
    // insertion starts. Without a choice there is no security, and editListed then opens no form.
    if (!chooseType(panel, isListedType, type))
        return {};
    // Before sharesHaveInstruments a share is entered without an instrument, so its type is the
    // one thing to set. From that date on it takes the same way as the rest.
    if (isShare(type) && reportDate < sharesHaveInstruments)
        return Row<VALEMPU>(place).set(VALEMPU::valEmpTitI, type);
    // Narrower than isListedType: the list holds instruments of just the chosen type.
    const auto instrument = chooseInstrument(panel, reportDate, [&](std::string_view other) { return other == type; });
    return instrument ? std::optional(companySecurity(place, *instrument)) : std::nullopt;
}

void editListed(std::string &lastType, Window &panel, const AnyRow &row, Mode mode)
{
    const auto security = mode == Mode::Insert ? wnuevemp(panel, row, lastType) : Row<VALEMPU>(row);
    // The form follows the type in the row and not lastType, which an existing row doesn't touch.
    if (security)
        (isShare((*security)[VALEMPU::valEmpTitI]) ? taccione : tobligne)(panel, *security, mode);
}

// The account tells what a new one is. The account that once held both kinds takes no more.
void editUnlisted(Window &panel, const AnyRow &row, Mode mode)
{
    // A copy, since the type of a new security is set on it before the form opens.
    Row<VALEMPU> security(row);
    if (mode == Mode::Insert) {
        const std::string account = security[VALEMPU::ImpCtaCod];
        // This is asked for insertions alone, so that the rows which the older account still holds
        // can be opened in the other modes.
        if (!listed("1.2.2.2.1. 1.2.2.2.2.", account))
            return tell(&panel, "Esta cuenta no admite valores nuevos");
        // Only two accounts get this far: 1.2.2.2.1. gives type A, and 1.2.2.2.2. gives ON.
        security.set(VALEMPU::valEmpTitI, account == "1.2.2.2.1." ? "A" : "ON");
    }
    tvalempn(panel, security, mode);
}

} // namespace

DetailPanel wvalempu(const DetailedAccount &of)
{
    // The last type is held by a shared pointer, so that copies of the form function go on sharing
    // one value. It is empty when the panel is made and isn't kept for the next panel. The value
    // column and the total both rest on listedValue; a change there moves them together.
    return {
        .title = "Valores emitidos por empresas valdorianas que cotizan en bolsa",
        .help = 262241,
        .rows = {VALEMPU::ivalempu},
        .columns = {nameColumn(" Emisor ", of.tables, INSTITUC::insnom, {VALEMPU::ValEmpInsI}),
                    Column::of(" Tipo ", VALEMPU::valEmpTitI, true),
                    Column::of(" Fecha de Adquisición ", VALEMPU::ValEmpFecA),
                    Column::of(" Instrumento ", VALEMPU::OblItrId, true),
                    figureColumn(" Valor de realización ",
                                 [](const AnyRow &row) { return listedValue(Row<VALEMPU>(row)); })},
        .total = of.total(ptotvrva),
        .form = [lastType = std::make_shared<std::string>()](Window &panel, const AnyRow &row,
                                                             Mode mode) { editListed(*lastType, panel, row, mode); },
        .wording = securitiesWording,
    };
}

DetailPanel wvalempn(const DetailedAccount &of)
{
    // Copied first, because the other panels use securitiesWording as well and keep their own word
    // for refreshing.
    WorkWording wording = securitiesWording;
    wording.refresh = "Renovar";
    // The last column and the total read the same field, unlistedValue.national, whatever the type
    // of the row; listedValue has no part in this panel.
    return {
        .title = "Valores emitidos por empresas valdorianas que No cotizan en bolsa",
        .help = 262240,
        .rows = {VALEMPU::ivalempu},
        .columns = {nameColumn(" Instrumento ", of.tables, TPOITRCA::TItNom, {VALEMPU::valEmpTitI}),
                    Column::of(" Emisor ", VALEMPU::ValENCEmi),
                    Column::of(" Fecha de Adquisición ", VALEMPU::ValEmpFecA),
                    Column::of(" Denominación Valor ", VALEMPU::ValEmpDen),
                    Column::of(" Valor de realizacion MN ", unlistedValue.national)},
        .total = of.total(pimpvncm),
        .form = editUnlisted,
        .wording = wording,
    };
}
