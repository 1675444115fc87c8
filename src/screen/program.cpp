// What both programs set before their first window opens: look, face, language, and where the keyboard goes.
#include "screen/program.h"

#include "screen/look.h"
#include "screen/shutdown.h"

#include <QIcon>
#include <QLibraryInfo>
#include <QLocale>
#include <QTranslator>

namespace {

// Gives the keyboard to the opener of every window that closes. Left to itself, a window manager hands it from a box
// to the window behind that, even when that one has closed at the same moment, and so to nobody.
class KeyboardReturn : public QObject
{
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (event->type() != QEvent::Hide || event->spontaneous() || qobject_cast<QDialog *>(watched) == nullptr)
            return false;
        QWidget *opener = static_cast<QDialog *>(watched)->parentWidget();
        while (opener != nullptr && !(opener->isWindow() && opener->isVisible()))
            opener = opener->parentWidget();
        if (opener != nullptr)
            opener->activateWindow();
        return false;
    }
};

} // namespace

Program::Program(int &count, char **arguments, const QString &name) : application_(count, arguments)
{
    QApplication::setStyle(new Look);
    // Where the desktop names no face of its own: one that is narrow and whose figures stand in columns.
    if (QApplication::font().family() == "Sans Serif")
        QApplication::setFont(QFont("Open Sans", 10));
    QApplication::setApplicationName(name);
    QApplication::setApplicationDisplayName({});
    QApplication::setWindowIcon(QIcon(":/icons/dovant.svg"));
    application_.installEventFilter(new KeyboardReturn(&application_));
    QLocale::setDefault(QLocale(QLocale::Spanish));
    auto *spanish = new QTranslator(&application_); // of the toolkit's own texts
    if (spanish->load("qtbase_es", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        QApplication::installTranslator(spanish);
}

std::filesystem::path Program::folder() const
{
    return std::filesystem::current_path();
}

int Program::run(Window &main)
{
    Shutdown shutdown;
    main.show();
    return QApplication::exec();
}
