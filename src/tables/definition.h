// What the catalogue says of a table: its fields, and the tags of its index.
// data/tables.txt holds the catalogue; the build writes catalogue.h from it.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

enum class Kind : char { Text = 'C', Number = 'N', Day = 'D', Memo = 'M' };

// A field that carries part of the filing's key has a role in it.
enum class Role : std::uint8_t { None, EntityType, Company, ReportDate, Transfer };

struct FieldDefinition
{
    std::string_view name;
    Kind kind;
    int width;    // in characters, sign and point included
    int decimals; // of a number
    int offset;   // in the record, whose first character marks it deleted
    Role role;
    std::string_view meaning;
};

struct KeyPart
{
    std::uint8_t field;
    bool downward; // orders from high to low
};

struct TagDefinition
{
    std::string_view name;
    std::span<const KeyPart> parts;
    int width; // of a whole key
};

struct TableDefinition
{
    int number;
    std::string_view name;
    std::string_view progressText; // shown before a tag's name while it is built
    std::span<const FieldDefinition> fields;
    std::span<const TagDefinition> tags; // the first is the primary key
    int recordLength;
    std::string_view meaning;

    bool hasMemo() const;
    int field(std::string_view name) const; // -1 when there is none
    int tag(std::string_view name) const;
};

// A field or a tag of some table, for code that is told at run time which.
struct AnyField
{
    const TableDefinition *table = nullptr;
    int index = -1;

    const FieldDefinition &definition() const { return table->fields[std::size_t(index)]; }
    explicit operator bool() const { return table != nullptr; }
    friend bool operator==(const AnyField &, const AnyField &) = default;
};

struct AnyTag
{
    const TableDefinition *table = nullptr;
    int index = -1;

    const TagDefinition &definition() const { return table->tags[std::size_t(index)]; }
    explicit operator bool() const { return table != nullptr; }
    friend bool operator==(const AnyTag &, const AnyTag &) = default;
};

// A field of one table, whose value has one type: std::string, int, Decimal, Date or Memo.
template <class Table, class Value> struct Field : AnyField
{
};

// A text of any length, kept in the table's memo file.
struct Memo
{
};

// A tag of one table. Its key begins with `filingParts` parts of a filing's key, in either order;
// Parts are the types of all its parts.
template <class Table, int filingParts, class... Parts> struct Tag : AnyTag
{
};
