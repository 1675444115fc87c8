// The properties of filings since April 2006, and the form of one.
#include "realestate/realestate.h"

#include "company/filingform.h"
#include "realestate/property.h"
#include "refdata/fields.h"
#include "refdata/windows.h"

namespace {

using P = VALINMOB;

constexpr int help = 262412;

// Turns a check of property.h into one for a form field. It reads the row as typed, so it can
// compare values that aren't stored yet.
std::function<Refusal(Form &)> rule(std::string (*broken)(const Row<P> &))
{
    return [broken](Form &form) { return refusalOf(broken(Row<P>(form.typedRow()))); };
}

// Worked out from the typed row each time, with no field of its own to keep in step.
FormField net(const QString &label, Amount (*of)(const Row<P> &))
{
    FormField field = figureField(label, [of](Tables &, const AnyRow &row) { return of(Row<P>(row)); });
    field.strong = true;
    return field;
}

// Without a currency it stays as an older form stored it.
Amount nationalAppraisal(Tables &tables, const AnyRow &row)
{
    // With a currency but no rate this gives 0, not the older valinmres; hasRate refuses that
    // case.
    return row.empty(P::valinmmoni) ? row.decimal(P::valinmres) : appraisal.national(tables, row);
}

// As the listing of properties prints it, which since June 2006 counts no appraisal without a currency.
Amount printedAppraisal(Tables &tables, const AnyRow &row)
{
    // The day itself belongs to the newer rule: a filing of 30/06/2006 takes the second branch,
    // one of 31/03/2006 the first. So for a property without a currency the form can show another
    // figure than the one stored.
    return row.filing().reportDate < Date(30, 6, 2006) ? nationalAppraisal(tables, row)
                                                       : appraisal.national(tables, row);
}

// A rate of 0 means that none is stored for that day. A blank currency passes, since there is
// nothing to convert.
Refusal hasRate(Form &form)
{
    const AnyRow row = form.typedRow();
    const bool missing = !row.empty(P::valinmmoni) && appraisal.rate(form.tables(), row).isZero();
    return missing ? Refusal("No existe TipoCamb.") : Refusal();
}

// An amount of 0 may stand without a currency; 1000 with a blank one is refused.
Refusal hasCurrency(Form &form)
{
    const AnyRow row = form.typedRow();
    const bool missing = row.empty(P::valinmmoni) && !row.decimal(P::valinmresm).isZero();
    return missing ? Refusal("Indique la moneda de la tasación") : Refusal();
}

// The first objection wins, so the user reads one message at a time.
Refusal checkValuationStart(Form &form)
{
    const Refusal why = rule(valuedAfterReport)(form);
    return why ? why : rule(valuedAfterAppraisal)(form);
}

std::vector<FormField> fields()
{
    FormField currency = codeField("Moneda de la tasación", P::valinmmoni, MONEDAS::MonNom, "Monedas", wqz01p0);
    // Older properties have no currency and must still pass, so a blank code is allowed here;
    // hasCurrency asks for one once there is an amount.
    currency.names->optional = true;
    FormField national = figureField("Tasación MN", printedAppraisal);
    national.mask = Mask::of(P::valinmres);
    national.strong = true;
    // A check on currency and another field sits on the later of the two: hasRate on the day,
    // hasCurrency on the amount. Keep that in mind when reordering.
    return {{.label = "Dirección", .field = P::valinmdir, .use = FormField::Key},
            {"Ciudad", P::valinmciu},
            {"Destino", P::valinmdes},
            {"Vida útil", P::valinmvidu},
            {.label = "Admitido (S/N)", .field = P::valinmadm, .capitals = true, .check = rule(neitherAdmittedNorNot)},
            {"Fecha de la última tasación", P::valinmfect},
            currency,
            {.label = "Fecha Tipo de Cambio", .field = P::TipCamFec, .check = hasRate},
            rateField(appraisal),
            {.label = "Tasación MO", .field = P::valinmresm, .check = hasCurrency},
            national,

            {.label = "Fecha de adquisición o tasación",
             .field = P::valinmfeca,
             .newColumn = true,
             .warning = rule(appraisedWithinYear)},
            {.label = "Comienzo de valuación", .field = P::valinmfecv, .check = checkValuationStart},
            {"Valor original o de tasación", P::valinmori},
            {"Revaluación", P::valinmrev},
            {"Amortización", P::valinmamo},
            net("Valor contable neto", valinmneto),
            {.label = "Costo histórico: fecha de adquisición",
             .field = P::valinmchfe,
             .check = rule(acquiredAfterAppraisal)},
            {"Costo histórico: valor original", P::valinmchva},
            {"Costo histórico: revaluación", P::valinmchre},
            {"Costo histórico: amortización", P::valinmcham},
            net("Costo histórico neto", valinmchneto)};
}

void tvalinm3(Window &opener, const AnyRow &row, Mode mode)
{
    const FormDescription form{
        .title = "Valores Inmobiliarios",
        .help = help,
        .table = P::definition,
        .fields = fields(),
        .beforeStore =
            [](Form &at, AnyRow &property) {
                // valinmres is derived just before the row is stored, which keeps it in step with
                // amount, currency and day. followRate updates the same field when a rate changes
                // later.
                property.setDecimal(P::valinmres, nationalAppraisal(at.tables(), property));
                return Refusal();
            },
    };
    Row<P> start(row);
    // A new property's rate day starts as its ImpFecInf; a stored one keeps its own.
    if (mode == Mode::Insert)
        start.set(P::TipCamFec, start[P::ImpFecInf]);
    editRow(opener, ofFiling(form, {Need::FreeDelivery, Need::Transfer}), start, mode);
}

} // namespace

void wvalinmo(Window &opener, const Filing &filing, bool update)
{
    // The net column uses the same valinmneto as the form, so both show the same value for a
    // stored row.
    const WorkList list{
        .title = "Valores Inmobiliarios",
        .help = help,
        .rows = {P::ivalinmo},
        .columns = {Column::of(" Dirección ", P::valinmdir), Column::of(" Ciudad ", P::valinmciu),
                    Column::of(" Destino ", P::valinmdes),
                    figureColumn(" Neto ", [](const AnyRow &row) { return valinmneto(Row<P>(row)); })},
        .form = tvalinm3,
        .wording = {.remove = "E&liminar"},
    };
    WorkWindow(opener, list, filing, update).exec();
}
