#include "office/document.h"

#include <QDesktopServices>
#include <QElapsedTimer>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QUrl>

namespace {

constexpr int patience = 60000; // milliseconds

QString libreOffice()
{
    return QStandardPaths::findExecutable("soffice");
}

} // namespace

std::optional<std::filesystem::path> convertDocument(const std::filesystem::path &file, const char *format,
                                                     Progress &progress)
{
    if (libreOffice().isEmpty())
        return {};
    // It gets settings of its own: else one that the user has open would take the work over.
    const QTemporaryDir settings;
    QProcess office;
    office.setProcessChannelMode(QProcess::MergedChannels);
    office.start(libreOffice(), {"-env:UserInstallation=" + QUrl::fromLocalFile(settings.path()).toString(),
                                 "--headless", "--convert-to", format, "--outdir",
                                 QString::fromStdString(file.parent_path()), QString::fromStdString(file)});
    QElapsedTimer waited;
    waited.start();
    while (!office.waitForFinished(50) && office.state() != QProcess::NotRunning && waited.elapsed() < patience)
        progress.step();
    std::filesystem::path made = file;
    made.replace_extension(format);
    if (office.state() != QProcess::NotRunning || !std::filesystem::exists(made))
        return {};
    return made;
}

bool showDocument(const std::filesystem::path &file)
{
    const QString path = QString::fromStdString(file);
    if (!libreOffice().isEmpty())
        return QProcess::startDetached(libreOffice(), {path});
    return QDesktopServices::openUrl(QUrl::fromLocalFile(path));
}
