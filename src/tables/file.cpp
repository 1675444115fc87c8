#include "tables/file.h"

#include "tables/text.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace {

std::string reason(int error)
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
    default:
        return std::string("error del sistema (") + std::strerror(error) + ")";
    }
}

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

} // namespace

TableError::TableError(const std::filesystem::path &path, const std::string &what)
    : std::runtime_error(path.filename().string() + ": " + what), file(path)
{
}

TableError::TableError(const std::filesystem::path &path, int systemError) : TableError(path, reason(systemError)) {}

TableError::TableError(const TableError &first, const std::string &rest)
    : std::runtime_error(first.what() + rest), file(first.file)
{
}

File::File(std::filesystem::path path, Mode mode) : path_(std::move(path))
{
    const int flags = mode == Mode::Read ? O_RDONLY : mode == Mode::Change ? O_RDWR : O_RDWR | O_CREAT | O_TRUNC;
    handle_ = ::open(path_.c_str(), flags | O_CLOEXEC, 0666);
    if (handle_ < 0)
        fail(errno);
}

File::File(File &&other) noexcept : path_(std::move(other.path_)), handle_(std::exchange(other.handle_, -1)) {}

File &File::operator=(File &&other) noexcept
{
    std::swap(path_, other.path_);
    std::swap(handle_, other.handle_);
    return *this;
}

File::~File()
{
    if (handle_ >= 0)
        ::close(handle_);
}

std::uint64_t File::size() const
{
    struct stat is
    {
    };
    if (::fstat(handle_, &is) != 0)
        fail(errno);
    return std::uint64_t(is.st_size);
}

bool File::stillInPlace() const
{
    struct stat mine
    {
    }, there{};
    return ::fstat(handle_, &mine) == 0 && ::stat(path_.c_str(), &there) == 0 && mine.st_dev == there.st_dev &&
           mine.st_ino == there.st_ino;
}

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
    while (!bytes.empty()) {
        const ssize_t put = ::pwrite(handle_, bytes.data(), bytes.size(), off_t(place));
        if (put < 0 && errno == EINTR)
            continue;
        if (put <= 0)
            fail(put < 0 ? errno : ENOSPC);
        place += std::uint64_t(put);
        bytes.remove_prefix(std::size_t(put));
    }
}

void File::cut(std::uint64_t size)
{
    if (::ftruncate(handle_, off_t(size)) != 0)
        fail(errno);
}

void File::takePlaceOf(const std::filesystem::path &other)
{
    sync();
    if (::rename(path_.c_str(), other.c_str()) != 0)
        fail(errno);
    path_ = other;
}

void File::sync()
{
    if (::fdatasync(handle_) != 0)
        fail(errno);
}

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
    struct flock lock = lockOf(byte, count, F_WRLCK);
    if (::fcntl(handle_, F_OFD_GETLK, &lock) != 0)
        fail(errno);
    return lock.l_type != F_UNLCK;
}

void syncFolder(const std::filesystem::path &folder)
{
    const int handle = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0)
        return; // a shared folder may not let itself be opened; its server keeps the order
    ::fsync(handle);
    ::close(handle);
}

std::filesystem::path fileNamed(const std::filesystem::path &folder, std::string_view name)
{
    std::filesystem::path exact = folder / name;
    std::error_code ignored;
    if (std::filesystem::exists(exact, ignored))
        return exact;
    for (const auto &entry : std::filesystem::directory_iterator(folder, ignored))
        if (sameName(entry.path().filename().string(), name))
            return entry.path();
    return exact;
}
