// Measures the change of period of the example, quarter after quarter for ten years.
#include "bench.h"

#include "example/example.h"
#include "periodchange/periodchange.h"
#include "refdata/refdata.h"

#include <chrono>
#include <cstdio>
#include <ctime>

// Changes the period 42 times in the same folder, so each pass starts from the filing that is then
// in force and meets more data than the one before. Opening and closing the tables lie inside the
// timed block, and processor time is taken beside elapsed time to show how much was waiting.
void measure(const std::filesystem::path &folder)
{
    makeExample(folder);
    for (int quarters = 1; quarters <= 42; ++quarters) {
        const auto start = std::chrono::steady_clock::now();
        const std::clock_t working = std::clock();
        {
            Tables tables(folder); // opening them counts
            const Filing filing = filingInForce(tables).value();
            PeriodChange change(tables, filing, pfechas(filing.reportDate));
            change.pinictab();
            change.pactpara();
        }
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        // Prints the first three and the last three passes only, enough to see how the time grows
        // with the quarters.
        if (quarters <= 3 || quarters >= 40)
            std::printf("with %2d quarters %8.1f ms, of which the processor %6.1f ms\n", quarters, time.count(),
                        1000.0 * double(std::clock() - working) / CLOCKS_PER_SEC);
    }
}
