/*
 * Keeps the sorted keys of one table in an SQLite file, with a table of entries for each tag and
 * notes on the state of the rows behind them. An entry is a key followed by its row number, so
 * equal keys stay apart and a prefix finds them in order. refresh() leaves a transaction open in
 * which reads and a Change work; a Change ends it by commit or rollback and begins the next.
 * build() instead fills a new file, tag by tag, from keys sorted beforehand.
 */
#include "tables/index.h"

#include "tables/indexfile.h"
#include "tables/key.h"
#include "tables/sortedkeys.h"

#include <algorithm>
#include <sqlite3.h>

namespace {

// Beside its tags an index holds two notes.
constexpr char notesTable[] = "CREATE TABLE notes(note INTEGER PRIMARY KEY, bytes BLOB)";
constexpr int stateNote = 0, imagesNote = 1;

// SQLite compares blobs byte by byte and, WITHOUT ROWID, stores the table itself in the order of
// k. hasOwnForm() compares this text letter for letter, so changing it makes existing indexes
// count as foreign.
std::string tagTable(const TagDefinition &tag)
{
    return "CREATE TABLE " + std::string(tag.name) + "(k BLOB PRIMARY KEY) WITHOUT ROWID";
}

// High byte first.
void appendNumber(std::string &bytes, std::uint32_t number)
{
    // This makes byte order the order of the numbers: 255 is 00 00 00 FF and sorts before 258,
    // which is 00 00 01 02.
    for (int shift = 24; shift >= 0; shift -= 8)
        bytes += char(number >> shift);
}

std::uint32_t numberAt(const char *bytes)
{
    std::uint32_t number = 0;
    for (std::size_t i = 0; i < 4; ++i)
        number = number << 8 | static_cast<unsigned char>(bytes[i]);
    return number;
}

std::string stored(const Index::State &state)
{
    std::string bytes;
    for (const std::uint32_t number : {state.head.rows, state.head.stamp, state.head.seal, std::uint32_t(state.images)})
        appendNumber(bytes, number);
    return bytes;
}

// The view lies in SQLite's memory and ends with the statement's next step or reset. An empty blob
// comes as a null pointer with size 0, which makes an empty view.
std::string_view column(sqlite3_stmt *statement, int place)
{
    const auto *bytes = static_cast<const char *>(sqlite3_column_blob(statement, place));
    return {bytes, std::size_t(sqlite3_column_bytes(statement, place))};
}

void bindBytes(sqlite3_stmt *statement, int place, std::string_view bytes)
{
    // SQLITE_STATIC makes no copy: the bytes must live until the statement is done, and each later
    // use must bind anew before it steps.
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
            // Width and direction in one number: a field 8 wide enters as 16 upward and as 17
            // downward.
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
            // SQLite is C code, so the exception waits here while the statement is made to fail;
            // fill() throws it again.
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
    // A kept statement can't be bound again before its reset, so this must happen when an
    // exception leaves the block, too.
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
    // Goes first, so that what it throws comes before the SQLite codes, of which all but two end
    // as a damaged index. sqlite3_errcode tells of the latest call on this database, so fail()
    // must directly follow the one that failed.
    throwFileFault();
    const int code = sqlite3_errcode(database_.get());
    if (code == SQLITE_NOMEM)
        throw std::bad_alloc();
    if (code == SQLITE_NOTADB)
        throw TableError(path_, "el índice tiene una forma desconocida; reconstruya los índices");
    failDamaged();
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

Index::Index(const std::filesystem::path &path, const TableDefinition &table, const char *settings)
    : path_(path), table_(table), up_(table.tags.size()), down_(table.tags.size()), add_(table.tags.size()),
      remove_(table.tags.size())
{
    sqlite3 *database = nullptr;
    const int result =
        sqlite3_open_v2(path.c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, indexFiles());
    // Before the result is looked at: a failed opening usually gives a handle too, which must be
    // closed and which fail() asks for the error.
    database_.reset(database);
    if (result != SQLITE_OK)
        fail();
    for (const int feature :
         {SQLITE_DBCONFIG_ENABLE_TRIGGER, SQLITE_DBCONFIG_ENABLE_VIEW, SQLITE_DBCONFIG_TRUSTED_SCHEMA})
        sqlite3_db_config(database, feature, 0, nullptr);
    run(std::string("PRAGMA temp_store=MEMORY;") + settings);
}

// This journal keeps working in a shared network folder, which faster ways of writing don't.
Index::Index(const std::filesystem::path &path, const TableDefinition &table)
    : Index(path, table,
            "PRAGMA journal_mode=PERSIST; PRAGMA synchronous=FULL; PRAGMA secure_delete=OFF; PRAGMA cell_size_check=ON")
{
    // An index of another form keeps the default identity, so refresh() finds no match, leaves the
    // state at its default and begins no transaction.
    if (hasOwnForm())
        identity_ = identityOf(path);
    refresh();
}

Index::~Index()
{
    // Statements go before their database.
    for (auto *made : {&up_, &down_, &add_, &remove_})
        made->clear();
    putNote_.reset();
    note_.reset();
}

bool Index::hasOwnForm() const
{
    const Statement form = prepare("PRAGMA user_version");
    if (Running running(*this, form.get()); !running.next() || sqlite3_column_int(form.get(), 0) != formOf(table_))
        return false;
    const Statement parts = prepare("SELECT sql FROM sqlite_master ORDER BY rowid");
    Running running(*this, parts.get());
    const auto follows = [&](std::string_view sql) { return running.next() && column(parts.get(), 0) == sql; };
    // The schema must be the notes and then the tags in the catalogue's order, as build() makes
    // them, and nothing more. The chain stops at the first difference, so next() isn't called
    // again after the end.
    return follows(notesTable) &&
           std::ranges::all_of(table_.tags, [&](const TagDefinition &tag) { return follows(tagTable(tag)); }) &&
           !running.next();
}

const Index::State &Index::refresh()
{
    state_ = {};
    // SQLite looks at the file when a transaction begins. This one stays open, so that it needn't
    // look again at every reading.
    if (sqlite3_get_autocommit(database_.get()) == 0)
        run("COMMIT");
    // Opening the file also makes a network folder show what others have written to it.
    if (!isThere(path_) || File(path_, File::Mode::Read).identity() != identity_)
        return state_;
    run("BEGIN");
    withNote(stateNote, [&](std::string_view bytes) {
        // A missing note comes as an empty view, 0 bytes instead of 16, and so counts as damage.
        if (bytes.size() != stored({}).size())
            failDamaged();
        state_ = {{numberAt(&bytes[0]), numberAt(&bytes[4]), numberAt(&bytes[8])}, numberAt(&bytes[12]) != 0};
    });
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
    // Backward reading takes what lies below the bound, so the bound must be above all entries
    // with the prefix. For AB it is AB and 256 bytes FF, which is higher as long as fewer than 256
    // bytes follow the prefix in an entry.
    return backward ? std::string(prefix) + std::string(256, '\xFF') : std::string(prefix);
}

std::string Index::entry(const TableDefinition &table, const TagDefinition &tag, std::string_view row,
                         std::uint32_t number)
{
    std::string entry;
    appendKey(entry, table, tag, row);
    appendNumber(entry, number);
    return entry;
}

std::uint32_t Index::rowOf(std::string_view entry)
{
    return numberAt(entry.data() + entry.size() - numberSize);
}

// Puts entries end to end, each as long as the tag's width plus numberSize, so that they can be
// cut apart. True means that count was reached and more may follow, false that the prefix has no
// more. The bound is included forward and left out backward. count must be at least 1.
bool Index::read(int tag, std::string_view bound, std::string_view prefix, bool backward, std::size_t count,
                 std::string &entries)
{
    sqlite3_stmt *statement =
        backward ? tagStatement(down_, tag, "SELECT k FROM ", " WHERE k<? ORDER BY k DESC") : upward(tag);
    const std::size_t size = std::size_t(table_.tags[std::size_t(tag)].width) + numberSize;
    entries.clear();
    Running running(*this, statement);
    bindBytes(statement, 1, bound);
    while (running.next()) {
        const std::string_view found = column(statement, 0);
        if (!found.starts_with(prefix))
            return false;
        // Rows count from 1, so 0 can stand for a wrong length. With 500 rows in the state, an
        // entry for row 501 is damage as well.
        const auto row = found.size() == size ? rowOf(found) : 0;
        if (row == 0 || row > state_.head.rows)
            failDamaged();
        entries += found;
        if (--count == 0)
            return true;
    }
    return false;
}

void Index::withImages(const std::function<void(const Images &)> &take)
{
    const auto length = std::size_t(table_.recordLength);
    withNote(imagesNote, [&](std::string_view bytes) {
        Images images;
        for (; !bytes.empty(); bytes.remove_prefix(numberSize + length)) {
            // A piece is a row number and a whole row. With rows of 15 bytes it has 19, so 38
            // bytes are two images, while 40 leave 2 over, which give row 0 and count as damage.
            const std::uint32_t row = bytes.size() < numberSize + length ? 0 : numberAt(bytes.data());
            if (row == 0 || row > state_.head.rows)
                failDamaged();
            images.emplace_back(row, bytes.substr(numberSize, length));
        }
        take(images);
    });
}

// Calls take even without such a note, with an empty view. The bytes last only until take returns,
// and take must not call withNote() itself, since both would use the same statement.
void Index::withNote(int note, const std::function<void(std::string_view)> &take)
{
    if (!note_)
        note_ = prepare("SELECT bytes FROM notes WHERE note=?");
    Running running(*this, note_.get());
    sqlite3_bind_int(note_.get(), 1, note);
    take(running.next() ? column(note_.get(), 0) : std::string_view());
}

void Index::putNote(int note, std::string_view bytes)
{
    if (!putNote_)
        putNote_ = prepare("REPLACE INTO notes(bytes, note) VALUES(?,?)");
    sqlite3_bind_int(putNote_.get(), 2, note);
    execute(putNote_.get(), bytes);
}

Index::Change::~Change()
{
    // Without commit() all is undone, and a new transaction replaces the old one for later reads.
    // The result is ignored because a destructor must not throw.
    if (open_)
        sqlite3_exec(index_.database_.get(), "ROLLBACK; BEGIN", nullptr, nullptr, nullptr);
}

bool Index::Change::has(int tag, std::string_view key)
{
    sqlite3_stmt *statement = index_.upward(tag);
    Running running(index_, statement);
    bindBytes(statement, 1, key);
    // The first entry not below the key settles it: if any entry begins with the key, this one
    // does.
    return running.next() && column(statement, 0).starts_with(key);
}

std::string_view Index::Change::entry(int tag, std::string_view row, std::uint32_t number)
{
    entry_.clear();
    appendKey(entry_, index_.table_, index_.table_.tags[std::size_t(tag)], row);
    appendNumber(entry_, number);
    return entry_;
}

void Index::Change::add(int tag, std::string_view row, std::uint32_t number)
{
    index_.execute(index_.tagStatement(index_.add_, tag, "INSERT OR IGNORE INTO ", " VALUES(?)"),
                   entry(tag, row, number));
}

// row must hold the bytes from which the entry was made. The key is worked out from them again,
// and an entry under another key would not be found.
void Index::Change::remove(int tag, std::string_view row, std::uint32_t number)
{
    index_.execute(index_.tagStatement(index_.remove_, tag, "DELETE FROM ", " WHERE k=?"), entry(tag, row, number));
}

void Index::Change::note(const Dbf::Head &head, const Images &images)
{
    state_ = {head, !images.empty()};
    std::string bytes;
    bytes.reserve(images.size() * (numberSize + std::size_t(index_.table_.recordLength)));
    for (const auto &[row, image] : images) {
        appendNumber(bytes, row);
        bytes += image;
    }
    index_.putNote(imagesNote, bytes);
    index_.putNote(stateNote, stored(state_));
}

// Writes changed pages to the file ahead of the commit, so that a full disk shows while the change
// can still be rolled back.
void Index::Change::takeRoom()
{
    if (sqlite3_db_cacheflush(index_.database_.get()) != SQLITE_OK)
        index_.fail();
}

void Index::Change::commit()
{
    index_.run("COMMIT");
    // Only after COMMIT has succeeded. If it throws, open_ is still true, the destructor rolls
    // back and the index keeps its old state.
    open_ = false;
    index_.state_ = state_;
    index_.run("BEGIN");
}

void Index::fill(int tag, const std::function<void(const TakeRow &)> &eachRow)
{
    const TagDefinition &definition = table_.tags[std::size_t(tag)];
    run(tagTable(definition));
    SortedKeys keys(std::filesystem::path(path_) += "-sort", std::size_t(definition.width) + numberSize);
    eachRow([&](std::uint32_t number, std::string_view row) {
        appendKey(keys.bytes(), table_, definition, row);
        appendNumber(keys.bytes(), number);
        keys.added();
    });
    // One statement for all of them: SQLite then appends, where single ones would each look for their place.
    KeySource source{keys, nullptr};
    // SQLite keeps the address of source, a local, so no statement may call nextkey once fill()
    // has returned. Each tag registers the function anew for its own keys.
    sqlite3_create_function(database_.get(), "nextkey", 0, SQLITE_UTF8, &source, KeySource::give, nullptr, nullptr);
    Statement insert =
        prepare("WITH RECURSIVE place(i) AS (SELECT 1 UNION ALL SELECT i+1 FROM place LIMIT ?) INSERT INTO " +
                std::string(definition.name) + " SELECT nextkey() FROM place");
    // The recursion yields this many places, none for 0. nextkey isn't declared deterministic, so
    // SQLite calls it for each place instead of reusing one result.
    sqlite3_bind_int64(insert.get(), 1, std::int64_t(keys.count()));
    const int result = sqlite3_step(insert.get());
    if (source.fault)
        std::rethrow_exception(source.fault);
    if (result != SQLITE_DONE)
        fail();
}

void Index::build(const std::filesystem::path &path, const TableDefinition &table, const Dbf::Head &head,
                  const std::function<void(const TakeRow &)> &eachRow,
                  const std::function<void(const TagDefinition &)> &announce)
{
    // Nobody sees this file before it is whole, so nothing needs to be undone.
    Index index(path, table, "PRAGMA journal_mode=OFF; PRAGMA synchronous=OFF; BEGIN");
    index.run("PRAGMA user_version=" + std::to_string(formOf(table)) + ";" + notesTable);
    for (int tag = 0; tag < int(table.tags.size()); ++tag) {
        announce(table.tags[std::size_t(tag)]);
        // eachRow runs once for every tag, so it must be able to hand over all rows again from the
        // start.
        index.fill(tag, eachRow);
    }
    index.putNote(stateNote, stored({head}));
    // With synchronous=OFF, a finished COMMIT doesn't mean that the bytes are on the disk.
    index.run("COMMIT");
}
