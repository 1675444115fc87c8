// Detail of an account by company.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/sum.h"
#include "screen/list.h"

namespace {

constexpr std::string_view leading = "1.3.5.1.";
const Account twins[] = {{"15.7.", {1, 10, 2002}}, {"1.3.5.9.1.", {1, 7, 2003}}};

const ListDescription companies{
    .title = "Selection List EMPRESAS",
    .help = 262198,
    .order = EMPRESAS::iempresa,
    .filters = {{.label = "Nombre",
                 .picture = Picture::text(65),
                 .value = [](const AnyRow &row) { return valueOf(row, EMPRESAS::empnomlar.index); },
                 .anyCase = true}},
    .columns = {Column::of("Tipo de entidad", EMPRESAS::TipEntCod), Column::of("Empresa", EMPRESAS::EmpCod),
                Column::of("Nombre", EMPRESAS::empnomlar)},
};

void pickCompany(Form &form)
{
    const auto chosen = chooseRow(form, companies);
    if (!chosen)
        return;
    form.input(IMPXEMPR::ietipentco).setValue(valueOf(*chosen, EMPRESAS::TipEntCod.index));
    form.input(IMPXEMPR::ieempcod).setValue(valueOf(*chosen, EMPRESAS::EmpCod.index));
}

QString companyName(Tables &tables, const AnyRow &row)
{
    const auto company = rowNamed(tables, EMPRESAS::iempresa, row, {IMPXEMPR::ietipentco, IMPXEMPR::ieempcod});
    return company ? valueOf(*company, EMPRESAS::empnomlar.index) : QString();
}

void followInTwins(Form &form, const AnyRow &row, Mode mode)
{
    const Row<IMPXEMPR> company(row);
    if (mode == Mode::Insert)
        addToTwins(form.tables(), company);
    else if (mode == Mode::Delete)
        removeFromTwins(form.tables(), company);
}

const FormDescription form{
    .title = "Importes por Empresa",
    .help = 262198,
    .table = IMPXEMPR::definition,
    .fields = {{.label = "Tipo de entidad",
                .field = IMPXEMPR::ietipentco,
                .use = FormField::Key,
                .capitals = true,
                .pick = pickCompany},
               {.label = "Aseguradora",
                .field = IMPXEMPR::ieempcod,
                .use = FormField::Key,
                .names = Named{.tag = EMPRESAS::iempresa,
                               .table = "empresas",
                               .key = {IMPXEMPR::ietipentco, IMPXEMPR::ieempcod}},
                .pick = pickCompany},
               {.use = FormField::Shown, .picture = Picture::text(65), .beside = true, .shown = companyName},
               {.label = "Importe", .field = IMPXEMPR::ieimp}},
    .afterStore = followInTwins,
};

bool isLeading(const Row<IMPXEMPR> &row)
{
    return row[IMPXEMPR::ImpCtaCod] == leading;
}

} // namespace

Amount psumimpx(Tables &tables, const Filing &filing, const Account &account)
{
    return sumOf(tables, IMPXEMPR::iimpxemp, IMPXEMPR::ieimp, filing, account);
}

void pborrari(Tables &tables, const Filing &filing, const Account &account, std::string_view entityType,
              std::string_view company)
{
    if (auto row = tables.find(IMPXEMPR::iimpxemp, filing, account.code, account.from, entityType, company))
        tables.remove(*row);
}

void addToTwins(Tables &tables, const Row<IMPXEMPR> &added)
{
    if (!isLeading(added))
        return;
    Group rows(tables);
    for (const Account &twin : twins) {
        if (!tables.find(BALANCE::ibalanc2, added.filing(), twin.code, twin.from))
            continue;
        Row<IMPXEMPR> row;
        row.set(added.filing()).set(IMPXEMPR::ImpCtaCod, twin.code).set(IMPXEMPR::ImpCtaFecD, twin.from);
        row.set(IMPXEMPR::ietipentco, added[IMPXEMPR::ietipentco]).set(IMPXEMPR::ieempcod, added[IMPXEMPR::ieempcod]);
        rows.insert(std::move(row)); // one that exists stays as it is
    }
    rows.commit();
}

void removeFromTwins(Tables &tables, const Row<IMPXEMPR> &removed)
{
    if (!isLeading(removed))
        return;
    const Filing filing = removed.filing();
    for (const Account &twin : twins) {
        pborrari(tables, filing, twin, removed[IMPXEMPR::ietipentco], removed[IMPXEMPR::ieempcod]);
        pactdet(tables, filing, twin, psumimpx(tables, filing, twin));
    }
}

void timpxemp(Window &opener, const AnyRow &row, Mode mode)
{
    Row<IMPXEMPR> start(row);
    if (mode == Mode::Insert)
        start.set(IMPXEMPR::ietipentco, row.filing().entityType);
    Form(opener, form, start, mode).runModal();
}

DetailPanel wimpxemp(Tables &tables)
{
    return {
        .title = "Importes por Empresa",
        .help = 262198,
        .rows = {IMPXEMPR::iimpxemp},
        .columns = {{" Aseguradora ", Picture::text(65),
                     [&tables](const AnyRow &row) { return companyName(tables, row); }},
                    Column::of(" Importe ", IMPXEMPR::ieimp)},
        .total = psumimpx,
        .form = timpxemp,
        .fixedRows = "15.7. 1.3.5.9.1.",
        .hasHelpButton = false,
        .change = "Modificar",
        .declaredLabel = "Importe MN en Balance:",
        .totalLabel = "Total MN",
        .plainTotal = true,
    };
}
