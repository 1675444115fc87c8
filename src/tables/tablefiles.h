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

// Writes what a process committed in the index and didn't live to write into the table. False when
// the index is none of this table. For somebody who holds the table alone, at least for this moment.
bool finishChange(Dbf &dbf, Index &index);

// Makes the rows safe on the disk, so that nothing is left to finish and the files can be copied and
// put back by hand. For somebody who holds the table alone, and sees its last change.
void leaveWhole(Dbf &dbf, Index &index, const TableFiles &files);

// Opens a table to have it to oneself, as long as the file stays open. Waits until nobody else has it.
Dbf openAlone(const TableFiles &files, Progress &progress);

// The rest is for somebody who has the table to himself.

// Finishes or undoes what a dead process left half done besides a change of rows.
void clearUp(const TableFiles &files, const Dbf &dbf);

// Writes the index file anew from the rows.
void buildIndex(Dbf &dbf, const TableFiles &files, const Announce &announce);

// Removes the rows marked deleted, and the texts that no row has any more. The index is gone then.
void purge(Dbf &dbf, const TableFiles &files);

// Where a row's text begins in the memo file; 0 when it has none. And back.
std::uint32_t memoBlock(std::string_view pointer);
std::string memoPointer(std::uint32_t block);

// A memo file for rows that have lost theirs. Their pointers lead nowhere, not into new texts.
MemoFile newMemos(const Dbf &dbf, const TableFiles &files);

inline bool deleted(std::string_view row)
{
    return row.front() == '*';
}

// Held by everybody who has a table open. Like all locked bytes it lies far beyond the end of any
// table, where it disturbs no other program.
constexpr std::uint64_t useByte = 1ull << 40;

// Takes a lock. A user who has to wait for long is told for what.
void holdWhenFree(File &file, std::uint64_t byte, File::Hold hold, Progress &progress, const TableDefinition &table);
