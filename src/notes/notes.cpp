// Where the notes are kept.
#include "notes/notes.h"

#include "office/document.h"
#include "tables/file.h"
#include "tables/text.h"

#include <unistd.h>

namespace {

// Beside it first: a failure leaves the file as it was.
void put(const std::filesystem::path &file, std::string_view bytes)
{
    const std::filesystem::path beside = file.string() + "." + std::to_string(getpid());
    try {
        File made(beside, File::Mode::Create);
        made.write(0, bytes);
        made.takePlaceOf(file);
    } catch (const TableError &) {
        std::error_code ignored;
        std::filesystem::remove(beside, ignored);
        throw;
    }
}

} // namespace

std::string notesName(Tables &tables, const Filing &filing, std::string_view ending)
{
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    const std::string name = company ? (*company)[EMPRESAS::empnomcor] : "";
    const std::string date = psustitu(filing.reportDate.shown().erase(6, 2), '/', "-");
    return fileNameOf(std::string(trimmed(name)) + date + std::string(ending));
}

std::filesystem::path notesDocument(Tables &tables, const Filing &filing)
{
    const std::filesystem::path file = fileNamed(tables.folder(), notesName(tables, filing));
    if (!std::filesystem::exists(file)) {
        const File pattern(fileNamed(tables.folder(), "PatronNotas.doc"), File::Mode::Read);
        std::string bytes(pattern.size(), '\0');
        bytes.resize(pattern.read(0, bytes.data(), bytes.size()));
        put(file, bytes);
    }
    return file;
}

void importNotes(Tables &tables, const Filing &filing, const std::filesystem::path &document)
{
    const std::filesystem::path file = fileNamed(tables.folder(), notesName(tables, filing));
    if (isOpenInOffice(file))
        throw TableError(file, "está abierto en el procesador de texto");
    put(file, TextDocument(document, tables.progress()).asDoc());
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
    if (change.commit() == 0)
        throw std::runtime_error("No existe Transferencias.");
}
