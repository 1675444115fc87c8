// What the measurements share.
#pragma once

#include <filesystem>
#include <string>
#include <unistd.h>

// A folder on the disk that is to be measured; gone when the measurement ends.
class Scratch
{
public:
    Scratch(const std::filesystem::path &where, const std::string &name)
        : path_(where / ("measure-" + name + std::to_string(getpid())))
    {
        std::filesystem::create_directory(path_);
    }
    ~Scratch() { std::filesystem::remove_all(path_); }
    Scratch(const Scratch &) = delete;

    operator const std::filesystem::path &() const { return path_; }

private:
    std::filesystem::path path_;
};

// What a program measures, in a new working folder. main.cpp calls it.
void measure(const std::filesystem::path &folder);
