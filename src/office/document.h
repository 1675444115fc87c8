// Documents of office programs. LibreOffice, where it is installed, converts and shows them.
#pragma once

#include "tables/progress.h"

#include <filesystem>
#include <optional>

// Makes "NAME.FORMAT" beside the file; nothing when that can't be done here.
std::optional<std::filesystem::path> convertDocument(const std::filesystem::path &file, const char *format,
                                                     Progress &progress);

// Sends a document to the system's usual printer. False when that can't be done here.
bool printDocument(const std::filesystem::path &file, Progress &progress);

// Whether somebody has it open: he goes on seeing it as it was then.
bool isOpenInOffice(const std::filesystem::path &file);

// Opens a document for the user and doesn't wait. False when there is no program for it.
bool showDocument(const std::filesystem::path &file);
