// The index file of a table: for each tag the keys of all rows that aren't deleted, in order.
//
// It also makes changes of the table safe. The new images of changed rows are committed here,
// together with their keys, before they are written into the table; when the process dies on the
// way, the next user writes them.
//
// The file belongs to SQLite, which takes no locks on it: whoever calls these functions holds the
// table still (see opentable.h). So reading costs few system calls, and a table that several
// people use needs one kind of lock only. The file counts only with exactly the tables that
// build() makes, and readers hold every entry that they meet against its row. An entry that somebody
// took out of the file goes unnoticed: its row is hidden until the index is built again.
#pragma once

#include "tables/dbf.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

class Index
{
public:
    // The table that the index speaks of, as its last change left it.
    struct State
    {
        Dbf::Head head;      // its stamp is 0 when the file is none that this table can use
        bool images = false; // of rows that may not be safe in the table yet
    };

    // Opens an index file. Throws TableError when it is damaged or no index of this system.
    Index(const std::filesystem::path &path, const TableDefinition &table);
    ~Index();
    Index(const Index &) = delete;

    // What this user knows of it. When the table says that others have changed it, refresh()
    // before the next reading or change.
    const State &state() const { return state_; }
    const State &refresh();
    const std::filesystem::path &path() const { return path_; }
    bool stillInPlace() const { return identityOf(path_) == identity_; }
    [[noreturn]] void failDamaged() const;

    // Reads on in a tag's order from `bound`, upward or downward, while keys begin with `prefix`:
    // the entries of `count` rows at most. Returns whether there may be more.
    bool read(int tag, std::string_view bound, std::string_view prefix, bool backward, std::size_t count,
              std::string &entries);
    // Where to begin so that everything with this prefix lies ahead.
    static std::string boundFor(std::string_view prefix, bool backward);

    // What the index holds for a row: its key and its number.
    static std::string entry(const TableDefinition &table, const TagDefinition &tag, std::string_view row,
                             std::uint32_t number);
    static std::uint32_t rowOf(std::string_view entry);
    static constexpr std::size_t numberSize = 4;

    // The rows that the last change wrote over, as it left them.
    using Images = std::vector<std::pair<std::uint32_t, std::string_view>>;
    void withImages(const std::function<void(const Images &)> &take);

    // One change of the table: nothing counts before commit().
    class Change
    {
    public:
        explicit Change(Index &index) : index_(index) {}
        ~Change(); // undoes what wasn't committed
        Change(const Change &) = delete;

        bool has(int tag, std::string_view key);
        void add(int tag, std::string_view row, std::uint32_t number);
        void remove(int tag, std::string_view row, std::uint32_t number);
        void note(const Dbf::Head &head, const Images &images); // how it leaves the table; images replace the earlier
        void takeRoom();                                        // on the disk, so that commit() hardly can fail
        void commit();

    private:
        std::string_view entry(int tag, std::string_view row, std::uint32_t number);

        Index &index_;
        std::string entry_;
        State state_; // as it will be
        bool open_ = true;
    };

    // Fills an empty file. `eachRow` hands over every row that isn't deleted, once for each
    // tag; `announce` is told of the tag first. Memory stays flat however many rows there are.
    using TakeRow = std::function<void(std::uint32_t number, std::string_view row)>;
    static void build(const std::filesystem::path &path, const TableDefinition &table, const Dbf::Head &head,
                      const std::function<void(const TakeRow &)> &eachRow,
                      const std::function<void(const TagDefinition &)> &announce);

private:
    struct Closer
    {
        void operator()(sqlite3 *database) const;
        void operator()(sqlite3_stmt *statement) const;
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Closer>;
    class Running;

    Index(const std::filesystem::path &path, const TableDefinition &table, const char *settings);
    [[noreturn]] void fail() const;
    bool hasOwnForm() const;
    void run(const std::string &sql) const;
    Statement prepare(const std::string &sql) const;
    void execute(sqlite3_stmt *statement, std::string_view bytes) const;
    sqlite3_stmt *tagStatement(std::vector<Statement> &made, int tag, const char *before, const char *after);
    sqlite3_stmt *upward(int tag);
    void fill(int tag, const std::function<void(const TakeRow &)> &eachRow);
    void putNote(int note, std::string_view bytes);
    void withNote(int note, const std::function<void(std::string_view)> &take);

    std::filesystem::path path_;
    const TableDefinition &table_;
    std::unique_ptr<sqlite3, Closer> database_;
    std::vector<Statement> up_, down_, add_, remove_; // by tag, made when first needed
    Statement putNote_, note_;
    File::Identity identity_;
    State state_;
};
