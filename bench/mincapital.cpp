// Measures the computation of the minimum capital in a folder with forty quarters of filings.
#include "bench.h"

#include "example/example.h"
#include "mincapital/mincapital.h"

#include <chrono>
#include <cstdio>

namespace {

// Copies the example's rows of five tables into 39 earlier quarters and then computes the minimum
// capital of this filing five times. The copies only make the tables larger, as the filing
// computed stays the same. Each round opens the tables anew and prints the result beside its time,
// so that a result that changes between rounds is noticed.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0}; // the example

template <class Tag> void repeatInEarlierQuarters(Tables &tables, const Tag &tag)
{
    Group copies(tables);
    for (const auto &row : tables.rows(tag, filing)) {
        for (int quarter = 1; quarter < 40; ++quarter) {
            std::remove_cvref_t<decltype(row)> copy;
            copy.takeLike(row);
            // Going to the month's end keeps true quarter dates: quarter 1 is 31 December 2014 and
            // quarter 39 is 30 June 2005.
            copies.insert(copy.set(Filing{"A", "0001", filing.reportDate.plusMonths(-3 * quarter).endOfMonth(), 0}));
        }
    }
    copies.commit();
}

} // namespace

void measure(const std::filesystem::path &folder)
{
    makeExample(folder);
    {
        // These tables end with the block, before the rounds open their own.
        Tables tables(folder);
        repeatInEarlierQuarters(tables, BALANCE::ibalanc2);
        repeatInEarlierQuarters(tables, SOLVPRI1::ii3i12);
        repeatInEarlierQuarters(tables, SOLVSIN1::ii4i12);
        repeatInEarlierQuarters(tables, RAMASAUT::iparame2);
        repeatInEarlierQuarters(tables, CAPMIN::icapmin);
    }
    for (int round = 0; round < 5; ++round) {
        Tables tables(folder); // opening them counts
        const auto start = std::chrono::steady_clock::now();
        const Fraction capital = pcapmin(tables, filing);
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        std::printf("%s in %8.1f ms\n", capital.rounded(2).shown(2).c_str(), time.count());
    }
}
