/*
 * Gathers new files in a side folder, checks and indexes the tables among them, and then swaps
 * them into the working folder. commit() renames the side folder to one fixed name; from then on
 * moveIn() carries its files over, and finish(), in whatever process, takes up moves that were cut
 * short. An owner file in the side folder, locked by the process at work there, tells running work
 * from remains. Its removal marks the end of the moves, so the order of steps in commit() and
 * moveIn() matters.
 */
#include "tables/replacement.h"

#include "tables/indexfile.h"
#include "tables/tables.h"
#include "tables/text.h"
#include "tables/wholefile.h"

#include <algorithm>

namespace {

using std::filesystem::path;

constexpr char asideName[] = "tables-aside-"; // and some letters
constexpr char comingName[] = "tables-coming";
constexpr char ownerName[] = "owner"; // an empty file in both, held by whoever works there

std::string rowsName(const TableDefinition &table)
{
    return std::string(table.name) + ".DBF";
}

// Nothing when somebody else has just removed it.
template <class Open> auto unlessGone(const Open &open) -> std::optional<decltype(open())>
{
    try {
        return open();
    } catch (const TableError &error) {
        // Only ENOENT counts as gone; other failures go on to the caller.
        if (error.systemError != ENOENT)
            throw;
        return std::nullopt;
    }
}

std::optional<File> ownerOf(const Folder &folder)
{
    return unlessGone([&] { return File(folder / ownerName, File::Mode::Change); });
}

// A swap that was cut short is completed first, so that the new one starts from settled files.
Folder makeAside(const path &folder, Progress &progress)
{
    Replacement::finish(folder, progress);
    Replacement::clearUp(folder);
    return Folder::make(folder / asideName);
}

// The files in the folder that those in `from` replace.
std::vector<path> replacedBy(const path &from, const path &folder)
{
    // Each incoming file stands for two names, its own and its journal's, and both sides are
    // compared in capitals: an incoming BALANCE.DBF also matches an old balance.dbf.
    std::vector<std::string> names;
    for (const path &file : filesIn(from))
        if (file.filename() != ownerName)
            names.insert(names.end(),
                         {capitals(file.filename().native()), capitals(journalOf(file.filename()).native())});
    std::vector<path> files = filesIn(folder);
    std::erase_if(files,
                  [&](const path &file) { return std::ranges::count(names, capitals(file.filename().native())) == 0; });
    return files;
}

void moveIn(const Folder &coming, const path &folder)
{
    // The rename of the side folder must be on the disk before the first old file goes. If this
    // runs again after a crash, files that were already moved have left `coming`, so their names
    // match nothing here and they stay untouched.
    syncFolder(folder);
    for (const path &old : replacedBy(coming.path(), folder))
        if (!isThere(coming / old.filename())) // another letter case, or the journal of an old index
            removeFile(old);
    for (const path &file : filesIn(coming.path()))
        if (file.filename() != ownerName)
            moveFile(file, folder / file.filename());
    // The moves must be on the disk before the owner file goes: without that file unfinished() is
    // false, and nobody would look for files left behind.
    syncFolder(folder);
    removeFile(coming / ownerName);
    discard(folder / comingName);
}

// Blank passes for every kind. checkTable() skips Text fields, so what is left at the end is a
// memo's block number; its text is read only as a test and then dropped.
bool readable(Kind kind, std::string_view bytes, const MemoFile &memos)
{
    const std::string_view value = trimmed(bytes);
    if (value.empty())
        return true;
    if (kind == Kind::Number)
        return Decimal::parse(value).has_value();
    if (kind == Kind::Day)
        return Date::parse(value).has_value();
    memos.read(memoBlock(value));
    return value.find_first_not_of("0123456789") == value.npos;
}

void checkTable(const path &folder, const TableDefinition &table, Progress &progress)
{
    const Dbf dbf(folder / rowsName(table), File::Mode::Read);
    checkLayout(dbf, table);
    const MemoFile memos = table.hasMemo() ? openMemos(dbf, table, File::Mode::Read) : MemoFile();
    std::string sound(std::size_t(table.recordLength), ' '); // the row before: most values repeat, and are read once
    eachStoredRow(dbf, [&](std::uint32_t number, std::string_view row) {
        progress.step();
        if (deleted(row))
            return;
        const auto refuse = [&](const std::string &what) {
            throw TableError(dbf.file().path(), "la fila " + std::to_string(number) + what);
        };
        // The first byte is the row's mark; deleted rows have left above, so only a blank is valid
        // here.
        if (row.front() != ' ')
            refuse(" está dañada");
        for (const FieldDefinition &field : table.fields) {
            const auto at = std::size_t(field.offset), width = std::size_t(field.width);
            if (field.kind != Kind::Text && row.substr(at, width) != std::string_view(sound).substr(at, width) &&
                !readable(field.kind, row.substr(at, width), memos))
                refuse(" tiene un valor ilegible en " + capitals(field.name));
        }
        // Only rows that passed get here, so a value equal to the one above it needs no second
        // look: the same date in three rows running is parsed once. The first row is compared with
        // blanks, which are readable too.
        sound = row;
    });
}

} // namespace

// The members are set in the order of their declaration, so makeAside() must use folder_; the
// parameter has been moved from by then.
Replacement::Replacement(path folder, Progress &progress)
    : folder_(std::move(folder)), progress_(progress), aside_(makeAside(folder_, progress))
{
    try {
        owner_ = File(aside_ / ownerName, File::Mode::Create, modelFor(folder_, ownerName));
        owner_.tryHold(0, 1, File::Hold::Alone);
    } catch (...) {
        // The destructor doesn't run for an object whose constructor throws, so the folder is
        // removed here.
        aside_.discard();
        throw;
    }
}

Replacement::~Replacement()
{
    aside_.discard();
}

void Replacement::add(std::string_view name, const File &from)
{
    File file(aside_ / fileNameOf(name), File::Mode::Create, modelFor(folder_, fileNameOf(name)));
    file.copyFrom(from);
    file.beginSync();
}

// Goes by the files that lie there, not by the calls of add().
std::vector<const TableDefinition *> Replacement::tablesAside() const
{
    std::vector<const TableDefinition *> tables;
    for (const TableDefinition &table : catalogue)
        if (isThere(aside_ / rowsName(table)))
            tables.push_back(&table);
    return tables;
}

// Every table is checked before the first is purged. A cancelled or failed run leaves checked_
// false, so commit() would check again from the start.
void Replacement::check()
{
    const auto tables = tablesAside();
    for (const TableDefinition *table : tables)
        checkTable(aside(), *table, progress_);
    for (const TableDefinition *table : tables) {
        progress_.step();
        rebuildIndex(aside(), *table, true, progress_);
    }
    checked_ = true;
}

// All at once or none: holding some while waiting for others would stop the very user who is waited for.
std::vector<File> Replacement::holdOldTables() const
{
    const auto tables = tablesAside();
    for (;;) {
        finish(folder_, progress_);
        std::vector<File> held;
        const auto busy = std::ranges::find_if(tables, [&](const TableDefinition *table) {
            const path old = fileNamed(folder_, rowsName(*table));
            if (!isThere(old) || is_symlink(old))
                return false; // nobody can have it open
            File &file = held.emplace_back(old, File::Mode::Change);
            // The file may have been replaced between opening and locking it. A lock on the
            // replaced one protects nothing, so that counts as busy and the next round opens the
            // file anew.
            return !file.tryHold(useByte, 1, File::Hold::Alone) || !file.stillInPlace();
        });
        // Another process may have renamed its folder after finish() looked. Then the locks are
        // dropped and the loop goes straight back to finish(), without a wait.
        if (busy == tables.end() && !unfinished(folder_))
            return held;
        held.clear();
        if (busy != tables.end())
            progress_.waitFor((*busy)->name);
    }
}

void Replacement::commit()
{
    if (!checked_)
        check();
    Tables::closeAll();
    // Contents first, then the folder's entries, and only later the rename: otherwise a power
    // failure could leave a renamed folder with incomplete files.
    for (const path &file : filesIn(aside()))
        File(file, File::Mode::Change).sync();
    syncFolder(aside());
    // Not used by name again, but its locks last until commit() returns, and so through all the
    // moves.
    const std::vector<File> held = holdOldTables();
    // Must come before the rename, while an exception still leaves the old tables as they were.
    for (const path &old : replacedBy(aside(), folder_))
        checkReplaceable(old);
    // A crash before this line leaves the old tables in force; after it, finish() completes the
    // new ones.
    aside_.moveTo(folder_ / comingName);
    try {
        moveIn(aside_, folder_);
    } catch (const TableError &error) {
        throw TableError(error, "\nLas tablas se terminarán de reemplazar cuando se vuelvan a usar");
    }
}

bool Replacement::unfinished(const path &folder)
{
    return isFolder(folder / comingName) && isThere(folder / comingName / ownerName);
}

void Replacement::finish(const path &folder, Progress &progress)
{
    while (unfinished(folder)) {
        // The folder or its owner file can vanish after unfinished() saw them, when another
        // process ends its moves; the loop then simply looks again.
        const auto coming = unlessGone([&] { return Folder(folder / comingName); });
        auto owner = coming ? ownerOf(*coming) : std::nullopt;
        if (!owner)
            continue;
        holdWhenFree(*owner, 0, File::Hold::Alone, progress, comingName);
        // Whoever held the lock may have finished during the wait and removed the owner file. Then
        // nothing is left to move.
        if (owner->stillInPlace())
            moveIn(*coming, folder);
    }
}

void Replacement::clearUp(const path &folder)
{
    try {
        for (const path &name : filesIn(folder)) {
            if (!name.filename().native().starts_with(asideName) || !isFolder(name))
                continue;
            const Folder aside(name);
            // A folder with no owner file, or with one that can be locked at once, is taken for
            // abandoned. The lock is only tried, so a running replacement is passed over without
            // waiting.
            if (auto owner = ownerOf(aside); !owner || owner->tryHold(0, 1, File::Hold::Alone))
                aside.discard();
        }
    } catch (const TableError &) {
        // It only takes room.
    }
}
