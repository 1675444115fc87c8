/*
 * Wraps the system's calls for files and folders and turns their failures into TableError, with a
 * reason in Spanish for the user. A File or Folder owns one open handle and remembers the device
 * and inode behind it, so it can tell later whether its path still leads to the same thing. New
 * content is meant to go into a created file, which takePlaceOf syncs and then renames over the
 * old one; syncFolder makes such a rename last. The functions named discard are for clearing up
 * and swallow errors.
 */
#include "tables/file.h"

#include "tables/text.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <dirent.h>
#include <fcntl.h>
#include <memory>
#include <optional>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>
#include <utility>

namespace {

using Status = struct stat;

constexpr std::size_t copiedAtOnce = 256u << 10;
constexpr char folderMoved[] = "alguien movió la carpeta mientras se usaba";

// Counts from the start of the file; a count of 0 would reach to its end, however far it grows.
// The braces zero the rest, as locks of an open file require the process number to be 0.
struct flock lockOf(std::uint64_t byte, std::uint64_t count, short type)
{
    struct flock lock
    {
    };
    lock.l_type = type;
    lock.l_whence = SEEK_SET;
    lock.l_start = off_t(byte);
    lock.l_len = off_t(count);
    return lock;
}

// Gives nothing for a missing path and throws for other failures. A link is described itself, not
// what it leads to.
std::optional<Status> statusOf(const std::filesystem::path &path)
{
    Status status{};
    if (::lstat(path.c_str(), &status) == 0)
        return status;
    if (errno != ENOENT && errno != ENOTDIR)
        throw TableError(path, errno);
    return std::nullopt;
}

// Who may use a file or folder.
class Rights
{
public:
    // A link as model gives no rights, nor does a missing one. The access list is asked for its
    // size first, and dropped if it has changed by the time it is read.
    explicit Rights(const std::filesystem::path &model) : status_(statusOf(model))
    {
        if (status_ && S_ISLNK(status_->st_mode))
            status_.reset();
        if (const ssize_t size = status_ ? ::lgetxattr(model.c_str(), listName, nullptr, 0) : 0; size > 0) {
            list_.resize(std::size_t(size));
            if (::lgetxattr(model.c_str(), listName, list_.data(), list_.size()) != size)
                list_.clear();
        }
    }
    explicit operator bool() const { return status_.has_value(); }

    // Only the administrator can give a file away, and some disks know no rights: none of it is an error.
    void giveTo(int handle) const
    {
        if (!status_)
            return;
        // Whoever can't give the file to another owner may still be able to give it to the group.
        // Of the mode, files keep only reading and writing, while folders also keep the sticky and
        // set-group-ID bits.
        if (::fchown(handle, status_->st_uid, status_->st_gid) != 0)
            std::ignore = ::fchown(handle, uid_t(-1), status_->st_gid);
        ::fchmod(handle, status_->st_mode & (S_ISDIR(status_->st_mode) ? 03777 : 0666));
        // Where a list exists, the group bits of the mode are its mask, so the mode alone wouldn't
        // carry over the group's own rights.
        if (!list_.empty())
            ::fsetxattr(handle, listName, list_.data(), list_.size(), 0);
    }

private:
    static constexpr char listName[] = "system.posix_acl_access";

    std::optional<Status> status_;
    std::string list_; // of further users and groups
};

// The user knows a folder by its own name, not by the path that a Folder gives.
[[noreturn]] void failFolder(const std::filesystem::path &folder, int error)
{
    // Resolves a path such as /proc/self/fd/5 to the real folder; if that fails, the path is shown
    // as it came.
    std::error_code unknown;
    const std::filesystem::path name = canonical(folder, unknown);
    throw TableError(unknown ? folder : name, error);
}

// Makes paths only of the names that are wanted: it is asked whenever a table is opened.
template <class Wanted>
std::vector<std::filesystem::path> listed(const std::filesystem::path &folder, const Wanted &wanted)
{
    // readdir returns null both at the end and on failure, so errno is cleared before each call to
    // tell them apart. When opendir fails, the loop is skipped and its errno is the one examined
    // below; a missing folder counts as empty.
    const std::unique_ptr<DIR, int (*)(DIR *)> entries(::opendir(folder.c_str()), ::closedir);
    std::vector<std::filesystem::path> files;
    while (const dirent *entry = entries ? (errno = 0, ::readdir(entries.get())) : nullptr)
        if (const std::string_view name = entry->d_name; name != "." && name != ".." && wanted(name))
            files.push_back(folder / name);
    if (const int error = errno; error != 0 && error != ENOENT)
        failFolder(folder, error);
    // readdir promises no order.
    std::ranges::sort(files, {}, &std::filesystem::path::native);
    return files;
}

} // namespace

std::string reasonOf(int error)
{
    switch (error) {
    case ENOENT:
        return "el archivo no existe";
    case EACCES:
    case EPERM:
    case EROFS:
        return "no hay permiso para leer o escribir el archivo";
    case ENOSPC:
    case EDQUOT:
    case EFBIG:
        return "el disco está lleno";
    case EMFILE:
    case ENFILE:
        return "hay demasiados archivos abiertos";
    case EIO:
        return "error de lectura o escritura";
    // Opening with O_NOFOLLOW gives ELOOP for a link, opening a folder for writing gives EISDIR,
    // and the constructor of File reports ENXIO for other things that aren't regular files.
    case ELOOP:
    case EISDIR:
    case ENXIO:
        return "es un enlace, una carpeta u otra cosa que un archivo común";
    // Raised by write and cut here, for a file with more than one name.
    case EMLINK:
        return "el archivo es un enlace; reemplácelo por una copia";
    case ENOTDIR:
        return "la carpeta no existe";
    default:
        return "error del sistema número " + std::to_string(error);
    }
}

// The message carries only the file's name; the full path stays in `file`.
TableError::TableError(const std::filesystem::path &path, const std::string &what)
    : std::runtime_error(path.filename().string() + ": " + what), file(path)
{
}

TableError::TableError(const std::filesystem::path &path, int error) : TableError(path, reasonOf(error))
{
    systemError = error;
}

TableError::TableError(const TableError &first, const std::string &rest)
    : std::runtime_error(first.what() + rest), file(first.file), systemError(first.systemError)
{
}

// Delegates to File() first, so the object counts as built and its destructor closes the handle
// when something below throws.
File::File(std::filesystem::path path, Mode mode, const std::filesystem::path &model) : File()
{
    path_ = std::move(path);
    constexpr int always = O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK; // opening a pipe would wait for ever
    if (mode == Mode::Create) {
        // Read before the removal, since the model may be the very file that is removed.
        const Rights rights(model);
        removeFile(path_);
        // O_EXCL refuses a file that someone else made under this name after the removal. With a
        // model, only the owner has access until the rights are handed over.
        handle_ = ::open(path_.c_str(), always | O_RDWR | O_CREAT | O_EXCL, rights ? 0600 : 0666);
        if (handle_ >= 0)
            rights.giveTo(handle_);
    } else {
        handle_ = ::open(path_.c_str(), always | (mode == Mode::Read ? O_RDONLY : O_RDWR), 0);
    }
    Status status{};
    if (handle_ < 0 || ::fstat(handle_, &status) != 0)
        fail(errno);
    if (!S_ISREG(status.st_mode))
        fail(ENXIO);
    identity_ = {status.st_dev, status.st_ino};
    // Writing would also change the file under its other names, so write and cut refuse.
    linked_ = status.st_nlink > 1;
}

File::File(File &&other) noexcept
    : path_(std::move(other.path_)), handle_(std::exchange(other.handle_, -1)), identity_(other.identity_),
      linked_(other.linked_)
{
}

// The former file passes to `other` and is closed, and its locks released, only when that one is
// destroyed.
File &File::operator=(File &&other) noexcept
{
    std::swap(path_, other.path_);
    std::swap(handle_, other.handle_);
    std::swap(identity_, other.identity_);
    std::swap(linked_, other.linked_);
    return *this;
}

File::~File()
{
    if (handle_ >= 0)
        ::close(handle_);
}

std::uint64_t File::size() const
{
    Status is{};
    if (::fstat(handle_, &is) != 0)
        fail(errno);
    return std::uint64_t(is.st_size);
}

bool File::stillInPlace() const
{
    return identityOf(path_) == identity_;
}

// Goes on after partial reads, so fewer bytes than asked for mean that the file ends there.
std::size_t File::read(std::uint64_t place, char *bytes, std::size_t size) const
{
    std::size_t done = 0;
    while (done < size) {
        const ssize_t got = ::pread(handle_, bytes + done, size - done, off_t(place + done));
        if (got < 0 && errno == EINTR)
            continue;
        if (got < 0)
            fail(errno);
        if (got == 0)
            break;
        done += std::size_t(got);
    }
    return done;
}

void File::write(std::uint64_t place, std::string_view bytes)
{
    if (linked_)
        fail(EMLINK);
    while (!bytes.empty()) {
        const ssize_t put = ::pwrite(handle_, bytes.data(), bytes.size(), off_t(place));
        if (put < 0 && errno == EINTR)
            continue;
        // A write that puts nothing is treated as a full disk; otherwise the loop might never end.
        if (put <= 0)
            fail(put < 0 ? errno : ENOSPC);
        place += std::uint64_t(put);
        bytes.remove_prefix(std::size_t(put));
    }
}

void File::copyFrom(const File &other)
{
    const auto bytes = std::make_unique_for_overwrite<char[]>(copiedAtOnce);
    // 600 KiB go over as 256, 256 and 88, then a read of 0 bytes ends the loop. Nothing is cut, so
    // a longer target keeps its tail.
    for (std::uint64_t done = 0; const std::size_t got = other.read(done, bytes.get(), copiedAtOnce); done += got)
        write(done, {bytes.get(), got});
}

void File::cut(std::uint64_t size)
{
    if (linked_)
        fail(EMLINK);
    if (::ftruncate(handle_, off_t(size)) != 0)
        fail(errno);
}

void File::takePlaceOf(const std::filesystem::path &other)
{
    // The content must reach the disk before the name does, or a crash could leave the name on an
    // incomplete file.
    sync();
    moveFile(path_, other);
    // The handle and its locks stay as they are; only later checks and messages need the new name.
    path_ = other;
}

void File::sync()
{
    if (::fdatasync(handle_) != 0)
        fail(errno);
}

// Only starts the writing and ignores failure, so a later sync has less to wait for but is still
// needed.
void File::beginSync()
{
    ::sync_file_range(handle_, 0, 0, SYNC_FILE_RANGE_WRITE);
}

// These locks belong to the open file, not to the process: two File objects on one file exclude
// each other even within one program. An exclusive hold needs a file opened for writing.
bool File::tryHold(std::uint64_t byte, std::uint64_t count, Hold hold)
{
    struct flock lock = lockOf(byte, count, hold == Hold::Shared ? F_RDLCK : F_WRLCK);
    while (::fcntl(handle_, F_OFD_SETLK, &lock) != 0) {
        if (errno == EAGAIN || errno == EACCES)
            return false;
        if (errno != EINTR)
            fail(errno);
    }
    return true;
}

void File::letGo(std::uint64_t byte, std::uint64_t count)
{
    struct flock lock = lockOf(byte, count, F_UNLCK);
    ::fcntl(handle_, F_OFD_SETLK, &lock);
}

bool File::heldByAnother(std::uint64_t byte, std::uint64_t count) const
{
    // Asks as if for an exclusive lock, so shared holds of others count too, while its own don't.
    // The answer may be outdated as soon as it is given.
    struct flock lock = lockOf(byte, count, F_WRLCK);
    if (::fcntl(handle_, F_OFD_GETLK, &lock) != 0)
        fail(errno);
    return lock.l_type != F_UNLCK;
}

// The system's own name for an open folder lets all that works on paths work relative to it.
Folder::Folder(const std::filesystem::path &name, Link link) : name_(link == Link::Followed ? name / "" : name)
{
    // With Link::Followed the name ends in a slash, which makes the system follow a link there in
    // spite of O_NOFOLLOW.
    handle_ = ::open(name_.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC, 0);
    Status status{};
    if (handle_ < 0 || ::fstat(handle_, &status) != 0) {
        // Saved before close can change it. The destructor doesn't run for a constructor that
        // throws, so the handle is closed here.
        const int error = errno;
        if (handle_ >= 0)
            ::close(handle_);
        throw TableError(name, error);
    }
    identity_ = {status.st_dev, status.st_ino};
    // Leads to the folder even after it was renamed, but only while the handle is open.
    path_ = "/proc/self/fd/" + std::to_string(handle_);
}

Folder Folder::make(const std::filesystem::path &beginning)
{
    // The "." makes the system follow a parent that is a link, and stands for the current folder
    // when the parent is empty.
    const Rights rights(beginning.parent_path() / ".");
    std::string name = beginning.string() + "XXXXXX";
    if (::mkdtemp(name.data()) == nullptr)
        failFolder(beginning.parent_path(), errno);
    Folder folder(name);
    if (!filesIn(folder.path()).empty()) // another one has taken its name already
        throw TableError(name, folderMoved);
    // mkdtemp makes the folder for its owner alone; others get access only after the check.
    rights.giveTo(folder.handle_);
    return folder;
}

Folder::Folder(Folder &&other) noexcept
    : name_(std::move(other.name_)), path_(std::move(other.path_)), handle_(std::exchange(other.handle_, -1)),
      identity_(other.identity_)
{
}

Folder::~Folder()
{
    if (handle_ >= 0)
        ::close(handle_);
}

void Folder::checkInPlace() const
{
    // A name ending in a slash has no filename part, so its parent path is the name without the
    // slash.
    if (identityOf(name_) != identity_)
        throw TableError(name_.has_filename() ? name_ : name_.parent_path(), folderMoved);
}

void Folder::moveTo(const std::filesystem::path &name) const
{
    // A rename goes by name, not by handle, so the identity is checked before and again after it.
    // name_ keeps the old name, and a later discard therefore leaves the moved folder alone.
    checkInPlace();
    moveFile(name_, name);
    if (identityOf(name) != identity_)
        throw TableError(name_, folderMoved);
}

void Folder::discard() const noexcept
try {
    // Something else may stand under the name by now; it must not be deleted.
    if (identityOf(name_) != identity_)
        return;
    for (const auto &file : filesIn(path_))
        ::discard(file);
    ::discard(name_);
} catch (const std::exception &) {
    // It stays for the next one who clears up.
}

bool isThere(const std::filesystem::path &path)
{
    return statusOf(path).has_value();
}

// When the path is missing or can't be reached, the status stays zero and the answer is false. A
// link to a folder isn't one.
bool isFolder(const std::filesystem::path &path)
{
    Status status{};
    if (::lstat(path.c_str(), &status) != 0 && errno != ENOENT && errno != ENOTDIR && errno != EACCES)
        throw TableError(path, errno);
    return S_ISDIR(status.st_mode);
}

std::uint64_t sizeOf(const std::filesystem::path &path)
{
    return std::uint64_t(statusOf(path).value_or(Status{}).st_size);
}

// A missing path gives zeros rather than an error, so callers can simply compare.
File::Identity identityOf(const std::filesystem::path &path)
{
    const Status status = statusOf(path).value_or(Status{});
    return {status.st_dev, status.st_ino};
}

void removeFile(const std::filesystem::path &path)
{
    if (::unlink(path.c_str()) != 0 && errno != ENOENT)
        throw TableError(path, errno);
}

void discard(const std::filesystem::path &path) noexcept
{
    // Linux answers EISDIR when unlink meets a folder; rmdir then removes it only if it is empty.
    if (::unlink(path.c_str()) != 0 && errno == EISDIR)
        ::rmdir(path.c_str());
}

// An existing target is replaced in one step, so nobody finds the name missing in between. Both
// paths must lie on the same file system.
void moveFile(const std::filesystem::path &from, const std::filesystem::path &to)
{
    if (::rename(from.c_str(), to.c_str()) != 0)
        throw TableError(to, errno);
}

void replaceFile(const std::filesystem::path &from, const std::filesystem::path &to)
{
    // Removes other spellings that sameName takes for the same name. The exact one is left for the
    // rename to replace.
    for (const auto &other : filesNamed(to.parent_path(), to.filename().native()))
        if (other != to)
            removeFile(other);
    moveFile(from, to);
}

void checkReplaceable(const std::filesystem::path &path)
{
    const auto file = statusOf(path);
    if (!file)
        return;
    if (S_ISDIR(file->st_mode))
        throw TableError(path, EISDIR);
    const Status folder = statusOf(path.parent_path() / ".").value_or(Status{});
    const uid_t user = ::geteuid();
    // In a folder with the sticky bit, only root and the owners of the file or the folder may
    // rename over a file. Checking it beforehand gives a clearer message than the failed rename
    // would.
    if ((folder.st_mode & S_ISVTX) != 0 && user != 0 && user != file->st_uid && user != folder.st_uid)
        throw TableError(path, "en esta carpeta solo su dueño puede reemplazar el archivo");
}

void syncFolder(const std::filesystem::path &folder)
{
    const int handle = ::open((folder / ".").c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC, 0);
    // errno is read before close can overwrite it.
    const int error = handle < 0 || ::fsync(handle) != 0 ? errno : 0;
    if (handle >= 0)
        ::close(handle);
    // A shared folder may not let itself be opened or synced; its server keeps the order.
    if (error != 0 && error != EACCES && error != EINVAL && error != ENOTSUP)
        failFolder(folder, error);
}

std::vector<std::filesystem::path> filesIn(const std::filesystem::path &folder)
{
    return listed(folder, [](std::string_view) { return true; });
}

std::filesystem::path fileNamed(const std::filesystem::path &folder, std::string_view name)
{
    std::filesystem::path exact = folder / name;
    std::error_code ignored;
    if (std::filesystem::exists(exact, ignored))
        return exact;
    // The exact name was tried first, so another spelling is taken only when that is absent. If
    // nothing matches, the exact path is returned, for the caller to create or to name in an
    // error.
    for (const auto &entry : std::filesystem::directory_iterator(folder, ignored))
        if (sameName(entry.path().filename().native(), name))
            return entry.path();
    return exact;
}

std::vector<std::filesystem::path> filesNamed(const std::filesystem::path &folder, std::string_view name)
{
    return listed(folder, [&](std::string_view other) { return sameName(other, name); });
}
