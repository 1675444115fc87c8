// The folder that the system is delivered with: every table, the reference tables filled.
#pragma once

#include <filesystem>

// Makes all tables in a folder, and fills those for which `rows` holds a text file: table.csv, its
// first line naming the fields, dates as yyyy-mm-dd, decimals with a point. Throws
// std::runtime_error naming file and line when a text can't be a row.
void makeDelivery(const std::filesystem::path &folder, const std::filesystem::path &rows);
