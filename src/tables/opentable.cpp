/*
 * Reads and changes a table together with its index while others use both. The methods of an open
 * table first get hold of the access byte, mostly through still(), which calls open() when
 * something must be put in order. Reading takes entries from the index and holds them against
 * their rows; when they disagree, the index is built anew. A change passes through Writing:
 * prepare() marks the header and gathers rows and keys, the commit of the index makes them count,
 * and only then are old rows written over. After a fault, finishChange() settles which side of the
 * commit holds.
 */
#include "tables/opentable.h"

#include "tables/key.h"
#include "tables/text.h"

#include <algorithm>
#include <cstring>
#include <deque>

namespace {

constexpr std::uint64_t accessByte = useByte + 1; // held by whoever reads or changes at this moment
// Row 5, for instance, has the byte at useByte + 21.
constexpr std::uint64_t rowBytes = useByte + 16;  // one for each row

std::string keyOf(const TableDefinition &table, const TagDefinition &tag, std::string_view row)
{
    std::string key;
    appendKey(key, table, tag, row);
    return key;
}

// Copies the bytes, since those handed over may lie in a buffer that soon changes. `start` is
// taken beforehand because the block is moved away in the call below.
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
    Holding() = default;
    // Takes over a hold that tryHold() has got already.
    explicit Holding(File &held) : file_(&held) {}
    Holding(OpenTable &table, File::Hold hold) : file_(&table.dbf_.file())
    {
        holdWhenFree(*file_, accessByte, hold, table.progress_, table.table_.name);
    }
    // The other one is left empty, so that the byte is let go once.
    Holding(Holding &&other) noexcept : file_(std::exchange(other.file_, nullptr)) {}
    explicit operator bool() const { return file_ != nullptr; }
    ~Holding()
    {
        if (file_ != nullptr)
            file_->letGo(accessByte, 1);
    }
    // The byte stays held when this object goes; goOn() lets go of it later.
    void keep() { file_ = nullptr; }

private:
    File *file_ = nullptr;
};

OpenTable::OpenTable(const std::filesystem::path &folder, const TableDefinition &table, Progress &progress)
    : folder_(folder), table_(table), progress_(progress)
{
    open();
}

// Puts in order what it finds: what a dead process left, or another table in the place of this one.
void OpenTable::open(Indexing indexing)
{
    // Should anything below throw, index_ stays empty, and still() comes here again.
    index_.reset();
    // The holds on rows belong to the file that was opened before. With another in its place they
    // mean nothing, so their counts go too.
    if (!dbf_.file() || !dbf_.file().stillInPlace()) {
        held_.clear();
        dbf_ = {};
        dbf_ = openTable(folder_, table_, File::Hold::Shared, progress_);
    }
    // From here on nobody else is in the middle of a change, so a mark in the header comes from
    // one that broke off.
    const Holding alone(*this, File::Hold::Alone);
    dbf_.readHeader();
    checkLayout(dbf_, table_);
    const TableFiles files(folder_, table_);
    if (isThere(files.index)) {
        auto index = std::make_unique<Index>(files.index, table_);
        // finishChange() comes first even when the index is to be built anew: it may hold
        // committed rows that the table lacks, and these would go with it.
        if (finishChange(dbf_, *index) && indexing == Indexing::IfNeeded) {
            index_ = std::move(index);
            return;
        }
    }
    clearUp(files, dbf_);
    buildIndex(dbf_, files, [](const TagDefinition &) {});
    index_ = std::make_unique<Index>(files.index, table_);
}

OpenTable::~OpenTable()
{
    try {
        // When somebody else is at work here, he leaves later.
        if (index_ && dbf_.file().tryHold(accessByte, 1, File::Hold::Alone) && upToDate() && index_->stillInPlace())
            leaveWhole(dbf_, *index_);
    } catch (const std::exception &) {
        // The next user finishes it.
    }
}

// Compares with what this user remembers first, and refreshes the index only when that differs, as
// it does after somebody else's change. Needs index_, and a hold on the access byte if the answer
// is to last.
bool OpenTable::upToDate()
{
    const Dbf::Head head = dbf_.head();
    return head.stamp != 0 && head.next == 0 && dbf_.file().stillInPlace() &&
           (head == index_->state().head || head == index_->refresh().head);
}

OpenTable::Holding OpenTable::still(File::Hold hold)
{
    if (snapshots_ > 0 && hold == File::Hold::Alone)
        throw std::logic_error("Error interno: " + std::string(table_.name) + " no puede cambiar mientras se copia");
    // The shared hold of standStill() is still there. An empty Holding lets go of nothing when it
    // ends.
    if (snapshots_ > 0)
        return {};
    // A round that fails drops its hold before open() runs, which wants the table alone and would
    // otherwise meet this user's own hold.
    for (;; open()) {
        if (!index_)
            continue;
        Holding held(*this, hold);
        // A change also needs the index file at its path: committed to one that was replaced, it
        // would be lost.
        if (upToDate() && (hold == File::Hold::Shared || index_->stillInPlace()))
            return held;
    }
}

// Nothing when somebody is at work there, or something must be put in order first.
OpenTable::Holding OpenTable::aloneAtOneTry()
{
    if (snapshots_ > 0 || !index_ || !dbf_.file().tryHold(accessByte, 1, File::Hold::Alone))
        return {};
    // Wrapped at once, so that the byte is let go when a check below fails or throws.
    Holding held(dbf_.file());
    return upToDate() && index_->stillInPlace() ? std::move(held) : Holding();
}

// Whoever waits for one table keeps nobody from the others.
std::vector<OpenTable::Holding> OpenTable::aloneWithAll(std::span<const Part> parts)
{
    // Waits for a table only while holding none of the others. If the third of three is busy, the
    // first two are let go, the next round waits for the third, and then tries the first and
    // second once each. So two users who name the same tables in different orders can't block each
    // other. `parts` mustn't be empty.
    for (std::size_t awaited = 0;;) {
        std::vector<Holding> held;
        held.push_back(parts[awaited].table->still(File::Hold::Alone));
        std::size_t next = 0;
        for (; next < parts.size(); ++next)
            if (next != awaited && !held.emplace_back(parts[next].table->aloneAtOneTry()))
                break;
        if (next == parts.size())
            return held;
        awaited = next;
    }
}

// Calls are paired with goOn(). The first takes the hold and keeps it; further ones get an empty
// Holding from still() and just count.
void OpenTable::standStill()
{
    still(File::Hold::Shared).keep();
    ++snapshots_;
}

void OpenTable::goOn()
{
    if (--snapshots_ == 0)
        dbf_.file().letGo(accessByte, 1);
}

bool OpenTable::read(int tag, std::string &bound, std::string_view prefix, bool backward, std::size_t count, Rows &rows)
{
    // Entries and rows that disagree get one new index and a second try from the same bound. If
    // that fails too, or a snapshot forbids the rebuilding, the index is reported as damaged.
    for (bool rebuilt = false;; rebuilt = true) {
        {
            const Holding held = still(File::Hold::Shared);
            const bool more = index_->read(tag, bound, prefix, backward, count, entries_);
            const TagDefinition &definition = table_.tags[std::size_t(tag)];
            if (readEntries(definition, rows)) {
                // The last entry becomes the next bound. With keys of 10 bytes an entry takes 14,
                // so of three entries (42 bytes) the one from byte 28 on is taken. Upward a zero
                // byte is added, which makes the smallest string after that entry, so it isn't met
                // twice.
                if (more)
                    bound.assign(entries_, entries_.size() - std::size_t(definition.width) - Index::numberSize)
                        .append(backward ? 0 : 1, '\0');
                return more;
            }
            if (rebuilt || snapshots_ > 0)
                index_->failDamaged();
        }
        // Stands outside the block above because the shared hold must be gone before open() asks
        // for the table alone.
        open(Indexing::Anew);
    }
}

// False when a row isn't what its entry says.
bool OpenTable::readEntries(const TagDefinition &tag, Rows &rows) const
{
    const auto length = std::size_t(table_.recordLength), width = std::size_t(tag.width);
    const std::size_t size = width + Index::numberSize;
    const std::string_view entries = entries_;
    rows.numbers.resize(entries.size() / size);
    for (std::size_t i = 0; i < rows.numbers.size(); ++i)
        rows.numbers[i] = Index::rowOf(entries.substr(i * size, size));
    // `rows` gets the new block only when the rows agree with their entries. After false it has
    // new numbers without their bytes and mustn't be used.
    auto block = std::make_shared_for_overwrite<char[]>(rows.numbers.size() * length);
    readRows(rows.numbers, block.get());
    for (std::size_t i = 0; i < rows.numbers.size(); ++i) {
        const std::string_view row(block.get() + i * length, length);
        if (deleted(row) || !hasKey(table_, tag, row, entries.substr(i * size, width)))
            return false;
    }
    rows.block = std::move(block);
    return true;
}

// Fills `bytes` in the order of `numbers`, with as few readings as pay. Numbers that rise one by
// one are read straight into place. Otherwise the span decides: for 3, 9 and 5 it is 7 rows, not
// more than 4 times 3, so all 7 are read at once and row 9 is copied from place 6. A wider span is
// read row by row.
void OpenTable::readRows(const std::vector<std::uint32_t> &numbers, char *bytes) const
{
    if (numbers.empty())
        return;
    const auto length = std::size_t(table_.recordLength);
    const auto [first, last] = std::minmax_element(numbers.begin(), numbers.end());
    const std::size_t count = *last - *first + 1;
    if (std::ranges::adjacent_find(numbers, [](auto a, auto b) { return b != a + 1; }) == numbers.end())
        return dbf_.read(*first, count, bytes);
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

// The whole entry, key and number, serves as bound and as prefix, so one row at most can match.
// The key is that of the row as loaded: if the row was deleted or got another primary key since,
// there is nothing to return.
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
    // A text that this user has set but not yet written isn't in the memo file, so it comes first.
    for (const auto &[changed, text] : row.memos())
        if (changed == field)
            return text;
    const std::uint32_t block = memoBlock(row.bytes(field));
    if (block == 0)
        return {};
    const Holding held = still(File::Hold::Shared);
    return openMemos(dbf_, table_, File::Mode::Read).read(block);
}

bool OpenTable::tryHoldRow(std::uint32_t number)
{
    const Holding held = still(File::Hold::Shared); // not in the middle of a change
    if (!held_.contains(number) && !dbf_.file().tryHold(rowBytes + number, 1, File::Hold::Alone))
        return false;
    // Counts how often this user holds the row. The first time takes the lock, and the last
    // letGoRow() gives it back.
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

// One question for the whole span spares the single ones when nobody holds a row there: for rows
// 10 and 500 it covers 491 bytes. With inserts alone `first` stays above `last`, and the answer is
// false.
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

// A group of changes on its way into a table that this user has alone. Nothing counts before commit(), and what
// isn't committed is undone.
class OpenTable::Writing
{
public:
    Writing(OpenTable &table, std::span<Change> changes)
        : table_(table), changes_(changes), head_(table.index_->state().head)
    {
    }
    // keys_ is still there when commit() didn't get through or wasn't reached. Then what prepare()
    // began has to be undone.
    ~Writing()
    {
        if (keys_)
            cameThrough();
    }
    Writing(const Writing &) = delete;

    void prepare();
    void takeRoom() { keys_->takeRoom(); }
    void commit();

private:
    Outcome apply(Change &change);
    void putMemos(const AnyRow &row, std::string &bytes);
    void changeKeys(std::uint32_t number, std::string_view before, std::string_view after);
    bool cameThrough()
    {
        // Goes first: its destructor undoes what wasn't committed, and only after that does the
        // index show how things stand.
        keys_.reset();
        return table_.cameThrough(head_.stamp);
    }

    OpenTable &table_;
    const std::span<Change> changes_;
    Dbf::Head head_;                            // as it will be
    std::string stored_;                        // the rows that the changes meet, in their order
    std::size_t met_ = 0;                       // how many of them were taken
    std::map<std::uint32_t, std::string> rows_; // new images by number
    Index::Images changed_;                     // those of old rows
    MemoFile memos_;
    std::optional<Index::Change> keys_; // from the mark in the header to the commit
};

void OpenTable::write(std::span<Change> changes)
{
    const Part all{this, changes};
    write({&all, 1});
}

void OpenTable::write(std::span<const Part> parts)
{
    for (;;) {
        std::vector<Holding> alone = aloneWithAll(parts);
        // Asked while the tables are held alone. Since tryHoldRow() needs the access byte as well,
        // nobody can take a row between this and the writing.
        const auto busy =
            std::ranges::find_if(parts, [](const Part &part) { return part.table->othersHold(part.changes); });
        if (busy != parts.end()) {
            // Whoever has the row needs the table to finish his work, so the holds go before the
            // waiting.
            alone.clear();
            busy->table->progress_.waitFor(busy->table->table_.name);
            continue;
        }
        // A deque, because a Writing can be neither copied nor moved. It is declared after `alone`
        // and so goes before it: what must be undone is undone while the tables are still held.
        std::deque<Writing> writings;
        for (const Part &part : parts)
            writings.emplace_back(*part.table, part.changes).prepare();
        // Each table commits by itself. With room taken in all of them beforehand, little can fail
        // once the first one counts.
        if (parts.size() > 1)
            std::ranges::for_each(writings, &Writing::takeRoom);
        std::ranges::for_each(writings, &Writing::commit);
        return;
    }
}

void OpenTable::Writing::prepare()
{
    const TableDefinition &definition = table_.table_;
    const std::uint32_t rowsBefore = head_.rows;
    // The mark has to precede all other writing, so that whoever comes after a crash knows that
    // there is something to settle.
    head_.stamp = beginChange(table_.dbf_, head_);
    keys_.emplace(*table_.index_);

    std::vector<std::uint32_t> numbers;
    // The same test as in apply(), which takes the rows from stored_ one after another; were they
    // to differ, a change would meet another's row. Number 0 wraps round to the largest value and
    // fails like a row past the end.
    for (const Change &change : changes_)
        if (change.kind != Change::Kind::Insert && change.row->number() - 1 < rowsBefore)
            numbers.push_back(change.row->number());
    stored_.resize(numbers.size() * std::size_t(definition.recordLength));
    table_.readRows(numbers, stored_.data());
    for (Change &change : changes_)
        change.outcome = apply(change);
    // commit() must follow even so: it puts the head of the index back into the header, and with
    // it the mark goes.
    if (rows_.empty())
        return;

    Index::Images added;
    // New rows can be written at once, as they lie beyond the rows that count so far. Old ones
    // wait in changed_ until the index has their images. The views point into rows_, which mustn't
    // change from here on.
    for (const auto &[number, bytes] : rows_)
        (number <= rowsBefore ? changed_ : added).emplace_back(number, bytes);
    // New rows and texts take their room before anything counts: a full disk changes nothing.
    if (memos_) {
        // The memo file gets the present seal along with the new one, for until the commit the
        // header may end up with either.
        const std::uint32_t present = std::exchange(head_.seal, MemoFile::newSeal());
        memos_.addSeal(present, head_.seal);
        memos_.file().sync();
    }
    if (!added.empty()) {
        writeRows(table_.dbf_, added);
        table_.dbf_.end(head_.rows);
    }
    table_.dbf_.file().sync(); // also the rows of the change before, whose images go now
    keys_->note(head_, changed_);
}

void OpenTable::Writing::commit()
{
    try {
        // A commit that throws may have reached the disk all the same. cameThrough() asks the
        // index, and the fault goes on only if the change isn't there.
        if (!rows_.empty())
            keys_->commit();
        keys_.reset();
    } catch (...) {
        if (!cameThrough())
            throw;
    }
    // Now it counts, whatever happens: the index has the rows for whoever finds the mark.
    Dbf &dbf = table_.dbf_;
    bool inPlace = true;
    try {
        // The header comes after the rows, so that the mark stays when writing them fails. Such a
        // fault isn't passed on, because the change counts already and the next user can finish it
        // from the index.
        writeRows(dbf, changed_);
        dbf.setHead(table_.index_->state().head);
        inPlace = dbf.file().stillInPlace();
    } catch (const TableError &) {
    }
    if (!inPlace)
        throw TableError(dbf.file().path(), "el archivo fue reemplazado mientras se grababa; repita el cambio");
    // Changes that wrote nothing have number 0, which no row has, so find() passes them over. Two
    // changes of one row both get its final image.
    for (Change &change : changes_)
        if (const auto row = rows_.find(change.number); row != rows_.end() && change.kind != Change::Kind::Remove)
            *change.row = rowOf(table_.table_, row->first, row->second);
}

// After a fault: undoes the change, unless the index had taken it already.
bool OpenTable::cameThrough(std::uint32_t stamp)
{
    // refresh() fetches what the index file holds now. If its stamp is that of this change, the
    // commit came through.
    try {
        index_->refresh();
        return finishChange(dbf_, *index_) && index_->state().head.stamp == stamp;
    } catch (const std::exception &) {
        return false; // the mark stays, and the next user puts it in order
    }
}

Outcome OpenTable::Writing::apply(Change &change)
{
    const AnyRow &row = *change.row;
    const TableDefinition &definition = table_.table_;
    const TagDefinition &primary = definition.tags[0];
    const auto length = std::size_t(definition.recordLength);
    change.number = 0;
    std::string_view before;
    std::string after;
    if (change.kind == Change::Kind::Insert) {
        after = row.bytes();
    } else {
        if (row.number() - 1 >= table_.index_->state().head.rows)
            return Outcome::Gone;
        // An earlier change of the same group may have met this row: its image then replaces the
        // stored one. met_ moves on in either case, to stay in step with prepare().
        before = std::string_view(stored_).substr(met_++ * length, length);
        if (const auto written = rows_.find(row.number()); written != rows_.end())
            before = written->second;
        // With another primary key it is no longer the row that this user loaded.
        if (deleted(before) || !sameKey(definition, primary, before, row.loaded()))
            return Outcome::Gone;
        after = before;
        // The first byte of a stored row tells whether it is deleted.
        if (change.kind == Change::Kind::Remove)
            after.front() = '*';
        else if (before == row.loaded())
            after = row.bytes();
        else // only what this user changed; another has changed the rest
            for (int i = 0; i < int(definition.fields.size()); ++i)
                if (row.changed(i))
                    after.replace(std::size_t(definition.fields[std::size_t(i)].offset), row.bytes(i).size(),
                                  row.bytes(i));
    }
    // Asked only when the primary key is new to the row; otherwise the row would find its own
    // entry and stand in its own way.
    if (!deleted(after) && (before.empty() || !sameKey(definition, primary, before, after)) &&
        keys_->has(0, keyOf(definition, primary, after)))
        return Outcome::Exists;
    // After the checks, so that a refused change leaves no text behind, and before the comparison,
    // since the pointers to the texts are part of the row.
    putMemos(row, after);
    // Nothing to write: number stays 0 and commit() passes the change over, so the row is brought
    // up to date here.
    if (after == before) {
        *change.row = rowOf(definition, row.number(), before);
        return Outcome::Done;
    }
    change.number = before.empty() ? ++head_.rows : row.number();
    // Must come before the new image is stored: `before` may point into the very string in rows_
    // that is replaced then.
    changeKeys(change.number, before, after);
    rows_.insert_or_assign(rows_.end(), change.number, std::move(after));
    return Outcome::Done;
}

// A new text is appended and gets its own block, so the row in the table keeps pointing to the old
// text until the change counts. An empty text is block 0 and doesn't even open the memo file.
void OpenTable::Writing::putMemos(const AnyRow &row, std::string &bytes)
{
    const TableDefinition &definition = table_.table_;
    for (const auto &[field, text] : row.memos()) {
        const std::string stored = textForFile(text);
        if (!stored.empty() && !memos_)
            memos_ = memosForWriting(table_.dbf_, definition);
        const std::uint32_t block = stored.empty() ? 0 : memos_.append(stored);
        bytes.replace(std::size_t(definition.fields[std::size_t(field)].offset), 10, memoPointer(block));
    }
}

// An empty `before` means a new row, a deleted `after` one that goes. A tag whose key stays the
// same is left alone, as its entry would be too: a new date touches just the tags that contain the
// date.
void OpenTable::Writing::changeKeys(std::uint32_t number, std::string_view before, std::string_view after)
{
    const TableDefinition &definition = table_.table_;
    for (int tag = 0; tag < int(definition.tags.size()); ++tag) {
        const TagDefinition &order = definition.tags[std::size_t(tag)];
        if (!before.empty() && !deleted(after) && sameKey(definition, order, before, after))
            continue;
        if (!before.empty())
            keys_->remove(tag, before, number);
        if (!deleted(after))
            keys_->add(tag, after, number);
    }
}

void OpenTable::create(const std::filesystem::path &folder, const TableDefinition &table)
{
    const TableFiles files(folder, table);
    Dbf dbf = Dbf::create(files.rows, table, files.rows);
    if (table.hasMemo()) {
        // Header and memo file get the same seal, which is how they are known to belong together.
        dbf.setHead({.seal = MemoFile::newSeal()});
        MemoFile::create(files.memos, files.rows, dbf.head().seal).file().sync();
    }
    buildIndex(dbf, files, [](const TagDefinition &) {});
}

void OpenTable::rebuild(const std::filesystem::path &folder, const TableDefinition &table, bool withPurge,
                        Progress &progress, const Announce &announce)
{
    Dbf dbf = openTable(folder, table, File::Hold::Alone, progress);
    checkLayout(dbf, table);
    const TableFiles files(folder, table);
    clearUp(files, dbf);
    try {
        if (isThere(files.index)) {
            // The old index may hold rows of a committed change that the table lacks. They have to
            // be written before purge() and buildIndex().
            Index old(files.index, table);
            finishChange(dbf, old);
        }
    } catch (const TableError &error) {
        // An index that is damaged or not to be had has nothing to say. One that only fails now may
        // hold rows that nobody else has.
        const int why = error.systemError;
        // Passed over are faults without a system error, such as damage, and files that are
        // refused or reached through links. Anything else, an EIO for instance, goes to the caller
        // before the old index is replaced.
        const bool linked = why == ELOOP || (why == EMLINK && error.file != files.rows);
        if (why != 0 && why != EACCES && why != ENXIO && !linked)
            throw;
    }
    // Stands before buildIndex(), whose entries hold the numbers that the rows have by then.
    if (withPurge)
        purge(dbf, files);
    buildIndex(dbf, files, announce);
}
