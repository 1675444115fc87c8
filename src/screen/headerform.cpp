#include "screen/headerform.h"

#include <QApplication>
#include <QLabel>
#include <QVBoxLayout>

HeaderForm::HeaderForm(Window &opener, const HeaderDescription &description, const AnyRow &start)
    : Form(opener, description.header, start), description_(description), lines_(*this, description.lines)
{
    if (!description_.linesCaption.isEmpty())
        body()->addWidget(new QLabel(description_.linesCaption, this));
    grid_ = new EditGrid(lines_.columns(), EditGrid::Enter::Right, lines_, *this);
    lines_.attach(*grid_);
    grid_->setMinimumHeight(grid_->sizeHint().height() / 2);
    body()->addWidget(grid_, 1);
}

bool HeaderForm::start()
{
    if (!Form::start())
        return false;
    if (!takesInput())
        goToLines();
    return true;
}

bool HeaderForm::inLines() const
{
    const QWidget *focus = focusWidget();
    return focus == grid_ || grid_->isAncestorOf(focus);
}

void HeaderForm::goToLines()
{
    grid_->setFocus();
    grid_->goTo(std::max(0, grid_->row()));
}

void HeaderForm::rowShown()
{
    if (grid_ != nullptr)
        lines_.load(Form::row(), description_.headerParts);
}

void HeaderForm::rowStored()
{
    goToLines();
}

QString HeaderForm::deleteQuestion() const
{
    return "Eliminar toda la informacion en  " + fromText(description_.name) + " ?";
}

void HeaderForm::confirm()
{
    if (!inLines())
        Form::confirm();
    else if (grid_->finishRow())
        grid_->next();
}

void HeaderForm::remove()
{
    inLines() ? lines_.remove() : Form::remove();
}

void HeaderForm::enter(QWidget *from)
{
    inLines() ? grid_->enter() : Form::enter(from);
}

void HeaderForm::chooseField()
{
    inLines() ? grid_->chooseField() : Form::chooseField();
}

void HeaderForm::first()
{
    inLines() ? grid_->first() : Form::first();
}

void HeaderForm::previous()
{
    inLines() ? grid_->previous() : Form::previous();
}

void HeaderForm::next()
{
    inLines() ? grid_->next() : Form::next();
}

void HeaderForm::last()
{
    inLines() ? grid_->last() : Form::last();
}

bool HeaderForm::mayClose()
{
    grid_->drop(); // a line that isn't confirmed is forgotten
    if (description_.closing)
        description_.closing(*this);
    return true;
}
