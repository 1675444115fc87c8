// Long work in front of a user.
#include "screen/screenprogress.h"

#include "screen/desk.h"

#include <QThread>

namespace {

// Runs slow work through the desk and checks what the user is told meanwhile and how Esc ends a
// wait. In the second test another session holds the row, so the save has to wait. The first Esc
// is answered with no, and a timer then presses it again; the yes ends the work, with the desk
// open and the rate unchanged.
class LongWork : public AtDesk
{
protected:
    // Posted rather than sent, so the key lies in the queue until the work lets events through.
    void pressEscape() { QApplication::postEvent(&desk, new QKeyEvent(QEvent::KeyPress, Qt::Key_Escape, {})); }
};

TEST_F(LongWork, EachSlowStepIsToldAlthoughTheLineIsClearedBetweenThem)
{
    desk.work([&] {
        for (const char *text : {"uno", "dos"}) {
            QThread::msleep(60);
            tables.progress().say("");
            tables.progress().say(text);
            EXPECT_TRUE(shows(desk, text));
        }
    });
}

TEST_F(LongWork, EscAsksBeforeItEndsAWaitForAnotherUser)
{
    auto rate = *tables.find(TIPOCAMB::itipocam, "US");
    const auto lock = other.tryLock(rate);
    int asked = 0;
    const Answers secondTime([&](const QString &question) {
        EXPECT_EQ(question, "Cancela el programa (S/N)?");
        EXPECT_EQ(desk.said(), "TIPOCAMB reservado por otro");
        if (++asked == 1)
            QTimer::singleShot(0, [&] { pressEscape(); });
        return asked == 2;
    });
    pressEscape();
    EXPECT_FALSE(desk.work([&] { tables.save(rate.set(TIPOCAMB::TipCamImp, 1)); }, false));
    EXPECT_EQ(asked, 2);
    EXPECT_TRUE(desk.isVisible());
    EXPECT_NE((*other.find(TIPOCAMB::itipocam, "US"))[TIPOCAMB::TipCamImp], Decimal(1));
}

} // namespace
