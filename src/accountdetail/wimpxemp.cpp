// Detail of an account by company.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/totals.h"
#include "refdata/fields.h"

#include <algorithm>

namespace {

constexpr std::string_view leading = "1.3.5.1.";
const Account twins[] = {{"15.7.", {1, 10, 2002}}, {"1.3.5.9.1.", {1, 7, 2003}}};

const NamedCompany company{IMPXEMPR::ietipentco, IMPXEMPR::ieempcod};

void followInTwins(Form &form, const AnyRow &row, Mode mode)
{
    if (mode == Mode::Insert)
        addToTwins(form.tables(), Row<IMPXEMPR>(row));
    else if (mode == Mode::Delete)
        removeFromTwins(form.tables(), Row<IMPXEMPR>(row));
}

const FormDescription form{
    .title = "Importes por Empresa",
    .help = 262198,
    .table = IMPXEMPR::definition,
    .fields = {companyField("Aseguradora", company), {.label = "Importe", .field = IMPXEMPR::ieimp}},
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
              std::string_view code)
{
    if (auto row = tables.find(IMPXEMPR::iimpxemp, filing, account.code, account.from, entityType, code))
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
    editRow(opener, form, start, mode);
}

DetailPanel wimpxemp(const DetailedAccount &of)
{
    return {
        .title = form.title,
        .help = form.help,
        .rows = {IMPXEMPR::iimpxemp},
        .columns = {companyColumn(" Aseguradora ", of.tables, company), Column::of(" Importe ", IMPXEMPR::ieimp)},
        .total = of.total(psumimpx),
        .form = timpxemp,
        .lacks = {"Ayuda"},
        .fixedRows = std::ranges::count(twins, of.account.code, &Account::code) > 0,
        .wording = nationalWording,
        .plainTotal = true,
    };
}
