// The copy of a filing: a folder of table files and documents. The supervisor receives it, and the
// restore reads it back. What can't be done throws, in the user's language, and changes nothing; but a
// backup that breaks while its files get their names leaves a folder that is marked as no copy.
#pragma once

#include "tables/tables.h"

#include <functional>

using TableList = std::vector<const TableDefinition *>;
using ShowShare = std::function<void(double done)>; // of the work, from 0 to 1

// The tables that are marked for sending and hold at a report date, by name; without a date, all marked ones.
TableList sentTables(Tables &tables, Date reportDate = {});

// Copies tables into a folder as they stand at one moment: "TRANSFER.DBF", and "transfer.fpt" for one with
// texts. Returns the new files, which aren't safe on the disk yet.
std::vector<File> copyTables(Tables &tables, const TableList &which, const std::filesystem::path &folder);

// Throws when the folder that a user chose for a copy is the working folder.
void checkCopyFolder(const Tables &tables, const std::filesystem::path &folder);

// The same for a new copy, which mustn't replace anybody's tables: where there are indexes, somebody works.
void checkDestination(const Tables &tables, const std::filesystem::path &folder);

// Whether a backup has begun to replace the files of this folder, and hasn't finished.
bool isMarkedInvalid(const std::filesystem::path &folder);

// The PDF files that prove the ratings of a filing's reinsurers, each once. Its accounts are in `accounts`.
std::vector<std::string> ratingDocuments(Tables &tables, Tables &accounts, const Filing &filing);

// A document of a folder; none when it is missing or no plain file.
File documentIn(const std::filesystem::path &folder, const std::string &name);

// Writes a filing's copy, safe on the disk. Returns the documents that it lacks.
std::vector<std::string> backUp(
    Tables &tables, const Filing &filing, const std::filesystem::path &destination,
    const ShowShare &show = [](double) {});

// Reads a copy back: all the tables that hold at the date, with their indexes made anew, or none. Waits
// until nobody else has them open. Returns the documents that it lacks.
std::vector<std::string> restoreCopy(Tables &tables, const std::filesystem::path &source, Date reportDate);
