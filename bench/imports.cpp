// Measures the import of a whole balance from its own workbook, in a folder with forty quarters.
#include "bench.h"

#include "filingcopies/imports.h"
#include "setup/setup.h"

#include <chrono>
#include <cstdio>

// Starts forty filings, one a quarter, then three times exports the balance of the last one to a
// workbook and times reading it back and storing it. The export and the new amounts stay outside
// the clock.
void measure(const std::filesystem::path &folder)
{
    Tables tables(folder);
    Filing filing{"A", "0001", Date(31, 3, 2015), 0};
    for (int quarter = 0; quarter < 40; ++quarter) {
        // From 31 March 2015 the first step gives 30 June 2015 and the fortieth 31 March 2025, the
        // filing that the rounds use.
        filing.reportDate = filing.reportDate.plusMonths(3).endOfMonth();
        piniciar(tables, filing);
    }
    for (int round = 1; round <= 3; ++round) {
        std::vector<BalanceLine> lines = allLines(tables, filing);
        // Amounts differ from round to round: place 10 gets 100.10 in the first and 200.20 in the
        // second.
        for (BalanceLine &line : lines)
            line.amount = Amount(line.place * 1001 * round, 2);
        const std::filesystem::path file = exportBalance(tables, filing, lines);
        tables.close(); // opening them counts
        const auto start = std::chrono::steady_clock::now();
        const ImportedAmounts amounts = amountsInWorkbook(tables, filing, file);
        storeImported(tables, amounts);
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        std::printf("%zu amounts from %s %8.1f ms\n", amounts.lines.size(), file.extension().c_str(), time.count());
    }
}
