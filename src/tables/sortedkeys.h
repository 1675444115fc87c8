// Puts any number of keys into order while memory stays flat: sorted parts go to a scratch file and
// are merged from there.
#pragma once

#include "tables/file.h"

#include <string>
#include <string_view>
#include <vector>

class SortedKeys
{
public:
    // All keys have one length. The scratch file is made when it is needed, and has no name.
    SortedKeys(std::filesystem::path scratch, std::size_t keySize);

    // Append one key to this, then call added().
    std::string &bytes() { return bytes_; }
    void added()
    {
        ++count_;
        if (bytes_.size() >= sortedAtOnce)
            putAside();
    }

    // When all are there: how many, and each in its turn. A key is valid until the next is asked for.
    std::uint64_t count() const { return count_; }
    std::string_view next();

private:
    static constexpr std::size_t sortedAtOnce = 2u << 20;

    struct Place // of a key in bytes_
    {
        std::uint64_t leading; // the first bytes in which keys differ, as a number: quick to compare
        std::uint32_t number;
    };
    class Part // a sorted part in the scratch file, read a little at a time
    {
    public:
        Part(const File &file, std::size_t keySize, std::uint64_t from, std::uint64_t to);

        bool done() const { return at_ == bytes_.size(); }
        std::string_view key() const { return std::string_view(bytes_).substr(at_, size_); }
        void advance();

    private:
        void read();

        const File *file_;
        std::size_t size_;
        std::uint64_t next_, end_;
        std::string bytes_;
        std::size_t at_ = 0;
    };

    const char *at(std::size_t number) const { return bytes_.data() + number * size_; }
    void sort();
    void putAside();
    void startMerging();

    std::filesystem::path scratch_;
    std::size_t size_;
    std::string bytes_;
    std::vector<Place> order_;
    File file_;
    std::vector<std::uint64_t> ends_; // of the parts in the file
    std::vector<Part> parts_;
    std::vector<Part *> heap_; // of the parts, the one with the next key behind the others
    std::uint64_t count_ = 0;
    std::size_t taken_ = 0;
};
