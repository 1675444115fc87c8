// Closing all windows when the program is told to end.
#include "screen/shutdown.h"

#include "screen/input.h"
#include "screen/screenprogress.h"
#include "screen/window.h"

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

// One bad figure mustn't cost the good ones.
void revertRefused(QWidget &window)
{
    for (QLineEdit *line : window.findChildren<QLineEdit *>())
        if (auto *entry = dynamic_cast<Entry *>(line); entry != nullptr && !entry->problem().isEmpty())
            entry->revert();
}

int depthOf(const QWidget *window)
{
    return window == nullptr ? 0 : 1 + depthOf(window->parentWidget());
}

// When the display goes away, the toolkit calls exit() in the middle of whatever waits for events. What belongs to
// the calling thread is destroyed first then, while everything else still stands.
thread_local struct LastMoment
{
    std::function<void()> run;

    ~LastMoment()
    {
        if (run)
            run();
    }
} lastMoment;

// False when none is left.
bool closeInnermost()
{
    const QPointer<QWidget> window = innermost();
    if (window == nullptr)
        return false;
    revertRefused(*window);
    if (!window->close() && window != nullptr)
        window->hide();
    return true;
}

} // namespace

Shutdown::Shutdown() : signalled_(bell = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK), QSocketNotifier::Read)
{
    onEndings(ring);
    std::signal(SIGPIPE, [](int) {}); // writing to a display that has gone mustn't end the program on the spot
    lastMoment.run = [this] { storeUnseen(); };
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
    lastMoment.run = nullptr;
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

// Without a display no window can really close, and no event may be waited for. The main window is passed
// over: it only closes the others.
void Shutdown::storeUnseen()
{
    begin();
    ScreenProgress::instance().loseDisplay();
    QWidgetList windows = QApplication::topLevelWidgets();
    std::ranges::stable_sort(windows, std::greater(), depthOf);
    for (QWidget *open : windows) {
        auto *window = dynamic_cast<Window *>(open);
        if (window != nullptr && window->isVisible() && window->parent() != nullptr) {
            revertRefused(*window);
            guarded(window, [window] { window->mayClose(); });
        }
    }
}
