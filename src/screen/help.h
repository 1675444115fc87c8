// The help: one text with a section for each topic, in the working folder or else as installed.
#pragma once

#include <QString>
#include <filesystem>

class QWidget;

// With `search` the cursor stands where a word to look for is typed.
void showHelp(QWidget *window, const std::filesystem::path &folder, int topic, bool search = false);

// All topics, as HTML: the working folder's own help where it has one, else the installed one.
QString helpText(const std::filesystem::path &folder);
