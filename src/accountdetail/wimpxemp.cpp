// Detail of an account by company.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/totals.h"
#include "refdata/fields.h"
#include "screen/holding.h"

#include <algorithm>

namespace {

// Compared as a whole code, final dot included, so accounts below this one do not lead.
constexpr std::string_view leading = "1.3.5.1.";
// Each twin is a code with its starting day, as day, month and year: 15.7. from 1 October 2002.
// Both are needed to find its balance line and its rows.
const Account twins[] = {{"15.7.", {1, 10, 2002}}, {"1.3.5.9.1.", {1, 7, 2003}}};

const NamedCompany company{IMPXEMPR::ietipentco, IMPXEMPR::ieempcod};

bool isLeading(const AnyRow &row)
{
    return row.text(IMPXEMPR::ImpCtaCod) == leading;
}

std::optional<Row<IMPXEMPR>> rowInTwin(Tables &tables, const AnyRow &row, const Account &twin)
{
    // The same filing and company under the twin's account; empty when the twin has no row for
    // that company.
    return tables.find(IMPXEMPR::iimpxemp, row.filing(), twin.code, twin.from, row.text(company.entityType),
                       row.text(company.code));
}

QString amountsInTwins(Tables &tables, const AnyRow &row)
{
    // Names only the twins whose amount is not zero. With 500 in 15.7. and 0 in 1.3.5.9.1. the
    // text names 15.7. alone, though pborrari removes both rows.
    QString accounts;
    for (const Account &twin : twins)
        if (const auto part = isLeading(row) ? rowInTwin(tables, row, twin) : std::nullopt;
            part && !(*part)[IMPXEMPR::ieimp].isZero())
            accounts += (accounts.isEmpty() ? "" : " y ") + fromText(twin.code);
    return accounts.isEmpty() ? accounts : "Se elimina también su importe de " + accounts;
}

void followInTwins(Form &form, const AnyRow &row, Mode mode)
{
    // Only a new row is passed on. Changing an amount leaves the twins alone, as their rows have
    // amounts of their own.
    if (mode == Mode::Insert)
        addToTwins(form.tables(), Row<IMPXEMPR>(row));
}

// A company of the leading account goes in one step with its rows of the twins. Nothing is deleted until those and
// the lines that take their totals are held, so that giving up a wait leaves all as it was.
void pborrari(Form &form, const AnyRow &row)
{
    if (!isLeading(row))
        return;
    Tables &tables = form.tables();
    const Filing filing = row.filing();
    // Kept until the function returns, so the locks outlast both the commit and the new totals.
    std::vector<RowLock> locks;
    Group rows(tables);
    rows.remove(Row<IMPXEMPR>(row));
    for (const Account &twin : twins) {
        // Line and row are looked up separately: a twin's row is removed even where the balance
        // has no line for that twin.
        if (const auto line = tables.find(BALANCE::ibalanc2, filing, twin.code, twin.from))
            locks.push_back(awaitRow(form, *line));
        if (const auto part = rowInTwin(tables, row, twin)) {
            locks.push_back(awaitRow(form, *part));
            rows.remove(*part);
        }
    }
    // The commit must come before the totals, because psumimpx reads the stored rows. If a twin
    // has 300 and 200 and the 200 goes, pactdet is given 300. The leading account's own total is
    // not touched here; DetailWindow::settle stores it.
    rows.commit();
    for (const Account &twin : twins)
        pactdet(tables, filing, twin, psumimpx(tables, filing, twin));
}

const FormDescription form{
    .title = "Importes por Empresa",
    .help = 262198,
    .table = IMPXEMPR::definition,
    .fields = {companyField("Aseguradora", company), {.label = "Importe", .field = IMPXEMPR::ieimp}},
    .deletesToo = amountsInTwins,
    .beforeDelete = pborrari,
    .afterStore = followInTwins,
};

} // namespace

Amount psumimpx(Tables &tables, const Filing &filing, const Account &account)
{
    return sumOf(tables, IMPXEMPR::iimpxemp, IMPXEMPR::ieimp, filing, account);
}

void addToTwins(Tables &tables, const Row<IMPXEMPR> &added)
{
    // Callers may pass a row of any account, as followInTwins does, so the test for the leading
    // one is made here.
    if (!isLeading(added))
        return;
    Group rows(tables);
    for (const Account &twin : twins) {
        // A twin that this filing's balance does not show gets no row, which would otherwise be
        // detail behind no line.
        if (!tables.find(BALANCE::ibalanc2, added.filing(), twin.code, twin.from))
            continue;
        Row<IMPXEMPR> row;
        row.set(added.filing()).set(IMPXEMPR::ImpCtaCod, twin.code).set(IMPXEMPR::ImpCtaFecD, twin.from);
        // Only the company is copied. The amount is left unset, since the twin's is its own and
        // not that of the leading account.
        row.set(IMPXEMPR::ietipentco, added[IMPXEMPR::ietipentco]).set(IMPXEMPR::ieempcod, added[IMPXEMPR::ieempcod]);
        rows.insert(std::move(row)); // one that exists stays as it is
    }
    rows.commit();
}

void timpxemp(Window &opener, const AnyRow &row, Mode mode)
{
    Row<IMPXEMPR> start(row);
    // A new row starts with the filing's own entity type; an existing one keeps its type.
    if (mode == Mode::Insert)
        start.set(IMPXEMPR::ietipentco, row.filing().entityType);
    editRow(opener, form, start, mode);
}

DetailPanel wimpxemp(const DetailedAccount &of)
{
    // `fixedRows` is true for the twins, whose companies follow those of the leading account:
    // 15.7. counts 1 and is fixed, 1.3.5.1. counts 0 and is not. Only the code is compared, not
    // the starting day.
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
