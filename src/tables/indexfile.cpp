/*
 * Gives SQLite a set of file functions that do their work through File. SQLite calls openFile(),
 * which builds an Opened in the room that SQLite provides, and later calls find the File again
 * with fileOf(). Exceptions can't cross SQLite, so guarded() parks them in `fault` and returns an
 * error code; throwFileFault() throws them again when SQLite has returned. Both must happen on one
 * thread, since `fault` belongs to the thread.
 */
#include "tables/indexfile.h"

#include "tables/file.h"

#include <cstring>
#include <sqlite3.h>
#include <utility>

namespace {

thread_local std::exception_ptr fault; // which can't pass through SQLite

template <class Work> int guarded(const Work &work)
{
    try {
        work();
        return SQLITE_OK;
    } catch (...) {
        // The first fault is the cause. SQLite may call on to clean up, and what fails then
        // mustn't hide it.
        if (!fault)
            fault = std::current_exception();
        return SQLITE_IOERR;
    }
}

struct Opened : sqlite3_file
{
    File file;
};

File &fileOf(sqlite3_file *opened)
{
    return static_cast<Opened *>(opened)->file;
}

// SQLite expects zeros where the file ends too early. With 100 bytes asked for and 30 there, bytes
// 30 to 99 become 0 and the result is a short read, which it doesn't take for a fault of the disk.
int readBytes(sqlite3_file *opened, void *into, int size, sqlite3_int64 place)
{
    char *bytes = static_cast<char *>(into);
    std::size_t got = 0;
    const int result = guarded([&] { got = fileOf(opened).read(std::uint64_t(place), bytes, std::size_t(size)); });
    std::memset(bytes + got, 0, std::size_t(size) - got);
    return result == SQLITE_OK && got < std::size_t(size) ? SQLITE_IOERR_SHORT_READ : result;
}

int writeBytes(sqlite3_file *opened, const void *bytes, int size, sqlite3_int64 place)
{
    return guarded([&] {
        fileOf(opened).write(std::uint64_t(place), {static_cast<const char *>(bytes), std::size_t(size)});
    });
}

const sqlite3_io_methods methods{
    .iVersion = 1,
    .xClose = [](sqlite3_file *opened) { return std::destroy_at(static_cast<Opened *>(opened)), SQLITE_OK; },
    .xRead = readBytes,
    .xWrite = writeBytes,
    .xTruncate = [](sqlite3_file *opened,
                    sqlite3_int64 size) { return guarded([&] { fileOf(opened).cut(std::uint64_t(size)); }); },
    .xSync = [](sqlite3_file *opened, int) { return guarded([&] { fileOf(opened).sync(); }); },
    .xFileSize = [](sqlite3_file *opened,
                    sqlite3_int64 *size) { return guarded([&] { *size = sqlite3_int64(fileOf(opened).size()); }); },
    .xLock = [](sqlite3_file *, int) { return SQLITE_OK; },
    .xUnlock = [](sqlite3_file *, int) { return SQLITE_OK; },
    .xCheckReservedLock = [](sqlite3_file *, int *reserved) { return *reserved = 0, SQLITE_OK; },
    .xFileControl = [](sqlite3_file *, int, void *) { return SQLITE_NOTFOUND; },
    .xSectorSize = [](sqlite3_file *) { return 4096; },
    .xDeviceCharacteristics = [](sqlite3_file *) { return SQLITE_IOCAP_POWERSAFE_OVERWRITE; },
};

// For a change that begins. A new journal is written to only when its place in the folder is safe, and with it
// that of a new index.
File journalForChange(const char *name)
{
    if (sizeOf(name) > 0)
        if (File journal(name, File::Mode::Change); !journal.linked())
            return journal;
    File journal(name, File::Mode::Create, sqlite3_filename_database(name));
    syncFolder(journal.path().parent_path());
    return journal;
}

int openFile(sqlite3_vfs *, const char *name, sqlite3_file *room, int flags, int *granted)
{
    // SQLite calls xClose when this is set, even after a failed opening. So it stays null until an
    // Opened really stands in the room.
    room->pMethods = nullptr;
    if ((flags & (SQLITE_OPEN_MAIN_DB | SQLITE_OPEN_MAIN_JOURNAL)) == 0)
        return SQLITE_CANTOPEN; // a journal can name further files: none of them is ours
    if (granted != nullptr)
        *granted = flags;
    return guarded([&] {
        File file = (flags & SQLITE_OPEN_CREATE) != 0 ? journalForChange(name) : File(name, File::Mode::Change);
        new (room) Opened{{&methods}, std::move(file)};
    });
}

sqlite3_vfs makeWay()
{
    sqlite3_vfs way = *sqlite3_vfs_find(nullptr); // for the time and for random numbers
    way.zName = "tables";
    way.szOsFile = sizeof(Opened);
    way.mxPathname = 4096;
    way.xOpen = openFile;
    way.xDelete = [](sqlite3_vfs *, const char *name, int) { return guarded([&] { removeFile(name); }); };
    // An empty file counts as absent, so an empty journal isn't taken for one to roll back.
    way.xAccess = [](sqlite3_vfs *, const char *name, int, int *there) {
        return guarded([&] { *there = sizeOf(name) > 0; });
    };
    // Names stay as they are given. One of `size` bytes or more would lose its end to the closing
    // zero, and is refused.
    way.xFullPathname = [](sqlite3_vfs *, const char *name, int size, char *full) {
        return sqlite3_snprintf(size, full, "%s", name),
               std::strlen(name) < std::size_t(size) ? SQLITE_OK : SQLITE_CANTOPEN;
    };
    return way;
}

} // namespace

// Registers at the first call and not as the default, so other databases of the process keep their
// own way. An old fault is dropped, lest it be taken for one of the database opened next.
const char *indexFiles()
{
    static sqlite3_vfs way = makeWay();
    [[maybe_unused]] static const int registered = sqlite3_vfs_register(&way, 0);
    fault = nullptr;
    return way.zName;
}

void throwFileFault()
{
    if (fault)
        std::rethrow_exception(std::exchange(fault, nullptr));
}
