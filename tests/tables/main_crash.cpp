// Several processes insert, change and delete rows of the same tables while others are killed at
// random moments. Afterwards no confirmed change may be lost or done twice, no row half written and
// no index at odds with its table.
//
//     crash [SECONDS [FOLDER]]      runs for so long, or until something is wrong
//
// Each process keeps a diary of what it is about to do and of what was confirmed. Its successor
// compares the diary with the tables.
#include "agreement.h"
#include "tables/tables.h"

#include <array>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <fstream>
#include <iostream>
#include <map>
#include <random>
#include <sstream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

// Runs worker processes on one folder, kills and replaces them at random moments, sometimes kills
// an index rebuild as well, and then compares each index with its rows. A Worker keeps in values_
// what its items should hold, and writes to its diary each plan before the change and the outcome
// after it. The next worker of the same number reads that diary, so it can tell a lost change from
// one whose outcome was still open. A mismatch throws Wrong, start turns that into a failing exit
// status, and end and run pass it on.
constexpr int processes = 4;
// These are items 0 to 39; the contested ones follow as 40 to 59.
constexpr int items = 40;     // that each process has for itself
constexpr int contested = 20; // that all want, and one can have
constexpr Date day(31, 3, 2015);

struct Wrong : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

std::string company(int process)
{
    return "P" + std::to_string(process);
}

// Item 0 is a field of a row that all processes change. Every other one is some rows that are
// written together, the larger ones more than the store keeps images of.
int rowsOf(int item)
{
    // Items 30 to 37 have 7 rows, 38 and 39 have 90, and the others, contested ones included, have
    // one.
    return item < 30 || item >= items ? 1 : item < 38 ? 7 : 90;
}

// Items 3, 7, 11 and so on up to 27 are kept as a row of TRANSFER with a memo instead of lines of
// BALANCE.
bool hasMemo(int item)
{
    return item % 4 == 3 && item < 30;
}

// The dots end each number, so that a search for the beginning "3." doesn't also find item 30,
// whose accounts begin with "30.".
std::string account(int item, int row)
{
    return std::to_string(item) + "." + std::to_string(row) + ".";
}

// Stores the value three times, twice as an amount and once as text, so that valueOf can tell when
// only part of a row was written.
Row<BALANCE> line(const std::string &owner, int item, int row, int value)
{
    return Row<BALANCE>()
        .set(Filing{"A", owner, day, 0})
        .set(BALANCE::ImpCtaCod, account(item, row))
        .set(BALANCE::impperact, value)
        .set(BALANCE::impperant, value)
        .set(BALANCE::impnotcom, std::to_string(value));
}

int valueOf(const Row<BALANCE> &row)
{
    const std::string text = row[BALANCE::impnotcom];
    if (row[BALANCE::impperact] != row[BALANCE::impperant] || row[BALANCE::impperact] != Amount(std::stoi(text)))
        throw Wrong("a row is half written");
    return std::stoi(text);
}

// Both length and letter follow from the value, so a text left from another change shows: 7 gives
// eight times h, 300 a single o.
std::string noteOf(int value)
{
    return std::string(std::size_t(value % 300 + 1), char('a' + value % 26));
}

class Worker
{
public:
    Worker(const std::filesystem::path &folder, int process)
        : tables_(folder), process_(process), diary_(folder / ("diary" + std::to_string(process))),
          random_(std::random_device()())
    {
        // The order matters: the old diary is needed to judge the tables, and compare settles the
        // change left open before startDiary writes values_ down and replaces that diary.
        readDiary();
        for (int item = 0; item < items + contested; ++item)
            compare(item);
        startDiary();
    }

    [[noreturn]] void work()
    {
        for (;;) {
            const int item = int(random_() % (items + contested));
            const int old = values_[item];
            // 0 means deletion. An item that exists is deleted about one time in three, except
            // item 0, whose row all processes share.
            const int value = old != 0 && item != 0 && random_() % 3 == 0 ? 0 : nextValue();
            // Must come before the change. If the process dies in between, the successor finds a
            // plan without an outcome and accepts either state.
            write(std::to_string(item) + " " + std::to_string(value) + "\n");
            values_[item] = change(item, old, value) ? value : old;
            // value always differs from old, being either new or the 0 of an item that had rows,
            // so equality means that the change was done.
            write(values_[item] == value ? "done\n" : "refused\n");
            if (random_() % 8 == 0)
                compare(int(random_() % items));
            // Lets the next access open the tables anew while others are writing.
            if (random_() % 50 == 0)
                tables_.close();
        }
    }

private:
    // Never used before, and tells whose it is.
    int nextValue() { return last_ = (last_ / processes + 1) * processes + process_; }

    // Rebuilds values_ from the pairs of plan and outcome. A plan without outcome at the end
    // becomes uncertain_. A last line without its line break reaches the end of the file and is
    // dropped: a torn plan was never begun, and a torn outcome leaves its plan open.
    void readDiary()
    {
        std::ifstream lines(diary_);
        int item = -1, value = 0;
        for (std::string line; std::getline(lines, line) && !lines.eof();) {
            if (line == "done")
                values_[item] = value;
            if (line == "done" || line == "refused") {
                item = -1;
            } else {
                std::istringstream(line) >> item >> value;
                last_ = std::max(last_, value);
            }
        }
        uncertain_ = item;
        perhaps_ = value;
    }

    void startDiary()
    {
        // Written under another name and then renamed, so a kill on the way leaves the old diary
        // whole.
        const auto fresh = std::filesystem::path(diary_) += "-new";
        std::ofstream lines(fresh);
        // Carries last_ over without touching an item: readDiary takes the value into last_, and
        // the outcome "refused" keeps it out of values_. Without it the values of deleted items
        // could be used again.
        lines << "-1 " << last_ << "\nrefused\n";
        for (const auto &[item, value] : values_)
            lines << item << " " << value << "\ndone\n";
        lines.close();
        std::filesystem::rename(fresh, diary_);
        // Opened after the rename, so that the lines go to the new diary.
        handle_ = ::open(diary_.c_str(), O_WRONLY | O_APPEND | O_CLOEXEC);
    }

    // Goes straight to the system without a buffer, because what was handed over survives the
    // killing of the process.
    void write(const std::string &line) const
    {
        if (::write(handle_, line.data(), line.size()) != ssize_t(line.size()))
            throw Wrong("the diary can't be written");
    }

    std::string owner(int item) const { return item >= items ? "ALL" : company(process_); }

    // Reads the item's value from the tables, 0 when it has no rows, and throws when its parts
    // don't belong together.
    int stored(int item)
    {
        if (item == 0) {
            const auto row = tables_.find(BALANCE::ibalanc2, Filing{"A", "SUM", day, 0});
            return row ? row->whole(commonField()) : 0;
        }
        if (hasMemo(item)) {
            // The day moves with the item, which gives each note a key of its own.
            const auto row = tables_.find(TRANSFER::ibalance, Filing{"A", owner(item), day.plusDays(item), 0});
            if (!row)
                return 0;
            const int value = (*row)[TRANSFER::sivdvehvig];
            if (value != (*row)[TRANSFER::sivrvehexp] || tables_.memo(*row, TRANSFER::infnottxt) != noteOf(value))
                throw Wrong("a note is half written");
            return value;
        }
        int value = 0, rows = 0;
        for (const auto &row :
             tables_.rows(BALANCE::ibalanc2, Filing{"A", owner(item), day, 0}, Beginning{std::to_string(item) + "."})) {
            // The rows of a group are written together, so each must carry the same value as the
            // one before it.
            if (rows++ > 0 && value != valueOf(row))
                throw Wrong("a group is half written");
            value = valueOf(row);
        }
        if (rows != 0 && rows != rowsOf(item))
            throw Wrong("a group of " + std::to_string(rowsOf(item)) + " has " + std::to_string(rows) + " rows");
        return value;
    }

    // The diary against the tables. A change that nobody confirmed may have happened or not.
    void compare(int item)
    {
        int now = stored(item);
        // The remainder tells who wrote a value: 14 % 4 is 2, so to the other processes this item
        // counts as not theirs.
        if (item >= items && now % processes != process_)
            now = 0; // another has it
        // The planned value is taken over if it is there. Otherwise the check below still accepts
        // the old one, and nothing else.
        if (item == uncertain_ && now == perhaps_)
            values_[item] = now;
        if (now != values_[item])
            throw Wrong("item " + std::to_string(item) + " of " + company(process_) + " has " + std::to_string(now) +
                        ", not " + std::to_string(values_[item]));
    }

    int commonField() const
    {
        // One field for each process, so the number of entries must keep up with processes. The
        // last is a text, which changeCommon writes differently.
        return std::array{BALANCE::impperact.index, BALANCE::impperant.index, BALANCE::impdetcal.index,
                          BALANCE::impnotcom.index}[std::size_t(process_)];
    }

    // Returns whether the change was done. Only a refusal that others can cause comes back as
    // false; a group of rows that no one else changes must succeed, or it throws.
    bool change(int item, int old, int value)
    {
        if (item == 0)
            return changeCommon(value);
        if (hasMemo(item))
            return changeNote(item, old, value);
        // All insert the same key, so the insert is refused while another process has the item.
        // Once it is held, only the holder changes it, through the group below.
        if (item >= items && old == 0) { // its value tells who has it
            auto row = line("ALL", item, 0, value);
            return tables_.insert(row) == Outcome::Done;
        }
        Group group(tables_);
        if (old == 0)
            for (int i = 0; i < rowsOf(item); ++i)
                group.insert(line(owner(item), item, i, value));
        else
            for (auto row : tables_.rows(BALANCE::ibalanc2, Filing{"A", owner(item), day, 0},
                                         Beginning{std::to_string(item) + "."})) {
                if (value == 0)
                    group.remove(row);
                else
                    group.save(row.set(BALANCE::impperact, value)
                                   .set(BALANCE::impperant, value)
                                   .set(BALANCE::impnotcom, std::to_string(value)));
            }
        // The count has to cover every row of the item; fewer would mean that something else
        // touched them.
        if (group.commit() != rowsOf(item))
            throw Wrong("a group was refused");
        return true;
    }

    bool changeCommon(int value)
    {
        const Filing common{"A", "SUM", day, 0};
        auto row = tables_.find(BALANCE::ibalanc2, common);
        if (!row) {
            auto first = Row<BALANCE>().set(common);
            // Another process may insert the row first. The outcome doesn't matter, as the next
            // find takes whichever row is there.
            tables_.insert(first);
            row = tables_.find(BALANCE::ibalanc2, common);
        }
        if (commonField() == BALANCE::impnotcom.index)
            row->setText(commonField(), std::to_string(value));
        else
            row->setWhole(commonField(), value);
        // Others may have changed their own fields since the find. The save must leave those
        // alone, or their compare will miss a confirmed value.
        return tables_.save(*row) == Outcome::Done;
    }

    bool changeNote(int item, int old, int value)
    {
        const Filing filing{"A", owner(item), day.plusDays(item), 0};
        auto row = old == 0 ? Row<TRANSFER>().set(filing) : *tables_.find(TRANSFER::ibalance, filing);
        row.set(TRANSFER::sivdvehvig, value).set(TRANSFER::sivrvehexp, value).set(TRANSFER::infnottxt, noteOf(value));
        // No old value means insert, a new value of 0 means remove, and anything else is a save.
        return (old == 0 ? tables_.insert(row) : value == 0 ? tables_.remove(row) : tables_.save(row)) == Outcome::Done;
    }

    Tables tables_;
    int process_;
    std::filesystem::path diary_;
    int handle_ = -1;
    std::minstd_rand random_;
    std::map<int, int> values_; // by item; 0 when it has no rows
    // The highest value planned so far. The next is the following multiple of processes plus the
    // own number: after 9, process 2 takes (9 / 4 + 1) * 4 + 2 = 14.
    int last_ = 0;
    // The item and value of a plan whose outcome the diary doesn't tell; -1 when there is none.
    int uncertain_ = -1, perhaps_ = 0;
};

// Runs work in a process of its own.
template <class Work> pid_t start(const Work &work)
{
    const pid_t process = fork();
    if (process == 0) {
        try {
            work();
            // The child leaves here or below and never returns into the loop that started it,
            // where it would go on as a second parent.
            _exit(0);
        } catch (const std::exception &e) {
            std::cerr << e.what() << std::endl;
        }
        _exit(1);
    }
    return process;
}

// Ends a process; false when it had ended by itself because something was wrong.
bool end(pid_t process)
{
    // A child that has already ended keeps its status until waitpid, so the signal can't hide an
    // earlier failure.
    kill(process, SIGKILL);
    int status = 0;
    waitpid(process, &status, 0);
    // True for one that was killed here, or that finished with status 0, as a quick rebuild may;
    // false for status 1 or another signal.
    return WIFSIGNALED(status) ? WTERMSIG(status) == SIGKILL : WEXITSTATUS(status) == 0;
}

bool run(const std::filesystem::path &folder, std::chrono::seconds time)
{
    std::mt19937 random(std::random_device{}());
    const auto moment = [&](int most) {
        std::this_thread::sleep_for(std::chrono::microseconds(random() % unsigned(most)));
    };
    const auto until = std::chrono::steady_clock::now() + time;
    int kills = 0;
    for (bool good = true; good && std::chrono::steady_clock::now() < until;) {
        std::array<pid_t, processes> running{};
        const auto startWorker = [&](std::size_t i) { running[i] = start([&] { Worker(folder, int(i)).work(); }); };
        for (std::size_t i = 0; i < processes; ++i)
            startWorker(i);
        for (int round = 0; good && round < 50; ++round) {
            // Up to 40 milliseconds, so the kill can fall into any stage of a worker's start or
            // changes.
            moment(40000);
            const std::size_t victim = random() % processes;
            good = end(running[victim]);
            ++kills;
            // Started even after a failure, so that running holds a live process in each place for
            // the loop below.
            startWorker(victim);
        }
        // end stands first so that it runs for each process, even when an earlier one has failed.
        for (const pid_t process : running)
            good = end(process) && good;
        if (random() % 2 == 0) {
            // Begins once the workers are gone and is killed within 30 milliseconds, possibly
            // halfway through replacing files.
            const pid_t rebuild = start([&] {
                rebuildIndex(folder, *BALANCE::definition, true, Progress::silent());
                rebuildIndex(folder, *TRANSFER::definition, true, Progress::silent());
            });
            moment(30000);
            good = end(rebuild) && good;
        }
        kills += processes + 1;
        // Nothing is running now, which disagreement needs for its answer to hold.
        for (const TableDefinition *table : {BALANCE::definition, TRANSFER::definition})
            if (const std::string wrong = disagreement(folder, *table); !wrong.empty()) {
                std::cerr << wrong << "\n";
                good = false;
            }
        if (!good)
            return std::cerr << "after " << kills << " kills; the tables are in " << folder << "\n", false;
    }
    std::cout << kills << " processes killed, nothing lost\n";
    return true;
}

} // namespace

int main(int count, char **arguments)
{
    const std::chrono::seconds time(count > 1 ? std::atoi(arguments[1]) : 10);
    // Without a folder argument the process number keeps runs at the same time apart.
    std::filesystem::path folder =
        count > 2 ? arguments[2] : std::filesystem::temp_directory_path() / ("crash" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    for (const TableDefinition *table : {BALANCE::definition, TRANSFER::definition})
        OpenTable::create(folder, *table);
    // After a failure the folder stays, with tables and diaries, so that it can be looked into.
    if (!run(folder, time))
        return 1;
    // After success the folder goes with all it holds, also one that was named on the command
    // line.
    std::filesystem::remove_all(folder);
    return 0;
}
