// The face of the main window: the filing in force, written on the system's picture.
#pragma once

#include "appshell/session.h"

#include <QSvgRenderer>
#include <QWidget>

class QLabel;

class Desk : public QWidget
{
public:
    // The company's own emblem, where the working folder holds one, stands in a corner.
    Desk(const std::filesystem::path &folder, QWidget *parent);

    void showFiling(const Session &session);
    void showAdvice(const QString &heading, const QString &text); // in the filing's place

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QSvgRenderer picture_{QString(":/icons/fondo.svg")};
    QWidget *filing_;
    QLabel *company_;
    QLabel *reportDate_;
    QWidget *advice_;
    QLabel *heading_;
    QLabel *text_;
};
