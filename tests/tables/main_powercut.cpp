// Does a fixed piece of work over two tables again and again, and interrupts it at each call of the
// system in turn: the call fails, or the process dies there and the next user opens or rebuilds the
// tables. And the power fails: of what wasn't synced, any part is lost. Whatever was confirmed must be
// there afterwards, and the step that was under way must be done wholly or not at all.
//
//     powercut [ROUNDS]      the tests' short run takes every third call for some faults, a round takes each
//
// The linker puts the functions at the end of this file between the table store and the system.
#include "agreement.h"
#include "files.h"
#include "tables/replacement.h"
#include "tables/snapshot.h"

#include <fcntl.h>
#include <iostream>
#include <random>
#include <sys/stat.h>

namespace {

using std::filesystem::path;

std::minstd_rand chance;

// What a disk has for certain, and what it may have. Changes of names reach it in any order, and so do
// the sectors of a file.
class Disk
{
public:
    explicit Disk(path folder) : folder_(std::move(folder))
    {
        for (const auto &entry : std::filesystem::directory_iterator(folder_))
            created(entry).safe = bytesOf(entry);
        named();
    }

    struct Contents
    {
        std::string safe;
        std::vector<std::pair<std::size_t, std::string>> unsynced; // without bytes: cut there
    };
    Contents &created(const path &file) { return *(files_[identityOf(file).number] = std::make_shared<Contents>()); }
    void written(int handle, std::size_t place, std::string_view bytes)
    {
        Contents &file = of(handle);
        do {
            const std::string_view part = bytes.substr(0, 512 - place % 512);
            file.unsynced.emplace_back(place, part);
            place += part.size();
            bytes.remove_prefix(part.size());
        } while (!bytes.empty());
    }
    void synced(int handle) { of(handle) = {after(of(handle), 100)}; }
    void named()
    {
        Names &names = names_.emplace_back();
        for (const auto &entry : std::filesystem::recursive_directory_iterator(folder_))
            names.emplace(entry.path().native().substr(folder_.native().size() + 1),
                          entry.is_directory() ? nullptr : files_.at(identityOf(entry).number));
    }
    void namesSynced() { names_.erase(names_.begin(), names_.end() - 1); }

    // What one may find after the power failed now. `latest`: only the last change of a name was lucky.
    void cutInto(const path &folder, bool latest) const
    {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directory(folder);
        const std::size_t kept = chance() % 2 == 0 ? 100 : chance() % 100;
        for (const auto &[name, file] : namesAfter(latest ? 0 : kept, latest))
            if (file)
                write(folder / name, after(*file, latest ? 100 : chance() % 3 * 50));
            else
                std::filesystem::create_directory(folder / name);
    }

private:
    using Names = std::map<std::string, std::shared_ptr<Contents>>;

    Contents &of(int handle)
    {
        struct stat status = {};
        fstat(handle, &status);
        return *files_.at(status.st_ino);
    }
    Names namesAfter(std::size_t percentKept, bool latest) const
    {
        Names names = names_.front();
        for (std::size_t i = 1; i < names_.size(); ++i) {
            if (chance() % 100 >= percentKept && !(latest && i + 1 == names_.size()))
                continue;
            const Names &was = names_[i - 1], &is = names_[i];
            std::erase_if(names, [&](const auto &one) { return was.contains(one.first) && !is.contains(one.first); });
            for (const auto &[name, file] : is)
                if (!was.contains(name) || was.at(name) != file)
                    names[name] = file;
        }
        return names;
    }
    static std::string after(const Contents &file, std::size_t percentKept)
    {
        std::string bytes = file.safe;
        for (const auto &[place, part] : file.unsynced)
            if (chance() % 100 < percentKept) {
                bytes.resize(part.empty() ? place : std::max(bytes.size(), place + part.size()));
                bytes.replace(place, part.size(), part);
            }
        return bytes;
    }

    path folder_;
    std::map<std::uint64_t, std::shared_ptr<Contents>> files_;
    std::vector<Names> names_; // since the last sync of a folder
};

Disk *disk = nullptr;                    // while the work is watched
std::function<bool(bool changes)> fails; // asked before each call

// The work.

const Date day(31, 3, 2015);
const TableDefinition *const both[] = {BALANCE::definition, TRANSFER::definition};

void addLines(Tables &tables, int from, int count)
{
    Group group(tables);
    for (int i = from; i < from + count; ++i)
        group.insert(Row<BALANCE>().set(Filing{"A", "1", day, 0}).set(BALANCE::ImpCtaCod, std::to_string(i)));
    group.commit();
}

void changeLines(Tables &tables, int value)
{
    Group group(tables);
    for (auto row : tables.rows(BALANCE::ibalanc2))
        if (const int number = std::stoi(row[BALANCE::ImpCtaCod]); number % 7 == value)
            group.remove(row);
        else if (number % 3 != 0)
            group.save(row.set(BALANCE::impperact, value).set(BALANCE::impnotcom, std::to_string(value)));
    group.commit();
}

void setNote(Tables &tables, const std::string &company, const std::string &text)
{
    const Filing filing{"A", company, day, 0};
    auto row = tables.find(TRANSFER::ibalance, filing).value_or(Row<TRANSFER>().set(filing));
    row.set(TRANSFER::infnottxt, text);
    row.number() == 0 ? tables.insert(row) : tables.save(row);
}

void rebuild(const path &folder)
{
    for (const TableDefinition *table : both)
        rebuildIndex(folder, *table, true, Progress::silent());
}

void replace(Tables &tables)
{
    Replacement replacement(tables.folder(), tables.progress());
    for (const char *name : {"BALANCE.DBF", "TRANSFER.DBF", "TRANSFER.fpt"})
        replacement.add(name, File(tables.folder() / "../other" / name, File::Mode::Read));
    replacement.commit();
}

const std::function<void(Tables &)> steps[] = {
    [](Tables &tables) { addLines(tables, 0, 30); },
    [](Tables &tables) { changeLines(tables, 1); },
    [](Tables &tables) { changeLines(tables, 2); },
    [](Tables &tables) { setNote(tables, "1", std::string(700, 'a')); },
    [](Tables &tables) { setNote(tables, "2", "b"); },
    [](Tables &tables) { setNote(tables, "1", "c"); },
    [](Tables &tables) { rebuild(tables.folder()); },
    [](Tables &tables) { changeLines(tables, 3); },
    [](Tables &tables) { addLines(tables, 30, 2); },
    replace,
    [](Tables &tables) { changeLines(tables, 4); },
    [](Tables &tables) { tables.close(); },
};
constexpr std::size_t replacing = 9;

// The check.

std::string contents(const path &folder)
{
    Tables tables(folder);
    std::string all;
    for (const auto &row : tables.rows(BALANCE::ibalanc2))
        all += row.bytes();
    for (const auto &row : tables.rows(TRANSFER::ibalance))
        all += row[TRANSFER::EmpCod] + tables.memo(row, TRANSFER::infnottxt);
    return all;
}

enum class Fault { None, CallFails, DeathThenOpen, DeathThenRebuild };

class Trial
{
public:
    explicit Trial(path place) : place_(std::move(place))
    {
        for (const char *name : {"start", "other"}) {
            std::filesystem::create_directories(place_ / name);
            for (const TableDefinition *table : both)
                OpenTable::create(place_ / name, *table);
        }
        Tables other(place_ / "other"), tables(freshFolder());
        addLines(other, 100, 10);
        setNote(other, "3", "d");
        other.close();
        states_.push_back(contents(tables.folder()));
        for (const auto &step : steps) {
            step(tables);
            states_.push_back(contents(tables.folder()));
        }
    }

    // False when the work has fewer calls. Only calls that change something count for a death.
    bool run(Fault fault, int at)
    {
        const path folder = freshFolder();
        Disk watched(folder);
        int calls = 0;
        const auto struck = [&] { return fault != Fault::None && calls > at; };
        fails = [&](bool changes) {
            if (fault == Fault::None && changes)
                cutPower();
            if (struck())
                return fault != Fault::CallFails;
            calls += changes || fault == Fault::CallFails;
            return struck();
        };
        disk = &watched;
        {
            Tables tables(folder);
            for (first_ = last_ = 0; first_ < std::size(steps) && !struck(); first_ = last_)
                try {
                    steps[last_++](tables);
                } catch (const TableError &) {
                    if (!struck())
                        throw;
                    break;
                }
        }
        const bool refused = fault == Fault::CallFails && first_ != last_ && first_ != replacing;
        fails = [&](bool changes) { return changes && chance() % 16 == 0 && (cutPower(), false); };
        if (fault == Fault::DeathThenRebuild)
            rebuild(folder);
        else
            contents(folder);
        cutPower(true);
        cutPower();
        disk = nullptr;
        if (refused)
            last_ = first_;
        check(folder);
        faults += struck();
        return struck();
    }

    int cuts = 0, faults = 0;

private:
    path freshFolder() const
    {
        std::filesystem::remove_all(place_ / "work");
        std::filesystem::copy(place_ / "start", place_ / "work");
        return place_ / "work";
    }

    void cutPower(bool latest = false)
    {
        Disk *const watched = std::exchange(disk, nullptr);
        watched->cutInto(place_ / "cut", latest);
        check(place_ / "cut");
        disk = watched;
        ++cuts;
    }

    // Ends the program itself: it may be called from within the store, which would catch an exception.
    void check(const path &folder) const
    {
        std::string wrong;
        try {
            if (const std::string found = contents(folder); found != states_[first_] && found != states_[last_])
                wrong = "the tables are neither as before it nor as after it";
            for (const TableDefinition *table : both)
                wrong += disagreement(folder, *table);
        } catch (const TableError &error) {
            wrong = error.what();
        }
        if (!wrong.empty()) {
            std::cerr << "step " << last_ << ": " << wrong << "; they are in " << folder << std::endl;
            _exit(1);
        }
    }

    path place_;
    std::vector<std::string> states_;  // before each step, and at the end
    std::size_t first_ = 0, last_ = 0; // of them, the ones that may be found now
};

// One call of the system, unless it is to fail; `note` tells the disk what it did.
template <class Call, class Note> auto watch(bool changes, const Call &call, const Note &note) -> decltype(call())
{
    if (disk != nullptr && fails(changes))
        return errno = EIO, -1;
    const auto result = call();
    if (disk != nullptr && result >= 0)
        note();
    return result;
}

} // namespace

extern "C" {

decltype(open) __real_open;
decltype(pread) __real_pread;
decltype(pwrite) __real_pwrite;
decltype(ftruncate) __real_ftruncate;
decltype(rename) __real_rename;
decltype(unlink) __real_unlink;
decltype(rmdir) __real_rmdir;
decltype(mkdtemp) __real_mkdtemp;

int __wrap_open(const char *name, int flags, int mode)
{
    const bool creates = (flags & O_CREAT) != 0;
    return watch(
        creates, [&] { return __real_open(name, flags, mode); },
        [&] {
            if (creates)
                disk->created(name), disk->named();
        });
}

ssize_t __wrap_pread(int handle, void *bytes, size_t size, off_t place)
{
    return watch(
        false, [&] { return __real_pread(handle, bytes, size, place); }, [] {});
}

ssize_t __wrap_pwrite(int handle, const char *bytes, size_t size, off_t place)
{
    return watch(
        true, [&] { return __real_pwrite(handle, bytes, size, place); },
        [&] {
            disk->written(handle, size_t(place), {bytes, size});
        });
}

int __wrap_ftruncate(int handle, off_t size)
{
    return watch(
        true, [&] { return __real_ftruncate(handle, size); }, [&] { disk->written(handle, size_t(size), {}); });
}

int __wrap_fdatasync(int handle)
{
    return watch(
        true, [] { return 0; }, [&] { disk->synced(handle); });
}

int __wrap_fsync(int)
{
    return watch(
        true, [] { return 0; }, [] { disk->namesSynced(); });
}

int __wrap_rename(const char *from, const char *to)
{
    return watch(
        true, [&] { return __real_rename(from, to); }, [] { disk->named(); });
}

int __wrap_unlink(const char *name)
{
    return watch(
        isThere(name), [&] { return __real_unlink(name); }, [] { disk->named(); });
}

int __wrap_rmdir(const char *name)
{
    return watch(
        true, [&] { return __real_rmdir(name); }, [] { disk->named(); });
}

char *__wrap_mkdtemp(char *name)
{
    return watch(
               true, [&] { return __real_mkdtemp(name) != nullptr ? 0 : -1; }, [] { disk->named(); }) == 0
               ? name
               : nullptr;
}

} // extern "C"

int main(int count, char **arguments)
{
    const int rounds = count > 1 ? std::atoi(arguments[1]) : 1;
    const path memory = "/dev/shm"; // the real disk has no part in this
    const path place = (access(memory.c_str(), W_OK) == 0 ? memory : std::filesystem::temp_directory_path()) /
                       ("powercut" + std::to_string(getpid()));
    Trial trial(place);
    for (int round = 0; round < rounds; ++round) {
        trial.run(Fault::None, 0);
        for (const Fault fault : {Fault::CallFails, Fault::DeathThenOpen, Fault::DeathThenRebuild})
            for (int at = 0; trial.run(fault, at);)
                at += count > 1 || fault == Fault::DeathThenOpen ? 1 : 3;
    }
    std::filesystem::remove_all(place);
    std::cout << trial.faults << " failed calls and deaths, " << trial.cuts << " power cuts, nothing lost\n";
    return 0;
}
