// Bands, listings, cancelling, and where pages go.
#include "report/listing.h"
#include "report/printed.h"
#include "report/schedule.h"
#include "workfolder.h"

#include <fstream>
#include <gtest/gtest.h>

namespace {

class ReportTest : public testing::Test
{
protected:
    // Five pages count as printed already, so the first page of a test's first report is number 6.
    ReportTest() { output.lastPage = 5; }

    WorkFolder folder;
    Tables tables{folder};
    Printed output;
};

constexpr int usable = 1123 - 78; // of an upright page

TEST_F(ReportTest, BandsFillAPageAndMoveWholeToTheNext)
{
    Report report(tables, output, {.document = "Prueba"});
    // The heading is drawn anew on each page and takes 45 of its 1045 units.
    report.heading(45, [&](Band &band) { band.text(0, 100, 10, "heading " + std::to_string(report.pageNumber())); });
    // 45 + 1000 fills the page exactly, so even a band of 1 has to move on. On the second page 45
    // + 1 + 999 is exactly full again, and no third page is begun.
    report.band(1000).text(0, 100, 10, "reaches the end");
    report.band(1).text(0, 100, 10, "next");
    report.band(usable - 45 - 1).text(0, 100, 10, "still fits");
    report.print();

    ASSERT_EQ(output.documents.size(), 1);
    EXPECT_EQ(output.documents[0].pages.size(), 2);
    EXPECT_EQ(output.lastPage, 7);
    EXPECT_EQ(output.line("heading"), "heading 6");
    EXPECT_EQ(output.line("next", 1), "next");
    EXPECT_EQ(output.line("still fits", 1), "still fits");
    EXPECT_TRUE(output.line("Emitido:", 1).ends_with("|Página|7"));
}

// Cancels at the next step once it is told to.
struct Impatient : Progress
{
    void say(std::string_view text) override
    {
        // The text is kept before the step, so it can be checked even when the step throws.
        said = text;
        step();
    }
    void step() override
    {
        if (cancels)
            throw Cancelled();
    }

    std::string said;
    bool cancels = false;
};

TEST_F(ReportTest, WithoutBandsThereIsNoPage)
{
    Impatient user;
    Tables watched(folder, user);
    Report(watched, output, {.document = "Vacío"}).print();
    EXPECT_TRUE(output.documents.empty());
    EXPECT_EQ(output.lastPage, 5);
    EXPECT_EQ(user.said, "No hay registros que cumplan la condicion");
}

TEST_F(ReportTest, ACancelLeavesNoPageOrSaysSoOnTheLast)
{
    Impatient user;
    Tables watched(folder, user);
    const auto cancelAfter = [&](int pages) {
        // The user is patient again first, so that the report can be set up and its full pages
        // laid out undisturbed.
        user.cancels = false;
        Report report(watched, output, {.document = "Cortado"});
        for (int page = 0; page < pages; ++page)
            report.band(usable);
        user.cancels = true; // and again at every later step, also while the report unwinds
        // The band of 1 would need a new page after the full ones. Without pages the step itself
        // cancels.
        pages == 0 ? user.step() : void(report.band(1));
        report.print();
    };
    EXPECT_THROW(cancelAfter(0), Cancelled);
    EXPECT_TRUE(output.documents.empty());
    // A cancelled report without pages must not claim that no records were found.
    EXPECT_EQ(user.said, "");

    EXPECT_THROW(cancelAfter(2), Cancelled);
    // The notice stands only on the last of the two pages, and these still count: 5 + 2 = 7.
    EXPECT_EQ(output.line("Programa", 0), "");
    EXPECT_EQ(output.line("Programa", 1), "Programa cancelado por el usuario");
    EXPECT_EQ(output.lastPage, 7);
}

TEST_F(ReportTest, PagesThatWereNotPrintedAreNotCounted)
{
    // An output that always fails: its page count must stay at zero, so that the next report does
    // not skip numbers.
    struct Broken : Output
    {
        void print(const Document &) override { throw OutputError("sin papel"); }
    } broken;
    Report report(tables, broken, {.document = "Prueba"});
    report.band(20);
    EXPECT_THROW(report.print(), OutputError);
    EXPECT_EQ(broken.lastPage, 0);
}

TEST_F(ReportTest, AListingRepeatsItsHeadOrGoesOnWithout)
{
    Listing listing{.columns = {texts("Rubro", 100), {"Importe", 80}}};
    const RowLook line{.height = 500};
    // The rows hold the address of their look, so it has to outlive them.
    const std::vector<ListingRow> rows(3, {&line, {"row", Decimal(1)}});
    const Head head{{{"Empresa:", "ACME"}}};
    printListing(tables, output, {.document = "Lista"}, listing, head, rows);
    // Two rows take 1000 of the 1045 units, and the head needs more than the remaining 45.
    // Repeated on each page, it leaves room for one row, hence three pages.
    EXPECT_EQ(output.lastPage, 5 + 3);
    EXPECT_EQ(output.line("Rubro", 2), "Rubro|Importe");

    listing.headEveryPage = false;
    printListing(tables, output, {.document = "Lista"}, listing, head, rows);
    // Now only the first page carries the head; the second has room for both remaining rows, hence
    // two pages.
    EXPECT_EQ(output.lastPage, 8 + 2);
    EXPECT_EQ(output.line("Empresa:"), "Empresa:|ACME");
    EXPECT_EQ(output.line("Rubro", 1), "");
}

TEST_F(ReportTest, RowsThatBelongTogetherStayOnOnePage)
{
    const Listing listing{
        .columns = {texts("Rubro", 100), {"Importe", 80}, {.title = "Tasa", .width = 40, .summed = false}},
        .border = 1};
    // Ten rows take 1000 units and the closing one 50 more, which is over 1045 even before the
    // column titles. As the closing row must stay with the one before it, row 10 moves along with
    // it.
    const RowLook line{.height = 100}, closing{.height = 50, .withPrevious = true};
    Totals totals(listing);
    std::vector<ListingRow> rows;
    for (int i = 1; i <= 10; ++i) {
        rows.push_back({&line, {"row " + std::to_string(i), Decimal(i * 1000), Decimal(i)}});
        totals.add(rows.back().cells);
    }
    rows.push_back({&closing, totals.cells("TOTAL")});

    Report report(tables, output, {.document = "Lista"});
    printRows(report, listing, rows);
    report.print();
    EXPECT_EQ(output.line("row 9"), "row 9|9.000,00|9,00");
    EXPECT_EQ(output.line("row 10", 1), "row 10|10.000,00|10,00"); // would fit before, but not with the total
    // 1000 + 2000 + ... + 10000 is 55,000. The rate column is not summed and leaves no figure in
    // the total.
    EXPECT_EQ(output.line("TOTAL", 1), "TOTAL|55.000,00");
}

TEST_F(ReportTest, ColumnsMakeRoomForTheirFiguresAndTextsWrap)
{
    // Widths of 10 are far too small for the figures below, so these columns have to take room
    // from the names, whose long text then has to wrap.
    const Listing listing{.columns = {texts("Nombre", 600),
                                      {"Importe", 10},
                                      {.title = "Año", .width = 10, .decimals = 0, .thousands = false}},
                          .border = 1,
                          .ruled = true,
                          .footnote = "(*) Al pie"};
    std::string name;
    for (int i = 0; i < 30; ++i)
        name += "Larguísimo ";
    const Decimal widest = *Decimal::parse("-999999999999.99");
    Totals totals(listing);
    std::vector<ListingRow> rows{{&look::line, {name + "fin", Cell(widest).prefixed("U$S"), 2015}},
                                 {&look::line, {Cell("Ambas").spanning(2), Cell(Decimal(15, 1)).withDecimals(3)}}};
    for (const auto &row : rows)
        totals.add(row.cells);
    printListing(tables, output, {.document = "Lista"}, listing, {}, rows);
    EXPECT_TRUE(output.line("Larguísimo").ends_with("|U$S -999.999.999.999,99|2015"));
    EXPECT_EQ(output.line("Ambas"), "Ambas|1,500");
    EXPECT_EQ(output.line("(*)"), "(*) Al pie");
    EXPECT_EQ(totals[2], Decimal(20165, 1));

    const Listing crowded{.columns = std::vector<ListingColumn>(8, {"Importe"})}; // only smaller type fits
    printListing(tables, output, {.document = "Llena"}, crowded, {}, {{&look::line, std::vector<Cell>(8, widest)}});
    // This looks at both documents printed above, so neither the widened columns nor the eight
    // crowded ones may squeeze a figure or let it run into its neighbour.
    EXPECT_EQ(output.blemishes(), std::vector<std::string>{});
}

TEST_F(ReportTest, AScheduleKeepsToOnePageWhileThatReadsWell)
{
    // Each schedule gets one closing line more than the count. 71 lines must still go on one page,
    // while 101 need two, with the closing line on the last.
    for (const auto &[count, pages] : {std::pair(10, 1), {70, 1}, {100, 2}}) {
        std::vector<ScheduleLine> lines(std::size_t(count), {"Línea", rank::Item, 1});
        lines.push_back({.label = "Cociente", .rank = rank::Total, .value = Cell(2).withDecimals(4), .sign = "A  ="});
        printSchedule(tables, output, {.document = "Cuadro"}, {.columns = 2}, {}, lines);
        EXPECT_EQ(output.documents.back().pages.size(), pages);
        EXPECT_EQ(output.line("Cociente", std::size_t(pages - 1)), "Cociente|A  =|2,0000");
    }
    EXPECT_EQ(output.blemishes(), std::vector<std::string>{});
}

TEST(PageText, BreaksBetweenWordsAndWithinLongOnes)
{
    const Face face{.points = 10};
    const std::string word(40, 'W');
    // The cast drops the fraction of the width, and the 1 added makes sure that "uno dos" still
    // fits. "\r\n" counts as a single break, so two in a row leave one empty line.
    const auto lines = linesOf("uno dos tres\r\n\r\n" + word + " fin", face, int(widthOf("uno dos", face)) + 1);
    ASSERT_GT(lines.size(), 5);
    EXPECT_EQ(lines[0], "uno dos");
    EXPECT_EQ(lines[1], "tres");
    EXPECT_EQ(lines[2], "");
    EXPECT_TRUE(lines.back().ends_with("fin"));
    for (const auto &line : lines)
        EXPECT_LE(widthOf(line, face), widthOf("uno dos", face) + 1);
    EXPECT_EQ(linesOf("abc\rdef", face, 1000).size(), 2); // as word processors end their paragraphs
    // The width of 1000 would hold the whole text; it is the 5 that splits it.
    EXPECT_EQ(linesOf("abc def", face, 1000, 5), (std::vector<std::string>{"abc", "def"}));
}

TEST_F(ReportTest, WritesAPdfOrSaysWhyNot)
{
    Report report(tables, output, {.document = "Prueba"});
    report.band(20).text(0, 100, 12, "ñandú");
    report.print();
    const auto file = folder / "prueba.pdf";
    writePdf(output.documents[0], file);
    std::string start(5, ' ');
    std::ifstream(file).read(start.data(), 5);
    EXPECT_EQ(start, "%PDF-");
    // A missing folder is not created but reported as an error.
    EXPECT_THROW(writePdf(output.documents[0], folder / "missing/prueba.pdf"), OutputError);
}

TEST_F(ReportTest, ThePageFormNamesThePrinter)
{
    EXPECT_EQ(printerFor("VERTICAL", folder), "");
    // Names match regardless of case, and blanks around the equals sign are dropped. IMPRESORA
    // serves a form without an entry of its own, and also an empty form name.
    std::ofstream(folder / "qzprn.ini") << "[Impresoras]\r\nVertical = Laser 1\r\nIMPRESORA=Oficina\r\n";
    EXPECT_EQ(printerFor("VERTICAL", folder), "Laser 1");
    EXPECT_EQ(printerFor("APAISADO", folder), "Oficina");
    EXPECT_EQ(printerFor("", folder), "Oficina");
    // A variable in the environment goes before the file, and its whole value is taken as the
    // printer's name, punctuation included.
    setenv("Apaisado", "Plotter; rm *", 1);
    EXPECT_EQ(printerFor("APAISADO", folder), "Plotter; rm *");
    EXPECT_THROW(PrinterOutput(folder).print({.name = "Prueba", .form = "APAISADO"}), OutputError);
    // The environment belongs to the whole process, so the variable would otherwise still be set
    // for later tests.
    unsetenv("Apaisado");
}

} // namespace
