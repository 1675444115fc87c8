// LibreOffice, started to convert or to show a document.
#include "office/document.h"

#include <QDesktopServices>
#include <QElapsedTimer>
#include <QFile>
#include <QFileInfo>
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

std::string bytesOf(const QString &name) // none when it can't be read
{
    QFile file(name);
    return QFileInfo(name).isFile() && file.open(QIODevice::ReadOnly) ? file.readAll().toStdString() : std::string();
}

// Makes a file in a temporary folder, and returns its path.
QString written(const QTemporaryDir &folder, const QString &name, const std::string &bytes)
{
    QFile file(folder.filePath(name));
    if (!folder.isValid() || !file.open(QIODevice::WriteOnly) ||
        file.write(bytes.data(), std::ssize(bytes)) != std::ssize(bytes) || !file.flush())
        throw std::runtime_error("No se pudo crear un archivo temporal");
    return file.fileName();
}

} // namespace

struct TextDocument::Format
{
    std::string_view start; // of the file
    std::string_view mark;  // somewhere in it: workbooks begin as documents do
    const char *ending, *filter;
};

TextDocument::TextDocument(const std::filesystem::path &file, Progress &progress)
    : name_(file.filename()), bytes_(bytesOf(QString::fromStdString(file))), progress_(progress)
{
    using namespace std::string_view_literals;
    static constexpr Format formats[] = {
        {"\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1", "W\0o\0r\0d\0D\0o\0c\0u\0m\0e\0n\0t"sv, "doc", "MS Word 97"},
        {"PK\3\4", "mimetypeapplication/vnd.oasis.opendocument.text", "odt", "writer8"},
        {"PK\3\4", "word/document", "docx", "MS Word 2007 XML"},
        {"{\\rtf", "", "rtf", "Rich Text Format"},
    };
    format_ = std::ranges::find_if(formats, [&](const Format &format) {
        return bytes_.starts_with(format.start) && bytes_.find(format.mark) != std::string::npos;
    });
    if (format_ == std::end(formats))
        throw NoDocument(name_);
}

// The word processor is told the format, or it would read a damaged file as plain text; and it reports no
// failure, so only what comes out counts.
std::string TextDocument::converted(const char *ending, const char *filter) const
{
    const QTemporaryDir folder;
    const QString copy = written(folder, QString("document.") + format_->ending, bytes_);
    if (!runUnseen({QString("--infilter=") + format_->filter, "--convert-to", QString("%1:%2").arg(ending, filter),
                    "--outdir", folder.filePath("made"), copy},
                   progress_))
        throw std::runtime_error(noWordProcessor);
    const std::string made = bytesOf(folder.filePath("made/document.") + ending);
    if (made.empty())
        throw NoDocument(name_);
    return made;
}

std::string TextDocument::text() const
{
    std::string text = converted("txt", "Text (encoded):UTF8");
    if (constexpr std::string_view orderMark = "\xEF\xBB\xBF"; text.starts_with(orderMark))
        text.erase(0, orderMark.size());
    if (text.ends_with('\n'))
        text.pop_back();
    return text;
}

std::string TextDocument::asDoc() const
{
    const std::string made = converted("doc", "MS Word 97"); // also shows that it can be read
    return format_->ending == std::string_view("doc") ? bytes_ : made;
}

// From a copy that has shown that it can be read, since a failure to print isn't reported either.
void TextDocument::print(const std::string &printer) const
{
    const QTemporaryDir folder;
    const QString copy = written(folder, QString::fromStdString(name_), asDoc()); // its name is the job's
    if (!runUnseen({"--pt", QString::fromStdString(printer), copy}, progress_))
        throw std::runtime_error(noWordProcessor);
}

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
