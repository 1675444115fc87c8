// The main window: its menus and buttons follow the table of commands and the filing in force.
#include "appshell/mainwindow.h"

#include "appshell/desk.h"
#include "company/company.h"
#include "refdata/refdata.h"
#include "screen/calculator.h"
#include "screen/input.h"
#include "screen/messages.h"
#include "tables/file.h"

#include <QAction>
#include <QDateTime>
#include <QMenuBar>
#include <QToolBar>
#include <QVBoxLayout>
#include <algorithm>

namespace {

// Builds menus and toolbar from the table of commands and ties each action to its entry there. The
// constructor only sets up the window; prepare must follow to read the filing in force and hide
// what doesn't concern it, while showSession enables what is ready. Menus and buttons both run
// through command, which checks the filing before and after the object runs, since it may change
// in the tables meanwhile. The two texts here are advice for a folder without a filing.
constexpr char firstSteps[] =
    "Abra en ella el programa \"Iniciar instalación DOVANT\" (dbsetup), elija la empresa, indique la fecha y "
    "confirme. Luego vuelva aquí y presione F5.\n\n"
    "La primera información que debe ingresar son los datos de la empresa, especialmente las ramas autorizadas.";
constexpr char secondTry[] = "El programa debe abrirse en la carpeta de trabajo, donde están las tablas. Si es esta, "
                             "pruebe con \"Reconstuir Indices\", en \"Utilidades\". F5 vuelve a leerla.";

QString qString(std::string_view text)
{
    // The length is passed because a view need not end in a null character.
    return QString::fromUtf8(text.data(), qsizetype(text.size()));
}

std::vector<QString> captionsOf(const std::vector<Command> &commands)
{
    std::vector<QString> captions;
    for (const Command &command : commands)
        captions.push_back(qString(command.caption));
    // The captions go in together, as keys must differ within a menu. Order and number stay the
    // same, and an empty caption stays empty, so an index fits both lists.
    return withAccessKeys(std::move(captions));
}

std::string newsOf(const Session &changed)
{
    if (!changed.hasFiling())
        return "La información en curso fue eliminada.";
    return "La información en curso cambió: ahora es la de " + changed.company + " al " +
           changed.filing.reportDate.shown() + ".";
}

} // namespace

MainWindow::MainWindow(const std::filesystem::path &folder) : Window(Kind::Main, folder, nullptr)
{
    setTopic("Modulo de Captura de Datos - DOVANT", 262230);
    setWindowFlags(Qt::Window);
    // The colons pick the table of commands; a bare menus() is the window's own member.
    const auto captions = captionsOf(::menus());
    for (std::size_t i = 0; i < captions.size(); ++i)
        if (const auto &commands = ::menus()[i].submenu; !commands.empty())
            fill(*menus()->addMenu(captions[i]), commands);
    body()->setSpacing(0);
    addButtons();
    desk_ = new Desk(folder, this);
    desk_->setFocus();
    body()->addWidget(desk_, 1);
    const QString now = QDateTime::currentDateTime().toString("dd/MM/yy  hh:mm:ss");
    showMode(QString("DOVANT - v. %1     %2").arg(programVersion, now));
    resize(1000, 600);
    setWindowState(Qt::WindowMaximized);
    showSession();
}

void MainWindow::fill(QMenu &menu, const std::vector<Command> &commands)
{
    const auto captions = captionsOf(commands);
    for (std::size_t i = 0; i < commands.size(); ++i) {
        const Command &entry = commands[i];
        if (!entry.submenu.empty())
            fill(*menu.addMenu(captions[i]), entry.submenu);
        else if (entry.caption.empty())
            menu.addSeparator();
        else
            items_.emplace_back(
                menu.addAction(captions[i], this, [this, &entry] { command(qString(entry.identifier)); }), &entry);
    }
}

void MainWindow::addButtons()
{
    auto *bar = new QToolBar(this);
    bar->setIconSize({28, 28});
    bar->setStyleSheet("QToolBar { border: none; padding: 4px 8px; spacing: 6px }");
    for (const Button &button : ::buttons()) {
        if (button.identifier.empty())
            bar->addSeparator();
        // Separators leave here too, as do entries that serve only as another name for a command.
        if (button.picture.empty())
            continue;
        QAction *action = bar->addAction(QIcon(":/icons/" + qString(button.picture) + ".svg"), qString(button.tip),
                                         this, [this, &button] { command(qString(button.identifier)); });
        // A button whose name isn't in the table is never switched off here, and command passes it
        // on to Window.
        if (const Command *named = commandNamed(button.identifier))
            buttons_.emplace_back(action, named);
    }
    body()->addWidget(bar);
}

void MainWindow::prepare()
{
    session_.user = userName();
    // The order counts: pdatemp puts the filing into the session, and the two calls after it work
    // on that filing.
    const bool read = work([this] {
        pdatemp(tables(), session_);
        session_.branches = pverrama(tables(), session_.filing);
        pactvers(tables(), session_.filing, programVersion);
    });
    if (!session_.hasFiling())
        desk_->showAdvice(read ? "Esta carpeta todavía no tiene información" : "No se pudo leer esta carpeta",
                          read ? firstSteps : secondTry);
    for (const auto &[item, command] : items_)
        item->setVisible(command->concern.holds(session_));
    // Must follow the loop above, whose visibility it counts. A submenu that is disabled is still
    // visible, so it keeps the menu around it enabled.
    for (QMenu *menu : findChildren<QMenu *>()) // a menu stays, though nothing in it may concern the filing
        menu->menuAction()->setEnabled(std::ranges::any_of(
            menu->actions(), [](QAction *item) { return item->isVisible() && !item->isSeparator(); }));
    showSession();
}

void MainWindow::showSession()
{
    beginCalendarsWith(session_.filing.reportDate);
    if (session_.hasFiling())
        desk_->showFiling(session_);
    for (const auto *ways : {&items_, &buttons_})
        for (const auto &[action, command] : *ways)
            action->setEnabled(command->object.ready(session_));
    tables().close(); // an idle window leaves the tables to those who need one alone
}

// Looks whether the filing shown is still the one in force. If not, shows that one and tells the user, who
// also reads what follows from it for him. The table stays open, so that a restore waits for the command.
bool MainWindow::stillInForce(const std::string &consequence)
{
    // Copied, because prepare below overwrites the session.
    const Filing shown = session_.filing;
    // Starting from the filing shown means that a table that can't be read counts as no change:
    // the swallowed TableError lets the command run, while another failure returns false through
    // looked.
    Filing found = shown;
    const bool looked = work([&] {
        try {
            // No filing in the table becomes an empty one, so a deleted filing also shows up as a
            // change.
            found = filingInForce(tables()).value_or(Filing());
        } catch (const TableError &) { // a command that needs the table names it, and one that mends it must run
        }
    });
    if (found == shown)
        return looked;
    prepare();
    // Compared again, since prepare reads afresh and may come back to the same filing. The answer
    // is false even then, and the command isn't run.
    if (session_.filing != shown)
        tell(this, fromText(newsOf(session_) + consequence));
    return false;
}

bool MainWindow::command(const QString &identifier)
{
    const Command *command = commandNamed(toText(identifier));
    if (command == nullptr)
        return Window::command(identifier);
    // Leaves before the check of the filing, so these commands work even when the tables can't be
    // read.
    if (command->ofFrame)
        return command->object.run(*this, session_);
    say("");
    if (stillInForce("\nLa opción elegida no se ejecutó.")) {
        guarded(this, [&] {
            // Cancelled is caught inside guarded, so that it ends in a plain notice instead of
            // being handled as an error.
            try {
                command->object.run(*this, session_);
            } catch (const Cancelled &) {
                tell(this, "Programa cancelado por el usuario");
            }
        });
        // Taken before the second look, which may replace the session. An empty date adds no
        // sentence to the news.
        const Date used = session_.filing.reportDate;
        stillInForce(used ? "\nUsted estaba trabajando en la del " + used.shown() + "." : "");
    }
    // Runs whether or not the command did, as it also closes the tables that stillInForce leaves
    // open.
    showSession();
    return true;
}

void MainWindow::refresh()
{
    if (!session_.hasFiling())
        return prepare();
    // The answer doesn't matter here, as no command waits for it.
    stillInForce("");
    showSession();
}

bool MainWindow::mayClose()
{
    // The tests before close keep it to visible program windows. The first that refuses stops the
    // closing; those closed before it stay closed.
    for (QWidget *other : QApplication::topLevelWidgets())
        if (other != this && other->isVisible() && dynamic_cast<Window *>(other) != nullptr && !other->close())
            return false;
    return true;
}
