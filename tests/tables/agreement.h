// Whether a table's index says what its rows say.
#pragma once

#include <filesystem>
#include <string>

struct TableDefinition;

// What is wrong with a table that nobody is changing; empty when all is right: every tag holds each
// row once, in order, and none that is deleted, and no primary key stands twice.
std::string disagreement(const std::filesystem::path &folder, const TableDefinition &table);
