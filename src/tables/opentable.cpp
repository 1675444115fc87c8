#include "tables/opentable.h"

#include "tables/key.h"
#include "tables/text.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <random>
#include <thread>

namespace {

using std::filesystem::path;

// Locked bytes lie far beyond the end of any table, where they disturb no other program.
constexpr std::uint64_t useByte = 1ull << 40;     // held by everybody who has the table open
constexpr std::uint64_t changeByte = useByte + 1; // held by whoever changes it
constexpr std::uint64_t rowBytes = useByte + 16;  // one for each row

constexpr std::size_t imagesKept = 64; // before the table itself is made safe on the disk
constexpr char newFile[] = "-new";     // ends the name of a file that is still being written

path indexPath(const path &folder, const TableDefinition &table)
{
    return fileNamed(folder, std::string(table.name) + ".CDX");
}

path memoPath(const path &folder, const TableDefinition &table)
{
    return fileNamed(folder, std::string(table.name) + ".fpt");
}

path besides(path file, const char *ending) { return file += ending; }

void removeIndex(const path &file)
{
    std::filesystem::remove(file);
    std::filesystem::remove(besides(file, "-journal"));
}

// A stamp that no other table has, nor an earlier state of this one.
std::uint64_t newStamp()
{
    static std::random_device random;
    return std::uint64_t(random() | 1u) << 32;
}

// Takes a lock, telling the user now and then for whom he waits.
void holdWhenFree(File &file, std::uint64_t byte, File::Hold hold, Progress &progress, const TableDefinition &table)
{
    using namespace std::chrono;
    auto asked = steady_clock::now();
    for (auto pause = 20us; !file.tryHold(byte, 1, hold); pause = std::min<microseconds>(pause * 2, 2ms)) {
        if (steady_clock::now() - asked > 1s) {
            progress.waitFor(table.name);
            asked = steady_clock::now();
        } else {
            std::this_thread::sleep_for(pause);
        }
    }
}

// A lock on one byte, as long as this lives.
class Holding
{
public:
    Holding(File &file, std::uint64_t byte, Progress &progress, const TableDefinition &table) : file_(file), byte_(byte)
    {
        holdWhenFree(file, byte, File::Hold::Alone, progress, table);
    }
    ~Holding() { file_.letGo(byte_, 1); }
    Holding(const Holding &) = delete;

private:
    File &file_;
    std::uint64_t byte_;
};

// Hands over all rows of a table file in the order in which they stand.
void eachStoredRow(const Dbf &dbf, const std::function<void(std::uint32_t, std::string_view)> &take)
{
    const auto length = std::size_t(dbf.layout().recordLength);
    const std::size_t atOnce = std::max<std::size_t>(1, (256u << 10) / length);
    std::string bytes(atOnce * length, '\0');
    const std::uint32_t rows = dbf.head().rows;
    for (std::uint32_t first = 1; first <= rows;) {
        const std::size_t count = std::min<std::size_t>(atOnce, rows - first + 1);
        dbf.read(first, count, bytes.data());
        for (std::size_t i = 0; i < count; ++i)
            take(first + std::uint32_t(i), std::string_view(bytes).substr(i * length, length));
        first += std::uint32_t(count);
    }
}

bool deleted(std::string_view row) { return row.front() == '*'; }

std::string keyOf(const TableDefinition &table, const TagDefinition &tag, std::string_view row)
{
    std::string key;
    appendKey(key, table, tag, row);
    return key;
}

// Where a row's text begins in the memo file; 0 when it has none.
std::uint32_t memoBlock(std::string_view pointer)
{
    std::uint32_t block = 0;
    pointer = trimmed(pointer);
    std::from_chars(pointer.data(), pointer.data() + pointer.size(), block);
    return block;
}

std::string memoPointer(std::uint32_t block)
{
    const std::string digits = std::to_string(block);
    return std::string(10 - digits.size(), ' ') + digits;
}

// A purge writes new files for the rows and for their texts. The rows take their place first; when
// the purge dies before the texts follow, they do it here.
void finishPurge(const path &folder, const TableDefinition &table, std::uint64_t stamp)
{
    const path file = memoPath(folder, table);
    const path fresh = besides(file, newFile);
    if (!std::filesystem::exists(fresh))
        return;
    if (MemoFile(fresh, File::Mode::Read).stamp() == stamp)
        File(fresh, File::Mode::Change).takePlaceOf(file);
    else
        std::filesystem::remove(fresh);
}

Dbf openFile(const path &folder, const TableDefinition &table, File::Hold hold, Progress &progress)
{
    for (;;) {
        Dbf dbf(fileNamed(folder, std::string(table.name) + ".DBF"), File::Mode::Change);
        holdWhenFree(dbf.file(), useByte, hold, progress, table);
        if (!dbf.file().stillInPlace())
            continue; // it was purged meanwhile
        if (!dbf.hasLayoutOf(table))
            throw TableError(dbf.file().path(), "la tabla no tiene los campos que el sistema espera");
        return dbf;
    }
}

// Whether an index speaks of a table that has come this far.
bool belongs(const Index::State &state, std::uint64_t stamp)
{
    return state.synced <= stamp && stamp <= state.stamp;
}

// Writes the rows that a process committed and didn't live to write.
void finishChanges(Dbf &dbf, Index &index)
{
    const Index::State state = index.state();
    Dbf::Head head = dbf.head();
    if (index.images().empty() || !belongs(state, head.stamp))
        return;
    for (const auto &[number, bytes] : index.images()) {
        dbf.write(number, bytes);
        head.rows = std::max(head.rows, number);
    }
    head.stamp = state.stamp;
    dbf.setHead(head);
}

// Writes the index file from the rows of a table that nobody is changing.
void buildIndex(Dbf &dbf, const path &file, const TableDefinition &table,
                const std::function<void(const TagDefinition &)> &announce)
{
    if (!dbf.complete())
        dbf.failIncomplete();
    const path fresh = besides(file, newFile);
    std::filesystem::remove(fresh);
    const std::uint64_t stamp = newStamp();
    try {
        Index::build(
            fresh, table, {stamp, stamp},
            [&](const Index::TakeRow &take) {
                eachStoredRow(dbf, [&](std::uint32_t number, std::string_view row) {
                    if (!deleted(row))
                        take(number, row);
                });
            },
            announce);
        dbf.file().sync();
    } catch (...) {
        std::error_code ignored;
        std::filesystem::remove(fresh, ignored);
        throw;
    }
    removeIndex(file);
    File(fresh, File::Mode::Change).takePlaceOf(file);
    dbf.setHead({dbf.head().rows, stamp});
}

// Removes the rows marked deleted, and the texts that no row has any more.
void purgeRows(Dbf &dbf, const path &folder, const TableDefinition &table)
{
    std::uint32_t kept = 0;
    eachStoredRow(dbf, [&](std::uint32_t, std::string_view row) { kept += !deleted(row); });
    if (kept == dbf.head().rows && !table.hasMemo())
        return;

    const path file = dbf.file().path();
    const std::uint64_t stamp = newStamp();
    Dbf fresh = Dbf::create(besides(file, newFile), table, stamp);
    fresh.file().tryHold(useByte, 1, File::Hold::Alone);
    MemoFile oldTexts, newTexts;
    if (table.hasMemo()) {
        const path texts = memoPath(folder, table);
        if (std::filesystem::exists(texts))
            oldTexts = MemoFile(texts, File::Mode::Read);
        newTexts = MemoFile::create(besides(texts, newFile), stamp);
    }
    std::string rows;
    std::uint32_t written = 0;
    const auto flush = [&] {
        fresh.write(written + 1, rows);
        written += std::uint32_t(rows.size() / std::size_t(table.recordLength));
        rows.clear();
    };
    eachStoredRow(dbf, [&](std::uint32_t, std::string_view row) {
        if (deleted(row))
            return;
        const std::size_t at = rows.size();
        rows += row;
        for (const FieldDefinition &field : table.fields) {
            const auto place = at + std::size_t(field.offset);
            const std::uint32_t block = field.kind == Kind::Memo ? memoBlock({rows.data() + place, 10}) : 0;
            if (block != 0)
                rows.replace(place, 10, memoPointer(newTexts.append(oldTexts.read(block))));
        }
        if (rows.size() > (256u << 10))
            flush();
    });
    flush();
    fresh.end(kept);
    fresh.setHead({kept, stamp});
    if (table.hasMemo())
        newTexts.file().sync();
    removeIndex(indexPath(folder, table));
    fresh.file().takePlaceOf(file);
    if (table.hasMemo())
        finishPurge(folder, table, stamp);
    dbf = std::move(fresh);
}

} // namespace

OpenTable::OpenTable(const path &folder, const TableDefinition &table, Progress &progress)
    : folder_(folder), table_(table), progress_(progress), dbf_(openFile(folder, table, File::Hold::Shared, progress))
{
    openIndex();
}

OpenTable::~OpenTable()
{
    // Leave the table complete, so that it can be copied and its copy be put back.
    try {
        const Holding change(dbf_.file(), changeByte, Progress::silent(), table_);
        if (index_ && !index_->images().empty()) {
            dbf_.file().sync();
            Index::Change done(*index_);
            Index::State state = index_->state();
            if (state.stamp != dbf_.head().stamp)
                return;
            done.forgetImages();
            state.synced = state.stamp;
            done.setState(state);
            done.commit();
        }
    } catch (const std::exception &) {
        // The images stay in the index, and the next opening finishes with them.
    }
}

void OpenTable::openIndex()
{
    const Holding change(dbf_.file(), changeByte, progress_, table_);
    if (table_.hasMemo())
        finishPurge(folder_, table_, dbf_.head().stamp);
    const path file = indexPath(folder_, table_);
    if (std::filesystem::exists(file)) {
        index_ = std::make_unique<Index>(file, table_);
        if (index_->current()) {
            finishChanges(dbf_, *index_);
            if (dbf_.head().stamp == index_->state().stamp) {
                if (!dbf_.complete())
                    dbf_.failIncomplete();
                dbf_.end(dbf_.head().rows);
                return;
            }
        }
        index_.reset();
    }
    buildIndex(dbf_, file, table_, [](const TagDefinition &) {});
    index_ = std::make_unique<Index>(file, table_);
}

bool OpenTable::read(int tag, std::string &bound, std::string_view prefix, bool backward, std::size_t count, Rows &rows)
{
    const auto length = std::size_t(table_.recordLength);
    rows.numbers.clear();
    return index_->read(tag, bound, prefix, backward, count,
                        [&](const std::vector<std::uint32_t> &numbers, const Index::Images &images) {
                            auto block = std::make_shared<char[]>(numbers.size() * length);
                            for (std::size_t i = 0; i < numbers.size();) {
                                std::size_t next = i + 1;
                                while (next < numbers.size() && numbers[next] == numbers[next - 1] + 1)
                                    ++next;
                                dbf_.read(numbers[i], next - i, block.get() + i * length);
                                i = next;
                            }
                            if (!images.empty())
                                for (std::size_t i = 0; i < numbers.size(); ++i)
                                    if (const auto image = images.find(numbers[i]); image != images.end())
                                        std::memcpy(block.get() + i * length, image->second.data(), length);
                            rows.numbers = numbers;
                            rows.block = std::move(block);
                        });
}

std::optional<AnyRow> OpenTable::again(const AnyRow &row)
{
    const std::string key = keyOf(table_, table_.tags[0], row.loaded());
    std::string bound = key;
    for (Rows rows; read(0, bound, key, false, 4, rows) || !rows.numbers.empty();) {
        const auto at = std::find(rows.numbers.begin(), rows.numbers.end(), row.number()) - rows.numbers.begin();
        if (at < std::ptrdiff_t(rows.numbers.size()))
            return AnyRow(table_, row.number(), rows.block, rows.block.get() + at * table_.recordLength);
        if (rows.numbers.size() < 4)
            break;
    }
    return std::nullopt;
}

void OpenTable::openMemos()
{
    if (memosOpen_)
        return;
    const path file = memoPath(folder_, table_);
    memos_ = std::filesystem::exists(file) ? MemoFile(file, File::Mode::Change)
                                           : MemoFile::create(file, dbf_.head().stamp);
    memosOpen_ = true;
}

std::string OpenTable::memo(const AnyRow &row, int field)
{
    for (const auto &[changed, text] : row.memos())
        if (changed == field)
            return text;
    const std::uint32_t block = memoBlock(row.bytes(field));
    if (block == 0)
        return {};
    openMemos();
    return memos_.read(block);
}

std::string OpenTable::current(std::uint32_t number, const Index::Images &images) const
{
    if (const auto image = images.find(number); image != images.end())
        return image->second;
    std::string bytes(std::size_t(table_.recordLength), '\0');
    dbf_.read(number, 1, bytes.data());
    return bytes;
}

bool OpenTable::tryHoldRow(std::uint32_t number)
{
    if (held_.contains(number) || dbf_.file().tryHold(rowBytes + number, 1, File::Hold::Alone)) {
        ++held_[number];
        return true;
    }
    return false;
}

void OpenTable::letGoRow(std::uint32_t number)
{
    const auto held = held_.find(number);
    if (held == held_.end() || --held->second > 0)
        return;
    held_.erase(held);
    dbf_.file().letGo(rowBytes + number, 1);
}

// The rows that a group changes, held until it is done. Everybody takes them in the same order,
// and before the lock on changes, so that no two users wait for each other.
class OpenTable::HeldRows
{
public:
    HeldRows(OpenTable &table, std::span<const Change> changes) : table_(table)
    {
        std::vector<std::uint32_t> wanted;
        for (const Change &change : changes)
            if (change.kind != Change::Kind::Insert)
                wanted.push_back(change.row->number());
        std::sort(wanted.begin(), wanted.end());
        for (std::uint32_t number : wanted) {
            while (!table.tryHoldRow(number))
                table.progress_.waitFor(table.table_.name);
            held_.push_back(number);
        }
    }
    ~HeldRows()
    {
        for (std::uint32_t number : held_)
            table_.letGoRow(number);
    }
    HeldRows(const HeldRows &) = delete;

private:
    OpenTable &table_;
    std::vector<std::uint32_t> held_;
};

void OpenTable::write(std::span<Change> changes)
{
    const HeldRows rows(*this, changes);
    for (int tries = 0; tries < 3; ++tries) {
        {
            const Holding change(dbf_.file(), changeByte, progress_, table_);
            const Index::State state = index_->state();
            if (dbf_.head().stamp != state.stamp)
                finishChanges(dbf_, *index_);
            if (dbf_.head().stamp == state.stamp) {
                writeHeld(changes, state);
                return;
            }
        }
        index_.reset(); // somebody put another table or index in place
        openIndex();
    }
    throw TableError(indexPath(folder_, table_), "el índice no corresponde a la tabla; reconstruya los índices");
}

void OpenTable::writeHeld(std::span<Change> changes, Index::State state)
{
    Index::Change index(*index_);
    Index::Images images = index_->images();
    if (images.size() >= imagesKept) {
        dbf_.file().sync();
        index.forgetImages();
        images.clear();
        state.synced = state.stamp;
    }
    const std::uint32_t rowsBefore = dbf_.head().rows;
    Writing writing{index, images, {}, rowsBefore};
    for (Change &change : changes)
        change.outcome = apply(change, writing);
    if (writing.rows.empty())
        return;

    ++state.stamp;
    index.setState(state);
    for (const auto &[number, bytes] : writing.rows)
        index.setImage(number, bytes);
    // New rows take their room before anything counts: a full disk changes nothing.
    try {
        for (auto row = writing.rows.upper_bound(rowsBefore); row != writing.rows.end(); ++row)
            dbf_.write(row->first, row->second);
        if (writing.rowCount > rowsBefore)
            dbf_.end(writing.rowCount);
        index.commit();
    } catch (...) {
        if (writing.rowCount > rowsBefore)
            dbf_.end(rowsBefore);
        throw;
    }
    for (auto row = writing.rows.begin(); row != writing.rows.end() && row->first <= rowsBefore; ++row)
        dbf_.write(row->first, row->second);
    dbf_.setHead({writing.rowCount, state.stamp});

    for (Change &change : changes) {
        const auto row = writing.rows.find(change.kind == Change::Kind::Insert ? change.number : change.row->number());
        if (change.outcome != Outcome::Done || change.kind == Change::Kind::Remove || row == writing.rows.end())
            continue;
        std::shared_ptr<char[]> block = std::make_shared<char[]>(row->second.size());
        std::memcpy(block.get(), row->second.data(), row->second.size());
        const char *bytes = block.get();
        *change.row = AnyRow(table_, row->first, std::move(block), bytes);
    }
}

Outcome OpenTable::apply(Change &change, Writing &writing)
{
    const AnyRow &row = *change.row;
    const TagDefinition &primary = table_.tags[0];
    std::string before, after;
    if (change.kind == Change::Kind::Insert) {
        after = row.bytes();
    } else {
        const auto written = writing.rows.find(row.number());
        before = written != writing.rows.end() ? written->second : current(row.number(), writing.images);
        if (deleted(before) || keyOf(table_, primary, before) != keyOf(table_, primary, row.loaded()))
            return Outcome::Gone;
        after = before;
        if (change.kind == Change::Kind::Remove)
            after.front() = '*';
        else // only what this user changed; another may have changed the rest
            for (int i = 0; i < int(table_.fields.size()); ++i)
                if (row.changed(i))
                    after.replace(std::size_t(table_.fields[std::size_t(i)].offset), row.bytes(i).size(), row.bytes(i));
    }

    const std::string key = deleted(after) ? std::string() : keyOf(table_, primary, after);
    if (!key.empty() && (before.empty() || key != keyOf(table_, primary, before)) && writing.index.has(0, key))
        return Outcome::Exists;
    for (const auto &[field, text] : row.memos()) {
        openMemos();
        const std::string bytes = textForFile(text);
        const std::uint32_t block = bytes.empty() ? 0 : memos_.append(bytes);
        after.replace(std::size_t(table_.fields[std::size_t(field)].offset), 10, memoPointer(block));
    }
    if (after == before)
        return Outcome::Done;

    const std::uint32_t number = before.empty() ? ++writing.rowCount : row.number();
    for (int tag = 0; tag < int(table_.tags.size()); ++tag) {
        const TagDefinition &definition = table_.tags[std::size_t(tag)];
        const std::string oldKey = before.empty() ? std::string() : keyOf(table_, definition, before);
        const std::string newKey = deleted(after) ? std::string() : keyOf(table_, definition, after);
        if (oldKey == newKey)
            continue;
        if (!oldKey.empty())
            writing.index.remove(tag, oldKey, number);
        if (!newKey.empty())
            writing.index.add(tag, newKey, number);
    }
    writing.rows[number] = std::move(after);
    change.number = number;
    return Outcome::Done;
}

void OpenTable::create(const path &folder, const TableDefinition &table)
{
    const path file = fileNamed(folder, std::string(table.name) + ".DBF");
    removeIndex(indexPath(folder, table));
    if (table.hasMemo())
        MemoFile::create(memoPath(folder, table), 0);
    Dbf dbf = Dbf::create(file, table, 0);
    buildIndex(dbf, indexPath(folder, table), table, [](const TagDefinition &) {});
}

void OpenTable::rebuild(const path &folder, const TableDefinition &table, bool purge, Progress &progress,
                        const std::function<void(const TagDefinition &)> &announce)
{
    Dbf dbf = openFile(folder, table, File::Hold::Alone, progress);
    if (table.hasMemo())
        finishPurge(folder, table, dbf.head().stamp);
    const path file = indexPath(folder, table);
    try {
        if (std::filesystem::exists(file))
            if (Index old(file, table); old.current())
                finishChanges(dbf, old);
    } catch (const TableError &) {
        // A damaged index has nothing to say; it is built again from the rows.
    }
    if (!dbf.complete())
        dbf.failIncomplete();
    if (purge)
        purgeRows(dbf, folder, table);
    buildIndex(dbf, file, table, announce);
}
