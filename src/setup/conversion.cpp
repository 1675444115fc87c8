// Tables of an earlier delivery, brought to the layout that the system now has.
#include "setup/conversion.h"

#include "tables/key.h"
#include "tables/sortedkeys.h"
#include "tables/tables.h"

namespace {

struct Conversion
{
    const TableDefinition *table; // got one field more, at its end
    const char *workTable;        // the new file until it takes the old one's place
};

constexpr Conversion conversions[] = {{VALEMPU::definition, "QZA0151"}, {INSTRUME::definition, "QZA0110"}};

bool hasEarlierLayout(const TableFiles &files)
{
    TableDefinition earlier = files.table;
    earlier.fields = earlier.fields.first(earlier.fields.size() - 1);
    try {
        return Dbf(files.rows, File::Mode::Read).hasLayoutOf(earlier);
    } catch (const TableError &) {
        return false; // no table at all: whoever wants its rows will say so
    }
}

// What both tables must have alike, in whatever order their rows stand.
struct Contents
{
    std::uint32_t rows = 0;
    std::size_t sum = 0;

    Contents(const Dbf &dbf, std::size_t length)
    {
        eachStoredRow(dbf, [&](std::uint32_t, std::string_view row) {
            if (!deleted(row)) {
                ++rows;
                sum += std::hash<std::string_view>()(row.substr(0, length));
            }
        });
    }
    friend bool operator==(const Contents &, const Contents &) = default;
};

// Copies the rows that aren't deleted in the order of the first tag; the new field stays empty.
void copyRows(const Dbf &from, Dbf &to, const TableDefinition &table)
{
    const TagDefinition &tag = table.tags[0];
    SortedKeys keys(to.file().path().string() + "-sort", std::size_t(tag.width) + 4);
    eachStoredRow(from, [&](std::uint32_t number, std::string_view row) {
        if (deleted(row))
            return;
        keys.bytes() += Index::entry(table, tag, row, number);
        keys.added();
    });
    const AnyRow empty(table);
    std::string row(empty.bytes());
    std::uint32_t written = 0;
    while (written < keys.count()) {
        from.read(Index::rowOf(keys.next()), 1, row.data());
        to.write(++written, row);
    }
    to.end(written);
    to.setHead({.rows = written, .seal = from.head().seal}); // the texts stay where they are
}

void convert(Dbf &old, const std::filesystem::path &workFile, const TableDefinition &table)
{
    try {
        Dbf fresh = Dbf::create(workFile, table, old.file().path());
        copyRows(old, fresh, table);
        const auto length = std::size_t(old.layout().recordLength);
        if (Contents(old, length) != Contents(Dbf(workFile, File::Mode::Read), length))
            throw TableError(workFile, "la tabla convertida no coincide con la anterior");
        fresh.file().takePlaceOf(old.file().path());
        syncFolder(workFile.parent_path());
    } catch (...) {
        discard(workFile);
        throw;
    }
}

} // namespace

void convertTables(const std::filesystem::path &folder, Progress &progress)
{
    std::vector<Conversion> wanted;
    for (const Conversion &conversion : conversions)
        if (hasEarlierLayout(TableFiles(folder, *conversion.table)))
            wanted.push_back(conversion);
    if (wanted.empty())
        return;

    Tables::closeAll();
    progress.say("1. Bloqueando el uso de tablas a reorganizar.");
    std::vector<Dbf> old;
    for (const Conversion &conversion : wanted)
        old.push_back(openTable(folder, *conversion.table, File::Hold::Alone, progress));
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        progress.say(std::string("Creando la tabla ") + wanted[i].workTable + " (Local).");
        convert(old[i], folder / (std::string(wanted[i].workTable) + ".dbf"), *wanted[i].table);
    }
    old.clear();
    for (const Conversion &conversion : wanted)
        rebuildIndex(folder, *conversion.table, true, progress);
}
