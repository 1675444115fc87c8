// Closing all windows when the program is told to end.
#include "screen/shutdown.h"

#include "screen/input.h"
#include "screen/screenprogress.h"

#include <QApplication>
#include <QDialog>
#include <QPointer>
#include <QSessionManager>
#include <csignal>
#include <sys/eventfd.h>
#include <unistd.h>

namespace {

constexpr int endings[] = {SIGTERM, SIGHUP, SIGINT};

int bell = -1; // all that a signal's handler may do is to ring it

void ring(int)
{
    const int error = errno;
    eventfd_write(bell, 1);
    errno = error;
}

void onEndings(void (*handler)(int))
{
    for (const int ending : endings)
        if (std::signal(ending, handler) == SIG_IGN) // as whoever started the program wanted it
            std::signal(ending, SIG_IGN);
}

QWidget *innermost()
{
    if (QWidget *popup = QApplication::activePopupWidget())
        return popup;
    if (QWidget *modal = QApplication::activeModalWidget())
        return modal;
    for (QWidget *window : QApplication::topLevelWidgets())
        if (window->isVisible())
            return window;
    return nullptr;
}

// False when none is left.
bool closeInnermost()
{
    const QPointer<QWidget> window = innermost();
    if (window == nullptr)
        return false;
    for (QLineEdit *line : window->findChildren<QLineEdit *>()) // one bad figure mustn't cost the good ones
        if (auto *entry = dynamic_cast<Entry *>(line); entry != nullptr && !entry->problem().isEmpty())
            entry->revert();
    if (!window->close() && window != nullptr)
        window->hide();
    return true;
}

} // namespace

Shutdown::Shutdown() : signalled_(bell = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK), QSocketNotifier::Read)
{
    onEndings(ring);
    QObject::connect(&signalled_, &QSocketNotifier::activated, &steps_, [this] { begin(); });
    // The session may be over as soon as this returns.
    QObject::connect(qApp, &QGuiApplication::commitDataRequest, &steps_, [this] {
        begin();
        while (!ScreenProgress::instance().running() && closeInnermost()) {
        }
    });
    QObject::connect(&steps_, &QTimer::timeout, &steps_, [] {
        if (!ScreenProgress::instance().working() && !closeInnermost())
            QApplication::quit();
    });
}

Shutdown::~Shutdown()
{
    onEndings(SIG_DFL);
    signalled_.setEnabled(false);
    close(bell);
    ScreenProgress::instance().setPatient(true);
}

void Shutdown::begin()
{
    signalled_.setEnabled(false);
    if (!nobody_)
        nobody_.emplace([](const QString &) { return false; });
    ScreenProgress::instance().setPatient(false);
    steps_.start(10);
}
