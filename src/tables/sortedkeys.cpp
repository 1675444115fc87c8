/*
 * Orders keys of one length in batches that fit in memory. A batch that outgrows its buffer is
 * sorted and appended to a scratch file. If no batch went there, keys come straight from the
 * sorted buffer; otherwise a heap of parts gives the least of their next keys. The first call of
 * next() ends the adding, since it sorts or starts the merge just once.
 */
#include "tables/sortedkeys.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace {

constexpr std::size_t partAtOnce = 64u << 10;

constexpr auto later = [](const auto *a, const auto *b) { return a->key() > b->key(); };

} // namespace

SortedKeys::Part::Part(const File &file, std::size_t keySize, std::uint64_t from, std::uint64_t to)
    : file_(&file), size_(keySize), next_(from), end_(to)
{
    read();
}

void SortedKeys::Part::read()
{
    // Rounded down to whole keys, so that none is split: for keys of 10 bytes, 65536 / 10 * 10 =
    // 65530.
    const std::size_t most = partAtOnce / size_ * size_;
    bytes_.resize(std::size_t(std::min<std::uint64_t>(most, end_ - next_)));
    if (file_->read(next_, bytes_.data(), bytes_.size()) < bytes_.size())
        throw TableError(file_->path(), EIO);
    next_ += bytes_.size();
    at_ = 0;
}

void SortedKeys::Part::advance()
{
    // At the end of its range read() gets no bytes, and done() stays true.
    at_ += size_;
    if (done())
        read();
}

SortedKeys::SortedKeys(std::filesystem::path scratch, std::size_t keySize)
    : scratch_(std::move(scratch)), size_(keySize)
{
}

void SortedKeys::sort()
{
    const std::size_t count = bytes_.size() / size_;
    // What all keys begin with tells nothing: for ABC1 and ABD2 shared is 2, and leading starts
    // with C and D. The first byte ends up highest, so the numbers order as memcmp does.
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
        removeFile(scratch_); // it lives until it is closed
    }
    sort();
    std::uint64_t end = ends_.empty() ? 0 : ends_.back();
    std::string sorted;
    for (const Place &place : order_) {
        sorted.append(at(place.number), size_);
        if (sorted.size() >= partAtOnce || &place == &order_.back()) {
            file_.write(end, sorted);
            end += sorted.size();
            sorted.clear();
        }
    }
    ends_.push_back(end);
    bytes_.clear();
}

void SortedKeys::startMerging()
{
    if (!bytes_.empty())
        putAside();
    bytes_ = {};
    order_ = {};
    std::uint64_t from = 0;
    for (std::uint64_t end : ends_)
        parts_.emplace_back(file_, size_, std::exchange(from, end), end);
    // Not before parts_ is complete: growing it could move the parts.
    for (Part &part : parts_)
        heap_.push_back(&part);
    std::make_heap(heap_.begin(), heap_.end(), later);
}

std::string_view SortedKeys::next()
{
    if (ends_.empty()) {
        if (taken_ == 0)
            sort();
        return {at(order_[taken_++].number), size_};
    }
    if (taken_++ == 0) {
        startMerging();
    } else {
        // The part that gave the last key moves on now and not earlier, as that key had to stay
        // valid until this call.
        heap_.back()->advance();
        if (heap_.back()->done())
            heap_.pop_back();
        else
            std::push_heap(heap_.begin(), heap_.end(), later);
    }
    std::pop_heap(heap_.begin(), heap_.end(), later);
    return heap_.back()->key();
}
