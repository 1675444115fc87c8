/*
 * Builds a folder of tables and fills them from comma-separated text. For each table of the
 * catalogue, an empty one is created first and then filled if a text file bears its name. The
 * first line turns names into field positions; each later line becomes a row that waits in a
 * Group, and the whole file is committed at its end. A bad line therefore throws before anything
 * of its file is committed.
 */
#include "tables/delivery.h"

#include "tables/tables.h"
#include "tables/text.h"

#include <fstream>
#include <stdexcept>

namespace {

// The values of a line; one in double quotes may hold commas, and quotes written twice.
std::vector<std::string> valuesOf(std::string_view line)
{
    // Begins with one value, so an empty line yields one empty value and "a,,b" yields three. The
    // quoted text "a,""b""" becomes a,"b". Carriage returns are dropped, for files with Windows
    // line ends.
    std::vector<std::string> values(1);
    bool quoted = false;
    for (std::size_t i = 0; i < line.size(); ++i) {
        if (line[i] == '"' && quoted && i + 1 < line.size() && line[i + 1] == '"')
            values.back() += line[++i];
        else if (line[i] == '"')
            quoted = !quoted;
        else if (line[i] == ',' && !quoted)
            values.emplace_back();
        else if (line[i] != '\r')
            values.back() += line[i];
    }
    return values;
}

void setValue(AnyRow &row, int field, const std::string &value)
{
    const Kind kind = row.table().fields[std::size_t(field)].kind;
    // A kind that isn't concerned gets a default value, so the check below fails only for text
    // that its own kind can't parse.
    const auto number = kind == Kind::Number ? Decimal::parse(value) : Decimal();
    const auto date = kind == Kind::Day ? Date::parse(value) : Date();
    if (!number || !date)
        throw std::runtime_error("\"" + value + "\" is no value for " +
                                 std::string(row.table().fields[std::size_t(field)].name));
    if (kind == Kind::Number)
        row.setDecimal(field, *number);
    else if (kind == Kind::Day)
        row.setDate(field, *date);
    else if (int(length(value)) > row.table().fields[std::size_t(field)].width)
        throw std::runtime_error("\"" + value + "\" is too long");
    else
        row.setText(field, value);
}

void fill(Tables &tables, const TableDefinition &table, const std::filesystem::path &file)
{
    std::ifstream lines(file);
    std::string line;
    std::getline(lines, line);
    // Columns may stand in any order; the position in this list ties a value to its field.
    std::vector<int> fields;
    for (const std::string &name : valuesOf(line)) {
        fields.push_back(table.field(name));
        if (fields.back() < 0)
            throw std::runtime_error(file.string() + ": " + std::string(table.name) + " has no field " + name);
    }
    Group group(tables);
    int count = 0;
    while (std::getline(lines, line)) {
        const std::vector<std::string> values = valuesOf(line);
        ++count;
        try {
            if (values.size() != fields.size())
                throw std::runtime_error("as many values as fields are needed");
            AnyRow row(table);
            for (std::size_t i = 0; i < fields.size(); ++i)
                setValue(row, fields[i], values[i]);
            group.add(OpenTable::Change::Kind::Insert, std::move(row));
        } catch (const std::runtime_error &e) {
            throw std::runtime_error(file.string() + ":" + std::to_string(count + 1) + ": " + e.what());
        }
    }
    // The commit must report as many changes as there were lines; fewer are taken as rows that
    // share a key.
    if (group.commit() != count)
        throw std::runtime_error(file.string() + ": two rows have the same key");
}

} // namespace

void makeDelivery(const std::filesystem::path &folder, const std::filesystem::path &rows)
{
    std::filesystem::create_directories(folder);
    Tables tables(folder);
    for (const TableDefinition &table : catalogue) {
        OpenTable::create(folder, table);
        if (const auto file = fileNamed(rows, std::string(table.name) + ".csv"); std::filesystem::exists(file))
            fill(tables, table, file);
    }
}
