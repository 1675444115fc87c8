#include "tables/index.h"

#include "tables/file.h"
#include "tables/key.h"
#include "tables/sortedkeys.h"

#include <sqlite3.h>

namespace {

constexpr std::size_t numberSize = 4; // a key is followed by its row's number, high byte first
constexpr std::uint32_t stateRow = 0; // among the images
constexpr char noLocks[] = "unix-none";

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

std::string stored(const Index::State &state)
{
    std::string bytes;
    appendNumber(bytes, state.rows, 4);
    appendNumber(bytes, state.stamp, 8);
    appendNumber(bytes, state.synced, 8);
    return bytes;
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

// Hands sorted keys to a statement.
struct KeySource
{
    SortedKeys &keys;
    std::exception_ptr fault; // which can't pass through SQLite

    static void give(sqlite3_context *context, int, sqlite3_value **)
    {
        auto *source = static_cast<KeySource *>(sqlite3_user_data(context));
        try {
            const std::string_view key = source->keys.next();
            sqlite3_result_blob(context, key.data(), int(key.size()), SQLITE_TRANSIENT);
        } catch (...) {
            source->fault = std::current_exception();
            sqlite3_result_error(context, "", 0);
        }
    }
};

} // namespace

// A statement in use.
class Index::Running
{
public:
    Running(const Index &index, sqlite3_stmt *statement) : index_(index), statement_(statement) {}
    ~Running() { sqlite3_reset(statement_); }
    Running(const Running &) = delete;

    bool next()
    {
        const int result = sqlite3_step(statement_);
        if (result != SQLITE_ROW && result != SQLITE_DONE)
            index_.fail();
        return result == SQLITE_ROW;
    }

private:
    const Index &index_;
    sqlite3_stmt *statement_;
};

void Index::Closer::operator()(sqlite3 *database) const
{
    sqlite3_close(database);
}

void Index::Closer::operator()(sqlite3_stmt *statement) const
{
    sqlite3_finalize(statement);
}

void Index::fail() const
{
    switch (sqlite3_errcode(database_.get()) & 0xFF) {
    case SQLITE_FULL:
        throw TableError(path_, ENOSPC);
    case SQLITE_READONLY:
    case SQLITE_PERM:
    case SQLITE_AUTH:
        throw TableError(path_, EACCES);
    case SQLITE_CANTOPEN:
    case SQLITE_IOERR: {
        const int error = sqlite3_system_errno(database_.get()); // which SQLite doesn't always know
        const bool writing = sqlite3_extended_errcode(database_.get()) == SQLITE_IOERR_WRITE;
        throw TableError(path_, error != 0 ? error : writing ? ENOSPC : EIO);
    }
    case SQLITE_NOTADB:
        throw TableError(path_, "el índice tiene una forma desconocida; reconstruya los índices");
    default:
        failDamaged();
    }
}

void Index::failDamaged() const
{
    throw TableError(path_, "el índice está dañado; reconstruya los índices");
}

void Index::run(const std::string &sql) const
{
    if (sqlite3_exec(database_.get(), sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        fail();
}

Index::Statement Index::prepare(const std::string &sql) const
{
    sqlite3_stmt *statement = nullptr;
    if (sqlite3_prepare_v3(database_.get(), sql.c_str(), -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) !=
        SQLITE_OK)
        fail();
    return Statement(statement);
}

void Index::execute(sqlite3_stmt *statement, std::string_view bytes) const
{
    Running running(*this, statement);
    bindBytes(statement, 1, bytes);
    running.next();
}

Index::Index(const std::filesystem::path &path, const TableDefinition &table, int flags)
    : path_(path), table_(table), up_(table.tags.size()), down_(table.tags.size()), add_(table.tags.size()),
      remove_(table.tags.size())
{
    sqlite3 *database = nullptr;
    const int result = sqlite3_open_v2(path.c_str(), &database, flags | SQLITE_OPEN_NOMUTEX, noLocks);
    database_.reset(database);
    if (result != SQLITE_OK)
        fail();
}

Index::Index(const std::filesystem::path &path, const TableDefinition &table)
    : Index(path, table, SQLITE_OPEN_READWRITE)
{
    // This journal keeps working in a shared network folder, which faster ways of writing don't.
    run("PRAGMA journal_mode=TRUNCATE; PRAGMA synchronous=FULL;"
        "PRAGMA trusted_schema=OFF; PRAGMA cell_size_check=ON");
    refresh();
}

Index::~Index()
{
    // Statements go before their database.
    for (auto *made : {&up_, &down_, &add_, &remove_})
        made->clear();
    putImage_.reset();
}

const Index::State &Index::refresh()
{
    state_ = {};
    // SQLite looks at the file when a transaction begins. This one stays open, so that it needn't
    // look again at every reading.
    if (sqlite3_get_autocommit(database_.get()) == 0)
        run("COMMIT");
    // Opening the file makes a network folder show what others have written to it.
    File(path_, File::Mode::Read);
    run("BEGIN");
    Statement form = prepare("PRAGMA user_version");
    if (Running running(*this, form.get()); !running.next() || sqlite3_column_int(form.get(), 0) != formOf(table_))
        return state_;
    Statement statement = prepare("SELECT bytes FROM images WHERE row=0");
    Running running(*this, statement.get());
    if (!running.next() || column(statement.get(), 0).size() != stored({}).size())
        failDamaged();
    const char *bytes = column(statement.get(), 0).data();
    state_ = {std::uint32_t(numberAt(bytes, 4)), numberAt(bytes + 4, 8), numberAt(bytes + 12, 8)};
    return state_;
}

sqlite3_stmt *Index::tagStatement(std::vector<Statement> &made, int tag, const char *before, const char *after)
{
    Statement &statement = made[std::size_t(tag)];
    if (!statement)
        statement = prepare(before + std::string(table_.tags[std::size_t(tag)].name) + after);
    return statement.get();
}

sqlite3_stmt *Index::upward(int tag)
{
    return tagStatement(up_, tag, "SELECT k FROM ", " WHERE k>=? ORDER BY k");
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

std::uint32_t Index::rowOf(std::string_view entry)
{
    return std::uint32_t(numberAt(entry.data() + entry.size() - numberSize, numberSize));
}

bool Index::read(int tag, std::string &bound, std::string_view prefix, bool backward, std::size_t count,
                 std::vector<std::uint32_t> &rows)
{
    sqlite3_stmt *statement =
        backward ? tagStatement(down_, tag, "SELECT k FROM ", " WHERE k<? ORDER BY k DESC") : upward(tag);
    const std::size_t size = std::size_t(table_.tags[std::size_t(tag)].width) + numberSize;
    rows.clear();
    Running running(*this, statement);
    bindBytes(statement, 1, bound);
    while (running.next()) {
        const std::string_view found = column(statement, 0);
        if (!found.starts_with(prefix))
            return false;
        const auto row = found.size() == size ? rowOf(found) : 0;
        if (row == 0 || row > state_.rows)
            failDamaged();
        rows.push_back(row);
        if (rows.size() == count) {
            bound.assign(found).append(backward ? 0 : 1, '\0');
            return true;
        }
    }
    return false;
}

void Index::eachImage(const std::function<void(std::uint32_t, std::string_view)> &take)
{
    Statement statement = prepare("SELECT row, bytes FROM images WHERE row<>0");
    for (Running running(*this, statement.get()); running.next();) {
        const auto row = sqlite3_column_int64(statement.get(), 0);
        const std::string_view bytes = column(statement.get(), 1);
        if (row < 0 || row > state_.rows || bytes.size() != std::size_t(table_.recordLength))
            failDamaged();
        take(std::uint32_t(row), bytes);
    }
}

void Index::putImage(std::uint32_t row, std::string_view bytes)
{
    if (!putImage_)
        putImage_ = prepare("REPLACE INTO images(bytes, row) VALUES(?,?)");
    sqlite3_bind_int64(putImage_.get(), 2, row);
    execute(putImage_.get(), bytes);
}

Index::Change::~Change()
{
    if (open_)
        sqlite3_exec(index_.database_.get(), "ROLLBACK; BEGIN", nullptr, nullptr, nullptr);
}

bool Index::Change::has(int tag, std::string_view key)
{
    sqlite3_stmt *statement = index_.upward(tag);
    Running running(index_, statement);
    bindBytes(statement, 1, key);
    return running.next() && column(statement, 0).starts_with(key);
}

void Index::Change::add(int tag, std::string_view key, std::uint32_t row)
{
    std::string entry(key);
    appendNumber(entry, row, numberSize);
    index_.execute(index_.tagStatement(index_.add_, tag, "INSERT OR REPLACE INTO ", " VALUES(?)"), entry);
}

void Index::Change::remove(int tag, std::string_view key, std::uint32_t row)
{
    std::string entry(key);
    appendNumber(entry, row, numberSize);
    index_.execute(index_.tagStatement(index_.remove_, tag, "DELETE FROM ", " WHERE k=?"), entry);
}

void Index::Change::setImage(std::uint32_t row, std::string_view bytes)
{
    index_.putImage(row, bytes);
}

void Index::Change::forgetImages()
{
    index_.run("DELETE FROM images WHERE row<>0");
}

void Index::Change::commit(const State &state)
{
    index_.putImage(stateRow, stored(state));
    index_.run("COMMIT");
    open_ = false;
    index_.state_ = state;
    index_.run("BEGIN");
}

void Index::fill(int tag, const std::function<void(const TakeRow &)> &eachRow)
{
    const TagDefinition &definition = table_.tags[std::size_t(tag)];
    run("CREATE TABLE " + std::string(definition.name) + "(k BLOB PRIMARY KEY) WITHOUT ROWID");
    SortedKeys keys(std::filesystem::path(path_) += "-sort", std::size_t(definition.width) + numberSize);
    eachRow([&](std::uint32_t number, std::string_view row) {
        appendKey(keys.bytes(), table_, definition, row);
        appendNumber(keys.bytes(), number, numberSize);
        keys.added();
    });
    // One statement for all of them: SQLite then appends, where single ones would each look for their place.
    KeySource source{keys, nullptr};
    sqlite3_create_function(database_.get(), "nextkey", 0, SQLITE_UTF8, &source, KeySource::give, nullptr, nullptr);
    Statement insert =
        prepare("WITH RECURSIVE place(i) AS (SELECT 1 UNION ALL SELECT i+1 FROM place LIMIT ?) INSERT INTO " +
                std::string(definition.name) + " SELECT nextkey() FROM place");
    sqlite3_bind_int64(insert.get(), 1, std::int64_t(keys.count()));
    const int result = sqlite3_step(insert.get());
    if (source.fault)
        std::rethrow_exception(source.fault);
    if (result != SQLITE_DONE)
        fail();
}

void Index::build(const std::filesystem::path &path, const TableDefinition &table, const State &state,
                  const std::function<void(const TakeRow &)> &eachRow,
                  const std::function<void(const TagDefinition &)> &announce)
{
    Index index(path, table, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    // Nobody sees this file before it is whole, so nothing needs to be undone.
    index.run("PRAGMA journal_mode=OFF; PRAGMA synchronous=OFF; BEGIN;"
              "PRAGMA user_version=" +
              std::to_string(formOf(table)) + "; CREATE TABLE images(row INTEGER PRIMARY KEY, bytes BLOB)");
    for (int tag = 0; tag < int(table.tags.size()); ++tag) {
        announce(table.tags[std::size_t(tag)]);
        index.fill(tag, eachRow);
    }
    index.putImage(stateRow, stored(state));
    index.run("COMMIT");
}
