// Wholes and their parts.
#include "screen/ledger.h"

#include "screen/look.h"

#include <QGridLayout>
#include <QLabel>

namespace {

// Lays out a form as a grid with a row for each field: caption, then the input in the column of
// parts or, to its right, that of wholes, then the buttons. A field's position in the inputs is
// its row number, so a run of fields converts directly into the rows a button spans. Fields marked
// `below` are gathered in a footer instead.
enum { Captions, Parts, Wholes, Buttons };

constexpr int captionWidth = 72; // characters; a longer caption takes two lines

QLabel *captionOf(const FormField &field, QWidget *input)
{
    auto *label = new QLabel(field.label, input->parentWidget());
    label->setTextFormat(Qt::PlainText);
    label->setBuddy(input);
    if (field.part) {
        label->setIndent(2 * partGap);
        return label;
    }
    QFont font = label->font();
    font.setWeight(QFont::DemiBold);
    label->setFont(font);
    label->setWordWrap(true);
    // Measured after the font is set, as the heavier weight changes the character width.
    label->setMinimumWidth(captionWidth * label->fontMetrics().averageCharWidth());
    label->setMinimumHeight(label->heightForWidth(label->minimumWidth())); // a fixed input beside it would squeeze it
    return label;
}

} // namespace

QLayout *layOutLedger(FormInputs &inputs, const std::function<QWidget *(const QString &)> &buttonOf)
{
    auto *grid = new QGridLayout;
    auto *footer = new QHBoxLayout;
    footer->setContentsMargins(0, partGap, 0, 0);
    footer->setSpacing(fieldGap);
    footer->addStretch(1);
    // Empty past the end, which stops the search for the end of a run at the last field.
    const auto commandAt = [&](std::size_t at) { return at < inputs.size() ? inputs.field(at).command : QString(); };
    for (std::size_t at = 0; at < inputs.size(); ++at) {
        const FormField &field = inputs.field(at);
        QWidget *input = inputs[at].widget();
        if (field.below) {
            auto *label = new QLabel(field.label, input->parentWidget());
            label->setBuddy(input);
            footer->addSpacing(partGap);
            footer->addWidget(label);
            footer->addWidget(input);
            continue;
        }
        const int row = int(at), column = field.part ? Parts : Wholes;
        input->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
        // The column number doubles as the caption's span: 1 for a part, 2 for a whole, whose
        // caption also covers the unused column of parts.
        grid->addWidget(captionOf(field, input), row, Captions, 1, column);
        grid->addWidget(input, row, column);
        if (field.command.isEmpty() || (at > 0 && commandAt(at - 1) == field.command))
            continue;
        // With one command at 3, 4 and 5, `end` becomes 6 and the button spans three rows; 4 and 5
        // were skipped above.
        std::size_t end = at + 1;
        while (commandAt(end) == field.command)
            ++end;
        grid->addWidget(buttonOf(field.command), row, Buttons, int(end - at), 1);
    }
    grid->addLayout(footer, grid->rowCount(), Captions, 1, -1);
    grid->setHorizontalSpacing(partGap);
    grid->setVerticalSpacing(fieldGap / 2);
    grid->setColumnStretch(Captions, 1);
    return grid;
}
