// The buttons of windows: a click leaves the cursor where it is.
#pragma once

#include <functional>

class QPushButton;
class QString;
class QWidget;

QPushButton *makeButton(QWidget *window, const QString &caption, const std::function<void()> &run);
