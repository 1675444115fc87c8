/*
 * Keeps a table row as the fixed-width bytes of its record and converts single fields when asked.
 * bytes_ is the present state and loaded_ the one it is compared with to tell what changed. Both
 * can point into the same block until the first change, when writable() gives the row a copy of
 * its own. Field values reach that copy through put(), which pads or cuts them to the field's
 * width; new memo texts wait apart in memos_.
 */
#include "tables/row.h"

#include "tables/text.h"

#include <algorithm>
#include <charconv>
#include <cstring>

namespace {

std::string refusal(const AnyField &field, const std::string &value)
{
    return std::string(field.definition().name) + ": el valor " + value + " no cabe en el campo";
}

} // namespace

DoesNotFit::DoesNotFit(const AnyField &which, const std::string &value)
    : std::runtime_error(refusal(which, value)), field(which)
{
}

AnyRow::AnyRow(const TableDefinition &table) : table_(&table)
{
    auto blank = std::make_shared<char[]>(std::size_t(table.recordLength));
    std::memset(blank.get(), ' ', std::size_t(table.recordLength));
    for (const FieldDefinition &field : table.fields) {
        if (field.kind != Kind::Number)
            continue;
        char *last = blank.get() + field.offset + field.width - 1;
        // Writes a zero at the right end. With width 8 and 2 decimals, the last three places
        // become 000, then the point and the digit before it are set, which gives four blanks and
        // 0.00. A field with decimals therefore needs a width of at least decimals + 2.
        std::fill(last - field.decimals, last + 1, '0');
        if (field.decimals > 0) {
            *(last - field.decimals) = '.';
            *(last - field.decimals - 1) = '0';
        }
    }
    // Both point at the same bytes, so a new row counts as unchanged.
    bytes_ = loaded_ = blank.get();
    block_ = std::move(blank); // stays as it is; the first change makes a copy
}

// The methods that take an int use it unchecked as an index, so a field of another table has to be
// stopped here.
int AnyRow::placeOf(const AnyField &field) const
{
    if (field.table != table_)
        throw std::logic_error("Error interno: " + std::string(field ? field.definition().name : "un campo vacío") +
                               " no es un campo de " + std::string(table_->name));
    return field.index;
}

// The view points into the row's memory. A setter may overwrite that place or move the row to a
// new copy, so don't keep the view across a change.
std::string_view AnyRow::bytes(int field) const
{
    const FieldDefinition &is = table_->fields[std::size_t(field)];
    return {bytes_ + is.offset, std::size_t(is.width)};
}

std::string AnyRow::text(int field) const
{
    return textFromFile(bytes(field));
}

// Reading stops at the first character that isn't a digit, so 12.50 gives 12. A blank field, or a
// number too large for int, leaves 0.
int AnyRow::whole(int field) const
{
    const std::string_view digits = trimmed(bytes(field));
    int value = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return value;
}

Decimal AnyRow::decimal(int field) const
{
    return Decimal::parse(bytes(field)).value_or(Decimal());
}

Date AnyRow::date(int field) const
{
    return Date::parse(bytes(field)).value_or(Date());
}

std::string AnyRow::shown(int field) const
{
    const FieldDefinition &is = table_->fields[std::size_t(field)];
    switch (is.kind) {
    case Kind::Number:
        return is.decimals > 0 ? decimal(field).shown(is.decimals) : std::to_string(whole(field));
    case Kind::Day:
        return date(field).shown();
    default:
        return text(field);
    }
}

// Numbers go by value: 0.00 is empty, just as in a newly made row.
bool AnyRow::empty(int field) const
{
    const bool number = table_->fields[std::size_t(field)].kind == Kind::Number;
    return number ? decimal(field).isZero() : trimmed(bytes(field)).empty();
}

char *AnyRow::writable(const FieldDefinition &field)
{
    // A block that somebody else shares is never written to, only copied. The copy is made from
    // bytes_ before own_ lets go of the old block, and loaded_ keeps pointing at the earlier
    // state.
    if (!own_ || own_.use_count() > 1) {
        auto copy = std::make_shared<char[]>(std::size_t(table_->recordLength));
        std::memcpy(copy.get(), bytes_, std::size_t(table_->recordLength));
        own_ = std::move(copy);
        bytes_ = own_.get();
    }
    return own_.get() + field.offset;
}

// What is too long loses its end without an error, so callers for whom that matters check first.
// With `right`, 12.50 in a width of 8 gets three blanks before it. `bytes` must not lie in the
// field itself, which is blanked before the copy.
void AnyRow::put(int field, std::string_view bytes, bool right)
{
    const FieldDefinition &is = table_->fields[std::size_t(field)];
    const auto width = std::size_t(is.width);
    bytes = bytes.substr(0, width);
    char *place = writable(is);
    std::memset(place, ' ', width);
    std::memcpy(place + (right ? width - bytes.size() : 0), bytes.data(), bytes.size());
}

void AnyRow::setText(int field, std::string_view value)
{
    put(field, textForFile(value), false);
}

void AnyRow::setWhole(int field, int value)
{
    setDecimal(field, value);
}

void AnyRow::setDecimal(int field, const Decimal &value)
{
    const FieldDefinition &is = table_->fields[std::size_t(field)];
    const std::string digits = value.stored(is.decimals);
    // Checked before put(), which would cut 12345 to 1234 in a field of width 4. When this throws,
    // the row is unchanged.
    if (digits.size() > std::size_t(is.width))
        throw DoesNotFit({table_, field}, value.shown(is.decimals));
    put(field, digits, true);
}

void AnyRow::setDate(int field, Date value)
{
    put(field, value.stored(), false);
}

// Keeps one text per field, the latest. The field's bytes stay as they are; changed() looks at
// memos_ as well.
void AnyRow::setMemo(int field, std::string text)
{
    std::erase_if(memos_, [&](const auto &memo) { return memo.first == field; });
    memos_.emplace_back(field, std::move(text));
}

// Goes by role, not by name: every field with a role is filled, and the others keep their values.
void AnyRow::setFiling(const Filing &filing)
{
    for (int i = 0; i < int(table_->fields.size()); ++i) {
        switch (table_->fields[std::size_t(i)].role) {
        case Role::EntityType:
            setText(i, filing.entityType);
            break;
        case Role::Company:
            setText(i, filing.company);
            break;
        case Role::ReportDate:
            setDate(i, filing.reportDate);
            break;
        case Role::Transfer:
            setWhole(i, filing.transfer);
            break;
        case Role::None:
            break;
        }
    }
}

// The reverse of setFiling(). A role that the table lacks keeps its default, and if two fields had
// the same role the later one would count.
Filing AnyRow::filing() const
{
    Filing filing;
    for (int i = 0; i < int(table_->fields.size()); ++i) {
        switch (table_->fields[std::size_t(i)].role) {
        case Role::EntityType:
            filing.entityType = text(i);
            break;
        case Role::Company:
            filing.company = text(i);
            break;
        case Role::ReportDate:
            filing.reportDate = date(i);
            break;
        case Role::Transfer:
            filing.transfer = whole(i);
            break;
        case Role::None:
            break;
        }
    }
    return filing;
}

void AnyRow::takeLike(const AnyRow &other)
{
    for (int i = 0; i < int(table_->fields.size()); ++i) {
        const FieldDefinition &mine = table_->fields[std::size_t(i)];
        const int theirs = other.table().field(mine.name);
        // Memo fields are left out because their bytes are a block number, which means something
        // only in the other table's own memo file.
        if (theirs < 0 || mine.kind != other.table().fields[std::size_t(theirs)].kind || mine.kind == Kind::Memo)
            continue;
        // Numbers are written anew, since width and decimals may differ between the tables. This
        // can throw DoesNotFit, with the fields before it already taken over.
        if (mine.kind == Kind::Number)
            setDecimal(i, other.decimal(theirs));
        else
            put(i, other.bytes(theirs), false);
    }
}

// Takes back only what still stands as `change` left it. If it turned 5 into 7, a 7 here becomes 5
// again, but a 9 written since then stays. The offsets are this table's, so both rows must belong
// to the same one. Texts in memos_ aren't touched.
void AnyRow::undo(const AnyRow &change)
{
    for (int i = 0; i < int(table_->fields.size()); ++i) {
        const FieldDefinition &is = table_->fields[std::size_t(i)];
        if (bytes(i) == change.bytes(i))
            put(i, change.loaded().substr(std::size_t(is.offset), std::size_t(is.width)), false);
    }
}

// A value set back to what was loaded counts as unchanged, but a memo counts as changed once it is
// set, even to the same text.
bool AnyRow::changed(int field) const
{
    const FieldDefinition &is = table_->fields[std::size_t(field)];
    return std::memcmp(bytes_ + is.offset, loaded_ + is.offset, std::size_t(is.width)) != 0 ||
           std::any_of(memos_.begin(), memos_.end(), [&](const auto &memo) { return memo.first == field; });
}

bool AnyRow::changed() const
{
    return bytes() != loaded() || !memos_.empty();
}
