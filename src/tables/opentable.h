// One table as one user has it open: its rows, its memo texts and its index, kept in agreement.
//
// Whoever reads holds the table still, and whoever changes it holds it alone, each for that moment
// only. A change is first marked in the table's header, safe on the disk together with the rows that
// it adds; then committed in the index, with the images of the rows that it changes; and then written
// to those rows. If its process dies on the way or the power fails, the next user finds the mark, and
// finishes the change or undoes it.
//
// Other programs may read the tables at any time. A table file that isn't the one that the index
// knows wins, and the index is built again, even while people have it open. That notices every copy,
// and programs that add rows. One that writes into keys is noticed when such a row is read.
#pragma once

#include "tables/row.h"
#include "tables/tablefiles.h"

#include <map>
#include <optional>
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

    // A row as it stands now; nothing when it is gone: deleted, or its key changed.
    std::optional<AnyRow> again(const AnyRow &row);
    std::string memo(const AnyRow &row, int field);

    struct Change
    {
        enum class Kind { Insert, Save, Remove } kind;
        AnyRow *row; // Insert and Save give it its new state
        Outcome outcome = Outcome::Done;
        std::uint32_t number = 0; // of the row that was written, 0 when none was
    };
    // Does all these changes in one step: after a crash all are there or none. Waits for rows that
    // others hold.
    void write(std::span<Change> changes);

    // The same for several tables, each in a step of its own. None is changed before all of them and their
    // rows are free and every change has its room on the disk.
    struct Part
    {
        OpenTable *table;
        std::span<Change> changes;
    };
    static void write(std::span<const Part> parts);

    // One person's hold on a row; others can read it, not hold or change it.
    bool tryHoldRow(std::uint32_t number);
    void letGoRow(std::uint32_t number);

    // For Snapshot: from one call to the other nobody changes the table, and reading takes no locks.
    void standStill();
    void goOn();
    const Dbf &dbf() const { return dbf_; }

    // Makes the files of an empty table, in place of any that are there.
    static void create(const std::filesystem::path &folder, const TableDefinition &table);

    // Builds the index file again. With `purge`, rows marked deleted are removed for good. Waits
    // until nobody else has the table open; when it returns the table is closed.
    static void rebuild(const std::filesystem::path &folder, const TableDefinition &table, bool purge,
                        Progress &progress, const Announce &announce);

private:
    class Holding;
    class Writing;

    enum class Indexing { IfNeeded, Anew };
    void open(Indexing indexing = Indexing::IfNeeded);
    Holding still(File::Hold hold);
    Holding aloneAtOneTry();
    static std::vector<Holding> aloneWithAll(std::span<const Part> parts);
    bool upToDate();
    void readRows(const std::vector<std::uint32_t> &numbers, char *bytes) const;
    bool readEntries(const TagDefinition &tag, Rows &rows) const;

    bool othersHold(std::span<const Change> changes) const;
    bool cameThrough(std::uint32_t stamp);

    const std::filesystem::path folder_;
    const TableDefinition &table_;
    Progress &progress_;
    Dbf dbf_;
    std::unique_ptr<Index> index_;
    std::string entries_; // that were last read
    int snapshots_ = 0;
    std::map<std::uint32_t, int> held_; // rows, and how often
};
