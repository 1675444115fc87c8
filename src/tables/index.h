// The index file of a table: for each tag the keys of all rows that aren't deleted, in order.
//
// It also makes changes of the table safe. A row's new image is committed here, together with its
// keys, before it is written into the table; whoever opens the table next, or writes to it,
// finishes what a dead process left. And a reader who finds an image here takes it instead of the
// table's own bytes, which may just be changing.
#pragma once

#include "tables/definition.h"
#include "tables/progress.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

class Index
{
public:
    // How far the table has come, as Dbf::Head::stamp counts it.
    struct State
    {
        std::uint64_t stamp = 0;  // after the last change
        std::uint64_t synced = 0; // up to here the table itself is safe on the disk
    };
    using Images = std::unordered_map<std::uint32_t, std::string>; // by row number

    // Opens an index file. Throws TableError when it is damaged or has an unknown form.
    Index(const std::filesystem::path &path, const TableDefinition &table);
    ~Index();
    Index(const Index &) = delete;

    // Whether it holds the tags that the catalogue wants.
    bool current() const { return current_; }

    // Reads on in a tag's order from `bound`, upward or downward, while keys begin with `prefix`:
    // `count` row numbers at most. `take` gets them, and the images to use instead of the table's
    // rows, while no change can be committed. Returns whether there may be more; `bound` then
    // stands behind the last key.
    bool read(int tag, std::string &bound, std::string_view prefix, bool backward, std::size_t count,
              const std::function<void(const std::vector<std::uint32_t> &, const Images &)> &take);
    // Where to begin so that everything with this prefix lies ahead.
    static std::string boundFor(std::string_view prefix, bool backward);

    // What the index holds for a row: its key and its number.
    static std::string entry(const TableDefinition &table, const TagDefinition &tag, std::string_view row,
                             std::uint32_t number);

    // The images alone, and the state; within a change also its own.
    const Images &images();
    State state();

    // One change of the table: nothing counts before commit().
    class Change
    {
    public:
        explicit Change(Index &index);
        ~Change(); // undoes what wasn't committed
        bool has(int tag, std::string_view key);
        void add(int tag, std::string_view key, std::uint32_t row);
        void remove(int tag, std::string_view key, std::uint32_t row);
        void setImage(std::uint32_t row, std::string_view bytes);
        void forgetImages();
        void setState(const State &state);
        void commit();

    private:
        Index &index_;
        bool open_ = true;
    };

    // Writes a new index file. `eachRow` hands over every row that isn't deleted, once for each
    // tag; `announce` is told of the tag first. Memory stays flat however many rows there are.
    using TakeRow = std::function<void(std::uint32_t number, std::string_view row)>;
    static void build(const std::filesystem::path &path, const TableDefinition &table, const State &state,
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

    Index(const std::filesystem::path &path, const TableDefinition &table, int flags);
    [[noreturn]] void fail() const;
    void run(const std::string &sql) const;
    Statement prepare(const std::string &sql) const;
    sqlite3_stmt *tagStatement(std::vector<Statement> &made, int tag, const char *before, const char *after);
    void refreshImages();

    std::filesystem::path path_;
    const TableDefinition &table_;
    std::unique_ptr<sqlite3, Closer> database_;
    std::vector<Statement> up_, down_, add_, remove_; // by tag, made when first needed
    Statement begin_, commit_, allImages_, putImage_;
    Images images_;
    State state_;
    std::uint32_t imagesVersion_ = 0;
    bool imagesKnown_ = false;
    bool current_ = false;
};
