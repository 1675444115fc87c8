// What becomes of a print job, the dialog before one, and the file that a PDF replaces.
#include "report/preview.h"
#include "report/printserver.h"
#include "screen/user.h"
#include "workfolder.h"

#include <QFileDialog>
#include <QSpinBox>
#include <csignal>
#include <fstream>
#include <sys/resource.h>

namespace {

struct Printing : testing::Test
{
    // Gives the message of the OutputError, or an empty text when printOn returned normally. Other
    // exceptions pass through and fail the test.
    std::string refusal() const
    {
        try {
            printOn("Laser", document, 1, 2, 1);
        } catch (const OutputError &error) {
            return error.what();
        }
        return "";
    }

    // The server's socket lies in the folder, so the folder has to be declared first: it is then
    // made before the server and removed after it.
    const WorkFolder folder;
    PrintServer server{folder / "printers"};
    const Document document{.name = "Balance", .file = "balance", .pages = std::deque<Page>(2)};
};

TEST_F(Printing, AJobThatTheQueueRefusesIsNoSuccess)
{
    EXPECT_EQ(refusal(), "");
    ASSERT_EQ(server.printed.size(), 1);
    EXPECT_TRUE(server.printed.front().starts_with("%PDF"));
    for (const ipp_status_t status : {IPP_STATUS_ERROR_NOT_AUTHORIZED, IPP_STATUS_ERROR_TOO_MANY_JOBS}) {
        server.answer = status;
        EXPECT_TRUE(refusal().starts_with("La impresora \"Laser\" no aceptó el trabajo: ")) << refusal();
    }
    // A refused job never gets as far as sending its document, so the count stays at that of the
    // first, accepted one.
    EXPECT_EQ(server.printed.size(), 1);
}

TEST_F(Printing, WithoutRoomForTheJobNothingIsSent)
{
    rlimit room{};
    getrlimit(RLIMIT_FSIZE, &room);
    // Only the soft limit is lowered. The hard one stays as it was, so that the limit can be
    // raised again afterwards.
    const rlimit little{1000, room.rlim_max};
    // By default this signal ends the process when a file grows past the limit. Ignored, it lets
    // the write fail with an error that can be reported.
    const auto before = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &little);
    // The result is kept and checked only after the limit is lifted, so that the test's own output
    // is not subject to it.
    const std::string why = refusal();
    setrlimit(RLIMIT_FSIZE, &room);
    std::signal(SIGXFSZ, before);
    EXPECT_TRUE(why.starts_with("No hay lugar para imprimir en la carpeta temporal")) << why;
    EXPECT_EQ(server.printed.size(), 0);
}

TEST_F(Printing, TheDialogProposesAPrinterThatIsThereAndEnterGoesOn)
{
    EXPECT_EQ(PrintDialog(9, "Laser", nullptr).printer(), "Laser");
    // Without a name, or with one that the server does not list, the dialog falls back on the
    // server's default queue.
    EXPECT_EQ(PrintDialog(9, "", nullptr).printer(), "Tinta");

    PrintDialog dialog(9, "Ninguna", nullptr);
    EXPECT_EQ(dialog.printer(), "Tinta");
    User user;
    dialog.show();
    QApplication::setActiveWindow(&dialog);
    const auto pages = [&] { return std::pair(dialog.first(), dialog.last()); };
    // Enter moves from field to field, so 8 becomes the first page and 5 the last. That range runs
    // backwards, and the button below answers with a message and leaves the dialog open.
    User::type("\n8\n5\n");
    EXPECT_EQ(pages(), std::pair(8, 5));
    User::type("\n\n"); // behind the copies stands the button
    EXPECT_EQ(user.read.size(), 1);
    EXPECT_TRUE(dialog.isVisible());
    // Focus that arrives by Tab selects the content of a spin box, so the 2 replaces the 8 instead
    // of being added to it.
    dialog.findChild<QSpinBox *>()->setFocus(Qt::TabFocusReason);
    User::type("2\n\n\n\n");
    EXPECT_EQ(pages(), std::pair(2, 5));
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
}

TEST_F(Printing, APdfReplacesAFileOnlyAfterAQuestionHoweverItsNameWasTyped)
{
    const auto saveAs = [&](const char *name) {
        bool typed = false;
        QTimer look;
        // The file dialog blocks print() in its own event loop, so a timer has to operate it from
        // inside. While another window, such as the question, is in front, the cast gives null and
        // the timer waits.
        QObject::connect(&look, &QTimer::timeout, [&] {
            auto *dialog = qobject_cast<QFileDialog *>(QApplication::activeModalWidget());
            if (dialog == nullptr)
                return;
            dialog->setDirectory(QString::fromStdString(std::filesystem::path(folder).string()));
            dialog->selectFile(name);
            // accept() is public in QDialog but protected in QFileDialog, hence the pointer to the
            // base class. The first visit accepts the name. If the dialog is still there after a
            // refused question, the second one closes it, which ends the loop.
            QDialog *box = dialog;
            std::exchange(typed, true) ? box->reject() : box->accept();
        });
        look.start();
        try {
            FileOutput(nullptr).print(document);
        } catch (const Cancelled &) {
        }
    };
    const auto content = [&] {
        std::ifstream file(folder / "1.2015.pdf");
        return std::string(std::istreambuf_iterator(file), {});
    };
    User user(false);
    std::ofstream(folder / "1.2015.pdf") << "old";
    // Both spellings must lead to the same question: ".2015" is no reason to leave out ".pdf".
    for (const char *name : {"1.2015", "1.2015.pdf"})
        saveAs(name);
    EXPECT_EQ(user.read, std::vector<std::string>(2, "1.2015.pdf ya existe. Desea reemplazarlo?"));
    EXPECT_EQ(content(), "old");
    user.yes = true;
    saveAs("1.2015");
    EXPECT_TRUE(content().starts_with("%PDF"));
    saveAs("new");
    EXPECT_TRUE(std::filesystem::exists(folder / "new.pdf"));
    // Two refusals and one consent make three questions; the new name asked none.
    EXPECT_EQ(user.read.size(), 3);
}

} // namespace
