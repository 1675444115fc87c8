// Measures the balance as its user meets it, in a folder with 120,000 balance lines and with all accounts
// shown. Opening, totalling after every amount was changed, and closing should take under 300 ms each;
// moving, typing and searching should not be felt.
#include "bench.h"

#include "analyticbalance/windows.h"
#include "balancewindow/balancewindow.h"
#include "example/example.h"
#include "screen/screenprogress.h"

#include <QKeyEvent>
#include <QTimer>
#include <algorithm>
#include <chrono>
#include <cstdio>

namespace {

constexpr int wantedLines = 120000;
constexpr int rounds = 5;

using Clock = std::chrono::steady_clock;

// The best time of all rounds for each thing done, in the order in which they were first done.
class Times
{
public:
    void note(const std::string &what, Clock::time_point start, std::size_t repeats = 1)
    {
        QApplication::processEvents(); // until it is seen
        const double time = std::chrono::duration<double, std::milli>(Clock::now() - start).count() / double(repeats);
        const auto known = std::ranges::find(best_, what, &Time::first);
        if (known == best_.end())
            best_.emplace_back(what, time);
        else
            known->second = std::min(known->second, time);
    }

    void measure(const std::string &what, const std::function<void()> &work, std::size_t repeats = 1)
    {
        const auto start = Clock::now();
        for (std::size_t i = 0; i < repeats; ++i)
            work();
        note(what, start, repeats);
    }

    void print() const
    {
        for (const auto &[what, time] : best_)
            std::printf("%-40s %8.1f ms\n", what.c_str(), time);
    }

private:
    using Time = std::pair<std::string, double>;
    std::vector<Time> best_;
};

void press(int key, const QString &text = {})
{
    QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, text);
    QApplication::sendEvent(QApplication::focusWidget(), &event);
    QApplication::processEvents();
}

void type(const QString &text)
{
    for (const QChar letter : text)
        press(letter.toUpper().unicode(), letter);
    press(Qt::Key_Return, "\r");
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

void use(Window &balance, std::size_t lines, Times &times)
{
    static int amount = 1000; // never the one that a line holds
    QApplication::setActiveWindow(&balance);
    times.measure(
        "Moving down a line", [] { press(Qt::Key_Down); }, lines);
    times.measure("Searching for \"pagados vida\", all keys", [] { type("pagados vida"); });
    balance.first();
    times.measure(
        "Typing an amount and Enter", [] { type(QString::number(++amount)); }, lines);
    times.measure("Totalling with every amount changed", [&] { balance.command("totalizar"); });
    times.measure("Closing", [&] { balance.close(); });
}

} // namespace

void measure(const std::filesystem::path &folder)
{
    const Filing filing{"A", "0001", Date(31, 3, 2015), 0}; // the example
    makeExample(folder);
    Tables tables(folder, ScreenProgress::instance());
    pverctas(tables, filing);
    fill(tables, filing);
    const std::size_t lines = shownLines(tables, filing).size();
    Window desk(Window::Kind::Panel, tables, nullptr);
    desk.show();
    Times times;
    for (int round = 0; round < rounds; ++round) {
        tables.close();
        const auto start = Clock::now();
        QTimer look; // until the window is there
        QObject::connect(&look, &QTimer::timeout, [&] {
            if (auto *balance = dynamic_cast<Window *>(QApplication::activeModalWidget())) {
                look.stop();
                times.note("Opening", start);
                use(*balance, lines, times);
            }
        });
        look.start();
        wbalance(desk, filing, true);
    }
    std::printf("%zu lines shown, the best of %d rounds\n", lines, rounds);
    times.print();
}
