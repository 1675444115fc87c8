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
