// The layout of a table file: a header that names the fields, then rows of fixed length, each
// led by a blank or, when deleted, by "*". Spreadsheets and the supervisor's programs read it.
#pragma once

#include "tables/definition.h"
#include "tables/file.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

std::uint32_t newStamp(); // never 0

class Dbf
{
public:
    // What the header says of the rows. All but their number means nothing to other programs.
    struct Head
    {
        std::uint32_t rows = 0;
        std::uint32_t stamp = 0; // drawn anew for every change; an index serves only the table whose stamp it holds
        std::uint32_t seal = 0;  // drawn anew with every text; a memo file serves only tables whose seal it knows
        std::uint32_t next = 0;  // the stamp of a change that has begun: it is under way, or its process died
        friend bool operator==(const Head &, const Head &) = default;
    };

    Dbf() = default;
    // Opens a table file as it is, whatever its fields. Throws TableError when it is none.
    explicit Dbf(File file) : file_(std::move(file)) { readHeader(); }
    Dbf(const std::filesystem::path &path, File::Mode mode) : Dbf(File(path, mode)) {}
    // An empty one, for those who can use the file `model`.
    static Dbf create(const std::filesystem::path &path, const TableDefinition &table,
                      const std::filesystem::path &model);
    void readHeader(); // again, after somebody wrote another table into the file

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
    void markEnd(std::uint32_t rows);           // only marks it, if it isn't
    void checkLength(std::uint32_t rows) const; // throws TableError when the file can't hold these

private:
    struct OwnLayout; // holds what layout_ points into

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
    explicit MemoFile(File file);
    // An empty one, whose texts begin behind `lastBlock`, for those who can use the file `model`.
    static MemoFile create(const std::filesystem::path &path, const std::filesystem::path &model, std::uint32_t seal,
                           std::uint32_t lastBlock = 0);

    // Whether it holds the texts of a table with this seal. It remembers the last hundred or so, since
    // it also serves earlier copies of its table. Files of other programs have the seal 0.
    static bool knows(const File &file, std::uint32_t seal);
    void addSeal(std::uint32_t present, std::uint32_t next);
    static std::uint32_t newSeal();

    explicit operator bool() const { return bool(file_); }
    File &file() { return file_; }
    std::string read(std::uint32_t block) const;
    std::uint32_t append(std::string_view text); // returns the block where it begins

private:
    File file_;
    std::uint64_t blockSize_ = 64;
};
