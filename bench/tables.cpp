// Measures the table store beside the same work done in an SQLite table with the same indexes.
//
//     measure_tables [FOLDER]      a folder on the disk to be measured; else the current one
//
// SQLite works as safely as the store does, and sees other users' changes as the store does: the
// rollback journal, each look-up a transaction of its own, each change synced. The rows that say
// so put many of them into one transaction, as the store puts them into a Snapshot or a Group.
#include "bench.h"

#include "tables/snapshot.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <functional>
#include <iostream>
#include <random>
#include <spawn.h>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Puts the same rows into the table store and into an SQLite database, does the same work on both
// in turn and prints the two medians with their ratio. All data follows from a filing number and a
// line number, so neither side is filled from the other, and the results are compared between the
// steps. Index rebuilding is timed in a larger folder. Peak memory is measured by starting the
// program again with a third argument, so that each kind of work has a process of its own.
constexpr int lines = 3000; // of a filing

Filing filing(int number)
{
    return {"A", std::to_string(1000 + number), Date(31, 3, 2015), 0};
}

// Makes a code of four parts from the digits of the line: 2345 gives "3.4.5.6." and 0 gives
// "1.1.1.1.". No two lines of a filing share a code, which the look-ups by key rely on.
std::string account(int line)
{
    return std::to_string(1 + line / 1000) + "." + std::to_string(1 + line / 100 % 10) + "." +
           std::to_string(1 + line / 10 % 10) + "." + std::to_string(1 + line % 10) + ".";
}

// Must give the same values as insertLine. The field impdetcal is left unset here while insertLine
// writes 0, and the comparisons hold only if both read alike.
Row<BALANCE> lineOf(int number, int line)
{
    return Row<BALANCE>()
        .set(filing(number))
        .set(BALANCE::ImpCtaCod, account(line))
        .set(BALANCE::ImpCtaFecD, Date(1, 1, 1996))
        .set(BALANCE::impctavis, "S")
        .set(BALANCE::impperact, Amount(std::int64_t(line) * 12345, 2))
        .set(BALANCE::impperant, Amount(std::int64_t(line) * 54321, 2))
        .set(BALANCE::impnotcom, "Nota " + std::to_string(line));
}

// The same tables in SQLite: dates and amounts are whole numbers there, the quickest it has.
class Database
{
public:
    explicit Database(const std::string &file)
    {
        if (sqlite3_open(file.c_str(), &handle_) != SQLITE_OK)
            fail();
        // TRUNCATE keeps the rollback journal but cuts it to nothing at each commit; FULL has
        // SQLite sync at the critical moments.
        run("PRAGMA journal_mode=TRUNCATE; PRAGMA synchronous=FULL");
    }
    ~Database() { sqlite3_close(handle_); }
    // A copy would close the same handle a second time.
    Database(const Database &) = delete;

    void run(const std::string &sql)
    {
        if (sqlite3_exec(handle_, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
            fail();
    }
    // The caller owns the statement and must finalize it before the Database ends, because
    // sqlite3_close refuses a connection that still has statements.
    sqlite3_stmt *prepare(const std::string &sql)
    {
        sqlite3_stmt *statement = nullptr;
        if (sqlite3_prepare_v2(handle_, sql.c_str(), -1, &statement, nullptr) != SQLITE_OK)
            fail();
        return statement;
    }
    // The message is that of the latest call on this connection, so this has to come right after
    // the call that failed.
    [[noreturn]] void fail() { throw std::runtime_error(sqlite3_errmsg(handle_)); }

private:
    sqlite3 *handle_ = nullptr;
};

std::string joined(const std::vector<std::string> &parts)
{
    std::string all;
    for (const std::string &part : parts)
        all += (all.empty() ? "" : ",") + part;
    return all;
}

// Columns keep the order of the catalogue's fields; the insertion by position and the reading by
// column number depend on it.
void makeTables(Database &database)
{
    for (const TableDefinition &table : catalogue) {
        std::vector<std::string> fields;
        for (const FieldDefinition &field : table.fields)
            fields.push_back(std::string(field.name) +
                             (field.kind == Kind::Text || field.kind == Kind::Memo ? " TEXT" : " INTEGER"));
        database.run("CREATE TABLE " + std::string(table.name) + "(" + joined(fields) + ")");
    }
}

void makeIndexes(Database &database)
{
    for (const TableDefinition &table : catalogue)
        for (const TagDefinition &tag : table.tags) {
            std::vector<std::string> parts;
            // A part names its field by its index in the table's list, and a downward part needs
            // DESC for the index to have the same order.
            for (const KeyPart &part : tag.parts)
                parts.push_back(std::string(table.fields[part.field].name) + (part.downward ? " DESC" : ""));
            database.run("CREATE INDEX " + std::string(tag.name) + " ON " + std::string(table.name) + "(" +
                         joined(parts) + ")");
        }
}

// 31 March 2015 becomes 20150331, so comparing the numbers orders the dates, as an index needs.
int number(Date date)
{
    return date.year() * 10000 + date.month() * 100 + date.day();
}
// Takes the number apart again: 20150331 gives day 31, month 3 and year 2015.
Date date(int number)
{
    return {number % 100, number / 100 % 100, number / 10000};
}

// Places count from 1. SQLITE_TRANSIENT makes SQLite copy the text at once, so a temporary such as
// account(line) may be passed.
void bindText(sqlite3_stmt *statement, int place, const std::string &text)
{
    sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_TRANSIENT);
}

// Fills places 1 to 4, in the order of sameFiling and of the first columns of BALANCE. Statements
// that use it must keep those places for the filing.
void bindFiling(sqlite3_stmt *statement, const Filing &filing)
{
    bindText(statement, 1, filing.company);
    bindText(statement, 2, filing.entityType);
    sqlite3_bind_int(statement, 3, number(filing.reportDate));
    sqlite3_bind_int(statement, 4, filing.transfer);
}

std::string columnText(sqlite3_stmt *statement, int place)
{
    // The text is asked for first, since that call may convert the value and so change its length;
    // braces keep this order. The string is a copy, as SQLite's pointer does not outlast the next
    // step.
    return {reinterpret_cast<const char *>(sqlite3_column_text(statement, place)),
            std::size_t(sqlite3_column_bytes(statement, place))};
}

constexpr char sameFiling[] = "EmpCod=? AND TipEntCod=? AND ImpFecInf=? AND ImpNroTrf=?";

constexpr char insertion[] = "INSERT INTO BALANCE VALUES(?,?,?,?,?,?,?,?,?,?,?)";

void insertLine(sqlite3_stmt *insert, const Filing &filing, int line)
{
    bindFiling(insert, filing);
    bindText(insert, 5, account(line));
    sqlite3_bind_int(insert, 6, number(Date(1, 1, 1996)));
    bindText(insert, 7, "S");
    sqlite3_bind_int64(insert, 8, std::int64_t(line) * 12345);
    sqlite3_bind_int64(insert, 9, std::int64_t(line) * 54321);
    sqlite3_bind_int64(insert, 10, 0);
    bindText(insert, 11, "Nota " + std::to_string(line));
    sqlite3_step(insert);
    // Makes the statement ready for the next line; values cannot be bound to one that was stepped
    // and not reset.
    sqlite3_reset(insert);
}

void fill(const std::filesystem::path &folder, int filings)
{
    for (const TableDefinition &table : catalogue)
        OpenTable::create(folder, table);
    Tables tables(folder);
    Database database(folder / "sqlite.db");
    makeTables(database);
    sqlite3_stmt *insert = database.prepare(insertion);
    for (int f = 0; f < filings; ++f) {
        // One transaction and one group for each filing, so both sides write 3,000 rows at a time.
        database.run("BEGIN");
        Group group(tables);
        for (int i = 0; i < lines; ++i) {
            insertLine(insert, filing(f), i);
            group.insert(lineOf(f, i));
        }
        group.commit();
        database.run("COMMIT");
    }
    sqlite3_finalize(insert);
    // Made after the rows are in, which spares SQLite the upkeep of the indexes at each insert.
    makeIndexes(database);
}

// What a computation does with a line: everything is read as the value that it is.
struct Seen
{
    // Texts count by their length and dates by their day, which forces every field to be decoded
    // at little cost. Equal totals are a strong sign of equal rows, though not a proof.
    std::size_t characters = 0;
    Amount sum;
    int days = 0;

    void add(const std::string &text) { characters += text.size(); }
    void add(Date date) { days += date.day(); }
    friend bool operator==(const Seen &, const Seen &) = default;
};

// Has to add the same fields as the version for SQLite below; the order of the rows does not
// matter to the totals.
Seen readFiling(Tables &tables, int f)
{
    Seen seen;
    for (const auto &row : tables.rows(BALANCE::ibalanc2, filing(f))) {
        seen.add(row[BALANCE::EmpCod]);
        seen.add(row[BALANCE::TipEntCod]);
        seen.add(row[BALANCE::ImpFecInf]);
        seen.days += row[BALANCE::ImpNroTrf];
        seen.add(row[BALANCE::ImpCtaCod]);
        seen.add(row[BALANCE::ImpCtaFecD]);
        seen.add(row[BALANCE::impctavis]);
        seen.sum += row[BALANCE::impperact];
        seen.sum += row[BALANCE::impperant];
        seen.sum += row[BALANCE::impdetcal];
        seen.add(row[BALANCE::impnotcom]);
    }
    return seen;
}

Seen readFiling(sqlite3_stmt *select, int f)
{
    Seen seen;
    bindFiling(select, filing(f));
    while (sqlite3_step(select) == SQLITE_ROW) {
        seen.add(columnText(select, 0));
        seen.add(columnText(select, 1));
        seen.add(date(sqlite3_column_int(select, 2)));
        seen.days += sqlite3_column_int(select, 3);
        seen.add(columnText(select, 4));
        seen.add(date(sqlite3_column_int(select, 5)));
        seen.add(columnText(select, 6));
        seen.sum += Amount(sqlite3_column_int64(select, 7), 2);
        seen.sum += Amount(sqlite3_column_int64(select, 8), 2);
        seen.sum += Amount(sqlite3_column_int64(select, 9), 2);
        seen.add(columnText(select, 10));
    }
    sqlite3_reset(select);
    return seen;
}

double milliseconds(const std::function<void()> &work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Both in turn, several times, so that whatever else the machine does meets both; the middle counts.
void compare(const char *what, int times, const std::function<void(int)> &ours, const std::function<void(int)> &theirs)
{
    std::vector<double> our, their;
    for (int i = 0; i < times; ++i) {
        our.push_back(milliseconds([&] { ours(i); }));
        their.push_back(milliseconds([&] { theirs(i); }));
    }
    std::sort(our.begin(), our.end());
    std::sort(their.begin(), their.end());
    // The middle of the sorted times, for instance the eighth of 15. A ratio below 1 means that
    // the store was quicker.
    const double mine = our[our.size() / 2], other = their[their.size() / 2];
    std::printf("%-58s %9.1f ms %9.1f ms   %.2f\n", what, mine, other, mine / other);
    std::fflush(stdout);
}

void expect(bool good)
{
    if (!good)
        throw std::logic_error("both must come to the same result");
}

// The steps build on each other: both sides must hold the same rows when a step begins, so a
// change made on one side has to be made on the other before the next comparison.
void measureWork(const std::filesystem::path &folder, int filings)
{
    Tables tables(folder);
    Database database(folder / "sqlite.db");
    const std::string start = "SELECT * FROM BALANCE WHERE " + std::string(sameFiling);
    sqlite3_stmt *inOrder = database.prepare(start + " ORDER BY ImpCtaCod, ImpCtaFecD");
    sqlite3_stmt *byKey = database.prepare("SELECT impperact FROM BALANCE WHERE " + std::string(sameFiling) +
                                           " AND ImpCtaCod=? AND ImpCtaFecD=?");
    // Numbered places let bindKey fill 1 to 6 just as for the look-up, though the new amount, 7,
    // stands first in the text.
    sqlite3_stmt *change = database.prepare("UPDATE BALANCE SET impperact=?7 WHERE EmpCod=?1 AND TipEntCod=?2 AND "
                                            "ImpFecInf=?3 AND ImpNroTrf=?4 AND ImpCtaCod=?5 AND ImpCtaFecD=?6");

    expect(readFiling(tables, 1) == readFiling(inOrder, 1));
    // Steps of 7 share no factor with 40 filings, so the 15 rounds read 15 different ones: 0, 7,
    // 14, 21, 28, 35, 2 and so on.
    compare(
        "A filing of 3,000 lines out of 120,000, all fields", 15, [&](int i) { readFiling(tables, i * 7 % filings); },
        [&](int i) { readFiling(inOrder, i * 7 % filings); });

    // A fixed seed, so every run of the same program uses the same keys. A key may be drawn more
    // than once.
    std::minstd_rand random(1);
    std::vector<std::pair<int, int>> keys;
    for (int i = 0; i < 10000; ++i)
        keys.emplace_back(random() % unsigned(filings), random() % unsigned(lines));
    const auto bindKey = [&](sqlite3_stmt *statement, std::pair<int, int> key) {
        bindFiling(statement, filing(key.first));
        bindText(statement, 5, account(key.second));
        sqlite3_bind_int(statement, 6, number(Date(1, 1, 1996)));
    };
    // Both sums grow through all rounds of the next two comparisons, so they agree only if both
    // sides ran equally often and found the same amounts.
    Amount ours, theirs;
    const auto ourLookUps = [&](int) {
        // The result is used without a test, which holds because the keys are drawn only from
        // filings and lines that fill has stored.
        for (const auto &[f, line] : keys)
            ours += (*tables.find(BALANCE::ibalanc2, filing(f), account(line), Date(1, 1, 1996)))[BALANCE::impperact];
    };
    const auto theirLookUps = [&](int) {
        for (const auto &key : keys) {
            bindKey(byKey, key);
            sqlite3_step(byKey);
            theirs += Amount(sqlite3_column_int64(byKey, 0), 2);
            // The step stopped at a row, so it is the reset that ends the reading. Without a BEGIN
            // around it, each look-up is thus a transaction of its own.
            sqlite3_reset(byKey);
        }
    };
    compare("10,000 look-ups by full key", 9, ourLookUps, theirLookUps);
    compare(
        "The same within one view of the tables", 15,
        [&](int i) {
            const Snapshot view(tables, {BALANCE::definition});
            ourLookUps(i);
        },
        [&](int i) {
            database.run("BEGIN");
            theirLookUps(i);
            database.run("COMMIT");
        });
    expect(ours == theirs);

    compare(
        "3,000 single changes, each safe on the disk", 3,
        [&](int i) {
            for (int k = 0; k < 3000; ++k) {
                auto row = *tables.find(BALANCE::ibalanc2, filing(keys[std::size_t(k)].first),
                                        account(keys[std::size_t(k)].second), Date(1, 1, 1996));
                tables.save(row.set(BALANCE::impperact, Amount(i * 3000 + k + 1)));
            }
        },
        [&](int i) {
            for (int k = 0; k < 3000; ++k) {
                bindKey(change, keys[std::size_t(k)]);
                // SQLite holds hundredths, hence the factor: round 1 with k = 4 stores 3005 in the
                // table and 300500 here. A key drawn twice keeps the later amount on both sides,
                // as both go through the keys in the same order.
                sqlite3_bind_int64(change, 7, (i * 3000 + k + 1) * 100);
                sqlite3_step(change);
                sqlite3_reset(change);
            }
        });
    expect(readFiling(tables, 1) == readFiling(inOrder, 1));

    // keyAt turns a count from 0 to 2,999 into a filing and a line, so the same comparison serves
    // neighbouring rows and scattered ones.
    const auto changeInGroup = [&](const char *what, const auto &keyAt) {
        compare(
            what, 15,
            [&](int i) {
                Group group(tables);
                {
                    // The view covers the look-ups and ends before the group is committed.
                    const Snapshot view(tables, {BALANCE::definition});
                    for (int k = 0; k < lines; ++k) {
                        const auto [f, line] = keyAt(k);
                        auto row = *tables.find(BALANCE::ibalanc2, filing(f), account(line), Date(1, 1, 1996));
                        group.save(row.set(BALANCE::impperact, Amount(-i * lines - line - 1)));
                    }
                }
                group.commit();
            },
            [&](int i) {
                database.run("BEGIN");
                for (int k = 0; k < lines; ++k) {
                    bindKey(change, keyAt(k));
                    sqlite3_bind_int64(change, 7, (-i * lines - keyAt(k).second - 1) * 100);
                    sqlite3_step(change);
                    sqlite3_reset(change);
                }
                database.run("COMMIT");
            });
        expect(readFiling(tables, 1) == readFiling(inOrder, 1));
    };
    changeInGroup("3,000 changes in one group: a filing's lines", [](int k) { return std::pair(1, k); });
    // Only about one key in 40 falls into filing 1, so the comparison afterwards sees some 75 of
    // the 3,000 changes.
    changeInGroup("3,000 changes in one group: all over the table", [&](int k) { return keys[std::size_t(k)]; });

    sqlite3_stmt *insert = database.prepare(insertion);
    compare(
        "3,000 inserts in one group", 15,
        [&](int i) {
            Group group(tables);
            // Filing numbers from `filings` upward have not been used by fill, so no round meets a
            // key that exists; the check afterwards reads the first of them.
            for (int line = 0; line < lines; ++line)
                group.insert(lineOf(filings + i, line));
            group.commit();
        },
        [&](int i) {
            database.run("BEGIN");
            for (int line = 0; line < lines; ++line)
                insertLine(insert, filing(filings + i), line);
            database.run("COMMIT");
        });
    expect(readFiling(tables, filings) == readFiling(inOrder, filings));
    for (sqlite3_stmt *statement : {inOrder, byKey, change, insert})
        sqlite3_finalize(statement);
}

void measureRebuild(const std::filesystem::path &folder)
{
    Database database(folder / "sqlite.db");
    compare(
        "All indexes of a folder with a million rows", 3, [&](int) { rebuildIndexes(folder, Progress::silent()); },
        [&](int) { database.run("REINDEX"); });
}

// Reads the peak of resident memory that Linux keeps for the process, in kB, and prints it without
// ending the line, so that the next figure can follow.
void printPeak()
{
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word;)
        if (word == "VmHWM:")
            status >> word, std::printf("%9.1f MB ", std::stod(word) / 1024);
}

void work(const std::filesystem::path &folder, const std::string &kind)
{
    if (kind == "rebuild") {
        rebuildIndexes(folder, Progress::silent());
    } else {
        Tables tables(folder);
        for (auto row : tables.rows(BALANCE::ubalanc1, Date(31, 3, 2015)))
            if (row[BALANCE::ImpCtaCod] == "1.1.1.1.")
                tables.save(row.set(BALANCE::impdetcal, 1));
    }
    printPeak();
}

// Runs this program again for one kind of work, which prints how much memory it took at most.
void workApart(const char *kind, const std::filesystem::path &folder)
{
    // The new process writes to the same output, so text still in the buffer would otherwise
    // appear after its figure.
    std::fflush(stdout);
    const std::string place = folder;
    char *const arguments[] = {const_cast<char *>("measure"), const_cast<char *>(place.c_str()),
                               const_cast<char *>(kind), nullptr};
    pid_t process = 0;
    int status = 0;
    // Starts the program's own file again. A status other than 0 covers both an exit with an error
    // and an end by a signal.
    if (posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, arguments, environ) != 0 ||
        waitpid(process, &status, 0) < 0 || status != 0)
        throw std::runtime_error("the measurement of memory failed");
}

} // namespace

int main(int count, char **arguments)
{
    try {
        const std::filesystem::path where = count > 1 ? arguments[1] : ".";
        // A third argument marks the process started by workApart: it does one piece of work in
        // the folder given and makes no scratch folders.
        if (count > 2)
            return work(where, arguments[2]), 0;
        std::printf("%-58s %12s %12s   %s\n", "", "ours", "SQLite", "ratio");
        const Scratch small(where, "small"), large(where, "large");
        fill(small, 40);
        measureWork(small, 40);
        // 334 filings of 3,000 lines are 1,002,000 rows, the million of the headings.
        fill(large, 334);
        measureRebuild(large);

        std::printf("\n%-58s %12s %12s\n", "Most memory taken, with so many rows in the table", "120,000", "1,000,000");
        for (const auto &[kind, what] : {std::pair("walk", "Walking through all rows, changing some"),
                                         std::pair("rebuild", "Rebuilding all indexes")}) {
            std::printf("%-58s ", what);
            workApart(kind, small);
            workApart(kind, large);
            std::printf("\n");
        }
        return 0;
    } catch (const std::exception &e) {
        std::cerr << e.what() << "\n";
        return 1;
    }
}
