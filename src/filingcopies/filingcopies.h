// What goes out of the working folder and comes into it. Here are the commands that write a filing's copy and read
// it back. Beside them:
//
//     copy.h      the copy itself, a folder of table files and documents
//     imports.h   figures that the company prepares outside the system
//     mailing.h   a filing's tables, mailed to the supervisor
#pragma once

#include "screen/window.h"

// The folder of a copy that the user picks or types; empty when there is none.
std::filesystem::path askForFolder(Window &window, const QString &title);

// Asks for a folder, brings the filing's stored results up to date and writes its copy there.
void wrespald(Window &opener, const Filing &filing);

// Asks for the report date of the copy in a folder, and restores it. False when nothing was restored.
bool prestaur(Window &window, const std::filesystem::path &source, Date proposed);
