// An open file of the working folder: whole reads and writes at a place, and locks on single
// bytes. The locks belong to this opening of the file: two openings exclude each other even in
// one process, and the system frees them when a process dies.
#pragma once

#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

// What went wrong with a file of the working folder, in words for its user. The message names the
// file.
struct TableError : std::runtime_error
{
    TableError(const std::filesystem::path &file, const std::string &what);
    TableError(const std::filesystem::path &file, int systemError);
    TableError(const TableError &first, const std::string &rest); // several in one
    std::filesystem::path file;
};

class File
{
public:
    enum class Mode { Read, Change, Create };
    enum class Hold { Shared, Alone };

    File() = default;
    File(std::filesystem::path path, Mode mode);
    File(File &&other) noexcept;
    File &operator=(File &&other) noexcept;
    ~File();

    explicit operator bool() const { return handle_ >= 0; }
    const std::filesystem::path &path() const { return path_; }
    std::uint64_t size() const;
    bool stillInPlace() const; // false once another file took its name, or none has it

    // Reads as many bytes as there are, up to size.
    std::size_t read(std::uint64_t place, char *bytes, std::size_t size) const;
    void write(std::uint64_t place, std::string_view bytes);
    void cut(std::uint64_t size);                         // to this length
    void takePlaceOf(const std::filesystem::path &other); // in one step, when all is safe on the disk
    void sync();                                          // returns when all is safe on the disk

    // Takes bytes for this opening, or changes its hold on them. False when another has them.
    bool tryHold(std::uint64_t byte, std::uint64_t count, Hold hold);
    void letGo(std::uint64_t byte, std::uint64_t count);
    bool heldByAnother(std::uint64_t byte, std::uint64_t count) const; // any of them

private:
    [[noreturn]] void fail(int error) const { throw TableError(path_, error); }

    std::filesystem::path path_;
    int handle_ = -1;
};

// Makes a new or renamed file's place in its folder safe on the disk.
void syncFolder(const std::filesystem::path &folder);

// The file of this name in the folder, letter case ignored; the name itself when there is none.
std::filesystem::path fileNamed(const std::filesystem::path &folder, std::string_view name);
