// The three panels "Asignación de Valores": one window, and a description for each table of securities.
#include "valueassignment/valueassignment.h"

#include "screen/list.h"
#include "screen/messages.h"
#include "securities/forms.h"
#include "valueassignment/twins.h"

namespace {

// Moves a security to the twin of its account, where that has one, and tells the user what came of it.
template <class Table>
void moveToTwin(Window &panel, const Row<Table> &security, const std::string &type,
                std::string (*move)(Tables &, const Row<Table> &, const Account &))
{
    // Tells three cases apart: no value means that no move gave an answer, for instance because
    // there is no twin, and nothing is said here; an empty text means that it moved; any other
    // text is the reason why it didn't.
    std::optional<std::string> why;
    panel.work([&] {
        if (const auto twin = twinOf(panel.tables(), accountBehind(security), type))
            why = move(panel.tables(), security, *twin);
    });
    if (why && why->empty())
        inform(&panel, "Se realizó la modificación correctamente");
    else if (why)
        tell(&panel, fromText(*why));
}

// Whether a company security may serve the pension business. One that pension funds may not hold does so only as
// not admitted.
bool servesPensions(Window &panel, Row<VALEMPU> &security)
{
    const std::string type = security[VALEMPU::valEmpTitI], id = security[VALEMPU::OblItrId];
    // The comma shows the message first and then makes false the result, so each refusal below is
    // a single return.
    const auto refuse = [&](const QString &why) {
        return tell(&panel, "No se realizó la modificación por " + why), false;
    };
    // These types need neither a rating nor the question about admission.
    if (type.starts_with("CD"))
        return true;
    // Trusts are let through without a rating, but still go on to the test of admission below.
    if (!isTrust(type) && pobtcali(panel.tables(), id).empty())
        return refuse("no existir clasificación para el valor");
    const auto instrument = panel.tables().find(INSTRUME::iinstrum, id);
    // Nothing needs changing if the security isn't marked as admitted or its instrument has "S" in
    // ItrAfp. An instrument that can't be found counts as one without the "S", so an admitted
    // security then leads to the question.
    if (security[VALEMPU::ValEmpAdm] != "S" || (instrument && (*instrument)[INSTRUME::ItrAfp] == "S"))
        return true;
    const char answer = wconfirm(&panel, "No se puede pasar como admisible un instrumento que no sea afapeable",
                                 "Desea cambiar el valor de admisible a N ?");
    if (answer != 'S' && answer != 'T')
        return refuse("no aceptar cambiar el valor admisible a N");
    // Changes only the row in memory. The move stores it together with the new account, so if the
    // move is refused the admission stays as it was in the table.
    security.set(VALEMPU::ValEmpAdm, "N");
    return true;
}

// The lists show the securities of all filings, one like the other; a past one has been handed in.
bool mayChange(Window &panel, const Filing &filing)
{
    // Without a filing in force there is nothing to compare with, and the change is allowed
    // without a question. The same goes for a security with the report date of the filing in
    // force.
    const std::optional<Filing> inForce = filingInForce(panel.tables());
    return !inForce || filing.reportDate == inForce->reportDate ||
           ask(&panel, fromText("Este valor es de la información al " + filing.reportDate.shown() +
                                ", no de la actual. ¿Desea cambiarlo?"));
}

// Holds what differs between the three panels. list() adds what they share: the account column in
// front, the column for its side at the end, and the command that changes the assignment.
struct Assignment
{
    int help;
    AnyTag order;
    std::function<bool(const AnyRow &)> takes;
    std::vector<Column> columns;                  // between the account and its side
    // The result decides whether the list is read again, not whether the move succeeded: a refused
    // move still gives true.
    bool (*move)(Window &, const AnyRow &listed); // false: such a row never moves

    ListDescription list(Tables &tables) const;
};

ListDescription Assignment::list(Tables &tables) const
{
    // The table is known here only through `order`, so the field is looked up by name. A table
    // given to a new panel must have ImpCtaCod, and accountBehind needs ImpCtaFecD as well.
    std::vector<Column> all{Column::of(" Código\ncuenta ", {order.table, order.table->field("ImpCtaCod")})};
    all.insert(all.end(), columns.begin(), columns.end());
    // The side isn't stored in the row; it is worked out from the row's account. The lambda refers
    // to `tables`, which must therefore outlive the list.
    all.push_back({" Previsional -\nNo Previsional ", Mask::text(15), [&tables](const AnyRow &row) {
                       return QString(isPrevisional(tables, accountBehind(row)) ? "Previsional" : "No Previsional");
                   }});
    // Copies the function pointer instead of capturing `this`: the Assignment is a temporary in
    // each of the callers and is gone when the command runs.
    const auto change = [move = move](ListWindow &panel) {
        const AnyRow *current = panel.grid().current();
        if (current != nullptr && !mayChange(panel, current->filing()))
            return;
        // Without a current row the command just reads the list again. With one, it does so unless
        // the row's type never moves.
        if (current == nullptr || move(panel, AnyRow(*current)))
            panel.refresh();
        panel.grid().setFocus();
    };
    return {.title = "Asignación de Valores",
            .help = help,
            .order = order,
            .filters = {},
            .columns = all,
            .takes = takes,
            .confirmCloses = false,
            .command = ListCommand{"Modificar", change, "Cam&biar Asignación", "Sal&ir"}};
}

// The name of a valuation; nothing for one that has none here.
Column valuationColumn(const QString &caption, AnyField valuation, const char *market, const char *toMaturity)
{
    // "PF" reads the same in all panels, while the other two names come from the caller because
    // their wording differs. The lambda below keeps its own copy of the map.
    const std::map<std::string, QString> names{{"PM", market}, {"FV", toMaturity}, {"PF", "Fondeo - Plazo de fondeo"}};
    return {caption, Mask::text(24), [names, valuation](const AnyRow &row) {
                const auto name = names.find(row.text(valuation));
                return name != names.end() ? name->second : QString();
            }};
}

ListDescription stateSecurities(Tables &tables)
{
    Column name = nameColumn(" Descripción del instrumento ", tables, INSTRUME::ItrNom, {VALESTVD::valestid});
    name.mask.capitals = true;
    const auto value = [&tables](const AnyRow &row) {
        return valueOf(tables, Row<VALESTVD>(row), row.text(VALESTVD::ItrId)).realisationNational;
    };
    // Securities of type LTUI are left out of this panel, so they can't be moved from it.
    return Assignment{.help = 262474,
                      .order = VALESTVD::ivalest4,
                      .takes = [](const AnyRow &row) { return row.text(VALESTVD::ValEstTIt) != "LTUI"; },
                      .columns = {Column::of(" Identificador Valor\nEm.Est.Va ", VALESTVD::valestid, true), name,
                                  valuationColumn(" Tipo de Valuación ", VALESTVD::valestvalt, "Precio de Mercado",
                                                  "Fondeo - A vencimiento"),
                                  Column::of(" Fecha\nVto.Val.Em.Est.Vald. ", VALESTVD::valestfchv),
                                  Column::of(" Fecha\nAdquisición ", VALESTVD::valestfeca),
                                  figureColumn(" Valor Realización MN ", value)},
                      .move =
                          [](Window &panel, const AnyRow &row) {
                              // Always true, since each state security may be tried. The list is
                              // read again even when there was no twin or the move was refused.
                              return moveToTwin(panel, Row<VALESTVD>(row), row.text(VALESTVD::ValEstTIt), pactuali),
                                     true;
                          }}
        .list(tables);
}

ListDescription deposits(Tables &tables)
{
    return Assignment{
        .help = 262476,
        .order = VALIIF::ivaliif,
        .takes = [](const AnyRow &row) { return listed("1.2.4. 1.2.10.3.", row.text(VALIIF::ImpCtaCod)); },
        .columns = {Column::of(" Identif.valor ", VALIIF::valiifid),
                    nameColumn(" Nombre Institución ", tables, INSTITUC::insnom, {VALIIF::InsId}),
                    Column::of(" Tpo Inst. ", VALIIF::valiiftit, true), Column::of(" Mon. ", VALIIF::valiifmoni, true),
                    Column::of(" Fch. Const./Adq. ", VALIIF::valiiffeca),
                    Column::of(" Fch. Venc. ", VALIIF::valiiffchv),
                    Column::of(" Valor Realización MN ", VALIIF::valiifvrmn)},
        .move =
            [](Window &panel, const AnyRow &row) {
                return moveToTwin(panel, Row<VALIIF>(row), row.text(VALIIF::valiiftit), pactvali), true;
            }}
        .list(tables);
}

// The twins know a company security by the first two letters of its type.
bool moveCompanySecurity(Window &panel, const AnyRow &row)
{
    // A copy that can be written to, because servesPensions may set its admission to "N" and the
    // move must then store that change.
    Row<VALEMPU> security(row);
    const std::string type = security[VALEMPU::valEmpTitI];
    if (!isObligation(type) && !isTrust(type) && !type.starts_with("CD") && !type.starts_with("A"))
        return false;
    // The conditions for pension business matter only on the way into it. A security that is
    // already on that side skips them, because || stops at the first true operand.
    if (isPrevisional(panel.tables(), accountBehind(row)) || servesPensions(panel, security))
        moveToTwin(panel, security, type.substr(0, 2), pactvale);
    return true;
}

ListDescription companySecurities(Tables &tables)
{
    const auto matures =
        [day = lookUp(tables, INSTRUME::iinstrum, {VALEMPU::OblItrId}, INSTRUME::ItrFchVtoF)](const AnyRow &row) {
            // Drops the characters at positions 6 and 7: 31/12/2003 becomes 31/12/03, which fits
            // the eight places of the column.
            return Mask::day().shown(day(row)).remove(6, 2); // the year without its century
        };
    return Assignment{
        .help = 262477,
        .order = VALEMPU::ivalemp6,
        .takes =
            [](const AnyRow &row) {
                // The first two accounts are also those of the deposits panel, but the rows here
                // come from VALEMPU. shownValue takes their amount from another source than that
                // of the other two accounts.
                return listed("1.2.4. 1.2.10.3. 1.2.2.1. 1.2.10.4.", row.text(VALEMPU::ImpCtaCod));
            },
        .columns = {Column::of(" Identif.valor ", VALEMPU::OblItrId, true),
                    valuationColumn(" Tpo val. ", VALEMPU::ValEmpValT, "Precio de mercado", "Fondeo - a vencimiento"),
                    Column::of(" Fch. Adq. ", VALEMPU::ValEmpFecA),
                    {" Fch. Venc. ", Mask::text(8), matures},
                    figureColumn(" Valor Realización MN ",
                                 [](const AnyRow &row) { return shownValue(Row<VALEMPU>(row)); })},
        .move = moveCompanySecurity}
        .list(tables);
}

// A kind of window for each description, so that each is open only once.
template <ListDescription (*describe)(Tables &)> struct Panel : ListWindow
{
    // Gets the function, not a finished description, because the columns it builds refer to the
    // Tables that it is called with.
    explicit Panel(Window *opener) : ListWindow(opener->tables().folder(), opener, describe) {}
};

} // namespace

void wmodifin(Window &opener)
{
    Window::openOnce<Panel<stateSecurities>>(&opener);
}

void wmodvali(Window &opener)
{
    Window::openOnce<Panel<deposits>>(&opener);
}

void wmodvale(Window &opener)
{
    Window::openOnce<Panel<companySecurities>>(&opener);
}
