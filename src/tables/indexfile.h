// How SQLite reaches an index file and its journal: through File, like the rest of the table store.
// So it follows no links, its journal is for all who use the index, and it takes no locks.
#pragma once

#include <filesystem>

// The name of this way to the files, for opening a database. The file must be there.
const char *indexFiles();

// Throws the TableError that made a call of SQLite fail, if there was one.
void throwFileFault();

inline std::filesystem::path journalOf(std::filesystem::path index)
{
    return index += "-journal";
}
