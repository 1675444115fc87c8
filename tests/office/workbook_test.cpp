// Workbooks as a spreadsheet program reads them.
#include "office/document.h"
#include "office/workbook.h"

#include <QStandardPaths>
#include <QTemporaryDir>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

namespace {

TEST(Workbook, TextsFiguresAndDaysStayWhatTheyAre)
{
    if (QStandardPaths::findExecutable("soffice").isEmpty())
        GTEST_SKIP() << "LibreOffice isn't installed";
    const QTemporaryDir folder;
    const Workbook book{.widths = {20, 20},
                        .rows = {{{std::string("=1+1")}, {std::string("01.20. ")}},
                                 {{Amount(-12345678901234, 2)}, {Date(31, 3, 2015)}}}};
    const auto file = writeWorkbook(book, folder.path().toStdString(), "S.A.310315", Progress::silent());
    ASSERT_EQ(file.filename(), "S.A.310315.xls");
    const auto texts = convertDocument(file, "csv", Progress::silent());
    ASSERT_TRUE(texts);
    std::ostringstream read;
    read << std::ifstream(*texts).rdbuf();
    EXPECT_EQ(read.str(), "=1+1,01.20. \n-123456789012.34,03/31/2015\n");
}

} // namespace
