// Exchange rates: one for each currency and date.
#include "refdata/refdata.h"
#include "refdata/windows.h"

namespace {

const ListDescription currencies{
    .title = "Selection List MONEDAS",
    .help = 262317,
    .order = MONEDAS::imonedas,
    .filters = {Filter::on("Moneda", MONEDAS::MonId, true), Filter::on("Nombre moneda", MONEDAS::MonNom)},
    .columns = {Column::of("Moneda", MONEDAS::MonId), Column::of("Nombre moneda", MONEDAS::MonNom),
                Column::of("Moneda Tusel", MONEDAS::monidtsl)},
};

const ListDescription rates{
    .title = "Selection List TIPOCAMB",
    .help = 262334,
    .order = TIPOCAMB::itipocam,
    .filters = {Filter::on("Moneda KORVA", TIPOCAMB::MonId, true),
                Filter::on("Fecha Tipo de Cambio", TIPOCAMB::TipCamFec)},
    .columns = {Column::of("Moneda KORVA", TIPOCAMB::MonId), Column::of("Fecha Tipo de Cambio", TIPOCAMB::TipCamFec),
                Column::of("Importe Tipo de Cambio", TIPOCAMB::TipCamImp)},
};

// Hides the function of the same name in rates.cpp within this namespace, so that `.inUse` below
// has one candidate. The call inside still reaches that other one, through the types of its
// arguments.
std::string rateInUse(Tables &tables, const AnyRow &row)
{
    return rateInUse(tables, row.text(TIPOCAMB::MonId), row.date(TIPOCAMB::TipCamFec));
}

// The common description, without what has to happen after a rate is stored; followedBy copies it
// and adds that for each window.
const FormDescription form{
    .title = "Tipos de Cambio",
    .help = 80,
    .table = TIPOCAMB::definition,
    .fields = {{.label = "Moneda KORVA",
                .field = TIPOCAMB::MonId,
                .use = FormField::Key,
                .capitals = true,
                .names = Named{.tag = MONEDAS::imonedas, .table = "Monedas"},
                .pick = [](Form &at) { at.input(TIPOCAMB::MonId).setValue(fromText(wqz01p0(at))); }},
               {.label = "Fecha Tipo de Cambio", .field = TIPOCAMB::TipCamFec, .use = FormField::Key},
               lookedUpField("Moneda Tusel", MONEDAS::monidtsl, {TIPOCAMB::MonId}),
               lookedUpField("Nombre moneda", MONEDAS::MonNom, {TIPOCAMB::MonId}),
               {.label = "Importe Tipo de Cambio", .field = TIPOCAMB::TipCamImp},
               {.label = "Modificable (S/N)", .field = TIPOCAMB::tipcammod, .capitals = true}},
    .navigation = true,
    .choose = wqz02e0,
    .inUse = rateInUse,
};

// What a colleague has stored in them meanwhile stays.
void putBack(Tables &tables, const std::vector<AnyRow> &followed)
{
    // Each row is read again as it stands now, and only the recorded change is undone in it. A row
    // that is gone by then is skipped.
    Group changes(tables);
    for (const AnyRow &row : followed)
        if (std::optional<AnyRow> now = tables.again(row)) {
            now->undo(row);
            changes.add(OpenTable::Change::Kind::Save, *std::move(now));
        }
    changes.commit();
}

// The securities that keep a copy of a rate follow it first: the totals add their values.
FormDescription followedBy(RefreshTotals refreshTotals)
{
    FormDescription followed = form;
    // Shared because two callbacks outlive this function and need the same list: afterStore fills
    // it, restored reads it. It covers the last stored rate and no earlier one.
    const auto rows = std::make_shared<std::vector<AnyRow>>(); // those that followed the last one
    followed.afterStore = [refreshTotals, rows](Form &at, const AnyRow &rate, Mode) {
        rows->clear(); // where they fail to follow, there is nothing to put back
        *rows = qzu86(at.tables(), rate.text(TIPOCAMB::MonId), rate.date(TIPOCAMB::TipCamFec));
        // Must come after qzu86, which has committed the new values by now; totals taken before it
        // would add up the old ones.
        refreshTotals(at.tables());
    };
    followed.restored = [rows](Form &at, const AnyRow &) { putBack(at.tables(), *rows); };
    return followed;
}

// Adds nothing to Form but a type of its own, by which openOnce is told what window to open.
class RateWindow : public Form
{
public:
    using Form::Form;
};

} // namespace

void ttipocam(Window &opener, RefreshTotals refreshTotals)
{
    Window::openOnce<RateWindow>(opener.tables().folder(), &opener, followedBy(refreshTotals));
}

// Gives an empty code when nothing was chosen, where wqz02e0 gives an empty optional.
std::string wqz01p0(Window &opener)
{
    const auto row = chooseRow(opener, currencies);
    return row ? row->text(MONEDAS::MonId) : std::string();
}

// Hands over the whole row, as the form's `choose` needs the currency and the date to find a rate.
std::optional<AnyRow> wqz02e0(Window &opener)
{
    return chooseRow(opener, rates);
}
