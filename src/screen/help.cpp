// The help window.
#include "screen/help.h"

#include "tables/wholefile.h"

#include <QDialog>
#include <QDir>
#include <QFile>
#include <QLineEdit>
#include <QTextBrowser>
#include <QTextFrame>
#include <QVBoxLayout>

namespace {

constexpr char helpFile[] = "APPHLP.HTML";

QString textOf(const QString &name)
{
    QFile file(name);
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

// Enter goes to the next place where the word stands, and behind the last one to the first.
QLineEdit *searchLine(QTextBrowser *text)
{
    auto *line = new QLineEdit;
    line->setPlaceholderText("Buscar");
    line->setClearButtonEnabled(true);
    QObject::connect(line, &QLineEdit::returnPressed, text, [line, text] {
        if (text->find(line->text()))
            return;
        text->moveCursor(QTextCursor::Start);
        text->find(line->text());
    });
    return line;
}

} // namespace

// The installed help has a file for each room; what holds for all windows comes first.
QString helpText(const std::filesystem::path &folder)
{
    if (const std::string own = contentsOf(folder, helpFile); !own.empty())
        return QString::fromStdString(own);
    QString text = "<style>h1{font-size:x-large}h2{font-size:large;margin-top:22px}</style>";
    QStringList files = QDir(":/help").entryList();
    files.move(files.indexOf("general.html"), 0);
    for (const QString &file : files)
        text += textOf(":/help/" + file);
    return text;
}

void showHelp(QWidget *window, const std::filesystem::path &folder, int topic, bool search)
{
    QDialog dialog(window);
    dialog.setWindowTitle("Ayuda");
    dialog.resize(720, 560);
    auto *text = new QTextBrowser(&dialog);
    text->setOpenExternalLinks(false);
    text->setFrameShape(QFrame::NoFrame);
    text->document()->setDocumentMargin(20);
    text->setHtml(helpText(folder));
    QTextFrameFormat page = text->document()->rootFrame()->frameFormat();
    page.setBottomMargin(dialog.height() * 3 / 4); // so that the last topics can stand at the top too
    text->document()->rootFrame()->setFrameFormat(page);
    auto *layout = new QVBoxLayout(&dialog);
    layout->setContentsMargins(8, 8, 8, 0);
    QLineEdit *line = searchLine(text);
    layout->addWidget(line);
    layout->addWidget(text);
    (search ? static_cast<QWidget *>(line) : text)->setFocus();
    text->scrollToAnchor(QString::number(topic));
    dialog.exec();
}
