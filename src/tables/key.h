// Keys as the indexes hold them: the parts of a tag joined, each in its fixed width, so that the
// order of the bytes is the order of the values.
#pragma once

#include "tables/row.h"

#include <string>
#include <string_view>

// A text that a key part begins with, where others ask for the whole part.
struct Beginning
{
    std::string_view text;
};

// The beginning of a key of one tag, put together part by part.
class KeyStart
{
public:
    explicit KeyStart(AnyTag tag) : tag_(tag) {}

    KeyStart &add(std::string_view text);
    KeyStart &add(const std::string &text) { return add(std::string_view(text)); }
    KeyStart &add(const char *text) { return add(std::string_view(text)); }
    KeyStart &add(int number);
    KeyStart &add(Date date);
    KeyStart &add(const Beginning &beginning);
    KeyStart &add(const Filing &filing);             // the parts that belong to a filing's key
    KeyStart &addFrom(const AnyRow &row, int parts); // the first parts of a row's key

    AnyTag tag() const { return tag_; }
    const std::string &bytes() const { return bytes_; }

private:
    const KeyPart &next();
    const FieldDefinition &field(const KeyPart &part) const { return tag_.table->fields[part.field]; }
    void put(const KeyPart &part, std::string_view bytes, bool right);

    AnyTag tag_;
    std::size_t parts_ = 0;
    std::string bytes_;
};

// Appends the whole key of a stored row.
void appendKey(std::string &key, const TableDefinition &table, const TagDefinition &tag, std::string_view row);

// Whether a stored row has this key, and whether two have the same one.
bool hasKey(const TableDefinition &table, const TagDefinition &tag, std::string_view row, std::string_view key);
bool sameKey(const TableDefinition &table, const TagDefinition &tag, std::string_view row, std::string_view other);
