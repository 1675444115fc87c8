// Reads a filing's copy back into the working folder.
#include "filingcopies/copy.h"

#include "notes/notes.h"
#include "refdata/refdata.h"
#include "setup/conversion.h"
#include "tables/replacement.h"

namespace {

using std::filesystem::path;

// Between these days a filing must have its notes in a document.
constexpr Date firstNotesDocument(31, 3, 2007), firstNotesPdf(30, 9, 2009);

// Earlier copies didn't carry the texts of the company data: their rows then have none.
void dropTexts(const TableFiles &files)
{
    // This works on the copy that lies aside, so the source's own file keeps its rows as they
    // were. It must run after that copy has been added.
    Dbf dbf(files.rows, File::Mode::Change);
    eachStoredRow(dbf, [&](std::uint32_t number, std::string_view stored) {
        std::string row(stored);
        // The width is filled with as many spaces as it had bytes, so the row keeps its length and
        // the fields behind it their offsets.
        for (const FieldDefinition &field : dbf.layout().fields) // it may be one that is yet to be converted
            if (field.kind == Kind::Memo)
                row.replace(std::size_t(field.offset), std::size_t(field.width), std::size_t(field.width), ' ');
        dbf.write(number, row);
    });
    // The new memo file takes the seal from the head of the rows it goes with, so the rows must
    // still be open here.
    MemoFile::create(files.memos, files.rows, dbf.head().seal);
}

// Returns the file that it read.
File addTable(Replacement &replacement, const path &source, const TableDefinition &table)
{
    // Both name the same table's files: `from` in the folder being read, `aside` in the folder
    // where the replacement gathers them.
    const TableFiles from(source, table), aside(replacement.aside(), table);
    // The table is opened once, and that same open file is copied and then returned, so the later
    // check concerns the very file that was read.
    Dbf rows(rowsFile(source, table), File::Mode::Read);
    replacement.add(aside.rows.filename().native(), rows.file());
    // Only the company data may come without its memo file. Another table with memos goes on to
    // open it, and one without memos adds its rows alone.
    if (&table == PARAME::definition && !isThere(from.memos))
        dropTexts(aside);
    else if (table.hasMemo())
        replacement.add(aside.memos.filename().native(), openMemos(rows, table, File::Mode::Read).file());
    // `rows` is a local whose file is only a part of it, so it must be moved out explicitly to
    // outlive the function.
    return std::move(rows.file());
}

// Asked before the first table is read and again after the last, since the mark can appear in
// between.
void checkFinished(const path &source)
{
    if (isMarkedInvalid(source))
        throw std::runtime_error("La carpeta no contiene una copia válida: su respaldo no terminó");
}

void addTables(Replacement &replacement, const path &source, const TableList &which, Progress &progress)
{
    // The files are held until all tables have been read, so that the check at the end covers the
    // set as a whole and not one table at a time.
    std::vector<File> read;
    for (const TableDefinition *table : which) {
        progress.say("Copiando " + std::string(table->name) + ".DBF");
        read.push_back(addTable(replacement, source, *table));
    }
    checkFinished(source); // somebody may have backed up into it meanwhile
    for (const File &file : read)
        if (!file.stillInPlace())
            throw TableError(file.path(), "el archivo cambió mientras se leía");
}

Filing restoredFiling(Tables &restored)
{
    // The error names the file in the folder aside. The handler in restoreCopy() knows it by that
    // path and words it as a fault of the copy.
    const path file = restored.folder() / "PARAME.DBF";
    for (const auto &data : restored.rows(PARAME::inotaste))
        if (const Filing filing = data.filing();
            filing.entityType.empty() || filing.company.empty() || filing.reportDate.empty())
            throw TableError(file, "falta la empresa o la fecha de la información");
    // A table without rows passes the loop above untouched and is caught here, as no filing is in
    // force.
    const auto filing = filingInForce(restored);
    if (!filing)
        throw TableError(file, "la copia no tiene los datos de ninguna empresa");
    return *filing;
}

// Returns those that the copy lacks.
std::vector<std::string> addDocuments(Replacement &replacement, Tables &tables, const path &source, Date reportDate)
{
    // A second set of tables is opened on the folder aside, so the filing is the one the copy
    // holds, not the one in the working folder.
    Tables restored(replacement.aside(), tables.progress());
    const Filing filing = restoredFiling(restored);
    const auto add = [&](const std::string &name) {
        const File document = documentIn(source, name);
        if (document)
            replacement.add(name, document);
        return bool(document);
    };
    std::vector<std::string> missing;
    const std::string notes = notesName(tables, filing);
    // add() comes first in the condition, so a document that exists is copied whatever the dates.
    // A missing one is reported only from 31/3/2007 by the copy's date and before 30/9/2009 by the
    // caller's: with 30/6/2008 for both it is, with 30/9/2009 for both it isn't.
    if (!add(notes) && reportDate < firstNotesPdf && filing.reportDate >= firstNotesDocument)
        missing.push_back(notes);
    // The result is dropped on purpose of the rule above: a PDF is taken along if there is one,
    // and its absence isn't reported.
    add(notesName(tables, filing, ".pdf"));
    // The rating documents are looked up in the copy's tables if it brought CTACTERP, else in
    // those of the working folder.
    const bool withAccounts = isThere(TableFiles(replacement.aside(), *CTACTERP::definition).rows);
    for (const std::string &name : ratingDocuments(tables, withAccounts ? restored : tables, filing))
        if (!add(name))
            missing.push_back(name);
    return missing;
}

} // namespace

std::vector<std::string> restoreCopy(Tables &tables, const path &source, Date reportDate)
{
    checkCopyFolder(tables, source);
    checkFinished(source);
    Progress &progress = tables.progress();
    const TableList sent = sentTables(tables, reportDate);
    Replacement replacement(tables.folder(), progress);
    std::vector<std::string> missing;
    try {
        addTables(replacement, source, sent, progress);
        // Conversion has to precede addDocuments(), which reads the filing from the tables aside.
        convertTables(replacement.aside(), progress);
        replacement.check();
        missing = addDocuments(replacement, tables, source, reportDate);
    } catch (const TableError &error) {
        // The files aside hold what the source's hold, but lie on the working folder's disk.
        const auto liesIn = [&](const path &folder) { return error.file == folder / error.file.filename(); };
        // An error aside without a system error concerns the contents, so the source is named.
        // Joining "" ends the folder's name with a separator.
        if (liesIn(source) || (liesIn(replacement.aside()) && error.systemError == 0))
            throw std::runtime_error("Error al copiar " + (source / "").string() + error.what());
        // What is left for the folder aside has a system error, and so is reported as a failure to
        // write.
        if (liesIn(replacement.aside()))
            throw std::runtime_error("No se pudo grabar en la carpeta de trabajo: " + reasonOf(error.systemError));
        throw;
    }
    // Comes last, when all that can throw over a bad copy is done. Missing documents don't hold it
    // up; they are only returned.
    replacement.commit();
    return missing;
}
