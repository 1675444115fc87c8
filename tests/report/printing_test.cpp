// What becomes of a print job.
#include "report/output.h"
#include "report/printserver.h"
#include "workfolder.h"

#include <csignal>
#include <sys/resource.h>

namespace {

struct Printing : testing::Test
{
    std::string refusal() const
    {
        try {
            printOn("Laser", document, 1, 2, 1);
        } catch (const OutputError &error) {
            return error.what();
        }
        return "";
    }

    const WorkFolder folder;
    PrintServer server{folder / "printers"};
    const Document document{.name = "Balance", .pages = std::deque<Page>(2)};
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
    EXPECT_EQ(server.printed.size(), 1);
}

TEST_F(Printing, WithoutRoomForTheJobNothingIsSent)
{
    rlimit room{};
    getrlimit(RLIMIT_FSIZE, &room);
    const rlimit little{1000, room.rlim_max};
    const auto before = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &little);
    const std::string why = refusal();
    setrlimit(RLIMIT_FSIZE, &room);
    std::signal(SIGXFSZ, before);
    EXPECT_TRUE(why.starts_with("No hay lugar para imprimir en la carpeta temporal")) << why;
    EXPECT_EQ(server.printed.size(), 0);
}

} // namespace
