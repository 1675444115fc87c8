// A panel that shows how far a run has come, in a strip of ten cells, and closes itself at its end.
#pragma once

#include "screen/window.h"

class CopyPanel : public Window
{
public:
    CopyPanel(Window &opener, const QString &title, int help);

    void showDuring(const std::function<void()> &run); // opens over its opener, runs, and closes
    void showShare(double done);                       // from 0 to 1

private:
    std::vector<QWidget *> cells_;
};
