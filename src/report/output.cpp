// Puts documents on paper and into PDF files, and finds the printer for a page form.
#include "report/output.h"

#include "tables/text.h"
#include "tables/wholefile.h"

#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QPrinterInfo>
#include <QProcess>
#include <QSaveFile>
#include <sstream>

namespace {

QString qString(const std::string &text)
{
    return QString::fromStdString(text);
}

QPageLayout layoutOf(const Document &document)
{
    const auto orientation = document.landscape ? QPageLayout::Landscape : QPageLayout::Portrait;
    return {QPageSize(QPageSize::A4), orientation, QMarginsF(0, 0, 0, 0)};
}

// Draws pages first to last onto paper, where newPage turns to the next sheet. A wide page lies on
// upright paper with its top at the left, where the upright ones are bound too.
template <class Paper> void drawPages(Paper &paper, const Document &document, std::size_t first, std::size_t last)
{
    QPainter painter;
    if (!painter.begin(&paper))
        throw OutputError("No se pudo iniciar la impresión de \"" + document.name + "\".");
    painter.scale(paper.resolution() / 96.0, paper.resolution() / 96.0);
    if (document.landscape && paper.pageLayout().orientation() == QPageLayout::Portrait) {
        painter.translate(0, document.width());
        painter.rotate(-90);
    }
    for (std::size_t i = first; i < last; ++i) {
        if (i > first && !paper.newPage())
            throw OutputError("La impresión de \"" + document.name + "\" quedó incompleta.");
        paint(document.pages[i], painter);
    }
    if (!painter.end())
        throw OutputError("La impresión de \"" + document.name + "\" quedó incompleta.");
}

// A queue can be ready and still refuse new jobs, and the toolkit doesn't say when it did.
bool refusesJobs(const QString &printer)
{
    auto plainEnglish = QProcessEnvironment::systemEnvironment();
    plainEnglish.insert("LC_ALL", "C");
    plainEnglish.insert("LC_MESSAGES", "C");
    QProcess status;
    status.setProcessEnvironment(plainEnglish);
    status.start("lpstat", {"-a", printer});
    return status.waitForFinished(5000) && status.readAllStandardOutput().contains(" not accepting ");
}

QPrinterInfo checkedPrinter(const QString &name)
{
    const QPrinterInfo info = QPrinterInfo::printerInfo(name);
    if (info.isNull())
        throw OutputError("No se encontró la impresora \"" + name.toStdString() + "\".");
    if (info.state() == QPrinter::Error || refusesJobs(name))
        throw OutputError("La impresora \"" + name.toStdString() + "\" no está lista.");
    return info;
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
    return checkedPrinter(chosenPrinter(form, folder)).printerName().toStdString();
}

void printOn(const QString &name, const Document &document, int first, int last, int copies)
{
    QPrinter printer(checkedPrinter(name), QPrinter::HighResolution);
    printer.setCopyCount(copies);
    printer.setFullPage(true);
    // Not as one layout: a printer that can't print up to the edge refuses all of it, the orientation too.
    printer.setPageSize(QPageSize(QPageSize::A4));
    printer.setPageOrientation(QPageLayout::Portrait);
    printer.setDocName(qString(document.name));
    drawPages(printer, document, std::size_t(first - 1), std::size_t(last));
}

void PrinterOutput::print(const Document &document)
{
    printOn(chosenPrinter(document.form, folder_), document, 1, int(document.pages.size()), 1);
}

void writePdf(const Document &document, const std::filesystem::path &file)
{
    QSaveFile target(qString(file.string()));
    bool written = target.open(QIODevice::WriteOnly);
    if (written) {
        QPdfWriter writer(&target);
        writer.setResolution(1200);
        writer.setPageLayout(layoutOf(document));
        writer.setTitle(qString(document.name));
        drawPages(writer, document, 0, document.pages.size());
        written = target.commit();
    }
    if (!written)
        throw OutputError("No se pudo escribir el archivo " + file.string() + ": " +
                          target.errorString().toStdString());
}
