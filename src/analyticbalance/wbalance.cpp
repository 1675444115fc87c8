// The analytic balance of a filing, the window in which its amounts are typed.
#include "accountdetail/accountdetail.h"
#include "analyticbalance/search.h"
#include "analyticbalance/windows.h"
#include "office/document.h"
#include "report/report.h"
#include "screen/button.h"
#include "screen/memorylines.h"
#include "screen/messages.h"
#include "statements/windows.h"
#include "validation/windows.h"

#include <QGroupBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QMenuBar>
#include <QPushButton>
#include <QScreen>
#include <algorithm>

namespace {

using BalanceLines = MemoryLines<BalanceLine>;

constexpr char discard[] = "Descarta modificaciones (S/N)";
constexpr std::string_view inReadjustableUnits = "2.2.10."; // kept with a detail row in that currency

// The positions in columns(), in the same order. The constructor hands three of them to the
// search, so a column that is moved or added must be moved or added here too.
enum Place { Marker, Code, Name, Current, Previous };

// Built once and shared by the windows. The current amount alone has a second function, which
// writes what was typed back into its line.
const std::vector<BalanceLines::Column> &columns()
{
    static const std::vector<BalanceLines::Column> all{
        {{.caption = "  ",
          .picture = Picture::text(1),
          .colour = QColor(255, 0, 0),
          .hint = "El asterisco rojo indica que la cuenta tiene un cuadro de detalle asociado"},
         [](const BalanceLine &line) { return QString(QChar(line.detail)).trimmed(); }},
        {{.caption = " Código cuenta ", .picture = Picture::text(20)},
         [](const BalanceLine &line) { return fromText(line.account.code); }},
        {{.caption = " Descripción ", .picture = Picture::text(70), .grows = true},
         [](const BalanceLine &line) { return fromText(line.name); }},
        {{.caption = " Importe Periodo Actual ", .picture = Picture::of(BALANCE::impperact)},
         [](const BalanceLine &line) { return fromText(line.amount.stored(2)); },
         [](BalanceLine &line, const QString &typed) { line.amount = *Decimal::parse(toText(typed)); }},
        {{.caption = " Importe Período Anterior ",
          .picture = Picture::of(BALANCE::impperant),
          .colour = QColor(0, 128, 0)},
         [](const BalanceLine &line) { return fromText(line.previous.stored(2)); }},
    };
    return all;
}

// Holds the filing's lines in memory while they are edited. Typing changes lines_, store() writes
// them to the tables, and load() replaces them with what is stored. Commands that depend on stored
// amounts therefore call store() first, and those that change the tables call load() afterwards.
class BalanceWindow : public Window
{
public:
    BalanceWindow(Window &opener, const Filing &filing, bool update);
    bool load(); // the stored lines; the cursor stays on its account

    void confirm() override { grid_->enter(); }
    // Enter within the search looks for the account; elsewhere it goes on in the grid.
    void enter(QWidget *from) override { search_->isAncestorOf(from) ? search_->go() : grid_->enter(); }
    void refresh() override;
    void first() override { grid_->first(); }
    void previous() override { grid_->previous(); }
    void next() override { grid_->next(); }
    void last() override { grid_->last(); }
    bool mayClose() override;

private:
    void addHeader();
    void addCommands();
    void showRow();    // what the buttons can do with it
    bool mayDiscard(); // the typed amounts that aren't stored, if there are any
    bool store();      // the typed amounts
    void findAccount() { search_->byAccount(); }
    void findChapter() { search_->byChapter(); }
    void findAmount() { search_->byAmount(); }
    void save();
    void total();
    void integrate();
    void details();
    void comment();
    void check();
    void followChart();
    void print();
    void toWorkbook();

    const Filing filing_;
    const bool update_;
    BalanceLines lines_;
    EditGrid *grid_;
    AccountSearch *search_;
    QPushButton *details_ = nullptr;
};

// The order counts: the search needs the grid, the handlers below need the search, and addCommands
// puts both into the layout.
BalanceWindow::BalanceWindow(Window &opener, const Filing &filing, bool update)
    : Window(Kind::Panel, opener.tables(), &opener), filing_(filing), update_(update), lines_(columns(), update)
{
    setTopic("Balance Analitico", 262150);
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    addHeader();
    grid_ = new EditGrid(lines_.columns(), EditGrid::Enter::Down, lines_, *this);
    search_ = new AccountSearch(*this, *grid_, lines_, {Code, Name, Current}, AccountSearch::Chapters::InOrder);
    grid_->letterTyped = [this](const QString &letter) { search_->byAccount(letter); };
    // Without a row the status line is left alone, so that what a failed search has just said
    // there isn't wiped.
    grid_->rowChanged = [this](int row) {
        if (row >= 0)
            say({});
        showRow();
    };
    addCommands();
    const QSize room = screen()->availableSize();
    // At most 1240 wide and nine tenths of the screen high: 900 on a screen of 1000.
    resize(std::min(1240, room.width()), room.height() * 9 / 10);
    grid_->setFocus();
}

void BalanceWindow::addHeader()
{
    auto *header = new QHBoxLayout;
    const auto add = [&](const QString &label, const QString &value) {
        auto *shown = new QLabel(value, this);
        // A company's name may hold characters that would otherwise be read as markup.
        shown->setTextFormat(Qt::PlainText);
        QFont bold = shown->font();
        bold.setBold(true);
        shown->setFont(bold);
        header->addWidget(new QLabel(label, this));
        header->addWidget(shown);
        header->addSpacing(24);
    };
    std::string company;
    work([&] { company = companyName(tables(), filing_); });
    add("Empresa:", fromText(company));
    add("Información al", fromText(filing_.reportDate.shown()));
    header->addStretch(1);
    body()->addLayout(header);
}

// Makes an event and a button out of each entry, both with the same action, then lays out the
// window around the grid.
void BalanceWindow::addCommands()
{
    const struct
    {
        const char *name, *caption, *hint;
        void (BalanceWindow::*run)();
        // Marks the commands that a window opened for reading must not run.
        bool updates = false;
    } commands[] = {
        {"GRABAR", "&Grabar", "Grabar cambios", &BalanceWindow::save, true},
        {"INTEGRAR", "&Integración", "Ver cuentas hijas", &BalanceWindow::integrate},
        {"TOTALIZAR", "&Totalizar", "Calcular totales y grabar", &BalanceWindow::total, true},
        {"UBICAR CUENTA", "Por &nivel", "Buscar y posicionarse en una cuenta", &BalanceWindow::findAccount},
        {"UBICAR CAPÍTULO", "Por capít&ulo", "Buscar y posicionarse en un capítulo", &BalanceWindow::findChapter},
        {"BUSCARMONTO", "", "", &BalanceWindow::findAmount},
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
    std::map<std::string, QPushButton *> buttons;
    for (const auto &command : commands) {
        const bool possible = update_ || !command.updates;
        // Keeps its own copy of the method pointer, because the table of commands is gone once
        // this method returns. The test is inside because the event can arrive without the button,
        // whose disabling wouldn't stop it.
        const auto run = [this, possible, run = command.run] {
            if (possible)
                (this->*run)();
        };
        addEvent({command.name, run});
        QPushButton *button = buttons[command.name] = makeButton(this, command.caption, run);
        button->setToolTip(command.hint);
        button->setEnabled(possible);
        // An entry without a caption, like the search by amount, is reached through its event
        // alone.
        button->setVisible(*command.caption != '\0');
    }
    details_ = buttons["DETALLES"];
    menus()->actions()[1]->setText("Ver"); // Alt+V validates

    auto *side = new QVBoxLayout;
    side->setSpacing(8);
    // These names must match the table letter by letter: the map would answer an unknown one with
    // a null button.
    for (const char *name :
         {"INTEGRAR", "TOTALIZAR", "GRABAR", "DETALLES", "VALIDAR", "APLICPDEC", "EDITARCOMENTARIOS"})
        side->addWidget(buttons[name]);
    auto *search = new QGroupBox("Búsqueda", this);
    auto *ways = new QVBoxLayout(search);
    ways->setSpacing(8);
    ways->addWidget(buttons["UBICAR CUENTA"]);
    ways->addWidget(buttons["UBICAR CAPÍTULO"]);
    side->addSpacing(10);
    side->addWidget(search);
    side->addStretch(1);
    auto *middle = new QHBoxLayout;
    middle->setSpacing(14);
    middle->addLayout(side);
    middle->addWidget(grid_, 1);
    body()->addLayout(middle, 1);

    auto *foot = new QHBoxLayout;
    foot->addWidget(buttons["EXCEL"]);
    foot->addSpacing(10);
    foot->addWidget(search_);
    foot->addStretch(1);
    foot->addWidget(buttons["IMPRIMIR"]);
    foot->addWidget(makeButton(this, "Ayuda", [this] { showHelp(); }));
    foot->addWidget(makeButton(this, "&Cerrar", [this] { reject(); }));
    body()->addLayout(foot);
}

// Reads first and replaces afterwards, so a failed read leaves the lines as they were. Amounts
// that aren't stored are lost, which callers have to settle beforehand.
bool BalanceWindow::load()
{
    std::vector<BalanceLine> lines;
    if (!work([&] { lines = shownLines(tables(), filing_); }))
        return false;
    const BalanceLine *current = lines_.at(grid_->row());
    // A copy, because current points into the lines that are about to be replaced.
    const Account account = current != nullptr ? current->account : Account();
    lines_.lines = std::move(lines);
    grid_->reload();
    // Looked up by account and not by row number, since lines may have come or gone above it. If
    // the account is gone, the cursor stays where reload() left it.
    const auto same = std::ranges::find(lines_.lines, account, &BalanceLine::account);
    if (same != lines_.lines.end())
        grid_->goTo(int(same - lines_.lines.begin()));
    sayEmpty(lines_.lines.empty());
    showRow();
    return true;
}

void BalanceWindow::showRow()
{
    const BalanceLine *line = lines_.at(grid_->row());
    // A blank means that the account has no detail.
    details_->setEnabled(line != nullptr && line->detail != ' ');
    if (line != nullptr)
        search_->close();
}

// Asks only if a line differs from what is stored. An amount changed from 100 to 150 counts; one
// typed back to 100 doesn't. An entry that can't be finished counts as a no.
bool BalanceWindow::mayDiscard()
{
    const auto unstored = [](const BalanceLine &line) { return line.amount != line.stored; };
    return grid_->finish() && (std::ranges::none_of(lines_.lines, unstored) || ask(this, discard));
}

bool BalanceWindow::store()
{
    if (!grid_->finish())
        return false;
    // Read-only windows report success without writing, so that the commands that store first work
    // there too.
    if (!update_)
        return true;
    std::vector<std::string> missing;
    if (!work([&] { missing = storeAmounts(tables(), filing_, lines_.lines); }, false))
        return false;
    // These messages don't make it a failure: the caller goes on as after any other store.
    for (const std::string &text : missing)
        tell(this, fromText(text));
    return true;
}

void BalanceWindow::save()
{
    if (store())
        say("Importes grabados");
}

// The open cell is finished first, or the totals would miss it. The totals are worked out in
// memory, stored with the typed amounts and then read back.
void BalanceWindow::total()
{
    if (!grid_->finish())
        return;
    rollUp(lines_.lines);
    if (store())
        load();
}

// Gives up the typed amounts, if the user agrees. load() would keep the cursor on its account, so
// it is sent to the top afterwards.
void BalanceWindow::refresh()
{
    if (mayDiscard() && load())
        grid_->first();
}

// Stores first, so that the window it opens finds the typed amounts in the tables. The lines are
// read again if wintegra returns true; line points into the old ones and mustn't be used after
// that.
void BalanceWindow::integrate()
{
    const BalanceLine *line = lines_.at(grid_->row());
    if (line != nullptr && store() && wintegra(*this, filing_, *line, update_))
        load();
}

void BalanceWindow::details()
{
    const BalanceLine *line = lines_.at(grid_->row());
    if (line == nullptr || !store())
        return;
    // The line is passed by reference, so the reload has to wait until this returns.
    openDetail(*this, filing_, *line, update_);
    if (update_)
        load();
}

// Doesn't store: typed amounts stay pending in the grid.
void BalanceWindow::comment()
{
    if (const BalanceLine *line = lines_.at(grid_->row()))
        weditarc(*this, filing_, *line, update_);
}

// Works in a read-only window as well, where store() succeeds without writing.
void BalanceWindow::check()
{
    if (store())
        validate(*this, filing_, !update_);
}

// The lines are read again after the change, which would drop typed amounts, hence the question
// first.
void BalanceWindow::followChart()
{
    if (!mayDiscard())
        return;
    work([&] { parmarba(tables(), filing_); });
    load();
}

// Passes the filing and not the lines, so typed amounts that aren't stored are not handed to the
// printout. toWorkbook does hand over the lines.
void BalanceWindow::print()
{
    if (const std::optional<std::string> chapter = wpedirca(*this))
        rbalance(*this, filing_, *chapter);
    else
        tell(this, "No seleccionó nada para imprimir");
}

void BalanceWindow::toWorkbook()
{
    std::filesystem::path file;
    // The open cell is finished first, so that its amount gets into the workbook; nothing is
    // stored.
    if (!grid_->finish() || !work([&] { file = exportBalance(tables(), filing_, lines_.lines); }))
        return;
    const QString name = fromText(file.filename().string());
    // The export tells by the extension which format it could write, and the user is told the name
    // the file really got.
    if (file.extension() != ".xls")
        tell(this, "Para grabar la planilla en formato .xls se necesita LibreOffice. Quedó grabada como " + name);
    say("Planilla grabada: " + name);
    showDocument(file);
}

// Whatever closes the window stores what was typed, and then what follows from it.
bool BalanceWindow::mayClose()
{
    if (!update_)
        return true;
    // An amount that can't be accepted keeps the window open, with the cursor still on it.
    if (!grid_->finish())
        return false;
    // If storing fails, the user may still leave without the amounts. What follows from them is
    // then not worked out.
    if (!store())
        return ask(this, discard);
    std::string why;
    // After the store, because both work from the tables and not from the lines: pcargcta reads
    // the balance rows just written.
    work([&] {
        why = pcargcap(tables(), filing_);
        pcargcta(tables(), filing_, inReadjustableUnits);
    });
    // A missing rate is reported but doesn't keep the window open, as the typed amounts are
    // already stored.
    if (!why.empty())
        tell(this, fromText(why));
    return true;
}

} // namespace

void wbalance(Window &opener, const Filing &filing, bool update)
{
    BalanceWindow window(opener, filing, update);
    // If the lines can't be read, the window is never shown.
    if (window.load())
        window.exec();
}
