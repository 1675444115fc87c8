// Writes the catalogue as C++ from data/tables.txt, so that the compiler knows every table, field
// and tag by its name. Run by the build: generate TABLES.TXT CATALOGUE.H CATALOGUE.CPP
#include <algorithm>
#include <cctype>
#include <fstream>
#include <iostream>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

// A field as its line in the list describes it. offset counts from the first byte of the row.
struct Field
{
    std::string name, meaning;
    char kind = 'C';
    int width = 0, decimals = 0, offset = 0;
};

struct Tag
{
    std::string name;
    std::vector<std::pair<std::size_t, bool>> parts; // field, downward
    int width = 0;
};

struct Table
{
    int number = 0;
    std::string name, meaning;
    bool spanish = false;
    std::vector<Field> fields;
    std::vector<Tag> tags;
    // Starts at 1 for the byte before the first field, where a dBASE row has its deletion mark.
    // While fields are read it is also the offset of the next one: widths 1, 5 and 8 give the
    // offsets 1, 2 and 7 and a length of 15.
    int recordLength = 1;
};

// The lambda takes an unsigned char because tolower is undefined for the negative values that a
// plain char can have beyond ASCII.
std::string lower(std::string text)
{
    std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

// Reads a type such as N8.2: stoi stops at the point and gives the width 8, and what follows the
// point gives 2 decimals. D keeps the 8 set at the start. An empty type, or a C or N without a
// width, throws from at() or stoi(), and readTables adds the line's number. The offset is the
// table's length so far, so fields must be read in the order in which they lie in the row.
Field readField(const std::string &name, const std::string &type, const Table &table)
{
    Field field{name, {}, type.at(0), 8, 0, table.recordLength};
    if (field.kind == 'M')
        field.width = 10;
    else if (field.kind == 'C' || field.kind == 'N')
        field.width = std::stoi(type.substr(1));
    else if (field.kind != 'D')
        throw std::runtime_error("unknown type " + type);
    if (const auto point = type.find('.'); point != std::string::npos)
        field.decimals = std::stoi(type.substr(point + 1));
    if (name.size() > 10)
        throw std::runtime_error("a table file holds field names of 10 characters at most");
    return field;
}

// Expects the word tag to have been taken from the line. Fields are sought among those read so
// far, so a tag's line must come after the lines of its fields.
Tag readTag(std::istringstream &words, const Table &table)
{
    Tag tag;
    words >> tag.name;
    for (std::string name; words >> name;) {
        const bool downward = name.front() == '-';
        // The bool counts as 0 or 1 characters, so -name loses its sign and name stays whole.
        name.erase(0, downward);
        const auto field = std::find_if(table.fields.begin(), table.fields.end(),
                                        [&](const Field &f) { return lower(f.name) == lower(name); });
        if (field == table.fields.end())
            throw std::runtime_error("no field " + name);
        tag.parts.emplace_back(field - table.fields.begin(), downward);
        tag.width += field->width;
    }
    return tag;
}

// The first word decides: table opens a new table, tag adds to the latest one, and anything else
// is the name of a field. Empty lines and bare remarks add nothing but still count for the line
// number in a message.
std::vector<Table> readTables(std::istream &file)
{
    std::vector<Table> tables;
    int number = 0;
    for (std::string line; std::getline(file, line);) {
        ++number;
        const auto hash = line.find('#');
        // Skips the # and the blank after it. When the # ends the line, hash + 2 lies past the
        // end, where substr would throw; min keeps the meaning empty instead.
        std::string meaning = hash == std::string::npos ? "" : line.substr(std::min(hash + 2, line.size()));
        std::istringstream words(line.substr(0, hash));
        std::string first, second;
        if (!(words >> first))
            continue;
        try {
            if (first == "table") {
                Table &table = tables.emplace_back();
                words >> table.number >> table.name >> second;
                table.spanish = second == "es";
                table.meaning = meaning;
            } else if (tables.empty()) {
                throw std::runtime_error("a field before the first table");
            } else if (first == "tag") {
                tables.back().tags.push_back(readTag(words, tables.back()));
            } else {
                words >> second;
                Field field = readField(first, second, tables.back());
                field.meaning = meaning;
                tables.back().recordLength += field.width;
                tables.back().fields.push_back(field);
            }
        } catch (const std::exception &e) {
            throw std::runtime_error("line " + std::to_string(number) + ": " + e.what());
        }
    }
    return tables;
}

std::string role(const Field &field)
{
    const std::string name = lower(field.name);
    return name == "tipentcod"   ? "EntityType"
           : name == "empcod"    ? "Company"
           : name == "impfecinf" ? "ReportDate"
           : name == "impnrotrf" ? "Transfer"
                                 : "None";
}

// A number is an int only without decimals: N8 gives int, N8.2 gives Decimal.
std::string valueType(const Field &field)
{
    return field.kind == 'C'    ? "std::string"
           : field.kind == 'D'  ? "Date"
           : field.kind == 'M'  ? "Memo"
           : field.decimals > 0 ? "Decimal"
                                : "int";
}

// How many parts of a filing's key the tag begins with; fewer than three are none.
int filingParts(const Table &table, const Tag &tag)
{
    int parts = 0;
    while (std::size_t(parts) < std::min<std::size_t>(tag.parts.size(), 4)) {
        const std::string is = role(table.fields[tag.parts[std::size_t(parts)].first]);
        // The first two parts may be entity type and company in either order; then come the report
        // date and the transfer. So tipentcod, empcod, impfecinf and some other field count 3,
        // while tipentcod, empcod and some other field stop at 2, which gives 0.
        if (parts < 2 ? is != "EntityType" && is != "Company" : is != (parts == 2 ? "ReportDate" : "Transfer"))
            break;
        ++parts;
    }
    return parts < 3 ? 0 : parts;
}

std::string quoted(const std::string &text)
{
    return '"' + text + '"';
}

// Tables, fields and tags are written as places: t in the catalogue, f and g within its
// definition. writeSource walks the same vector in the same order, so both outputs must come from
// one run to agree.
void writeHeader(std::ostream &out, const std::vector<Table> &tables)
{
    out << "// Written by the build from data/tables.txt: every table, its fields and its tags.\n#pragma once\n\n"
           "#include \"tables/date.h\"\n#include \"tables/decimal.h\"\n#include \"tables/definition.h\"\n\n"
           "#include <array>\n#include <string>\n\n"
           "// All tables in the order of their numbers.\nextern const std::array<TableDefinition, "
        << tables.size() << "> catalogue;\n\n// The table of this name, letter case ignored, or null.\n"
        << "const TableDefinition *tableNamed(std::string_view name);\n";
    for (std::size_t t = 0; t < tables.size(); ++t) {
        const Table &table = tables[t];
        out << "\n// " << table.meaning << "\nstruct " << table.name
            << "\n{\n    static constexpr const TableDefinition *definition = &catalogue[" << t << "];\n";
        for (std::size_t f = 0; f < table.fields.size(); ++f)
            out << "    static constexpr Field<" << table.name << ", " << valueType(table.fields[f]) << "> "
                << table.fields[f].name << "{{definition, " << f << "}}; // " << table.fields[f].meaning << "\n";
        for (std::size_t g = 0; g < table.tags.size(); ++g) {
            const Tag &tag = table.tags[g];
            out << "    static constexpr Tag<" << table.name << ", " << filingParts(table, tag);
            for (const auto &part : tag.parts)
                out << ", " << valueType(table.fields[part.first]);
            out << "> " << tag.name << "{{definition, " << g << "}};\n";
        }
        out << "};\n";
    }
}

void writeSource(std::ostream &out, const std::vector<Table> &tables)
{
    out << "// Written by the build from data/tables.txt.\n#include \"tables/catalogue.h\"\n\n"
           "#include \"tables/text.h\"\n\nnamespace {\n\n";
    for (const Table &table : tables) {
        out << "constexpr FieldDefinition " << table.name << "fields[] = {\n";
        for (const Field &field : table.fields)
            out << "    {" << quoted(field.name) << ", Kind('" << field.kind << "'), " << field.width << ", "
                << field.decimals << ", " << field.offset << ", Role::" << role(field) << ", " << quoted(field.meaning)
                << "},\n";
        out << "};\n";
        for (const Tag &tag : table.tags) {
            // Named for the tag alone, and all these arrays share one namespace, so no two tables
            // may have a tag of the same name: the written source would not compile.
            out << "constexpr KeyPart " << tag.name << "parts[] = {";
            for (const auto &[field, downward] : tag.parts)
                out << "{" << field << ", " << (downward ? "true" : "false") << "}, ";
            out << "};\n";
        }
        out << "constexpr TagDefinition " << table.name << "tags[] = {\n";
        for (const Tag &tag : table.tags)
            out << "    {" << quoted(tag.name) << ", " << tag.name << "parts, " << tag.width << "},\n";
        out << "};\n\n";
    }
    // Stands outside the unnamed namespace. The extern declaration in the included header gives
    // this const array external linkage, without which other sources could not link to it.
    out << "} // namespace\n\nconst std::array<TableDefinition, " << tables.size() << "> catalogue{{\n";
    for (const Table &table : tables)
        out << "    {" << table.number << ", " << quoted(table.name) << ", "
            << quoted(table.spanish ? "Creando el indice " : "Creating index ") << ", " << table.name << "fields, "
            << table.name << "tags, " << table.recordLength << ", " << quoted(table.meaning) << "},\n";
    out << "}};\n\nconst TableDefinition *tableNamed(std::string_view name)\n{\n"
           "    for (const TableDefinition &table : catalogue)\n        if (sameName(table.name, name))\n"
           "            return &table;\n    return nullptr;\n}\n";
}

} // namespace

int main(int count, char **arguments)
{
    if (count != 4) {
        std::cerr << "usage: generate TABLES.TXT CATALOGUE.H CATALOGUE.CPP\n";
        return 2;
    }
    try {
        std::ifstream file(arguments[1]);
        const std::vector<Table> tables = readTables(file);
        // A list that could not be opened gives no lines and ends here too. The outputs are opened
        // only after this, so a fault in the list leaves earlier ones as they were.
        if (tables.empty())
            throw std::runtime_error("no tables");
        std::ofstream header(arguments[2]), source(arguments[3]);
        writeHeader(header, tables);
        writeSource(source, tables);
        // A stream that failed to open or to write stays failed, so this one test covers all the
        // writing above.
        return header.flush() && source.flush() ? 0 : 1;
    } catch (const std::exception &e) {
        std::cerr << arguments[1] << ": " << e.what() << "\n";
        return 1;
    }
}
