// The layout of a table file: a header that names the fields, then rows of fixed length, each
// led by a blank or, when deleted, by "*". Spreadsheets and the supervisor's programs read it.
#pragma once

#include "tables/definition.h"
#include "tables/file.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class Dbf
{
public:
    // What the header says of the rows. The stamp grows with every row written and means nothing to
    // other programs; the index file holds it too, so that an index never serves another table's
    // rows.
    struct Head
    {
        std::uint32_t rows = 0;
        std::uint64_t stamp = 0;
        bool changing = false; // a change has begun: it is under way, or its process died
    };

    Dbf() = default;
    // Opens a table file as it is, whatever its fields. Throws TableError when it is none.
    Dbf(const std::filesystem::path &path, File::Mode mode);
    static Dbf create(const std::filesystem::path &path, const TableDefinition &table, std::uint64_t stamp);

    File &file() { return file_; }
    const File &file() const { return file_; }
    const TableDefinition &layout() const { return *layout_; } // as its own header gives it
    bool hasLayoutOf(const TableDefinition &table) const;

    Head head() const;
    void setHead(const Head &head);

    std::uint64_t place(std::uint32_t number) const
    {
        return headerLength_ + std::uint64_t(number - 1) * recordLength_;
    }
    // Reads rows that stand side by side, the first being `number`.
    void read(std::uint32_t number, std::size_t count, char *bytes) const;
    void write(std::uint32_t number, std::string_view rows) { file_.write(place(number), rows); }
    void end(std::uint32_t rows);               // marks the end behind the last row and cuts off what follows
    void checkLength(std::uint32_t rows) const; // throws TableError when the file can't hold these

private:
    struct OwnLayout; // holds what layout_ points into

    explicit Dbf(File file) : file_(std::move(file)) { readHeader(); }
    void readHeader();

    File file_;
    char kind_ = 0;
    std::uint64_t headerLength_ = 0;
    std::uint64_t recordLength_ = 0;
    std::shared_ptr<const OwnLayout> own_;
    const TableDefinition *layout_ = nullptr;
};

// The memo file beside a table: texts of any length in blocks. A text that was written is never
// changed; a new one goes to the end.
class MemoFile
{
public:
    MemoFile() = default;
    MemoFile(const std::filesystem::path &path, File::Mode mode);
    // An empty one, whose texts begin behind `lastBlock`. The stamp is that of its table.
    static MemoFile create(const std::filesystem::path &path, std::uint64_t stamp, std::uint32_t lastBlock = 0);
    static std::uint64_t stampOf(const std::filesystem::path &path); // 0 when it has none

    explicit operator bool() const { return bool(file_); }
    File &file() { return file_; }
    std::string read(std::uint32_t block) const;
    std::uint32_t append(std::string_view text); // returns the block where it begins

private:
    explicit MemoFile(File file);

    File file_;
    std::uint64_t blockSize_ = 64;
};
