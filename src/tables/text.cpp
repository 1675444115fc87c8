/*
 * Turns the single bytes of a table file into UTF-8 and back, and derives from UTF-8 texts the
 * forms used to compare, measure and name things. The loops over characters cut one at a time off
 * the front of a view with take(), and those that build UTF-8 append it with put(). The table
 * upperHalf serves both directions: by index when reading a file's bytes, by search when writing
 * them. Malformed UTF-8 stops nothing but travels on as U+FFFD.
 */
#include "tables/text.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace {

// What the bytes 0x80 to 0x9F mean; all others are their own code.
constexpr std::array<std::uint16_t, 32> upperHalf{0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                                  0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x008D, 0x017D, 0x008F,
                                                  0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                                  0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

constexpr char32_t unreadable = 0xFFFD;

// Takes the next character off a UTF-8 text.
char32_t take(std::string_view &text)
{
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char lead = byte(0);
    // The leading one bits of the first byte tell the size; a stray continuation byte gets 0. For
    // 0xC3 0xB1 the size is 2, the mask 0x7F >> 2 leaves 3, and 3 << 6 | 0x31 makes 0xF1, "ñ".
    const std::size_t size = lead < 0x80 ? 1 : lead >> 5 == 6 ? 2 : lead >> 4 == 14 ? 3 : lead >> 3 == 30 ? 4 : 0;
    char32_t c = size == 1 ? lead : lead & (0x7Fu >> size);
    std::size_t taken = 1;
    // Stops before a byte that doesn't continue this character, so that it is read as the next
    // one. The lead byte is taken in any case, which is what lets the callers' loops end.
    for (; taken < size && taken < text.size() && byte(taken) >> 6 == 2; ++taken)
        c = c << 6 | (byte(taken) & 0x3Fu);
    text.remove_prefix(taken);
    return size == 0 || taken < size ? unreadable : c;
}

void put(std::string &text, char32_t c)
{
    if (c < 0x80) {
        text += char(c);
    } else if (c < 0x800) {
        text += char(0xC0 | c >> 6);
        text += char(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        text += char(0xE0 | c >> 12);
        text += char(0x80 | (c >> 6 & 0x3F));
        text += char(0x80 | (c & 0x3F));
    } else {
        text += char(0xF0 | c >> 18);
        text += char(0x80 | (c >> 12 & 0x3F));
        text += char(0x80 | (c >> 6 & 0x3F));
        text += char(0x80 | (c & 0x3F));
    }
}

// The byte for a character, or -1.
int fileByte(char32_t c)
{
    if (c < 0x80 || (c >= 0xA0 && c <= 0xFF))
        return int(c);
    // U+20AC stands at place 0 and gives 0x80. U+FFFD isn't in the table, so malformed text gets
    // -1, just as a character without a byte does.
    const auto place = std::find(upperHalf.begin(), upperHalf.end(), c);
    return place == upperHalf.end() ? -1 : 0x80 + int(place - upperHalf.begin());
}

bool plain(std::string_view text)
{
    return std::all_of(text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) < 0x80; });
}

} // namespace

std::string textFromFile(std::string_view bytes)
{
    bytes = withoutTrailingBlanks(bytes);
    if (plain(bytes))
        return std::string(bytes);
    std::string text;
    text.reserve(bytes.size() + 8);
    for (char c : bytes) {
        const auto byte = static_cast<unsigned char>(c);
        put(text, byte >= 0x80 && byte < 0xA0 ? upperHalf[byte - 0x80u] : byte);
    }
    return text;
}

std::string textForFile(std::string_view text)
{
    if (plain(text))
        return std::string(text);
    std::string bytes;
    // Enough for the whole result: a character takes at least one byte of UTF-8 and becomes
    // exactly one here.
    bytes.reserve(text.size());
    while (!text.empty()) {
        const int byte = fileByte(take(text));
        bytes += byte < 0 ? '?' : char(byte);
    }
    return bytes;
}

bool fitsFile(std::string_view text)
{
    while (!text.empty())
        if (fileByte(take(text)) < 0)
            return false;
    return true;
}

std::size_t length(std::string_view text)
{
    // Leaves out the bytes of the form 10xxxxxx, which only continue a character: "año" has four
    // bytes and counts as 3.
    return std::size_t(std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

std::string capitals(std::string_view text)
{
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) {
        char32_t c = take(text);
        // Capitals stand 0x20 below their small letters here, but 0xF7 is the division sign and
        // would become a multiplication sign. "ÿ", "š" and "ž" lie outside these ranges and stay
        // small.
        if ((c >= 'a' && c <= 'z') || (c >= 0xE0 && c <= 0xFE && c != 0xF7))
            c -= 0x20;
        put(result, c);
    }
    return result;
}

std::string searchable(std::string_view text)
{
    // Both lists go by the same place. Small letters are listed only where capitals() leaves them
    // small, so a change there needs one here.
    constexpr std::u32string_view accented = U"ÀÁÂÃÄÅÇÈÉÊËÌÍÎÏÑÒÓÔÕÖÙÚÛÜÝÿŸŠšŽž";
    constexpr std::u32string_view bare = U"AAAAAACEEEEIIIINOOOOOUUUUYYYSSZZ";
    static_assert(accented.size() == bare.size());
    const std::string letters = capitals(text);
    std::string result;
    for (std::string_view rest = letters; !rest.empty();) {
        const char32_t c = take(rest);
        if (const auto place = accented.find(c); place != accented.npos)
            put(result, bare[place]);
        else if (c < 0x300 || c > 0x36F) // an accent that is a character of its own
            put(result, c);
    }
    return result;
}

std::string_view withoutTrailingBlanks(std::string_view text)
{
    // When there are only blanks, npos + 1 wraps to 0 and the result is empty.
    return text.substr(0, text.find_last_not_of(' ') + 1);
}

std::string_view trimmed(std::string_view text)
{
    text = withoutTrailingBlanks(text);
    // In an empty text the search gives npos, and substr would throw for a start beyond the end;
    // min keeps it at the end.
    return text.substr(std::min(text.find_first_not_of(' '), text.size()));
}

std::string psustitu(std::string_view text, char32_t character, std::string_view replacement)
{
    std::string result;
    for (text = withoutTrailingBlanks(text); !text.empty();) {
        if (const char32_t c = take(text); c == character)
            result += replacement;
        else
            put(result, c);
    }
    return result;
}

bool sameName(std::string_view a, std::string_view b)
{
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

std::string fileNameOf(std::string_view text)
{
    std::string name;
    // The cast keeps the bytes of accented letters, negative where char is signed, from counting
    // as control characters.
    for (char c : trimmed(text))
        name += static_cast<unsigned char>(c) < ' ' || std::string_view("/\\:*?\"<>|").find(c) != std::string_view::npos
                    ? '-'
                    : c;
    while (!name.empty() && name.front() == '.')
        name.erase(0, 1);
    // Takes one dot at a time until no two stand together: "a...b" becomes "a..b", then "a.b". A
    // text of dots or blanks alone leaves an empty name.
    for (auto dots = name.find(".."); dots != std::string::npos; dots = name.find(".."))
        name.erase(dots, 1);
    return name;
}
