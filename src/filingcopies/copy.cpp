// What belongs to a filing's copy, and how it is written.
#include "filingcopies/copy.h"

#include "cededreinsurance/ceded.h"
#include "notes/notes.h"
#include "refdata/refdata.h"
#include "tables/snapshot.h"
#include "tables/text.h"

namespace {

using std::filesystem::path;

// Where the files wait inside the destination until all are written.
class Unfinished
{
public:
    explicit Unfinished(const path &destination)
    {
        constexpr char name[] = "copia-incompleta-";
        for (const path &left : filesIn(destination))
            if (left.filename().native().starts_with(name))
                remove(left); // by a program that died
        folder = makeFolder(destination / name);
    }
    ~Unfinished() { remove(folder); }
    Unfinished(const Unfinished &) = delete;

    path folder;

private:
    static void remove(const path &folder)
    {
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }
};

File copyOf(const File &file, const path &to)
{
    File copy(to, File::Mode::Create, file.path());
    copy.copyFrom(file);
    return copy;
}

std::string memosName(const TableDefinition &table)
{
    std::string name(table.name);
    std::ranges::transform(name, name.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
    return name + ".fpt";
}

void publish(std::vector<File> &files, const path &destination, Progress &progress, const ShowShare &show)
{
    for (File &file : files)
        file.beginSync();
    for (std::size_t done = 0; File & file : files) {
        file.sync();
        checkReplaceable(destination / file.path().filename());
        show(double(++done) / double(files.size()));
        progress.step();
    }
    for (const File &file : files)
        replaceFile(file.path(), destination / file.path().filename());
    syncFolder(destination);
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
        if (table == catalogue.end())
            throw TableError(fileNameOf(name) + ".DBF", "no es una tabla del sistema");
        if (std::ranges::count(sent, &*table) == 0)
            sent.push_back(&*table);
    }
    return sent;
}

std::vector<File> copyTables(Tables &tables, const TableList &which, const path &folder)
{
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
    if (std::error_code missing; std::filesystem::equivalent(tables.folder(), folder, missing))
        throw std::runtime_error("Elija una carpeta que no sea la de trabajo");
}

std::vector<std::string> ratingDocuments(Tables &tables, Tables &accounts, const Filing &filing)
{
    std::vector<std::string> names;
    for (const auto &account : accounts.rows(CTACTERP::ictacte2, filing))
        if (std::string name = ratingDocument(tables, account); !name.empty() && std::ranges::count(names, name) == 0)
            names.push_back(std::move(name));
    return names;
}

File documentIn(const path &folder, const std::string &name)
{
    try {
        return File(fileNamed(folder, name), File::Mode::Read);
    } catch (const TableError &) {
        return {};
    }
}

std::vector<std::string> backUp(Tables &tables, const Filing &filing, const path &destination, const ShowShare &show)
try {
    checkCopyFolder(tables, destination);
    const Unfinished unfinished(destination);
    std::vector<File> files = copyTables(tables, sentTables(tables, filing.reportDate), unfinished.folder);

    std::vector<std::string> wanted = ratingDocuments(tables, tables, filing), missing;
    for (const char *ending : {".doc", ".pdf"})
        if (const std::string name = notesName(tables, filing, ending); isThere(fileNamed(tables.folder(), name)))
            wanted.push_back(name);
    for (const std::string &name : wanted)
        if (const File document = documentIn(tables.folder(), name))
            files.push_back(copyOf(document, unfinished.folder / name));
        else
            missing.push_back(name);

    publish(files, destination, tables.progress(), show);
    return missing;
} catch (const TableError &error) {
    throw std::runtime_error(std::string("Error al copiar ") + error.what());
}
