// Measures the balance as its user meets it, in a folder with 120,000 balance lines: opening it, typing
// an amount, totalling after every amount was changed, closing.
//
//     measure_balance [FOLDER]      a folder on the disk to be measured; else the current one
#include "analyticbalance/windows.h"
#include "setup/setup.h"

#include <QKeyEvent>
#include <QTimer>
#include <chrono>
#include <cstdio>
#include <iostream>
#include <unistd.h>

namespace {

constexpr int wantedLines = 120000;

double milliseconds(const std::function<void()> &work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    QApplication::processEvents(); // until it is seen
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

void report(const char *what, double time)
{
    std::printf("%-50s %8.1f ms\n", what, time);
}

void press(int key, const QString &text = {})
{
    QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, text);
    QApplication::sendEvent(QApplication::focusWidget(), &event);
    QApplication::processEvents();
}

// Earlier filings with the same lines, until there are enough.
void fill(Tables &tables, const Filing &filing)
{
    std::vector<Row<BALANCE>> lines;
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing))
        lines.push_back(line);
    Filing other = filing;
    for (std::size_t count = lines.size(); count < wantedLines; count += lines.size()) {
        other.reportDate = other.reportDate.plusDays(-1);
        Group group(tables);
        for (const auto &line : lines) {
            Row<BALANCE> copy;
            copy.takeLike(line);
            group.insert(copy.set(other));
        }
        group.commit();
    }
}

void measure(const std::filesystem::path &folder)
{
    const Filing filing{"A", "0001", Date(31, 3, 2015), 0}; // the example
    makeExample(folder);
    Tables tables(folder);
    fill(tables, filing);
    Window desk(Window::Kind::Panel, tables, nullptr);
    desk.show();
    for (int round = 0; round < 3; ++round) {
        const auto start = std::chrono::steady_clock::now();
        QTimer::singleShot(0, [&] {
            QApplication::processEvents();
            report("Opening",
                   std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
            auto &window = dynamic_cast<Window &>(*QApplication::activeModalWidget());
            QApplication::setActiveWindow(&window);
            const std::size_t lines = shownLines(tables, filing).size();
            const double typing = milliseconds([&] {
                for (std::size_t i = 0; i < lines; ++i) {
                    for (const QChar digit : QString::number(i + 1000 * std::size_t(round + 1)))
                        press(digit.unicode(), digit);
                    press(Qt::Key_Return, "\r");
                }
            });
            std::printf("(%zu lines)\n", lines);
            report("Typing an amount", typing / double(lines));
            report("Totalling with every amount changed", milliseconds([&] { window.command("totalizar"); }));
            report("Closing", milliseconds([&] { window.close(); }));
        });
        wbalance(desk, filing, true);
    }
}

} // namespace

int main(int count, char **arguments)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(count, arguments);
    const std::filesystem::path folder =
        std::filesystem::path(count > 1 ? arguments[1] : ".") / ("measure-balance-" + std::to_string(getpid()));
    int result = 0;
    try {
        std::filesystem::copy(DELIVERED, folder);
        measure(folder);
    } catch (const std::exception &e) {
        std::cerr << e.what() << "\n";
        result = 1;
    }
    std::filesystem::remove_all(folder);
    return result;
}
