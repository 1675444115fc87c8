// Where a report's pages go: a preview window, a printer or a file. All reports of one run share
// an Output, so that their pages are numbered on.
#pragma once

#include "report/page.h"

#include <deque>
#include <filesystem>
#include <stdexcept>

class QString;
class QWidget;

struct Document
{
    std::string name;        // for the user and for the print queue
    std::string file;        // the name proposed for a file of it, without its ending
    std::string form;        // "VERTICAL" or "APAISADO": whose printer it goes to; blank for none
    std::string previewForm; // whose printer the preview proposes
    bool landscape = false;
    std::deque<Page> pages;

    int width() const { return paperWidth(landscape); }
    int height() const { return paperHeight(landscape); }
};

// Pages that couldn't be printed or written; says why, for the user.
struct OutputError : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

class Output
{
public:
    virtual ~Output() = default;

    // Returns when the document is done with; throws OutputError when nothing came of it.
    virtual void print(const Document &document) = 0;

    std::string status() const { return underWay.empty() ? "Imprimiendo..." : "Imprimiendo... " + underWay; }

    int lastPage = 0;     // the number of the last page printed in this run
    std::string underWay; // in a run of several reports, the title of the one being printed
};

// Shows each document in a window and waits until the user closes it.
class PreviewOutput : public Output
{
public:
    explicit PreviewOutput(std::filesystem::path folder, QWidget *parent = nullptr)
        : folder_(std::move(folder)), parent_(parent)
    {
    }
    void print(const Document &document) override;

private:
    std::filesystem::path folder_;
    QWidget *parent_;
};

// The printer that a document's page form names.
class PrinterOutput : public Output
{
public:
    explicit PrinterOutput(std::filesystem::path folder) : folder_(std::move(folder)) {}
    void print(const Document &document) override;

private:
    std::filesystem::path folder_;
};

// A PDF file that the user names. Cancelled when he names none.
class FileOutput : public Output
{
public:
    explicit FileOutput(QWidget *parent) : parent_(parent) {}
    void print(const Document &document) override;

private:
    QWidget *parent_;
};

// The name of the printer for a page form: the one that the environment variable of that name
// holds, else the one in the working folder's "QZPRN.INI", else blank for the system's usual one.
std::string printerFor(const std::string &form, const std::filesystem::path &folder);

// The printer that PrinterOutput would take, for pages that another program prints. Throws OutputError unless
// it is there and takes jobs.
std::string readyPrinter(const std::string &form, const std::filesystem::path &folder);

// Both throw OutputError. A file that exists is replaced once the new one is complete.
void writePdf(const Document &document, const std::filesystem::path &file);
void printOn(const QString &name, const Document &document, int first, int last, int copies); // pages count from 1
