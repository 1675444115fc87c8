// The end of a program that its user didn't ask for: a signal, the end of the desktop's session, or the loss of
// the display. Every window is asked to close, the innermost first, and so stores what its closing stores. Nobody is
// there to answer, so every question counts as answered "No"; a window that wants to stay goes all the same.
#pragma once

#include "screen/messages.h"

#include <QSocketNotifier>
#include <QTimer>

class Shutdown
{
public:
    Shutdown(); // listens while it lives
    ~Shutdown();

private:
    void begin();
    void storeUnseen();

    QSocketNotifier signalled_;
    QTimer steps_; // between two windows, what opened the first goes on
    std::optional<Answers> nobody_;
};
