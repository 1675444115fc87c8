/*
 * Reads and writes a table file of fixed-length rows and the file beside it that holds its long
 * texts. A table is laid out from a definition when created, and its layout can be rebuilt from
 * its own header; rows are then found by number, counted from 1. The table's head carries the
 * number of rows, stamps and a seal, and the text file keeps a list of seals by which the two can
 * be matched. Texts are appended in whole blocks, and append returns the block number that read
 * needs to find one again.
 */
#include "tables/dbf.h"

#include "tables/date.h"
#include "tables/text.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <random>

namespace {

constexpr char plainTable = 0x03;
constexpr char tableWithMemos = char(0xF5);
constexpr char windowsText = 0x03; // the code page mark of Windows-1252
constexpr std::size_t headSize = 32;

constexpr std::size_t memoHeaderSize = 512;
constexpr std::uint32_t memoBlockSize = 64;
constexpr std::size_t sealsPlace = 16; // the rest of a memo file's header is free
// (512 - 16) / 4 = 124 seals fit in the rest of the header.
constexpr std::size_t mostSeals = (memoHeaderSize - sealsPlace) / 4;
constexpr std::uint32_t sealMark = 0xA5u << 24; // tells a seal from what other programs leave in its place
constexpr std::uint32_t memoText = 1;
// Keeps a damaged length from asking for a huge amount of memory; append holds to the same limit,
// so what it writes can be read.
constexpr std::size_t longestMemo = 64u << 20;

constexpr char incomplete[] = "la tabla está incompleta: el archivo termina antes de su última fila";

// Goes from the last byte to the first, as the lowest stands first in the file. The cast to
// unsigned char keeps a byte above 127 from extending its sign over the others.
template <class Number> Number little(const char *bytes)
{
    Number value = 0;
    for (std::size_t i = sizeof value; i-- > 0;)
        value = Number(value << 8 | static_cast<unsigned char>(bytes[i]));
    return value;
}

template <class Number> void putLittle(char *bytes, Number value)
{
    for (std::size_t i = 0; i < sizeof value; ++i)
        bytes[i] = char(value >> (8 * i));
}

// The numbers of a text file have their highest byte first, unlike those of a table. The seals are
// the exception: they are little-endian in both files.
std::uint32_t big(const char *bytes)
{
    std::uint32_t value = 0;
    for (int i = 0; i < 4; ++i)
        value = value << 8 | static_cast<unsigned char>(bytes[i]);
    return value;
}

void putBig(char *bytes, std::uint32_t value)
{
    for (int i = 0; i < 4; ++i)
        bytes[i] = char(value >> (24 - 8 * i));
}

// The mark takes the top byte, which leaves 24 bits for the seal: 0xA5000007 is seal 7. A value
// without the mark counts as 0, no seal.
std::uint32_t sealAt(const char *bytes)
{
    const auto seal = little<std::uint32_t>(bytes);
    return (seal & 0xFFu << 24) == sealMark ? seal & ~sealMark : 0;
}

// The latest first.
std::vector<std::uint32_t> sealsOf(const File &memos)
{
    std::array<char, mostSeals * 4> bytes{};
    memos.read(sealsPlace, bytes.data(), bytes.size());
    std::vector<std::uint32_t> seals;
    // The first place is taken even without a mark, so a file that was never sealed gives the list
    // {0} and matches a table whose seal is 0. After that the list ends at the first place without
    // a mark. Bytes beyond a short file stay zero and end it too.
    for (std::size_t at = 0; at < bytes.size() && (at == 0 || bytes[at + 3] == char(sealMark >> 24)); at += 4)
        seals.push_back(sealAt(&bytes[at]));
    return seals;
}

// The header's first bytes: the day of the last change, how many rows there are and how long they
// are; then, where the format has room for its programs, the mark of a change, the stamps and the seal.
std::array<char, 28> firstBytes(char kind, const Dbf::Head &head, std::uint64_t headerLength,
                                std::uint64_t recordLength)
{
    std::array<char, 28> bytes{};
    const Date today = Date::today();
    bytes[0] = kind;
    // One byte holds the year as a distance from 1900: 2015 is 115.
    bytes[1] = char(today.year() - 1900);
    bytes[2] = char(today.month());
    bytes[3] = char(today.day());
    putLittle(&bytes[4], head.rows);
    putLittle(&bytes[8], std::uint16_t(headerLength));
    putLittle(&bytes[10], std::uint16_t(recordLength));
    // Set for as long as head.next isn't 0, so a change under way can be seen from this byte
    // alone.
    bytes[14] = char(head.next != 0);
    putLittle(&bytes[16], head.stamp);
    putLittle(&bytes[20], head.next);
    // No seal is written as plain 0, without the mark, and sealAt reads it back as 0.
    putLittle(&bytes[24], head.seal == 0 ? 0 : head.seal | sealMark);
    return bytes;
}

} // namespace

// Holds what the definition of a table read from its file refers to, for as long as that
// definition is in use.
struct Dbf::OwnLayout
{
    std::vector<std::string> names;
    std::vector<FieldDefinition> fields;
    TableDefinition table;
};

// Starts at 1 because 0 in a head's next means that there is no change.
std::uint32_t newStamp()
{
    static std::random_device random;
    return std::uniform_int_distribution<std::uint32_t>(1)(random);
}

Dbf Dbf::create(const std::filesystem::path &path, const TableDefinition &table, const std::filesystem::path &model)
{
    // 32 bytes for the head, 32 for each field and one for the closing mark: three fields take
    // 129. The zeros also end the names shorter than their place.
    std::string header(headSize + 32 * table.fields.size() + 1, '\0');
    const auto first =
        firstBytes(table.hasMemo() ? tableWithMemos : plainTable, {}, header.size(), std::uint64_t(table.recordLength));
    std::copy(first.begin(), first.end(), header.begin());
    header[29] = windowsText;
    for (std::size_t i = 0; i < table.fields.size(); ++i) {
        const FieldDefinition &field = table.fields[i];
        char *place = header.data() + headSize + 32 * i;
        const std::string name = capitals(field.name);
        // The name must fit in the 11 bytes before the kind; readHeader takes 10 of them at most.
        std::memcpy(place, name.data(), name.size());
        place[11] = char(field.kind);
        putLittle(place + 12, std::uint32_t(field.offset));
        place[16] = char(field.width);
        place[17] = char(field.decimals);
    }
    header.back() = '\r';
    File file(path, File::Mode::Create, model);
    // The end mark right after the header makes a table without rows.
    file.write(0, header + '\x1A');
    return Dbf(std::move(file));
}

void Dbf::readHeader()
{
    const auto refuse = [&](const char *what) { throw TableError(file_.path(), what); };
    std::array<char, headSize> head{};
    if (file_.read(0, head.data(), head.size()) < head.size() || (head[0] != plainTable && head[0] != tableWithMemos))
        refuse("el archivo no es una tabla");
    kind_ = head[0];
    headerLength_ = little<std::uint16_t>(head.data() + 8);
    recordLength_ = little<std::uint16_t>(head.data() + 10);
    // The least a table can have is one field description of 32 bytes and the closing mark.
    if (headerLength_ < headSize + 33)
        refuse("el archivo no es una tabla");
    std::string descriptions(headerLength_ - headSize, '\0');
    if (file_.read(headSize, descriptions.data(), descriptions.size()) < descriptions.size())
        refuse("la tabla está incompleta: falta parte de su encabezado");

    auto own = std::make_shared<OwnLayout>();
    // Offset 0 of a row is its deletion mark, so the fields start at 1.
    int offset = 1;
    for (std::size_t at = 0; at + 32 < descriptions.size() && descriptions[at] != '\r'; at += 32) {
        const char *field = descriptions.data() + at;
        own->names.emplace_back(field, strnlen(field, 10));
        // Read as unsigned, so widths from 128 to 255 don't turn negative.
        const int width = static_cast<unsigned char>(field[16]);
        own->fields.push_back({{}, Kind(field[11]), width, field[17], offset, Role::None, {}});
        offset += width;
    }
    // The widths plus the deletion mark must make up the row's length exactly; otherwise fields
    // would be read from the wrong place or past the end of the row.
    if (own->fields.empty() || std::uint64_t(offset) != recordLength_)
        refuse("el encabezado de la tabla está dañado");
    // The names are assigned in a second pass, once own->names has stopped growing, since growth
    // moves its strings elsewhere.
    for (std::size_t i = 0; i < own->fields.size(); ++i)
        own->fields[i].name = own->names[i];
    own->table = {0, {}, {}, own->fields, {}, offset, {}};
    // Points into the object that own_ takes over next. Moving the shared pointer leaves that
    // object where it is, so the address stays good.
    layout_ = &own->table;
    own_ = std::move(own);
}

// Fields must agree in number and order as well. Offsets aren't compared, as they follow from the
// widths.
bool Dbf::hasLayoutOf(const TableDefinition &table) const
{
    return std::equal(table.fields.begin(), table.fields.end(), layout_->fields.begin(), layout_->fields.end(),
                      [](const FieldDefinition &a, const FieldDefinition &b) {
                          return sameName(a.name, b.name) && a.kind == b.kind && a.width == b.width &&
                                 a.decimals == b.decimals;
                      });
}

Dbf::Head Dbf::head() const
{
    std::array<char, 28> bytes{};
    file_.read(0, bytes.data(), bytes.size());
    // Head has the seal before next, but the file has next at 20 and the seal at 24.
    return {little<std::uint32_t>(&bytes[4]), little<std::uint32_t>(&bytes[16]), sealAt(&bytes[24]),
            little<std::uint32_t>(&bytes[20])};
}

// Replaces the first 28 bytes and sets the day of the last change to today. The code page mark at
// byte 29 lies beyond them and is kept.
void Dbf::setHead(const Head &head)
{
    const auto bytes = firstBytes(kind_, head, headerLength_, recordLength_);
    file_.write(0, {bytes.data(), bytes.size()});
}

void Dbf::read(std::uint32_t number, std::size_t count, char *bytes) const
{
    const std::size_t size = count * recordLength_;
    if (file_.read(place(number), bytes, size) < size)
        throw TableError(file_.path(), incomplete);
}

// place(rows + 1) is where the row after the last would start. The mark goes there, and whatever
// followed is cut off.
void Dbf::end(std::uint32_t rows)
{
    file_.write(place(rows + 1), "\x1A");
    file_.cut(place(rows + 1) + 1);
}

// Corrects the mark without cutting the file. When the file ends right at the last row there is no
// byte to correct, and none is added.
void Dbf::markEnd(std::uint32_t rows)
{
    if (char mark = 0; file_.read(place(rows + 1), &mark, 1) == 1 && mark != '\x1A')
        file_.write(place(rows + 1), "\x1A");
}

// The rows must all be there, but a missing end mark is accepted.
void Dbf::checkLength(std::uint32_t rows) const
{
    if (file_.size() < place(rows + 1))
        throw TableError(file_.path(), incomplete);
}

MemoFile::MemoFile(File file) : file_(std::move(file))
{
    std::array<char, 8> head{};
    const std::size_t got = file_.read(0, head.data(), head.size());
    // The block size is the big-endian number in bytes 6 and 7. It must not be 0, because append
    // divides by it.
    blockSize_ = std::uint64_t(static_cast<unsigned char>(head[6])) << 8 | static_cast<unsigned char>(head[7]);
    if (got < head.size() || blockSize_ == 0)
        throw TableError(file_.path(), "el archivo no contiene los textos de una tabla");
}

MemoFile MemoFile::create(const std::filesystem::path &path, const std::filesystem::path &model, std::uint32_t seal,
                          std::uint32_t lastBlock)
{
    std::string header(memoHeaderSize, '\0');
    // The first free block lies past the header, which fills blocks 0 to 7 (512 / 64 = 8), and
    // past lastBlock, so no number up to that one is given out again.
    const std::uint32_t next = std::max<std::uint32_t>(lastBlock + 1, memoHeaderSize / memoBlockSize);
    putBig(header.data(), next);
    putBig(header.data() + 4, memoBlockSize);
    putLittle(header.data() + sealsPlace, seal | sealMark);
    File file(path, File::Mode::Create, model);
    file.write(0, header);
    // append goes by the file's length, so the length has to agree with next: after lastBlock 20,
    // next is 21 and the file has 21 * 64 = 1344 bytes.
    file.cut(std::uint64_t(next) * memoBlockSize);
    return MemoFile(std::move(file));
}

bool MemoFile::knows(const File &file, std::uint32_t seal)
{
    return std::ranges::count(sealsOf(file), seal) > 0;
}

// Puts next and present at the front, so a table that carries either of them is known to this
// file. Earlier copies are dropped first, and beyond 124 the oldest fall off the end.
void MemoFile::addSeal(std::uint32_t present, std::uint32_t next)
{
    std::vector<std::uint32_t> seals = sealsOf(file_);
    std::erase_if(seals, [&](std::uint32_t seal) { return seal == present || seal == 0; });
    seals.insert(seals.begin(), {next, present});
    std::array<char, mostSeals * 4> bytes{};
    // A present of 0 gets the mark as well, so it doesn't end the list and a table without a seal
    // is still recognised.
    for (std::size_t i = 0; i < std::min(seals.size(), mostSeals); ++i)
        putLittle(&bytes[i * 4], seals[i] | sealMark);
    file_.write(sealsPlace, {bytes.data(), bytes.size()});
}

std::uint32_t MemoFile::newSeal()
{
    // The remainder runs from 0 to 0xFFFFFE, so the result is never 0 and fits in the 24 bits
    // below the mark.
    return newStamp() % 0xFFFFFF + 1;
}

std::string MemoFile::read(std::uint32_t block) const
{
    // Block 0 is part of the header, so it can stand for a row without a text.
    if (block == 0)
        return {};
    std::array<char, 8> head{};
    const std::uint64_t place = block * blockSize_;
    const std::size_t got = file_.read(place, head.data(), head.size());
    const std::uint32_t size = big(head.data() + 4);
    // Comes before the text is allocated, as size can't be relied on until the block is known to
    // lie past the header and to start with the mark of a text.
    if (place < memoHeaderSize || got < head.size() || big(head.data()) != memoText || size > longestMemo)
        throw TableError(file_.path(), "un texto de la tabla está dañado");
    std::string text(size, '\0');
    if (file_.read(place + head.size(), text.data(), size) < size)
        throw TableError(file_.path(), "un texto de la tabla está incompleto");
    return text;
}

std::uint32_t MemoFile::append(std::string_view text)
{
    if (text.size() > longestMemo)
        throw TableError(file_.path(), "el texto es demasiado largo");
    // The header also names the next free block, but a damaged one must not lead into texts.
    const std::uint64_t block = (std::max<std::uint64_t>(file_.size(), memoHeaderSize) + blockSize_ - 1) / blockSize_;
    // Eight bytes of head and the text, rounded up to whole blocks: 100 bytes in blocks of 64 give
    // (108 + 63) / 64 = 2.
    const std::uint64_t next = block + (text.size() + 8 + blockSize_ - 1) / blockSize_;
    // Block numbers have 32 bits in the header and in what append returns.
    if (next > UINT32_MAX)
        throw TableError(file_.path(), "el archivo de textos está lleno");
    std::string bytes((next - block) * blockSize_, '\0');
    putBig(bytes.data(), memoText);
    putBig(bytes.data() + 4, std::uint32_t(text.size()));
    std::memcpy(bytes.data() + 8, text.data(), text.size());
    // The text is written before the header's number of the next free block, so that number
    // doesn't run ahead of the texts.
    file_.write(block * blockSize_, bytes);
    std::array<char, 4> free{};
    putBig(free.data(), std::uint32_t(next));
    file_.write(0, {free.data(), free.size()});
    return std::uint32_t(block);
}
