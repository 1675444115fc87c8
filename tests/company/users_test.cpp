// The start of the user's PDF viewer.
#include "company/windows.h"

#include "screen/desk.h"

#include <fstream>

namespace {

// Starts the viewer that a user has set and checks the arguments it receives. A small shell script
// stands in for the viewer and writes them to a file, which arguments() waits for and reads. set()
// replaces the stored settings by a single row, so a test can go through several viewers.
class Viewer : public AtDesk
{
protected:
    // A viewer that writes down its arguments, one in a line.
    Viewer()
    {
        // The arguments go to a second file that is renamed when complete, so whoever waits for
        // ".said" can't read half of it.
        std::ofstream(program) << "#!/bin/sh\nprintf '%s\\n' \"$@\" > \"$0.new\" && mv \"$0.new\" \"$0.said\"\n";
        std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    }
    std::string arguments()
    {
        // The viewer runs as a process of its own, so its file may appear some time after
        // pabrirpd() has returned.
        EXPECT_TRUE(QTest::qWaitFor([&] { return std::filesystem::exists(program + ".said"); }, 20000));
        std::ifstream said(program + ".said");
        return {std::istreambuf_iterator<char>(said), {}};
    }
    void set(const std::string &viewer)
    {
        clear<PARUSR>(tables);
        add(tables, Row<PARUSR>().set(PARUSR::puusr, "ANA").set(PARUSR::putpo, "acrobat").set(PARUSR::pudato, viewer));
    }

    const std::string program = folder / "my viewer";
    // Quotes, a semicolon and $( ) would be taken apart by a shell. The name has to arrive
    // unchanged as one argument.
    const std::string file = "/a \"b\"; $(c).pdf";
};

TEST_F(Viewer, AUserWithoutOneIsOfferedToSetIt)
{
    user.yes = false;
    pabrirpd(desk, file, "ana");
    EXPECT_EQ(told(), (Boxes{"No tiene configurado un visualizador de pdf",
                             "¿Desea configurar ahora el visualizador de pdfs?"}));
    user.yes = true;
    // The path contains a blank and is typed without quotes, and still it is taken as one program.
    User::in([&] { pabrirpd(desk, file, "ana"); },
             [&](Window &) { user.type(QString::fromStdString(program) + "\n"); });
    EXPECT_EQ(arguments(), file + "\n");
}

TEST_F(Viewer, ItMayHaveArgumentsOfItsOwnAndIsNamedWhenItDoesntStart)
{
    set('"' + program + "\" --page 2");
    pabrirpd(desk, file, "ana");
    EXPECT_EQ(arguments(), "--page\n2\n" + file + "\n");
    // An empty setting, an empty pair of quotes and a missing program all end in the message,
    // which repeats the setting as it was stored.
    for (const std::string broken : {"", "\"\"", "/no/such/program"}) {
        set(broken);
        pabrirpd(desk, file, "ana");
        EXPECT_EQ(told(), Boxes{"No se pudo iniciar el programa " + broken});
    }
}

} // namespace
