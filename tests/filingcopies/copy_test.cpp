// The filing's copy, written and read back. The program powercut interrupts the swap at every step.
#include "filingcopies/copy.h"

#include "example/example.h"
#include "refdata/refdata.h"
#include "rows.h"
#include "tables/files.h"
#include "workfolder.h"

#include <QProcess>
#include <csignal>
#include <set>
#include <sys/resource.h>
#include <sys/stat.h>

namespace {

using std::filesystem::path;
using Names = std::vector<std::string>;

// Turns a failure into text that a test can compare. Only runtime_error is caught, so an exception
// of another kind still reaches the test framework and fails the test. Work that succeeds gives
// "no error", which matches none of the expected messages.
std::string failureOf(const std::function<void()> &work)
{
    try {
        work();
        return "no error";
    } catch (const std::runtime_error &error) {
        return error.what();
    }
}

// The fixture is itself the Progress that both Tables report to, so a wait for a lock ends in
// Cancelled instead of holding up the run. The order of the members matters: the folders come
// first, then the path inside one of them, then the tables, which are therefore destroyed before
// their folders.
class Copy : public testing::Test, protected Progress
{
protected:
    Copy()
    {
        std::filesystem::create_directory(copy);
        add(tables, Row<PARAME>().set(filing));
        add(tables, Row<TRANSFER>().set(filing).set(TRANSFER::infnottxt, "Situación"));
        add(tables, Row<BALANCE>().set(filing).set(BALANCE::impperact, 1234));
    }
    void waitFor(std::string_view) override { throw Cancelled(); }

    Names restore() { return restoreCopy(fresh, copy, filing.reportDate); }
    // Looks the row up through an index, so the restored index must fit the restored rows too. If
    // the row isn't there, value() throws and the test fails.
    std::string restoredNotes()
    {
        return fresh.memo(fresh.find(TRANSFER::ibalance, filing).value(), TRANSFER::infnottxt);
    }

    const Filing filing{"A", "0002", Date(31, 12, 2012), 0};
    const WorkFolder folder, newFolder;
    const path copy = folder / "copy";
    Tables tables{folder, *this}, fresh{newFolder, *this};
};

TEST_F(Copy, TakesTheMarkedTablesThatHoldAtItsDate)
{
    clear<TABLAS>(tables);
    const Date day = filing.reportDate;
    // The first date belongs to the range and the second doesn't. PARAME begins on the filing's
    // own day and is taken, as is BALANCE, which ends the day after. CAPBAS ends on the day itself
    // and CAPMIN begins a day too late. RAMAS isn't marked, while the small "s" counts like the
    // capital one.
    for (const auto &[name, mark, from, before] : {std::tuple("PARAME", "s", day, Date()),
                                                   {"BALANCE", "S", Date(), day.plusDays(1)},
                                                   {"CAPBAS", "S", Date(), day},
                                                   {"CAPMIN", "S", day.plusDays(1), Date()},
                                                   {"RAMAS", "N", Date(), Date()}})
        add(tables, Row<TABLAS>()
                        .set(TABLAS::tabnom, name)
                        .set(TABLAS::tabenv, mark)
                        .set(TABLAS::tabfchdes, from)
                        .set(TABLAS::tabfchhas, before));
    // Without a date only the mark counts, so CAPBAS and CAPMIN are in and just RAMAS is out.
    EXPECT_EQ(sentTables(tables).size(), 4u);
    write(copy / "other.txt", "stays");
    // The memo file is written as parame.fpt, so an old one in capitals has to go, or two files
    // would claim to hold the texts of one table. A file that belongs to no table stays.
    write(copy / "PARAME.FPT", "goes");
    backUp(tables, filing, copy);
    EXPECT_TRUE(bytesIn(copy) == (std::map<std::string, std::string>{{"BALANCE.DBF", bytesOf(folder / "BALANCE.DBF")},
                                                                     {"PARAME.DBF", bytesOf(folder / "PARAME.DBF")},
                                                                     {"parame.fpt", bytesOf(folder / "PARAME.fpt")},
                                                                     {"other.txt", "stays"}}));
}

TEST_F(Copy, OfTheExampleIsReadByAnotherProgramAndComesBackRowForRow)
{
    const WorkFolder example;
    makeExample(example);
    Tables source(example);
    const Filing made = *filingInForce(source);
    auto transfer = *source.find(TRANSFER::ibalance, made);
    // The accent is there for the code page: the text has to come out right both in the restored
    // table and in the other program.
    source.save(transfer.set(TRANSFER::infnottxt, "Situación"));
    backUp(source, made, copy);
    restoreCopy(fresh, copy, made.reportDate);

    int rows = 0;
    for (const TableDefinition *table : sentTables(source, made.reportDate)) {
        // Flattens a table into texts, row by row in the order of its first index, so two results
        // are equal only if rows, order and values agree. A memo is fetched through memo(),
        // because the field in the row merely points into the memo file.
        const auto all = [&](Tables &from) {
            Names values;
            for (const AnyRow &row : from.rows(KeyStart({table, 0})))
                for (int i = 0; i < int(table->fields.size()); ++i)
                    values.push_back(table->fields[std::size_t(i)].kind == Kind::Memo ? from.memo(row, i)
                                                                                      : row.text(i));
            return values;
        };
        EXPECT_TRUE(all(source) == all(fresh)) << table->name;
        // Each row gave one text per field, so 30 texts from a table of 10 fields are 3 rows. The
        // sum is what the other program must count.
        rows += int(all(source).size() / table->fields.size());
    }
    QProcess python;
    python.setWorkingDirectory(copy.c_str());
    // With the channels merged, a Python error message lands in the text compared below and so
    // shows up in the failure. The option "-X utf8" makes the output UTF-8 whatever the locale of
    // the machine.
    python.setProcessChannelMode(QProcess::MergedChannels);
    python.start("/usr/bin/python3", {"-X", "utf8", "-c",
                                      "import dbfread, glob\n"
                                      "rows = [row for file in glob.glob('*.DBF') for row in dbfread.DBF(file)]\n"
                                      "print(len(rows), *(row['INFNOTTXT'] for row in rows if 'INFNOTTXT' in row))"});
    ASSERT_TRUE(python.waitForFinished(120000));
    EXPECT_EQ(python.readAll().toStdString(), std::to_string(rows) + " Situación\n");
}

TEST_F(Copy, ThatIsCancelledOrFailsLeavesTheEarlierOne)
{
    backUp(tables, filing, copy);
    const auto earlier = bytesIn(copy);
    // With this row a finished backup would differ from the earlier one, so equal bytes at the end
    // prove that none of the attempts below got through.
    add(tables, Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, "1."));
    EXPECT_THROW(backUp(tables, filing, copy,
                        [](double done) {
                            // A report of 1 comes before the new files take their final names, so
                            // cancelling here is still in time to keep the earlier copy.
                            if (done == 1)
                                throw Cancelled();
                        }),
                 Cancelled);
    // This path is the working folder spelled another way, so it can't be recognised by comparing
    // the text of the two paths.
    EXPECT_EQ(failureOf([&] { backUp(tables, filing, copy / ".."); }), "Elija una carpeta que no sea la de trabajo");
    const auto sisters = bytesIn(newFolder);
    EXPECT_TRUE(failureOf([&] {
                    backUp(tables, filing, newFolder);
                }).starts_with("Elija una carpeta que no sea de trabajo: esta tiene índices, como "));
    EXPECT_TRUE(bytesIn(newFolder) == sisters);
    // Comes after the other attempts because, from here on, every backup of this folder fails at
    // the missing table.
    std::filesystem::remove(folder / "VALIIF.DBF");
    EXPECT_EQ(failureOf([&] { backUp(tables, filing, copy); }), "Error al copiar VALIIF.DBF: el archivo no existe");
    EXPECT_TRUE(bytesIn(copy) == earlier);
}

TEST_F(Copy, ThatBreaksWhileItsFilesGetTheirNamesIsRefusedUntilOneIsFinished)
{
    backUp(tables, filing, copy);
    const path blocked = copy / "SOLVPRI1.DBF";
    // Puts a directory where a new file must go, once everything has been copied. A file can't be
    // renamed over a directory, so the swap breaks off partway. The comma keeps both steps under
    // the condition.
    const auto block = [&](double done) {
        if (done == 1)
            rename(blocked, folder / "earlier"), create_directory(blocked);
    };
    EXPECT_TRUE(failureOf([&] {
                    backUp(tables, filing, copy, block);
                }).ends_with("\nLa carpeta ya no contiene una copia válida: repita el respaldo"));
    remove(blocked), rename(folder / "earlier", blocked);
    // A later backup that is cancelled must not make the broken copy pass as valid again. Only the
    // finished one below does.
    EXPECT_THROW(backUp(tables, filing, copy, [](double) { throw Cancelled(); }), Cancelled);

    const auto before = bytesIn(newFolder);
    EXPECT_EQ(failureOf([&] { restore(); }), "La carpeta no contiene una copia válida: su respaldo no terminó");
    EXPECT_TRUE(bytesIn(newFolder) == before);
    backUp(tables, filing, copy);
    EXPECT_EQ(restore(), Names());
}

TEST_F(Copy, ThatIsWrittenAgainWhileItIsReadIsRefused)
{
    backUp(tables, filing, copy);
    struct : Progress
    {
        // Starts a second backup into the same folder in the middle of the restore. It hangs on
        // the exact text of the message: if that changes, nothing interferes and failureOf() gives
        // "no error". The inner backup uses tables, which report to the fixture, so this function
        // isn't entered again.
        void say(std::string_view text) override { text == "Copiando PARAME.DBF" ? meanwhile() : void(); }
        std::function<void()> meanwhile;
    } progress;
    progress.meanwhile = [&] { backUp(tables, filing, copy); };
    Tables reader(newFolder, progress);
    EXPECT_TRUE(failureOf([&] {
                    restoreCopy(reader, copy, filing.reportDate);
                }).ends_with("BALANCE.DBF: el archivo cambió mientras se leía"));
}

TEST_F(Copy, FollowsNoLinkThatTakesThePlaceOfAFolder)
{
    const auto before = bytesIn(newFolder);
    // The folder is exchanged after the copying and before the files get their names, once for the
    // inner folder and once for the copy itself. Had either link been followed, files would turn
    // up in newFolder.
    for (const path &swapped : {copy / "copia-incompleta-", copy}) {
        const auto swap = [&](double done) {
            if (done == 1)
                swapForLink(swapped, newFolder);
        };
        const std::string failure = failureOf([&] { backUp(tables, filing, copy, swap); });
        EXPECT_TRUE(failure.ends_with(": alguien movió la carpeta mientras se usaba")) << failure;
        ASSERT_TRUE(bytesIn(newFolder) == before);
    }
}

// A second process keeps setting all 4000 rows to one value, a group at a time. A copy that holds
// two different values was therefore taken in the middle of a group.
TEST_F(Copy, OfABusyTableNeverHoldsHalfAGroup)
{
    clear<BALANCE>(tables);
    Group lines(tables);
    for (int i = 0; i < 4000; ++i)
        lines.insert(Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, std::to_string(i)));
    lines.commit();
    // Closed before the fork, since a child process inherits open files and shares their positions
    // with its parent.
    tables.close();
    const pid_t colleague = fork();
    if (colleague == 0) {
        Tables his(folder);
        for (int value = 1; value < 5000; ++value) {
            Group group(his);
            for (auto row : his.rows(BALANCE::ibalanc2))
                group.save(row.set(BALANCE::impperact, value));
            group.commit();
        }
        // Ends the child without running destructors or the rest of the test program, which belong
        // to the parent.
        _exit(0);
    }
    // Made without the fixture as its Progress, whose waitFor() would cancel the copy at the first
    // lock held by the other process.
    Tables patient(folder);
    // Goes on until five different values have been seen, which shows that the table really
    // changed between copies. HasFailure() ends it at the first mixed copy.
    for (std::set<std::string> states; states.size() < 5 && !HasFailure();) {
        copyTables(patient, {BALANCE::definition}, copy);
        const FieldDefinition &amount = BALANCE::impperact.definition();
        std::set<std::string> values;
        eachStoredRow(Dbf(copy / "BALANCE.DBF", File::Mode::Read), [&](std::uint32_t, std::string_view row) {
            if (!deleted(row))
                values.emplace(row.substr(std::size_t(amount.offset), std::size_t(amount.width)));
        });
        EXPECT_EQ(values.size(), 1u);
        // Has to follow the check above, because merge() moves the values out of the set.
        states.merge(values);
    }
    kill(colleague, SIGKILL);
    waitpid(colleague, nullptr, 0);
}

TEST_F(Copy, CarriesTheDocumentsAndNamesThoseThatAreMissing)
{
    // Only 0041, 0042 and "../x" call for a document. Level 8 and regime "S" call for none, so
    // 0043 and 0044 must not be listed as missing.
    for (const auto &[reinsurer, regime, level] :
         {std::tuple("0041", "N", 1), {"0042", "N", 7}, {"0043", "N", 8}, {"0044", "S", 1}, {"../x", "N", 2}}) {
        for (Tables *either : {&tables, &fresh})
            add(*either, Row<CALIFICA>().set(CALIFICA::calcod, reinsurer).set(CALIFICA::calniv, level));
        add(tables, Row<CTACTERP>()
                        .set(filing)
                        .set(CTACTERP::ccrpreaid, reinsurer)
                        .set(CTACTERP::ccrpregant, regime)
                        .set(CTACTERP::calcod, reinsurer));
    }
    const std::string there = "A0002-31-12-12-0041.pdf", linked = "A0002-31-12-12-0042.pdf",
                      notes = "BELSAMAR31-12-12.pdf";
    write(folder / there, "rating");
    write(folder / notes, "notes");
    // The target exists and can be read, so a link that was followed would count as a document
    // that was found. Listed as missing, it proves the opposite.
    std::filesystem::create_symlink("/etc/passwd", folder / linked);
    const Names missing = backUp(tables, filing, copy);
    ASSERT_EQ(missing.size(), 2u);
    // The code "../x" must not reach the file name as a path, or it would point outside the
    // folder.
    EXPECT_EQ(missing[0].find('/'), std::string::npos);
    EXPECT_EQ(missing[1], linked);

    std::filesystem::create_symlink("/etc/passwd", copy / linked);
    write(copy / "RAMAS.DBF", "not asked for");
    fresh.close();
    const auto before = bytesIn(newFolder);
    EXPECT_EQ(restore(), missing);
    EXPECT_EQ(bytesOf(newFolder / there) + bytesOf(newFolder / notes), "ratingnotes");
    // Two more files are the rating and the notes. The link and the unrequested RAMAS.DBF, both
    // planted in the copy, add or change nothing.
    EXPECT_EQ(filesIn(newFolder).size(), before.size() + 2);
    EXPECT_TRUE(bytesOf(newFolder / "RAMAS.DBF") == before.at("RAMAS.DBF"));
}

TEST_F(Copy, WithAFaultIsNamedAndRestoresNothing)
{
    // Makes a function that overwrites one field of the first row, found by the row's place in the
    // file plus the field's offset. It captures by value because it is called long after these
    // parameters are gone.
    const auto inFirstRow = [](const AnyField &field, const char *bytes) {
        return [=](const path &file) {
            overwrite(file, Dbf(file, File::Mode::Read).place(1) + std::size_t(field.definition().offset), bytes);
        };
    };
    const auto remove = [](const path &file) { std::filesystem::remove(file); };
    const struct
    {
        const char *file;
        std::function<void(const path &)> damage;
        const char *message;
    } cases[] = {
        {"VALIIF.DBF", remove, "VALIIF.DBF: el archivo no existe"},
        {"transfer.fpt", remove, "TRANSFER.fpt: el archivo no existe"},
        {"BALANCE.DBF", [](const path &file) { resize_file(file, file_size(file) - 9); },
         "BALANCE.DBF: la tabla está incompleta"},
        {"BALANCE.DBF", [](const path &file) { write(file, std::string(9000, '\x93')); },
         "BALANCE.DBF: el archivo no es una tabla"},
        {"BALANCE.DBF", [&](const path &file) { write(file, bytesOf(folder / "RAMAS.DBF")); },
         "BALANCE.DBF: la tabla no tiene los campos"},
        {"BALANCE.DBF", inFirstRow(BALANCE::impperact, "x"),
         "BALANCE.DBF: la fila 1 tiene un valor ilegible en IMPPERACT"},
        {"BALANCE.DBF", inFirstRow(BALANCE::ImpFecInf, "20121331"),
         "BALANCE.DBF: la fila 1 tiene un valor ilegible en IMPFECINF"},
        {"transfer.fpt", [](const path &file) { resize_file(file, 522); },
         "TRANSFER.fpt: un texto de la tabla está incompleto"},
        {"transfer.fpt", [&](const path &file) { write(file, bytesOf(newFolder / "TRANSFER.fpt")); },
         "transfer.fpt: los textos son de otra copia"},
        {"BALANCE.DBF", [&](const path &file) { remove(file), create_symlink(folder / "BALANCE.DBF", file); },
         "BALANCE.DBF: es un enlace"},
        {"BALANCE.DBF", [&](const path &file) { remove(file), mkfifo(file.c_str(), 0666); },
         "BALANCE.DBF: es un enlace"},
        {"PARAME.DBF", [](const path &file) { overwrite(file, Dbf(file, File::Mode::Read).place(1), "*"); },
         "PARAME.DBF: la copia no tiene los datos de ninguna empresa"},
        {"PARAME.DBF", inFirstRow(PARAME::EmpCod, "    "), "PARAME.DBF: falta la empresa o la fecha de la información"},
        {"PARAME.DBF", inFirstRow(PARAME::ImpFecInf, "        "), "PARAME.DBF: falta la empresa o la fecha"},
        {"balance.dbf", [](const path &file) { write(file, "another"); }, "balance.dbf: también existe BALANCE.DBF"},
    };
    const auto before = bytesIn(newFolder);
    // Each case starts from a new backup, which clears away the damage of the case before it.
    for (const auto &[file, damage, message] : cases) {
        backUp(tables, filing, copy);
        damage(copy / file);
        const std::string failure = failureOf([&] { restore(); });
        EXPECT_NE(failure.find(message), std::string::npos) << failure;
        EXPECT_TRUE(bytesIn(newFolder) == before) << message;
    }
}

TEST_F(Copy, IsRestoredOnlyWithRoomAndWithTheTablesFree)
{
    backUp(tables, filing, copy);
    const auto before = bytesIn(newFolder);
    EXPECT_TRUE(apart([&] {
        signal(SIGXFSZ, SIG_IGN);
        // Lowering the hard limit can't be undone by an ordinary process, so this is done apart
        // from the other tests. With SIGXFSZ ignored, a write beyond 20000 bytes returns an error
        // instead of killing the process.
        const rlimit room{20000, 20000};
        return setrlimit(RLIMIT_FSIZE, &room) == 0 &&
               failureOf([&] { restore(); }) == "No se pudo grabar en la carpeta de trabajo: el disco está lleno";
    }));
    {
        // One table held by someone else is enough to stop the restore, which then ends through
        // waitFor(). The block frees the table for the restore that follows.
        const OpenTable colleague(newFolder, *VALIIF::definition, Progress::silent());
        EXPECT_THROW(restore(), Cancelled);
    }
    EXPECT_TRUE(bytesIn(newFolder) == before);

    // On the worst day the tables themselves are damaged or gone.
    write(newFolder / "TRANSFER.DBF", "noise");
    std::filesystem::remove(newFolder / "PARAME.DBF");
    EXPECT_EQ(restore(), Names());
    EXPECT_EQ(restoredNotes(), "Situación");
    EXPECT_EQ(filingInForce(fresh), filing);
}

// As another program may leave a table that is copied into the working folder.
TEST_F(Copy, WithARepeatedKeyAndARowBehindTheLastIsRestoredAsItWasInUse)
{
    clear<TIPOCAMB>(tables);
    add(tables, Row<TIPOCAMB>().set(TIPOCAMB::MonId, "US").set(TIPOCAMB::TipCamImp, 40));
    rebuildIndex(folder, *TIPOCAMB::definition, true, *this);
    Dbf rates(folder / "TIPOCAMB.DBF", File::Mode::Change);
    const std::string row = bytesOf(folder / "TIPOCAMB.DBF").substr(rates.place(1), rates.place(2) - rates.place(1));
    // Writes the first row twice from place 2 on, giving three equal rows in the file, while the
    // header below counts two. The right answer is thus 2: a 1 would mean that the repeated key
    // was dropped, and a 3 that the row behind the last was read.
    rates.write(2, row + row);
    rates.setHead({.rows = 2});
    const auto count = [](Tables &from) {
        int rows = 0;
        for (const auto &rate : from.rows(TIPOCAMB::itipocam, "US"))
            rows += rate[TIPOCAMB::TipCamImp] == Amount(40);
        return rows;
    };
    ASSERT_EQ(count(tables), 2);
    backUp(tables, filing, copy);
    EXPECT_EQ(restore(), Names());
    EXPECT_EQ(count(fresh), 2);
}

TEST_F(Copy, OfAnEarlierDeliveryIsRestored)
{
    const int text = int(std::ranges::find(PARAME::definition->fields, Kind::Memo, &FieldDefinition::kind) -
                         PARAME::definition->fields.begin());
    auto data = *tables.find(PARAME::inotaste, filing);
    data.setMemo(text, "Left behind");
    tables.save(data);
    backUp(tables, filing, copy);
    // PARAME is restored without its memo file and its text reads as empty, whereas a missing memo
    // file of TRANSFER is refused in the test of faults.
    std::filesystem::remove(copy / "parame.fpt");
    std::filesystem::rename(copy / "TRANSFER.DBF", copy / "transfer.dbf");
    TableDefinition earlier = *VALEMPU::definition;
    // The length is reduced first, while the last field is still in the list to give its width.
    earlier.recordLength -= earlier.fields.back().width;
    earlier.fields = earlier.fields.first(earlier.fields.size() - 1);
    Dbf converted = Dbf::create(copy / "VALEMPU.DBF", earlier, {});
    converted.write(1, std::string(std::size_t(earlier.recordLength), ' ')); // which its header doesn't count

    restore();
    EXPECT_EQ(restoredNotes(), "Situación");
    EXPECT_EQ(fresh.memo(*fresh.find(PARAME::inotaste, filing), text), "");
    EXPECT_FALSE(fresh.rows(KeyStart({VALEMPU::definition, 0})).first());
}

} // namespace
