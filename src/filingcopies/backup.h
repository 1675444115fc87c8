// The commands that write a filing's copy and read it back.
#pragma once

#include "screen/window.h"

// Asks for a folder, brings the filing's stored results up to date and writes its copy there.
void wrespald(Window &opener, const Filing &filing);

// Asks for the report date of the copy in a folder, and restores it. False when nothing was restored.
bool prestaur(Window &window, const std::filesystem::path &source, Date proposed);
