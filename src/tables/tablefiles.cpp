/*
 * Keeps a table's rows, memo texts and index in agreement through changes, purges and sudden ends.
 * Stamps in the table's header tie it to the index, and a seal ties it to its memo file; a nonzero
 * next there marks a change under way. Files are made whole under a passing name and then take the
 * place of the old ones. The order of syncs and replacements decides what is found after a power
 * failure, and finishChange() and clearUp() rely on it.
 */
#include "tables/tablefiles.h"

#include "tables/indexfile.h"
#include "tables/replacement.h"
#include "tables/text.h"

#include <algorithm>
#include <charconv>
#include <thread>
#include <utility>

namespace {

using std::filesystem::path;

constexpr std::size_t copiedAtOnce = 256u << 10;

// A file is written under this name until it is whole.
path fresh(path file)
{
    return file += "-new";
}

std::string memosName(const TableDefinition &table)
{
    return std::string(table.name) + ".fpt";
}

[[noreturn]] void refuseNamesakes(const path &first, const path &second)
{
    throw TableError(second, "también existe " + first.filename().string() + "; deje solo uno");
}

// Passes on where in the row a pointer stands and the block it names. Pointers are 10 characters
// wide; those that give 0 are left out, as there is no text to read.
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
    if (!files.table.hasMemo())
        return {};
    // Each text of a row that isn't deleted is read once as a trial. A single failure gives an
    // empty MemoFile, and purge() then keeps the old memo file, its seal and all pointers instead
    // of losing texts halfway.
    try {
        MemoFile memos = openMemos(dbf, files.table, File::Mode::Read);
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
        // Rows count from 1, so after 873 written rows the next batch starts at 874.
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
                // The new pointer is as wide as the old one, so the buffer keeps its length and
                // the offsets of further memo fields stay right.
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
      memos(table.hasMemo() ? fileNamed(folder, memosName(table)) : path()),
      index(fileNamed(folder, std::string(table.name) + ".CDX"))
{
}

void holdWhenFree(File &file, std::uint64_t byte, File::Hold hold, Progress &progress, std::string_view what)
{
    using namespace std::chrono;
    const auto asked = steady_clock::now();
    // The pauses double: 10, 20, 40 and so on to 1280 microseconds, then 2000 each time. After a
    // second of trying, waitFor() comes between the tries instead.
    for (auto pause = 10us; !file.tryHold(byte, 1, hold); pause = std::min<microseconds>(pause * 2, 2ms)) {
        if (steady_clock::now() - asked > 1s)
            progress.waitFor(what);
        else
            std::this_thread::sleep_for(pause);
    }
}

path rowsFile(const path &folder, const TableDefinition &table)
{
    const std::string name = std::string(table.name) + ".DBF";
    std::vector<path> files;
    try {
        files = filesNamed(folder, name);
    } catch (const TableError &) {
        // The folder can't be listed: opening the file will do, or tell why not.
    }
    if (files.size() > 1)
        refuseNamesakes(files[0], files[1]);
    return files.empty() ? folder / name : files[0];
}

Dbf openTable(const path &folder, const TableDefinition &table, File::Hold hold, Progress &progress)
{
    // While this waits for the lock, another process may put a new file in place of the one opened
    // here, and the lock would be on a file that has lost its name. So both checks come after the
    // lock; if one fails, the file is closed and all starts again.
    for (;;) {
        Replacement::finish(folder, progress);
        File file(rowsFile(folder, table), File::Mode::Change);
        holdWhenFree(file, useByte, hold, progress, table.name);
        if (!Replacement::unfinished(folder) && file.stillInPlace())
            return Dbf(std::move(file)); // and not another file that takes its place
    }
}

void checkLayout(const Dbf &dbf, const TableDefinition &table)
{
    if (!dbf.hasLayoutOf(table))
        throw TableError(dbf.file().path(), "la tabla no tiene los campos que el sistema espera");
}

MemoFile openMemos(const Dbf &dbf, const TableDefinition &table, File::Mode mode)
{
    const path folder = dbf.file().path().parent_path();
    const std::uint32_t seal = dbf.head().seal;
    // With a seal the usual name is tried first, which saves listing the folder. Without one the
    // listing is needed, because a second candidate must be noticed and refused.
    if (const path usual = folder / memosName(table); seal != 0 && isThere(usual))
        if (File file(usual, mode); MemoFile::knows(file, seal))
            return MemoFile(std::move(file));
    const std::vector<path> names = filesNamed(folder, memosName(table));
    if (names.empty())
        throw TableError(folder / memosName(table), ENOENT);
    File found;
    for (const path &name : names) {
        File file(name, mode);
        if (!MemoFile::knows(file, seal))
            continue;
        if (found && seal == 0) // another program's, which can't be told apart
            refuseNamesakes(found.path(), name);
        if (!found)
            found = std::move(file);
    }
    if (!found)
        throw TableError(names.front(), "los textos son de otra copia de la tabla");
    return MemoFile(std::move(found));
}

// The buffer is filled again for each batch, so `take` must copy what it wants to keep of a row.
// The number of rows is read once at the start; rows added meanwhile aren't visited.
void eachStoredRow(const Dbf &dbf, const std::function<void(std::uint32_t, std::string_view)> &take)
{
    const auto length = std::size_t(dbf.layout().recordLength);
    // Rows of 300 bytes come 262144 / 300 = 873 at a time; a row longer than the whole amount
    // still comes singly.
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

std::uint32_t beginChange(Dbf &dbf, Dbf::Head head)
{
    // The old stamp stays beside the new one until the change is finished, so that finishChange()
    // can tell on which side of the commit it broke off.
    head.next = newStamp();
    dbf.setHead(head);
    return head.next;
}

void writeRows(Dbf &dbf, const Index::Images &rows)
{
    std::string run; // of rows that stand side by side
    std::uint32_t first = 0;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (run.empty())
            first = rows[i].first;
        run += rows[i].second;
        // Rows 4, 5, 6 and 9 make two writes: one for 4 to 6, one for 9. A run also ends when it
        // reaches copiedAtOnce, which bounds the memory for long ones.
        if (i + 1 == rows.size() || rows[i + 1].first != rows[i].first + 1 || run.size() >= copiedAtOnce) {
            dbf.write(first, run);
            run.clear();
        }
    }
}

bool finishChange(Dbf &dbf, Index &index)
{
    const Index::State state = index.state();
    Dbf::Head head = dbf.head();
    const std::uint32_t begun = std::exchange(head.next, 0);
    // Say the table has stamp 7 and next 8. An index with stamp 8 was committed, and its change is
    // completed here; one with the table's own header and stamp 7 wasn't, and its images bring the
    // old rows back. With any other stamp it doesn't belong to this table, and nothing is written.
    if (state.head.stamp == 0 || (head != state.head && begun != state.head.stamp))
        return false;
    dbf.checkLength(state.head.rows);
    if (begun != 0) { // its last steps, which a power failure could undo: a memo file's name, or the commit
        syncFolder(dbf.file().path().parent_path());
        if (const path journal = journalOf(index.path()); sizeOf(journal) > 0)
            File(journal, File::Mode::Change).sync();
    }
    if (state.images) // after a power failure the header may have come further than the rows
        index.withImages([&](const Index::Images &images) { writeRows(dbf, images); });
    if (begun == 0) {
        dbf.markEnd(state.head.rows);
    } else {
        dbf.end(state.head.rows);
        // Last of all: until then next stays nonzero, and whoever comes after a crash here goes
        // through the same steps again.
        dbf.setHead(state.head);
    }
    return true;
}

void leaveWhole(Dbf &dbf, Index &index)
{
    if (index.state().images) { // a change of nothing
        Dbf::Head head = index.state().head;
        head.stamp = beginChange(dbf, head);
        // The images may be the one safe copy of some rows, so the table must be on the disk
        // before the empty change replaces them.
        dbf.file().sync();
        Index::Change change(index);
        change.note(head, {});
        change.commit();
        dbf.setHead(head);
    }
    discard(journalOf(index.path()));
}

void clearUp(const TableFiles &files, const Dbf &dbf)
{
    discard(fresh(files.rows));
    discard(fresh(files.index));
    if (!files.table.hasMemo())
        return;
    // A purge writes new files for the rows and for their texts, and the rows take their place first.
    const path folder = files.rows.parent_path(), texts = fresh(folder / memosName(files.table));
    // New texts with the seal of the present rows mean that a purge got as far as replacing the
    // rows, so its second replacement is made up for. With another seal the old rows are still in
    // place, and the new texts are dropped.
    const std::uint32_t seal = dbf.head().seal;
    if (seal != 0 && sizeOf(texts) > 0 && !std::filesystem::is_symlink(texts) &&
        MemoFile::knows(File(texts, File::Mode::Read), seal)) {
        // The new rows' name must be safe first. Otherwise a power failure could bring back the
        // old rows beside the new texts.
        syncFolder(folder);
        replaceFile(texts, folder / memosName(files.table));
    } else {
        discard(texts);
    }
    syncFolder(folder); // also for one who died before this: a new index mustn't outlast the name of the texts
}

void buildIndex(Dbf &dbf, const TableFiles &files, const Announce &announce)
{
    Dbf::Head head = dbf.head();
    // A new stamp, so that the index from before no longer matches once this header is written.
    head = {head.rows, newStamp(), head.seal};
    checkReplaceable(files.index);
    dbf.checkLength(head.rows);
    const auto eachRow = [&](const Index::TakeRow &take) {
        eachStoredRow(dbf, [&](std::uint32_t number, std::string_view row) {
            if (!deleted(row))
                take(number, row);
        });
    };
    try {
        File file(fresh(files.index), File::Mode::Create, files.rows);
        Index::build(file.path(), files.table, head, eachRow, announce);
        dbf.file().sync(); // the old index may hold the only safe images of rows
        // The journal goes by the index's name, so an old one left here would be found beside the
        // new index.
        removeFile(journalOf(files.index));
        file.takePlaceOf(files.index);
    } catch (...) {
        discard(fresh(files.index));
        throw;
    }
    // After the index is in place: if the process dies between the two, the stamps differ,
    // finishChange() returns false and the index counts as foreign.
    dbf.setHead(head); // the first change makes both safe on the disk
}

std::uint32_t memoBlock(std::string_view pointer)
{
    std::uint32_t block = 0;
    pointer = trimmed(pointer);
    // Blanks leave block at 0, and so does a number beyond 32 bits such as 9999999999, since
    // from_chars then stores nothing.
    std::from_chars(pointer.data(), pointer.data() + pointer.size(), block);
    return block;
}

std::string memoPointer(std::uint32_t block)
{
    // No text is ten blanks, not a zero. The largest block, 4294967295, has just ten digits, so
    // the subtraction can't go below 0.
    const std::string digits = block == 0 ? std::string() : std::to_string(block);
    return std::string(10 - digits.size(), ' ') + digits;
}

MemoFile memosForWriting(const Dbf &dbf, const TableDefinition &table)
{
    const path &rows = dbf.file().path();
    if (!filesNamed(rows.parent_path(), memosName(table)).empty())
        return openMemos(dbf, table, File::Mode::Change);
    // The highest block that any row names, deleted ones included. The new file is told of it, so
    // that its texts don't come to lie where an old pointer leads.
    std::uint32_t last = 0;
    eachStoredRow(dbf, [&](std::uint32_t, std::string_view row) {
        eachMemo(table, row, [&](std::size_t, std::uint32_t block) { last = std::max(last, block); });
    });
    const path file = rows.parent_path() / memosName(table);
    MemoFile memos = MemoFile::create(path(file) += "-blank", rows, dbf.head().seal, last);
    memos.file().takePlaceOf(file);
    syncFolder(rows.parent_path());
    return memos;
}

void purge(Dbf &dbf, const TableFiles &files)
{
    Dbf::Head head{.seal = dbf.head().seal};
    eachStoredRow(dbf, [&](std::uint32_t, std::string_view row) { head.rows += !deleted(row); });
    MemoFile memos = readableMemos(dbf, files);
    // Without deleted rows there is still work if the texts can be read: those that no row names
    // are left behind by copying.
    if (head.rows == dbf.head().rows && !memos)
        return;
    const path folder = files.rows.parent_path(), texts = fresh(folder / memosName(files.table));
    checkReplaceable(files.rows);
    checkReplaceable(files.index);
    dbf.file().sync(); // a power failure may leave it beside the new index, which has no images of its rows
    Dbf newRows;
    try {
        newRows = Dbf::create(fresh(files.rows), files.table, files.rows);
        // Locked before it gets the table's name, so that nobody can take hold of it between the
        // replacement and the end of the purge.
        newRows.file().tryHold(useByte, 1, File::Hold::Alone);
        MemoFile newMemos;
        if (memos) {
            for (const path &file : filesNamed(folder, memosName(files.table)))
                checkReplaceable(file);
            // Ties the new rows to the new texts. When the texts aren't copied the old seal stays,
            // and with it the old memo file.
            head.seal = MemoFile::newSeal();
            newMemos = MemoFile::create(texts, files.rows, head.seal);
        }
        copyRows(dbf, memos, newRows, newMemos);
        newRows.setHead(head);
        // The texts must be safe before the rows that point into them replace the old ones;
        // clearUp() can then find them even after a power failure.
        if (memos) {
            newMemos.file().sync();
            syncFolder(folder);
        }
        newRows.file().takePlaceOf(files.rows);
    } catch (...) {
        discard(fresh(files.rows));
        discard(texts);
        throw;
    }
    // This closes the old file and keeps the new one with its lock. The texts get their name in
    // clearUp(), by the same way as after a crash.
    dbf = std::move(newRows);
    clearUp(files, dbf);
}
