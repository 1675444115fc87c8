// Measures how long the panel of 10,000 state securities takes to open, total included, and their listing until
// its first page is seen. They should take under 300 and 500 ms.
#include "bench.h"

#include "accountdetail/panel.h"
#include "detailreports/detailreports.h"
#include "report/preview.h"
#include "statesecurities/statesecurities.h"
#include "statesecurities/values.h"

#include <QElapsedTimer>
#include <cstdio>
#include <ctime>

namespace {

// Stores 200 instruments and 10,000 purchases under one account, then times three things in three
// rounds: opening the panel, going to its last line and showing the first page of the listing. The
// listing is handed to an Output that draws a preview instead of printing.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};
const Account account{"1.2.1.1.", {1, 1, 1996}};

// 200 instruments, half of them indexed, each bought on 50 days.
void buySecurities(Tables &tables)
{
    // What all purchases have in common; each row is made from this one and its instrument.
    auto place = Row<VALESTVD>().set(filing).set(VALESTVD::ImpCtaCod, account.code);
    place.set(VALESTVD::ImpCtaFecD, account.from).set(VALESTVD::valesttc, Decimal(312345, 5));
    Group rows(tables);
    for (int number = 0; number < 200; ++number) {
        // Even numbers copy one delivered instrument and odd ones the other, under a new name. If
        // either is not in the table, value() throws and the measurement ends.
        auto instrument = tables.find(INSTRUME::iinstrum, number % 2 ? "BEVD-2020" : "BT-2033").value();
        instrument.set(INSTRUME::ItrId, "SERIE-" + std::to_string(number));
        rows.insert(instrument.set(INSTRUME::ItrFchEmi, Date(1, 1, 2010).plusDays(number)));
        for (int day = 0; day < 50; ++day) {
            auto row = stateSecurity(place, instrument).set(VALESTVD::valestfeca, Date(1, 1, 2014).plusDays(day));
            // The price rises with the instrument, from 101.25 for number 0 to 103.24 for number
            // 199, and the nominal value with the day.
            row.set(VALESTVD::valestvnom, 100000 + day).set(VALESTVD::valestpres, Decimal(10125 + number, 2));
            rows.insert(row.set(VALESTVD::valestcupc, Decimal(175, 2)));
        }
    }
    rows.commit();
}

// Elapsed time well above processor time points to waiting, for the disk for instance; processor
// time counts all threads of the program and can be the larger one.
void timed(const char *what, const std::function<void()> &job)
{
    QElapsedTimer timer;
    timer.start();
    const std::clock_t begun = std::clock();
    job();
    std::printf("%-40s %8.1f ms, of the processor %8.1f ms\n", what, double(timer.nsecsElapsed()) / 1e6,
                1e3 * double(std::clock() - begun) / CLOCKS_PER_SEC);
}

// The window lives only as long as print, so the time of the listing includes taking it down.
struct FirstPage : Output
{
    explicit FirstPage(std::filesystem::path folder) : folder(std::move(folder)) {}

    void print(const Document &document) override
    {
        PreviewWindow window(document, folder, nullptr);
        window.show();
        window.grab();
    }

    std::filesystem::path folder;
};

} // namespace

void measure(const std::filesystem::path &folder)
{
    Window desk(Window::Kind::Panel, folder, nullptr);
    Tables &tables = desk.tables();
    buySecurities(tables);
    for (int round = 0; round < 3; ++round) {
        // Held outside the timed jobs, because the second job moves in the panel that the first
        // one made. It is still open while the listing runs and ends with the round.
        std::optional<DetailWindow> panel;
        timed("The panel of 10,000 securities", [&] {
            panel.emplace(desk, wvalestu({tables, filing, account}), filing, BalanceLine{.account = account}, false);
            panel->show();
            panel->grab(); // draws all of it
        });
        timed("To its last line", [&] { panel->last(); });
        FirstPage output(folder);
        timed("Their listing", [&] { riii4i(tables, output, filing, "1.2.1."); });
    }
}
