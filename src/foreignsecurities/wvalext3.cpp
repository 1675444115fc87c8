// Foreign securities from 30/06/2003 on, and the previsional ones of all dates.
#include "foreignsecurities/typed.h"

#include "screen/list.h"
#include "screen/messages.h"

namespace {

using Securities = TypedSecurities<VALEXT3>;

// Lists, filters and edits the securities kept in VALEXT3, using TypedSecurities for what is
// shared with the table before it. A new row passes through begin, which asks for the type and,
// where one is required, for an authorised security, before the form opens; an existing row goes
// straight to the form. Added here are the authorisation, the rating with its institution, and the
// filters. The panel, its form and both pick lists share this help number.
constexpr int help = 262244;

bool mustBeAuthorised(const Row<VALEXT3> &row)
{
    // True only for type "EXT2" on account "1.2.10.8.".
    return needsAuthorisation(row[VALEXT3::ImpCtaCod], row[VALEXT3::valextinid]);
}

// One of the securities that the supervisor has authorised to the company.
std::optional<AnyRow> welivrf(Window &opener, const Filing &filing)
{
    // A partial key: entity type and company, which spans all the authorisations of that company.
    const KeyStart ofCompany = Tables::key(VALAUT::ivalaut, filing.entityType, filing.company);
    // Checked first, so that a company without authorisations gets the reason instead of an empty
    // list.
    if (!opener.tables().rows(ofCompany).first()) {
        tell(&opener, "Debe contar con autorización de la KVD para realizar inversiones de este tipo (Lit. D Art. 53 "
                      "de la Recopilación de Normas de Seguros)");
        return {};
    }
    const ListDescription list{
        .title = "Valores autorizados",
        .help = help,
        .order = VALAUT::ivalaut,
        .filters = {nameFilter(VALAUT::vaden)},
        .columns = {Column::of("Denominación", VALAUT::vaden),
                    nameColumn("Inst. emisora", opener.tables(), INSTITUC::insnom, {VALAUT::InsId}),
                    Column::of("Fecha emisión", VALAUT::vafchemi), Column::of("Fecha vencimiento", VALAUT::vafchvto)},
    };
    // Gives no row when the user leaves the list without choosing, and begin then gives up the new
    // security.
    return chooseRow(opener, list, ofCompany);
}

std::optional<Row<VALEXT3>> begin(Window &opener, const AnyRow &empty)
{
    auto row = Securities::welegirt(opener, empty);
    if (!row)
        return {};
    // The type must be known by now, since account and type together decide whether an
    // authorisation is needed.
    if (mustBeAuthorised(*row)) {
        const auto authorised = welivrf(opener, row->filing());
        if (!authorised)
            return {};
        // Denomination, issuer and maturity are copied from the authorisation. These are the same
        // three fields that edit then shows without letting them be typed.
        row->set(VALEXT3::valexden, authorised->text(VALAUT::vaden));
        row->set(VALEXT3::valexemico, authorised->whole(VALAUT::InsId));
        row->set(VALEXT3::valexfecvt, authorised->date(VALAUT::vafchvto));
    }
    // New rows of every type start with this valuation; the form has a field for it.
    return row->set(VALEXT3::valextipva, "PM");
}

void pickRating(Form &form)
{
    const ListDescription list{
        .title = "Calificaciones",
        .help = help,
        .order = CALIFICA::ucalifi1,
        .filters = {Filter::on("Calificación", CALIFICA::calcod, true)},
        .columns = {Column::of("Calificación", CALIFICA::calcod),
                    nameColumn("Calificadora", form.tables(), INSTITUC::insnom, {CALIFICA::calinscod})},
    };
    if (const auto rating = chooseRow(form, list)) {
        // Both fields are filled from the same chosen row, because a rating is identified by its
        // code and its institution together.
        form.input(VALEXT3::calcod).setValue(valueOf(*rating, CALIFICA::calcod));
        form.input(VALEXT3::calinscod).setValue(valueOf(*rating, CALIFICA::calinscod));
    }
}

// A rating with the institution that gave it; a security may have none.
FormField ratingField()
{
    const auto exists = [](Form &form) {
        const Row<VALEXT3> row(form.typedRow());
        // A blank code with institution 0 means no rating and passes. If just one of them is
        // filled in, the pair is looked up like any other and refused when CALIFICA lacks it.
        const bool none = row.empty(VALEXT3::calcod) && row[VALEXT3::calinscod] == 0;
        return none || form.tables().find(CALIFICA::icalific, row[VALEXT3::calcod], row[VALEXT3::calinscod])
                   ? Refusal()
                   : Refusal("No existe Calificaciones.");
    };
    // The check hangs on the second field of the pair, the institution, as it needs both values.
    // Either field opens the same pick list.
    return {.label = "Calificación",
            .field = VALEXT3::calcod,
            .capitals = true,
            .pick = pickRating,
            .followers = {{.label = "Calificadora", .field = VALEXT3::calinscod, .check = exists, .pick = pickRating},
                          nameField({VALEXT3::calinscod}, INSTITUC::insnom)}};
}

// Of a term deposit (tvextdp3) or another security (tvextov3).
void edit(Window &opener, const AnyRow &given, Mode mode)
{
    // Only an insertion asks for type and authorisation. If the user backs out of either, the row
    // is empty and no form opens.
    const auto row = mode == Mode::Insert ? begin(opener, given) : Row<VALEXT3>(given);
    if (!row)
        return;
    FormDescription form =
        Securities::form(*row, mode, help,
                         {needed({.label = "Denominación", .field = VALEXT3::valexden}),
                          codeField("Inst. emisora", VALEXT3::valexemico, INSTITUC::insnom, "Instituciones"),
                          valuationField(VALEXT3::valextipva)},
                         {ratingField()});
    // The test is on the row and not on the mode, so the three fields stay locked when an existing
    // security is edited as well.
    if (mustBeAuthorised(*row)) // it stays the security that was authorised
        for (FormField &field : form.fields)
            if (field.field == VALEXT3::valexden || field.field == VALEXT3::valexemico ||
                field.field == VALEXT3::valexfecvt)
                field.use = FormField::Shown;
    editRow(opener, form, *row, mode);
}

std::vector<Filter> filters(const DetailedAccount &of)
{
    Filter type = Filter::on("Tipo de instrumento", VALEXT3::valextinid);
    // Offers only types that could occur on this account: for "1.2.10.8." at 31/12/2012 that is
    // "EXT1" and "EXT2", as far as TPOITRCA has them.
    for (const auto &row : of.tables.rows(TPOITRCA::itpoitr))
        if (takesForeignType(of.filing.reportDate, of.account.code, row[TPOITRCA::TItId]))
            type.mask.choices.emplace_back(valueOf(row, TPOITRCA::TItId), valueOf(row, TPOITRCA::TItNom));
    type.mask.choices.emplace_back("", "Todos");
    const Filter denomination = Filter::on("Denominación", VALEXT3::valexden);
    Filter matures = Filter::on("Fecha vencimiento", VALEXT3::valexfecvt);
    Filter acquired = Filter::on("Fecha adquisición", VALEXT3::valexfecad);
    // Type and both dates are compared for equality, so a date filter finds that very day and not
    // a range. The denomination keeps the test that Filter::on gave it.
    type.test = matures.test = acquired.test = Filter::Equals;
    return {type, denomination, matures, acquired};
}

} // namespace

DetailPanel wvalext3(const DetailedAccount &of)
{
    // A copy, because foreignWording is a constant shared with the other panels, and only this one
    // has filters to apply.
    WorkWording wording = foreignWording;
    wording.refresh = "Aplicar &Filtro";
    return {
        .title = foreignTitle,
        .help = help,
        .rows = {VALEXT3::ivalex25},
        .columns = {Securities::typeColumn(of.tables),
                    Column::of(" Denominación del valor extranj ", VALEXT3::valexden),
                    nameColumn(" Nombre inst. emisora ", of.tables, INSTITUC::insnom, {VALEXT3::valexemico}),
                    Column::of(" Tipo de valuación ", VALEXT3::valextipva), Securities::currencyColumn(of.tables),
                    Securities::countryColumn(of.tables), Securities::ownColumn(),
                    Securities::nationalColumn(of.tables)},
        .total = of.total(pimpvexm<VALEXT3>),
        .form = edit,
        .filters = filters(of),
        .filterCaption = " Filtro ",
        .wording = wording,
    };
}
