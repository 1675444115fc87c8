// The supervisor gets the table files themselves: another program must read what was stored.
#include "rows.h"
#include "workfolder.h"

#include <QProcess>

namespace {

// What a script prints that has Debian's dbfread at hand and stands in the folder.
std::string printedBy(const char *script, const std::filesystem::path &folder)
{
    QProcess python;
    python.setWorkingDirectory(folder.c_str());
    // A Python error thus lands in the text that is compared, and the failed test shows it.
    python.setProcessChannelMode(QProcess::MergedChannels);
    // Makes Python print UTF-8 whatever the locale is, which is also what toStdString returns.
    python.start("/usr/bin/python3", {"-X", "utf8", "-c", QString("from dbfread import DBF\n") + script});
    EXPECT_TRUE(python.waitForFinished(120000));
    return python.readAll().toStdString();
}

TEST(OtherPrograms, ReadEveryDeliveredTableWhole)
{
    const WorkFolder folder;
    Tables tables(folder);
    int rows = 0;
    // Counts by way of each table's first tag, while dbfread goes through the file itself: a row
    // that only one of them meets makes the sums differ.
    for (const TableDefinition &table : catalogue)
        for ([[maybe_unused]] const AnyRow &row : tables.rows(KeyStart({&table, 0})))
            ++rows;
    EXPECT_EQ(printedBy("import glob\n"
                        "files = glob.glob('*.DBF')\n"
                        "print(len(files), sum(len(list(DBF(file))) for file in files))",
                        folder),
              std::to_string(std::size(catalogue)) + " " + std::to_string(rows) + "\n");
}

TEST(OtherPrograms, ReadAccentsDaysFiguresEmptyValuesMarksAndLongTexts)
{
    const WorkFolder folder;
    Tables tables(folder); // stays open: a copy is taken while people work
    const Filing filing{"A", "0001", Date(31, 3, 2015), 0};
    add(tables, Row<BALANCE>()
                    .set(filing)
                    .set(BALANCE::ImpCtaCod, "1.")
                    .set(BALANCE::impperact, Amount(-123456, 2))
                    .set(BALANCE::impnotcom, "Año “€”"));
    // Must be missing from the script's loop over the rows and appear in its list of deleted ones.
    auto gone = add(tables, Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, "2."));
    tables.remove(gone);
    auto notes = add(tables, Row<TRANSFER>().set(filing).set(TRANSFER::infnottxt, "Borrador"));
    // The longer text takes the place of one already stored. It has 9 + 2 + 5000 = 5011
    // characters, the length that the script prints.
    tables.save(notes.set(TRANSFER::infnottxt, "Situación\r\n" + std::string(5000, 'x')));
    // Has no text, which must be read as None. The script unpacks exactly two rows, so an extra
    // TRANSFER row would fail there.
    add(tables, Row<TRANSFER>().set({"A", "0002", filing.reportDate, 0}));

    EXPECT_EQ(printedBy("lines = DBF('BALANCE.DBF', lowernames=True)\n"
                        "for r in lines: print(r['impfecinf'], r['impctafecd'], r['impperact'], r['impnotcom'])\n"
                        "print([r['impctacod'] for r in lines.deleted])\n"
                        "one, two = (r['INFNOTTXT'] for r in DBF('TRANSFER.DBF'))\n"
                        "print(ascii(one[:12]), len(one), two)",
                        folder),
              "2015-03-31 None -1234.56 Año “€”\n"
              "['2.']\n"
              "'Situaci\\xf3n\\r\\nx' 5011 None\n");
}

} // namespace
