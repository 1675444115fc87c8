// Documents of office programs. LibreOffice, where it is installed, converts and shows them.
#pragma once

#include "tables/progress.h"

#include <filesystem>
#include <optional>

// Makes "NAME.FORMAT" beside the file; nothing when that can't be done here.
std::optional<std::filesystem::path> convertDocument(const std::filesystem::path &file, const char *format,
                                                     Progress &progress);

// Opens a document for the user and doesn't wait. False when there is no program for it.
bool showDocument(const std::filesystem::path &file);
