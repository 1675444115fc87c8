// Measures a full validation of a filing that shows every account of the chart: with the few findings
// of ordinary work, and with a wrong amount in every line.
//
//     measure_validation [FOLDER]      a folder on the disk to be measured; else the current one
#include "validation/validation.h"

#include "analyticbalance/balance.h"
#include "setup/setup.h"

#include <chrono>
#include <cstdio>
#include <iostream>
#include <unistd.h>

namespace {

const Filing filing{"A", "0001", Date(31, 3, 2015), 0}; // the example

void measure(const std::filesystem::path &folder)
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

void measureBoth(const std::filesystem::path &folder)
{
    makeExample(folder);
    Tables tables(folder);
    pverctas(tables, filing);
    pactporc(tables, filing, {{"1.1.1.", 1}});
    measure(folder);
    AmountsByCode wrong;
    for (const BalanceLine &line : allLines(tables, filing))
        wrong.emplace_back(line.account.code, -line.place);
    pactporc(tables, filing, wrong);
    measure(folder);
}

} // namespace

int main(int count, char **arguments)
{
    const std::filesystem::path folder =
        std::filesystem::path(count > 1 ? arguments[1] : ".") / ("measure-validation-" + std::to_string(getpid()));
    int result = 0;
    try {
        std::filesystem::copy(DELIVERED, folder);
        measureBoth(folder);
    } catch (const std::exception &e) {
        std::cerr << e.what() << "\n";
        result = 1;
    }
    std::filesystem::remove_all(folder);
    return result;
}
