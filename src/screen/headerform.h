// A form with lines: the row of one table, and below it a grid of the lines that belong to it.
// The way into the lines confirms the header, which then stays held; a header without inputs is
// confirmed as the form opens. Commands act where the cursor is: in the lines "Eliminar" deletes one
// of them, in the header all of them and the header. Closing stores nothing, and asks before what was typed on either
// level is lost.
#pragma once

#include "screen/form.h"
#include "screen/lines.h"

// Where the columns are too many, the form shows some at a time. Of two views one button, "cambiar", leads
// to the other; of more, each has a button, and a command under its name.
struct LinesView
{
    QString name;   // as its columns give it
    QString button; // "&" marks its access key
    QString title;
    std::vector<AnyField> fields = {}; // of the header, that only this one shows
};

struct HeaderDescription
{
    FormDescription header; // once deleted, its row isn't put back when `afterStore` fails
    LinesDescription lines;
    QString linesCaption;
    std::string name; // of the header's table, as users know it
    std::function<void(Window &)> linesEntered = nullptr;
    std::function<void(Window &)> closing = nullptr;
    std::vector<LinesView> views = {}; // it opens with the first, under `linesCaption`
    bool deleteButtonForAll = false;   // else it serves the lines, and only the menu deletes the header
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
    void choose() override;
    void enter(QWidget *from) override;
    bool tab(QWidget *from, bool forward) override;
    void chooseField() override;
    bool mayClose() override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool mayMove() override { return !inLines_ && Form::mayMove(); }
    void rowShown() override;
    void rowStored(const AnyRow &row, Mode mode) override;
    QString deleteQuestion() override;
    void deleteRow(AnyRow &row) override;

private:
    void addViews();
    void switchTo(std::size_t view);
    void showView(std::size_t view);
    void setLevel(bool lines);
    void followCursor();

    const HeaderDescription description_;
    KeyedLines lines_;
    bool inLines_ = false;
    std::size_t view_ = 0;
    QLabel *viewTitle_ = nullptr;
    std::vector<QPushButton *> viewButtons_; // one for each, of which two views show only one
};
