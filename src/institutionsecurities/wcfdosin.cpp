// Shares of investment funds: one row for each fund.
#include "institutionsecurities/institutionsecurities.h"

#include "accountdetail/totals.h"
#include "screen/list.h"
#include "securities/forms.h"

namespace {

// Panel, form and fund chooser for rows of CUOTAPAR. The panel hands each row to `tcuotapa`; a new
// one first goes through `wpideadm`, so the form opens with its fund already chosen, while other
// modes go straight to the form. `held` names the amount, currency and date fields together, and
// the form, the rate column and `nationalValue` all read it. `fundField` offers the same chooser
// inside a form, for whatever pair of fields it is given.
constexpr Valued held{CUOTAPAR::cfiimpmo, CUOTAPAR::cfimonid, CUOTAPAR::TipCamFec};

// A fund, chosen by its name. The cursor starts on the `last` one.
std::optional<AnyRow> wpideadm(Window &opener, const std::optional<AnyRow> &last = {})
{
    const ListDescription list{
        .title = "Fondos de Inversión",
        .help = opener.helpTopic(),
        .order = FDOSINV::ifdosin1,
        .filters = {nameFilter(FDOSINV::fdinom)},
        .columns = {Column::of("Fondo de Inversión", FDOSINV::fdinom),
                    nameColumn("Administradora", opener.tables(), INSTITUC::insnom, {FDOSINV::AFIId})},
    };
    // Rows are compared by number. Without a `last` fund the test holds for no row.
    return chooseAgain(opener, list, [&](const AnyRow &fund) { return last && fund.number() != last->number(); });
}

const FormDescription form{
    .title = "Cuotapartes Fondos Inv.",
    .help = 262157,
    .table = CUOTAPAR::definition,
    .fields = {fundField(CUOTAPAR::AFIId, CUOTAPAR::FdIId), currencyField(held),
               amountField("Importe MO", "Importe MN", held, CUOTAPAR::cfiimpmn),
               flagField("Admitido", CUOTAPAR::cfiadm)},
};

void tcuotapa(std::optional<AnyRow> &lastFund, Window &opener, const AnyRow &row, Mode mode)
{
    AnyRow start = proposed(row, mode, held, {CUOTAPAR::cfiadm});
    if (mode == Mode::Insert) {
        // The fund is asked for before the form opens. Without a choice nothing is added, and
        // `lastFund` keeps the earlier fund.
        const auto fund = wpideadm(opener, lastFund);
        if (!fund)
            return;
        start.takeLike(*fund);
        lastFund = fund;
    }
    editSecurity(opener, form, start, mode);
}

} // namespace

FormField fundField(AnyField administrator, AnyField fund)
{
    // Captures by value, because the field keeps this function after `fundField` has returned.
    // Both inputs are filled from one chosen row, so administrator and fund match; without a
    // choice neither changes.
    const auto pick = [administrator, fund](Form &at) {
        if (const auto chosen = wpideadm(at)) {
            at.input(administrator).setValue(valueOf(*chosen, FDOSINV::AFIId));
            at.input(fund).setValue(valueOf(*chosen, FDOSINV::FdIId));
        }
    };
    FormField field = asKey(codeField("Administradora", administrator, INSTITUC::insnom, "Instituciones"));
    field.pick = pick;
    // The fund is a key too, and its name is looked up by fund and administrator together, in that
    // order. It shares `pick` with the administrator, so either input opens the same list.
    field.followers.push_back({.label = "Fondo de Inversión",
                               .field = fund,
                               .use = FormField::Key,
                               .names = Named{FDOSINV::ifdosinv, "Fondos de Inversión", {fund, administrator}},
                               .pick = pick});
    field.followers.push_back(nameField({fund, administrator}, FDOSINV::fdinom));
    return field;
}

Amount nationalValue(Tables &tables, const Row<CUOTAPAR> &shares)
{
    return held.national(tables, shares);
}

Amount pimpcfim(Tables &tables, const Filing &filing, const Account &account)
{
    // Adds the national amounts as stored in the rows; no rate is applied here.
    return sumOf(tables, CUOTAPAR::icuotapa, CUOTAPAR::cfiimpmn, filing, account);
}

DetailPanel wcfdosin(const DetailedAccount &of)
{
    // The empty optional bound to `tcuotapa` is the panel's memory of the last fund. `tcuotapa`
    // takes it by reference and so changes the bound copy, which the next insertion starts from.
    return {
        .title = form.title,
        .help = form.help,
        .rows = {CUOTAPAR::icuotapa},
        .columns = {nameColumn(" Administradora ", of.tables, INSTITUC::insnom, {CUOTAPAR::AFIId}),
                    nameColumn(" Fondo de Inversión ", of.tables, FDOSINV::fdinom, {CUOTAPAR::FdIId, CUOTAPAR::AFIId}),
                    nameColumn(" Moneda ", of.tables, MONEDAS::MonNom, {CUOTAPAR::cfimonid}),
                    totalled(Column::of(" Importe MN ", CUOTAPAR::cfiimpmn)),
                    Column::of(" Importe MO ", CUOTAPAR::cfiimpmo), Column::of(" Admitido? ", CUOTAPAR::cfiadm, true),
                    rateColumn(" Tipo de Cambio ", of.tables, held)},
        .total = of.total(pimpcfim),
        .form = std::bind_front(tcuotapa, std::optional<AnyRow>()),
        .wording = {.declared = "Importe en Balance"},
    };
}
