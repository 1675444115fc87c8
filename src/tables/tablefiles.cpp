#include "tables/tablefiles.h"

#include "tables/text.h"

#include <algorithm>
#include <charconv>
#include <random>
#include <thread>

namespace {

using std::filesystem::path;

constexpr char journal[] = "-journal"; // SQLite's, while it writes
constexpr std::size_t copiedAtOnce = 256u << 10;

path besides(path file, const char *ending)
{
    return file += ending;
}

// A file is written under this name until it is whole.
path fresh(const path &file)
{
    return besides(file, "-new");
}

void removeIndex(const path &file)
{
    std::filesystem::remove(file);
    std::filesystem::remove(besides(file, journal));
}

// A stamp that no other table has, nor an earlier state of this one.
std::uint64_t newStamp()
{
    static std::random_device random;
    return std::uint64_t(random() | 1u) << 32;
}

template <class Take> void eachMemo(const TableDefinition &table, std::string_view row, const Take &take)
{
    for (const FieldDefinition &field : table.fields)
        if (field.kind == Kind::Memo)
            if (const std::uint32_t block = memoBlock(row.substr(std::size_t(field.offset), 10)); block != 0)
                take(std::size_t(field.offset), block);
}

// The old texts, when there are any and all can be read. Otherwise they stay as they are.
MemoFile readableMemos(const Dbf &dbf, const TableFiles &files)
{
    if (!files.table.hasMemo() || !std::filesystem::exists(files.memos))
        return {};
    try {
        MemoFile memos(files.memos, File::Mode::Read);
        eachStoredRow(dbf, [&](std::uint32_t, std::string_view row) {
            if (!deleted(row))
                eachMemo(files.table, row, [&](std::size_t, std::uint32_t block) { memos.read(block); });
        });
        return memos;
    } catch (const TableError &) {
        return {};
    }
}

// Copies the rows that aren't deleted, and their texts if there is a file for them.
void copyRows(const Dbf &from, const MemoFile &memos, Dbf &to, MemoFile &newMemos)
{
    const auto length = std::size_t(from.layout().recordLength);
    std::string bytes;
    std::uint32_t written = 0;
    const auto write = [&] {
        to.write(written + 1, bytes);
        written += std::uint32_t(bytes.size() / length);
        bytes.clear();
    };
    eachStoredRow(from, [&](std::uint32_t, std::string_view row) {
        if (deleted(row))
            return;
        const std::size_t at = bytes.size();
        bytes += row;
        if (memos)
            eachMemo(from.layout(), row, [&](std::size_t offset, std::uint32_t block) {
                bytes.replace(at + offset, 10, memoPointer(newMemos.append(memos.read(block))));
            });
        if (bytes.size() >= copiedAtOnce)
            write();
    });
    write();
    to.end(written);
}

} // namespace

TableFiles::TableFiles(const path &folder, const TableDefinition &definition)
    : table(definition), rows(fileNamed(folder, std::string(table.name) + ".DBF")),
      memos(table.hasMemo() ? fileNamed(folder, std::string(table.name) + ".fpt") : path()),
      index(fileNamed(folder, std::string(table.name) + ".CDX"))
{
}

void holdWhenFree(File &file, std::uint64_t byte, File::Hold hold, Progress &progress, const TableDefinition &table)
{
    using namespace std::chrono;
    const auto asked = steady_clock::now();
    for (auto pause = 10us; !file.tryHold(byte, 1, hold); pause = std::min<microseconds>(pause * 2, 2ms)) {
        if (steady_clock::now() - asked > 1s)
            progress.waitFor(table.name);
        else
            std::this_thread::sleep_for(pause);
    }
}

Dbf openAlone(const TableFiles &files, Progress &progress)
{
    for (;;) {
        Dbf dbf(files.rows, File::Mode::Change);
        holdWhenFree(dbf.file(), useByte, File::Hold::Alone, progress, files.table);
        if (dbf.file().stillInPlace())
            return dbf; // and not another file that took its place meanwhile
    }
}

void eachStoredRow(const Dbf &dbf, const std::function<void(std::uint32_t, std::string_view)> &take)
{
    const auto length = std::size_t(dbf.layout().recordLength);
    const std::size_t atOnce = std::max<std::size_t>(1, copiedAtOnce / length);
    std::string bytes(atOnce * length, '\0');
    const std::uint32_t rows = dbf.head().rows;
    for (std::uint32_t done = 0; done < rows;) {
        const std::size_t count = std::min<std::size_t>(atOnce, rows - done);
        dbf.read(done + 1, count, bytes.data());
        for (std::size_t i = 0; i < count; ++i)
            take(++done, std::string_view(bytes).substr(i * length, length));
    }
}

bool finishChange(Dbf &dbf, Index &index)
{
    const Index::State state = index.refresh();
    const Dbf::Head head = dbf.head();
    const bool come = head.stamp == state.stamp;
    if (state.stamp == 0 || head.stamp < state.synced || head.stamp > state.stamp || (come && head.rows != state.rows))
        return false;
    std::vector<std::uint32_t> images;
    index.eachImage([&](std::uint32_t row, std::string_view) { images.push_back(row); });
    // After a power failure the last rows may be missing from the file; the index has them then.
    std::uint32_t needed = state.rows;
    for (; !images.empty() && images.back() == needed; images.pop_back())
        --needed;
    dbf.checkLength(needed);
    if (come && !head.changing && state.synced == state.stamp)
        return true;
    index.eachImage([&](std::uint32_t row, std::string_view bytes) { dbf.write(row, bytes); });
    dbf.end(state.rows);
    dbf.setHead({state.rows, state.stamp});
    return true;
}

void leaveWhole(Dbf &dbf, Index &index, const TableFiles &files)
{
    bool images = false;
    index.eachImage([&](std::uint32_t, std::string_view) { images = true; });
    if (!images)
        return;
    Index::State state = index.state();
    dbf.setHead({state.rows, state.stamp, true});
    dbf.file().sync();
    Index::Change change(index);
    change.forgetImages();
    state.synced = state.stamp++;
    change.commit(state);
    std::filesystem::remove(besides(files.index, journal));
    dbf.setHead({state.rows, state.stamp});
}

void clearUp(const TableFiles &files, const Dbf &dbf)
{
    std::filesystem::remove(fresh(files.rows));
    std::filesystem::remove(fresh(files.index));
    if (!files.table.hasMemo() || !std::filesystem::exists(fresh(files.memos)))
        return;
    // A purge writes new files for the rows and for their texts, and the rows take their place first.
    if (MemoFile::stampOf(fresh(files.memos)) != dbf.head().stamp) {
        std::filesystem::remove(fresh(files.memos));
        return;
    }
    File(fresh(files.memos), File::Mode::Change).takePlaceOf(files.memos);
    syncFolder(files.rows.parent_path());
}

void buildIndex(Dbf &dbf, const TableFiles &files, const Announce &announce)
{
    const Dbf::Head head{dbf.head().rows, newStamp()};
    dbf.checkLength(head.rows);
    const auto eachRow = [&](const Index::TakeRow &take) {
        eachStoredRow(dbf, [&](std::uint32_t number, std::string_view row) {
            if (!deleted(row))
                take(number, row);
        });
    };
    const path file = fresh(files.index);
    try {
        std::filesystem::remove(file);
        Index::build(file, files.table, {head.rows, head.stamp, head.stamp}, eachRow, announce);
        dbf.setHead(head); // the first change makes it safe on the disk
        removeIndex(files.index);
        File(file, File::Mode::Change).takePlaceOf(files.index);
    } catch (...) {
        std::error_code ignored;
        std::filesystem::remove(file, ignored);
        throw;
    }
}

std::uint32_t memoBlock(std::string_view pointer)
{
    std::uint32_t block = 0;
    pointer = trimmed(pointer);
    std::from_chars(pointer.data(), pointer.data() + pointer.size(), block);
    return block;
}

std::string memoPointer(std::uint32_t block)
{
    const std::string digits = block == 0 ? std::string() : std::to_string(block);
    return std::string(10 - digits.size(), ' ') + digits;
}

MemoFile newMemos(const Dbf &dbf, const TableFiles &files)
{
    std::uint32_t last = 0;
    eachStoredRow(dbf, [&](std::uint32_t, std::string_view row) {
        eachMemo(files.table, row, [&](std::size_t, std::uint32_t block) { last = std::max(last, block); });
    });
    return MemoFile::create(files.memos, 0, last);
}

void purge(Dbf &dbf, const TableFiles &files)
{
    std::uint32_t kept = 0;
    eachStoredRow(dbf, [&](std::uint32_t, std::string_view row) { kept += !deleted(row); });
    const MemoFile memos = readableMemos(dbf, files);
    if (kept == dbf.head().rows && !memos)
        return;
    Dbf newRows;
    MemoFile newMemos;
    try {
        const std::uint64_t stamp = newStamp();
        newRows = Dbf::create(fresh(files.rows), files.table, stamp);
        newRows.file().tryHold(useByte, 1, File::Hold::Alone);
        if (memos)
            newMemos = MemoFile::create(fresh(files.memos), stamp);
        copyRows(dbf, memos, newRows, newMemos);
        newRows.setHead({kept, stamp});
        if (memos)
            newMemos.file().sync();
    } catch (...) {
        std::error_code ignored;
        std::filesystem::remove(fresh(files.rows), ignored);
        std::filesystem::remove(fresh(files.memos), ignored);
        throw;
    }
    removeIndex(files.index);
    newRows.file().takePlaceOf(files.rows); // clearUp() goes on from here
    syncFolder(files.rows.parent_path());
    if (memos) {
        newMemos.file().takePlaceOf(files.memos);
        syncFolder(files.rows.parent_path());
    }
    dbf = std::move(newRows);
}
