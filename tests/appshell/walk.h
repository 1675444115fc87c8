// A walk through the whole capture program, on an empty or a filled filing of any period: raises commands, and opens
// the details of accounts. What is done in the windows that open is the test's.
#pragma once

#include "appshell/mainwindow.h"

#include "screen/messages.h"
#include "workfolder.h"

#include <set>

class Walk
{
protected:
    Walk(Date reportDate, bool filled);
    virtual ~Walk() = default;

    // Does something, and looks into every window that it opens. Whether any did, or a box.
    bool visit(const QString &name, const std::function<void()> &action);
    virtual void lookInto(QWidget &window, const QString &name) = 0;
    virtual bool hear(const QString &text) = 0; // a box; whether it is answered with "Sí"

    static void forEach(const std::vector<Command> &commands, const std::function<void(const Command &)> &use);

    const WorkFolder folder;
    const Filing filing;
    std::set<const QWidget *> inHand; // windows that need no more look

private:
    bool isNew(const QWidget *window) const;

    int seen_ = 0;
    const Answers answers_{[this](const QString &text) { return ++seen_, hear(text); }};
};
