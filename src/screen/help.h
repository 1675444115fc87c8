// The help: one text with a section for each topic, in the working folder or else as installed.
#pragma once

#include <filesystem>

class QWidget;

void showHelp(QWidget *window, const std::filesystem::path &folder, int topic);
