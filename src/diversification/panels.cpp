// The detail rows by institution, issuer, trust and fund. Their amounts are typed in national currency.
#include "diversification/panels.h"

#include "company/filingform.h"
#include "company/windows.h"
#include "institutionsecurities/institutionsecurities.h"
#include "refdata/fields.h"

namespace {

struct Details
{
    QString title;
    std::vector<FormField> keys;
    std::vector<Column> names;
    // At least one, since list() takes the table, the side and the card mark from the first; the
    // others must share them.
    std::vector<std::pair<QString, DetailAmount>> amounts; // of the same rows
};

// Builds the form and the list from the same details, then runs the window. The callbacks refer to
// locals of this function, which last until exec() returns.
void list(Window &opener, const Filing &filing, Side side, const Details &details)
{
    const DetailAmount &held = details.amounts.front().second;
    const QString title = details.title + (side == Side::Previsional ? " - Previsional" : " - No Previsional");
    FormDescription form{
        .title = title, .help = opener.helpTopic(), .table = held.amount.table, .fields = details.keys};
    std::vector<Column> columns = details.names;
    // An amount becomes a field of the form and a column of the list at once, with one caption for
    // both.
    for (const auto &[caption, holding] : details.amounts) {
        form.fields.push_back({.label = caption, .field = holding.amount});
        columns.push_back(Column::of(caption, holding.amount));
    }
    // Adds the amounts together, from the tables at each call: shares of 100 and bonds of 50 show
    // as 150.
    const auto total = [&] {
        Amount sum;
        for (const auto &amount : details.amounts)
            sum += amount.second.sum(opener.tables(), filing, side);
        return sum;
    };
    const auto edit = [&](Window &window, AnyRow row, Mode mode) {
        // A new row gets the mark that takes() looks for. Without the "S" a credit entered among
        // the card issuers would drop out of this list and count as a deposit.
        if (mode == Mode::Insert && held.cards != DetailAmount::Cards::Any)
            row.setText(INVXINST::iifemistc, held.cards == DetailAmount::Cards::Only ? "S" : "N");
        editRow(window, ofFiling(form, {Need::FreeDelivery, Need::Transfer}), row, mode);
    };
    // The table holds the rows of both sides; takes() leaves out those of the other one, and in
    // INVXINST also those with the wrong card mark.
    const WorkList rows{.title = title,
                        .help = form.help,
                        .rows = {{form.table, 0}},
                        .columns = columns,
                        .total = total,
                        .form = edit,
                        .fixed = {{held.side, QString(QChar(char(side)))}},
                        .takes = [&](const AnyRow &row) { return held.takes(row, side); }};
    WorkWindow(opener, rows, filing).exec();
}

FormField institutionField(const QString &label, AnyField field)
{
    return asKey(codeField(label, field, INSTITUC::insnom, "Instituciones"));
}

Column institutionColumn(const QString &caption, Window &window, AnyField field)
{
    return nameColumn(caption, window.tables(), INSTITUC::insnom, {field});
}

// Rows that name nothing but an institution.
void listByInstitution(Window &opener, const Filing &filing, Side side, const QString &title, const QString &role,
                       const std::vector<std::pair<QString, DetailAmount>> &amounts)
{
    // The first amount gives the key, so the amounts passed together must lie in the same rows, as
    // shares and bonds do in VALXEMIS.
    const AnyField field = amounts.front().second.institution;
    list(opener, filing, side,
         {title, {institutionField(role, field)}, {institutionColumn(role, opener, field)}, amounts});
}

constexpr char inInstitutions[] = "Inversiones por institución";

} // namespace

void winvxins(Window &opener, const Filing &filing, Side side)
{
    // The previsional side has one amount by institution, not two, so at the earlier dates too it
    // takes the list of winvxbco.
    if (side == Side::Previsional)
        return winvxbco(opener, filing, side);
    listByInstitution(opener, filing, side, inInstitutions, "Institución",
                      {{"Depósitos a 360", holding::yearDeposits}, {"Otras inversiones", holding::otherDeposits}});
}

void winvxbco(Window &opener, const Filing &filing, Side side)
{
    // The non-previsional side keeps the field of the other investments; the year deposits are
    // left out because they no longer count at the dates of this list.
    listByInstitution(opener, filing, side, inInstitutions, "Institución",
                      {{"Importe", side == Side::Previsional ? holding::previsionalDeposits : holding::otherDeposits}});
}

void winvxbcoCards(Window &opener, const Filing &filing, Side side)
{
    // Reads the same field as the non-previsional winvxbco, but in the rows marked as card
    // issuers.
    listByInstitution(opener, filing, side, "Créditos por emisor de tarjetas de crédito", "Emisor",
                      {{"Importe", holding::cardCredits}});
}

void wvalxemi(Window &opener, const Filing &filing, Side side)
{
    // One row holds both amounts, so an issuer is entered once for its shares and its bonds.
    listByInstitution(opener, filing, side, "Acciones y obligaciones por emisor", "Emisor",
                      {{"Acciones", holding::shares}, {"Obligaciones", holding::bonds}});
}

void wtitxfid(Window &opener, const Filing &filing, Side side)
{
    FormField guarantor = institutionField("Garante", FIDXCONT::ffidinsgar);
    // The guarantor may be absent, so the check below replaces the names of the code field: 0
    // passes without a search, while another code must be found in INSTITUC or is refused.
    guarantor.names.reset();
    guarantor.check = [](Form &form) {
        const int code = form.typedRow().whole(FIDXCONT::ffidinsgar); // 0: the trust has none
        return code == 0 || form.tables().find(INSTITUC::iinstitu, code) ? Refusal()
                                                                         : Refusal("No existe Instituciones.");
    };
    // Issuer, trustee and guarantor are all keys, so the same issuer may have several rows.
    list(opener, filing, side,
         {"Fideicomisos financieros por contrato",
          {institutionField("Emisor", FIDXCONT::ffidinsemi), institutionField("Fiduciario", FIDXCONT::ffidinsfid),
           guarantor},
          {institutionColumn("Emisor", opener, FIDXCONT::ffidinsemi),
           institutionColumn("Fiduciario", opener, FIDXCONT::ffidinsfid),
           institutionColumn("Garante", opener, FIDXCONT::ffidinsgar)},
          {{"Importe", holding::trusts}}});
}

void wfinvxad(Window &opener, const Filing &filing, Side side)
{
    // A fund's name is looked up by its own code and its administrator's, in that order; the one
    // key field covers both codes.
    list(opener, filing, side,
         {"Cuotapartes por fondo de inversión",
          {fundField(FINVXADM::AFIId, FINVXADM::FdIId)},
          {institutionColumn("Administradora", opener, FINVXADM::AFIId),
           nameColumn("Fondo de Inversión", opener.tables(), FDOSINV::fdinom, {FINVXADM::FdIId, FINVXADM::AFIId})},
          {{"Importe", holding::funds}}});
}

void wvexxemi(Window &opener, const Filing &filing, Side side)
{
    // The country is part of the key, so an issuer may have a row for each of several countries.
    list(opener, filing, side,
         {"Valores extranjeros por emisor",
          {institutionField("Emisor", VEXXEMIS::valexemico),
           asKey(codeField("País", VEXXEMIS::valexpcodi, PAISES::painom, "Países", wqz01y0))},
          {institutionColumn("Emisor", opener, VEXXEMIS::valexemico),
           nameColumn("País", opener.tables(), PAISES::painom, {VEXXEMIS::valexpcodi})},
          {{"Importe", holding::foreign}}});
}
