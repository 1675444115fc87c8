// The line above a panel's rows.
#include "screen/heading.h"

#include "screen/look.h"

#include <QHBoxLayout>
#include <QLabel>

// Builds the row of labels above a panel. plainLabel() sets the plain text format, so "<b>" shows
// as typed, and layOut() uses it for captions and bold values.
QLabel *plainLabel(const QString &text, QWidget *parent, bool bold)
{
    auto *label = new QLabel(text, parent);
    label->setTextFormat(Qt::PlainText);
    QFont font = label->font();
    font.setBold(bold);
    label->setFont(font);
    return label;
}

QLayout *layOut(const Heading &heading, QWidget *window)
{
    auto *row = new QHBoxLayout;
    row->setSpacing(fieldGap);
    for (const auto &[label, value] : heading) {
        if (!label.isEmpty())
            row->addWidget(plainLabel(label, window));
        row->addWidget(plainLabel(value, window, true));
        row->addSpacing(fieldGap);
    }
    // Takes the spare width, so the pairs stay together at the left.
    row->addStretch(1);
    return row;
}
