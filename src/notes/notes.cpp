// Where the notes are kept.
#include "notes/notes.h"

#include "office/document.h"
#include "tables/file.h"
#include "tables/text.h"
#include "tables/wholefile.h"

// Keeps a filing's notes in one of two places: a document in the working folder, or a text in the
// filing's transfer row. Both document functions find their file through the name built here from
// company and report date, so a change to that name would lose sight of existing documents. The
// imports check and convert everything before they write, so a failure there leaves the earlier
// notes alone.
std::string notesName(Tables &tables, const Filing &filing, std::string_view ending)
{
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    const std::string name = company ? (*company)[EMPRESAS::empnomcor] : "";
    // Without the two century digits, 31/03/2008 becomes 31/03/08, and the slashes, which can't be
    // in a file name, become hyphens.
    const std::string date = psustitu(filing.reportDate.shown().erase(6, 2), '/', "-");
    return fileNameOf(std::string(trimmed(name)) + date + std::string(ending));
}

std::filesystem::path notesDocument(Tables &tables, const Filing &filing)
{
    const std::filesystem::path file = fileNamed(tables.folder(), notesName(tables, filing));
    if (!isThere(file)) {
        const File pattern(fileNamed(tables.folder(), "PatronNotas.doc"), File::Mode::Read);
        std::string bytes(pattern.size(), '\0');
        // Cut to what was really read, or the copy could end in null bytes.
        bytes.resize(pattern.read(0, bytes.data(), bytes.size()));
        putFile(file, bytes);
    }
    return File(file, File::Mode::Read).path(); // a link is refused
}

void importNotes(Tables &tables, const Filing &filing, const std::filesystem::path &document)
{
    const std::filesystem::path file = fileNamed(tables.folder(), notesName(tables, filing));
    if (isOpenInOffice(file))
        throw TableError(file, "está abierto en el procesador de texto");
    putFile(file, TextDocument(document, tables.progress()).asDoc());
}

void pactnota(Tables &tables, const Filing &filing, const std::string &text)
{
    if (!fitsFile(text))
        throw std::runtime_error("El texto contiene caracteres que no se pueden guardar");
    auto transfer = tables.find(TRANSFER::ibalance, filing);
    if (!transfer)
        throw std::runtime_error("No existe Transferencias.");
    Group change(tables);
    change.save(transfer->set(TRANSFER::infnottxt, text));
    // No row changed means that the transfer row found above is no longer there to be saved.
    if (change.commit() == 0)
        throw std::runtime_error("No existe Transferencias.");
}
