// A desk from which work lists and detail panels are opened.
#pragma once

#include "screen/desk.h"
#include "screen/worklist.h"

class AtList : public AtDesk
{
protected:
    static void inList(const std::function<void()> &open, const std::function<void(WorkWindow &)> &use)
    {
        User::in(open, [&](Window &window) { use(dynamic_cast<WorkWindow &>(window)); });
    }

    // Runs a command of the list and types into the form that it opens.
    static void fill(Window &list, const char *command, const QString &keys)
    {
        User::in([&] { list.command(command); }, [&](Window &) { User::type(keys); });
        QApplication::setActiveWindow(&list); // as a window manager does
    }

    // The same where pickers and questions come first: each window that opens gets its keys, "↓" among them.
    // Returns how many opened.
    static int answer(Window &list, const char *command, const QStringList &keys)
    {
        int opened = 0;
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, [&] {
            QWidget *window = QApplication::activeModalWidget();
            if (window == nullptr || window == &list || ScreenProgress::instance().running())
                return;
            QApplication::setActiveWindow(window);
            QApplication::processEvents();
            for (const QChar key : keys.value(opened++))
                key == u'↓' ? press(Qt::Key_Down) : User::type(key);
            if (window->isVisible())
                window->close();
        });
        look.start();
        list.command(command);
        QApplication::setActiveWindow(&list);
        return opened;
    }

    // What one column shows, from top to bottom.
    static std::string column(WorkWindow &list, int column)
    {
        const QAbstractItemModel &rows = *list.grid().model();
        QStringList texts;
        for (int row = 0; row < rows.rowCount(); ++row)
            texts << rows.index(row, column).data().toString();
        return texts.join(' ').toStdString();
    }
};
