/*
 * Writes table files in a layout one field shorter than the present definition, runs convertTables
 * on their folder and reads the outcome back through Tables and Dbf. Told records the progress
 * texts, so a test can check which steps ran and in what order. A second run over the converted
 * folder must tell nothing, and a damaged file must make the conversion throw before a new table
 * appears.
 */
#include "setup/conversion.h"

#include "tables/agreement.h"
#include "tables/tables.h"
#include "workfolder.h"

#include <gtest/gtest.h>

namespace {

struct Told : Progress
{
    void say(std::string_view text) override
    {
        if (!text.empty())
            texts.emplace_back(text);
    }
    std::vector<std::string> texts;
};

constexpr std::uint32_t seal = 7; // by which a table knows its texts

// Puts a table of the earlier layout in place, its last field missing. Rows marked "*" are deleted.
void makeEarlier(const std::filesystem::path &folder, const TableDefinition &table,
                 const std::vector<std::pair<char, AnyRow>> &rows)
{
    TableDefinition earlier = table;
    earlier.fields = table.fields.first(table.fields.size() - 1);
    // The record length shrinks by the width of the dropped field, so that definition and row
    // bytes agree.
    earlier.recordLength -= table.fields.back().width;
    Dbf dbf = Dbf::create(TableFiles(folder, table).rows, earlier, {});
    std::uint32_t number = 0;
    // The first byte of a record is its deletion mark, so the row's own is replaced by the given
    // one. The rest is cut to the shorter length, which drops the last field's bytes.
    for (const auto &[mark, row] : rows)
        dbf.write(++number, mark + std::string(row.bytes().substr(1, std::size_t(earlier.recordLength) - 1)));
    dbf.end(number);
    dbf.setHead({.rows = number, .seal = seal});
}

AnyRow instrument(const std::string &id, const std::string &name)
{
    return Row<INSTRUME>().set(INSTRUME::ItrId, id).set(INSTRUME::ItrNom, name).set(INSTRUME::ItrTas, Decimal(325, 2));
}

TEST(Conversion, CarriesEveryLivingRowOverInKeyOrder)
{
    const WorkFolder folder;
    makeEarlier(folder, *INSTRUME::definition,
                {{' ', instrument("B", "Año")},
                 {'*', instrument("0", "x")},
                 {' ', instrument("A", "1")},
                 {' ', instrument("B", "dos")}});
    makeEarlier(folder, *VALEMPU::definition, {});
    Told progress;
    convertTables(folder, progress);
    // One text for the locking and one for each of the two new tables make the 3; each index adds
    // one more.
    EXPECT_EQ(progress.texts.size(), 3 + VALEMPU::definition->tags.size() + INSTRUME::definition->tags.size());
    progress.texts.resize(4);
    EXPECT_EQ(progress.texts, (std::vector<std::string>{
                                  "1. Bloqueando el uso de tablas a reorganizar.", "Creando la tabla QZA0151 (Local).",
                                  "Creando la tabla QZA0110 (Local).", "Creando el indice IVALEMPU ..."}));
    Tables tables(folder);
    std::string names;
    for (const auto &row : tables.rows(KeyStart(INSTRUME::iinstrum))) {
        names += row.text(INSTRUME::ItrNom) + std::to_string(row.number()) + " ";
        EXPECT_EQ(row.decimal(INSTRUME::ItrTas), Decimal(325, 2));
        EXPECT_TRUE(row.empty(INSTRUME::ItrFon));
    }
    // Name and new row number run together: "1" in row 1, then the two "B" rows in their former
    // order. The deleted "0" would have come first.
    EXPECT_EQ(names, "11 Año2 dos3 ");
    EXPECT_EQ(Dbf(folder / "INSTRUME.DBF", File::Mode::Read).head().seal, seal);
    EXPECT_FALSE(tables.rows(KeyStart(VALEMPU::ivalempu)).first());

    progress.texts.clear();
    convertTables(folder, progress); // nothing is left to convert
    EXPECT_EQ(progress.texts, std::vector<std::string>());
}

TEST(Conversion, ADamagedTableStaysAsItIs)
{
    const WorkFolder folder;
    makeEarlier(folder, *INSTRUME::definition, {{' ', instrument("A", "1")}});
    // The head still counts one row, but the file now ends 20 bytes early.
    std::filesystem::resize_file(folder / "INSTRUME.DBF", std::filesystem::file_size(folder / "INSTRUME.DBF") - 20);
    EXPECT_THROW(convertTables(folder, Progress::silent()), TableError);
    EXPECT_FALSE(std::filesystem::exists(folder / "QZA0110.dbf"));
    EXPECT_TRUE(std::filesystem::exists(folder / "INSTRUME.DBF"));
}

} // namespace
