// The commands that write a filing's copy and read it back.
#include "filingcopies/filingcopies.h"

#include "diversification/diversification.h"
#include "filingcopies/copy.h"
#include "filingcopies/copypanel.h"
#include "mincapital/mincapital.h"
#include "mincapital/windows.h"
#include "screen/input.h"
#include "screen/messages.h"

#include <QFileDialog>
#include <QLineEdit>
#include <QListView>

namespace {

constexpr char copying[] = "Aguarde por favor: Copiando archivos ...";

// While a path is typed, the toolkit marks in its list the folders that it leads through. Such a mark may come
// late, and would count instead of the whole path.
class FolderDialog : public QFileDialog
{
public:
    FolderDialog(QWidget *parent, const QString &title) : QFileDialog(parent, title, QDir::homePath())
    {
        setFileMode(Directory);
        setOption(ShowDirsOnly);
    }

    void accept() override
    {
        const auto *typed = findChild<QLineEdit *>("fileNameEdit");
        auto *list = findChild<QListView *>("listView"); // a desktop's own dialog has neither
        if (typed != nullptr && list != nullptr && !typed->text().isEmpty() &&
            selectedFiles().value(0) != QDir::cleanPath(directory().absoluteFilePath(typed->text())))
            list->clearSelection();
        chosen = selectedFiles().value(0);
        QFileDialog::accept();
    }

    QString chosen;
};

void tellMissing(Window &window, const std::vector<std::string> &documents)
{
    QStringList lines;
    for (const std::string &name : documents)
        lines << "Error al copiar " + fromText(name);
    if (!lines.isEmpty())
        tell(&window, lines.join('\n'));
}

// The copy goes on without a minimum capital that lacks an input, but not after a cancel.
void renewResults(Window &window, const Filing &filing)
{
    try {
        tellMinimumCapital(window, pcapmin(window.tables(), filing));
    } catch (const MissingInput &missing) {
        tell(&window, fromText(missing.what()));
    }
    pactiii2(window.tables(), filing);
}

// Restores nothing: it rebuilds the indexes of the tables that the restore left alone. What fails here takes nothing
// from the restore.
void prestau2(Window &window, Date reportDate)
{
    const auto rebuild = [&] {
        Tables &tables = window.tables();
        rebuildIndexes(tables.folder(), tables.progress(), sentTables(tables, reportDate));
    };
    window.work(rebuild, false);
}

} // namespace

std::filesystem::path askForFolder(Window &window, const QString &title)
{
    FolderDialog dialog(&window, title);
    return dialog.exec() == QDialog::Accepted ? toText(dialog.chosen) : std::string();
}

void wrespald(Window &opener, const Filing &filing)
{
    CopyPanel panel(opener, "Copiando archivos ", 262227);
    panel.showDuring([&] {
        const std::filesystem::path destination = askForFolder(panel, "Seleccione un destino");
        if (destination.empty())
            return;
        checkDestination(panel.tables(), destination);
        panel.say(copying);
        if (!panel.work([&] { renewResults(panel, filing); }))
            return;
        std::vector<std::string> missing;
        const auto show = [&](double done) { panel.showShare(done); };
        if (!panel.work([&] { missing = backUp(panel.tables(), filing, destination, show); }))
            return;
        panel.say("");
        tellMissing(panel, missing);
        inform(&panel, "El proceso de copia ha finalizado                \n" + fromText(destination.native()));
    });
}

bool prestaur(Window &window, const std::filesystem::path &source, Date proposed)
{
    QString answer = proposed ? fromText(proposed.stored()) : QString();
    for (;; tell(&window, "Debe indicar la fecha de la información")) {
        if (!askFor(&window, "Restaurar  datos desde diskett",
                    {{"Ingrese la fecha de la información que está restaurando", &answer, 10, false, true}}))
            return false;
        if (!answer.isEmpty())
            break;
    }
    const Date reportDate = *Date::parse(toText(answer));
    window.say(copying);
    std::vector<std::string> missing;
    const bool restored = window.work([&] { missing = restoreCopy(window.tables(), source, reportDate); });
    if (restored)
        prestau2(window, reportDate);
    window.say("");
    tellMissing(window, missing);
    return restored;
}
