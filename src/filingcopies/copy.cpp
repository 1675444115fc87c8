// What belongs to a filing's copy, and how it is written.
#include "filingcopies/copy.h"

#include "cededreinsurance/ceded.h"
#include "notes/notes.h"
#include "refdata/refdata.h"
#include "tables/snapshot.h"
#include "tables/text.h"

namespace {

using std::filesystem::path;

constexpr char unfinishedName[] = "copia-incompleta-"; // and some letters
constexpr char markName[] = "COPIA-NO-VALIDA";

// Where the files wait inside the destination until all are written.
class Unfinished
{
public:
    // The constructor makes the folder and the destructor discards it, so backUp leaves none
    // behind whether it returns or throws.
    explicit Unfinished(const Folder &destination) : folder(make(destination)) {}
    ~Unfinished() { folder.discard(); }

    const Folder folder;

private:
    static Folder make(const Folder &destination)
    {
        // Only folders with the prefix go. A plain file of such a name stays, and so does a folder
        // that can't be discarded, because the catch lets the new backup carry on.
        for (const path &left : filesIn(destination.path()))
            if (left.filename().native().starts_with(unfinishedName) && isFolder(left))
                try {
                    Folder(left).discard(); // by a program that died
                } catch (const TableError &) {
                    // It only takes room.
                }
        return Folder::make(destination / unfinishedName);
    }
};

File copyOf(const File &file, const path &to)
{
    File copy(to, File::Mode::Create, file.path());
    copy.copyFrom(file);
    return copy;
}

// Gives the file name for a table's texts: TRANSFER becomes transfer.fpt. Only A to Z change,
// whatever the locale.
std::string memosName(const TableDefinition &table)
{
    std::string name(table.name);
    std::ranges::transform(name, name.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
    return name + ".fpt";
}

// Two passes: every sync is begun before the first is waited for, so the disk can work on them
// together. checkReplaceable runs for each target while the destination still has its old files,
// so a refusal here comes before publish has touched anything. With four files, show gets 0.25,
// 0.5, 0.75 and 1; without files the loop never divides.
void makeSafe(std::vector<File> &files, const Folder &destination, Progress &progress, const ShowShare &show)
{
    for (File &file : files)
        file.beginSync();
    for (std::size_t done = 0; File & file : files) {
        file.sync();
        checkReplaceable(destination / file.path().filename());
        show(double(++done) / double(files.size()));
        progress.step();
    }
}

// From the first file to the last the destination holds parts of two copies, and bears the mark.
void publish(const std::vector<File> &files, const Folder &destination)
{
    const path mark = fileNamed(destination.path(), markName);
    if (!isThere(mark)) // else an earlier backup broke, and its mark must not go for a moment
        File(mark, File::Mode::Create);
    // The mark must be on the disk before the first file is replaced. Otherwise a power cut could
    // leave a mixture of two copies that looks valid.
    syncFolder(destination.path());
    for (const File &file : files)
        replaceFile(file.path(), destination / file.path().filename());
    // The new names must be on the disk before the mark goes, for the same reason in reverse.
    syncFolder(destination.path());
    removeFile(mark);
    syncFolder(destination.path());
}

} // namespace

TableList sentTables(Tables &tables, Date reportDate)
{
    TableList sent;
    for (const auto &row : tables.rows(TABLAS::itablas)) {
        if (!sameName(row[TABLAS::tabenv], "S") || (reportDate && !appliesAt(row, reportDate)))
            continue;
        const std::string name = row[TABLAS::tabnom];
        const auto table = std::ranges::find_if(catalogue, [&](const auto &one) { return sameName(one.name, name); });
        // A name that the catalogue lacks stops the whole backup instead of leaving a table out
        // unnoticed.
        if (table == catalogue.end())
            throw TableError(fileNameOf(name) + ".DBF", "no es una tabla del sistema");
        // One table may have several rows in TABLAS, above all when no date filters them. It is
        // listed once, since copyTables creates its file anew.
        if (std::ranges::count(sent, &*table) == 0)
            sent.push_back(&*table);
    }
    return sent;
}

std::vector<File> copyTables(Tables &tables, const TableList &which, const path &folder)
{
    // One snapshot covers all the tables and has to live until the loop ends, because the copies
    // are read from its files.
    const Snapshot moment(tables, which);
    std::vector<File> files;
    for (const TableDefinition *table : which) {
        files.push_back(copyOf(moment.rows(*table), folder / (std::string(table->name) + ".DBF")));
        if (table->hasMemo())
            files.push_back(copyOf(moment.memos(*table), folder / memosName(*table)));
    }
    return files;
}

void checkCopyFolder(const Tables &tables, const path &folder)
{
    // Compares the folders themselves, not their spelling, so a link to the working folder is
    // caught too. A folder that can't be examined counts as different and passes here.
    if (std::error_code missing; std::filesystem::equivalent(tables.folder(), folder, missing))
        throw std::runtime_error("Elija una carpeta que no sea la de trabajo");
}

void checkDestination(const Tables &tables, const path &folder)
{
    checkCopyFolder(tables, folder);
    for (const path &file : filesIn(folder))
        if (sameName(file.extension().native(), ".CDX"))
            throw std::runtime_error("Elija una carpeta que no sea de trabajo: esta tiene índices, como " +
                                     file.filename().string());
}

bool isMarkedInvalid(const path &folder)
{
    // An error yields an unknown status, which exists() takes as false. The link itself is
    // examined, so a mark that is a dangling link still counts.
    std::error_code unknown; // whoever goes on to its files will say what is wrong
    return exists(symlink_status(fileNamed(folder, markName), unknown));
}

std::vector<std::string> ratingDocuments(Tables &tables, Tables &accounts, const Filing &filing)
{
    std::vector<std::string> names;
    // Accounts without a document give an empty name and are skipped. The names keep the order of
    // their first use.
    for (const auto &account : accounts.rows(CTACTERP::ictacte2, filing))
        if (std::string name = ratingDocument(tables, account); !name.empty() && std::ranges::count(names, name) == 0)
            names.push_back(std::move(name));
    return names;
}

File documentIn(const path &folder, const std::string &name)
{
    // Turns the failure to open into an empty File, which callers test as a condition.
    try {
        return File(fileNamed(folder, name), File::Mode::Read);
    } catch (const TableError &) {
        return {};
    }
}

std::vector<std::string> backUp(Tables &tables, const Filing &filing, const path &destination, const ShowShare &show)
try {
    checkDestination(tables, destination);
    const Folder picked(destination, Folder::Link::Followed);
    // Declared before files, so at the end the files are destroyed first and the folder that holds
    // them is discarded afterwards.
    const Unfinished unfinished(picked);
    std::vector<File> files = copyTables(tables, sentTables(tables, filing.reportDate), unfinished.folder.path());

    std::vector<std::string> wanted = ratingDocuments(tables, tables, filing), missing;
    // Notes are optional: one that isn't there is simply not wanted, whereas a rating document
    // that can't be opened is reported as missing.
    for (const char *ending : {".doc", ".pdf"})
        if (const std::string name = notesName(tables, filing, ending); isThere(fileNamed(tables.folder(), name)))
            wanted.push_back(name);
    for (const std::string &name : wanted)
        if (const File document = documentIn(tables.folder(), name))
            files.push_back(copyOf(document, unfinished.folder / name));
        else
            missing.push_back(name);

    makeSafe(files, picked, tables.progress(), show);
    picked.checkInPlace();
    unfinished.folder.checkInPlace();
    publish(files, picked);
    return missing;
} catch (const TableError &error) {
    // The handler belongs to the whole function, so the unfinished folder is already gone here,
    // while the parameters can still be used. The mark decides whether the user must also hear
    // that the destination holds no valid copy.
    std::string message = std::string("Error al copiar ") + error.what();
    if (isMarkedInvalid(destination))
        message += "\nLa carpeta ya no contiene una copia válida: repita el respaldo";
    throw std::runtime_error(message);
}
