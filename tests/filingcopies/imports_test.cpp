// The imports, from files that LibreOffice saved and that the balance exported.
#include "filingcopies/imports.h"

#include "analyticbalance/worksheet.h"
#include "office/cells.h"
#include "office/sheet.h"
#include "office/workbook.h"
#include "setup/setup.h"

#include <QScopeGuard>
#include <fstream>
#include <random>

namespace {

using Texts = std::vector<std::string>;

// The stream is a temporary that closes at the end of its statement, so the file is complete when
// its path is returned. Binary mode keeps the line ends as the test gives them.
std::filesystem::path written(const std::filesystem::path &file, const std::string &bytes)
{
    std::ofstream(file, std::ios::binary) << bytes;
    return file;
}

// An empty text means that nothing failed, so a table of cases can hold "" for those that must
// succeed. Exceptions other than runtime_error pass through and fail the test.
std::string failureOf(const std::function<void()> &work)
{
    try {
        work();
        return "";
    } catch (const std::runtime_error &error) {
        return error.what();
    }
}

using Cells = std::vector<WorkbookCell>;

std::filesystem::path workbook(const std::filesystem::path &folder, const std::vector<Cells> &rows)
{
    const QByteArray path = qgetenv("PATH"); // without LibreOffice it is quick
    // The guard is set before PATH changes, so the old value comes back even if writing the
    // workbook throws.
    const auto restore = qScopeGuard([&] { qputenv("PATH", path); });
    qputenv("PATH", "/nowhere");
    return writeWorkbook({.rows = rows}, folder, "libro", Progress::silent());
}

// Builds one line of fixed columns: 14 characters, the code in 20, the date in 8, an "S", and the
// amount at the right of 15, which ends at character 58. What follows is filler. The amount may
// have at most 15 characters, since the subtraction is unsigned and would wrap around.
std::string textLine(std::string code, const std::string &amount, const std::string &from = "19960101")
{
    code.resize(20, ' ');
    return "9999M199912310" + code + from + "S" + std::string(15 - amount.size(), ' ') + amount + std::string(60, '7');
}

TEST(TextImport, SetsTheAmountsOfTheFilingInForceAndNothingElse)
{
    Worksheet sheet;
    Filing earlier = sheet.filing;
    earlier.reportDate = Date(31, 12, 2014);
    // The same account in another filing, which must still be zero at the end.
    const auto other = add(sheet.tables, paltabal(sheet.tables, earlier, {"1.2.", sheet.begin}, 0, 0));
    pactimp(sheet.tables, sheet.filing, {"1.10.", sheet.begin}, 4);
    // The file mixes both line ends, an empty line and a closing end-of-file mark. Account 1.2.
    // comes twice and ends as 30, so the later line replaces the earlier one and isn't added to
    // it. The empty amount of 1.10. turns its 4 into 0.
    const auto file = written(sheet.folder / "balance.txt",
                              textLine("1.2.", "1") + "\r\n" + textLine("1.1.1.", "-7,495") + "\n\n" +
                                  textLine("9.\xD1.", "5", "20020101") + "\n" + textLine(" 1.1.", "5") + "\n" +
                                  textLine("1.10.", "") + "\n" + textLine("1.2.", "30.00") + "\r\n\x1A");
    const ImportedAmounts amounts = amountsInText(sheet.tables, sheet.filing, file);
    storeImported(sheet.tables, amounts);
    // The -8 shows two roundings: -7,495 is first kept in cents as -7,50 and then shown without
    // decimals. Rounded in one step it would be -7.
    EXPECT_EQ(sheet.stored(), "1.10.0 1.0 1.1.0 1.1.1.-8 1.1.2.0 1.2.30 "); // -7,50
    // The byte D1 arrives as "Ñ", and the code with a leading space isn't trimmed into 1.1., which
    // does exist.
    EXPECT_EQ(amounts.unknown, (std::vector<Account>{{"9.Ñ.", Date(1, 1, 2002)}, {" 1.1.", sheet.begin}}));
    EXPECT_TRUE((*sheet.tables.again(other))[BALANCE::impperact].isZero());
}

TEST(TextImport, NamesABadLine)
{
    Worksheet sheet;
    const std::pair<std::string, std::string> cases[] = {
        {textLine("1.2.", "1.234,50"), "el importe \"1.234,50\" no es un número"},
        {textLine("1.2.", "1234567890123"), "el importe \"1234567890123\" no cabe en el campo"},
        {textLine("1.2.", "12345").substr(0, 56), "está incompleta"},
        {textLine("1.2.", "1", "19960231"), "la fecha de vigencia no es válida"},
    };
    for (const auto &[line, why] : cases) {
        // The first line is good, so the message has to count lines and a single bad one has to
        // stop the whole import.
        const auto file = written(sheet.folder / "b.txt", textLine("1.", "1") + "\n" + line);
        EXPECT_EQ(failureOf([&] { amountsInText(sheet.tables, sheet.filing, file); }),
                  "Línea 2: " + why + ". No se importó nada");
    }
}

TEST(WorkbookImport, TheWholeExportedBalanceComesBack)
{
    const WorkFolder folder;
    Tables tables(folder);
    const Filing filing = Worksheet::filing;
    piniciar(tables, filing);
    std::vector<BalanceLine> lines = allLines(tables, filing);
    // For example, place 4 gives 0.04, place 5 gives 1666666666.65 and place 6 gives -6.
    for (BalanceLine &line : lines) // whole, in cents and very large: each is kept in another way
        line.amount =
            line.place % 3 == 0 ? Amount(-line.place) : Amount(line.place * (line.place % 3 == 1 ? 1 : 33333333333), 2);
    const auto file = exportBalance(tables, filing, lines);
    storeImported(tables, amountsInWorkbook(tables, filing, file));
    EXPECT_TRUE(std::ranges::equal(allLines(tables, filing), lines, {}, &BalanceLine::amount, &BalanceLine::amount));

    // A disk gives zeros for a sector that it has lost.
    const auto cells = [&](const std::filesystem::path &from) {
        const SheetValues sheet(from, Progress::silent());
        std::string all;
        for (int row = 4; row < 4 + int(lines.size()); ++row)
            all += sheet.text(row, 1) + "=" + sheet.text(row, 4) + " ";
        return all;
    };
    const std::string whole = contentsOf(file), expected = cells(file);
    for (std::size_t at = 512; at + 512 <= whole.size(); at += 512 * 7) {
        // Starts out as the right answer, so a file that is refused passes. What fails is a file
        // that is read without complaint and gives other values.
        std::string found = expected;
        const auto spoilt = written(folder / "roto", std::string(whole).replace(at, 512, std::string(512, '\0')));
        failureOf([&] { found = cells(spoilt); });
        ASSERT_TRUE(found == expected) << at;
    }
}

TEST(WorkbookImport, AColumnThatWasMovedIsNamed)
{
    Worksheet sheet;
    // The amounts are taken from column D, so a caption that shows another column there is
    // refused. The previous amount may move to F as long as the current one stands in D, but
    // without the current one it would be taken for it. Captions that aren't known, or none, raise
    // no objection.
    const std::pair<Texts, std::string> cases[] = {
        {{"Código", "Vigente desde", "Descripción", "Revisado", "Importe Periodo Actual", "Importe Periodo Anterior"},
         "\"Importe Periodo Actual\" está en la columna E y debe estar en la D"},
        {{"Código", "Vigente desde", "Importe Periodo Actual", "Importe Periodo Anterior"},
         "\"Importe Periodo Actual\" está en la columna C y debe estar en la D"},
        {{"Código", "Vigente desde", "Descripción", "Importe Periodo Anterior"},
         "\"Importe Periodo Anterior\" está en la columna D y debe estar en la E"},
        {{"Código", "Vigente desde", "Descripción", "Importe Periodo Actual", "Revisado", "Importe Periodo Anterior"},
         ""},
        {{"Cuenta", "Fecha", "", "Importe"}, ""},
        {{}, ""},
    };
    for (const auto &[captions, why] : cases) {
        std::vector<Cells> rows{
            {}, {}, Cells(captions.begin(), captions.end()), {{"1.2."}, {sheet.begin}, {}, {Amount(5)}, {Amount(6)}}};
        std::size_t taken = 0;
        EXPECT_EQ(failureOf([&] {
                      taken = amountsInWorkbook(sheet.tables, sheet.filing, workbook(sheet.folder, rows)).lines.size();
                  }),
                  why.empty() ? "" : "Fila 3: " + why + ". No se importó nada");
        EXPECT_EQ(taken, why.empty() ? 1u : 0u);
    }
}

TEST(WorkbookImport, TheAmountsBeginBelowTheCaptionsWhereverTheseStand)
{
    Worksheet sheet;
    const Texts captions{"Código", "Vigente desde", "Descripción", "Importe Periodo Actual"};
    // The captions land in rows 1, 2 and 6. Both accounts are taken each time, so the first row to
    // read follows from the captions and isn't fixed.
    for (const int above : {0, 1, 5}) {
        std::vector<Cells> rows(std::size_t(above), Cells{{"Balance al cierre"}});
        rows.push_back(Cells(captions.begin(), captions.end()));
        for (const char *account : {"1.2.", "1.1.1."})
            rows.push_back({{account}, {sheet.begin}, {}, {Amount(5)}});
        EXPECT_EQ(amountsInWorkbook(sheet.tables, sheet.filing, workbook(sheet.folder, rows)).lines.size(), 2) << above;
    }
}

// With no captions to go by, reading begins at row 4, which would silently skip 1.1.1. and 1.2.
// The message names row 2, because the text in row 1 is no account.
TEST(WorkbookImport, WithoutItsHeadingRowsTheFirstAccountsArentDropped)
{
    Worksheet sheet;
    std::vector<Cells> rows;
    for (const char *account : {"Mis cuentas", "1.1.1.", "1.2.", "1.10."})
        rows.push_back({{account}, {sheet.begin}, {}, {Amount(5)}});
    EXPECT_EQ(failureOf([&] { amountsInWorkbook(sheet.tables, sheet.filing, workbook(sheet.folder, rows)); }),
              "Fila 2: hay cuentas encima de la fila 4, la primera que se lee. No se importó nada");
}

// Reading ends at the empty row 5. The total in row 6 may stand below it, since it is no account,
// but the account added in row 7 would be lost and so the import is refused.
TEST(WorkbookImport, RowsThatWereEmptiedDontHideTheAccountsBelow)
{
    Worksheet sheet;
    std::vector<Cells> rows{{}, {}, {}};
    const auto add = [&](const char *account) { rows.push_back({{account}, {sheet.begin}, {}, {Amount(5)}}); };
    const auto taken = [&] {
        return amountsInWorkbook(sheet.tables, sheet.filing, workbook(sheet.folder, rows)).lines.size();
    };
    add("1.1.1.");
    rows.push_back({});
    add("Total de mis cuentas");
    EXPECT_EQ(taken(), 1);
    add("1.2.");
    EXPECT_EQ(failureOf(taken), "Fila 7: hay cuentas debajo de una fila vacía. No se importó nada");
}

class Formats : public testing::TestWithParam<const char *>
{
};
INSTANTIATE_TEST_SUITE_P(WorkbookImport, Formats, testing::Values("xls", "xlsx"));

TEST_P(Formats, FormulasCountWithTheirResultsAndDamageIsNamed)
{
    if (!libreOfficeIsInstalled())
        GTEST_SKIP() << "LibreOffice isn't installed";
    Worksheet sheet;
    // LibreOffice calculates the formulas while converting, so the workbook holds both them and
    // their results. The three lines at the top put the first account in row 4, which the formula
    // D4*2 relies on.
    const auto file = convertDocument(written(sheet.folder / "libro.csv", "x\n\n\n"
                                                                          "1.10.,1996-01-01,,=2675/1000\n"
                                                                          "1.2.,1996-01-01,,=D4*2\n"
                                                                          "Total,,,mucho\n"
                                                                          "1.1.1.,1997-01-01,,8\n"
                                                                          "1.1.2.,1996-01-01,,\n"
                                                                          "\n"
                                                                          "Nota,,,=1/0\n"),
                                      GetParam(), Progress::silent())
                          .value();
    const ImportedAmounts amounts = amountsInWorkbook(sheet.tables, sheet.filing, file);
    std::string taken;
    for (const auto &line : amounts.lines)
        taken += line[BALANCE::ImpCtaCod] + "=" + line[BALANCE::impperact].stored(2) + " ";
    // 2675/1000 is 2.675, which a binary fraction holds as slightly less, yet it must round to
    // 2.68. Its double is 5.35 and not 5.36, so the result is used unrounded. Account 1.1.1. is
    // left out for its other date, and the empty amount of 1.1.2. counts as 0.
    EXPECT_EQ(taken, "1.1.2.=0.00 1.10.=2.68 1.2.=5.35 ");
    EXPECT_FALSE(SheetValues(file, Progress::silent()).figure(10, 4)); // an error is no 0

    const std::string whole = contentsOf(file);
    const auto read = [&](const std::string &bytes) {
        return failureOf([&] { SheetValues(written(sheet.folder / "roto", bytes), Progress::silent()); });
    };
    // A file cut anywhere in its first half must be refused with a message that names it, down to
    // a file of no bytes.
    for (std::size_t size = 0; size < whole.size() / 2; size += 97)
        EXPECT_NE(read(whole.substr(0, size)).find("roto está dañado"), std::string::npos) << size;
    // The fixed seed makes every run spoil the same bytes, from one to eight in a round, so a
    // failure can be repeated.
    std::mt19937 random(1);
    for (int round = 0; round < 1000; ++round) { // read or refused, but never a crash or an endless loop
        std::string spoilt = whole;
        for (int i = 0; i <= round % 8; ++i)
            spoilt[random() % spoilt.size()] = char(random());
        read(spoilt);
    }
}

class SecuritiesImport : public testing::Test, protected Progress
{
protected:
    SecuritiesImport() { piniciar(tables, filing), pverctas(tables, filing); }

    // A bond worth 100 dollars, but for these columns.
    static Cells bond(const std::map<char, decltype(WorkbookCell::value)> &changes = {})
    {
        Cells cells{{"1.2.3."},         {"ext1"}, {"Bono"},     {Amount(60)},  {"us"}, {}, {"US"},
                    {Date(1, 2, 2014)}, {},       {Amount(90)}, {Amount(100)}, {},     {}, {"AA"},
                    {Amount(81)}};
        for (const auto &[column, value] : changes)
            cells[std::size_t(column - 'A')].value = value;
        return cells;
    }

    // Adds the caption row, so the first security given stands in row 2 and the messages count
    // from there.
    Texts load(std::vector<Cells> rows)
    {
        rows.insert(rows.begin(), Cells{{"Cuenta"}});
        return pimpexcv(tables, filing, workbook(folder, rows));
    }

    // Sums up what an import can change: the securities in the order of their index, then the
    // detail total and the amount of two accounts. Both accounts must exist in the filing, because
    // the result of find() isn't checked.
    std::string stored()
    {
        std::string all;
        for (const auto &row : tables.rows(VALEXT3::ivalex25, filing))
            all += row[VALEXT3::valextinid] + row[VALEXT3::valextipva] + " ";
        for (const char *code : {"1.2.3.", "1.2.10.8."}) {
            const auto line = *tables.find(BALANCE::ibalanc2, filing, code);
            all += line[BALANCE::impdetcal].stored(2) + "/" + line[BALANCE::impperact].stored(0) + " ";
        }
        return all;
    }

    // A security held by a colleague thus ends the import at once instead of making the test wait.
    void waitFor(std::string_view) override { throw Cancelled(); }

    const WorkFolder folder;
    Tables tables{folder, *this};
    const Filing filing = Worksheet::filing;
};

TEST_F(SecuritiesImport, TakesThePlaceOfTheFilingsAndRecordsTheDetailTotals)
{
    const Cells deposit = bond({{'B', "DP"}, {'G', "VD"}, {'L', Amount(10005, 3)}, {'M', "2,50"}});
    const Cells authorised =
        bond({{'A', "1.2.10.8."}, {'B', "EXT2"}, {'C', "Bono Desarrollo Regional 2022"}, {'I', Date(30, 6, 2022)}});
    EXPECT_EQ(load({bond(), deposit, authorised}), Texts{});
    // The bond adds 2299.46 and the deposit 12.51, which is 10.005 rounded to 10.01 plus the 2,50
    // given as text. Together they make 2311.97. The amounts behind the strokes stay 0, as only
    // the detail total is recorded.
    EXPECT_EQ(stored(), "DPPM EXT1PM EXT2PM 2311.97/0 2299.46/0 ");
    EXPECT_EQ(load({bond()}), Texts{});
    // The second import replaces the first, so the account that no longer has securities goes back
    // to 0.00 and doesn't keep its old total.
    EXPECT_EQ(stored(), "EXT1PM 2299.46/0 0.00/0 ");
}

TEST_F(SecuritiesImport, IsFollowedByChapterTen)
{
    const auto inDollars = [&] {
        const auto stored = [&](const char *code) {
            return (*tables.find(BALANCE::ibalanc2, filing, code))[BALANCE::impperact].stored(0);
        };
        return stored("10.1.3.") + " " + stored("10.2.3.") + " " + stored("10.");
    };
    EXPECT_EQ(load({bond(), bond({{'C', "Otro"}, {'J', Amount(10)}, {'K', Amount(20)}})}), Texts{});
    // Column J gives 90 + 10 for 10.1.3., column K gives 100 + 20 for 10.2.3., and the chapter is
    // their sum. The next import starts from nothing, which is why 90 and 100 come out and not
    // larger sums.
    EXPECT_EQ(inDollars(), "100 120 220");
    EXPECT_EQ(load({bond()}), Texts{});
    EXPECT_EQ(inDollars(), "90 100 190");
}

TEST_F(SecuritiesImport, ARowWithoutAnAccountDoesntHideTheSecuritiesBelow)
{
    EXPECT_EQ(load({bond(), {}, {{"Total"}}}), Texts{});
    EXPECT_EQ(load({bond(), {}, bond({{'C', "Otro"}})}), Texts{"Fila 4: hay valores debajo de una fila sin cuenta"});
}

TEST_F(SecuritiesImport, WithoutItsCaptionsTheFirstSecurityIsntDropped)
{
    ASSERT_EQ(load({bond()}), Texts{});
    // Calls the import directly, because load() would add the caption row whose absence is tested.
    EXPECT_EQ(pimpexcv(tables, filing, workbook(folder, {bond({{'C', "Otro"}}), bond({{'C', "Uno más"}})})),
              Texts{"Fila 1: hay valores encima de la fila 2, la primera que se lee"});
    EXPECT_EQ((*tables.find(VALEXT3::ivalex25, filing))[VALEXT3::valexden], "Bono");
}

TEST_F(SecuritiesImport, LeftWhileAColleagueHoldsASecurityChangesNothing)
{
    ASSERT_EQ(load({bond()}), Texts{});
    const std::string before = stored();
    Tables other(folder);
    // The lock has to live until the import has been tried, so it is kept in a variable.
    const auto lock = other.tryLock(*other.find(VALEXT3::ivalex25, filing));
    EXPECT_THROW(load({bond({{'K', Amount(200)}})}), Cancelled);
    EXPECT_EQ(stored(), before);
}

TEST_F(SecuritiesImport, ListsEveryFaultByItsRowAndChangesNothing)
{
    ASSERT_EQ(load({bond()}), Texts{});
    EXPECT_EQ(load({}), Texts{"Fila 2: la planilla no tiene valores"});
    // Every case differs from a valid bond in what its message names. The maturity of 1/1/2014,
    // for one, lies before the bond's purchase on 1/2/2014. The text "1.250" is refused, although
    // "2,50" is taken as a number in the test above.
    const std::pair<Cells, std::string> cases[] = {
        {bond(), "repite el valor de la fila 2"},
        {bond({{'A', "1.1.1."}}), "la cuenta 1.1.1. no lleva"},
        {bond({{'B', "BT"}}), "la cuenta 1.2.3. no admite el tipo BT"},
        {bond({{'A', "1.2.10.8."}, {'B', "EXT2"}}), "la KVD no autorizó"},
        {bond({{'C', ""}}), "falta Denominación (columna C)"},
        {bond({{'C', std::string(61, 'x')}}), "Denominación"},
        {bond({{'D', Amount(59)}}), "Inst. emisora (columna D) \"59\" no existe"},
        {bond({{'F', "??"}}), "Segundo país"},
        {bond({{'H', Date(1, 4, 2015)}}), "la adquisición"},
        {bond({{'I', Date(1, 1, 2014)}}), "el vencimiento"},
        {bond({{'I', "31/02/2020"}}), "Fecha vencimiento"},
        {bond({{'K', "1.250"}}), "Valor Realización MO (columna K) \"1.250\" no es un número"},
        {bond({{'K', Amount(1000000000)}}), "Valor Realización MO (columna K) \"1000000000\" no cabe"},
        {bond({{'C', "Otro"}, {'O', Amount(1)}}), "no existe la calificación"},
        {bond({{'C', "Otro más"}, {'K', ""}}), "falta Valor Realización MO (columna K)"},
        {bond({{'B', "DP"}}), "el valor de un depósito"},
    };
    std::vector<Cells> rows{bond()};
    for (const auto &[cells, why] : cases)
        rows.push_back(cells);
    const Texts faults = load(rows);
    // Stops here if the numbers differ, since the loop below uses the place of each fault to find
    // its case. Row 1 has the captions and row 2 the good bond, so the first case is in row 3.
    ASSERT_EQ(faults.size(), std::size(cases)) << testing::PrintToString(faults);
    for (std::size_t i = 0; i < faults.size(); ++i)
        EXPECT_TRUE(faults[i].starts_with("Fila " + std::to_string(i + 3) + ": " + cases[i].second)) << faults[i];
    // The good bond in row 2 isn't stored either: one fault keeps out the whole sheet, and the
    // earlier import stays.
    EXPECT_EQ(stored(), "EXT1PM 2299.46/0 0.00/0 ");
}

} // namespace
