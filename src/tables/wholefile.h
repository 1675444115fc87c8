// The files of the working folder that are no tables, read and written in one piece. As for the tables, no
// link is followed, and what one user makes the others can use.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// False for a link, whatever it leads to.
bool isPlainFile(const std::filesystem::path &file);

// What the plain file of this name holds, letter case ignored; nothing when there is none that can be read.
std::string contentsOf(const std::filesystem::path &folder, std::string_view name);

// Writes beside the file first, so that a failure leaves it as it was. Throws TableError.
void putFile(const std::filesystem::path &file, std::string_view bytes);

// The file whose users a new one of this name is for: the one that it replaces, or else a table.
std::filesystem::path modelFor(const std::filesystem::path &folder, std::string_view name);
