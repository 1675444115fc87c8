// Workbooks as a spreadsheet program reads them.
#include "office/workbook.h"

#include "office/cells.h"
#include "tables/wholefile.h"

#include <QTemporaryDir>
#include <fstream>
#include <gtest/gtest.h>

namespace {

TEST(Workbook, TextsFiguresAndDaysStayWhatTheyAre)
{
    if (!libreOfficeIsInstalled())
        GTEST_SKIP() << "LibreOffice isn't installed";
    const QTemporaryDir folder;
    // A text that looks like a formula, one that looks like a date or number, a negative amount of
    // fourteen digits with two decimals, and a day.
    const Workbook book{.widths = {20, 20},
                        .rows = {{{std::string("=1+1")}, {std::string("01.20. ")}},
                                 {{Amount(-12345678901234, 2)}, {Date(31, 3, 2015)}}}};
    // The dots in the name test that the extension is appended: replacing what follows the last
    // dot would give "S.A.xls".
    const auto file = writeWorkbook(book, folder.path().toStdString(), "S.A.310315", Progress::silent());
    ASSERT_EQ(file.filename(), "S.A.310315.xls");
    // A formula would show its = outside the quotes. The blank behind "01.20." is trimmed by
    // cellsOf itself, so its loss proves nothing about the workbook.
    EXPECT_EQ(cellsOf(file), "\"=1+1\" \"01.20.\" \n-123456789012.34 2015-03-31");
}

TEST(Workbook, WithoutLibreOfficeItIsLeftInTheNewerFormat)
{
    const QTemporaryDir folder;
    const QByteArray path = qgetenv("PATH");
    // An empty folder as the whole PATH hides an installed soffice.
    qputenv("PATH", folder.path().toUtf8());
    const auto write = [](const QString &into) {
        return writeWorkbook({.rows = {{{Amount(1)}}}}, into.toStdString(), "Balance", Progress::silent());
    };
    const auto file = write(folder.path());
    EXPECT_EQ(file.filename(), "Balance.xlsx");
    EXPECT_TRUE(std::filesystem::exists(file));
    EXPECT_THROW(write(folder.filePath("missing")), std::runtime_error);
    qputenv("PATH", path);
}

TEST(Workbook, InASharedFolderItFollowsNoLinkAndIsForAllWhoUseTheTables)
{
    using namespace std::filesystem;
    const QTemporaryDir shared, elsewhere;
    const path folder = shared.path().toStdString(), outside = elsewhere.filePath("own").toStdString();
    const perms ofGroup = perms(0660);
    std::ofstream(outside) << "mine";
    std::ofstream(folder / "BALANCE.DBF").close();
    // The mode of this table is the pattern that the new workbook is expected to take over.
    permissions(folder / "BALANCE.DBF", ofGroup);
    create_symlink(outside, folder / "Balance.xlsx");
    // Empty and not "mine": contentsOf doesn't read through the link either.
    EXPECT_EQ(contentsOf(folder, "Balance.xlsx"), "");

    const QByteArray programs = qgetenv("PATH");
    qputenv("PATH", shared.path().toUtf8()); // no conversion
    const path file = writeWorkbook({.rows = {{{Amount(1)}}}}, folder, "Balance", Progress::silent());
    qputenv("PATH", programs);
    EXPECT_EQ(contentsOf(outside.parent_path(), "own"), "mine");
    EXPECT_TRUE(contentsOf(folder, "balance.XLSX").starts_with("PK"));
    // Asks about the entry itself, so a link left in place would not pass with the mode of its
    // target.
    EXPECT_EQ(symlink_status(file).permissions(), ofGroup);
    // The table and the workbook: no intermediate file stays behind.
    EXPECT_EQ(std::distance(directory_iterator(folder), {}), 2);
}

} // namespace
