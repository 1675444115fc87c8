// Measures how long forms and lists take until they are drawn, and how long a key takes.
#include "bench.h"

#include "balancewindow/balancewindow.h"
#include "company/windows.h"
#include "example/example.h"
#include "refdata/refdata.h"
#include "refdata/windows.h"

#include <QElapsedTimer>
#include <QKeyEvent>
#include <QTimer>
#include <cstdio>

namespace {

// Opens four windows three times each and prints two times for each opening: until the window is
// drawn, and for one further step in it, a key or the move to the last row. A timer that fires in
// the event loop finds the window among the children of the desk, so the same code serves opening
// calls that wait for the window to close and those that return at once.
double milliseconds(const QElapsedTimer &timer)
{
    return double(timer.nsecsElapsed()) / 1e6;
}

// Opens a window several times. `then` is a second thing to be measured in it.
void measureWindow(Window &desk, const char *name, const std::function<void()> &open, const char *thenName,
                   const std::function<void(Window &)> &then)
{
    for (int round = 0; round < 3; ++round) {
        QElapsedTimer timer;
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, [&] {
            auto *window = dynamic_cast<Window *>(desk.findChild<QDialog *>());
            // A window that exists may not be shown yet, and an override cursor stands for work
            // still going on; the next tick looks again.
            if (window == nullptr || !window->isVisible() || QApplication::overrideCursor() != nullptr)
                return;
            look.stop();
            window->grab(); // draws all of it
            std::printf("%-22s %6.1f ms", name, milliseconds(timer));
            // Started again, so the second time covers only the further step and the drawing after
            // it.
            timer.start();
            then(*window);
            window->grab();
            std::printf("   %-22s %6.1f ms\n", thenName, milliseconds(timer));
            window->close();
        });
        look.start();
        timer.start();
        open();
        // If the opening call returned before the window was measured, events are handled here
        // until the timer has done its work and stopped.
        while (look.isActive())
            QApplication::processEvents();
        // Deletes closed windows that wait for deletion, which findChild could otherwise still
        // find in the next round.
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

} // namespace

void measure(const std::filesystem::path &folder)
{
    makeExample(folder);
    Window desk(Window::Kind::Panel, folder, nullptr);
    desk.show();
    Group rates(desk.tables());
    for (int day = 0; day < 9600; ++day) // with the delivered ones, just below the limit of lists
        rates.insert(
            Row<TIPOCAMB>().set(TIPOCAMB::MonId, "ZZ").set(TIPOCAMB::TipCamFec, Date(1, 1, 1980).plusDays(day)));
    rates.commit();

    const Filing filing = filingInForce(desk.tables()).value();
    const auto type = [](Window &form) {
        // Sent straight to the field with the focus, so the time has no part of the window
        // system's delivery.
        QKeyEvent key(QEvent::KeyPress, Qt::Key_1, {}, "1");
        QApplication::sendEvent(form.focusWidget(), &key);
    };
    const auto toEnd = [](Window &list) { list.last(); };
    measureWindow(
        desk, "exchange rates", [&] { ttipocam(desk, refreshDetailTotals); }, "a key", type);
    measureWindow(
        desk, "company data", [&] { tparame(desk, filing); }, "a key", type);
    measureWindow(
        desk, "list of 10,000 rates", [&] { wqz02e0(desk); }, "to its last row", toEnd);
    measureWindow(
        desk, "coefficients", [&] { wvercoef(desk); }, "to its last row", toEnd);
}
