// A form with lines, and the way between its two levels.
#include "screen/headerform.h"

#include "screen/button.h"
#include "screen/forminputs.h"
#include "screen/holding.h"
#include "screen/look.h"
#include "screen/messages.h"

#include <QFocusEvent>
#include <QLabel>
#include <QPushButton>
#include <QTimer>
#include <QVBoxLayout>

// Runs a form on two levels, the header's inputs and the grid of lines; inLines_ tells which of
// them confirming, Enter, Tab and deletion act on. Storing the header leads to rowStored(), which
// opens the lines; the way back first asks lines_.abandon(). Where the focus moves by itself, the
// event filter has followCursor() bring the level in line with it, or the focus back. Views change
// which header fields and columns are in sight, not the level.
HeaderForm::HeaderForm(Window &opener, const HeaderDescription &description, const AnyRow &start,
                       std::optional<Mode> given)
    : Form(opener, description.header, start, given), description_(description),
      lines_(*this, description.lines, given == Mode::Display || given == Mode::Delete)
{
    auto *part = new QVBoxLayout;
    part->setSpacing(fieldGap);
    if (description_.views.empty() && !description_.linesCaption.isEmpty())
        part->addWidget(plainLabel(description_.linesCaption, this, true));
    EditGrid &grid = lines_.grid();
    grid.setMinimumHeight(grid.sizeHint().height() / 3);
    grid.installEventFilter(this);
    // Each round puts the grid behind one more editable input, so after the last round it stands
    // behind the last of them.
    for (std::size_t i = inputs().editableFrom(0); i < inputs().size(); i = inputs().editableFrom(i + 1))
        setTabOrder(input(i).widget(), &grid); // behind the last input, before the buttons
    part->addWidget(&grid, 1);
    if (QLayout *totals = inputs().layOut(true))
        part->addLayout(totals);
    body()->addLayout(part, 1);
    if (!description_.views.empty())
        addViews();

    if (deleteButton() != nullptr)
        deleteButton()->setHidden(given == Mode::Display || given == Mode::Delete);
    // A line may have changed the header, as one that keeps their sum.
    lines_.stored = [this] { inputs().showUnderChanges(tables().again(inputs().row()).value_or(inputs().row())); };
    // In the header the title keeps the header's own mode; setLevel() shows that of the lines on
    // entering them.
    lines_.modeChanged = [this](Mode mode) {
        if (inLines_)
            sayMode(mode);
    };
    setLevel(false);
}

// Title and buttons stand above all that a view changes.
void HeaderForm::addViews()
{
    const std::vector<LinesView> &views = description_.views;
    auto *row = new QHBoxLayout;
    row->setSpacing(fieldGap);
    row->addWidget(viewTitle_ = plainLabel({}, this, true), 1);
    for (std::size_t i = 0; i < views.size(); ++i) {
        const auto run = [this, i] { switchTo(i); };
        QPushButton *button = makeButton(this, views[i].button, run);
        button->setFocusPolicy(Qt::NoFocus);
        // With more than two views the button's text serves without its mark: "&Pagos" gives "Ir a
        // Pagos".
        button->setToolTip("Ir a " + (views.size() == 2 ? views[i].title : QString(views[i].button).remove('&')));
        row->addWidget(button);
        viewButtons_.push_back(button);
        if (views.size() != 2)
            addEvent({views[i].name, run});
    }
    // view_ is read when the command runs: from 0 it leads to 1, from 1 to 0.
    if (views.size() == 2)
        addEvent({"cambiar", [this] { switchTo(1 - view_); }});
    body()->insertLayout(description_.header.heading.empty() ? 0 : 1, row);

    // The captured views belong to description_, which lives as long as the form, so the reference
    // outlasts this method.
    lines_.viewNeeded = [this, &views](const QString &name) {
        showView(std::size_t(std::ranges::find(views, name, &LinesView::name) - views.begin()));
    };
    showView(0);
    // Replaces the title that showView() has just set; after a switch and back, the first view
    // shows its own.
    viewTitle_->setText(description_.linesCaption);
}

// What can't be read as a value is mended before it goes out of sight.
void HeaderForm::switchTo(std::size_t view)
{
    if (!lines_.grid().finish())
        return;
    // A field that refuses gets the cursor, and the view stays as it is.
    for (const AnyField &field : description_.views[view_].fields)
        if (!attempt([&] { return input(field).refusal(); }))
            return goTo(inputs().placeOf(field));
    showView(view);
}

void HeaderForm::showView(std::size_t view)
{
    const std::vector<LinesView> &views = description_.views;
    const std::size_t left = std::exchange(view_, view);
    const bool inField = inputs().placeOf(focusWidget()).has_value();
    // The cursor moves before its field is hidden: the toolkit would send it into the lines, and so store.
    for (const AnyField &field : views[view].fields)
        inputs().setHidden(inputs().placeOf(field), false);
    // The cursor moves only if it stood in a header field; from the grid or elsewhere it isn't
    // drawn away.
    if (inField && left != view && !views[view].fields.empty())
        goTo(inputs().placeOf(views[view].fields.front()));
    for (std::size_t i = 0; i < views.size(); ++i) {
        viewButtons_[i]->setEnabled(i != view);
        viewButtons_[i]->setHidden(i == view && views.size() == 2);
        if (i != view)
            for (const AnyField &field : views[i].fields)
                inputs().setHidden(inputs().placeOf(field), true);
    }
    viewTitle_->setText(views[view].title);
    lines_.showView(views[view].name);
}

bool HeaderForm::start()
{
    if (!Form::start())
        return false;
    // With something to type, or only to look at, the form waits in the header. Otherwise the
    // header is confirmed at once, and the form opens only if that led into the lines.
    if (inputs().editableFrom(0) < inputs().size() || mode() == Mode::Display)
        return true;
    Form::confirm();
    return inLines_;
}

void HeaderForm::setLevel(bool lines)
{
    inLines_ = lines;
    sayMode(lines ? lines_.mode() : mode());
    if (deleteButton() != nullptr)
        deleteButton()->setEnabled(lines || description_.deleteButtonForAll);
}

void HeaderForm::rowShown()
{
    lines_.load(inputs().row());
}

void HeaderForm::rowStored(const AnyRow &row, Mode)
{
    // The row must be kept before linesEntered runs; if either step fails, the form stays on the
    // header's level.
    const bool shown = attempt([&] {
        if (Refusal why = stayOn(row))
            return why;
        if (description_.linesEntered)
            description_.linesEntered(*this);
        return Refusal();
    });
    if (!shown)
        return;
    if (!automatic())
        say("Datos grabados. Ingrese los renglones, o cierre con Esc");
    // The level changes before the focus does; otherwise the event filter would see the two
    // disagree and call followCursor().
    setLevel(true);
    if (!lines_.grid().hasFocus()) { // else a click has chosen the cell
        lines_.grid().setFocus();
        lines_.comeFromHeader();
    }
}

bool HeaderForm::eventFilter(QObject *watched, QEvent *event)
{
    // Only a disagreement counts: the grid gets the focus while the header is active, or another
    // watched widget does while the lines are.
    if (event->type() == QEvent::FocusIn && mode() != Mode::Display && (watched == &lines_.grid()) != inLines_)
        QTimer::singleShot(0, this, &HeaderForm::followCursor); // once the toolkit is done with the move
    return Form::eventFilter(watched, event);
}

// A click or Shift+Tab leads from one level to the other as well.
void HeaderForm::followCursor()
{
    // The timer fires later, so the form may be at work or hidden by now, and the focus is looked
    // up afresh.
    if (busy() || !isVisible())
        return;
    if (inLines_ && inputs().placeOf(focusWidget())) {
        // If the lines can't be left, the level stays and the cursor goes back to the grid.
        if (!lines_.abandon()) {
            if (!lines_.grid().isAncestorOf(focusWidget())) // else it is in the cell that refuses
                lines_.grid().setFocus();
            return;
        }
        setLevel(false);
    } else if (!inLines_ && focusWidget() == &lines_.grid()) {
        Form::confirm();
        // The header wasn't confirmed and the cursor still stands in the grid, so it returns to
        // the first input to match the level.
        if (!inLines_ && focusWidget() == &lines_.grid())
            goTo(0);
    }
}

void HeaderForm::confirm()
{
    inLines_ ? lines_.confirm() : Form::confirm();
}

void HeaderForm::enter(QWidget *from)
{
    inLines_ ? lines_.enter() : Form::enter(from);
}

bool HeaderForm::tab(QWidget *from, bool forward)
{
    if (!inLines_ || !lines_.grid().isAncestorOf(from))
        return Form::tab(from, forward);
    // The order matters: abandon() is asked only when the grid has no further cell and the header
    // has an input to go to. Tab counts as handled in either case.
    if (!lines_.tab(forward) && inputs().editableFrom(0) < inputs().size() && lines_.abandon()) {
        setLevel(false);
        goTo(0);
    }
    return true;
}

void HeaderForm::chooseField()
{
    inLines_ ? lines_.grid().chooseField() : Form::chooseField();
}

void HeaderForm::remove()
{
    if (inLines_)
        lines_.remove();
    else if (automatic())
        Form::remove();
}

void HeaderForm::choose()
{
    if (!inLines_)
        Form::choose();
}

QString HeaderForm::deleteQuestion()
{
    return "Eliminar toda la informacion en  " + fromText(description_.name) + " ?";
}

// Nothing is deleted until all of it is held.
void HeaderForm::deleteRow(AnyRow &row)
{
    const std::vector<AnyRow> lines = lines_.read();
    // The locks last until the method ends. If the user gives up waiting for one, awaitRow()
    // throws before the group is committed, and no line is gone.
    std::vector<RowLock> locks;
    Group group(tables());
    for (const AnyRow &line : lines) {
        locks.push_back(awaitRow(*this, line));
        group.add(OpenTable::Change::Kind::Remove, line);
    }
    if (description_.header.beforeDelete)
        description_.header.beforeDelete(*this, row);
    // The lines go first, so if this throws the header is still there. The afterStore calls wait
    // until both are removed.
    group.commit();
    tables().remove(row);
    if (description_.lines.afterStore)
        for (const AnyRow &line : lines)
            description_.lines.afterStore(line, Mode::Delete);
    if (description_.header.afterStore)
        description_.header.afterStore(*this, row, Mode::Delete);
}

bool HeaderForm::mayClose()
{
    // Both levels must agree, the lines first; closing runs only after that.
    if (!lines_.abandon() || !mayDropChanges())
        return false;
    if (description_.closing)
        description_.closing(*this);
    return true;
}
