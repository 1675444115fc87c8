/*
 * Drives the Tables store on real work folders and checks what comes back: the order in which rows
 * are walked, and the outcome when two users change, insert or remove the same row. Each test
 * makes a WorkFolder first and then opens one or two Tables on it; two objects on one folder stand
 * for two users. Rows come from one helper, so they differ just in account and amount, and are
 * inserted before they are sought.
 */
#include "tables/tables.h"

#include "workfolder.h"

#include <gtest/gtest.h>

namespace {

const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

Row<BALANCE> line(const std::string &account, Amount amount)
{
    return Row<BALANCE>()
        .set(filing)
        .set(BALANCE::ImpCtaCod, account)
        .set(BALANCE::ImpCtaFecD, Date(1, 1, 1996))
        .set(BALANCE::impperact, amount);
}

std::string accounts(const Rows<BALANCE> &rows)
{
    std::string all;
    for (const auto &row : rows)
        all += row[BALANCE::ImpCtaCod] + " ";
    return all;
}

TEST(Tables, RowsComeInKeyOrderBothWaysAndFromAnyPlace)
{
    const WorkFolder folder;
    Tables tables(folder);
    // Inserted out of order, so the order below comes from the index. Codes compare as text:
    // "1.10." precedes "1.2.".
    for (const char *account : {"1.2.", "1.", "2.", "1.1.", "1.10."}) {
        auto row = line(account, 1);
        ASSERT_EQ(tables.insert(row), Outcome::Done);
    }
    const auto all = tables.rows(BALANCE::ibalanc2, filing);
    EXPECT_EQ(accounts(all), "1. 1.1. 1.10. 1.2. 2. ");
    EXPECT_EQ(accounts(all.backward()), "2. 1.2. 1.10. 1.1. 1. ");
    // A Beginning matches by prefix, so "1.1" without its final dot also takes "1.10.".
    EXPECT_EQ(accounts(tables.rows(BALANCE::ibalanc2, filing, Beginning{"1.1"})), "1.1. 1.10. ");
    const auto middle = tables.find(BALANCE::ibalanc2, filing, "1.10.");
    ASSERT_TRUE(middle);
    EXPECT_EQ(accounts(all.beyond(*middle)), "1.2. 2. ");
    EXPECT_EQ(accounts(all.backward().beyond(*middle)), "1.1. 1. ");
    // "1.11." isn't stored: the walk starts at the next key in its own direction.
    EXPECT_EQ(accounts(all.from(Tables::key(BALANCE::ibalanc2, filing, "1.11."))), "1.2. 2. ");
    EXPECT_EQ(accounts(all.backward().from(Tables::key(BALANCE::ibalanc2, filing, "1.11."))), "1.10. 1.1. 1. ");
}

TEST(Tables, TwoUsersChangeDifferentFieldsOfOneRow)
{
    const WorkFolder folder;
    Tables one(folder), two(folder);
    auto row = line("1.", 5);
    ASSERT_EQ(one.insert(row), Outcome::Done);
    // Read before either save, so this copy still holds the amount 5. Saving it must not put that
    // 5 back.
    auto other = *two.find(BALANCE::ibalanc2, filing);
    row.set(BALANCE::impperact, Amount(123450, 2));
    other.set(BALANCE::impctavis, "S");
    EXPECT_EQ(one.save(row), Outcome::Done);
    EXPECT_EQ(two.save(other), Outcome::Done);
    const auto now = *one.again(row);
    EXPECT_EQ(now[BALANCE::impperact], Amount(123450, 2));
    EXPECT_EQ(now[BALANCE::impctavis], "S");
    EXPECT_EQ(now.shown(BALANCE::impperact.index), "1.234,50");
}

TEST(Tables, AKeyIsStoredOnceAndADeletedRowIsGone)
{
    const WorkFolder folder;
    Tables one(folder), two(folder);
    auto first = line("1.", 5), second = line("1.", 6);
    EXPECT_EQ(one.insert(first), Outcome::Done);
    EXPECT_EQ(two.insert(second), Outcome::Exists);
    auto seen = *two.find(BALANCE::ibalanc2, filing);
    EXPECT_EQ(one.remove(first), Outcome::Done);
    EXPECT_EQ(two.save(seen.set(BALANCE::impperact, 7)), Outcome::Gone);
    EXPECT_FALSE(two.again(seen));
    EXPECT_EQ(two.insert(second), Outcome::Done);
    EXPECT_EQ(two.remove(seen), Outcome::Gone); // the new row isn't the one that this user saw
}

} // namespace
