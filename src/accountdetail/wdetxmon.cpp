// Detail of an account by currency, each amount valued at the rate of its own day.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/rowform.h"
#include "accountdetail/totals.h"
#include "refdata/windows.h"

namespace {

constexpr Valued held{CTAXMONE::cxmimpmo, CTAXMONE::cxmmonid, CTAXMONE::TipCamFec};

const FormDescription form{
    .title = "Detalle por Moneda",
    .help = 262166,
    .table = CTAXMONE::definition,
    .fields = {asKey(codeField("Moneda", CTAXMONE::cxmmonid, MONEDAS::MonNom, "Monedas", wqz01p0)),
               nameField({CTAXMONE::cxmmonid}, MONEDAS::MonNom),
               rateDayField(held),
               rateField(held),
               {.label = "Importe MO", .field = CTAXMONE::cxmimpmo},
               nationalField("Importe MN", held)},
};

} // namespace

Amount pimpcxmm(Tables &tables, const Filing &filing, const Account &account)
{
    Amount total;
    for (const auto &row : tables.rows(CTAXMONE::ictaxmon, filing, account.code, account.from))
        total += held.national(tables, row);
    return total;
}

void tctaxmon(Window &opener, const AnyRow &row, Mode mode)
{
    Row<CTAXMONE> start(row);
    if (mode == Mode::Insert)
        start.set(CTAXMONE::TipCamFec, row.filing().reportDate);
    editRow(opener, form, start, mode);
}

DetailPanel wdetxmon(const DetailedAccount &of)
{
    const auto rate = [of](const AnyRow &row) { return fromText(held.rate(of.tables, row).stored(5)); };
    const auto national = [of](const AnyRow &row) { return fromText(held.national(of.tables, row).stored(2)); };
    return {
        .title = form.title,
        .help = form.help,
        .rows = {CTAXMONE::ictaxmon},
        .columns = {{" Moneda ", Mask::text(40),
                     lookUp(of.tables, MONEDAS::imonedas, {CTAXMONE::cxmmonid}, MONEDAS::MonNom)},
                    Column::of(" Importe MO ", CTAXMONE::cxmimpmo),
                    {" Tipo de Cambio ", Mask::number(12, 5), rate},
                    {" Importe MN ", Mask::number(15, 2), national}},
        .total = pimpcxmm,
        .form = tctaxmon,
    };
}
