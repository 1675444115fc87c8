// The modes of a form, its key check, and how it stores, deletes and moves between rows.
#include "screen/form.h"

#include "screen/button.h"
#include "screen/forminputs.h"
#include "screen/holding.h"
#include "screen/ledger.h"
#include "screen/messages.h"

#include <QEvent>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QTimer>
#include <QVBoxLayout>
#include <algorithm>
#include <utility>

Refusal refusalOf(const std::string &why)
{
    return why.empty() ? Refusal() : Refusal(fromText(why));
}

Refusal outOfRange(const QString &label)
{
    return "Campo " + label + " fuera del rango";
}

Derived lookedUp(AnyField shown, std::vector<AnyField> key)
{
    return [shown, key = std::move(key)](Tables &tables, const AnyRow &row) {
        const std::optional<AnyRow> named = rowNamed(tables, {shown.table, 0}, row, key);
        return named ? valueOf(*named, shown) : QString();
    };
}

FormField lookedUpField(const QString &label, AnyField shown, std::vector<AnyField> key)
{
    return {.label = label, .use = FormField::Shown, .mask = Mask::of(shown), .shown = lookedUp(shown, std::move(key))};
}

FormField beside(FormField field)
{
    field.beside = true;
    return field;
}

Form::Form(Window &opener, const FormDescription &description, const AnyRow &start, std::optional<Mode> mode)
    : Window(Kind::Form, opener.tables(), &opener), description_(description), start_(start),
      mode_(mode.value_or(Mode::Insert)), automatic_(!mode)
{
    build();
}

Form::Form(const std::filesystem::path &folder, QWidget *parent, const FormDescription &description)
    : Window(Kind::Form, folder, parent), description_(description), start_(*description.table), automatic_(true)
{
    build();
    Form::start();
}

Form::~Form() = default;

void Form::build()
{
    setTopic(description_.title, description_.help);
    if (!description_.heading.empty())
        body()->addLayout(layOut(description_.heading, this));
    if (description_.navigation) {
        auto *row = new QHBoxLayout;
        addNavigation(row);
        body()->addLayout(row);
    }
    inputs_ = std::make_unique<FormInputs>(*this, description_.fields, start_, [this](const FormField &field) {
        // A row that the opener asked to change keeps its key.
        const bool given = field.closed || (field.use == FormField::Key && mode_ != Mode::Insert);
        return field.use != FormField::Shown && !given && (mode_ == Mode::Insert || mode_ == Mode::Update);
    });
    for (std::size_t i = 0; i < inputs_->size(); ++i)
        input(i).widget()->installEventFilter(this);
    if (QLayout *fields = layOutFields())
        body()->addLayout(fields);
    body()->setAlignment(Qt::AlignTop);

    addButton("&Confirmar", [this] { confirm(); })->setEnabled(mode_ != Mode::Display);
    if (description_.mayDelete) {
        deleteButton_ = addButton("E&liminar", [this] { remove(); });
        deleteButton_->setHidden(!automatic_);
    }
    for (const FormCommand &command : description_.commands) {
        const auto runIt = [this, &command] { run(command); };
        if (std::ranges::count(description_.fields, command.name, &FormField::command) == 0)
            addButton(command.caption, runIt)->setEnabled(mode_ != Mode::Display);
        addEvent({command.name, runIt});
    }
    if (description_.hasCloseButton)
        addButton("C&errar", [this] { reject(); });
    if (description_.hasHelpButton)
        addHelpButton();
}

QLayout *Form::layOutFields()
{
    if (std::ranges::none_of(description_.fields, &FormField::part))
        return inputs_->layOut(false);
    return layOutLedger(*inputs_, [this](const QString &name) {
        const FormCommand &command = *std::ranges::find(description_.commands, name, &FormCommand::name);
        return makeButton(this, command.caption, [this, &command] { run(command); });
    });
}

void Form::run(const FormCommand &command)
{
    if (mode_ == Mode::Display)
        return;
    command.run(*this);
    if (description_.reread && work([this] { description_.reread(tables()); }, false))
        inputs_->deriveAll();
}

AnyRow Form::typedRow() const
{
    return inputs_->typed();
}

Input &Form::input(std::size_t field)
{
    return (*inputs_)[field];
}

Input &Form::input(const AnyField &field)
{
    return input(inputs_->placeOf(field));
}

// Whether no other row is within reach.
bool Form::oneRow() const
{
    return description_.fixedParts == std::ssize(description_.table->tags[0].parts);
}

// Whether the opener gave the key, so that no other one can be typed.
bool Form::keyGiven() const
{
    return (automatic_ && oneRow()) || std::ranges::any_of(description_.fields, &FormField::closed);
}

// A form without key fields that was opened for new rows knows their key only as it stores them.
bool Form::keyComesLast() const
{
    return !automatic_ && mode_ == Mode::Insert && inputs_->keyEnd() == 0;
}

bool Form::attempt(const std::function<Refusal()> &step)
{
    const QScopedValueRollback<bool> working(busy_, true);
    return goesThrough(*this, step);
}

void Form::sayMode(Mode mode)
{
    showMode(mode == Mode::Insert   ? "Insertar"
             : mode == Mode::Update ? "Modificar"
             : mode == Mode::Delete ? "Eliminar"
                                    : "DSP");
}

void Form::setMode(Mode mode)
{
    mode_ = mode;
    sayMode(mode);
}

void Form::showRow(const AnyRow &row, Mode mode)
{
    if (description_.reread)
        description_.reread(tables());
    inputs_->show(row);
    setMode(mode);
    rowShown();
}

Refusal Form::stayOn(const AnyRow &stored)
{
    if (!automatic_)
        inputs_->closeKey(); // as if it had been opened to change this row
    showRow(stored, Mode::Update);
    return claim();
}

// Opening

bool Form::start()
{
    const bool shown = attempt([this] {
        std::optional<AnyRow> row = firstOf(allRows().from(keyOf(start_)));
        if (row && !automatic_ && (mode_ == Mode::Insert || !sameKey(*row, start_)))
            row.reset();
        showRow(row.value_or(start_), automatic_ && row ? Mode::Update : mode_);
        // A row that is to be changed is held from the start, wherever its key fields stand.
        return !automatic_ && mode_ == Mode::Update ? claim() : Refusal();
    });
    if (shown && mode_ == Mode::Delete) {
        runDelete();
        return false;
    }
    return shown && (mode_ == Mode::Display || begin());
}

void Form::runModal()
{
    setModal(true);
    goTo(0);
    show(); // the row stands behind what may have to be said about it
    if (start())
        exec();
    hide();
}

// The cursor goes to the first field that takes input. When one before it is refused, nobody can mend
// that: the form closes.
bool Form::begin()
{
    const std::size_t first = inputs_->editableFrom(0);
    const bool accepted = pass(0, first);
    accepted ? goTo(first) : reject();
    return accepted;
}

// The cursor and the checks on its way

void Form::goTo(std::size_t field)
{
    field = inputs_->editableFrom(field);
    if (field == inputs_->size())
        return;
    current_ = field;
    if (inputs_->field(field).use == FormField::Key)
        release();
    input(field).widget()->setFocus(Qt::TabFocusReason);
    if (auto *entry = dynamic_cast<Entry *>(&input(field)))
        entry->selectWhole(); // also when the cursor never left
}

Refusal Form::checkField(std::size_t field)
{
    if (Refusal why = inputs_->refusal(field))
        return why;
    const auto &own = inputs_->field(field).check;
    if (Refusal why = own ? own(*this) : Refusal())
        return why;
    if (const auto &warning = inputs_->field(field).warning)
        if (const Refusal news = inputs_->untold(field, warning(*this)))
            tell(this, *news);
    return {};
}

// Goes on until a field is refused. The key counts as a part of its last field.
Refusal Form::checkFields(std::size_t &field, std::size_t to)
{
    const std::size_t keyEnd = inputs_->keyEnd();
    for (; field < std::min(to, keyEnd); ++field)
        if (Refusal why = checkField(field))
            return why;
    if (Refusal why = to >= keyEnd ? claim() : Refusal()) {
        field = std::max<std::size_t>(keyEnd, 1) - 1;
        return why;
    }
    for (; field < to; ++field)
        if (Refusal why = checkField(field))
            return why;
    return {};
}

// Checks the fields from one up to another. The cursor goes back to the first that is refused, or to
// the nearest before it that takes input.
bool Form::pass(std::size_t from, std::size_t to)
{
    std::size_t field = from;
    const bool passed = attempt([&] { return checkFields(field, to); });
    if (!passed) {
        while (field > 0 && !inputs_->editable(field))
            --field;
        goTo(field);
    }
    return passed;
}

void Form::enter(QWidget *from)
{
    const std::optional<std::size_t> field = inputs_->placeOf(from);
    const std::size_t next = field ? inputs_->editableFrom(*field + 1) : inputs_->size();
    if (next == inputs_->size())
        confirm();
    else if (pass(*field, next))
        goTo(next);
}

bool Form::tab(QWidget *from, bool forward)
{
    if (!forward || !inputs_->placeOf(from) || mode_ == Mode::Display)
        return false;
    enter(from);
    return true;
}

// A click or Shift+Tab moves the cursor as well.
bool Form::eventFilter(QObject *watched, QEvent *event)
{
    const auto field = event->type() == QEvent::FocusIn && !busy_ ? inputs_->placeOf(watched) : std::nullopt;
    if (field && *field != current_ && inputs_->editable(*field)) {
        const std::size_t from = std::exchange(current_, *field);
        if (inputs_->field(*field).use == FormField::Key)
            release();
        if (*field > from) // once the toolkit is done with the move
            QTimer::singleShot(0, this, [this, from, to = *field] { pass(from, to); });
    }
    return Window::eventFilter(watched, event);
}

void Form::chooseField()
{
    const std::optional<std::size_t> field = inputs_->placeOf(focusWidget());
    if (field && inputs_->editable(*field) && inputs_->field(*field).pick) {
        inputs_->field(*field).pick(*this);
        inputs_->deriveAll();
        if (auto *entry = dynamic_cast<Entry *>(&input(*field)))
            entry->selectWhole(); // another choice may be typed over this one
    } else {
        Window::chooseField();
    }
}

// Claiming the row

bool Form::mayDropChanges()
{
    return !inputs_->changed() || ask(this, dropChanges);
}

// Whether the stored row on screen has this key.
bool Form::isShown(const AnyRow &row) const
{
    return inputs_->row().number() != 0 && sameKey(row, inputs_->row());
}

// A claim is worth no more than its hold. Without one it falls when somebody else has changed what would be
// overwritten.
bool Form::claimStands(const AnyRow &keyed)
{
    if (!claim_ || claim_->key != keyOf(keyed).bytes())
        return false;
    if (claim_->lock)
        return claim_->lock->stands();
    const std::optional<AnyRow> now = tables().again(inputs_->row());
    return !now || !inputs_->wouldOverwrite(*now);
}

Refusal Form::claim()
{
    // A row that the opener asked to change is that one, even while a part of its key is being corrected.
    const bool given = !automatic_ && mode_ == Mode::Update;
    const AnyRow keyed = given ? inputs_->row() : typedRow();
    if (keyComesLast() || claimStands(keyed))
        return {};
    release();
    Claim made{keyOf(keyed).bytes(), {}};
    const std::optional<AnyRow> found = given ? keyed : tables().rows(keyOf(keyed)).first();
    Refusal why = found ? takeStored(*found, made.lock) : takeNew(keyed);
    if (!why && description_.keyAccepted)
        why = description_.keyAccepted(*this);
    if (why)
        release();
    else
        claim_ = std::move(made);
    return why;
}

Refusal Form::takeStored(AnyRow found, std::optional<RowLock> &lock)
{
    if (Refusal why = holdRow(tables(), found, lock))
        return why;
    if (description_.shared)
        lock.reset();
    if (!withinReach(found))
        return "No es posible acceder al registro";
    if (!automatic_ && mode_ == Mode::Insert) {
        if (keyGiven()) // else what was typed waits for another key
            showRow(found, Mode::Insert);
        return rowExists;
    }
    if (!isShown(found) || !inputs_->changed() || inputs_->wouldOverwrite(found))
        return replaceShown(found, Mode::Update);
    inputs_->showUnderChanges(found);
    return {};
}

Refusal Form::takeNew(const AnyRow &typed)
{
    if (inputs_->row().number() == 0) { // what was typed so far belongs to the new key
        inputs_->showUnderChanges(typed);
        setMode(Mode::Insert);
        rowShown();
        return {};
    }
    if (!isShown(typed))
        return replaceShown(newRow(typed), Mode::Insert);
    AnyRow anew(*description_.table); // another user has deleted it; confirming again stores it anew
    anew.takeLike(typed);
    inputs_->showUnderChanges(anew);
    setMode(Mode::Insert);
    return rowGone;
}

// A user who keeps his changes stays on their row, with its own key again.
Refusal Form::replaceShown(const AnyRow &row, Mode mode)
{
    if (!mayDropChanges()) {
        inputs_->showUnderChanges(AnyRow(inputs_->row()));
        return refusedSilently;
    }
    showRow(row, mode);
    return {};
}

void Form::release()
{
    claim_.reset();
    if (description_.keyReleased)
        description_.keyReleased();
}

// The opener's values for a new row, under the key of another one.
AnyRow Form::newRow(const AnyRow &key) const
{
    AnyRow row(*description_.table);
    row.takeLike(start_);
    for (const KeyPart &part : row.table().tags[0].parts)
        setValue(row, part.field, valueOf(key, part.field));
    return row;
}

// Storing and deleting

void Form::confirm()
{
    if (mode_ == Mode::Display)
        return;
    const bool typed = inputs_->changed();
    if (!pass(0, inputs_->size()))
        return;
    if (typed && !inputs_->changed()) // another user's row has taken the place of what was typed
        return goTo(inputs_->keyEnd());
    store();
}

void Form::store()
{
    const Mode mode = mode_;
    AnyRow row = typedRow();
    const bool stored = attempt([&]() -> Refusal {
        if (Refusal why = description_.beforeStore ? description_.beforeStore(*this, row) : Refusal())
            return why;
        RowBefore before(tables(), row);
        if (Refusal why = storeRow(tables(), row)) {
            // Another user was faster. What was typed stays, and the next try begins with the check of its key, which
            // asks before it shows his row: nobody writes over what he hasn't seen.
            release();
            return why;
        }
        follow(before, row, mode);
        claim_ = Claim{keyOf(row).bytes(), description_.shared ? std::nullopt : tables().tryLock(row)};
        return {};
    });
    if (stored)
        rowStored(row, mode);
}

void Form::follow(RowBefore &before, const AnyRow &row, Mode mode)
{
    if (!description_.afterStore)
        return;
    try {
        before.follow(row, [&] { description_.afterStore(*this, row, mode); });
    } catch (...) {
        if (description_.restored)
            description_.restored(*this, row);
        release(); // the row may stand elsewhere now
        say("No se grabó ningún cambio");
        throw;
    }
}

void Form::rowStored(const AnyRow &row, Mode mode)
{
    release();
    const bool another = mode == Mode::Insert && !keyGiven(); // may be typed now
    if (!automatic_ && !another)
        return accept();
    work([&] { another ? showRow(start_, Mode::Insert) : showRow(row, Mode::Update); }, false);
    begin();
}

// Where another key was typed, its row is shown first: what is deleted is what the user reads.
void Form::remove()
{
    if (inputs_->keyChanged() && !pass(0, inputs_->keyEnd()))
        return;
    if (mode_ == Mode::Update && automatic_ && description_.mayDelete)
        return runDelete();
    if (mode_ != Mode::Display)
        begin();
}

QString Form::deleteQuestion()
{
    const QString more = description_.deletesToo ? description_.deletesToo(tables(), inputs_->row()) : QString();
    return more.isEmpty() ? reallyDelete : reallyDelete + ("\n" + more);
}

void Form::deleteRow(AnyRow &row)
{
    if (description_.beforeDelete)
        description_.beforeDelete(*this, row);
    RowBefore before(tables(), row);
    tables().remove(row);
    follow(before, row, Mode::Delete);
}

void Form::runDelete()
{
    AnyRow row = inputs_->row();
    std::optional<RowLock> lock;
    setMode(Mode::Delete);
    const bool deleted = attempt([&]() -> Refusal {
        if (Refusal why = holdRow(tables(), row, lock))
            return why;
        if (Refusal why = inputs_->wouldOverwrite(row) ? replaceShown(row, Mode::Delete) : Refusal())
            return why;
        inputs_->showUnderChanges(row); // which stay when he answers "No"
        if (Refusal why = refusalOf(description_.inUse ? description_.inUse(tables(), row) : ""))
            return why;
        if (!ask(this, deleteQuestion()))
            return refusedSilently;
        deleteRow(row);
        return {};
    });
    if (!automatic_)
        return;
    setMode(Mode::Update);
    if (!deleted)
        return;
    release();
    attempt([&] {
        const std::optional<AnyRow> next = firstOf(allRows().beyond(row));
        showRow(next.value_or(blankRow()), next ? Mode::Update : Mode::Insert);
        return Refusal();
    });
    begin();
}

// Moving between rows

// A form that was opened for one row has nowhere to go. An automatic one reads its row again.
bool Form::mayMove()
{
    if (!automatic_ && oneRow())
        return false;
    goTo(0);
    return mayDropChanges();
}

bool Form::withinReach(const AnyRow &row) const
{
    return std::ranges::all_of(description_.fixedFields,
                               [&](const AnyField &field) { return valueOf(row, field) == valueOf(start_, field); });
}

// A new row that has of its key only what is fixed.
AnyRow Form::blankRow() const
{
    AnyRow row = newRow(start_);
    for (const KeyPart &part : row.table().tags[0].parts.subspan(std::size_t(description_.fixedParts)))
        if (std::ranges::count(description_.fixedFields, int(part.field), &AnyField::index) == 0)
            setValue(row, part.field, {});
    return row;
}

AnyRows Form::allRows()
{
    return tables().rows(keyOf(start_, description_.fixedParts));
}

std::optional<AnyRow> Form::firstOf(const AnyRows &rows, const AnyRow *except) const
{
    for (const AnyRow &row : rows)
        if (withinReach(row) && (except == nullptr || !sameKey(row, *except)))
            return row;
    return {};
}

// Shows the first of these rows; where there is none, the form stays as it is.
void Form::moveTo(const AnyRows &rows, const AnyRow *except)
{
    attempt([&] {
        if (const std::optional<AnyRow> row = firstOf(rows, except)) {
            if (!isShown(*row) || !keyGiven())
                release();
            const Mode mode = automatic_ ? Mode::Update : mode_;
            showRow(mode == Mode::Insert ? newRow(*row) : *row, mode);
        }
        return Refusal();
    });
}

// To the row that follows the shown one, in the direction of these rows.
void Form::step(const AnyRows &rows)
{
    const AnyRow shown = inputs_->row().number() != 0 ? inputs_->row() : typedRow();
    if (mayMove())
        moveTo(rows.from(keyOf(shown)), &shown);
}

void Form::first()
{
    if (mayMove())
        moveTo(allRows());
}

void Form::last()
{
    if (mayMove())
        moveTo(allRows().backward());
}

void Form::next()
{
    pastLastRow() ? goTo(0) : step(allRows());
}

void Form::previous()
{
    pastLastRow() ? last() : step(allRows().backward());
}

void Form::choose()
{
    if (!description_.choose)
        return goTo(0);
    const std::optional<AnyRow> chosen = mayMove() ? description_.choose(*this) : std::nullopt;
    if (!chosen)
        return;
    for (const AnyField &field : description_.fixedFields)
        setValue(start_, field, valueOf(*chosen, field));
    moveTo(allRows().from(keyOf(*chosen)));
    if (mode_ != Mode::Display)
        begin();
}
