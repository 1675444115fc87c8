// An open file of the working folder: whole reads and writes at a place, and locks on single
// bytes. The locks belong to this opening of the file: two openings exclude each other even in
// one process, and the system frees them when a process dies.
//
// Several people write to that folder. So nothing here follows a link or writes to a file that has a
// second name, and a new file is given to those who can use the file that it is modelled on. All that
// the table store does to files passes through here.
#pragma once

#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// What went wrong with a file of the working folder, in words for its user. The message names the
// file.
struct TableError : std::runtime_error
{
    TableError(const std::filesystem::path &file, const std::string &what);
    TableError(const std::filesystem::path &file, int systemError);
    TableError(const TableError &first, const std::string &rest); // several in one
    std::filesystem::path file;
    int systemError = 0; // none when the fault lies in what the file holds
};

std::string reasonOf(int systemError); // in those words

class File
{
public:
    enum class Mode { Read, Change, Create };
    enum class Hold { Shared, Alone };

    // Tells a file from another one that takes its name.
    struct Identity
    {
        std::uint64_t device = 0, number = 0;
        friend bool operator==(const Identity &, const Identity &) = default;
    };

    File() = default;
    // Opens a plain file. A created one is new, in place of whatever had its name, and has the owner,
    // group and permissions of `model`, if there is one, as far as this user can give them.
    File(std::filesystem::path path, Mode mode, const std::filesystem::path &model = {});
    File(File &&other) noexcept;
    File &operator=(File &&other) noexcept;
    ~File();

    explicit operator bool() const { return handle_ >= 0; }
    const std::filesystem::path &path() const { return path_; }
    Identity identity() const { return identity_; }
    std::uint64_t size() const;
    bool stillInPlace() const;              // false once another file took its name, or none has it
    bool linked() const { return linked_; } // it had a second name when it was opened

    // Reads as many bytes as there are, up to size.
    std::size_t read(std::uint64_t place, char *bytes, std::size_t size) const;
    void write(std::uint64_t place, std::string_view bytes);
    void copyFrom(const File &other);                     // all of it, into this empty file
    void cut(std::uint64_t size);                         // to this length
    void takePlaceOf(const std::filesystem::path &other); // in one step, when all is safe on the disk
    void sync();                                          // returns when all is safe on the disk
    void beginSync();                                     // of several files, before waiting for the first

    // Takes bytes for this opening, or changes its hold on them. False when another has them.
    bool tryHold(std::uint64_t byte, std::uint64_t count, Hold hold);
    void letGo(std::uint64_t byte, std::uint64_t count);
    bool heldByAnother(std::uint64_t byte, std::uint64_t count) const; // any of them

private:
    [[noreturn]] void fail(int error) const { throw TableError(path_, error); }

    std::filesystem::path path_;
    int handle_ = -1;
    Identity identity_;
    bool linked_ = false;
};

// A folder that is kept open. The paths that it gives lead into it whatever takes its name meanwhile, and
// serve as long as it lives.
class Folder
{
public:
    enum class Link { Refused, Followed }; // only one that the user picked is followed

    explicit Folder(const std::filesystem::path &name, Link link = Link::Refused);
    // A new one whose name begins so, for those who can use the folder in which it stands.
    static Folder make(const std::filesystem::path &beginning);
    Folder(Folder &&other) noexcept;
    ~Folder();

    const std::filesystem::path &path() const { return path_; }
    std::filesystem::path operator/(const std::filesystem::path &file) const { return path_ / file; }

    // Both throw TableError when its name no longer leads to it.
    void checkInPlace() const;
    void moveTo(const std::filesystem::path &name) const;
    // Removes it with its files, as far as that can be done; not when it has been moved, by whomever.
    void discard() const noexcept;

private:
    std::filesystem::path name_, path_;
    int handle_ = -1;
    File::Identity identity_;
};

// What has this name: a link counts as itself.
bool isThere(const std::filesystem::path &path);
bool isFolder(const std::filesystem::path &path);
std::uint64_t sizeOf(const std::filesystem::path &path); // 0 when nothing has it
File::Identity identityOf(const std::filesystem::path &path);

void removeFile(const std::filesystem::path &path);       // if there is one
void discard(const std::filesystem::path &path) noexcept; // a file or an empty folder, if it can be removed
void moveFile(const std::filesystem::path &from, const std::filesystem::path &to);
// The same, also in place of those that have the name in another letter case.
void replaceFile(const std::filesystem::path &from, const std::filesystem::path &to);
// Throws TableError when this user can't put another file in its place.
void checkReplaceable(const std::filesystem::path &path);

// Makes a new or renamed file's place in its folder safe on the disk.
void syncFolder(const std::filesystem::path &folder);
std::vector<std::filesystem::path> filesIn(const std::filesystem::path &folder); // by name

// The file of this name in the folder, letter case ignored; the name itself when there is none.
std::filesystem::path fileNamed(const std::filesystem::path &folder, std::string_view name);
// All that have this name in some letter case, by name.
std::vector<std::filesystem::path> filesNamed(const std::filesystem::path &folder, std::string_view name);
