// A folder of delivered tables, a window to open others from, a user in front of it and a second one
// who works in the same folder.
#pragma once

#include "rows.h"
#include "screen/user.h"
#include "workfolder.h"

#include <QLabel>

using Boxes = std::vector<std::string>;

class AtDesk : public testing::Test
{
protected:
    AtDesk() { desk.show(); }

    // The window of this kind that has just opened beside the desk; it gets the keyboard.
    template <class W> W &opened()
    {
        for (QWidget *window : QApplication::topLevelWidgets())
            if (auto *found = dynamic_cast<W *>(window); found != nullptr && found->isVisible()) {
                QApplication::processEvents();
                QApplication::setActiveWindow(found);
                return *found;
            }
        throw std::logic_error("no window");
    }

    Boxes told() { return std::exchange(user.read, {}); } // since the last time

    static void press(Qt::Key key, Qt::KeyboardModifiers with = {})
    {
        QTest::keyClick(QApplication::focusWidget(), key, with);
        QApplication::processEvents();
    }

    static bool shows(const QWidget &window, const QString &text)
    {
        return std::ranges::any_of(window.findChildren<QLabel *>(),
                                   [&](const QLabel *label) { return label->isVisible() && label->text() == text; });
    }

    bool heldByUser(const AnyRow &row) { return !other.tryLock(row); }

    const WorkFolder folder;
    Window desk{Window::Kind::Panel, folder, nullptr};
    Tables &tables = desk.tables();
    Tables other{folder};
    User user;
};
