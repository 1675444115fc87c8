// One table as one user has it open: its file, its memo file and its index, kept in agreement.
#pragma once

#include "tables/dbf.h"
#include "tables/index.h"
#include "tables/row.h"

#include <map>
#include <span>

// What became of a change: done; refused because another row has that key; or the row is gone.
enum class Outcome { Done, Exists, Gone };

class OpenTable
{
public:
    // Opens a table of the folder, shared. Makes its index when it has none or another table's.
    OpenTable(const std::filesystem::path &folder, const TableDefinition &table, Progress &progress);
    ~OpenTable();
    OpenTable(const OpenTable &) = delete;

    // Rows read together share one block of memory.
    struct Rows
    {
        std::vector<std::uint32_t> numbers;
        std::shared_ptr<const char[]> block;
    };
    bool read(int tag, std::string &bound, std::string_view prefix, bool backward, std::size_t count, Rows &rows);

    // A row as it stands now; nothing when it is gone: deleted, or another row has its number.
    std::optional<AnyRow> again(const AnyRow &row);
    std::string memo(const AnyRow &row, int field);

    struct Change
    {
        enum class Kind { Insert, Save, Remove } kind;
        AnyRow *row; // Insert and Save give it its new state
        Outcome outcome = Outcome::Done;
        std::uint32_t number = 0; // of the row that was written
    };
    // Does all these changes in one step: after a crash all are there or none.
    void write(std::span<Change> changes);

    // One person's hold on a row; others can read it, not hold or change it.
    bool tryHoldRow(std::uint32_t number);
    void letGoRow(std::uint32_t number);

    // Makes the files of an empty table, in place of any that are there.
    static void create(const std::filesystem::path &folder, const TableDefinition &table);

    // Builds the index file again. With `purge`, rows marked deleted are removed for good. Waits
    // until nobody else has the table open; when it returns the table is closed.
    static void rebuild(const std::filesystem::path &folder, const TableDefinition &table, bool purge,
                        Progress &progress, const std::function<void(const TagDefinition &)> &announce);

private:
    class HeldRows;
    struct Writing // what a group of changes has come to
    {
        Index::Change &index;
        const Index::Images &images;
        std::map<std::uint32_t, std::string> rows; // new images by number
        std::uint32_t rowCount;
    };

    void openIndex();
    void openMemos();
    std::string current(std::uint32_t number, const Index::Images &images) const;
    void writeHeld(std::span<Change> changes, Index::State state);
    Outcome apply(Change &change, Writing &writing);

    std::filesystem::path folder_;
    const TableDefinition &table_;
    Progress &progress_;
    Dbf dbf_;
    MemoFile memos_;
    bool memosOpen_ = false;
    std::unique_ptr<Index> index_;
    std::map<std::uint32_t, int> held_; // rows, and how often
};
