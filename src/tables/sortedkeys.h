// Puts any number of keys into order while memory stays flat: sorted parts go to a scratch file and
// are merged from there.
#pragma once

#include "tables/file.h"

#include <functional>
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
        if (bytes_.size() >= sortedAtOnce)
            putAside();
    }

    void takeInOrder(const std::function<void(std::string_view key)> &take);

private:
    static constexpr std::size_t sortedAtOnce = 8u << 20;

    struct Place // of a key in bytes_
    {
        std::uint64_t leading; // the first bytes in which keys differ, as a number: quick to compare
        std::uint32_t number;
    };
    class Part;

    const char *at(std::size_t number) const { return bytes_.data() + number * size_; }
    void sort();
    void putAside();

    std::filesystem::path scratch_;
    std::size_t size_;
    std::string bytes_;
    std::vector<Place> order_;
    File file_;
    std::vector<std::uint64_t> ends_; // of the parts in the file
};
