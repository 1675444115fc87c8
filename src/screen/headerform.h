// A form with lines: the row of one table, and below it a grid of the lines that belong to it.
// The way into the lines confirms the header, which then stays held; a header without inputs is
// confirmed as the form opens. Commands act where the cursor is: in the lines "Eliminar" deletes one
// of them, in the header all of them and the header. Closing stores nothing and asks nothing.
#pragma once

#include "screen/form.h"
#include "screen/lines.h"

struct HeaderDescription
{
    FormDescription header;
    LinesDescription lines;
    QString linesCaption;
    std::string name; // of the header's table, as users know it
    std::function<void()> linesEntered = nullptr;
    std::function<void(Window &)> closing = nullptr;
};

class HeaderForm : public Form
{
public:
    // In a given mode it works on the one header, as a row form does; "Eliminar" then only deletes lines.
    HeaderForm(Window &opener, const HeaderDescription &description, const AnyRow &start,
               std::optional<Mode> mode = {});

    KeyedLines &lines() { return lines_; }
    bool inLines() const { return inLines_; }

    bool start() override;
    void confirm() override;
    void remove() override;
    void enter(QWidget *from) override;
    bool tab(QWidget *from, bool forward) override;
    void chooseField() override;
    bool mayClose() override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool mayMove() override { return !inLines_ && Form::mayMove(); }
    void rowShown() override;
    void rowStored(const AnyRow &row, Mode mode) override;
    QString deleteQuestion() const override;
    void deleteRow(AnyRow &row) override;

private:
    void setLevel(bool lines);
    void followCursor();

    const HeaderDescription description_;
    KeyedLines lines_;
    bool inLines_ = false;
};
