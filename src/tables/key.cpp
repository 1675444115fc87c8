/*
 * Builds keys whose bytes sort as their tag demands. appendKey() makes the whole key of a stored
 * row; KeyStart puts one together from values, part by part in the tag's order, with the same
 * widths and directions, so that both can be compared. hasKey() and sameKey() first compare the
 * fields as they stand and make keys only when that doesn't settle it.
 */
#include "tables/key.h"

#include "tables/text.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace {

// Mirrors the bytes so that greater values come first: 'A' (65) becomes 189 and 'B' (66) becomes
// 188.
void turn(std::string &key, std::size_t from)
{
    for (std::size_t i = from; i < key.size(); ++i)
        key[i] = char(254 - static_cast<unsigned char>(key[i]));
}

// Other programs write a number anywhere in its field, with zeros before it or nothing at all.
void appendNumber(std::string &key, std::string_view bytes)
{
    // The number ends up at the right of its width, as put() does it for an int: "0042.0" becomes
    // four spaces and "42". An empty field counts as 0.
    std::string_view digits = trimmed(bytes);
    digits = digits.substr(0, digits.find('.'));
    while (digits.size() > 1 && digits.front() == '0')
        digits.remove_prefix(1);
    if (digits.empty())
        digits = "0";
    key.append(bytes.size() - digits.size(), ' ').append(digits);
}

} // namespace

const KeyPart &KeyStart::next()
{
    const auto &parts = tag_.definition().parts;
    if (parts_ == parts.size())
        throw std::logic_error("more parts than the key has");
    return parts[parts_++];
}

// What is too long loses its end, what is too short gets spaces. Numbers get them in front, so
// that "  9" sorts before " 10". Turning comes last, because the spaces have to be turned too.
void KeyStart::put(const KeyPart &part, std::string_view bytes, bool right)
{
    const auto width = std::size_t(field(part).width);
    const std::size_t from = bytes_.size();
    bytes = bytes.substr(0, width);
    bytes_.append(right ? width - bytes.size() : 0, ' ').append(bytes).append(right ? 0 : width - bytes.size(), ' ');
    if (part.downward)
        turn(bytes_, from);
}

KeyStart &KeyStart::add(std::string_view text)
{
    return put(next(), textForFile(text), false), *this;
}

KeyStart &KeyStart::add(int number)
{
    return put(next(), std::to_string(number), true), *this;
}

KeyStart &KeyStart::add(Date date)
{
    return put(next(), date.stored(), false), *this;
}

// No padding here: the bytes have to be a prefix of the keys whose part begins with this text.
KeyStart &KeyStart::add(const Beginning &beginning)
{
    const KeyPart &part = next();
    const std::size_t from = bytes_.size();
    bytes_ += textForFile(beginning.text).substr(0, std::size_t(field(part).width));
    if (part.downward)
        turn(bytes_, from);
    parts_ = tag_.definition().parts.size(); // nothing can follow
    return *this;
}

// Goes by the roles of the parts, so each tag may have them in its own order. It goes on from
// where the key stands and stops at the first part without a role.
KeyStart &KeyStart::add(const Filing &filing)
{
    const auto &parts = tag_.definition().parts;
    for (int taken = 0; taken < 4 && parts_ < parts.size(); ++taken) {
        switch (field(parts[parts_]).role) {
        case Role::EntityType:
            add(filing.entityType);
            break;
        case Role::Company:
            add(filing.company);
            break;
        case Role::ReportDate:
            add(filing.reportDate);
            break;
        case Role::Transfer:
            add(filing.transfer);
            break;
        case Role::None:
            return *this;
        }
    }
    return *this;
}

// Parts have fixed widths, so the length reached so far is also the place of the next part in the
// row's own key.
KeyStart &KeyStart::addFrom(const AnyRow &row, int parts)
{
    std::string key;
    appendKey(key, *tag_.table, tag_.definition(), row.bytes());
    for (std::size_t from = bytes_.size(); parts > 0; --parts) {
        const auto width = std::size_t(field(next()).width);
        bytes_ += key.substr(from, width);
        from += width;
    }
    return *this;
}

void appendKey(std::string &key, const TableDefinition &table, const TagDefinition &tag, std::string_view row)
{
    for (const KeyPart &part : tag.parts) {
        const FieldDefinition &field = table.fields[part.field];
        const std::string_view bytes = row.substr(std::size_t(field.offset), std::size_t(field.width));
        const std::size_t from = key.size();
        if (field.kind != Kind::Number)
            key.append(bytes);
        else
            appendNumber(key, bytes);
        if (part.downward)
            turn(key, from);
    }
}

// Most keys are their fields' bytes as they stand, and need not be made to be compared.
bool hasKey(const TableDefinition &table, const TagDefinition &tag, std::string_view row, std::string_view key)
{
    // `key` must have the tag's full width, since memcmp doesn't look at its length. A downward
    // part ends this quick way at once.
    const char *next = key.data();
    const auto standsThere = [&](const KeyPart &part) {
        const FieldDefinition &field = table.fields[part.field];
        return !part.downward && std::memcmp(std::exchange(next, next + field.width), row.data() + field.offset,
                                             std::size_t(field.width)) == 0;
    };
    if (std::ranges::all_of(tag.parts, standsThere))
        return true;
    std::string own;
    appendKey(own, table, tag, row);
    return own == key;
}

// Equal bytes give equal keys in either direction, so downward parts need no exception here.
// Unequal ones may still agree, as " 7" and "07" do, and then the key decides.
bool sameKey(const TableDefinition &table, const TagDefinition &tag, std::string_view row, std::string_view other)
{
    const auto alike = [&](const KeyPart &part) {
        const FieldDefinition &field = table.fields[part.field];
        return std::memcmp(row.data() + field.offset, other.data() + field.offset, std::size_t(field.width)) == 0;
    };
    if (std::ranges::all_of(tag.parts, alike))
        return true;
    std::string key;
    appendKey(key, table, tag, other);
    return hasKey(table, tag, row, key);
}
