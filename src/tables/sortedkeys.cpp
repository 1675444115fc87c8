#include "tables/sortedkeys.h"

#include <algorithm>
#include <cstring>
#include <utility>

// A sorted part in the scratch file, read a little at a time.
class SortedKeys::Part
{
public:
    Part(const File &file, std::size_t keySize, std::uint64_t from, std::uint64_t to)
        : file_(&file), size_(keySize), next_(from), end_(to)
    {
        read();
    }

    bool done() const { return at_ == bytes_.size(); }
    std::string_view key() const { return std::string_view(bytes_).substr(at_, size_); }
    void advance()
    {
        at_ += size_;
        if (done())
            read();
    }

private:
    void read()
    {
        const std::size_t most = (64u << 10) / size_ * size_;
        bytes_.resize(std::size_t(std::min<std::uint64_t>(most, end_ - next_)));
        if (file_->read(next_, bytes_.data(), bytes_.size()) < bytes_.size())
            throw TableError(file_->path(), EIO);
        next_ += bytes_.size();
        at_ = 0;
    }

    const File *file_;
    std::size_t size_;
    std::uint64_t next_, end_;
    std::string bytes_;
    std::size_t at_ = 0;
};

SortedKeys::SortedKeys(std::filesystem::path scratch, std::size_t keySize)
    : scratch_(std::move(scratch)), size_(keySize)
{
}

void SortedKeys::sort()
{
    const std::size_t count = bytes_.size() / size_;
    std::size_t shared = size_;
    for (std::size_t i = 1; i < count; ++i)
        shared = std::size_t(std::mismatch(at(0), at(0) + shared, at(i)).first - at(0));
    order_.clear();
    for (std::size_t i = 0; i < count; ++i) {
        std::uint64_t leading = 0;
        for (std::size_t byte = shared; byte < shared + 8; ++byte)
            leading = leading << 8 | (byte < size_ ? static_cast<unsigned char>(at(i)[byte]) : 0u);
        order_.push_back({leading, std::uint32_t(i)});
    }
    const auto before = [this](const Place &a, const Place &b) {
        return a.leading != b.leading ? a.leading < b.leading : std::memcmp(at(a.number), at(b.number), size_) < 0;
    };
    if (!std::is_sorted(order_.begin(), order_.end(), before))
        std::sort(order_.begin(), order_.end(), before);
}

void SortedKeys::putAside()
{
    if (!file_) {
        file_ = File(scratch_, File::Mode::Create);
        std::filesystem::remove(scratch_); // it lives until it is closed
    }
    sort();
    std::string sorted;
    sorted.reserve(bytes_.size());
    for (const Place &place : order_)
        sorted.append(at(place.number), size_);
    const std::uint64_t from = ends_.empty() ? 0 : ends_.back();
    file_.write(from, sorted);
    ends_.push_back(from + sorted.size());
    bytes_.clear();
}

void SortedKeys::takeInOrder(const std::function<void(std::string_view key)> &take)
{
    if (ends_.empty()) {
        sort();
        for (const Place &place : order_)
            take({at(place.number), size_});
        return;
    }
    if (!bytes_.empty())
        putAside();
    bytes_ = {};
    order_ = {};
    const auto after = [](const Part &a, const Part &b) { return a.key() > b.key(); };
    std::vector<Part> parts;
    std::uint64_t from = 0;
    for (std::uint64_t end : ends_)
        parts.emplace_back(file_, size_, std::exchange(from, end), end);
    std::make_heap(parts.begin(), parts.end(), after);
    while (!parts.empty()) {
        std::pop_heap(parts.begin(), parts.end(), after);
        take(parts.back().key());
        parts.back().advance();
        if (parts.back().done())
            parts.pop_back();
        else
            std::push_heap(parts.begin(), parts.end(), after);
    }
}
