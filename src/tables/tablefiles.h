// The files of one table in a working folder, and how they are brought to agree: rows, memo texts
// and index.
#pragma once

#include "tables/dbf.h"
#include "tables/index.h"
#include "tables/progress.h"

#include <filesystem>
#include <functional>

struct TableFiles
{
    TableFiles(const std::filesystem::path &folder, const TableDefinition &table);

    const TableDefinition &table;
    std::filesystem::path rows, memos, index;
};

using Announce = std::function<void(const TagDefinition &)>;

// Hands over all rows of a table file in the order in which they stand, deleted ones too.
void eachStoredRow(const Dbf &dbf, const std::function<void(std::uint32_t number, std::string_view row)> &take);

// A table's file in a folder, in whatever letter case. Throws TableError when two have its name.
std::filesystem::path rowsFile(const std::filesystem::path &folder, const TableDefinition &table);

// Opens a table, for oneself or beside others, as long as the file stays open. Waits until that can be.
Dbf openTable(const std::filesystem::path &folder, const TableDefinition &table, File::Hold hold, Progress &progress);

// Throws TableError unless the file has the table's fields.
void checkLayout(const Dbf &dbf, const TableDefinition &table);

// The memo file that belongs to a table file, in whatever letter case. Throws TableError when there is none.
MemoFile openMemos(const Dbf &dbf, const TableDefinition &table, File::Mode mode);

// The rest is for somebody who holds the table alone, at least for this moment.

// Marks a change in the table's header, and returns its stamp.
std::uint32_t beginChange(Dbf &dbf, Dbf::Head head);

void writeRows(Dbf &dbf, const Index::Images &rows); // which come in the order of their numbers

// Writes what a process committed in the index and didn't live to make safe in the table, or undoes what
// it didn't commit. False when the index is none of this table.
bool finishChange(Dbf &dbf, Index &index);

// Leaves nothing to be finished, so that other programs may work on the table. For somebody who sees
// its last change.
void leaveWhole(Dbf &dbf, Index &index);

// Finishes or undoes what a dead process left half done besides a change of rows.
void clearUp(const TableFiles &files, const Dbf &dbf);

// Writes the index file anew from the rows.
void buildIndex(Dbf &dbf, const TableFiles &files, const Announce &announce);

// Removes the rows marked deleted, and the texts that no row has any more. For somebody who has
// the table to himself; it needs a new index then.
void purge(Dbf &dbf, const TableFiles &files);

// Where a row's text begins in the memo file; 0 when it has none. And back.
std::uint32_t memoBlock(std::string_view pointer);
std::string memoPointer(std::uint32_t block);

// The table's memo file; a new one if it has lost it. The old pointers then lead nowhere, not into new texts.
MemoFile memosForWriting(const Dbf &dbf, const TableDefinition &table);

inline bool deleted(std::string_view row)
{
    return row.front() == '*';
}

// Held by everybody who has a table open. Like all locked bytes it lies far beyond the end of any
// table, where it disturbs no other program.
constexpr std::uint64_t useByte = 1ull << 40;

// Takes a lock. A user who has to wait for long is told for what.
void holdWhenFree(File &file, std::uint64_t byte, File::Hold hold, Progress &progress, std::string_view what);
