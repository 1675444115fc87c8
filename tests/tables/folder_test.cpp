// A working folder that several people write to, and into which they copy files by hand.
#include "agreement.h"
#include "files.h"
#include "rows.h"
#include "workfolder.h"

#include <grp.h>
#include <sqlite3.h>
#include <sys/stat.h>

namespace {

using std::filesystem::path;

// Checks how tables behave when their folder is changed behind their back: by another user, by a
// program that died, by files copied or renamed into it, by links and by an altered index. Most
// tests give companies of one letter a note that starts with the same letter, so that the string
// from notes shows at once which rows and texts a table has. Work that may hang, die or change its
// user runs through apart in a child process.
Filing filingOf(const std::string &company)
{
    return {"A", company, Date(31, 3, 2015), 0};
}

// Each company's note is its name with a text behind it.
void addNotes(Tables &tables, const std::string &companies, const std::string &text = "")
{
    // One row for each letter: "xyz" makes the companies x, y and z.
    for (const char company : companies)
        add(tables, Row<TRANSFER>().set(filingOf({company})).set(TRANSFER::infnottxt, company + text));
}

// Opens and closes its own Tables, so the files are at rest when it returns.
void addNotes(const path &folder, const std::string &companies, const std::string &text = "")
{
    Tables tables(folder);
    addNotes(tables, companies, text);
}

void removeNote(Tables &tables, const std::string &company)
{
    // Throws when the company has no row, which fails the test.
    auto row = tables.find(TRANSFER::ibalance, company).value();
    tables.remove(row);
}

// Goes through the index, then looks each company up again and reads its memo, so index, rows and
// texts all have to fit together. The notes come in the order of the index, not in that of
// insertion.
std::string notes(Tables &tables)
{
    std::string all;
    for (const auto &row : tables.rows(TRANSFER::ibalance))
        all += tables.memo(tables.find(TRANSFER::ibalance, row[TRANSFER::EmpCod]).value(), TRANSFER::infnottxt);
    return all;
}

std::string notes(const path &folder)
{
    Tables tables(folder);
    return notes(tables);
}

// Leaves the index out, as a person copying by hand might, so the target keeps one that was made
// for other rows. write empties and refills an existing file rather than replacing it, so programs
// that have it open see the new bytes.
void copyTable(const path &from, const path &to)
{
    for (const char *name : {"TRANSFER.DBF", "TRANSFER.fpt"})
        write(to / name, bytesOf(from / name));
}

void rebuild(const path &folder)
{
    rebuildIndex(folder, *TRANSFER::definition, true, Progress::silent());
}

// Two colleagues, who have nothing in common but the group of the folder and its files.
class Colleagues : public testing::Test
{
protected:
    // Each user's number also serves as the user's own main group, so office is the one group they
    // share.
    static constexpr uid_t ana = 61001, beto = 61002;
    static constexpr gid_t office = 61000;

    void SetUp() override
    {
        // Changing owners and users needs root. Elsewhere these tests are skipped rather than
        // failed.
        if (geteuid() != 0 || chown(path(folder).c_str(), 0, office) != 0)
            GTEST_SKIP() << "only the administrator can be two users";
        chmod(path(folder).c_str(), 0770);
        for (const auto &file : std::filesystem::directory_iterator(folder)) {
            ASSERT_EQ(chown(file.path().c_str(), 0, office), 0);
            chmod(file.path().c_str(), 0660);
        }
    }

    static bool as(uid_t user, const std::function<bool()> &work)
    {
        // The groups must be set before the user, because a process that has given up root may no
        // longer change them. The umask takes group writing away from new files, so these can only
        // be shared if the tables set the permissions themselves.
        return apart(
            [&] { return umask(022), setgroups(1, &office) == 0 && setgid(user) == 0 && setuid(user) == 0 && work(); });
    }

    const WorkFolder folder;
};

TEST_F(Colleagues, UseWhatTheOtherMadeOrLeftBehind)
{
    // What ana does before each of beto's turns. Each deed leaves behind files that beto must then
    // be able to read, write or replace.
    const std::function<void()> deeds[] = {
        [&] { rebuild(folder); }, [&] { std::filesystem::remove(folder / "TRANSFER.CDX"), notes(folder); },
        [&] {
            // The note x is added and removed again, so it must not turn up in what beto reads.
            // Ending with status 0 makes as return true although the Tables was never closed.
            Tables tables(folder);
            addNotes(tables, "x");
            removeNote(tables, "x");
            _exit(0); // dies, and leaves its journal
        },
        [&] { rebuild(folder); }, // which now purges
    };
    std::string expected;
    for (const auto &deed : deeds) {
        ASSERT_TRUE(as(ana, [&] { return deed(), true; }));
        // Grows to "1", "12", "123" and "1234", one note of beto's for each deed of ana's.
        expected += char('1' + expected.size());
        EXPECT_TRUE(as(beto, [&] { return addNotes(folder, {expected.back()}), notes(folder) == expected; }))
            << expected;
    }
    for (const auto &file : std::filesystem::directory_iterator(folder))
        EXPECT_EQ(int(file.status().permissions()), 0660) << file; // and nobody else does
}

TEST_F(Colleagues, InAStickyFolderTheRebuildNamesWhatIsAnothersAndGoesOn)
{
    // In a sticky folder only the owner of a file, the owner of the folder or root may rename or
    // delete the file, so ana can't put a new index in place of beto's.
    chmod(path(folder).c_str(), 01770);
    for (const auto &file : std::filesystem::directory_iterator(folder))
        ASSERT_EQ(chown(file.path().c_str(), file.path().stem() == "BALANCE" ? beto : ana, office), 0);
    // The damaged index belongs to the last table of the catalogue. It comes right only if the
    // rebuild goes on after BALANCE has failed.
    const path last = folder / (std::string(catalogue.back().name) + ".CDX");
    write(last, "damaged");
    EXPECT_TRUE(as(ana, [&] {
        return messageOf([&] { rebuildIndexes(folder, Progress::silent()); }) ==
               "BALANCE.CDX: en esta carpeta solo su dueño puede reemplazar el archivo";
    }));
    // BALANCE must still have its old, correct index, and the last table a new one.
    EXPECT_TRUE(as(ana, [&] {
        return disagreement(folder, *BALANCE::definition) + disagreement(folder, catalogue.back()) == "";
    }));
}

TEST(CopiedIn, ATableFromATwinFolderWins)
{
    // As many rows as in "xyz", then more, then fewer: a changed row count alone can't be what
    // gives the copy away.
    for (const char *theirs : {"cba", "edcba", "b"})
        for (const bool rebuilt : {false, true}) {
            const WorkFolder folder, twin;
            addNotes(folder, "xyz");
            addNotes(twin, theirs);
            // Both are opened and read before the copying, so each has to notice by itself that
            // the table under it is another one.
            Tables open(folder), other(folder);
            ASSERT_EQ(notes(open) + notes(other), "xyzxyz");
            copyTable(twin, folder);
            if (rebuilt)
                rebuild(folder);
            EXPECT_TRUE(apart([&] { return notes(open) == notes(twin) && notes(other) == notes(twin); })) << theirs;
            EXPECT_EQ(disagreement(folder, *TRANSFER::definition), "");
        }
}

TEST(CopiedIn, ATablePutBackIsntChangedByWhatADeadProgramDid)
{
    // The copy is taken either before the program starts or between its two changes. Put back, it
    // must read "abc" or "abcd": neither the added d nor the removed a may be carried over from
    // the index or journal that the dead program left.
    for (const bool copiedWhileOpen : {false, true}) {
        const WorkFolder folder, copy;
        addNotes(folder, "abc");
        copyTable(folder, copy);
        ASSERT_TRUE(apart([&] {
            Tables tables(folder);
            addNotes(tables, "d");
            if (copiedWhileOpen)
                copyTable(folder, copy);
            removeNote(tables, "a");
            // Dies without closing the tables. The return below is not reached; it gives the
            // lambda its type.
            _exit(0);
            return false;
        }));
        copyTable(copy, folder);
        EXPECT_EQ(notes(folder), copiedWhileOpen ? "abcd" : "abc");
    }
}

TEST(CopiedIn, AFileRenamedOverAnOpenTableGetsTheNextChange)
{
    const WorkFolder folder;
    Tables tables(folder);
    addNotes(tables, "a");
    for (const char *name : {"TRANSFER.DBF", "TRANSFER.fpt", "TRANSFER.CDX"}) {
        // The rename puts a different file under the name while the Tables still has the old one
        // open. A change written to the old one would be lost.
        std::filesystem::copy_file(folder / name, folder / "copy");
        std::filesystem::rename(folder / "copy", folder / name);
        // The tenth letter of the name tells the rounds apart: D, f and C. With the first a, and
        // capitals sorting first, that makes "CDaf".
        addNotes(tables, {name[9]});
    }
    tables.close();
    EXPECT_EQ(notes(folder), "CDaf");
}

TEST(CopiedIn, ATableGetsItsOwnNotesOrNone)
{
    const WorkFolder folder, twin;
    addNotes(folder, "a", " ours");
    addNotes(twin, "a", " theirs");
    const std::string ours = bytesOf(folder / "TRANSFER.DBF"), ourTexts = bytesOf(folder / "TRANSFER.fpt");
    // Now the rows are the twin's and the texts are ours. Both tables have one row with a note, so
    // the mix must be recognised by something other than their number.
    write(folder / "TRANSFER.DBF", bytesOf(twin / "TRANSFER.DBF"));
    const std::string foreign = "TRANSFER.fpt: los textos son de otra copia de la tabla";
    EXPECT_EQ(messageOf([&] { notes(folder); }), foreign);
    EXPECT_EQ(messageOf([&] { addNotes(folder, "b"); }), foreign);
    // A rebuild must not settle the matter by dropping or rewriting the texts that don't belong to
    // these rows.
    rebuild(folder);
    EXPECT_EQ(bytesOf(folder / "TRANSFER.fpt"), ourTexts);

    // Two memo files now differ only in the case of their names; the one that belongs to the rows
    // has to be chosen.
    write(folder / "transfer.fpt", bytesOf(twin / "TRANSFER.fpt"));
    EXPECT_EQ(notes(folder), "a theirs");

    write(folder / "TRANSFER.DBF", ours);
    addNotes(folder, "b");
    write(folder / "TRANSFER.DBF", ours); // an earlier state, whose texts are all still there
    EXPECT_EQ(notes(folder), "a ours");
}

TEST(CopiedIn, ATableBesideItsNamesakeIsNamedAndKeepsItsNotes)
{
    const WorkFolder folder, twin;
    addNotes(folder, "a", " ours");
    addNotes(twin, "a", " theirs");
    // Where case matters, both names can exist. Neither table may be preferred, so reading and
    // rebuilding are both refused until one is gone.
    write(folder / "transfer.dbf", bytesOf(twin / "TRANSFER.DBF"));
    write(folder / "transfer.fpt", bytesOf(twin / "TRANSFER.fpt"));
    const std::string both = "transfer.dbf: también existe TRANSFER.DBF; deje solo uno";
    EXPECT_EQ(messageOf([&] { notes(folder); }), both);
    EXPECT_EQ(messageOf([&] { rebuild(folder); }), both);
    // Our memo file is still there, but the remaining table must take its own.
    std::filesystem::remove(folder / "TRANSFER.DBF");
    EXPECT_EQ(notes(folder), "a theirs");
}

TEST(Links, AreNeverFollowed)
{
    for (const char *name : {"TRANSFER.DBF", "TRANSFER.fpt", "TRANSFER.CDX", "TRANSFER.CDX-journal", "TRANSFER.CDX-new",
                             "TRANSFER.DBF-new", "TRANSFER.fpt-new", "tables-coming"}) {
        const WorkFolder folder, outside;
        addNotes(folder, "a");
        // A link in place of an existing file leads to a copy of it, so following it would seem to
        // work. For the other names it leads to BALANCE.DBF outside, where a write would do harm.
        const path target = std::filesystem::exists(folder / name) ? outside / name : outside / "BALANCE.DBF";
        if (std::filesystem::exists(folder / name))
            write(target, bytesOf(folder / name));
        write(outside / "owner", "");
        std::filesystem::remove(folder / name);
        // The name that begins with a small t, tables-coming, is linked to the whole outside
        // folder instead of a file.
        std::filesystem::create_symlink(name[0] == 't' ? path(outside) : target, folder / name);
        const auto before = bytesIn(outside);
        // First a change, then a rebuild. Each may succeed without the link or refuse and name it;
        // what counts is that nothing outside differs afterwards.
        for (const std::string &message :
             {messageOf([&] { addNotes(folder, "b"); }), messageOf([&] { rebuild(folder); })})
            EXPECT_TRUE(message == "no error" || message.starts_with(name + std::string(": es un enlace"))) << message;
        EXPECT_TRUE(bytesIn(outside) == before) << name;
    }
}

TEST(Links, HardOnesAreNeverWrittenThrough)
{
    const std::string linked = ": el archivo es un enlace; reemplácelo por una copia";
    for (const auto &[name, message] : {std::pair<std::string, std::string>("TRANSFER.CDX-journal", "no error"),
                                        {"TRANSFER.CDX", "TRANSFER.CDX" + linked},
                                        {"TRANSFER.fpt", "TRANSFER.fpt" + linked},
                                        {"TRANSFER.DBF", "TRANSFER.DBF" + linked}}) {
        const WorkFolder folder;
        addNotes(folder, "a");
        // A journal isn't there when the tables are at rest, so one is made for the link to share.
        if (!isThere(folder / name))
            write(folder / name, std::string(100, '\0'));
        // Both names now stand for the same file, so a write through one would show in the other.
        std::filesystem::create_hard_link(folder / name, folder / "private");
        const std::string before = bytesOf(folder / name);
        EXPECT_EQ(messageOf([&] { addNotes(folder, "b"); }), message);
        // Must give the name a file of its own; otherwise the next note would be refused too. The
        // note b is missing from "ac" because it was refused before this.
        rebuild(folder);
        addNotes(folder, "c");
        EXPECT_EQ(notes(folder), message == "no error" ? "abc" : "ac");
        EXPECT_TRUE(bytesOf(folder / "private") == before) << name;
    }
}

TEST(Links, ANewFileTakesTheirPlace)
{
    const WorkFolder folder;
    write(folder / "target", "kept");
    std::filesystem::create_symlink(folder / "target", folder / "scratch");
    // Creating must replace the link itself, not empty the file it points to.
    File(folder / "scratch", File::Mode::Create).write(0, "new");
    EXPECT_EQ(bytesOf(folder / "target"), "kept");
}

TEST(AlteredIndex, IsBuiltAgain)
{
    // The first puts views that never end in place of two tables, the second empties ibalance
    // before each insert, and the third changes the last byte of every key.
    const char *alterations[] = {
        "DROP TABLE IF EXISTS notes; DROP TABLE IF EXISTS images;"
        "CREATE VIEW notes AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i FROM n) SELECT 7 note, 7 row, i "
        "bytes FROM n;"
        "CREATE VIEW images AS SELECT * FROM notes",
        "CREATE TRIGGER t BEFORE INSERT ON ibalance BEGIN DELETE FROM ibalance; END",
        "UPDATE ibalance SET k = CAST(substr(k, 1, length(k) - 1) || x'01' AS BLOB)",
    };
    for (const char *alteration : alterations)
        for (const bool rebuilt : {false, true}) {
            const WorkFolder folder;
            addNotes(folder, "ab");
            sqlite3 *index = nullptr;
            // The index is an SQLite database despite its extension, so it can be altered with
            // plain SQL.
            sqlite3_open((folder / "TRANSFER.CDX").c_str(), &index);
            EXPECT_EQ(sqlite3_exec(index, alteration, nullptr, nullptr, nullptr), SQLITE_OK);
            sqlite3_close(index);
            EXPECT_TRUE(apart([&] {
                // Replaces the longer alarm set by apart, so that a query caught in the endless
                // view fails sooner.
                alarm(20);
                // The alteration has to be noticed on ordinary opening as well, not only when a
                // rebuild is asked for.
                if (rebuilt)
                    rebuild(folder);
                addNotes(folder, "c");
                return notes(folder) == "abc";
            })) << alteration;
        }
}

} // namespace
