// Several users of one table, files put in place by hand, and the rebuild of indexes.
#include "agreement.h"
#include "rows.h"
#include "tables/sortedkeys.h"
#include "workfolder.h"

#include <functional>
#include <gtest/gtest.h>
#include <random>

namespace {

const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

Row<BALANCE> line(const std::string &account, int amount)
{
    return Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, account).set(BALANCE::impperact, amount);
}

// Lists the accounts of the one filing that line uses, in the order of the index and each with a
// space behind it, as in "1. 3. ".
std::string accounts(Tables &tables)
{
    std::string all;
    for (const auto &row : tables.rows(BALANCE::ibalanc2, filing))
        all += row[BALANCE::ImpCtaCod] + " ";
    return all;
}

// Does something when the user is told that he has to wait, and keeps what he is told.
struct Waiting : Progress
{
    void say(std::string_view text) override { said.emplace_back(text); }
    // Notes the wait first, so it is on record even when meanwhile throws. A test must set
    // meanwhile before anyone can wait, because calling an empty std::function throws.
    void waitFor(std::string_view table) override
    {
        said.push_back("waits for " + std::string(table));
        meanwhile();
    }
    std::vector<std::string> said;
    std::function<void()> meanwhile;
};

TEST(Sharing, AHeldRowIsReadByAllAndChangedByItsHolderOnly)
{
    const WorkFolder folder;
    Waiting progress;
    Tables one(folder), two(folder, progress);
    auto row = add(one, line("1.", 1));
    add(one, line("2.", 2));
    std::optional<RowLock> lock = one.tryLock(row);
    ASSERT_TRUE(lock);
    EXPECT_TRUE(one.tryLock(row)); // and lets go of its own hold only
    // Read while the amount is still 1. This copy grows old when the holder stores 10 below.
    auto seen = *two.find(BALANCE::ibalanc2, filing, "1.");
    // tryLock comes back empty instead of waiting, so nothing is noted in progress.
    EXPECT_FALSE(two.tryLock(seen));
    EXPECT_EQ(one.save(row.set(BALANCE::impperact, 10)), Outcome::Done);
    // The hold is on one row, and its neighbour in the same table can be saved without a wait.
    auto other = *two.find(BALANCE::ibalanc2, filing, "2.");
    EXPECT_EQ(two.save(other.set(BALANCE::impperact, 20)), Outcome::Done);

    progress.meanwhile = [] { throw Cancelled(); };
    // The change stays in seen after the cancelled save, and the next save stores it.
    EXPECT_THROW(two.save(seen.set(BALANCE::impnotcom, "x")), Cancelled);
    progress.meanwhile = [&] { lock.reset(); };
    EXPECT_EQ(two.save(seen), Outcome::Done);
    // One wait for each of the two saves of seen, and none for the other row.
    EXPECT_EQ(progress.said, std::vector<std::string>(2, "waits for BALANCE"));
    EXPECT_EQ(seen[BALANCE::impperact], Amount(10)); // what the other user stored meanwhile
    EXPECT_TRUE(one.tryLock(row));
}

TEST(Sharing, AGroupOverTwoTablesWaitsForBothBeforeItChangesOne)
{
    const WorkFolder folder;
    Waiting progress;
    Tables one(folder), two(folder, progress);
    const auto balance = add(one, line("1.", 1));
    const auto transfer = add(one, Row<TRANSFER>().set(filing));
    // Finds both rows anew at each call, so an attempt that was cancelled leaves nothing behind
    // for the next one.
    const auto store = [&] {
        Group group(two);
        group.save(two.find(BALANCE::ibalanc2, filing)->set(BALANCE::impperact, 2));
        group.save(two.find(TRANSFER::ibalance, filing)->set(TRANSFER::inftotemp, 2));
        return group.commit();
    };
    progress.meanwhile = [] { throw Cancelled(); };
    // With the TRANSFER row held, the BALANCE row comes first in the group and is free, yet it
    // must not be changed before the wait for the other is over.
    for (const AnyRow &held : {AnyRow(balance), AnyRow(transfer)}) {
        const std::optional<RowLock> lock = one.tryLock(held);
        EXPECT_THROW(store(), Cancelled);
        EXPECT_EQ(one.again(balance)->bytes(), balance.bytes());
        EXPECT_EQ(one.again(transfer)->bytes(), transfer.bytes());
    }
    EXPECT_EQ(progress.said, (std::vector<std::string>{"waits for BALANCE", "waits for TRANSFER"}));
    // Each hold ended with its pass of the loop. Had this call to wait, meanwhile would still
    // throw Cancelled.
    EXPECT_EQ(store(), 2);
}

TEST(Sharing, ALoopMayChangeTheRowsThatItWalks)
{
    const WorkFolder folder;
    Tables tables(folder);
    Group group(tables);
    // Accounts 1000 to 1089 give 30 rows for each remainder of 3, and none has an amount of zero
    // yet.
    for (int i = 1000; i < 1090; ++i)
        group.insert(line(std::to_string(i), i));
    ASSERT_EQ(group.commit(), 90);
    for (auto row : tables.rows(BALANCE::ibalanc2, filing)) {
        const int number = std::stoi(row[BALANCE::ImpCtaCod]);
        if (number % 3 == 0)
            tables.remove(row);
        else if (number % 3 == 1)
            tables.save(row.set(BALANCE::impperact, 0));
        else // behind the loop, which doesn't meet it again
            tables.save(row.set(BALANCE::ImpCtaCod, "0" + row[BALANCE::ImpCtaCod]));
    }
    int rows = 0;
    for (const auto &row : tables.rows(BALANCE::ibalanc2, filing))
        rows += row[BALANCE::ImpCtaCod].front() == '0' || row[BALANCE::impperact].isZero();
    // The 30 rows set to zero and the 30 whose account now begins with 0, such as 01001. The other
    // 30 are removed.
    EXPECT_EQ(rows, 60);
    EXPECT_EQ(disagreement(folder, *BALANCE::definition), "");
}

TEST(Sharing, AnOlderCopyPutBackByHandCounts)
{
    // The block closes the table before it is copied.
    const WorkFolder folder;
    {
        Tables tables(folder);
        add(tables, line("1.", 1));
    }
    const auto copy = folder / "copy";
    std::filesystem::copy_file(folder / "BALANCE.DBF", copy);
    // Puts back the rows only. The index beside them still knows the later account "2.", so the
    // store has to notice that the two don't belong together.
    const auto putBack = [&] {
        std::filesystem::copy_file(copy, folder / "BALANCE.DBF", std::filesystem::copy_options::overwrite_existing);
    };
    {
        Tables tables(folder);
        add(tables, line("2.", 2));
    }
    putBack();
    Tables one(folder), two(folder);
    EXPECT_EQ(accounts(one), "1. ");
    add(one, line("3.", 3));
    // This user must see what the first one added after the old copy was back.
    EXPECT_EQ(accounts(two), "1. 3. ");
    one.close();
    two.close();
    // With both users closed and the index gone, the next reading has to do without the old one
    // and still give the rows in order.
    std::filesystem::remove(folder / "BALANCE.CDX");
    EXPECT_EQ(accounts(two), "1. 3. ");
    putBack(); // even under a user's hands
    EXPECT_EQ(accounts(two), "1. ");
}

TEST(Rebuild, RemovesDeletedRowsAndTextsWaitsForOthersAndTellsWhatItDoes)
{
    const WorkFolder folder;
    Waiting progress;
    Tables tables(folder);
    const auto note = [&](const char *company, const std::string &text) {
        return add(tables, Row<TRANSFER>().set({"A", company, filing.reportDate, 0}).set(TRANSFER::infnottxt, text));
    };
    // Its row and its 5000 bytes of text stay in the files when it is removed, and the rebuild has
    // to get rid of them.
    auto gone = note("1", std::string(5000, 'x'));
    const std::string text = "Año\r\n\r\n" + std::string(5000, 'y');
    note("2", text);
    tables.remove(gone);
    tables.close();
    const auto sizes = [&] {
        return std::filesystem::file_size(folder / "TRANSFER.DBF") +
               std::filesystem::file_size(folder / "TRANSFER.fpt");
    };
    const auto before = sizes();

    // Has the table open, so the rebuild must wait until meanwhile lets go of it.
    auto other = std::make_unique<OpenTable>(folder, *TRANSFER::definition, Progress::silent());
    progress.meanwhile = [&] { other.reset(); };
    rebuildIndex(folder, *TRANSFER::definition, true, progress);
    EXPECT_EQ(progress.said, (std::vector<std::string>{"waits for TRANSFER", "", "Creando el indice IBALANCE ...", "",
                                                       "Creando el indice ITRANSF1 ...", ""}));
    // The files must shrink by more than the text of the deleted row, as the row itself goes too.
    EXPECT_LT(sizes(), before - 5000);
    EXPECT_EQ(disagreement(folder, *TRANSFER::definition), "");
    const auto row = tables.find(TRANSFER::ibalance, "2");
    // It was the second row and moves up into the place of the deleted one, so the rebuild may
    // change row numbers.
    EXPECT_EQ(row->number(), 1u);
    EXPECT_EQ(tables.memo(*row, TRANSFER::infnottxt), text);

    progress.said.clear();
    rebuildIndex(folder, *BSUSO::definition, true, progress);
    // The wording depends on the table: TRANSFER is announced in Spanish, this one in English.
    EXPECT_EQ(progress.said[1], "Creating index IBSUSO ...");
}

TEST(Rebuild, OneDamagedTableDoesntKeepTheOthersFromTheirs)
{
    const WorkFolder folder;
    // Shorter than the 32 bytes with which the header of a DBF file begins.
    std::filesystem::resize_file(folder / "BALANCE.DBF", 10);
    std::filesystem::remove(folder / "EMPRESAS.DBF");
    std::filesystem::resize_file(folder / "PLANCTA.CDX", 10000);
    try {
        // Must go on after a table that fails and throw only at the end, with one line for each
        // failure.
        rebuildIndexes(folder, Progress::silent());
        FAIL();
    } catch (const TableError &e) {
        EXPECT_STREQ(e.what(), "BALANCE.DBF: el archivo no es una tabla\nEMPRESAS.DBF: el archivo no existe");
    }
    // The damaged index must be whole again even though the call as a whole threw.
    EXPECT_EQ(disagreement(folder, *PLANCTA::definition), "");
}

TEST(Rebuild, KeysBeyondTheMemoryForThemComeInOrder)
{
    const WorkFolder folder;
    std::minstd_rand random(1);
    // 40 is the length of each key. The 150000 keys below make 6000000 bytes.
    SortedKeys keys(folder / "scratch", 40);
    std::vector<std::string> sorted;
    for (int i = 0; i < 150000; ++i) {
        // The common start makes comparisons go deep. With at most 10 digits behind its 11
        // characters a key has 21 at most, so the resize always fills up and never cuts.
        std::string key = "same start " + std::to_string(random());
        key.resize(40, char(random()));
        // A key is written straight to the end of the buffer, and added then says that it is
        // complete.
        keys.bytes() += key;
        keys.added();
        sorted.push_back(std::move(key));
    }
    // std::string compares bytes as unsigned, so a filling byte above 0x7F sorts last. SortedKeys
    // has to order them likewise.
    std::sort(sorted.begin(), sorted.end());
    ASSERT_EQ(keys.count(), sorted.size());
    for (const std::string &key : sorted)
        ASSERT_EQ(keys.next(), key);
    // The scratch file must be gone once the last key is taken, while keys itself still exists.
    EXPECT_FALSE(std::filesystem::exists(folder / "scratch"));
}

} // namespace
