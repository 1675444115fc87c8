// Workbooks as a spreadsheet program reads them.
#include "office/workbook.h"

#include "office/cells.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

TEST(Workbook, TextsFiguresAndDaysStayWhatTheyAre)
{
    if (!libreOfficeIsInstalled())
        GTEST_SKIP() << "LibreOffice isn't installed";
    const QTemporaryDir folder;
    const Workbook book{.widths = {20, 20},
                        .rows = {{{std::string("=1+1")}, {std::string("01.20. ")}},
                                 {{Amount(-12345678901234, 2)}, {Date(31, 3, 2015)}}}};
    const auto file = writeWorkbook(book, folder.path().toStdString(), "S.A.310315", Progress::silent());
    ASSERT_EQ(file.filename(), "S.A.310315.xls");
    EXPECT_EQ(cellsOf(file), "\"=1+1\" \"01.20.\" \n-123456789012.34 2015-03-31");
}

TEST(Workbook, WithoutLibreOfficeItIsLeftInTheNewerFormat)
{
    const QTemporaryDir folder;
    const QByteArray path = qgetenv("PATH");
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

} // namespace
