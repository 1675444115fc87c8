// The line above a panel's rows that tells whose they are.
#pragma once

#include <QString>
#include <vector>

class QLabel;
class QLayout;
class QWidget;

using Heading = std::vector<std::pair<QString, QString>>; // labels, each with its value in bold
QLayout *layOut(const Heading &heading, QWidget *window);

// Shows a text as it is, whatever marks it holds.
QLabel *plainLabel(const QString &text, QWidget *parent, bool bold = false);
