// What both programs set before their first window opens: look, face and language.
#include "screen/program.h"

#include "screen/look.h"
#include "screen/shutdown.h"

#include <QIcon>
#include <QLibraryInfo>
#include <QLocale>
#include <QTranslator>

Program::Program(int &count, char **arguments, const QString &name) : application_(count, arguments)
{
    QApplication::setStyle(new Look);
    // Where the desktop names no face of its own: one that is narrow and whose figures stand in columns.
    if (QApplication::font().family() == "Sans Serif")
        QApplication::setFont(QFont("Open Sans", 10));
    QApplication::setApplicationName(name);
    QApplication::setApplicationDisplayName({});
    QApplication::setWindowIcon(QIcon(":/icons/dovant.svg"));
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
