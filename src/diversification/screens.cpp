// The four screens over the filing's one row: a side's lines, with buttons to the rows behind them.
#include "diversification/diversification.h"

#include "company/filingform.h"
#include "diversification/cover.h"
#include "diversification/panels.h"
#include "screen/holding.h"
#include "screen/list.h"
#include "screen/rowform.h"
#include "validation/windows.h"

#include <QPushButton>

namespace {

// A command of a screen: it opens a list, and stands beside the lines that show its sums; or it runs a check.
struct Command
{
    // The name ties a button to its lines: fieldOf copies it into the fields that the button
    // stands beside.
    const char *name, *caption;
    // Either this or check must be set: run() tries the list first and otherwise calls check
    // without a test.
    DetailList list = nullptr;
    // Compared by address, so the entries must point to the constants of holding that the lines
    // use.
    std::vector<const DetailAmount *> beside = {};
    Findings (*check)(Tables &, const Filing &, Side) = nullptr;
};

struct Screen
{
    Side side;
    int help;
    std::vector<Command> commands;
};

// What the shown amounts are taken from, so that no key has to wait for the tables.
struct Figures
{
    // Refilled by the reread of the form; the fields keep a reference to the whole and so show the
    // new amounts without being rebuilt.
    Investments held;
    Obligations owed;
};

FormField shownField(const QString &label, const Figures &figures, std::function<Amount(const Figures &)> amount)
{
    // figures is held by reference and must outlive the form; amount is copied, since the function
    // passed in may be a temporary.
    return figureField(label, [&figures, amount](Tables &, const AnyRow &) { return amount(figures); });
}

FormField fieldOf(const InvestmentLine &line, const Screen &screen, const Figures &figures)
{
    FormField field{.label = line.caption, .field = line.typed};
    // Taken from the row on the form: with 100, 20 and 30 typed in the parts, (H) shows 150 before
    // anything is stored.
    if (line.whileTyped != nullptr)
        field = figureField(line.caption, [line](Tables &, const AnyRow &row) { return line.whileTyped(row); });
    else if (!line.typed)
        field = shownField(line.caption, figures, [line](const Figures &are) { return are.held.*line.amount; });
    // Set after the cases above, because two of them replace the whole field.
    field.part = !line.category();
    field.mask.plain = line.detail == &holding::trusts && screen.side == Side::NonPrevisional;
    // Shares and bonds both get valxemis this way. A line without detail finds no button, as no
    // command lists a null pointer.
    for (const Command &command : screen.commands)
        if (std::ranges::count(command.beside, line.detail) > 0)
            field.command = command.name;
    return field;
}

std::vector<FormField> footer(Side side, const Figures &figures)
{
    if (side == Side::NonPrevisional)
        return {shownField("Capital Mínimo", figures, [](const Figures &are) { return are.owed.minimumCapital; }),
                shownField("ONP =", figures, [](const Figures &are) { return are.owed.nonPrevisional(); }),
                shownField("RM =", figures, [](const Figures &are) { return are.owed.mathematical; })};
    FormField owed = shownField("Obligaciones Previsionales (OP) =", figures,
                                [](const Figures &are) { return are.owed.previsional; });
    owed.mask.plain = true;
    return {owed};
}

void run(const Command &command, Form &form, const Filing &filing, Side side)
{
    if (command.list != nullptr)
        return command.list(form, filing, side);
    validateWith(form, filing, [&] { return command.check(form.tables(), filing, side); });
}

std::optional<AnyRow> chooseOwnRow(Form &form, const Filing &filing)
{
    const ListDescription list{.title = "Selection List DIVINVNP",
                               .help = form.helpTopic(),
                               .order = DIVINVNP::idivinvn,
                               .filters = {},
                               .columns = {Column::of("Tipo de entidad", DIVINVNP::TipEntCod),
                                           Column::of("Empresa", DIVINVNP::EmpCod),
                                           Column::of("Fecha de la Información", DIVINVNP::ImpFecInf)}};
    return chooseRow(form, list, Tables::key(DIVINVNP::idivinvn, filing));
}

// Between them the callbacks keep references to screen, filing and figures, so all three must live
// as long as the form. The local side is copied into them, for it ends with this call.
FormDescription describe(const Screen &screen, const Filing &filing, Figures &figures)
{
    const Side side = screen.side;
    FormDescription form{
        .title = side == Side::Previsional ? "Diversificación de Inversiones - Previsional"
                                           : "Diversificación de Inversiones - No Previsional",
        .help = screen.help,
        .table = DIVINVNP::definition,
        .fields = {},
        .fixedParts = 5,
        .hasHelpButton = false,
        .choose = [&](Form &at) { return chooseOwnRow(at, filing); },
        .deletesToo = // the row holds the amounts of both sides
        [side](Tables &, const AnyRow &row) {
            // The question is about the other side: deleting from the previsional screen a row
            // with 500 in dnpvalestu warns that non-previsional amounts go too. With no such
            // amounts the text is empty.
            const bool previsional = side == Side::Previsional;
            return !holdsAmounts(row, previsional ? Side::NonPrevisional : Side::Previsional) ? QString()
                   : previsional ? "Se eliminan también los importes no previsionales."
                                 : "Se eliminan también los importes previsionales.";
        },
    };
    form.reread = [&, side](Tables &tables) {
        // of() refers into a temporary, which lasts until its side has been copied into held.
        figures = {diversificationOf(tables, filing).of(side), obligationsOf(tables, filing)};
    };
    // linesOf goes by the report date, not by the screen opened, so a caller has to choose the
    // screen that fits the date.
    for (const InvestmentLine &line : linesOf(side, filing.reportDate))
        form.fields.push_back(fieldOf(line, screen, figures));
    for (FormField &field : footer(side, figures)) {
        field.below = true;
        form.fields.push_back(field);
    }
    for (const Command &command : screen.commands)
        form.commands.push_back(
            {command.name, command.caption, [&, side](Form &at) { run(command, at, filing, side); }});
    return ofFiling(form, {Need::FreeDelivery, Need::Transfer});
}

class DiversificationForm : public Form
{
public:
    // The form starts from the key of the filing with DIPNro 0, the same row for both sides.
    DiversificationForm(Window &opener, const FormDescription &form, const Filing &filing)
        : Form(opener, form, Row<DIVINVNP>().set(filing).set(DIVINVNP::DIPNro, 0))
    {
        deleteButton()->hide(); // the menu has the command
    }
};

void show(Window &opener, const Filing &filing, const Screen &screen)
{
    // Declared before the form, so it outlives it; the amounts are filled in by reread.
    Figures figures;
    DiversificationForm(opener, describe(screen, filing, figures), filing).runModal();
}

const Command validation{.name = "validardinp", .caption = "Vali&dar", .check = checkDiversification};

Screen nonPrevisional(int help, DetailList institutions)
{
    // In Qt the letter after & is the shortcut, so a new caption needs one that the screen doesn't
    // use yet: I, D, O, F, M and N are taken here, and T once the card issuers are added.
    return {Side::NonPrevisional,
            help,
            {{"detallexinst", "Detalle por &Inst.", institutions, {&holding::otherDeposits}},
             validation,
             {"valxemis", "Detalle Acc. y &Obl.", wvalxemi, {&holding::shares, &holding::bonds}},
             {"cuofoninv", "Detalle por &Fondo", wfinvxad, {&holding::funds}},
             {"valext", "Detalle por e&misor", wvexxemi, {&holding::foreign}},
             {"detxcontrato", "Detalle por Co&ntrato", wtitxfid, {&holding::trusts}}}};
}

Screen previsional(int help, DetailList institutions)
{
    // The group limits have a button on this side alone; a lambda adapts plim_agr, which takes no
    // arguments, to the type of check.
    return {Side::Previsional,
            help,
            {{"detallexinst", "Detalle por &Inst.", institutions, {&holding::previsionalDeposits}},
             validation,
             {"valxemis", "Acc y &Obl por emisor", wvalxemi, {&holding::shares, &holding::bonds}},
             {.name = "lim_agrup",
              .caption = "Lim. A&grup",
              .check = [](Tables &, const Filing &, Side) { return plim_agr(); }},
             {"detxfideic", "De&talle por Fideic.", wtitxfid, {&holding::trusts}},
             {"detallecfi", "Detalle por &Fondo", wfinvxad, {&holding::funds}}}};
}

} // namespace

void tdivinvn(Window &opener, const Filing &filing)
{
    show(opener, filing, nonPrevisional(22, winvxins));
}

void tdinvnpr(Window &opener, const Filing &filing)
{
    Screen screen = nonPrevisional(130, winvxbco);
    // Added here and not in nonPrevisional(), as the category of card credits exists from
    // 01/07/2011 on.
    screen.commands.push_back({"credetc", "Detalle x emis de &TC", winvxbcoCards, {&holding::cardCredits}});
    show(opener, filing, screen);
}

void tdivinvp(Window &opener, const Filing &filing)
{
    // winvxins hands this side on to winvxbco, so the list is the same as on the later screen.
    show(opener, filing, previsional(23, winvxins));
}

void tdinvpre(Window &opener, const Filing &filing)
{
    Screen screen = previsional(131, winvxbco);
    // The previsional side has a line for foreign securities only from 01/07/2011 on, and the
    // button stands beside it.
    screen.commands.push_back({"detxvex", "Detalle por e&misor", wvexxemi, {&holding::foreign}});
    show(opener, filing, screen);
}
