/*
 * Reads rows in the order of a tag, stores them singly or in groups, and rebuilds indexes. A
 * Tables opens a table when it is first asked for and keeps it until close(). An AnyRows holds
 * just a prefix, a direction and a bound; rows are read when first() or an iterator asks for them.
 * All living Tables are listed, so that a rebuild can make them let go of their files.
 */
#include "tables/tables.h"

#include "tables/replacement.h"
#include "tables/text.h"

#include <algorithm>
#include <map>

namespace {

constexpr std::size_t mostAtOnce = 512; // rows of a loop that are read together
constexpr std::size_t mostNamed = 10;   // files in one error message

std::vector<Tables *> &openSets()
{
    // Made at the first call, so it is there even for a Tables constructed before main().
    static std::vector<Tables *> sets;
    return sets;
}

} // namespace

AnyRows::AnyRows(Tables &tables, const KeyStart &start)
    : tables_(&tables), tag_(start.tag()), prefix_(start.bytes()), bound_(Index::boundFor(start.bytes(), false))
{
}

AnyRows AnyRows::backward() const
{
    AnyRows rows(*this);
    rows.backward_ = true;
    // The bound is set anew from the prefix, so a start given by from() or beyond() is lost here:
    // call backward() before them.
    rows.bound_ = Index::boundFor(prefix_, true);
    return rows;
}

AnyRows AnyRows::from(const KeyStart &key) const
{
    AnyRows rows(*this);
    rows.bound_ = Index::boundFor(key.bytes(), backward_);
    return rows;
}

AnyRows AnyRows::beyond(const AnyRow &row) const
{
    AnyRows rows(*this);
    // The entry is made from the row as it was read, since changes not yet stored aren't in the
    // index.
    rows.bound_ = Index::entry(*tag_.table, tag_.definition(), row.loaded(), row.number());
    // A zero byte more gives the least value above the entry, so reading forward begins behind
    // this row and doesn't return it again.
    if (!backward_)
        rows.bound_ += '\0';
    return rows;
}

std::optional<AnyRow> AnyRows::first() const
{
    OpenTable::Rows rows;
    std::string bound = bound_;
    tables_->open(*tag_.table)->read(tag_.index, bound, prefix_, backward_, 1, rows);
    if (rows.numbers.empty())
        return std::nullopt;
    // Taken before the block is moved from, which leaves rows.block empty.
    const char *bytes = rows.block.get();
    return AnyRow(*tag_.table, rows.numbers.front(), std::move(rows.block), bytes);
}

AnyRows::Iterator AnyRows::begin() const
{
    return Iterator(*this);
}

AnyRow AnyRows::Iterator::operator*() const
{
    const TableDefinition &table = *rows_.tag_.table;
    // The rows of a batch share its block, and each keeps it alive. With records of 200 bytes the
    // row at 3 begins at byte 600.
    return AnyRow(table, block_.numbers[at_], block_.block, block_.block.get() + at_ * std::size_t(table.recordLength));
}

AnyRows::Iterator &AnyRows::Iterator::operator++()
{
    rows_.tables_->progress().step();
    if (++at_ == block_.numbers.size() && more_)
        read();
    return *this;
}

void AnyRows::Iterator::read()
{
    at_ = 0;
    more_ = rows_.tables_->open(*rows_.tag_.table)
                ->read(rows_.tag_.index, rows_.bound_, rows_.prefix_, rows_.backward_, atOnce_, block_);
    // After a batch of 16 would come 64, 256 and then 512 each time: a loop that stops early reads
    // little, a long one asks seldom.
    atOnce_ = std::min(atOnce_ * 4, mostAtOnce);
}

void Group::add(OpenTable::Change::Kind kind, AnyRow row)
{
    changes_.emplace_back(kind, std::move(row));
}

int Group::commit()
{
    if (changes_.empty())
        return 0;
    // Gathers the changes of each table in the order in which they were added. They point into
    // changes_, which must stay as it is until write() returns. The map goes by address, so the
    // tables come in one order for everybody.
    std::map<const TableDefinition *, std::vector<OpenTable::Change>> byTable;
    for (auto &[kind, row] : changes_)
        byTable[&row.table()].push_back({kind, &row});
    std::vector<OpenTable::Part> parts;
    for (auto &[table, changes] : byTable)
        parts.push_back({tables_.open(*table).get(), changes});
    OpenTable::write(parts);
    int done = 0;
    for (const OpenTable::Part &part : parts)
        done += int(std::ranges::count(part.changes, Outcome::Done, &OpenTable::Change::outcome));
    // Reached when write() didn't throw; after an exception the group still has its changes.
    changes_.clear();
    return done;
}

Tables::Tables(std::filesystem::path folder, Progress &progress)
    : folder_(std::move(folder)), progress_(&progress), open_(catalogue.size())
{
    openSets().push_back(this);
}

Tables::~Tables()
{
    std::erase(openSets(), this);
}

void Tables::close()
{
    // Whoever shares an OpenTable, such as a Snapshot, keeps it alive beyond this.
    open_.assign(catalogue.size(), nullptr);
}

void Tables::closeAll()
{
    for (Tables *tables : openSets())
        tables->close();
}

const std::shared_ptr<OpenTable> &Tables::open(const TableDefinition &table)
{
    // The place in catalogue is the place in open_, so the definition must be an element of
    // catalogue itself and not a copy. If opening throws, the slot stays empty and the next call
    // tries again.
    std::shared_ptr<OpenTable> &open = open_[std::size_t(&table - catalogue.data())];
    if (!open)
        open = std::make_shared<OpenTable>(folder_, table, *progress_);
    return open;
}

std::string Tables::memo(const AnyRow &row, int field)
{
    const std::string bytes = open(row.table())->memo(row, field);
    const std::string text = textFromFile(bytes);
    // Nothing pads a memo: the blanks behind its text were typed.
    return text.empty() ? text : text + bytes.substr(withoutTrailingBlanks(bytes).size());
}

Outcome Tables::write(OpenTable::Change::Kind kind, AnyRow &row)
{
    OpenTable::Change change{kind, &row};
    open(row.table())->write({&change, 1});
    return change.outcome;
}

std::optional<RowLock> Tables::tryLock(const AnyRow &row)
{
    const auto &table = open(row.table());
    return table->tryHoldRow(row.number()) ? std::optional<RowLock>(std::in_place, table, row.number()) : std::nullopt;
}

void rebuildIndex(const std::filesystem::path &folder, const TableDefinition &table, bool purge, Progress &progress)
{
    // Closes the tables of all sets in this process, also those of other folders.
    Tables::closeAll();
    OpenTable::rebuild(folder, table, purge, progress, [&](const TagDefinition &tag) {
        progress.say("");
        progress.say(std::string(table.progressText) + capitals(tag.name) + " ...");
    });
    progress.say("");
}

void rebuildIndexes(const std::filesystem::path &folder, Progress &progress,
                    const std::vector<const TableDefinition *> &leftOut)
{
    Replacement::clearUp(folder);
    std::vector<TableError> problems;
    for (const TableDefinition &table : catalogue) {
        try {
            if (std::ranges::count(leftOut, &table) == 0)
                rebuildIndex(folder, table, true, progress);
        } catch (const TableError &e) {
            // One bad table doesn't keep the others from being rebuilt; what went wrong is told
            // together at the end.
            problems.push_back(e);
        }
    }
    if (problems.empty())
        return;
    std::string rest;
    // Of 12 problems the first is the error itself, nine follow by name, and the last line counts
    // the other 2.
    for (std::size_t i = 1; i < std::min(problems.size(), mostNamed); ++i)
        rest += std::string("\n") + problems[i].what();
    if (problems.size() > mostNamed)
        rest += "\ny otros " + std::to_string(problems.size() - mostNamed) + " archivos";
    throw TableError(problems.front(), rest);
}
