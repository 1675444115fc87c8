// Damaged files, full disks and folders that can't be written: a clear message that names the
// file, and nothing changed.
#include "tables/tables.h"

#include "agreement.h"
#include "files.h"
#include "workfolder.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

namespace {

// Writes a few rows through Tables, then damages a file, caps the size files may reach or takes
// permissions away, and checks which message comes out and what the folder still holds. The Tables
// that wrote the rows is gone before the damage is done, so a newly opened one meets it. Limits
// and changes of user are set inside apart, in a child process, since they would otherwise bind
// the tests that follow.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

// The local Tables is destroyed on return, so the caller may alter the files without one still
// open on them.
void addNote(const WorkFolder &folder)
{
    Tables tables(folder);
    auto row = Row<TRANSFER>().set(filing).set(TRANSFER::infnottxt, "Notas");
    ASSERT_EQ(tables.insert(row), Outcome::Done);
}

TEST(Damage, IsNamedAndLeftAsItIs)
{
    const std::string incomplete = "la tabla está incompleta: el archivo termina antes de su última fila";
    const struct
    {
        // The damage is done to this file, and the expected message begins with its name.
        const char *file;
        std::function<void(const std::filesystem::path &)> damage;
        std::string message;
    } cases[] = {
        {"TRANSFER.DBF", [](const auto &file) { write(file, std::string(5000, 'x')); }, "el archivo no es una tabla"},
        {"TRANSFER.DBF", [](const auto &file) { write(file, ""); }, "el archivo no es una tabla"},
        {"TRANSFER.DBF", [](const auto &file) { std::filesystem::resize_file(file, 100); },
         "la tabla está incompleta: falta parte de su encabezado"},
        {"TRANSFER.DBF",
         [](const auto &file) { std::filesystem::resize_file(file, std::filesystem::file_size(file) - 9); },
         incomplete},
        {"TRANSFER.DBF",
         [](const auto &file) {
             // The row count of a DBF file starts at byte 4, lowest byte first, so this claims 127
             // rows where one is stored. The index goes too, which leaves the table alone to show
             // what is wrong.
             overwrite(file, 4, "\x7F");
             std::filesystem::remove(file.parent_path() / "TRANSFER.CDX");
         },
         incomplete},
        {"TRANSFER.DBF", [](const auto &file) { overwrite(file, 10, "\x7F"); },
         "el encabezado de la tabla está dañado"},
        {"TRANSFER.DBF", [](const auto &file) { overwrite(file, 32, "X"); },
         "la tabla no tiene los campos que el sistema espera"},
        {"TRANSFER.DBF", [](const auto &file) { std::filesystem::remove(file); }, "el archivo no existe"},
        {"TRANSFER.CDX", [](const auto &file) { write(file, std::string(5000, 'x')); },
         "el índice tiene una forma desconocida; reconstruya los índices"},
        {"TRANSFER.fpt", [](const auto &file) { std::filesystem::resize_file(file, 514); },
         "un texto de la tabla está dañado"},
        {"TRANSFER.fpt", [](const auto &file) { overwrite(file, 514, "xx"); }, "un texto de la tabla está dañado"},
        {"TRANSFER.fpt", [](const auto &file) { overwrite(file, 518, "x"); }, "un texto de la tabla está incompleto"},
        {"TRANSFER.fpt", [](const auto &file) { std::filesystem::remove(file); }, "el archivo no existe"},
    };
    for (const auto &[file, damage, message] : cases) {
        const WorkFolder folder;
        addNote(folder);
        damage(folder / file);
        // Taken after the damage: opening and reading must leave even a broken file byte for byte
        // as it was. A deleted file reads as empty here.
        const std::string before = bytesOf(folder / file);
        EXPECT_EQ(messageOf([&] {
                      Tables tables(folder);
                      // Finding the row isn't enough for the cases that damage TRANSFER.fpt;
                      // asking for the memo is what makes its text be read.
                      tables.memo(*tables.find(TRANSFER::ibalance, filing), TRANSFER::infnottxt);
                  }),
                  file + (": " + message));
        EXPECT_EQ(bytesOf(folder / file), before);
    }
}

TEST(Damage, ALostMemoFileHidesNoNewText)
{
    const WorkFolder folder;
    addNote(folder);
    std::filesystem::remove(folder / "TRANSFER.fpt");
    // After this the table accepts rows again, although the first row still refers to a text that
    // went with the deleted file.
    rebuildIndex(folder, *TRANSFER::definition, true, Progress::silent());
    Tables tables(folder);
    auto row = Row<TRANSFER>().set({"A", "0002", filing.reportDate, 0}).set(TRANSFER::infnottxt, "Otras notas");
    ASSERT_EQ(tables.insert(row), Outcome::Done);
    EXPECT_EQ(tables.memo(row, TRANSFER::infnottxt), "Otras notas");
    auto old = *tables.find(TRANSFER::ibalance, filing);
    // The old row must not be answered with the text that was just written to the new memo file;
    // it has to be reported as damaged until a save gives it a text again.
    EXPECT_EQ(messageOf([&] { tables.memo(old, TRANSFER::infnottxt); }),
              "TRANSFER.fpt: un texto de la tabla está dañado");
    EXPECT_EQ(tables.save(old.set(TRANSFER::infnottxt, "De nuevo")), Outcome::Done);
    EXPECT_EQ(tables.memo(old, TRANSFER::infnottxt), "De nuevo");
}

// Every tenth comes with a row of another table.
void addLines(Tables &tables, int from, int count)
{
    // One group covers both tables, so a commit that runs out of room has to leave out the lines
    // and their companion rows alike.
    Group group(tables);
    for (int i = from; i < from + count; ++i) {
        group.insert(Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, std::to_string(i)).set(BALANCE::impperact, i));
        if (i % 10 == 0)
            group.insert(Row<TRANSFER>().set({"A", std::to_string(i), filing.reportDate, 0}));
    }
    group.commit();
}

// Returns the number of lines whose amount equals their account, or -1 when the rows of TRANSFER
// don't match them. One companion is due for every ten lines begun: 300 lines raise missing at
// counts 1, 11 and so on up to 291, which makes 30, and the 30 rows of TRANSFER bring it back to
// 0. This relies on addLines starting at a multiple of ten.
int countLines(const std::filesystem::path &folder)
{
    Tables tables(folder);
    int count = 0, missing = 0;
    for (const auto &row : tables.rows(BALANCE::ibalanc2, filing)) {
        count += row[BALANCE::impperact] == Amount(std::stoi(row[BALANCE::ImpCtaCod]));
        missing += count % 10 == 1;
    }
    for ([[maybe_unused]] const auto &row : tables.rows(TRANSFER::ibalance))
        --missing;
    return missing == 0 ? count : -1;
}

// Wherever the room ends, in rows, index or journal, a change happens whole or not at all.
TEST(Damage, AFullDiskChangesNothing)
{
    const WorkFolder folder;
    {
        Tables tables(folder);
        addLines(tables, 1000, 300);
    }
    int lines = 300, refused = 0;
    // Twenty rounds, with room from 20000 to 134000 bytes.
    for (rlim_t room = 20000; room < 140000; room += 6000) {
        const bool done = apart([&] {
            // Going over RLIMIT_FSIZE raises SIGXFSZ, which would kill the process; once it is
            // ignored, the write fails with an error that can be reported.
            signal(SIGXFSZ, SIG_IGN);
            const rlimit limit{room, room};
            setrlimit(RLIMIT_FSIZE, &limit);
            const std::string message = messageOf([&] {
                Tables tables(folder);
                // Starting behind the lines already there keeps accounts from repeating: after the
                // first 300 the next is 1300.
                addLines(tables, 1000 + lines, 100);
            });
            if (message != "no error" && message.find(": el disco está lleno") == std::string::npos)
                throw std::runtime_error(message);
            return message == "no error";
        });
        lines += done ? 100 : 0;
        refused += !done;
        // Counted by the parent, which has no limit. A refused round must leave the old count and
        // a done one exactly 100 more.
        ASSERT_EQ(countLines(folder), lines) << "with room for " << room;
        ASSERT_EQ(disagreement(folder, *BALANCE::definition), "") << "with room for " << room;
    }
    // Makes sure that the range of room met both outcomes, several refusals and at least one
    // success.
    EXPECT_GT(refused, 3);
    EXPECT_GT(lines, 300);
}

TEST(Damage, AFolderThatCantBeWrittenIsNamed)
{
    const WorkFolder folder;
    {
        Tables tables(folder);
        addLines(tables, 1000, 3);
    }
    using std::filesystem::perms;
    for (const auto &file : std::filesystem::directory_iterator(folder))
        std::filesystem::permissions(file, perms::owner_read | perms::others_read);
    // Others may list and enter the folder but create nothing in it, and may only read its files.
    std::filesystem::permissions(folder, perms::owner_all | perms::others_read | perms::others_exec);
    EXPECT_TRUE(apart([&] {
        if (geteuid() == 0 && setuid(65534) != 0) // who may do everything would notice nothing
            return false;
        // countLines changes nothing itself, yet it is expected to fail where writing isn't
        // allowed. It asks for BALANCE first, hence that name.
        return messageOf([&] { countLines(folder); }) == "BALANCE.DBF: no hay permiso para leer o escribir el archivo";
    }));
}

} // namespace
