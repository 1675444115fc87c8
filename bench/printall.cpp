// Measures the complete print-out of the example: reading, laying out and painting all its pages.
#include "bench.h"

#include "appshell/flows.h"
#include "example/example.h"
#include "screen/window.h"

#include <QElapsedTimer>
#include <cstdio>
#include <ctime>

namespace {

// Paints as for a printer, which takes PDF too.
struct Painting : Output
{
    explicit Painting(std::filesystem::path file) : file(std::move(file)) {}

    void print(const Document &document) override { writePdf(document, file); }

    std::filesystem::path file;
};

} // namespace

void measure(const std::filesystem::path &folder)
{
    makeExample(folder);
    for (int round = 0; round < 3; ++round) {
        Window window(Window::Kind::Main, folder, nullptr);
        Session session{.filing = {"A", "0001", Date(31, 3, 2015), 0}};
        Painting output(folder / "report.pdf");
        PrintRun run(output, Progress::silent());
        QElapsedTimer clock;
        clock.start();
        const std::clock_t start = std::clock();
        pimprimi(window.tables(), run, session.filing, completeSet(menus(), window, session));
        std::printf("%d pages in %lld ms, %ld ms of the processor\n%s", output.lastPage, clock.elapsed(),
                    (std::clock() - start) * 1000 / CLOCKS_PER_SEC, run.failures().c_str());
    }
}
