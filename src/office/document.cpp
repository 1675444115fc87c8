// LibreOffice, started to convert or to show a document.
#include "office/document.h"

#include <QDesktopServices>
#include <QElapsedTimer>
#include <QProcess>
#include <QScopeGuard>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QUrl>
#include <csignal>
#include <unistd.h>

namespace {

constexpr int patience = 60000; // milliseconds

QString libreOffice()
{
    return QStandardPaths::findExecutable("soffice");
}

// Lets it work without a window, and waits. False when it is missing, fails or doesn't come to an end.
bool runUnseen(const QStringList &arguments, Progress &progress)
{
    if (libreOffice().isEmpty())
        return false;
    // It gets settings of its own: else one that the user has open would take the work over.
    const QTemporaryDir settings;
    const QString own = "-env:UserInstallation=" + QUrl::fromLocalFile(settings.path()).toString();
    QProcess office;
    office.setProcessChannelMode(QProcess::MergedChannels);
    // It is several processes, which end together when nobody waits for them any more.
    office.setChildProcessModifier([] { setpgid(0, 0); });
    const auto end = qScopeGuard([&] {
        if (office.processId() > 0 && kill(-pid_t(office.processId()), SIGKILL) == 0)
            office.waitForFinished();
    });
    office.start(libreOffice(), QStringList{own, "--headless"} + arguments);
    QElapsedTimer waited;
    waited.start();
    while (!office.waitForFinished(50) && office.state() != QProcess::NotRunning && waited.elapsed() < patience)
        progress.step();
    return office.state() == QProcess::NotRunning && office.exitStatus() == QProcess::NormalExit &&
           office.exitCode() == 0;
}

} // namespace

std::optional<std::filesystem::path> convertDocument(const std::filesystem::path &file, const char *format,
                                                     Progress &progress)
{
    std::filesystem::path made = file;
    made.replace_extension(format);
    const QString folder = QString::fromStdString(file.parent_path());
    if (!runUnseen({"--convert-to", format, "--outdir", folder, QString::fromStdString(file)}, progress) ||
        !std::filesystem::exists(made))
        return {};
    return made;
}

bool printDocument(const std::filesystem::path &file, Progress &progress)
{
    return runUnseen({"-p", QString::fromStdString(file)}, progress);
}

bool isOpenInOffice(const std::filesystem::path &file)
{
    std::error_code unknown;
    return std::filesystem::exists(file.parent_path() / (".~lock." + file.filename().string() + "#"), unknown);
}

bool showDocument(const std::filesystem::path &file)
{
    const QString path = QString::fromStdString(file);
    if (!libreOffice().isEmpty())
        return QProcess::startDetached(libreOffice(), {path});
    return QDesktopServices::openUrl(QUrl::fromLocalFile(path));
}
