// Several tables at one moment, and several replaced at once. The program powercut interrupts both.
#include "files.h"
#include "rows.h"
#include "tables/replacement.h"
#include "tables/snapshot.h"
#include "workfolder.h"

namespace {

const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

struct Waiting : Progress
{
    // Called when a table is in use by another. Unless a test sets something else, the wait is
    // given up by throwing Cancelled.
    void waitFor(std::string_view) override { meanwhile(); }
    std::function<void()> meanwhile = [] { throw Cancelled(); };
};

TEST(Snapshot, KeepsWritersWaitingAndLetsOthersRead)
{
    const WorkFolder folder;
    Waiting progress;
    Tables tables(folder), other(folder, progress);
    auto row = add(other, Row<BALANCE>().set(filing));
    // An optional, so that the wait below can end the snapshot while this function goes on.
    std::optional<Snapshot> moment(std::in_place, tables, std::vector{TRANSFER::definition, BALANCE::definition});
    EXPECT_TRUE(tables.find(BALANCE::ibalanc2, filing)); // which must not let go of it
    EXPECT_TRUE(other.find(BALANCE::ibalanc2, filing));
    // The holder of the snapshot is refused at once: waiting for itself would never end.
    EXPECT_THROW(tables.remove(row), std::logic_error);
    progress.meanwhile = [&] { moment.reset(); };
    EXPECT_EQ(other.remove(row), Outcome::Done);
    // Empty only if the removal really had to wait, since nothing else resets it.
    EXPECT_FALSE(moment);
    EXPECT_FALSE(tables.find(BALANCE::ibalanc2, filing));
}

TEST(Replacement, WaitsForAllItsTablesWithoutKeepingAnyAndReplacesEveryLetterCase)
{
    const WorkFolder folder, source;
    Tables theirs(source), tables(folder);
    add(theirs, Row<TRANSFER>().set(filing).set(TRANSFER::infnottxt, "Nuevas"));
    add(theirs, Row<BALANCE>().set(filing));
    // The replacement names its files in capitals. The count of files at the end shows that no
    // second one is left beside these.
    std::filesystem::rename(folder / "TRANSFER.fpt", folder / "transfer.fpt");
    std::filesystem::rename(folder / "BALANCE.DBF", folder / "balance.dbf");
    // Keeps TRANSFER in use, so that commit has to wait.
    auto colleague = std::make_unique<OpenTable>(folder, *TRANSFER::definition, Progress::silent());
    const auto before = bytesIn(folder);
    Waiting progress;
    const auto replace = [&] {
        Replacement replacement(folder, progress);
        for (const char *name : {"BALANCE.DBF", "TRANSFER.DBF", "TRANSFER.fpt"})
            replacement.add(name, File(source / name, File::Mode::Read));
        replacement.commit();
    };
    // The colleague is still there and the wait is cancelled, which must leave every byte in the
    // folder as it was.
    EXPECT_THROW(replace(), Cancelled);
    EXPECT_TRUE(bytesIn(folder) == before);

    progress.meanwhile = [&] {
        // Opens BALANCE while the replacement waits for TRANSFER: it must not hold the one table
        // while it waits for the other.
        const OpenTable stillHis(folder, *BALANCE::definition, Progress::silent());
        colleague.reset();
    };
    replace();
    // This user was there before the replacement and must find the new rows without being made
    // anew.
    EXPECT_EQ(tables.memo(tables.find(TRANSFER::ibalance, filing).value(), TRANSFER::infnottxt), "Nuevas");
    EXPECT_TRUE(tables.find(BALANCE::ibalanc2, filing));
    EXPECT_EQ(filesIn(folder).size(), before.size());
}

TEST(Replacement, FollowsNoLinkThatTakesThePlaceOfItsFolder)
{
    // Once the folder is swapped, the commit either goes on or is cancelled, and cleaning up must
    // not follow the link either.
    for (const bool cancels : {false, true}) {
        const WorkFolder folder, home;
        const auto before = bytesIn(home);
        const std::string table = bytesOf(folder / "BALANCE.DBF");
        // Makes commit wait, which gives the moment for the swap.
        auto colleague = std::make_unique<OpenTable>(folder, *BALANCE::definition, Progress::silent());
        Waiting progress;
        progress.meanwhile = [&] {
            // From here the name leads to home, whose files would be the ones overwritten or
            // removed.
            swapForLink(folder / "tables-aside-", home);
            colleague.reset();
            if (cancels)
                throw Cancelled();
        };
        const auto replace = [&] {
            Replacement replacement(folder, progress);
            replacement.add("BALANCE.DBF", File(home / "BALANCE.DBF", File::Mode::Read));
            replacement.commit();
        };
        if (cancels)
            EXPECT_THROW(replace(), Cancelled);
        else
            EXPECT_TRUE(messageOf(replace).ends_with(": alguien movió la carpeta mientras se usaba"));
        EXPECT_TRUE(bytesIn(home) == before) << cancels;
        // The table to be replaced must also be as it was, in both cases.
        EXPECT_TRUE(bytesOf(folder / "BALANCE.DBF") == table);
    }
}

} // namespace
