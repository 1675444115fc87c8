// Premiums net of annulments, by branch and currency.
#include "premiumschedules/premiumschedules.h"

#include "company/filingform.h"
#include "refdata/refdata.h"

namespace {

// Ties the amount to its currency and the day of its rate, so that the check and both calculated
// columns value a line in the same way.
const Valued premiums{PRIMXMON::priimpmo, PRIMXMON::MonId, PRIMXMON::TipCamFec};

Refusal branchExists(Tables &tables, const AnyRow &line)
{
    return tables.find(RAMAS::iramas, line.whole(PRIMXMON::RamSec)) ? Refusal() : Refusal("No existe Ramas.");
}

// Goes from the branch to the currency to the rate, so the message names the first thing that is
// missing. A rate of zero counts as missing, since the line would be worth nothing in national
// currency.
Refusal canBeValued(Tables &tables, const AnyRow &line)
{
    if (Refusal why = branchExists(tables, line))
        return why;
    if (!tables.find(MONEDAS::imonedas, line.text(PRIMXMON::MonId)))
        return "No existe Monedas.";
    return premiums.rate(tables, line).isZero() ? Refusal("No existe TipoCamb.") : Refusal();
}

// The rate and the amount in national currency are calculated for display and have no field of
// their own here. The currency has no check in its column because canBeValued looks it up.
std::vector<LineColumn> columns(Tables &tables)
{
    const Mask branch = Mask::among(tables, RAMAS::RamDes), currency = Mask::among(tables, MONEDAS::MonNom);
    return {
        {.caption = " Rama ", .field = PRIMXMON::RamSec, .use = LineColumn::Key, .mask = branch, .check = branchExists},
        {.caption = " Moneda  ", .field = PRIMXMON::MonId, .use = LineColumn::Key, .mask = currency},
        figureOfLine(" Tipo de Cambio ", std::bind_front(&Valued::rate, premiums), 5),
        {.caption = " Importe MO ", .field = PRIMXMON::priimpmo, .mask = {.plain = true}},
        figureOfLine(" Importe MN ", std::bind_front(&Valued::national, premiums))};
}

} // namespace

void tprimxmo(Window &opener, const Filing &filing, const char *conceptCode)
{
    // Fills what the user doesn't enter. Without the day of the rate, `premiums` would have no
    // date at which to value the line. The captures are references, valid while editTransfer runs.
    const auto prepare = [&](AnyRow &line) {
        line.setText(PRIMXMON::impcon, conceptCode);
        line.setDate(PRIMXMON::TipCamFec, filing.reportDate);
    };
    const TransferForm form{
        .title = "Primas netas de Anulación por Moneda",
        .help = 118,
        .companyLabel = "Empresa",
        .dateLabel = "Información al",
        .lines = LinesDescription{.table = PRIMXMON::definition,
                                  .columns = columns(opener.tables()),
                                  .headerParts = 5,
                                  .prepare = prepare,
                                  .keyCheck = canBeValued},
    };
    editTransfer(opener, form, filing);
}
