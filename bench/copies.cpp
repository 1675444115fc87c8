// The backup and the restore of a folder with forty quarters, beside cp and sync of the same files.
#include "bench.h"

#include "example/example.h"
#include "filingcopies/copy.h"
#include "refdata/refdata.h"

#include <chrono>
#include <cstdio>

namespace {

using std::filesystem::path;

// Builds up forty quarters by copying the example's rows to earlier report dates, then times four
// jobs in nine rounds: the backup, cp with sync, the restore with an index rebuild of the sent
// tables, and a rebuild of all indexes. The order of the jobs counts, because the restore reads
// the copy that the backup of the same round has just written. The medians are printed, with cp
// and the full rebuild added together as the measure for the restore.
void addQuarters(Tables &tables, const Filing &filing)
{
    for (const TableDefinition *table : sentTables(tables)) {
        Group group(tables);
        for (AnyRow row : tables.rows(KeyStart({table, 0})))
            if (row.filing().reportDate == filing.reportDate)
                for (int quarter = 1; quarter < 40; ++quarter) {
                    // A quarter is taken as 91 days, so dates need not fall on a month's end: 31
                    // March 2015 becomes 30 December 2014. The 39 steps still give 39 different
                    // dates, which with the original make forty.
                    row.setFiling({filing.entityType, filing.company, filing.reportDate.plusDays(-91 * quarter), 0});
                    group.add(OpenTable::Change::Kind::Insert, row);
                }
        group.commit();
    }
}

double milliseconds(const std::function<void()> &work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

} // namespace

void measure(const path &folder)
{
    makeExample(folder);
    Tables tables(folder);
    const Filing filing = *filingInForce(tables);
    addQuarters(tables, filing);
    const TableList sent = sentTables(tables, filing.reportDate);
    std::string files = "TRANSFER.fpt PARAME.fpt";
    for (const TableDefinition *table : sent)
        files += " " + std::string(table->name) + ".DBF";
    // Chained with &&, so that a failure of any step gives a status other than 0 and ends the
    // measurement. The last "." has sync write out the folder itself too.
    const std::string byHand =
        "cd '" + folder.string() + "' && cp " + files + " plain && cd plain && sync " + files + " .";

    const std::function<void()> works[] = {
        [&] { backUp(tables, filing, folder / "copy"); },
        [&] {
            if (std::system(byHand.c_str()) != 0)
                throw std::runtime_error("cp or sync failed");
        },
        [&] {
            restoreCopy(tables, folder / "copy", filing.reportDate);
            rebuildIndexes(folder, tables.progress(), sent);
        },
        [&] { rebuildIndexes(folder, tables.progress()); },
    };
    std::vector<double> times[std::size(works)];
    for (int round = 0; round < 9; ++round) {
        // Both targets are emptied before the clock starts, so no round pays for deleting or finds
        // files of the round before.
        for (const char *name : {"copy", "plain"}) {
            std::filesystem::remove_all(folder / name);
            std::filesystem::create_directory(folder / name);
        }
        for (std::size_t i = 0; i < std::size(works); ++i)
            times[i].push_back(milliseconds(works[i]));
    }
    // Sorts the times in place and takes the fifth of nine; the order of the rounds is lost, but
    // nothing needs it afterwards.
    const auto middle = [&](std::size_t i) { return std::ranges::sort(times[i]), times[i][times[i].size() / 2]; };
    std::printf("Backup  %7.1f ms, cp and sync %7.1f ms: %.2f\n", middle(0), middle(1), middle(0) / middle(1));
    std::printf("Restore %7.1f ms, the same and an index rebuild %7.1f ms: %.2f\n", middle(2), middle(1) + middle(3),
                middle(2) / (middle(1) + middle(3)));
}
