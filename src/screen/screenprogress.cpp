// Long work in front of a person: progress, Esc, and waiting for other users.
#include "screen/screenprogress.h"

#include "screen/messages.h"

#include <QApplication>
#include <QKeyEvent>
#include <QThread>
#include <QWidget>
#include <utility>

namespace {

// Keeps windows drawn during long work and lets Esc cancel it. While a Run lives, an event filter
// on the application holds back keys, clicks and closing. The work calls say and step, which reach
// look once 40 milliseconds have passed; look shows the last text, handles events and may throw
// Cancelled through the work. Runs nest: each keeps the settings it replaces and puts them back,
// so they must end in reverse order.
constexpr int lookEvery = 40;       // milliseconds
constexpr int shortRun = 700;       // keys typed meanwhile are meant for the window, and wait for it
constexpr int tryAgainAfter = 2000; // when another user holds something

} // namespace

ScreenProgress &ScreenProgress::instance()
{
    static ScreenProgress progress;
    return progress;
}

ScreenProgress::Run::Run(QWidget *window, Show show, bool cancellable)
{
    ScreenProgress &progress = instance();
    // A text still waiting belongs to the outer run, so it goes to that run's display before the
    // exchange below.
    progress.show();
    window_ = std::exchange(progress.window_, window);
    show_ = std::exchange(progress.show_, std::move(show));
    cancellable_ = std::exchange(progress.cancellable_, cancellable);
    escape_ = std::exchange(progress.escape_, false);
    if (progress.depth_++ == 0) {
        qApp->installEventFilter(&progress);
        QApplication::setOverrideCursor(Qt::WaitCursor);
        progress.sinceStart_.start();
        progress.sinceLook_.start();
    }
}

ScreenProgress::Run::~Run()
{
    ScreenProgress &progress = instance();
    progress.show();
    progress.window_ = window_;
    progress.show_ = std::move(show_);
    progress.cancellable_ = cancellable_;
    progress.escape_ = escape_;
    if (--progress.depth_ == 0) {
        qApp->removeEventFilter(&progress);
        QApplication::restoreOverrideCursor();
    }
}

ScreenProgress::Pause::Pause() : paused_(std::exchange(instance().paused_, true))
{
    if (instance().running())
        QApplication::setOverrideCursor(Qt::ArrowCursor);
}

ScreenProgress::Pause::~Pause()
{
    instance().paused_ = paused_;
    if (instance().running())
        QApplication::restoreOverrideCursor();
}

void ScreenProgress::say(std::string_view text)
{
    unshown_ = QString::fromUtf8(text.data(), qsizetype(text.size()));
    if (!text.empty()) // else the next text comes at once, and is the one worth showing
        step();
}

void ScreenProgress::show()
{
    if (unshown_ && show_)
        show_(*unshown_);
    unshown_.reset();
}

void ScreenProgress::step()
{
    // The timers start with the outermost run, so running() must be asked first.
    if (running() && sinceLook_.elapsed() >= lookEvery)
        look();
}

void ScreenProgress::look()
{
    sinceLook_.restart();
    show();
    if (paused_ || blind_)
        return;
    // Input left out here stays queued. After 700 milliseconds it is delivered, and eventFilter
    // swallows it.
    QApplication::processEvents(sinceStart_.elapsed() < shortRun ? QEventLoop::ExcludeUserInputEvents
                                                                 : QEventLoop::AllEvents);
    if (!escape_ || !cancellable_)
        return;
    // Cleared before the question, so that a "No" doesn't bring it up again at the next look.
    escape_ = false;
    if (ask(window_, "Cancela el programa (S/N)?"))
        throw Cancelled();
}

void ScreenProgress::waitFor(std::string_view table)
{
    const bool mayLeave = std::exchange(cancellable_, true); // every wait for another user can be left
    say(std::string(table) + " reservado por otro");
    try {
        QElapsedTimer waited;
        waited.start();
        // Looks about every 20 milliseconds for two seconds, then returns so that the caller can
        // try again. Esc leaves through the exception from look.
        do {
            QThread::msleep(20);
            look();
        } while (waited.elapsed() < tryAgainAfter);
        if (!patient_)
            throw Cancelled();
    } catch (...) {
        // Cancelling must also put back the run's own setting, or an outer run that forbids Esc
        // would allow it afterwards.
        cancellable_ = mayLeave;
        throw;
    }
    cancellable_ = mayLeave;
    say("");
}

bool ScreenProgress::eventFilter(QObject *watched, QEvent *event)
{
    if (paused_)
        return false;
    switch (event->type()) {
    case QEvent::KeyPress:
        // Kept once set, so a key typed after Esc doesn't undo it before look sees it.
        escape_ = escape_ || static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape;
        return true;
    case QEvent::Close:
        event->ignore();
        return true;
    case QEvent::KeyRelease:
    case QEvent::Shortcut:
    case QEvent::ShortcutOverride:
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::Wheel:
        return true;
    default:
        return QObject::eventFilter(watched, event);
    }
}
