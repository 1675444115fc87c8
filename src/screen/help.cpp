// The help window.
#include "screen/help.h"

#include "screen/heading.h"
#include "screen/input.h"
#include "tables/text.h"
#include "tables/wholefile.h"

#include <QDialog>
#include <QDir>
#include <QFile>
#include <QLabel>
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

// Marks the next place where these words stand; behind the last one, the first. False when there is none.
bool markNext(QTextBrowser &text, const QString &words)
{
    const auto plain = [](const QString &of) { return fromText(searchable(toText(of))); };
    const QString all = plain(text.toPlainText()), sought = plain(words.simplified());
    QTextCursor cursor = text.textCursor();
    qsizetype place = all.indexOf(sought, cursor.selectionEnd());
    if (place < 0)
        place = all.indexOf(sought);
    if (place < 0)
        return false;
    cursor.setPosition(int(place));
    cursor.setPosition(int(place + sought.size()), QTextCursor::KeepAnchor);
    text.setTextCursor(cursor);
    return true;
}

// Where words to look for are typed; Enter goes from one place to the next.
QLineEdit *addSearch(QVBoxLayout &layout, QTextBrowser *text)
{
    auto *line = new QLineEdit;
    line->setPlaceholderText("Buscar");
    line->setClearButtonEnabled(true);
    QLabel *missing = plainLabel("No se encontró", text->parentWidget());
    missing->hide();
    QObject::connect(line, &QLineEdit::returnPressed, text, [=] { missing->setHidden(markNext(*text, line->text())); });
    QObject::connect(line, &QLineEdit::textEdited, missing, &QWidget::hide);
    auto *row = new QHBoxLayout;
    row->addWidget(line);
    row->addWidget(missing);
    layout.addLayout(row);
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
    QLineEdit *line = addSearch(*layout, text);
    layout->addWidget(text);
    (search ? static_cast<QWidget *>(line) : text)->setFocus();
    text->scrollToAnchor(QString::number(topic));
    dialog.exec();
}
