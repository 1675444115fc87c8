// The months of the coverage state, and the form of one.
#include "claimschedules/claimschedules.h"

#include "claimschedules/coverage.h"
#include "company/filingform.h"
#include "report/output.h"
#include "screen/messages.h"
#include "screen/rowform.h"
#include "screen/worklist.h"

namespace {

// Lists the months of a filing's coverage state and lets the user add, edit, delete and print
// them. westcob runs the list; a new month goes through addMonth, which stores its row first and
// then opens testcob on it, while the other modes open testcob directly. The form is built from
// the line tables of coverage.h, so labels and sums are the same wherever those tables are used.
// Below it stand the month's other commitments, and each save of one updates estsub22 in the
// month's row through sumCommitments.
constexpr int help = 262190;
constexpr int mostMonths = 3;

// Commitments hang on the month by filing and date, so the month's date must be exactly the stored
// one.
Rows<ECOTRCOM> commitmentsOf(Tables &tables, const AnyRow &month)
{
    return tables.rows(ECOTRCOM::iecotrco, month.filing(), month.date(ESTCOB::estcobfec));
}

void addFields(std::vector<FormField> &fields, std::span<const CoverageLine> lines, const Mask &ofSums)
{
    for (const CoverageLine &line : lines) {
        // A heading has neither field nor sum, so CoverageLine::of would call a null pointer for
        // it.
        if (line.rank == CoverageLine::Heading)
            continue;
        FormField field{.label = line.label, .field = line.field, .strong = line.rank != CoverageLine::Item};
        if (line.sum != nullptr) {
            field.use = FormField::Shown;
            field.mask = ofSums;
            // The line is captured by reference, which holds only because the tables in
            // coverage.cpp are static. The mask is copied, since the parameter ends with this
            // call.
            field.shown = [&line, ofSums](Tables &, const AnyRow &month) {
                return fromText(line.of(Row<ESTCOB>(month)).stored(ofSums.decimals));
            };
        }
        // The figure can be typed only while the month has no commitment lines; with the first
        // line, sumCommitments takes it over.
        if (line.field == ESTCOB::estsub22) // else it is the sum of its lines
            field.openWhile = [](Tables &tables, const AnyRow &month) { return !commitmentsOf(tables, month).first(); };
        fields.push_back(field);
    }
}

std::vector<FormField> fields()
{
    const Mask sum = Mask::number(17, 2);
    std::vector<FormField> all;
    addFields(all, availableLines(), sum);
    addFields(all, lawsuitLines(), Mask::number(5));
    // Taken before the payable lines are added, this is the index of the first of them, where the
    // second column starts.
    const std::size_t left = all.size();
    addFields(all, payableLines(), sum);
    all[left].newColumn = true;
    return all;
}

// A commitment needs a name, and the month's figure must have room for the sum.
Refusal checkCommitment(Tables &tables, AnyRow &line)
{
    if (line.empty(ECOTRCOM::estcobocno))
        return "Escriba el compromiso";
    // Starts from the amount being typed and adds the other stored lines. The line's own stored
    // amount is left out, or a change from 100 to 150 would count as 250.
    Amount sum = line.decimal(ECOTRCOM::estcobocim);
    for (const auto &other : tables.rows(ECOTRCOM::iecotrco, line.filing(), line.date(ECOTRCOM::estcobfec)))
        if (other.number() != line.number())
            sum += other[ECOTRCOM::estcobocim];
    // Measured as stored text with two decimals, against the width of the field that
    // sumCommitments will write.
    const bool fits = std::ssize(sum.stored(2)) <= ESTCOB::estsub22.definition().width;
    return fits ? Refusal() : Refusal("OTROS COMPROMISOS no cabe en el campo");
}

void testcob(Window &opener, const Row<ESTCOB> &month, Mode mode)
{
    // The hook after a line's save refers to this date and to the month, so both have to outlive
    // the form.
    const Date date = month[ESTCOB::estcobfec];
    const HeaderDescription form{
        .header = {.title = "Estado de Cobertura al " + fromText(date.shown()),
                   .help = help,
                   .table = ESTCOB::definition,
                   .fields = fields()},
        .lines = {.table = ECOTRCOM::definition,
                  .columns = {{"Compromiso", ECOTRCOM::estcobocno, LineColumn::Key}, {"Importe", ECOTRCOM::estcobocim}},
                  .headerParts = 5,
                  .beforeStore = checkCommitment,
                  .afterStore = [&](const AnyRow &, Mode) { sumCommitments(opener.tables(), month.filing(), date); }},
        .linesCaption = "Otros compromisos",
        .name = "Estado de Cobertura",
    };
    editRow(opener, ofFiling(form, {Need::FreeDelivery, Need::Transfer}), month, mode);
}

Date wpedirfe(Window &opener)
{
    QString day;
    askFor(&opener, "Nuevo mes", {{.text = "Fecha de la información", .answer = &day, .width = 10, .day = true}});
    // An answer that isn't a date gives an empty one, which addMonth takes as nothing to add.
    return Date::parse(toText(day)).value_or(Date());
}

void addMonth(Window &list, const Filing &filing)
{
    // With two months stored a third is let in; with three the user is refused before being asked
    // for a date.
    if (std::ranges::distance(list.tables().rows(ESTCOB::iestcob, filing)) >= mostMonths)
        return tell(&list, "Se alcanzó el nro.máximo de meses a tener almacenados. Para poder ingresar un nuevo mes "
                           "deberá eliminar uno ya existente");
    Row<ESTCOB> month;
    // The row is stored before the form opens, hence Update and not Insert. A day in a month that
    // already exists opens that month.
    if (const Date day = wpedirfe(list); day && list.work([&] { month = paltaec(list.tables(), filing, day); }, false))
        testcob(list, month, Mode::Update);
}

void printMonth(WorkWindow &list, CoverageReport print)
{
    PreviewOutput preview(list.tables().folder(), &list);
    // An empty list has no current row and gets the message. Without a report function nothing is
    // printed.
    if (const AnyRow *month = list.grid().current(); month == nullptr)
        tell(&list, "No existen datos que puedan ser impresos");
    else if (print != nullptr)
        list.work([&] { print(list.tables(), preview, month->filing(), month->date(ESTCOB::estcobfec)); });
    list.refresh();
}

} // namespace

void westcob(Window &opener, const Filing &filing, CoverageReport print)
{
    const WorkList list{
        .title = "Trabajar con Estado Cobertura",
        .help = help,
        .rows = {ESTCOB::iestcob},
        .columns = {Column::of(" Fecha Información  ", ESTCOB::estcobfec),
                    figureColumn(" Total Estado Cobertura ",
                                 [](const AnyRow &month) { return coverageTotal(Row<ESTCOB>(month)); })},
        .form =
            [](Window &window, const AnyRow &month, Mode mode) {
                // For an insert only the filing of the passed row matters; the date is asked for
                // in addMonth.
                mode == Mode::Insert ? addMonth(window, month.filing()) : testcob(window, Row<ESTCOB>(month), mode);
                if (mode == Mode::Delete)
                    window.first();
            },
        .commands = {{"Imprimir", [print](WorkWindow &window) { printMonth(window, print); }}},
        .lacks = {"Visualizar", "Ayuda"},
        .enterChanges = false,
        .wording = {.remove = "E&liminar",
                    .refresh = "Renovar",
                    .close = "C&errar",
                    .noneToChange = "No existen datos que puedan ser modificados.",
                    .noneToRemove = "No existen datos que puedan ser eliminados"},
    };
    WorkWindow(opener, list, filing).exec();
}
