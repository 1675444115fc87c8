// Instruments of monetary regulation before 31/12/2002; later ones are state securities. Only those count
// that are valued at the report date.
#include "institutionsecurities/institutionsecurities.h"

#include "securities/forms.h"

namespace {

// Panel and form for rows of INSTRREG, whose national value is worked out at the report date's
// rate instead of being read from a field. `counts` decides which rows matter, and both the panel
// and the sum `pimpirmm` use it, so the total covers the same rows as the list. Rows are edited
// through `tinstrre`, which the panel reaches by way of `afterDenomination`.
constexpr Valued realisation{INSTRREG::irmimpmo, INSTRREG::irmmonid, INSTRREG::TipCamFec};

// Compares two dates of the same row. With a report date of 31/12/2002, a row whose TipCamFec is
// 30/11/2002 is neither listed nor summed.
bool counts(const AnyRow &row)
{
    return row.date(INSTRREG::TipCamFec) == row.date(INSTRREG::ImpFecInf);
}

FormField currencyAtReportDate()
{
    FormField currency = currencyField(realisation);
    // Every field that comes along with the currency is switched to `Shown`. Only this form's copy
    // changes; other forms that call `currencyField` keep theirs.
    for (FormField &follower : currency.followers)
        follower.use = FormField::Shown;
    return currency;
}

const FormDescription form{
    .title = "Instr Reg Monetaria",
    .help = 262199,
    .table = INSTRREG::definition,
    .fields = {asKey(needed({.label = "Denominación", .field = INSTRREG::irmden})),
               acquiredField("Fecha adquisición", INSTRREG::irmfchadq),
               {.label = "Plazo al vencimiento", .field = INSTRREG::irmpzoven, .beside = true},
               {.label = "Tasa del Instrumento", .field = INSTRREG::irmtasins},
               {.label = "Tasa para valuar", .field = INSTRREG::irmtasval, .beside = true},
               currencyAtReportDate(),
               {.label = "Valor Nominal", .field = INSTRREG::irmvalnom},
               amountField("Valor realización MO", "Valor de realización MN", realisation),
               flagField("Disponible", INSTRREG::irmdis),
               beside(flagField("Admitido", INSTRREG::irmadm))},
};

void tinstrre(Window &opener, const AnyRow &row, Mode mode)
{
    editRow(opener, form, proposed(row, mode, realisation, {INSTRREG::irmadm, INSTRREG::irmdis}), mode);
}

} // namespace

Amount pimpirmm(Tables &tables, const Filing &filing, const Account &account)
{
    // One `Rates` serves the whole loop.
    Rates rates(tables);
    Amount sum;
    // The index narrows the rows to the filing and the account, but not by date, so `counts` has
    // to be asked for each row. Of three rows of which one has another TipCamFec, two are added;
    // with no rows the sum stays 0.
    for (const auto &row : tables.rows(INSTRREG::iinstrre, filing, account.code, account.from))
        if (counts(row))
            sum += rates.national(row[INSTRREG::irmimpmo], row[INSTRREG::irmmonid], filing.reportDate);
    return sum;
}

DetailPanel winstrre(const DetailedAccount &of)
{
    // The national column is computed from `realisation`, as the table's form has no national
    // field to show. `takes` must stay the same test that `pimpirmm` applies, or the total would
    // no longer match the rows above it.
    return {
        .title = form.title,
        .help = form.help,
        .rows = {INSTRREG::iinstrre},
        .columns = {Column::of(" Denominación ", INSTRREG::irmden),
                    Column::of(" Fecha adquisición ", INSTRREG::irmfchadq),
                    Column::of(" Plazo al vencimiento ", INSTRREG::irmpzoven),
                    Column::of(" Tasa del Instrumento ", INSTRREG::irmtasins),
                    Column::of(" Valor Nominal ", INSTRREG::irmvalnom),
                    Column::of(" Tasa para valuar ", INSTRREG::irmtasval),
                    nameColumn(" IRMMonDes ", of.tables, MONEDAS::MonNom, {INSTRREG::irmmonid}),
                    rateColumn(" Importe Tipo de Cambio ", of.tables, realisation),
                    totalled(nationalColumn(" Valor de realización MN ", of.tables, realisation)),
                    Column::of(" Valor realización MO ", INSTRREG::irmimpmo),
                    Column::of(" Disponible? ", INSTRREG::irmdis, true),
                    Column::of(" Admitido ", INSTRREG::irmadm, true)},
        .total = of.total(pimpirmm),
        .form = afterDenomination(INSTRREG::irmden, tinstrre),
        .takes = counts,
        .lacks = {"Ayuda"},
        .wording = {.declared = "Importe en Balance"},
    };
}
