// The properties of filings up to March 2006, a line each.
#include "realestate/realestate.h"

#include "company/filingform.h"
#include "realestate/property.h"

namespace {

using P = VALINMOB;

// Turns a test of a property, which answers with a message or an empty text, into the check of a
// column. The tables aren't used, so this suits rules that a property can answer by itself.
LineColumn::Check rule(std::string (*broken)(const Row<P> &))
{
    return [broken](Tables &, const AnyRow &line) { return refusalOf(broken(Row<P>(line))); };
}

// A calculated column of the property, so it can't disagree with the fields it comes from. `view`
// names the group of columns it is shown with; left empty, it belongs to none.
LineColumn value(const QString &caption, Amount (*of)(const Row<P> &), const QString &view = {})
{
    LineColumn column = figureOfLine(caption, [of](Tables &, const AnyRow &line) { return of(Row<P>(line)); });
    column.view = view;
    return column;
}

// Both grids share this column, so the same "S" or "N" is demanded in each.
LineColumn admitted()
{
    return {.caption = " Admitido ", .field = P::valinmadm, .capitals = true, .check = rule(neitherAdmittedNorNot)};
}

// Of what a stored property brings along and the grid has no column for.
Refusal checkUnseen(Tables &tables, const AnyRow &line)
{
    if (Refusal why = refusalOf(valuedAfterReport(Row<P>(line))))
        return why;
    // A property without a currency needs neither a rate nor an entry in MONEDAS, so the check
    // ends here with success.
    if (line.empty(P::valinmmoni))
        return {};
    // The rate is demanded only when its day is set; the currency itself must exist in either
    // case.
    if (line.date(P::TipCamFec) && appraisal.rate(tables, line).isZero())
        return "No existe TipoCamb.";
    return tables.find(MONEDAS::imonedas, line.text(P::valinmmoni)) ? Refusal() : Refusal("No existe Monedas.");
}

// Puts the three columns that identify and describe a property before those of the caller. The
// vector is taken by value, so the caller's own stays as it was.
TransferForm grid(const QString &title, int help, std::vector<LineColumn> columns)
{
    columns.insert(
        columns.begin(),
        {{" Dirección ", P::valinmdir, LineColumn::Key}, {" Ciudad ", P::valinmciu}, {" Destino ", P::valinmdes}});
    return {.title = title,
            .help = help,
            .companyLabel = "Empresa",
            .dateLabel = "Información para la KVN al",
            .lines = LinesDescription{.table = P::definition, .columns = std::move(columns), .headerParts = 4}};
}

} // namespace

void tvalinm2(Window &opener, const Filing &filing)
{
    // The views split the columns into historic cost ("ch"), book values ("vc") and last appraisal
    // ("ultima"). Columns without a view, such as the computable amount, are outside these groups.
    // The names must match those in form.views below.
    const std::vector<LineColumn> columns{
        {" Vida útil ", P::valinmvidu},
        {.caption = " Fecha Tasación ", .field = P::valinmfect, .check = rule(valuedAfterAppraisal), .view = "ultima"},
        {.caption = " Tasacion MN ", .field = P::valinmres, .view = "ultima"},
        {.caption = " Fecha adq. o tasación ",
         .field = P::valinmfeca,
         .warning = rule(appraisedWithinYear),
         .view = "vc"},
        {.caption = " Valor Orig. o de tasacion ", .field = P::valinmori, .view = "vc"},
        {.caption = " Revaluación ", .field = P::valinmrev, .view = "vc"},
        {.caption = " Amortización ", .field = P::valinmamo, .view = "vc"},
        value(" Neto ", valinmneto, "vc"),
        {.caption = " Fecha Adquisicion  ",
         .field = P::valinmchfe,
         .check = rule(acquiredAfterAppraisal),
         .view = "ch"},
        {.caption = " Valor Adquisicion Original ", .field = P::valinmchva, .view = "ch"},
        {.caption = " Revaluacion ", .field = P::valinmchre, .view = "ch"},
        {.caption = " Amortizacion  ", .field = P::valinmcham, .view = "ch"},
        value(" Valor Neto  ", valinmchneto, "ch"),
        value(" Importe computable ", valinmcomp),
        admitted()};
    TransferForm form = grid("Valores Inmobiliarios", 94, columns);
    // Sets the day of the rate to the report date, which checkUnseen then relies on when the
    // property has a currency.
    form.lines->prepare = [&](AnyRow &line) { line.setDate(P::TipCamFec, filing.reportDate); };
    // The start of valuation and the currency have no column, so nothing in the grid's columns
    // would refuse a wrong currency. The check of the key covers them.
    form.lines->keyCheck = checkUnseen;
    // The caption is that of "ch", the first of the views.
    form.linesCaption = "COSTO HISTORICO";
    form.views = {{"ch", "COSTO &HISTORICO", "COSTO HISTORICO ORIGINAL"},
                  {"vc", "VAL&ORES CONTABLES", "VALORES CONTABLES"},
                  {"ultima", "&ULTIMA TASACION", "ULTIMA TASACION"}};
    editTransfer(opener, form, filing);
}

// The plain grid: the same fields and calculations without views, and without the historic cost,
// which still enters the amount of valinmcomp. Of the checks above it has just the one on "S" or
// "N".
void tvalinmo(Window &opener, const Filing &filing)
{
    const std::vector<LineColumn> columns{{" Valor Original o de tasacion ", P::valinmori},
                                          {" Fecha de Adquisición o tasacio ", P::valinmfeca},
                                          {" Vida útil ", P::valinmvidu},
                                          {" Revaluación ", P::valinmrev},
                                          {" Amortización ", P::valinmamo},
                                          value(" Neto ", valinmneto),
                                          {" Fecha Tasación ", P::valinmfect},
                                          {" Resultado tasacion MN ", P::valinmres},
                                          admitted(),
                                          value(" Importe a sumar ", valinmcomp)};
    editTransfer(opener, grid("Valores Inmob.- hasta dic2003", 95, columns), filing);
}
