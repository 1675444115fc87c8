#include "tables/index.h"

#include "tables/file.h"
#include "tables/key.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <sqlite3.h>
#include <thread>

namespace {

constexpr std::size_t numberSize = 4; // a key is followed by its row's number, high byte first
constexpr std::size_t sortedAtOnce = 64u << 20;
constexpr std::uint32_t stateRow = 0; // among the images

void appendNumber(std::string &bytes, std::uint64_t number, std::size_t size)
{
    while (size-- > 0)
        bytes += char(number >> (8 * size));
}

std::uint64_t numberAt(const char *bytes, std::size_t size)
{
    std::uint64_t number = 0;
    for (std::size_t i = 0; i < size; ++i)
        number = number << 8 | static_cast<unsigned char>(bytes[i]);
    return number;
}

std::string_view column(sqlite3_stmt *statement, int place)
{
    const auto *bytes = static_cast<const char *>(sqlite3_column_blob(statement, place));
    return {bytes, std::size_t(sqlite3_column_bytes(statement, place))};
}

void bindBytes(sqlite3_stmt *statement, int place, std::string_view bytes)
{
    sqlite3_bind_blob(statement, place, bytes.data(), int(bytes.size()), SQLITE_STATIC);
}

// Readers hold a change up for microseconds, a change holds readers up for as long as the disk takes.
int waitALittle(void *, int times)
{
    std::this_thread::sleep_for(std::chrono::microseconds(std::min(50 << std::min(times, 7), 5000)));
    return times < 12000;
}

// Changes when the catalogue wants other keys, so that an older index is built again.
int formOf(const TableDefinition &table)
{
    std::uint32_t hash = 2166136261u;
    const auto mix = [&](std::uint32_t value) { hash = (hash ^ value) * 16777619u; };
    for (const TagDefinition &tag : table.tags) {
        for (char c : tag.name)
            mix(static_cast<unsigned char>(c));
        for (const KeyPart &part : tag.parts) {
            mix(part.field);
            mix(std::uint32_t(table.fields[part.field].width * 2 + part.downward));
        }
    }
    return int(hash & 0x7FFFFFFF);
}

// Keys of one tag, each with its row's number, put into order a part at a time.
class Keys
{
public:
    explicit Keys(std::size_t size) : size_(size + numberSize) {}

    std::string &bytes() { return bytes_; }
    bool full() const { return bytes_.size() >= sortedAtOnce; }

    template <class Take> void takeInOrder(const Take &take)
    {
        const std::size_t count = bytes_.size() / size_;
        const std::size_t shared = sharedStart(count);
        order_.clear();
        for (std::size_t i = 0; i < count; ++i)
            order_.push_back({leading(i, shared), std::uint32_t(i)});
        const auto before = [&](const Place &a, const Place &b) {
            return a.leading != b.leading ? a.leading < b.leading : std::memcmp(at(a.number), at(b.number), size_) < 0;
        };
        if (!std::is_sorted(order_.begin(), order_.end(), before))
            std::sort(order_.begin(), order_.end(), before);
        for (const Place &place : order_)
            take(std::string_view(at(place.number), size_));
        bytes_.clear();
    }

private:
    struct Place
    {
        std::uint64_t leading; // the first bytes in which keys differ, as a number: quick to compare
        std::uint32_t number;
    };

    const char *at(std::size_t i) const { return bytes_.data() + i * size_; }

    std::size_t sharedStart(std::size_t count) const
    {
        std::size_t shared = size_;
        for (std::size_t i = 1; i < count; ++i)
            shared = std::size_t(std::mismatch(at(0), at(0) + shared, at(i)).first - at(0));
        return shared;
    }

    std::uint64_t leading(std::size_t i, std::size_t from) const
    {
        const std::size_t size = std::min<std::size_t>(8, size_ - from);
        return numberAt(at(i) + from, size) << (8 * (8 - size) % 64);
    }

    std::size_t size_;
    std::string bytes_;
    std::vector<Place> order_;
};

} // namespace

// A statement in use: it holds the index still until it ends.
class Index::Running
{
public:
    explicit Running(sqlite3_stmt *statement) : statement_(statement) {}
    ~Running() { sqlite3_reset(statement_); }
    Running(const Running &) = delete;

    bool next(const Index &index)
    {
        const int result = sqlite3_step(statement_);
        if (result != SQLITE_ROW && result != SQLITE_DONE)
            index.fail();
        return result == SQLITE_ROW;
    }

private:
    sqlite3_stmt *statement_;
};

void Index::Closer::operator()(sqlite3 *database) const { sqlite3_close(database); }

void Index::Closer::operator()(sqlite3_stmt *statement) const { sqlite3_finalize(statement); }

void Index::fail() const
{
    switch (sqlite3_errcode(database_.get()) & 0xFF) {
    case SQLITE_FULL:
        throw TableError(path_, "el disco está lleno");
    case SQLITE_READONLY:
    case SQLITE_CANTOPEN:
    case SQLITE_PERM:
    case SQLITE_AUTH:
        throw TableError(path_, "no hay permiso para leer o escribir el archivo");
    case SQLITE_BUSY:
        throw TableError(path_, "otro usuario retiene el archivo");
    case SQLITE_IOERR:
        throw TableError(path_, "error de lectura o escritura");
    case SQLITE_NOTADB:
        throw TableError(path_, "el índice tiene una forma desconocida; reconstruya los índices");
    default:
        throw TableError(path_, "el índice está dañado; reconstruya los índices");
    }
}

void Index::run(const std::string &sql) const
{
    if (sqlite3_exec(database_.get(), sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        fail();
}

Index::Statement Index::prepare(const std::string &sql) const
{
    sqlite3_stmt *statement = nullptr;
    if (sqlite3_prepare_v3(database_.get(), sql.c_str(), -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
        fail();
    return Statement(statement);
}

Index::Index(const std::filesystem::path &path, const TableDefinition &table, int flags)
    : path_(path), table_(table), up_(table.tags.size()), down_(table.tags.size()), add_(table.tags.size()),
      remove_(table.tags.size())
{
    sqlite3 *database = nullptr;
    const int result = sqlite3_open_v2(path.c_str(), &database, flags | SQLITE_OPEN_NOMUTEX, nullptr);
    database_.reset(database);
    if (result != SQLITE_OK)
        fail();
    sqlite3_busy_handler(database, waitALittle, nullptr);
}

Index::Index(const std::filesystem::path &path, const TableDefinition &table)
    : Index(path, table, SQLITE_OPEN_READWRITE)
{
    // The journal keeps working in a shared network folder, which other ways of writing don't.
    run("PRAGMA journal_mode=TRUNCATE; PRAGMA synchronous=FULL; PRAGMA trusted_schema=OFF");
    Statement form = prepare("PRAGMA user_version");
    Running running(form.get());
    current_ = running.next(*this) && sqlite3_column_int(form.get(), 0) == formOf(table);
    if (!current_)
        return;
    begin_ = prepare("BEGIN IMMEDIATE");
    commit_ = prepare("COMMIT");
    allImages_ = prepare("SELECT row, bytes FROM images");
    putImage_ = prepare("REPLACE INTO images VALUES(?,?)");
}

Index::~Index()
{
    // Statements go before their database.
    for (auto *made : {&up_, &down_, &add_, &remove_})
        made->clear();
    for (auto *made : {&begin_, &commit_, &allImages_, &putImage_})
        made->reset();
    // Leaves no empty journal behind, unless somebody else needs it.
    sqlite3_exec(database_.get(), "PRAGMA journal_mode=DELETE", nullptr, nullptr, nullptr);
}

sqlite3_stmt *Index::tagStatement(std::vector<Statement> &made, int tag, const char *before, const char *after)
{
    Statement &statement = made[std::size_t(tag)];
    if (!statement)
        statement = prepare(before + std::string(table_.tags[std::size_t(tag)].name) + after);
    return statement.get();
}

std::string Index::boundFor(std::string_view prefix, bool backward)
{
    return backward ? std::string(prefix) + std::string(256, '\xFF') : std::string(prefix);
}

std::string Index::entry(const TableDefinition &table, const TagDefinition &tag, std::string_view row,
                         std::uint32_t number)
{
    std::string entry;
    appendKey(entry, table, tag, row);
    appendNumber(entry, number, numberSize);
    return entry;
}

bool Index::read(int tag, std::string &bound, std::string_view prefix, bool backward, std::size_t count,
                 const std::function<void(const std::vector<std::uint32_t> &, const Images &)> &take)
{
    sqlite3_stmt *statement = backward ? tagStatement(down_, tag, "SELECT k FROM ", " WHERE k<? ORDER BY k DESC")
                                       : tagStatement(up_, tag, "SELECT k FROM ", " WHERE k>=? ORDER BY k");
    static thread_local std::vector<std::uint32_t> rows;
    rows.clear();
    Running running(statement);
    bindBytes(statement, 1, bound);
    std::string_view key;
    bool more = true;
    while (rows.size() < count && (more = running.next(*this))) {
        const std::string_view found = column(statement, 0);
        if (found.size() < numberSize || !found.starts_with(prefix)) {
            more = false;
            break;
        }
        key = found;
        rows.push_back(std::uint32_t(numberAt(key.data() + key.size() - numberSize, numberSize)));
        if (rows.size() == count)
            bound.assign(key).append(backward ? 0 : 1, '\0');
    }
    if (!rows.empty()) {
        refreshImages();
        take(rows, images_);
    }
    return more;
}

void Index::refreshImages()
{
    std::uint32_t version = 0;
    sqlite3_file_control(database_.get(), "main", SQLITE_FCNTL_DATA_VERSION, &version);
    if (imagesKnown_ && version == imagesVersion_ && sqlite3_get_autocommit(database_.get()) != 0)
        return;
    images_.clear();
    Running running(allImages_.get());
    while (running.next(*this)) {
        const auto row = std::uint32_t(sqlite3_column_int64(allImages_.get(), 0));
        const std::string_view bytes = column(allImages_.get(), 1);
        if (row != stateRow)
            images_.emplace(row, bytes);
        else if (bytes.size() == 16)
            state_ = {numberAt(bytes.data(), 8), numberAt(bytes.data() + 8, 8)};
    }
    imagesVersion_ = version;
    imagesKnown_ = true;
}

const Index::Images &Index::images()
{
    imagesKnown_ = false;
    refreshImages();
    return images_;
}

Index::State Index::state() { return images(), state_; }

Index::Change::Change(Index &index) : index_(index)
{
    Running running(index.begin_.get());
    running.next(index);
}

Index::Change::~Change()
{
    if (open_)
        sqlite3_exec(index_.database_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
    index_.imagesKnown_ = false;
}

bool Index::Change::has(int tag, std::string_view key)
{
    sqlite3_stmt *statement = index_.tagStatement(index_.up_, tag, "SELECT k FROM ", " WHERE k>=? ORDER BY k");
    Running running(statement);
    bindBytes(statement, 1, key);
    return running.next(index_) && column(statement, 0).starts_with(key);
}

void Index::Change::add(int tag, std::string_view key, std::uint32_t row)
{
    std::string entry(key);
    appendNumber(entry, row, numberSize);
    sqlite3_stmt *statement = index_.tagStatement(index_.add_, tag, "INSERT OR REPLACE INTO ", " VALUES(?)");
    Running running(statement);
    bindBytes(statement, 1, entry);
    running.next(index_);
}

void Index::Change::remove(int tag, std::string_view key, std::uint32_t row)
{
    std::string entry(key);
    appendNumber(entry, row, numberSize);
    sqlite3_stmt *statement = index_.tagStatement(index_.remove_, tag, "DELETE FROM ", " WHERE k=?");
    Running running(statement);
    bindBytes(statement, 1, entry);
    running.next(index_);
}

void Index::Change::setImage(std::uint32_t row, std::string_view bytes)
{
    sqlite3_stmt *statement = index_.putImage_.get();
    Running running(statement);
    sqlite3_bind_int64(statement, 1, row);
    bindBytes(statement, 2, bytes);
    running.next(index_);
}

void Index::Change::forgetImages() { index_.run("DELETE FROM images WHERE row>0"); }

void Index::Change::setState(const State &state)
{
    std::string bytes;
    appendNumber(bytes, state.stamp, 8);
    appendNumber(bytes, state.synced, 8);
    setImage(stateRow, bytes);
}

void Index::Change::commit()
{
    Running running(index_.commit_.get());
    running.next(index_);
    open_ = false;
}

void Index::build(const std::filesystem::path &path, const TableDefinition &table, const State &state,
                  const std::function<void(const TakeRow &)> &eachRow,
                  const std::function<void(const TagDefinition &)> &announce)
{
    Index index(path, table, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    // Nobody sees this file before it is whole, so nothing needs to be undone.
    index.run("PRAGMA journal_mode=OFF; PRAGMA synchronous=OFF; PRAGMA locking_mode=EXCLUSIVE; BEGIN;"
              "PRAGMA user_version=" +
              std::to_string(formOf(table)) + "; CREATE TABLE images(row INTEGER PRIMARY KEY, bytes BLOB)");
    for (int tag = 0; tag < int(table.tags.size()); ++tag) {
        const TagDefinition &definition = table.tags[std::size_t(tag)];
        announce(definition);
        index.run("CREATE TABLE " + std::string(definition.name) + "(k BLOB PRIMARY KEY) WITHOUT ROWID");
        sqlite3_stmt *add = index.tagStatement(index.add_, tag, "INSERT INTO ", " VALUES(?)");
        Keys keys{std::size_t(definition.width)};
        const auto store = [&] {
            keys.takeInOrder([&](std::string_view entry) {
                Running running(add);
                bindBytes(add, 1, entry);
                running.next(index);
            });
        };
        eachRow([&](std::uint32_t number, std::string_view row) {
            appendKey(keys.bytes(), table, definition, row);
            appendNumber(keys.bytes(), number, numberSize);
            if (keys.full())
                store();
        });
        store();
    }
    index.putImage_ = index.prepare("INSERT INTO images VALUES(?,?)");
    std::string bytes;
    appendNumber(bytes, state.stamp, 8);
    appendNumber(bytes, state.synced, 8);
    {
        Running running(index.putImage_.get());
        sqlite3_bind_int64(index.putImage_.get(), 1, stateRow);
        bindBytes(index.putImage_.get(), 2, bytes);
        running.next(index);
    }
    index.run("COMMIT");
}
