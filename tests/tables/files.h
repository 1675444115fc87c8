// For tests that handle the files of a folder themselves.
#pragma once

#include "tables/file.h"

#include <cstdio>
#include <fstream>
#include <functional>
#include <map>
#include <sys/wait.h>
#include <unistd.h>

inline std::string bytesOf(const std::filesystem::path &file)
{
    std::string bytes(std::filesystem::is_regular_file(file) ? std::filesystem::file_size(file) : 0, '\0');
    std::ifstream(file, std::ios::binary).read(bytes.data(), std::streamsize(bytes.size()));
    return bytes;
}

// All that a folder holds, by name.
inline std::map<std::string, std::string> bytesIn(const std::filesystem::path &folder)
{
    std::map<std::string, std::string> files;
    for (const auto &entry : std::filesystem::directory_iterator(folder))
        files[entry.path().filename()] = bytesOf(entry);
    return files;
}

inline void write(const std::filesystem::path &file, const std::string &bytes)
{
    std::ofstream(file, std::ios::binary | std::ios::trunc) << bytes;
}

inline void overwrite(const std::filesystem::path &file, std::size_t place, const std::string &bytes)
{
    std::string all = bytesOf(file);
    write(file, all.replace(place, bytes.size(), bytes));
}

// What a colleague can do to the folder whose name begins so: move it away, and leave a link in its place.
inline void swapForLink(const std::filesystem::path &beginning, const std::filesystem::path &target)
{
    for (const auto &folder : filesIn(beginning.parent_path()))
        if (folder.native().starts_with(beginning.native())) {
            std::filesystem::rename(folder, folder.parent_path() / "moved");
            std::filesystem::create_directory_symlink(target, folder);
        }
}

// What the user is told.
inline std::string messageOf(const std::function<void()> &work)
{
    try {
        work();
        return "no error";
    } catch (const TableError &e) {
        return e.what();
    }
}

// Runs work in a process of its own, whose limits bind nobody else. Returns whether it came to true.
inline bool apart(const std::function<bool()> &work)
{
    const pid_t process = fork();
    if (process == 0) {
        alarm(100); // one that hangs has failed
        try {
            _exit(work() ? 0 : 1);
        } catch (const std::exception &e) {
            std::fprintf(stderr, "%s\n", e.what());
            _exit(2);
        }
    }
    int status = 0;
    waitpid(process, &status, 0);
    return status == 0;
}
