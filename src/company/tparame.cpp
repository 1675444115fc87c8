// A filing's company data, and the branches that are authorised to the company.
#include "company/windows.h"

#include "analyticbalance/analyticbalance.h"
#include "company/filingform.h"
#include "screen/messages.h"

#include <algorithm>
#include <utility>

namespace {

// Edits a filing's company data with its authorised branches as lines, and brings the analytic
// balance up to date afterwards. While the form is open, each inserted or deleted branch notes its
// filing in a list; on closing, showAccounts runs pctavis for the noted filings. tparame puts this
// together: it picks the filing to start on, offers wqz0021 for choosing another, and holds the
// delivery row throughout the work on a filing.
constexpr char branchesChanged[] =
    "Se modificaron las Ramas autorizadas para la empresa aseguradora. Se va a ejecutar el proceso que genera cuentas "
    "visibles en el Balance Analítico.";

std::vector<FormField> companyFields()
{
    // The company's names aren't fields of PARAME; they are looked up in EMPRESAS by these two,
    // entity type first.
    const std::vector<AnyField> company{PARAME::TipEntCod, PARAME::EmpCod};
    return {{.label = "Información al:", .field = PARAME::ImpFecInf, .use = FormField::Key, .closed = true},
            {.label = "Empresa", .field = PARAME::EmpCod, .use = FormField::Key, .closed = true},
            beside(lookedUpField("", EMPRESAS::empnomlar, company)),
            {.label = "Total empleados", .field = PARAME::parciatote},
            beside(lookedUpField("Nombre corto", EMPRESAS::empnomcor, company)),
            {.label = "Dirección", .field = PARAME::parciadir},
            {.label = "Código Postal", .field = PARAME::parciacp, .beside = true},
            {.label = "Ciudad", .field = PARAME::parciaciu},
            {.label = "Departamento", .field = PARAME::parciadep, .beside = true},
            {.label = "País",
             .field = PARAME::parciacodp,
             .capitals = true,
             .names = Named{.tag = PAISES::ipaises, .table = "Paises"},
             .pick = [](Form &form) { form.input(PARAME::parciacodp).setValue(fromText(wqz01y0(form))); }},
            beside(lookedUpField("", PAISES::painom, {PARAME::parciacodp})),
            {.label = "Teléfonos", .field = PARAME::parciatel},
            {.label = "Fax", .field = PARAME::parciafax, .beside = true},
            {.label = "E-mail", .field = PARAME::parciaema},
            {.label = "Dirección tramitación siniestros del SOA", .field = PARAME::parsoadir}};
}

Refusal branchExists(Tables &tables, const AnyRow &line)
{
    // Run as the key check of a line, so a branch number that isn't in RAMAS is refused.
    return tables.find(RAMAS::iramas, line.whole(RAMASAUT::parramsec)) ? Refusal() : Refusal("No existe Ramas.");
}

Refusal datesInOrder(Tables &, const AnyRow &line)
{
    const Date from = line.date(RAMASAUT::parramfecd), until = line.date(RAMASAUT::parramfech);
    // An empty end is accepted as an open authorisation, and an end equal to the start is in
    // order: 01/03 to 01/03 passes, 01/03 to 28/02 doesn't.
    return until && until < from ? Refusal("Fecha desde debe ser menor ó igual que Fecha hasta") : Refusal();
}

// Builds a read-only column whose text is looked up by the line's branch number, so it has no
// field of its own to store.
LineColumn ofBranch(const QString &caption, const AnyField &shown, int width)
{
    return {.caption = caption,
            .use = LineColumn::Shown,
            .mask = Mask::text(width),
            .shown = lookedUp(shown, {RAMASAUT::parramsec})};
}

std::vector<LineColumn> branchColumns()
{
    // The number picked from the list replaces what was typed in the cell; closing the list
    // without a choice leaves 0 there.
    return {{.caption = "Sec.Rama aut.",
             .field = RAMASAUT::parramsec,
             .use = LineColumn::Key,
             .pick = [](Window &window, QString &value) { value = QString::number(wqz0240(window)); }},
            ofBranch("Código rama", RAMAS::ramcod, 2),
            ofBranch("Descripción de la rama", RAMAS::RamDes, 36),
            {.caption = "Fecha Desde aut.rama", .field = RAMASAUT::parramfecd},
            {.caption = "Fecha Hasta aut.rama", .field = RAMASAUT::parramfech},
            ofBranch("Usada en cálculo cap.mínimo", RAMAS::ramcapmin, 1)};
}

// Accounts are shown by the branches in force: filings that still exist are brought up to date.
void showAccounts(Window &form, const std::vector<Filing> &changed)
{
    // Without this the user would be told of changed branches each time the form closes.
    if (changed.empty())
        return;
    inform(&form, branchesChanged);
    form.work(
        [&] {
            // The filing may have been deleted in the same form after its branches were changed,
            // so its company data are looked for again before pctavis runs.
            for (const Filing &filing : changed)
                if (form.tables().find(PARAME::inotaste, filing))
                    pctavis(form.tables(), filing);
        },
        false);
}

} // namespace

void tparame(Window &opener, const Filing &filing)
{
    // The form's hooks refer to this list, so it has to outlive runModal(). Closing takes its
    // contents and leaves it empty, so no filing is processed twice.
    std::vector<Filing> changed; // those that got or lost a branch
    const auto noteBranch = [&changed](const AnyRow &line, Mode mode) {
        // A filing is noted once however many of its branches change: two inserts and a delete
        // make one entry. A changed date alone doesn't note it.
        if (mode != Mode::Update && std::ranges::count(changed, line.filing()) == 0)
            changed.push_back(line.filing());
    };
    // Empty company and date with the wanted entity type and transfer number; it serves as the
    // start when the filing is gone and as the answer when nothing is chosen.
    const Filing first{filing.entityType, "", Date(), filing.transfer}; // a key before all others
    const auto chooseFiling = [&](Form &form) {
        // Choosing nothing doesn't keep the current filing but goes to that first key.
        return wqz0021(form, filing.entityType).value_or(Row<PARAME>().set(first));
    };
    const HeaderDescription description{
        .header = {.title = "Datos de la Empresa",
                   .help = 66,
                   .table = PARAME::definition,
                   .fields = companyFields(),
                   .fixedParts = 1,
                   .fixedFields = {PARAME::ImpNroTrf},
                   .choose = chooseFiling},
        .lines = {.table = RAMASAUT::definition,
                  .columns = branchColumns(),
                  .headerParts = 5,
                  .keyCheck = branchExists,
                  .beforeStore = datesInOrder,
                  .beforeDelete = datesInOrder,
                  .afterStore = noteBranch},
        .linesCaption = "Ramas autorizadas por la KVN para esta compañía:",
        .name = "Parame",
        .closing = [&changed](Window &form) { showAccounts(form, std::exchange(changed, {})); },
    };
    // Where the filing's company data were deleted, the form opens on the first that are left.
    bool there = false;
    // If the lookup can't be carried out the form isn't opened, since `there` would then say
    // nothing about the filing.
    if (!opener.work([&] { there = opener.tables().find(PARAME::inotaste, filing).has_value(); }))
        return;
    // The country is preset to "VD" on the starting row.
    const AnyRow start = Row<PARAME>().set(there ? filing : first).set(PARAME::parciacodp, "VD");
    // HeldDelivery keeps other users away from the filing's forms while it is being edited here.
    // The transfer row isn't asked for.
    HeaderForm(opener, ofFiling(description, {Need::Company, Need::HeldDelivery}), start).runModal();
}
