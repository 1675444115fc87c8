// The buttons of windows: a click leaves the cursor where it is.
#pragma once

#include <functional>

class QPushButton;
class QString;
class QWidget;

// A command's name as its button shows it. Its first letter is its access key, unless "&" marks another.
QString captionOf(QString name);

QPushButton *makeButton(QWidget *window, const QString &caption, const std::function<void()> &run);
