// Detail of an account by currency, each amount valued at the rate of its own day.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "accountdetail/rowform.h"
#include "refdata/refdata.h"
#include "refdata/windows.h"

namespace {

Decimal rateOf(Tables &tables, const AnyRow &row)
{
    return exchangeRate(tables, row.text(CTAXMONE::cxmmonid.index), row.date(CTAXMONE::TipCamFec.index));
}

Amount nationalAmount(Tables &tables, const AnyRow &row)
{
    return (row.decimal(CTAXMONE::cxmimpmo.index) * rateOf(tables, row)).rounded(2);
}

const FormDescription form{
    .title = "Detalle por Moneda",
    .help = 262166,
    .table = CTAXMONE::definition,
    .fields = {asKey(codeField("Moneda", CTAXMONE::cxmmonid, MONEDAS::MonNom, "Monedas", wqz01p0)),
               nameField(CTAXMONE::cxmmonid, MONEDAS::MonNom),
               rateDayField(CTAXMONE::cxmmonid, CTAXMONE::TipCamFec),
               rateField(CTAXMONE::cxmmonid, CTAXMONE::TipCamFec),
               {.label = "Importe MO", .field = CTAXMONE::cxmimpmo},
               {.label = "Importe MN",
                .use = FormField::Shown,
                .picture = Picture::of(CTAXMONE::cxmimpmo),
                .shown = [](Tables &tables,
                            const AnyRow &row) { return fromText(nationalAmount(tables, row).stored(2)); }}},
};

} // namespace

Amount pimpcxmm(Tables &tables, const Filing &filing, const Account &account)
{
    Amount total;
    for (const auto &row : tables.rows(CTAXMONE::ictaxmon, filing, account.code, account.from))
        total += nationalAmount(tables, row);
    return total;
}

void tctaxmon(Window &opener, const AnyRow &row, Mode mode)
{
    Row<CTAXMONE> start(row);
    if (mode == Mode::Insert)
        start.set(CTAXMONE::TipCamFec, row.filing().reportDate);
    Form(opener, form, start, mode).runModal();
}

DetailPanel wdetxmon(Tables &tables)
{
    const auto rate = [&tables](const AnyRow &row) { return fromText(rateOf(tables, row).stored(5)); };
    const auto national = [&tables](const AnyRow &row) { return fromText(nationalAmount(tables, row).stored(2)); };
    return {
        .title = "Detalle por Moneda",
        .help = 262166,
        .rows = {CTAXMONE::ictaxmon},
        .columns = {{" Moneda ", Picture::text(40),
                     lookUp(tables, MONEDAS::imonedas, {CTAXMONE::cxmmonid}, MONEDAS::MonNom)},
                    Column::of(" Importe MO ", CTAXMONE::cxmimpmo),
                    {" Tipo de Cambio ", Picture::number(12, 5), rate},
                    {" Importe MN ", Picture::number(15, 2), national}},
        .total = pimpcxmm,
        .form = tctaxmon,
    };
}
