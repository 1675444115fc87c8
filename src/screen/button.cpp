// The buttons of windows.
#include "screen/button.h"

#include <QPushButton>

QPushButton *makeButton(QWidget *window, const QString &caption, const std::function<void()> &run)
{
    auto *button = new QPushButton(caption, window);
    button->setAutoDefault(false);
    button->setFocusPolicy(Qt::TabFocus);
    QObject::connect(button, &QPushButton::clicked, window, run);
    return button;
}
