// The tables of one working folder, as one user has them open.
//
//     for (const auto &line : tables.rows(BALANCE::ibalanc2, filing, Beginning{"1.2."}))
//         total += line[BALANCE::impperact];
//
//     if (auto rate = tables.find(TIPOCAMB::itipocam, "US", date))
//         ...
//     auto row = Row<TIPOCAMB>().set(TIPOCAMB::MonId, "US").set(TIPOCAMB::TipCamFec, date);
//     if (tables.insert(row) == Outcome::Exists)
//         ...
//
// Reading moves nobody's position: each loop has its own. Rows are copies; a change counts when it
// is stored. A table opens when it is first used. Errors are TableError, in the user's language.
//
// Beside them:
//
//     decimal.h, date.h, text.h   the values that rows hold; row.h has the rows
//     filing.h, delivery.h        a filing's key; the folder that the system is delivered with
//     progress.h                  how long work tells of itself, and is cancelled
//     snapshot.h, replacement.h   several tables as they stand at one moment; others put in their place
//     file.h, wholefile.h         files of the folder that are no tables
//
// opentable.h leads to the rest, which keeps rows, texts and index of a table in agreement.
#pragma once

#include "tables/key.h"
#include "tables/opentable.h"
#include "tables/progress.h"
#include "tables/row.h"

#include <filesystem>
#include <iterator>
#include <memory>
#include <optional>
#include <span>
#include <vector>

class Tables;

// Rows of one table in the order of one tag: all whose keys begin alike. Looping over them takes
// them as they are at that moment, some hundreds at a time; every step asks Progress whether the
// user wants to go on.
class AnyRows
{
public:
    AnyRows(Tables &tables, const KeyStart &start);

    AnyRows backward() const; // from the last to the first
    // Only from the first key on that isn't before this one; backward, from the last not behind it.
    AnyRows from(const KeyStart &key) const;
    AnyRows beyond(const AnyRow &row) const; // only what follows this row

    std::optional<AnyRow> first() const;

    class Iterator;
    Iterator begin() const;
    std::default_sentinel_t end() const { return {}; }

private:
    Tables *tables_;
    AnyTag tag_;
    std::string prefix_;
    std::string bound_;
    bool backward_ = false;
};

class AnyRows::Iterator
{
public:
    using difference_type = std::ptrdiff_t;
    using value_type = AnyRow;

    explicit Iterator(const AnyRows &rows) : rows_(rows) { read(); }
    AnyRow operator*() const;
    Iterator &operator++();
    void operator++(int) { ++*this; }
    bool operator==(std::default_sentinel_t) const { return at_ == block_.numbers.size(); }

private:
    void read();

    AnyRows rows_;
    OpenTable::Rows block_;
    std::size_t at_ = 0;
    std::size_t atOnce_ = 16;
    bool more_ = true;
};

template <class Table> class Rows
{
public:
    explicit Rows(AnyRows rows) : rows_(std::move(rows)) {}

    Rows backward() const { return Rows(rows_.backward()); }
    Rows beyond(const Row<Table> &row) const { return Rows(rows_.beyond(row)); }
    Rows from(const KeyStart &key) const { return Rows(rows_.from(key)); }
    std::optional<Row<Table>> first() const
    {
        auto row = rows_.first();
        return row ? std::optional(Row<Table>(std::move(*row))) : std::nullopt;
    }

    class Iterator : public AnyRows::Iterator
    {
    public:
        using value_type = Row<Table>;
        using AnyRows::Iterator::Iterator;
        explicit Iterator(AnyRows::Iterator begin) : AnyRows::Iterator(std::move(begin)) {}
        Row<Table> operator*() const { return Row<Table>(AnyRows::Iterator::operator*()); }
        Iterator &operator++() { return AnyRows::Iterator::operator++(), *this; }
        void operator++(int) { ++*this; }
    };
    Iterator begin() const { return Iterator(rows_.begin()); }
    std::default_sentinel_t end() const { return {}; }

private:
    AnyRows rows_;
};

// One person's hold on a row, as long as this lives and its table is open. Others read the row but
// can't change it.
class RowLock
{
public:
    RowLock(const std::shared_ptr<OpenTable> &table, std::uint32_t number) : table_(table), number_(number) {}
    RowLock(RowLock &&) = default;
    RowLock &operator=(RowLock &&other) noexcept
    {
        return std::swap(table_, other.table_), std::swap(number_, other.number_), *this;
    }
    ~RowLock()
    {
        if (const auto table = table_.lock())
            table->letGoRow(number_);
    }

    // It ends before its time when the program closes the tables, as for a rebuild of the indexes.
    bool stands() const { return !table_.expired(); }

private:
    std::weak_ptr<OpenTable> table_;
    std::uint32_t number_;
};

// Changes that are stored together. Nothing happens before commit(), which waits until it can have all tables
// and rows, and takes the room on the disk: a wait that is left, or a full disk, changes nothing. Then it stores
// all changes of a table in one step: after a crash all of them are there or none. That holds for each table,
// not across tables. Inserting a row whose key exists leaves the stored row as it is.
class Group
{
public:
    explicit Group(Tables &tables) : tables_(tables) {}

    template <class Table> void insert(Row<Table> row) { add(OpenTable::Change::Kind::Insert, std::move(row)); }
    template <class Table> void save(Row<Table> row) { add(OpenTable::Change::Kind::Save, std::move(row)); }
    template <class Table> void remove(Row<Table> row) { add(OpenTable::Change::Kind::Remove, std::move(row)); }
    void add(OpenTable::Change::Kind kind, AnyRow row);
    bool empty() const { return changes_.empty(); }
    int commit(); // how many changes were done

private:
    Tables &tables_;
    std::vector<std::pair<OpenTable::Change::Kind, AnyRow>> changes_;
};

class Tables
{
public:
    explicit Tables(std::filesystem::path folder, Progress &progress = Progress::silent());
    ~Tables();
    Tables(const Tables &) = delete;

    const std::filesystem::path &folder() const { return folder_; }
    Progress &progress() { return *progress_; }

    // All rows whose key in a tag begins with these parts. A Filing stands for its parts.
    template <class Table, int filingParts, class... Parts, class... Given>
    Rows<Table> rows(const Tag<Table, filingParts, Parts...> &tag, const Given &...given)
    {
        return Rows<Table>(AnyRows(*this, key(tag, given...)));
    }
    AnyRows rows(const KeyStart &start) { return AnyRows(*this, start); }

    // The first of them.
    template <class Table, int filingParts, class... Parts, class... Given>
    std::optional<Row<Table>> find(const Tag<Table, filingParts, Parts...> &tag, const Given &...given)
    {
        return rows(tag, given...).first();
    }

    // The beginning of a key, checked by the compiler.
    template <class Table, int filingParts, class... Parts, class... Given>
    static KeyStart key(const Tag<Table, filingParts, Parts...> &tag, const Given &...given)
    {
        static_assert(fits<filingParts, std::tuple<Parts...>, Given...>(),
                      "these aren't the first parts of the tag's key");
        KeyStart start(tag);
        (start.add(given), ...);
        return start;
    }

    // The row as it stands now; nothing when it is gone.
    std::optional<AnyRow> again(const AnyRow &row) { return open(row.table())->again(row); }
    template <class Table> std::optional<Row<Table>> again(const Row<Table> &row)
    {
        auto now = again(static_cast<const AnyRow &>(row));
        return now ? std::optional(Row<Table>(std::move(*now))) : std::nullopt;
    }

    template <class Table> std::string memo(const Row<Table> &row, const Field<Table, Memo> &field)
    {
        return memo(static_cast<const AnyRow &>(row), field.index);
    }
    std::string memo(const AnyRow &row, int field);

    // Storing. Inserting checks that the key is new and writes in one step. Saving writes the
    // fields that were changed since the row was read, and no others. When these return, the
    // change is safe on the disk and the row is as it was stored.
    Outcome insert(AnyRow &row) { return write(OpenTable::Change::Kind::Insert, row); }
    Outcome save(AnyRow &row) { return write(OpenTable::Change::Kind::Save, row); }
    Outcome remove(AnyRow &row) { return write(OpenTable::Change::Kind::Remove, row); }

    // Holds a row for this user; nothing when another one holds it.
    std::optional<RowLock> tryLock(const AnyRow &row);

    // Closes all files; they open again when they are next used.
    void close();
    // The same for every set of open tables in this program, before somebody needs a table alone.
    static void closeAll();

    // The open table, for Group and for reading.
    const std::shared_ptr<OpenTable> &open(const TableDefinition &table);

private:
    template <int filingParts, class PartTuple, class First, class... Rest> static constexpr bool fits()
    {
        if constexpr (std::is_same_v<First, Filing>)
            return filingParts > 0 && fitsFrom<std::size_t(filingParts), PartTuple, Rest...>();
        else
            return fitsFrom<0, PartTuple, First, Rest...>();
    }
    template <int filingParts, class PartTuple> static constexpr bool fits() { return true; }

    template <std::size_t at, class PartTuple> static constexpr bool fitsFrom() { return true; }
    template <std::size_t at, class PartTuple, class First, class... Rest> static constexpr bool fitsFrom()
    {
        if constexpr (at >= std::tuple_size_v<PartTuple>) {
            return false;
        } else {
            using Part = std::tuple_element_t<at, PartTuple>;
            constexpr bool text = std::is_same_v<Part, std::string>;
            constexpr bool good =
                text ? std::is_convertible_v<First, std::string_view> || std::is_same_v<First, Beginning>
                     : std::is_same_v<First, Part>;
            return good && fitsFrom<at + 1, PartTuple, Rest...>();
        }
    }

    Outcome write(OpenTable::Change::Kind kind, AnyRow &row);

    std::filesystem::path folder_;
    Progress *progress_;
    std::vector<std::shared_ptr<OpenTable>> open_; // by place in the catalogue
};

// Builds the index of one table again; with `purge`, rows marked deleted are removed for good.
// Closes the program's open tables and waits until no other user has the table open.
void rebuildIndex(const std::filesystem::path &folder, const TableDefinition &table, bool purge, Progress &progress);

// The same for all tables, but those to be left out, in the order of their numbers. A damaged one
// doesn't keep the others from theirs: the error at the end names all that failed.
void rebuildIndexes(const std::filesystem::path &folder, Progress &progress,
                    const std::vector<const TableDefinition *> &leftOut = {});
