/*
 * Reads and replaces whole files of the folder, and picks the existing file that a new one is
 * modelled on. Reading turns a TableError into an empty result, while writing passes it on.
 */
#include "tables/wholefile.h"

#include "tables/file.h"
#include "tables/tables.h"

#include <unistd.h>

bool isPlainFile(const std::filesystem::path &file)
{
    std::error_code unknown;
    // Looks at the link itself, not at its target. With the error code, a missing file gives false
    // instead of an exception.
    return is_regular_file(symlink_status(file, unknown));
}

std::string contentsOf(const std::filesystem::path &folder, std::string_view name)
{
    try {
        const File file(fileNamed(folder, name), File::Mode::Read);
        std::string bytes(file.size(), '\0');
        bytes.resize(file.read(0, bytes.data(), bytes.size()));
        return bytes;
    } catch (const TableError &) {
        return {};
    }
}

void putFile(const std::filesystem::path &file, std::string_view bytes)
{
    // The process number keeps two programs that write the same file from sharing one temporary
    // file.
    const std::filesystem::path beside = file.string() + "." + std::to_string(getpid());
    try {
        File made(beside, File::Mode::Create, modelFor(file.parent_path(), file.filename().native()));
        made.write(0, bytes);
        made.takePlaceOf(file);
    } catch (const TableError &error) {
        discard(beside);
        throw error.systemError != 0 ? TableError(file, error.systemError) : error; // the user knows no other name
    }
}

std::filesystem::path modelFor(const std::filesystem::path &folder, std::string_view name)
{
    std::filesystem::path model = fileNamed(folder, name);
    // Ends at the first table that is a plain file; if none is, the last name tried is returned
    // all the same.
    for (std::size_t i = 0; i < catalogue.size() && !isPlainFile(model); ++i)
        model = folder / (std::string(catalogue[i].name) + ".DBF");
    return model;
}
