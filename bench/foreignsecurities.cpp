// Measures how long the panel of 10,000 foreign securities takes to open, total included. It should take under
// 300 ms.
#include "bench.h"

#include "foreignsecurities/foreignsecurities.h"

#include <QElapsedTimer>
#include <cstdio>

// Stores 10,000 securities under one account in a single group, then builds, shows and draws their
// panel three times. The rows are read inside the timed part, as the panel's constructor gets them
// from a call made there. Each panel ends with its round, so the next one is built anew.
void measure(const std::filesystem::path &folder)
{
    const Filing filing{"A", "0001", Date(31, 3, 2015), 0};
    const BalanceLine line{.account = {"1.2.3.", Date(1, 1, 1996)}};
    Window desk(Window::Kind::Panel, folder, nullptr);
    Group rows(desk.tables());
    for (int number = 0; number < 10000; ++number) {
        auto row = Row<VALEXT3>().set(filing).set(VALEXT3::ImpCtaCod, line.account.code);
        row.set(VALEXT3::ImpCtaFecD, line.account.from).set(VALEXT3::valexden, std::to_string(number));
        row.set(VALEXT3::valextinid, "EXT3").set(VALEXT3::valexemico, 61).set(VALEXT3::valexvmmo, number);
        // Currencies alternate, odd numbers in US and even ones in EU, so the panel has 5,000 rows
        // of each.
        rows.insert(row.set(VALEXT3::valexmonid, number % 2 ? "US" : "EU").set(VALEXT3::TipCamFec, filing.reportDate));
    }
    rows.commit();

    for (int round = 0; round < 3; ++round) {
        QElapsedTimer timer;
        timer.start();
        DetailWindow panel(desk, wvalext3({desk.tables(), filing, line.account}), filing, line, false);
        panel.show();
        panel.grab(); // draws all of it
        std::printf("10,000 foreign securities %8.1f ms\n", double(timer.nsecsElapsed()) / 1e6);
    }
}
