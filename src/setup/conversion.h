// Tables of an earlier delivery, brought to the layout that the system now has.
#pragma once

#include "tables/progress.h"

#include <filesystem>

// Converts the tables of a folder that still have their earlier layout; costs next to nothing when
// there is none. Waits until nobody else has such a table open, and leaves all tables closed. An old
// file goes when the new one is whole and takes its place.
void convertTables(const std::filesystem::path &folder, Progress &progress);
