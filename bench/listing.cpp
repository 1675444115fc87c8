// Measures the listing of the balance as it grows: the time until its first page is seen in the
// preview, the time to write it as a PDF file, and the most memory that the program has held.
#include "bench.h"

#include "report/preview.h"
#include "statements/statements.h"

#include <QElapsedTimer>
#include <cstdio>
#include <sys/resource.h>

namespace {

const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

void addAccounts(const std::filesystem::path &folder, int from, int to)
{
    Tables tables(folder);
    Group group(tables);
    for (int i = from; i < to; ++i) {
        const std::string code = "99." + std::to_string(i) + ".";
        group.insert(Row<PLANCTA>()
                         .set(PLANCTA::basctacod, code)
                         .set(PLANCTA::basctasec, 50000 + i)
                         .set(PLANCTA::basctades, "Créditos por reaseguros pasivos número " + std::to_string(i)));
        group.insert(Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, code).set(BALANCE::impperact, i * 7919));
    }
    group.commit();
}

struct Measuring : Output
{
    explicit Measuring(std::filesystem::path folder) : folder(std::move(folder)) { clock.start(); }

    void print(const Document &document) override
    {
        PreviewWindow window(document, folder, nullptr);
        window.show();
        window.grab();
        const auto seen = clock.restart();
        writePdf(document, folder / "listing.pdf");
        rusage used{};
        getrusage(RUSAGE_SELF, &used);
        std::printf("%4zu pages: seen after %4lld ms, PDF in %5lld ms, %3ld MB\n", document.pages.size(), seen,
                    clock.elapsed(), used.ru_maxrss / 1024);
    }

    std::filesystem::path folder;
    QElapsedTimer clock;
};

} // namespace

void measure(const std::filesystem::path &folder)
{
    for (int present = 0; const int lines : {3000, 3000, 3000, 30000}) {
        addAccounts(folder, std::exchange(present, lines), lines);
        std::printf("%5d lines, ", lines);
        Measuring output(folder);
        Tables tables(folder); // opening them counts
        rbalance(tables, output, filing, "", "Balance");
    }
}
