// Puts documents on paper and into PDF files, and finds the printer for a page form.
#include "report/output.h"

#include "tables/text.h"
#include "tables/wholefile.h"

#include <QDir>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinterInfo>
#include <QProcessEnvironment>
#include <QSaveFile>
#include <QTemporaryDir>
#include <cups/cups.h>
#include <memory>
#include <sstream>

namespace {

QString qString(const std::string &text)
{
    return QString::fromStdString(text);
}

// Writes pages first to last, counted from 0, as a PDF file: returns why it couldn't, else nothing. A wide page lies on
// upright paper with its top at the left, where the upright ones are bound too.
std::string writePages(const Document &document, std::size_t first, std::size_t last, QPageLayout::Orientation paper,
                       const QString &file)
{
    QSaveFile target(file);
    if (target.open(QIODevice::WriteOnly)) {
        QPdfWriter writer(&target);
        writer.setResolution(1200);
        writer.setPageLayout({QPageSize(QPageSize::A4), paper, QMarginsF(0, 0, 0, 0)});
        writer.setTitle(qString(document.name));
        QPainter painter(&writer);
        painter.scale(writer.resolution() / 96.0, writer.resolution() / 96.0);
        if (document.landscape && paper == QPageLayout::Portrait) {
            painter.translate(0, document.width());
            painter.rotate(-90);
        }
        bool drawn = painter.isActive();
        for (std::size_t i = first; i < last && drawn; ++i) {
            paint(document.pages[i], painter);
            drawn = i + 1 == last || writer.newPage();
        }
        // Committing alone overlooks that there was no room for the last bytes.
        if (painter.end() && drawn && target.flush() && target.commit())
            return {};
    }
    return target.errorString().toStdString();
}

struct FreeQueue
{
    void operator()(cups_dest_t *queue) const { cupsFreeDests(1, queue); }
};
using Queue = std::unique_ptr<cups_dest_t, FreeQueue>; // with the options that its users print with

// A name such as "Laser/borrador" is a queue with a set of options.
Queue readyQueue(const QString &name)
{
    const QByteArray queue = name.section('/', 0, 0).toUtf8(), options = name.section('/', 1).toUtf8();
    Queue found(cupsGetNamedDest(CUPS_HTTP_DEFAULT, queue, options.isEmpty() ? nullptr : options.data()));
    if (!found)
        throw OutputError("No se encontró la impresora \"" + name.toStdString() + "\".");
    const auto is = [&](const char *option, std::string_view value) {
        const char *set = cupsGetOption(option, found->num_options, found->options);
        return set != nullptr && set == value;
    };
    if (is("printer-state", "5") || is("printer-is-accepting-jobs", "false")) // 5: stopped
        throw OutputError("La impresora \"" + name.toStdString() + "\" no está lista.");
    return found;
}

std::string fromEnvironment(const std::string &name)
{
    const auto environment = QProcessEnvironment::systemEnvironment();
    for (const QString &key : environment.keys())
        if (sameName(key.toStdString(), name) && !environment.value(key).trimmed().isEmpty())
            return environment.value(key).trimmed().toStdString();
    return "";
}

// Lines such as "VERTICAL=Laser 1"; "IMPRESORA=..." serves all forms that have none of their own.
std::string fromSettings(const std::string &form, const std::filesystem::path &folder)
{
    std::string general;
    std::istringstream file(contentsOf(folder, "QZPRN.INI"));
    for (std::string line; std::getline(file, line);) {
        std::erase(line, '\r');
        const auto equals = line.find('=');
        if (equals == std::string::npos)
            continue;
        const auto name = trimmed(std::string_view(line).substr(0, equals));
        const std::string printer(trimmed(std::string_view(line).substr(equals + 1)));
        if (sameName(name, form))
            return printer;
        if (sameName(name, "IMPRESORA"))
            general = printer;
    }
    return general;
}

QString chosenPrinter(const std::string &form, const std::filesystem::path &folder)
{
    QString name = qString(printerFor(form, folder));
    const QStringList installed = QPrinterInfo::availablePrinterNames();
    if (installed.isEmpty())
        throw OutputError("No hay ninguna impresora instalada.");
    if (name.isEmpty())
        name = installed.size() == 1 ? installed.first() : QPrinterInfo::defaultPrinterName();
    if (name.isEmpty())
        throw OutputError("No hay una impresora predeterminada.");
    return name;
}

} // namespace

std::string printerFor(const std::string &form, const std::filesystem::path &folder)
{
    const std::string named = form.empty() ? "" : fromEnvironment(form);
    return named.empty() ? fromSettings(form, folder) : named;
}

std::string readyPrinter(const std::string &form, const std::filesystem::path &folder)
{
    const QString name = chosenPrinter(form, folder);
    readyQueue(name);
    return name.toStdString();
}

// The toolkit's own printing tells neither that the queue refuses a job nor that the temporary folder is full.
void printOn(const QString &name, const Document &document, int first, int last, int copies)
{
    const Queue queue = readyQueue(name);
    const QTemporaryDir folder;
    const QString file = folder.filePath("impresion.pdf");
    if (!writePages(document, std::size_t(first - 1), std::size_t(last), QPageLayout::Portrait, file).empty())
        throw OutputError("No hay lugar para imprimir en la carpeta temporal " + QDir::tempPath().toStdString());

    const auto set = [&](const char *option, const std::string &value) {
        queue->num_options = cupsAddOption(option, value.c_str(), queue->num_options, &queue->options);
    };
    set("media", "A4");
    set("copies", std::to_string(copies));
    if (cupsPrintFile(queue->name, file.toUtf8(), document.name.c_str(), queue->num_options, queue->options) == 0)
        throw OutputError("La impresora \"" + name.toStdString() + "\" no aceptó el trabajo: " + cupsLastErrorString());
}

void PrinterOutput::print(const Document &document)
{
    printOn(chosenPrinter(document.form, folder_), document, 1, int(document.pages.size()), 1);
}

void writePdf(const Document &document, const std::filesystem::path &file)
{
    const auto paper = document.landscape ? QPageLayout::Landscape : QPageLayout::Portrait;
    if (const std::string why = writePages(document, 0, document.pages.size(), paper, qString(file.string()));
        !why.empty())
        throw OutputError("No se pudo escribir el archivo " + file.string() + ": " + why);
}
