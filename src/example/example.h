// An example for newcomers, tests and measurements: the first quarter of 2015 of one company. It is no
// part of the programs. books.h says how a subject adds its rows.
#pragma once

#include <filesystem>

// Fills a folder that holds the delivered tables with the example: a filing that adds up and validates
// clean. A folder that has this filing already is left as it is.
void makeExample(const std::filesystem::path &folder);
