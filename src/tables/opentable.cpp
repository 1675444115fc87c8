#include "tables/opentable.h"

#include "tables/key.h"
#include "tables/text.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr std::uint64_t accessByte = useByte + 1; // held by whoever reads or changes at this moment
constexpr std::uint64_t rowBytes = useByte + 16;  // one for each row

constexpr std::size_t imagesKept = 64; // before the table itself is made safe on the disk
constexpr char otherFields[] = "la tabla no tiene los campos que el sistema espera";

std::string keyOf(const TableDefinition &table, const TagDefinition &tag, std::string_view row)
{
    std::string key;
    appendKey(key, table, tag, row);
    return key;
}

AnyRow rowOf(const TableDefinition &table, std::uint32_t number, std::string_view bytes)
{
    auto block = std::make_shared_for_overwrite<char[]>(bytes.size());
    std::memcpy(block.get(), bytes.data(), bytes.size());
    const char *start = block.get();
    return AnyRow(table, number, std::move(block), start);
}

} // namespace

// A hold on the table for this moment.
class OpenTable::Holding
{
public:
    Holding(OpenTable &table, File::Hold hold) : file_(&table.dbf_.file())
    {
        holdWhenFree(*file_, accessByte, hold, table.progress_, table.table_);
    }
    Holding(Holding &&other) noexcept : file_(std::exchange(other.file_, nullptr)) {}
    ~Holding()
    {
        if (file_ != nullptr)
            file_->letGo(accessByte, 1);
    }

private:
    File *file_;
};

OpenTable::OpenTable(const std::filesystem::path &folder, const TableDefinition &table, Progress &progress)
    : files_(folder, table), table_(table), progress_(progress)
{
    open();
}

void OpenTable::open()
{
    index_.reset();
    memos_ = {};
    held_.clear();
    while (!index_) {
        dbf_ = Dbf(files_.rows, File::Mode::Change);
        if (!dbf_.hasLayoutOf(table_))
            throw TableError(files_.rows, otherFields);
        // Who comes first has the table to himself for a moment, and puts in order what he finds.
        const bool alone = dbf_.file().tryHold(useByte, 1, File::Hold::Alone);
        if (!alone)
            holdWhenFree(dbf_.file(), useByte, File::Hold::Shared, progress_, table_);
        if (!dbf_.file().stillInPlace())
            continue; // it was purged meanwhile
        openIndex(alone);
        if (!index_)
            progress_.waitFor(table_.name); // somebody still works with another index
    }
    dbf_.file().tryHold(useByte, 1, File::Hold::Shared);
}

void OpenTable::openIndex(bool alone)
{
    const Holding held(*this, File::Hold::Alone);
    if (alone)
        clearUp(files_, dbf_);
    if (std::filesystem::exists(files_.index))
        if (auto index = std::make_unique<Index>(files_.index, table_); finishChange(dbf_, *index)) {
            index_ = std::move(index);
            return;
        }
    if (!alone)
        return;
    buildIndex(dbf_, files_, [](const TagDefinition &) {});
    index_ = std::make_unique<Index>(files_.index, table_);
}

OpenTable::~OpenTable()
{
    try {
        // When somebody else is at work here, he leaves later.
        if (index_ && dbf_.file().tryHold(accessByte, 1, File::Hold::Alone) && upToDate())
            leaveWhole(dbf_, *index_, files_);
    } catch (const std::exception &) {
        // The next user finishes it.
    }
}

bool OpenTable::upToDate()
{
    const Dbf::Head head = dbf_.head();
    const auto agrees = [&](const Index::State &state) { return state.stamp == head.stamp && state.rows == head.rows; };
    return head.stamp != 0 && !head.changing && (agrees(index_->state()) || agrees(index_->refresh()));
}

OpenTable::Holding OpenTable::still(File::Hold hold)
{
    if (!index_)
        open();
    for (;;) {
        {
            Holding held(*this, hold);
            if (upToDate())
                return held;
        }
        mend();
    }
}

void OpenTable::mend()
{
    {
        const Holding alone(*this, File::Hold::Alone);
        if (dbf_.head().changing ? finishChange(dbf_, *index_) : upToDate())
            return; // a process died in the middle of a change
    }
    open(); // somebody put another table in place
}

bool OpenTable::read(int tag, std::string &bound, std::string_view prefix, bool backward, std::size_t count, Rows &rows)
{
    const Holding held = still(File::Hold::Shared);
    const bool more = index_->read(tag, bound, prefix, backward, count, rows.numbers);
    auto block = std::make_shared_for_overwrite<char[]>(rows.numbers.size() * std::size_t(table_.recordLength));
    readRows(rows.numbers, block.get());
    rows.block = std::move(block);
    return more;
}

void OpenTable::readRows(const std::vector<std::uint32_t> &numbers, char *bytes) const
{
    if (numbers.empty())
        return;
    const auto length = std::size_t(table_.recordLength);
    const auto [first, last] = std::minmax_element(numbers.begin(), numbers.end());
    const std::size_t count = *last - *first + 1;
    if (count > numbers.size() * 4) { // far apart
        for (std::size_t i = 0; i < numbers.size(); ++i)
            dbf_.read(numbers[i], 1, bytes + i * length);
        return;
    }
    const auto all = std::make_unique_for_overwrite<char[]>(count * length);
    dbf_.read(*first, count, all.get());
    for (std::size_t i = 0; i < numbers.size(); ++i)
        std::memcpy(bytes + i * length, all.get() + (numbers[i] - *first) * length, length);
}

std::optional<AnyRow> OpenTable::again(const AnyRow &row)
{
    const std::string entry = Index::entry(table_, table_.tags[0], row.loaded(), row.number());
    std::string bound = entry;
    Rows rows;
    read(0, bound, entry, false, 1, rows);
    return rows.numbers.empty() ? std::nullopt
                                : std::optional(rowOf(table_, row.number(), {rows.block.get(), row.bytes().size()}));
}

std::string OpenTable::memo(const AnyRow &row, int field)
{
    for (const auto &[changed, text] : row.memos())
        if (changed == field)
            return text;
    const std::uint32_t block = memoBlock(row.bytes(field));
    if (block == 0)
        return {};
    if (!memos_)
        memos_ = MemoFile(files_.memos, File::Mode::Change);
    return memos_.read(block);
}

bool OpenTable::tryHoldRow(std::uint32_t number)
{
    const Holding held = still(File::Hold::Shared); // not in the middle of a change
    if (!held_.contains(number) && !dbf_.file().tryHold(rowBytes + number, 1, File::Hold::Alone))
        return false;
    ++held_[number];
    return true;
}

void OpenTable::letGoRow(std::uint32_t number)
{
    const auto held = held_.find(number);
    if (held == held_.end() || --held->second > 0)
        return;
    held_.erase(held);
    dbf_.file().letGo(rowBytes + number, 1);
}

bool OpenTable::othersHold(std::span<const Change> changes) const
{
    std::uint64_t first = UINT64_MAX, last = 0;
    for (const Change &change : changes)
        if (change.kind != Change::Kind::Insert) {
            first = std::min<std::uint64_t>(first, change.row->number());
            last = std::max<std::uint64_t>(last, change.row->number());
        }
    if (first > last || !dbf_.file().heldByAnother(rowBytes + first, last - first + 1))
        return false;
    return std::any_of(changes.begin(), changes.end(), [&](const Change &change) {
        return change.kind != Change::Kind::Insert && dbf_.file().heldByAnother(rowBytes + change.row->number(), 1);
    });
}

void OpenTable::write(std::span<Change> changes)
{
    while (!tryWrite(changes))
        progress_.waitFor(table_.name);
}

// What a group of changes has come to.
struct OpenTable::Writing
{
    Index::Change index;
    std::uint32_t rowCount;
    std::map<std::uint32_t, std::string> rows = {}; // new images by number
    bool memos = false;
};

bool OpenTable::tryWrite(std::span<Change> changes)
{
    const Holding alone = still(File::Hold::Alone);
    if (othersHold(changes))
        return false;
    const Index::State before = index_->state();
    std::map<std::uint32_t, std::string> rows;
    dbf_.setHead({before.rows, before.stamp, true});
    try {
        rows = commit(changes);
    } catch (...) {
        try {
            finishChange(dbf_, *index_); // nothing happened, unless the fault came after all was safe
        } catch (const TableError &) {
            // The mark stays, and the next user puts it in order.
        }
        throw;
    }
    // Now it counts, whatever happens: the index has the rows for whoever finds the mark.
    try {
        for (auto row = rows.begin(); row != rows.end() && row->first <= before.rows; ++row)
            dbf_.write(row->first, row->second);
        dbf_.setHead({index_->state().rows, index_->state().stamp});
    } catch (const TableError &) {
    }
    for (Change &change : changes)
        if (const auto row = rows.find(change.number); row != rows.end() && change.kind != Change::Kind::Remove)
            *change.row = rowOf(table_, row->first, row->second);
    return true;
}

std::map<std::uint32_t, std::string> OpenTable::commit(std::span<Change> changes)
{
    Index::State state = index_->state();
    Writing writing{Index::Change(*index_), state.rows};
    for (Change &change : changes)
        change.outcome = apply(change, writing);
    if (writing.rows.empty())
        return {};
    // New rows and texts take their room before anything counts: a full disk changes nothing.
    const auto added = writing.rows.upper_bound(state.rows);
    for (auto row = added; row != writing.rows.end(); ++row)
        dbf_.write(row->first, row->second);
    if (added != writing.rows.end())
        dbf_.end(writing.rowCount);
    if (writing.memos)
        memos_.file().sync();
    // Rows that are safe on the disk need no images. Nor is anything safe before the first change
    // after a rebuild: the index then says that all is, because it has no images.
    const std::size_t addedRows = writing.rowCount - state.rows, since = state.stamp - state.synced;
    const bool safe = addedRows > imagesKept || since > imagesKept || since == 0;
    if (safe) {
        dbf_.file().sync();
        writing.index.forgetImages();
        state.synced = state.stamp;
    }
    for (auto row = writing.rows.begin(); row != (safe ? added : writing.rows.end()); ++row)
        writing.index.setImage(row->first, row->second);
    state.rows = writing.rowCount;
    state.stamp += writing.rows.size();
    writing.index.commit(state);
    return std::move(writing.rows);
}

Outcome OpenTable::apply(Change &change, Writing &writing)
{
    const AnyRow &row = *change.row;
    const TagDefinition &primary = table_.tags[0];
    change.number = 0;
    std::string before, after;
    if (change.kind == Change::Kind::Insert) {
        after = row.bytes();
    } else {
        if (row.number() == 0 || row.number() > writing.rowCount)
            return Outcome::Gone;
        before = current(row.number(), writing);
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
    putMemos(row, after, writing);
    if (after == before) {
        *change.row = rowOf(table_, row.number(), before);
        return Outcome::Done;
    }
    change.number = before.empty() ? ++writing.rowCount : row.number();
    changeKeys(change.number, before, after, writing);
    writing.rows[change.number] = std::move(after);
    return Outcome::Done;
}

std::string OpenTable::current(std::uint32_t number, const Writing &writing) const
{
    if (const auto written = writing.rows.find(number); written != writing.rows.end())
        return written->second;
    std::string bytes(std::size_t(table_.recordLength), '\0');
    dbf_.read(number, 1, bytes.data());
    return bytes;
}

void OpenTable::putMemos(const AnyRow &row, std::string &bytes, Writing &writing)
{
    for (const auto &[field, text] : row.memos()) {
        if (!memos_)
            memos_ = std::filesystem::exists(files_.memos) ? MemoFile(files_.memos, File::Mode::Change)
                                                           : newMemos(dbf_, files_);
        const std::string stored = textForFile(text);
        const std::uint32_t block = stored.empty() ? 0 : memos_.append(stored);
        bytes.replace(std::size_t(table_.fields[std::size_t(field)].offset), 10, memoPointer(block));
        writing.memos = true;
    }
}

void OpenTable::changeKeys(std::uint32_t number, std::string_view before, std::string_view after, Writing &writing)
{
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
}

void OpenTable::create(const std::filesystem::path &folder, const TableDefinition &table)
{
    const TableFiles files(folder, table);
    if (table.hasMemo())
        MemoFile::create(files.memos, 0);
    Dbf dbf = Dbf::create(files.rows, table, 0);
    buildIndex(dbf, files, [](const TagDefinition &) {});
}

void OpenTable::rebuild(const std::filesystem::path &folder, const TableDefinition &table, bool withPurge,
                        Progress &progress, const Announce &announce)
{
    const TableFiles files(folder, table);
    Dbf dbf = openAlone(files, progress);
    if (!dbf.hasLayoutOf(table))
        throw TableError(files.rows, otherFields);
    clearUp(files, dbf);
    try {
        if (std::filesystem::exists(files.index))
            if (Index old(files.index, table); old.state().stamp != 0)
                finishChange(dbf, old);
    } catch (const TableError &) {
        // A damaged index has nothing to say; it is built again from the rows.
    }
    if (withPurge)
        purge(dbf, files);
    buildIndex(dbf, files, announce);
}
