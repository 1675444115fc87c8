// Credits with the issuers of credit cards.
#include "currentaccounts/currentaccounts.h"

#include "currentaccounts/accounts.h"
#include "refdata/fields.h"

namespace {

// Describes the credits with card issuers as one constant form and a panel over the same table.
// wcredtar takes title and help from the form and hands edits to tcredtar, which opens it. The
// form and the list both get the credit in national currency from nationalCredit.
const FormDescription form{
    .title = "Créditos con Emisores de Tarjetas de Crédito",
    .help = 262446,
    .table = CREDTARJ::definition,
    .fields = {asKey(codeField("Emisor", CREDTARJ::InsId, INSTITUC::insnom, "Instituciones")),
               asKey(currencyField(netCredit)),
               amountField("Crédito neto de IVA", "Neto de IVA en MN", netCredit),
               {.label = "IVA del seguro", .field = CREDTARJ::crtimpivam},
               beside(forBalance(figureField("Crédito en MN", nationalCredit)))},
};

void tcredtar(Window &opener, const AnyRow &row, Mode mode)
{
    Row<CREDTARJ> start(row);
    // Only a new credit is dated here; a stored one keeps its day, at whose rate the printed
    // chapter converts it.
    if (mode == Mode::Insert)
        start.set(CREDTARJ::TipCamFec, row.filing().reportDate);
    editRow(opener, form, start, mode);
}

} // namespace

DetailPanel wcredtar(const DetailedAccount &of)
{
    // The last column holds a reference to the tables, which must outlive the panel.
    return {
        .title = form.title,
        .help = form.help,
        .rows = {CREDTARJ::icredtar},
        .columns = {nameColumn(" Nombre Institución ", of.tables, INSTITUC::insnom, {CREDTARJ::InsId}),
                    Column::of(" MonId ", CREDTARJ::crtmonid, true),
                    nationalColumn(" Credito neto de IVA en MN ", of.tables, netCredit),
                    figureColumn(" Credito en MN ", std::bind_front(nationalCredit, std::ref(of.tables)))},
        .total = of.total(pimpctmn),
        .form = tcredtar,
        .headersSort = true,
        .wording = securitiesWording,
    };
}
