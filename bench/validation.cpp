// Measures a full validation of a filing that shows every account of the chart: with the few findings
// of ordinary work, and with a wrong amount in every line.
#include "bench.h"

#include "analyticbalance/analyticbalance.h"
#include "example/example.h"
#include "validation/validation.h"

#include <chrono>
#include <cstdio>

namespace {

const Filing filing{"A", "0001", Date(31, 3, 2015), 0}; // the example

void validate(const std::filesystem::path &folder)
{
    for (int round = 0; round < 3; ++round) {
        Tables tables(folder); // opening them counts
        const auto start = std::chrono::steady_clock::now();
        pvalidar(tables, filing, "ana");
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        const auto last = tables.rows(ERRORES::ierrores, filing, "ana").backward().first();
        std::printf("%zu lines, %4d findings %8.1f ms\n", shownLines(tables, filing).size(),
                    last ? (*last)[ERRORES::ErrId] : 0, time.count());
    }
}

} // namespace

void measure(const std::filesystem::path &folder)
{
    makeExample(folder);
    Tables tables(folder);
    pverctas(tables, filing);
    pactporc(tables, filing, {{"1.1.1.", 1}});
    validate(folder);
    AmountsByCode wrong;
    for (const BalanceLine &line : allLines(tables, filing))
        wrong.emplace_back(line.account.code, -line.place);
    pactporc(tables, filing, wrong);
    validate(folder);
}
