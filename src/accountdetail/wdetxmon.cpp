// Detail of an account by currency, each amount valued at the rate of its own day.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "refdata/fields.h"

namespace {

// Names the row's fields for amount, currency and day of the rate. Form, columns and total all
// value a row through this one description, so the panel's lines and its total rest on the same
// rate.
constexpr Valued held{CTAXMONE::cxmimpmo, CTAXMONE::cxmmonid, CTAXMONE::TipCamFec};

const FormDescription form{
    .title = "Detalle por Moneda",
    .help = 262166,
    .table = CTAXMONE::definition,
    .fields = {asKey(currencyField(held)), amountField("Importe MO", "Importe MN", held)},
};

} // namespace

Amount pimpcxmm(Tables &tables, const Filing &filing, const Account &account)
{
    Amount total;
    // Rows can be in different currencies, so their own amounts can't be added up, and sumOf won't
    // do: each row is turned into national currency first.
    for (const auto &row : tables.rows(CTAXMONE::ictaxmon, filing, account.code, account.from))
        total += held.national(tables, row);
    return total;
}

void tctaxmon(Window &opener, const AnyRow &row, Mode mode)
{
    // Works on a copy, as the row passed in is const. Only a new row gets the report date as its
    // day; an existing one keeps the day it was valued at.
    Row<CTAXMONE> start(row);
    if (mode == Mode::Insert)
        start.set(CTAXMONE::TipCamFec, row.filing().reportDate);
    editRow(opener, form, start, mode);
}

DetailPanel wdetxmon(const DetailedAccount &of)
{
    return {
        .title = form.title,
        .help = form.help,
        .rows = {CTAXMONE::ictaxmon},
        .columns = {nameColumn(" Moneda ", of.tables, MONEDAS::MonNom, {CTAXMONE::cxmmonid}),
                    Column::of(" Importe MO ", CTAXMONE::cxmimpmo), rateColumn(" Tipo de Cambio ", of.tables, held),
                    nationalColumn(" Importe MN ", of.tables, held)},
        .total = of.total(pimpcxmm),
        .form = tctaxmon,
        .wording = plainWording,
    };
}
