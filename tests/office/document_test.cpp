// What the word processor is asked to print.
#include "office/document.h"

#include "tables/wholefile.h"

#include <QScopeGuard>
#include <QTemporaryDir>
#include <fstream>
#include <gtest/gtest.h>

namespace {

TEST(TextDocument, GoesToThePrinterNamedOnlyWhenItCanBeRead)
{
    const QTemporaryDir temporary;
    const std::filesystem::path folder = temporary.path().toStdString();
    // Like the real one, this word processor reports no failure. It writes down what it prints.
    std::ofstream(folder / "soffice") << "#!/bin/sh\n"
                                         "if [ \"$3\" = --pt ]; then echo \"$4: ${5##*/}\" >>\"$0.printed\"\n"
                                         "elif grep -q Notas \"$8\"; then mkdir \"$7\"; cp \"$8\" \"$7/document.doc\"\n"
                                         "fi\n";
    std::filesystem::permissions(folder / "soffice", std::filesystem::perms::owner_all);
    // The old PATH is captured here, before the next line changes it, and is put back however the
    // test ends.
    const auto restore = qScopeGuard([programs = qgetenv("PATH")] { qputenv("PATH", programs); });
    // The folder goes first so that its script is found before a real soffice; the rest stays
    // because the script itself needs grep, mkdir and cp.
    qputenv("PATH", temporary.path().toUtf8() + ":" + qgetenv("PATH"));

    std::ofstream(folder / "notas.doc") << "{\\rtf1 Notas}";
    // Without the word Notas the script's grep fails, so no document.doc appears, though the
    // script still ends with 0.
    std::ofstream(folder / "rotas.doc") << "{\\rtf1";
    TextDocument(folder / "notas.doc", Progress::silent()).print("Laser 1");
    EXPECT_THROW(TextDocument(folder / "rotas.doc", Progress::silent()).print("Laser 1"), NoDocument);
    // The whole record is compared, so a print of rotas.doc would show as a second line.
    EXPECT_EQ(contentsOf(folder, "soffice.printed"), "Laser 1: notas.doc\n");
}

} // namespace
