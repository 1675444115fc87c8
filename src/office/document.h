// Documents of office programs. LibreOffice, where it is installed, converts and shows them.
#pragma once

#include "tables/progress.h"

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>

inline constexpr char noWordProcessor[] = "El procesador de texto no está instalado o no responde";

// Makes "NAME.FORMAT" beside the file; nothing when that can't be done here.
std::optional<std::filesystem::path> convertDocument(const std::filesystem::path &file, const char *format,
                                                     Progress &progress);

// A document of the word processor: a ".doc", ".docx", ".odt" or ".rtf", judged by what the file holds.
// What can't be done throws, in the user's language: NoDocument when the file is at fault.
class TextDocument
{
public:
    TextDocument(const std::filesystem::path &file, Progress &progress); // reads it; the file stays as it is

    std::string text() const;  // a line for each paragraph
    std::string asDoc() const; // the bytes of a ".doc"; one that is such stays as it is
    void print(const std::string &printer) const;

private:
    struct Format;
    std::string converted(const char *ending, const char *filter) const;

    std::string name_, bytes_;
    const Format *format_ = nullptr;
    Progress &progress_;
};

struct NoDocument : std::runtime_error
{
    explicit NoDocument(const std::string &name) : runtime_error(name + ": no se puede leer como documento de texto") {}
};

// Whether somebody has it open: he goes on seeing it as it was then.
bool isOpenInOffice(const std::filesystem::path &file);

// Opens a document for the user and doesn't wait. False when there is no program for it.
bool showDocument(const std::filesystem::path &file);
