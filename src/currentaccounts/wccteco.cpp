// Current accounts with coinsurers, for coinsurance received and granted.
#include "currentaccounts/currentaccounts.h"

#include "currentaccounts/editor.h"

namespace {

// Describes the list of coinsurance accounts and the form behind it. wccteco builds the panel,
// whose callback passes each edit to tccteco; that completes the shared account form and opens it.
// A string owned by the callback carries the type of coinsurance from one added account to the
// next.
constexpr char title[] = "Cta. Cte. Coaseguros";
constexpr int help = 262156;

const NamedCompany coinsurer{CCTECO::cccotipent, CCTECO::cccoempcod, onlyOtherInsurers};

// `lastType` is the type of coinsurance of the account that was added last: the next one begins with it.
void tccteco(Window &opener, Row<CCTECO> account, Mode mode, std::string &lastType)
{
    // The check comes before the form is built, so a refused deletion opens nothing.
    if (mode == Mode::Delete && !mayDeleteAccount(opener, coinsurance, account))
        return;
    if (mode == Mode::Insert)
        account.set(CCTECO::cccotipcoa, lastType).set(CCTECO::cccotipent, "A");
    const FormDescription form{
        .title = title,
        .help = help,
        .table = CCTECO::definition,
        .fields = {{.label = "Tipo de coaseguro", .field = CCTECO::cccotipcoa, .use = FormField::Key, .capitals = true},
                   companyField("Coaseguradora", coinsurer),
                   asKey(currencyField(coinsurance.valued()))},
        .afterStore =
            [&](Form &, const AnyRow &stored, Mode done) {
                // Changing or deleting an older account leaves the remembered type alone.
                if (done == Mode::Insert)
                    lastType = stored.text(CCTECO::cccotipcoa);
            },
    };
    editAccount(opener, coinsurance, accountForm(coinsurance, form, account.filing().reportDate), account, mode);
}

} // namespace

DetailPanel wccteco(const DetailedAccount &of)
{
    std::vector columns{companyColumn(" Empresa ", of.tables, coinsurer),
                        nameColumn(" Moneda ", of.tables, MONEDAS::MonNom, {CCTECO::cccomonid})};
    addAmountColumns(columns, of.tables, coinsurance,
                     {" Otros conceptos ", " Importe Moneda Origen ", " Importe Moneda Nacional "});
    // The form callback is mutable because tccteco writes to the string that it captured. The
    // string starts empty, so the first account added has no type proposed, and a copy of the
    // callback would remember separately.
    return {
        .title = title,
        .help = help,
        .rows = {CCTECO::iccteco},
        .columns = columns,
        .total = of.total(coinsuranceTotal),
        .form = [lastType =
                     std::string()](Window &opener, const AnyRow &account,
                                    Mode mode) mutable { tccteco(opener, Row<CCTECO>(account), mode, lastType); },
        .headersSort = true,
        .wording = nationalWording,
    };
}
