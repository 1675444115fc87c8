// Measures how long a list of 1,000 current accounts with their other concepts takes to open, total included.
// It should take under 300 ms.
#include "bench.h"

#include "cededreinsurance/ceded.h"
#include "cededreinsurance/cededreinsurance.h"

#include <QElapsedTimer>
#include <QTimer>
#include <cstdio>

// Stores 1,000 accounts with three concepts each in one group, then opens their list three times
// and prints the time until it is drawn. The list is opened as a modal window, so a timer that
// fires in the event loop looks for it, draws it, prints the time and closes it, which lets the
// opening call return.
void measure(const std::filesystem::path &folder)
{
    const Filing filing{"A", "0001", Date(31, 3, 2015), 0};
    Window desk(Window::Kind::Panel, folder, nullptr);
    Group rows(desk.tables());
    for (int number = 0; number < 1000; ++number) {
        auto account = Row<CTACTERP>().set(filing).set(CTACTERP::ccrpafepre, "N").set(CTACTERP::ccrpsdo, number);
        account.set(CTACTERP::ccrpreaid, unregistered).set(CTACTERP::ccrpreanor, std::to_string(number));
        rows.insert(account.set(CTACTERP::ccrpmonid, "US").set(CTACTERP::ccrptcfch, filing.reportDate));
        // The place serves as both number and amount, so the concepts of an account come to 1 + 2
        // + 3 = 6.
        for (int place = 1; place <= 3; ++place) {
            Row<CTACTER1> line;
            line.takeLike(account);
            rows.insert(line.set(CTACTER1::ccrpotsec, place).set(CTACTER1::ccrpotimp, place));
        }
    }
    rows.commit();

    for (int round = 0; round < 3; ++round) {
        QElapsedTimer timer;
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, [&] {
            if (QWidget *list = QApplication::activeModalWidget()) {
                list->grab(); // draws all of it
                std::printf("1,000 accounts, 3,000 concepts %8.1f ms\n", double(timer.nsecsElapsed()) / 1e6);
                // Stopped before the closing, so that the timer cannot find the same list again
                // and print a second time.
                look.stop();
                list->close();
            }
        });
        look.start();
        timer.start();
        wctacter(desk, filing, "N", false);
    }
}
