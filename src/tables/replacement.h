// Puts several tables, and other files with them, into a working folder: all of them or none.
//
//     Replacement replacement(folder, progress);
//     replacement.add("BALANCE.DBF", File(copy, File::Mode::Read));
//     ...                                        // more files; any work on Tables(replacement.aside())
//     replacement.commit();
//
// The files wait in a folder of their own inside the working folder. Renaming that folder is the step
// that counts; then they move out of it, and whoever opens a table first finishes what a crash left.
#pragma once

#include "tables/definition.h"
#include "tables/file.h"
#include "tables/progress.h"

class Replacement
{
public:
    Replacement(std::filesystem::path folder, Progress &progress);
    ~Replacement(); // without commit(), nothing has happened
    Replacement(const Replacement &) = delete;

    // Copies a file aside. It will replace those of its name, in whatever letter case.
    void add(std::string_view name, const File &from);
    const std::filesystem::path &aside() const { return aside_.path(); }

    // Checks the tables that lie aside: each has the catalogue's fields and all rows that its header counts,
    // and its numbers, dates and texts can be read. Throws TableError at the first fault. Then purges and
    // indexes them. A key may stand twice, as in a table that another program wrote.
    void check();

    // Checks, unless that was done; closes the program's tables, waits until nobody else has one of the
    // old ones open, and swaps. Only the checking and the wait can be cancelled.
    void commit();

    // Whether one counts whose files haven't all moved yet; and moving them, or waiting for who does.
    static bool unfinished(const std::filesystem::path &folder);
    static void finish(const std::filesystem::path &folder, Progress &progress);
    // Removes what dead processes had put aside.
    static void clearUp(const std::filesystem::path &folder);

private:
    std::vector<const TableDefinition *> tablesAside() const;
    std::vector<File> holdOldTables() const;

    const std::filesystem::path folder_;
    Progress &progress_;
    const Folder aside_;
    File owner_; // held as long as this lives
    bool checked_ = false;
};
