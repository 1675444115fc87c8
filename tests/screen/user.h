// A person at the keyboard, for tests of windows.
#pragma once

#include "screen/messages.h"
#include "screen/screenprogress.h"
#include "screen/window.h"

#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

// Answers boxes and remembers what they said.
class User
{
public:
    explicit User(bool saysYes = true) : yes(saysYes) {}

    bool yes;
    std::vector<std::string> read; // the texts of all boxes so far

    // Types into whatever has the cursor. "\n" is Enter, "\t" Tab, "\x1b" Esc.
    static void type(const QString &keys)
    {
        for (const QChar key : keys) {
            QWidget *at = QApplication::focusWidget();
            if (at == nullptr)
                return;
            const int special = key == '\n'     ? Qt::Key_Return
                                : key == '\t'   ? Qt::Key_Tab
                                : key == '\x1b' ? Qt::Key_Escape
                                                : 0;
            special != 0 ? QTest::keyClick(at, Qt::Key(special))
            : key.unicode() < 128
                ? QTest::keyClicks(at, key)
                : QTest::sendKeyEvent(QTest::Click, at, Qt::Key_unknown, key, {}); // an accented letter
            QApplication::processEvents();
        }
    }

    // Opens a modal window and uses it.
    static void in(const std::function<void()> &open, const std::function<void(Window &)> &use)
    {
        const QWidget *opener = QApplication::activeModalWidget();
        bool used = false;
        QTimer look; // until it is there: a window may work for a while before it shows
        QObject::connect(&look, &QTimer::timeout, [&] {
            auto *window = dynamic_cast<Window *>(QApplication::activeModalWidget());
            if (window == nullptr || window == opener || ScreenProgress::instance().running())
                return;
            look.stop();
            used = true;
            window->activateWindow();
            QApplication::setActiveWindow(window);
            QApplication::processEvents();
            use(*window);
            window->close();
        });
        look.start();
        open();
        EXPECT_TRUE(used) << "no window opened";
    }

private:
    Answers answers_{[this](const QString &text) { return read.push_back(text.toStdString()), yes; }};
};
