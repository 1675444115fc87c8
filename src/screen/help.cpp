#include "screen/help.h"

#include "tables/file.h"

#include <QDialog>
#include <QFile>
#include <QTextBrowser>
#include <QVBoxLayout>

namespace {

constexpr char helpFile[] = "APPHLP.HTML";

} // namespace

void showHelp(QWidget *window, const std::filesystem::path &folder, int topic)
{
    QFile file(QString::fromStdString(fileNamed(folder, helpFile).string()));
    if (!file.open(QIODevice::ReadOnly)) {
        file.setFileName(":/help.html");
        if (!file.open(QIODevice::ReadOnly))
            return;
    }
    QDialog dialog(window);
    dialog.setWindowTitle("Ayuda");
    dialog.resize(720, 560);
    auto *text = new QTextBrowser(&dialog);
    text->setOpenExternalLinks(false);
    text->setFrameShape(QFrame::NoFrame);
    text->document()->setDocumentMargin(20);
    text->setHtml(QString::fromUtf8(file.readAll()));
    auto *layout = new QVBoxLayout(&dialog);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(text);
    text->scrollToAnchor(QString::number(topic));
    dialog.exec();
}
