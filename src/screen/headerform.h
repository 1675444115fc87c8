// A form with lines: the row of one table, and below it a grid of the lines that belong to it.
// Confirming the header leads into the lines; there "Eliminar" deletes the line under the cursor.
#pragma once

#include "screen/form.h"
#include "screen/lines.h"

struct HeaderDescription
{
    FormDescription header;
    LinesDescription lines;
    QString linesCaption;
    int headerParts;  // parts of the lines' keys that the header gives
    std::string name; // of the header's table, as users know it
    std::function<void(Window &)> closing = nullptr;
};

class HeaderForm : public Form
{
public:
    HeaderForm(Window &opener, const HeaderDescription &description, const AnyRow &start);

    KeyedLines &lines() { return lines_; }
    EditGrid &grid() { return *grid_; }

    bool start() override;
    void confirm() override;
    void remove() override;
    void enter(QWidget *from) override;
    void chooseField() override;
    void first() override;
    void previous() override;
    void next() override;
    void last() override;
    bool mayClose() override;

protected:
    void rowShown() override;
    void rowStored() override;
    QString deleteQuestion() const override;
    Refusal deleteLines() override { return lines_.removeAll(); }

private:
    bool inLines() const;
    void goToLines();

    const HeaderDescription description_;
    KeyedLines lines_;
    EditGrid *grid_ = nullptr;
};
