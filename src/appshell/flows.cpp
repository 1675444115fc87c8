// Commands with a flow of their own.
#include "appshell/flows.h"

#include "company/company.h"
#include "company/windows.h"
#include "diversification/diversification.h"
#include "filingcopies/filingcopies.h"
#include "mincapital/mincapital.h"
#include "notes/notes.h"
#include "office/document.h"
#include "periodchange/windows.h"
#include "report/output.h"
#include "screen/help.h"
#include "screen/input.h"
#include "screen/messages.h"
#include "setup/setup.h"
#include "setup/window.h"
#include "tables/file.h"
#include "tables/text.h"
#include "tables/wholefile.h"

#include <QMessageBox>

namespace {

// The document of the notes, which must be there.
std::filesystem::path notesFile(Tables &tables, const Filing &filing)
{
    // Checked here so that showing and printing both fail with the file's name before a word
    // processor is involved.
    const std::string name = notesName(tables, filing);
    const std::filesystem::path file = fileNamed(tables.folder(), name);
    if (!isPlainFile(file))
        throw std::runtime_error("Error al abrir el archivo:" + name + " no existe");
    return file;
}

} // namespace

Object notice(const char *text)
{
    // The pointer is kept, not a copy of the text, so the text must outlive the Object, as a
    // string literal does.
    return [text](Window &window) { inform(&window, text); };
}

bool computeMinimumCapital(Window &window, const Filing &filing)
{
    return window.runStep([&] { pcapmin(window.tables(), filing); });
}

Object markVisible(void (*pass)(Tables &, const Filing &))
{
    return [pass](Window &window, const Filing &filing) {
        // The message comes only if work answers true; a pass that was broken off must not be
        // reported as finished.
        if (window.work([&] { pass(window.tables(), filing); }))
            inform(&window, "Finalizó el proceso de marcar cuentas visibles en el Balance Analítico");
    };
}

Object printed(const std::vector<Command> &reports)
{
    std::vector<Object> objects;
    std::ranges::transform(reports, std::back_inserter(objects), &Command::object);
    // The reports are captured by copy, since the Object may run long after the caller's vector is
    // gone. Their titles are only views and must still live by then.
    return Object(objects, [reports](Window &window, const Session &session) {
        PrinterOutput printer(window.tables().folder());
        PrintRun run(printer, window.tables().progress());
        bool cancelled = false;
        // One run serves all reports, and a cancelled one only sets the flag. If the second of
        // three is cancelled, the third is still tried, the failures are told and Cancelled is
        // thrown last.
        for (const Command &report : reports)
            cancelled |= !window.work([&] { // the run keeps the failures to itself
                run.print(report.title, [&] { report.object.print(window.tables(), printer, session.filing); });
            });
        if (!run.failures().empty())
            tell(&window, fromText(run.failures()));
        // This must stay behind the message above, which the throw would otherwise skip.
        // MainWindow::command catches it and tells the user of the cancellation.
        if (cancelled)
            throw Cancelled();
        return run.failures().empty();
    });
}

std::vector<IndexedReport> completeSet(const std::vector<Command> &commands, Window &window, Session &session)
{
    std::vector<IndexedReport> reports;
    for (const Command &command : commands) {
        // Title and object are both copied into the entry, which therefore doesn't depend on the
        // command it came from.
        if (!command.title.empty() && command.concern.holdsAt(session.filing.reportDate))
            reports.push_back({std::string(command.title), std::bind_front(&Object::print, command.object)});
        // The order of the tests matters: a gate runs only if there is one and the session may
        // update. Without update the submenu is taken as it is. A gate that fails drops the
        // submenu, but not a report that the menu entry itself stands for.
        if (!command.gate || !session.update || command.gate->run(window, session))
            std::ranges::move(completeSet(command.submenu, window, session), std::back_inserter(reports));
    }
    return reports;
}

bool printAll(Window &window, Session &session)
{
    // The gates run in here, so their work is over before the printer is set up.
    const auto reports = completeSet(menus(), window, session);
    PrinterOutput printer(window.tables().folder());
    PrintRun run(printer, window.tables().progress());
    const bool ended = window.work([&] { pimprimi(window.tables(), run, session.filing, reports); });
    std::string news = run.failures();
    // The failures become the tail of the message: first where printing stopped, then a blank line
    // and the failures, if any. When the set ended without failures the text stays empty, nothing
    // is told and the answer is true.
    if (!ended)
        news = "Programa cancelado por el usuario.\nLa impresión se detuvo en: " + run.latest() +
               (news.empty() ? "" : "\n\n" + news);
    if (!news.empty())
        tell(&window, fromText(news));
    return news.empty();
}

void backUpFiling(Window &window, const Session &session)
{
    // With update, pactiii2 has to succeed before the copy is made, and if it doesn't, there is no
    // copy. Without update it is skipped and the copy is made at once.
    if (!session.update || window.work([&] { pactiii2(window.tables(), session.filing); }))
        wrespald(window, session.filing);
}

Object restore(const Object &steps)
{
    return Object({steps}, [steps](Window &window, Session &session) {
        tell(&window, "ATENCIÓN: Esta opción no permite restaurar datos ingresados antes de Dic/2002");
        // Any answer but S leaves before the session or the data are touched.
        if (wconfirm(&window, "Está a punto de perder los datos actuales ¿desea continuar?") != 'S')
            return false;
        session.restoredFrom = askForFolder(window, "Seleccione el origen de los datos");
        if (session.restoredFrom.empty())
            return false;
        // The result is kept rather than acted on at once, because the steps may have replaced
        // data even if they failed. The filing is therefore read again in either case, and only
        // then does a failure end the command.
        const bool restored = steps.run(window, session);
        if (!window.work([&] { pdatemp(window.tables(), session); }, false) || !restored)
            return false;
        window.refresh();
        inform(&window, "El proceso de restaurar datos ha finalizado");
        return true;
    });
}

bool restoreChosen(Window &window, Session &session)
{
    // Relies on restore having put the chosen folder into the session before it runs its steps.
    return prestaur(window, session.restoredFrom, session.filing.reportDate);
}

void showNotes(Window &window, const Filing &filing)
{
    window.work([&] {
        // A false answer becomes an exception, so that it takes the same way out as a missing
        // file.
        if (!showDocument(notesFile(window.tables(), filing)))
            throw std::runtime_error(std::string("Error al abrir el archivo:") + noWordProcessor);
    });
}

bool printNotes(Window &window, const Filing &filing)
{
    return window.runStep([&] {
        Tables &tables = window.tables();
        // Outside the try block on purpose: a missing document keeps its own message, and only
        // failures of the printing itself get the text added below.
        const std::filesystem::path file = notesFile(tables, filing);
        try {
            TextDocument(file, tables.progress()).print(readyPrinter("VERTICAL", tables.folder()));
        } catch (const std::runtime_error &error) {
            throw std::runtime_error(std::string("Error al imprimir:") + error.what() +
                                     "\n\nNo se imprimió:\nNotas a los Estados Contables");
        }
    });
}

void askForNotesPdf(Window &window, const Filing &filing)
{
    inform(&window,
           fromText("Trabaje las Notas desde su editor favorito y luego genere un archivo pdf\nGuárdelo como " +
                    notesName(window.tables(), filing, ".pdf") + " en la carpeta " +
                    window.tables().folder().string()));
}

void showNotesPdf(Window &window, const Session &session)
{
    // The path is built without notesFile, because a missing PDF is told here in plain words and
    // not thrown.
    const std::filesystem::path file =
        fileNamed(window.tables().folder(), notesName(window.tables(), session.filing, ".pdf"));
    if (session.update)
        inform(&window, "Imprima las Notas con su procesador de texto (MS_Word u otro)");
    else if (!isPlainFile(file))
        tell(&window, "No se encuentra archivo pdf");
    else
        pabrirpd(window, file, session.user);
}

void rebuildAllIndexes(Window &window)
{
    if (indices(window))
        window.refresh(); // a damaged index may have hidden the filing
}

void rebuildDerivedValues(Window &window)
{
    // The answer is preset to N, so confirming the question unchanged rebuilds nothing.
    QString answer = "N";
    if (askFor(&window, "Qorzen load redundancy procedure",
               {{"¿Quiere actualizar los datos redundantes (S/N)?", &answer, 1, true}}) &&
        answer == "S")
        window.work([&] { qzlred(window.tables()); });
}

void setPdfViewer(Window &window)
{
    const std::string user = userName();
    const std::string kind = "ACROBAT";
    bool set = false;
    // Looks for the user's row of this kind to decide how the settings window opens: on the
    // existing row for update, otherwise to insert one. If the table couldn't be read, set proves
    // nothing and the window isn't opened.
    const bool looked = window.work([&] {
        for (const auto &row : window.tables().rows(PARUSR::iparusr))
            set = set || (sameName(row[PARUSR::puusr], user) && sameName(row[PARUSR::putpo], kind));
    });
    if (looked)
        tparusr(window, user, kind, set ? Mode::Update : Mode::Insert);
}

void searchHelp(Window &window)
{
    showHelp(&window, window.tables().folder(), 0, true);
}

void aboutProgram(Window &window)
{
    QMessageBox::about(&window, "DOVANT", QString("DOVANT - v. %1\n%2").arg(programVersion, programTitle));
}

Object changePeriod()
{
    return Object({wtablas}, [](Window &window, Session &session) { // ready when its settings are: with a filing
        // An empty date means that no new period came back, and the session keeps its own. A new
        // one is stored at once, so that the second look in MainWindow::command compares with the
        // new date and not the old one.
        if (const Date inForce = wcambper(window))
            session.filing.reportDate = inForce;
        return true;
    });
}
