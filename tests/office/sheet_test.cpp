// Small workbooks made by hand: of two sheets, and such as take much memory.
#include "office/sheet.h"

#include "office/cells.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <zip.h>

namespace {

// Counts bytes of text and not letters: 30000 times "ñ" is 60,000 bytes in UTF-8. A count of zero
// or less gives an empty string.
std::string times(int count, std::string_view text)
{
    std::string all;
    while (count-- > 0)
        all += text;
    return all;
}

class Sheets : public testing::Test
{
protected:
    // An ".xlsx" whose only shared text stands in the first cell of so many rows, in the second sheet: the current one.
    std::filesystem::path workbook(const std::string &text, int rows, const std::string &prologue = "")
    {
        // The buffers are handed to libzip without a copy and are read only when the archive is
        // closed, so this array has to outlive zip_close.
        const std::pair<const char *, std::string> parts[] = {
            {"[Content_Types].xml",
             "<Types xmlns='" + schemas +
                 "package/2006/content-types'><Override PartName='/xl/workbook.xml' "
                 "ContentType='application/vnd.openxmlformats-officedocument.spreadsheetml.sheet.main+xml'/></Types>"},
            {"_rels/.rels", relations(relation("officeDocument", "xl/workbook.xml"))},
            {"xl/_rels/workbook.xml.rels",
             relations(relation("worksheet", "other.xml", "other") + relation("worksheet", "sheet.xml") +
                       relation("sharedStrings", "texts.xml"))},
            {"xl/workbook.xml",
             root("workbook", "<bookViews><workbookView activeTab='1'/></bookViews><sheets><sheet name='1' sheetId='1' "
                              "r:id='other'/><sheet name='2' sheetId='2' r:id='worksheet'/></sheets>")},
            {"xl/other.xml", root("worksheet", "<sheetData><row><c><v>1</v></c></row></sheetData>")},
            {"xl/texts.xml", prologue + root("sst", "<si><t>" + text + "</t></si>")},
            {"xl/sheet.xml",
             root("worksheet", "<sheetData>" + times(rows, "<row><c t='s'><v>0</v></c></row>") + "</sheetData>")},
        };
        const std::filesystem::path file = folder_.filePath("libro.xlsx").toStdString();
        // The name is the same at each call, so a second workbook within one test replaces the
        // first; truncating keeps parts of the old one out.
        zip_t *archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        // Bound by reference on purpose: a copy made for each turn would be gone before zip_close
        // reads its bytes.
        for (const auto &[name, bytes] : parts)
            zip_file_add(archive, name, zip_source_buffer(archive, bytes.data(), bytes.size(), 0), 0);
        zip_close(archive);
        return file;
    }

    // The peak of the whole process, which Linux gives in kilobytes. It never falls, so a
    // difference shows only what went beyond the earlier peak.
    static long megabytesAtMost()
    {
        rusage used{};
        getrusage(RUSAGE_SELF, &used);
        return used.ru_maxrss / 1024;
    }

private:
    static std::string root(const std::string &name, const std::string &inside)
    {
        return "<" + name + " xmlns='" + schemas + "spreadsheetml/2006/main' xmlns:r='" + kinds + "'>" + inside + "</" +
               name + ">";
    }
    static std::string relations(const std::string &inside)
    {
        return "<Relationships xmlns='" + schemas + "package/2006/relationships'>" + inside + "</Relationships>";
    }
    // Without an id the kind serves as one: the sheet in sheet.xml is found as r:id='worksheet',
    // while the second worksheet needs its own, 'other'.
    static std::string relation(const std::string &kind, const std::string &file, const std::string &id = "")
    {
        return "<Relationship Id='" + (id.empty() ? kind : id) + "' Type='" + kinds + "/" + kind + "' Target='" + file +
               "'/>";
    }

    static inline const std::string schemas = "http://schemas.openxmlformats.org/";
    // Has to stand below schemas, from which it is built when the program starts.
    static inline const std::string kinds = schemas + "officeDocument/2006/relationships";
    QTemporaryDir folder_;
};

TEST_F(Sheets, ALongTextInManyCellsTakesLittleMemory)
{
    // A text beyond the limit is expected back as its first 255 letters and an ellipsis. Letters
    // count here, not bytes, or "ñ" would be cut at half the length.
    const std::string text = times(30000, "ñ"), kept = times(255, "ñ") + "…";
    const long before = megabytesAtMost();
    EXPECT_TRUE(SheetValues(workbook(text, 20000), Progress::silent()).text(20000, 1) == kept);
    // 20,000 rows of 60,000 bytes each make the 1,200 megabytes that separate copies would take.
    EXPECT_LT(megabytesAtMost() - before, 400); // a copy for each cell: 1,200

    if (libreOfficeIsInstalled()) {
        const auto older = convertDocument(workbook(text, 2), "xls", Progress::silent()).value();
        EXPECT_TRUE(SheetValues(older, Progress::silent()).text(2, 1) == kept);
    }
}

TEST_F(Sheets, BlanksBehindATextDoNotMakeItLong)
{
    // 304 characters with the blanks, but 4 without: trimming has to come before the cut at 255,
    // or an ellipsis would be added.
    EXPECT_EQ(SheetValues(workbook("1.2." + times(300, " "), 1), Progress::silent()).text(1, 1), "1.2.");
}

TEST_F(Sheets, WhatSwellsBeyondMeasureIsRefused)
{
    EXPECT_THROW(SheetValues(workbook(std::string(9'000'000, 'x'), 1), Progress::silent()), std::runtime_error);
    // The text part holds only some 7,000 bytes, yet 1,000 references to an entity of 4,000
    // letters unfold to 4,000,000. The size has to be judged after the entities are replaced.
    const std::string shorthand = "<!DOCTYPE sst [<!ENTITY x '" + times(4000, "x") + "'>]>";
    EXPECT_THROW(SheetValues(workbook(times(1000, "&x;"), 1, shorthand), Progress::silent()), std::runtime_error);
}

} // namespace
