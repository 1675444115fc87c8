// The analytic balance of a filing, the window in which its amounts are typed.
#include "balancewindow/balancewindow.h"

#include "analyticbalance/accountswindow.h"
#include "analyticbalance/search.h"
#include "analyticbalance/windows.h"
#include "office/document.h"
#include "refdata/refdata.h"
#include "screen/button.h"
#include "screen/look.h"
#include "statements/windows.h"
#include "validation/windows.h"

#include <QBoxLayout>
#include <QGroupBox>
#include <QLabel>
#include <QMenuBar>
#include <QPushButton>
#include <QScreen>

namespace {

constexpr std::string_view inReadjustableUnits = "2.2.10."; // kept with a detail row in that currency

// The order counts: the search addresses the code, name and amount as columns 1, 2 and 3, after
// the detail mark in column 0. A column put in before them means new numbers in search_.
std::vector<AmountsWindow::Column> columns()
{
    return {
        {{.caption = "  ",
          .mask = Mask::text(1),
          .colour = QColor(255, 0, 0),
          .hint = "El asterisco rojo indica que la cuenta tiene un cuadro de detalle asociado"},
         [](const BalanceLine &line) { return QString(QChar(line.detail)).trimmed(); }},
        AmountsWindow::codeColumn(" Código cuenta "),
        AmountsWindow::nameColumn(" Descripción "),
        AmountsWindow::amountColumn(" Importe Periodo Actual "),
        {{.caption = " Importe Período Anterior ", .mask = Mask::of(BALANCE::impperant), .colour = QColor(0, 128, 0)},
         [](const BalanceLine &line) { return fromText(line.previous.stored(2)); }},
    };
}

// The typed amounts live in rows_.lines until storeTyped() writes them. Commands that work on
// stored rows call it first and load again afterwards if those rows may have changed. A pointer
// from current() belongs to the lines as loaded, so it is asked for anew after each load. With
// update_ off, the commands marked as updating do nothing.
class BalanceWindow : public AmountsWindow
{
public:
    BalanceWindow(Window &opener, const Filing &filing, bool update);

    // Focus goes back to where the user was: into the search if the widget lies within it,
    // otherwise into the grid.
    void enter(QWidget *from) override { search_.isAncestorOf(from) ? search_.go() : grid_.enter(); }
    void refresh() override;
    bool mayClose() override;

private:
    std::vector<BalanceLine> storedLines() override { return shownLines(tables(), filing_); }
    void addHeader();
    void addCommands();
    void arrange();
    void showDetailsButton();
    bool reload();
    bool storeTyped();

    void findAccount() { search_.byAccount(); }
    void findChapter() { search_.byChapter(); }
    void findAmount() { search_.byAmount(); }
    void save();
    void total();
    void integrate();
    void details();
    void comment();
    void check();
    void followChart();
    void print();
    void toWorkbook();

    AccountSearch search_{*this, grid_, rows_, {.code = 1, .name = 2, .amount = 3}, AccountSearch::Chapters::InOrder};
    // Holds only commands with a caption. The keys are views of string literals, so they outlast
    // the table in addCommands().
    std::map<std::string_view, QPushButton *> buttons_; // by the names of their commands
};

// The order of the calls matters. The header goes into the body before the grid, and addCommands()
// must fill buttons_ before arrange() and showDetailsButton(), whose at() throws for a name that
// is not there.
BalanceWindow::BalanceWindow(Window &opener, const Filing &filing, bool update)
    : AmountsWindow(opener, filing, columns(), update)
{
    setTopic("Balance Analitico", 262150);
    addHeader();
    addCommands();
    arrange();
    showDetailsButton();
    grid_.rowChanged = [this](int) { showDetailsButton(); };
    const QSize room = screen()->availableSize();
    // At most 1240 wide and nine tenths of the free height: a room of 1024 by 800 gives 1024 by
    // 720.
    resize(std::min(1240, room.width()), room.height() * 9 / 10);
}

void BalanceWindow::addHeader()
{
    auto *header = new QHBoxLayout;
    const auto add = [&](const QString &label, const std::string &value) {
        header->addWidget(new QLabel(label, this));
        header->addWidget(boldLabel(fromText(value), this));
        header->addSpacing(24);
    };
    std::string company;
    // If the name cannot be read, the label stays empty and the window is still built.
    work([&] { company = companyName(tables(), filing_); });
    add("Empresa:", company);
    add("Información al", filing_.reportDate.shown());
    header->addStretch(1);
    body()->addLayout(header);
}

// Every command begins by taking the amount that is being typed.
void BalanceWindow::addCommands()
{
    const struct
    {
        const char *name, *caption, *hint;
        void (BalanceWindow::*run)();
        // Marks a command that needs update_; without it the button is disabled and the event does
        // nothing.
        bool updates = false;
    } commands[] = {
        {"GRABAR", "&Grabar", "Grabar cambios", &BalanceWindow::save, true},
        {"INTEGRAR", "&Integración", "Ver cuentas hijas", &BalanceWindow::integrate},
        {"TOTALIZAR", "&Totalizar", "Calcular totales y grabar", &BalanceWindow::total, true},
        {"UBICAR CUENTA", "Por &nivel", "Buscar y posicionarse en una cuenta", &BalanceWindow::findAccount},
        {"UBICAR CAPÍTULO", "Por capít&ulo", "Buscar y posicionarse en un capítulo", &BalanceWindow::findChapter},
        {"BUSCARMONTO", nullptr, nullptr, &BalanceWindow::findAmount},
        {"VALIDAR", "&Validar", "Grabar y validar importes del balance y cuadros de detalle asociados",
         &BalanceWindow::check},
        {"DETALLES", "&Detalles", "Trabajar con cuadro de detalle asociado", &BalanceWindow::details},
        {"APLICPDEC", "Aplicar &P de C", "Aplica al Balance los cambios que se hicieron al Plan de Cuentas",
         &BalanceWindow::followChart, true},
        {"IMPRIMIR", "I&mprimir", "Imprimir", &BalanceWindow::print},
        {"EXCEL", "E&xcel", "", &BalanceWindow::toWorkbook},
        {"EDITARCOMENTARIOS", "C&omentarios",
         "Comentarios referentes a las Notas a los Estados Cont. a incluir en la impresión del Estado de Situación",
         &BalanceWindow::comment},
    };
    for (const auto &command : commands) {
        const bool possible = update_ || !command.updates;
        // The member pointer is copied into the lambda, because the table is local and gone by the
        // time a command runs.
        const auto run = [this, possible, run = command.run] {
            // An entry that the grid does not accept stops the command, so that none works with a
            // half-typed amount.
            if (!possible || !grid_.finish())
                return;
            search_.goIfSought();
            grid_.setFocus();
            (this->*run)();
        };
        // The event is added for each command, and a button only where there is a caption:
        // BUSCARMONTO is reached by its event alone.
        addEvent({command.name, run});
        if (command.caption == nullptr)
            continue;
        QPushButton *button = buttons_[command.name] = makeButton(this, command.caption, run);
        button->setToolTip(command.hint);
        button->setEnabled(possible);
    }
    // The new text has no ampersand, which leaves the letter to the button "&Validar". The menu
    // bar must already hold at least two menus here.
    menus()->actions()[1]->setText("Ver"); // Alt+V validates
}

void BalanceWindow::arrange()
{
    // Stacks the named buttons in the order given; a name without a button throws.
    const auto column = [this](std::initializer_list<const char *> commands) {
        auto *buttons = new QVBoxLayout;
        buttons->setSpacing(6);
        for (const char *name : commands)
            buttons->addWidget(buttons_.at(name));
        return buttons;
    };
    QVBoxLayout *side =
        column({"INTEGRAR", "TOTALIZAR", "GRABAR", "DETALLES", "VALIDAR", "APLICPDEC", "EDITARCOMENTARIOS"});
    auto *searches = new QGroupBox("Búsqueda", this);
    searches->setLayout(column({"UBICAR CUENTA", "UBICAR CAPÍTULO"}));
    side->addSpacing(6);
    side->addWidget(searches);
    side->addStretch(1);

    auto *all = new QHBoxLayout;
    all->addLayout(side);
    all->addWidget(&grid_, 1);
    body()->addLayout(all, 1);

    const auto add = [&](QPushButton *button, const char *hint) {
        button->setToolTip(hint);
        foot()->addWidget(button);
    };
    // Made as wide as the column above it, so this comes after that column has all its buttons.
    buttons_.at("EXCEL")->setMinimumWidth(side->sizeHint().width());
    // The inserted items take the first three places of the foot and push what is already there to
    // the right; the later ones are appended.
    foot()->insertWidget(0, buttons_.at("EXCEL"));
    foot()->insertSpacing(1, partGap - fieldGap);
    foot()->insertWidget(2, &search_);
    foot()->addWidget(buttons_.at("IMPRIMIR"));
    add(makeButton(this, "Ayuda", [this] { showHelp(); }), "Ayuda");
    add(makeButton(this, "C&errar", [this] { reject(); }), "Grabar cambios y salir");
}

void BalanceWindow::showDetailsButton()
{
    // No current line, as in an empty balance, or a blank detail mark disables the button.
    buttons_.at("DETALLES")->setEnabled(current() != nullptr && current()->detail != ' ');
}

// A search goes on: an account that was sought in vain may be there now.
bool BalanceWindow::reload()
{
    // Asked before the load, and the search is resumed even if the load fails.
    const bool seeking = search_.isVisible();
    const bool loaded = load();
    if (seeking)
        search_.resume();
    return loaded;
}

void BalanceWindow::refresh()
{
    const bool seeking = search_.isVisible();
    // The user is asked before typed amounts are lost. A running search keeps its own place, so
    // the grid goes to the top only without one.
    if (mayDiscard() && reload() && !seeking)
        grid_.first();
}

bool BalanceWindow::storeTyped()
{
    return store([this] { return storeAmounts(tables(), filing_, rows_.lines); });
}

void BalanceWindow::save()
{
    // Amounts that could not be stored remain in the lines, and then nothing is reloaded, which
    // would lose them. The message appears only when all is stored and read back.
    if (storeTyped() && unstored() == 0 && reload()) // what others have stored meanwhile shows as well
        say("Importes grabados");
}

// What was typed is stored first, and so is safe whatever becomes of the totals.
void BalanceWindow::total()
{
    search_.close();
    if (!storeTyped())
        return;
    // The totals are a second store, computed from the amounts just written.
    const bool totalled = store([this] { return storeTotals(tables(), filing_); });
    // load() stands first so that the lines are read again even when the totals failed.
    if (load() && totalled && current() != nullptr)
        say("Totales calculados y grabados");
}

void BalanceWindow::integrate()
{
    // Typed amounts are stored before the other window works on the same filing; the balance is
    // loaded again only if that window returns true.
    if (storeTyped() && current() != nullptr && wintegra(*this, filing_, *current(), update_))
        load();
}

void BalanceWindow::details()
{
    if (!storeTyped() || current() == nullptr)
        return;
    openDetail(*this, filing_, *current(), update_);
    // The detail may have changed the amount and the detail total of the stored line, so the copy
    // in the window is out of date.
    if (update_)
        load();
}

void BalanceWindow::comment()
{
    if (current() != nullptr)
        weditarc(*this, filing_, *current(), update_);
}

void BalanceWindow::check()
{
    // The last argument is true when the filing is only looked at.
    if (storeTyped())
        validate(*this, filing_, !update_);
}

void BalanceWindow::followChart()
{
    // Asked first, because the reload at the end replaces whatever is typed. That reload runs
    // whether or not the work succeeded.
    if (!mayDiscard())
        return;
    work([this] { parmarba(tables(), filing_); });
    reload();
}

void BalanceWindow::print()
{
    // Only a missing value means that nothing was chosen; an empty text still counts as a choice.
    if (const std::optional<std::string> chapter = wpedirca(*this))
        rbalance(*this, filing_, *chapter);
    else
        tell(this, "No seleccionó nada para imprimir");
}

void BalanceWindow::toWorkbook()
{
    // With amounts still unstored the reload is skipped and the workbook shows them as typed,
    // since it is made from the lines in the window.
    if (unstored() == 0 && !reload()) // with what others have stored meanwhile
        return;
    std::filesystem::path file;
    say("Generando la planilla...");
    // On failure the file name stays empty; the progress message is then cleared and nothing is
    // opened.
    const bool written = work([&] { file = exportBalance(tables(), filing_, rows_.lines); });
    const QString name = fromText(file.filename().string());
    say(written ? "Planilla grabada: " + name : "");
    if (!written)
        return;
    if (file.extension() != ".xls")
        tell(this, "Para grabar la planilla en formato .xls se necesita LibreOffice. Quedó grabada como " + name);
    // Asked before the document is shown, as afterwards it would be open in any case.
    if (isOpenInOffice(file))
        tell(this, "La planilla ya estaba abierta: vuelva a cargarla para ver los importes nuevos");
    if (!showDocument(file))
        tell(this, "No se pudo abrir la planilla " + name);
}

// Whatever closes the window stores what was typed, and then what follows from it.
bool BalanceWindow::mayClose()
{
    if (!update_)
        return true;
    // An entry that the grid does not accept keeps the window open.
    if (!grid_.finish())
        return false;
    // If storing fails, the user may still leave by giving up the amounts; the steps below are
    // then left out.
    if (!storeTyped())
        return mayDiscard();
    if (!mayDiscard()) // amounts whose lines are gone
        return false;
    // Runs before followDetails(), which adds up detail rows and so has to find these in their new
    // state.
    work([this] { pcargcta(tables(), filing_, inReadjustableUnits); });
    std::string why;
    // A failure here or above does not keep the window open: the typed amounts are already stored.
    work([&] { why = followDetails(tables(), filing_); });
    if (!why.empty())
        tell(this, fromText(why));
    return true;
}

} // namespace

void wbalance(Window &opener, const Filing &filing, bool update)
{
    BalanceWindow window(opener, filing, update);
    // A balance that cannot be loaded is never shown.
    if (window.load())
        window.exec();
}
