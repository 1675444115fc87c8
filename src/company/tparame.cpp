// A filing's company data, and the branches that are authorised to the company.
#include "company/windows.h"

#include "analyticbalance/balance.h"
#include "company/company.h"
#include "screen/headerform.h"
#include "screen/messages.h"

#include <set>

namespace {

constexpr char branchesChanged[] =
    "Se modificaron las Ramas autorizadas para la empresa aseguradora. Se va a ejecutar el proceso que genera cuentas "
    "visibles en el Balance Analítico.";

enum Place { Day, Company, LongName, Employees, ShortName, Address, PostCode, City, Region, Country, CountryName };

// The fields of the company data, apart from what the open form does with them.
std::vector<FormField> companyFields()
{
    return {{.label = "Información al:", .field = PARAME::ImpFecInf, .use = FormField::Key, .closed = true},
            {.label = "Empresa",
             .field = PARAME::EmpCod,
             .use = FormField::Key,
             .closed = true,
             .names = Named{.tag = EMPRESAS::iempresa,
                            .table = "empresas",
                            .key = {PARAME::TipEntCod, PARAME::EmpCod},
                            .shown = {{LongName, EMPRESAS::empnomlar}, {ShortName, EMPRESAS::empnomcor}}}},
            {.use = FormField::Shown, .picture = Picture::text(65), .beside = true},
            {.label = "Total empleados", .field = PARAME::parciatote},
            {.label = "Nombre corto", .use = FormField::Shown, .picture = Picture::text(20), .beside = true},
            {.label = "Dirección", .field = PARAME::parciadir},
            {.label = "Código Postal", .field = PARAME::parciacp, .beside = true},
            {.label = "Ciudad", .field = PARAME::parciaciu},
            {.label = "Departamento", .field = PARAME::parciadep, .beside = true},
            {.label = "País",
             .field = PARAME::parciacodp,
             .capitals = true,
             .names = Named{.tag = PAISES::ipaises, .table = "Paises", .shown = {{CountryName, PAISES::painom}}},
             .pick = [](Form &form) { form.input(Country).setValue(fromText(wqz01y0(form))); }},
            {.use = FormField::Shown, .picture = Picture::text(50), .beside = true},
            {.label = "Teléfonos", .field = PARAME::parciatel},
            {.label = "Fax", .field = PARAME::parciafax, .beside = true},
            {.label = "E-mail", .field = PARAME::parciaema},
            {.label = "Dirección tramitación siniestros del SOA", .field = PARAME::parsoadir}};
}

// A branch's text in the register of branches.
std::function<QString(Tables &, const AnyRow &)> ofBranch(const AnyField &field)
{
    return [field](Tables &tables, const AnyRow &line) {
        const auto branch = tables.find(RAMAS::iramas, line.whole(RAMASAUT::parramsec.index));
        return branch ? valueOf(*branch, field.index) : QString();
    };
}

Refusal branchExists(Tables &tables, const AnyRow &line)
{
    return tables.find(RAMAS::iramas, line.whole(RAMASAUT::parramsec.index)) ? Refusal() : Refusal("No existe Ramas.");
}

Refusal datesInOrder(Tables &, const AnyRow &line)
{
    const Date from = line.date(RAMASAUT::parramfecd.index), until = line.date(RAMASAUT::parramfech.index);
    return until && until < from ? Refusal("Fecha desde debe ser menor ó igual que Fecha hasta") : Refusal();
}

std::vector<LineColumn> branchColumns()
{
    return {{.caption = "Sec.Rama aut.",
             .field = RAMASAUT::parramsec,
             .use = LineColumn::Key,
             .pick = [](Window &window, QString &value) { value = QString::number(wqz0240(window)); }},
            {.caption = "Código rama",
             .use = LineColumn::Shown,
             .picture = Picture::text(2),
             .shown = ofBranch(RAMAS::ramcod)},
            {.caption = "Descripción de la rama",
             .use = LineColumn::Shown,
             .picture = Picture::text(32),
             .shown = ofBranch(RAMAS::RamDes)},
            {.caption = "Fecha Desde aut.rama", .field = RAMASAUT::parramfecd},
            {.caption = "Fecha Hasta aut.rama", .field = RAMASAUT::parramfech},
            {.caption = "Usada en cálculo cap.mínimo",
             .use = LineColumn::Shown,
             .picture = Picture::text(1),
             .shown = ofBranch(RAMAS::ramcapmin)}};
}

// The filing on screen is held while it is worked on, and the filings whose branches changed are
// remembered until the form closes.
struct Work
{
    std::optional<FilingInWork> filing;
    std::vector<Filing> changed;
};

Refusal accept(Work &work, Form &form)
{
    const Filing filing = form.typedRow().filing();
    if (!work.filing || work.filing->filing() != filing)
        work.filing.emplace(form.tables(), filing);
    const std::string why = work.filing->accept({Need::Company, Need::Delivery});
    return why.empty() ? Refusal() : Refusal(fromText(why));
}

// Accounts are shown by the branches in force: filings that still exist are brought up to date.
void showAccounts(Window &form, const std::vector<Filing> &changed)
{
    if (changed.empty())
        return;
    tell(&form, branchesChanged);
    form.work(
        [&] {
            for (const Filing &filing : changed)
                if (form.tables().find(PARAME::inotaste, filing))
                    pctavis(form.tables(), filing);
        },
        false);
}

} // namespace

void tparame(Window &opener, const Filing &filing)
{
    Work work;
    const auto stored = [&work](const AnyRow &row, bool branch) {
        if (work.filing)
            work.filing->stamp();
        if (branch && std::find(work.changed.begin(), work.changed.end(), row.filing()) == work.changed.end())
            work.changed.push_back(row.filing());
    };
    const HeaderDescription description{
        .header = {.title = "Datos de la Empresa",
                   .help = 66,
                   .table = PARAME::definition,
                   .fields = companyFields(),
                   .fixedParts = 1,
                   .choose = [&](Form &form) -> std::optional<AnyRow> { return wqz0021(form, filing.entityType); },
                   .keyAccepted = [&work](Form &form) { return accept(work, form); },
                   .afterStore = [stored](Form &, const AnyRow &row, Mode) { stored(row, false); }},
        .lines = {.table = RAMASAUT::definition,
                  .columns = branchColumns(),
                  .keyCheck = branchExists,
                  .beforeStore = datesInOrder,
                  .afterStore = [stored](const AnyRow &row, Mode mode) { stored(row, mode != Mode::Update); }},
        .linesCaption = "Ramas autorizadas por la KVN para esta compañía:",
        .headerParts = 5,
        .name = "Parame",
        .closing = [&work](Window &form) { showAccounts(form, work.changed); },
    };
    HeaderForm(opener, description, Row<PARAME>().set(filing)).runModal();
}
