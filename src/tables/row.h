// One row of a table, held in memory. Copying one is cheap; changing it changes the copy only.
// Nothing reaches the table until Tables stores the row.
#pragma once

#include "tables/catalogue.h"
#include "tables/filing.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A value that has no place in its field: a number too wide for it.
struct DoesNotFit : std::runtime_error
{
    DoesNotFit(const AnyField &field, const std::string &value);
    AnyField field;
};

class AnyRow
{
public:
    explicit AnyRow(const TableDefinition &table); // a new row, all fields empty

    const TableDefinition &table() const { return *table_; }
    std::uint32_t number() const { return number_; } // its place in the file; 0 when never stored

    // Reading. An empty number is 0. `shown` is what a person reads, thousands points and all.
    std::string text(int field) const;
    int whole(int field) const;
    Decimal decimal(int field) const;
    Date date(int field) const;
    std::string shown(int field) const;
    bool empty(int field) const;

    // Changing. A text longer than its field is cut; a number that doesn't fit throws DoesNotFit.
    void setText(int field, std::string_view value);
    void setWhole(int field, int value);
    void setDecimal(int field, const Decimal &value);
    void setDate(int field, Date value);
    void setMemo(int field, std::string text); // written when the row is stored
    void setFiling(const Filing &filing);      // the fields that hold parts of a filing's key
    Filing filing() const;

    // The same by a field's name. One of another table is an error, never the value at its place.
    int placeOf(const AnyField &field) const;
    std::string text(const AnyField &field) const { return text(placeOf(field)); }
    int whole(const AnyField &field) const { return whole(placeOf(field)); }
    Decimal decimal(const AnyField &field) const { return decimal(placeOf(field)); }
    Date date(const AnyField &field) const { return date(placeOf(field)); }
    bool empty(const AnyField &field) const { return empty(placeOf(field)); }
    void setText(const AnyField &field, std::string_view value) { setText(placeOf(field), value); }
    void setWhole(const AnyField &field, int value) { setWhole(placeOf(field), value); }
    void setDecimal(const AnyField &field, const Decimal &value) { setDecimal(placeOf(field), value); }
    void setDate(const AnyField &field, Date value) { setDate(placeOf(field), value); }
    void setMemo(const AnyField &field, std::string text) { setMemo(placeOf(field), std::move(text)); }

    // Takes over the value of every field that both tables name alike.
    void takeLike(const AnyRow &other);
    // Gives the fields that still have what this change gave them their values from before it.
    void undo(const AnyRow &change);

    // Whether a field differs from what it was when the row was read.
    bool changed(int field) const;
    bool changed() const;

    // For the table store.
    AnyRow(const TableDefinition &table, std::uint32_t number, std::shared_ptr<const char[]> block, const char *bytes)
        : table_(&table), number_(number), block_(std::move(block)), bytes_(bytes), loaded_(bytes)
    {
    }
    std::string_view bytes() const { return {bytes_, std::size_t(table_->recordLength)}; }
    std::string_view loaded() const { return {loaded_, std::size_t(table_->recordLength)}; }
    std::string_view bytes(int field) const;
    const std::vector<std::pair<int, std::string>> &memos() const { return memos_; }

private:
    char *writable(const FieldDefinition &field);
    void put(int field, std::string_view bytes, bool right);

    const TableDefinition *table_;
    std::uint32_t number_ = 0;
    std::shared_ptr<const char[]> block_; // holds the row as it was read, often with its neighbours
    const char *bytes_;                   // the row as it is now: in block_, or in own_ once changed
    const char *loaded_;
    std::shared_ptr<char[]> own_;
    std::vector<std::pair<int, std::string>> memos_; // texts not written yet
};

// A row of a known table: row[BALANCE::impperact] reads a field, row.set(BALANCE::impperact, x)
// changes it, and the compiler refuses another table's field.
template <class Table> class Row : public AnyRow
{
public:
    Row() : AnyRow(*Table::definition) {}
    explicit Row(AnyRow row) : AnyRow(std::move(row)) { placeOf({Table::definition, 0}); } // must be the table's

    std::string operator[](const Field<Table, std::string> &field) const { return text(field.index); }
    int operator[](const Field<Table, int> &field) const { return whole(field.index); }
    Decimal operator[](const Field<Table, Decimal> &field) const { return decimal(field.index); }
    Date operator[](const Field<Table, Date> &field) const { return date(field.index); }

    Row &set(const Field<Table, std::string> &field, std::string_view value)
    {
        return setText(field.index, value), *this;
    }
    Row &set(const Field<Table, int> &field, int value) { return setWhole(field.index, value), *this; }
    Row &set(const Field<Table, Decimal> &field, const Decimal &value) { return setDecimal(field.index, value), *this; }
    Row &set(const Field<Table, Date> &field, Date value) { return setDate(field.index, value), *this; }
    Row &set(const Field<Table, Memo> &field, std::string text) { return setMemo(field.index, std::move(text)), *this; }
    Row &set(const Filing &filing) { return setFiling(filing), *this; }
};
