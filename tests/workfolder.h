// A working folder of a test's own: the delivered tables, gone when the test ends.
#pragma once

#include <filesystem>
#include <string>

class WorkFolder
{
public:
    WorkFolder();
    ~WorkFolder();
    WorkFolder(const WorkFolder &) = delete;

    operator const std::filesystem::path &() const { return path_; }
    std::filesystem::path operator/(const std::string &file) const { return path_ / file; }

private:
    std::filesystem::path path_;
};
