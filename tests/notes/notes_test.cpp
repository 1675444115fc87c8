// The notes, with real documents of the word processor.
#include "notes/notes.h"
#include "notes/windows.h"

#include "office/document.h"
#include "screen/desk.h"
#include "setup/setup.h"

#include <fstream>

namespace {

// Checks the two forms in which a filing keeps its notes: a text in the memo of its TRANSFER row,
// and a word-processor document in the work folder. The text is typed in a form or taken from the
// document; the document starts as a copy of a pattern or is imported from another file. The tests
// use real files, converted by the word processor, and after each refusal look at both forms for
// changes.
const Filing filing{"A", "0001", Date(31, 3, 2008), 0};

class Notes : public AtDesk
{
protected:
    Notes()
    {
        piniciar(tables, filing);
        // The leading space must not reach the file name, which begins with "LA UNO".
        tables.save(tables.find(EMPRESAS::iempresa, "A", "0001")->set(EMPRESAS::empnomcor, " LA UNO"));
        std::ofstream(folder / "notas.rtf") << R"({\rtf1\ansi Nota 1\par A\'f1o {\b fiscal}\par})";
    }

    // A missing file reads as "", just like an empty one.
    std::string bytes(const std::string &name)
    {
        std::ifstream file(folder / name);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    // Needs the TRANSFER row to exist.
    std::string text() { return tables.memo(*tables.find(TRANSFER::ibalance, filing), TRANSFER::infnottxt); }

    // Whether the window is still open afterwards.
    bool import(void (*open)(Window &, const Filing &), const char *command, const char *name)
    {
        bool stays = false;
        User::in([&] { open(desk, filing); },
                 [&](Window &window) {
                     User::type(name);
                     window.command(command);
                     // False if the command closed the window.
                     stays = window.isVisible();
                 });
        return stays;
    }

    const std::string document = "LA UNO31-03-08.doc";
};

TEST_F(Notes, TheTextIsStoredAsTypedOnceItIsConfirmed)
{
    auto transfer = tables.find(TRANSFER::ibalance, filing).value();
    tables.remove(transfer); // the form makes it
    User::in([&] { tnotaste(desk, filing); },
             [&](Window &form) {
                 // The tab leaves the field, which stores the text; the two spaces before it
                 // belong to the text and are kept.
                 User::type("Nota 1\n\nCaja  \t");
                 EXPECT_EQ(text(), "Nota 1\n\nCaja  ");
                 form.command("QZ_DELREC");
                 // Escape drops what was typed, so the stored text stays as it was.
                 User::type("no se confirma\x1b");
             });
    EXPECT_EQ(text(), "Nota 1\n\nCaja  ");
    EXPECT_TRUE(told().at(0).starts_with("Eliminacion invalida, hay informacion en"));
}

TEST_F(Notes, TheDocumentBeginsAsThePatternAndIsNeverReplacedByIt)
{
    EXPECT_EQ(notesDocument(tables, filing), folder / document);
    EXPECT_EQ(bytes(document), bytes("PatronNotas.doc"));
    // Stands for notes already written, which a second call must leave alone.
    std::ofstream(folder / document) << "written";
    notesDocument(tables, filing);
    EXPECT_EQ(bytes(document), "written");

    std::filesystem::remove(folder / "PatronNotas.doc");
    // Neither the company nor the pattern exists. No file named by the date alone may be left
    // behind.
    EXPECT_THROW(notesDocument(tables, {"A", "none", filing.reportDate, 0}), std::runtime_error);
    EXPECT_FALSE(std::filesystem::exists(folder / "31-03-08.doc"));
}

TEST_F(Notes, ADocumentIsConvertedOrCopiedAndItsTextTaken)
{
    EXPECT_TRUE(import(wimporta, "importar", " notas.rtf "));
    // Reads the document that the import above has just made, so the order matters. Its name is
    // found in lower case and without the extension.
    EXPECT_FALSE(import(wimpnota, "QZ_CONFIRM", "la uno31-03-08"));
    EXPECT_EQ(text(), "Nota 1\nAño fiscal");
    import(wimporta, "importar", "PatronNotas");
    // A .doc is copied byte for byte, where the .rtf was converted.
    EXPECT_EQ(bytes(document), bytes("PatronNotas.doc"));
    EXPECT_EQ(told(), (Boxes{"Importación finalizada", "Archivo importado con éxito", "Importación finalizada"}));
}

TEST_F(Notes, NewerFormatsAreKnownByWhatTheyHold)
{
    for (const char *format : {"odt", "docx"}) {
        // Under the name x.doc the extension tells nothing, and the format has to be recognised
        // from the contents.
        std::filesystem::rename(convertDocument(folder / "notas.rtf", format, tables.progress()).value(),
                                folder / "x.doc");
        EXPECT_EQ(TextDocument(folder / "x.doc", tables.progress()).text(), "Nota 1\nAño fiscal") << format;
    }
}

TEST_F(Notes, ADamagedDocumentIsNotReadAsPlainText)
{
    // The first 8 bytes stay and the next 504 are overwritten, so the file still begins like the
    // pattern but can't be read. Taken as plain text it would fill the notes with rubbish.
    std::ofstream(folder / "roto.doc") << bytes("PatronNotas.doc").replace(8, 504, 504, 'x');
    EXPECT_THROW(importNotes(tables, filing, folder / "roto.doc"), NoDocument);
    EXPECT_FALSE(std::filesystem::exists(folder / document));
}

TEST_F(Notes, WhatCannotBeReadChangesNothing)
{
    // Text and document both start as "antes", which the last line expects to find unchanged in
    // each.
    pactnota(tables, filing, "antes");
    std::ofstream(folder / document) << "antes";
    std::ofstream(folder / "texto.doc") << "no document";

    EXPECT_TRUE(import(wimpnota, "QZ_CONFIRM", "  "));
    EXPECT_TRUE(import(wimpnota, "QZ_CONFIRM", "falta"));
    EXPECT_FALSE(import(wimpnota, "QZ_CONFIRM", "texto"));
    // A character for which the tables' encoding has no place.
    EXPECT_THROW(pactnota(tables, filing, "\u4E2D"), std::runtime_error);
    EXPECT_FALSE(import(wimporta, "importar", "texto"));
    // LibreOffice keeps a lock file of this name beside a document while it is open.
    std::ofstream(folder / (".~lock." + document + "#"));
    import(wimporta, "importar", "notas.rtf");
    // In the order of the calls. The text that couldn't be stored has no box, as it was passed
    // without a window.
    EXPECT_EQ(told(),
              (Boxes{"Debe seleccionar archivo", "Archivo no existe", "Error          1 al leer el documento Word",

                     "texto.doc: no se puede leer como documento de texto",
                     document + ": está abierto en el procesador de texto"}));
    EXPECT_EQ(text() + bytes(document), "antesantes");
}

} // namespace
