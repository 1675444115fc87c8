#include "screen/form.h"

#include "screen/messages.h"

#include <QEvent>
#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QTimer>
#include <QVBoxLayout>
#include <algorithm>
#include <span>
#include <utility>

namespace {

constexpr char held[] = "Registro  reservado por otro";
constexpr char exists[] = "Ya existe el registro";
constexpr char gone[] = "No se encontro el registro";

KeyStart keyOf(const AnyRow &row, int parts)
{
    return KeyStart(AnyTag{&row.table(), 0}).addFrom(row, parts);
}

KeyStart keyOf(const AnyRow &row)
{
    return keyOf(row, int(row.table().tags[0].parts.size()));
}

} // namespace

Mode modeNamed(const std::string &name)
{
    return name == "INS" ? Mode::Insert : name == "UPD" ? Mode::Update : name == "DLT" ? Mode::Delete : Mode::Display;
}

Form::Form(Window &opener, const FormDescription &description, const AnyRow &start, std::optional<Mode> mode)
    : Window(Kind::Form, opener.tables(), &opener), description_(description), start_(start), row_(start),
      mode_(mode.value_or(Mode::Insert)), automatic_(!mode)
{
    build();
}

Form::Form(const std::filesystem::path &folder, QWidget *parent, const FormDescription &description)
    : Window(Kind::Form, folder, parent), description_(description), start_(*description.table), row_(start_),
      automatic_(true)
{
    build();
    start();
}

void Form::build()
{
    setTopic(description_.title, description_.help);
    if (description_.navigation) {
        auto *row = new QHBoxLayout;
        addNavigation(row);
        body()->addLayout(row);
    }
    auto *grid = new QGridLayout;
    grid->setHorizontalSpacing(12);
    grid->setVerticalSpacing(8);
    grid->setColumnStretch(1, 1);
    for (FormField &field : description_.fields)
        addField(field, *grid);
    grid->setRowStretch(grid->rowCount(), 1); // more room stays below the fields
    body()->addLayout(grid);
    addButton("&Confirmar", [this] { confirm(); })->setEnabled(mode_ != Mode::Display);
    if (description_.mayDelete && automatic_)
        addButton("E&liminar", [this] { remove(); });
    addButton("C&errar", [this] { reject(); });
    addButton("Ayuda", [this] { showHelp(); });
}

void Form::addField(FormField &field, QGridLayout &grid)
{
    if (field.field && field.picture.choices.empty() && !field.picture.mark) {
        field.picture = Picture::of(field.field);
        field.picture.capitals = field.capitals;
    }
    Input *input = makeInput(field.picture, this);
    inputs_.push_back(input);
    input->setEditable(editable(inputs_.size() - 1));
    input->widget()->installEventFilter(this);
    if (auto *entry = dynamic_cast<Entry *>(input))
        connect(entry, &QLineEdit::textEdited, this, [this] { deriveAll(); });
    QHBoxLayout *line = nullptr;
    if (field.beside) {
        line = static_cast<QHBoxLayout *>(grid.itemAtPosition(grid.rowCount() - 1, 1)->layout());
    } else {
        line = new QHBoxLayout;
        line->setSpacing(8);
        grid.addLayout(line, grid.rowCount(), 1, Qt::AlignLeft);
    }
    if (!field.label.isEmpty()) {
        auto *label = new QLabel(field.label.trimmed(), this);
        label->setBuddy(input->widget());
        field.beside ? line->addWidget(label) : grid.addWidget(label, grid.rowCount() - 1, 0);
    }
    line->addWidget(input->widget());
}

bool Form::takesInput() const
{
    for (std::size_t i = 0; i < inputs_.size(); ++i)
        if (editable(i))
            return true;
    return false;
}

// Whether the opener gave the key, so that there is but one row to work on.
bool Form::keyGiven() const
{
    return std::ranges::any_of(description_.fields, &FormField::closed);
}

bool Form::editable(std::size_t field) const
{
    const FormField &is = description_.fields[field];
    // A row that the opener asked to change keeps its key.
    const bool given = is.closed || (is.use == FormField::Key && !automatic_ && mode_ != Mode::Insert);
    return is.use != FormField::Shown && !given && mode_ != Mode::Display;
}

bool Form::start()
{
    bool stays = true;
    Refusal why;
    const bool done = work([&] {
        const std::optional<AnyRow> row = allowed().from(keyOf(start_)).first();
        const bool exact = row && keyOf(*row).bytes() == keyOf(start_).bytes();
        if (automatic_ ? row.has_value() : exact)
            showRow(*row, automatic_ ? Mode::Update : mode_);
        else
            showRow(start_, automatic_ ? Mode::Insert : mode_);
        if (!automatic_ && mode_ == Mode::Update)
            why = acceptKey();
    });
    if (why) {
        tell(this, *why);
        return false;
    }
    if (mode_ == Mode::Delete) {
        runDelete();
        return false;
    }
    if (mode_ != Mode::Display) {
        // The keys that take no input are checked on the way to the first field that does.
        std::size_t to = 0;
        while (to < inputs_.size() && !editable(to))
            ++to;
        stays = done && pass(0, to);
        if (stays)
            goTo(to);
    }
    return stays;
}

void Form::runModal()
{
    if (start())
        exec();
}

AnyRow Form::typedRow() const
{
    AnyRow row = row_;
    for (std::size_t i = 0; i < inputs_.size(); ++i)
        if (const FormField &field = description_.fields[i];
            field.field && (field.use != FormField::Shown || field.shown) && !field.closed)
            setValue(row, field.field.index, inputs_[i]->value());
    return row;
}

bool Form::changed() const
{
    for (std::size_t i = 0; i < inputs_.size(); ++i)
        if (description_.fields[i].use == FormField::Typed && inputs_[i]->value() != loaded_[i])
            return true;
    return false;
}

void Form::setMode(Mode mode)
{
    mode_ = mode;
    showMode(mode == Mode::Insert   ? "Insertar"
             : mode == Mode::Update ? "Modificar"
             : mode == Mode::Delete ? "Eliminar"
                                    : "DSP");
}

void Form::showRow(const AnyRow &row, Mode mode)
{
    row_ = row;
    loaded_.clear();
    for (std::size_t i = 0; i < inputs_.size(); ++i) {
        if (const AnyField &field = description_.fields[i].field)
            inputs_[i]->setValue(valueOf(row, field.index));
        loaded_.push_back(inputs_[i]->value());
    }
    for (std::size_t i = 0; i < inputs_.size(); ++i)
        findNamed(i);
    deriveAll();
    setMode(mode);
    if (auto *entry = dynamic_cast<Entry *>(focusWidget()))
        entry->selectAll();
    rowShown();
}

// Shows the row that a value names, and says whether it is missing.
Refusal Form::findNamed(std::size_t field)
{
    const std::optional<Named> &names = description_.fields[field].names;
    if (!names)
        return {};
    const AnyRow typed = typedRow();
    const std::vector<AnyField> key = names->key.empty() ? std::vector{description_.fields[field].field} : names->key;
    const std::optional<AnyRow> found = rowNamed(tables(), names->tag, typed, key);
    for (const auto &[place, shown] : names->shown) {
        inputs_[place]->setValue(found ? valueOf(*found, shown.index) : QString());
        if (place < loaded_.size())
            loaded_[place] = inputs_[place]->value();
    }
    const bool none = names->optional && typed.empty(description_.fields[field].field.index);
    return found || none ? Refusal() : Refusal(QString("No existe %1.").arg(names->table));
}

// Shows a value that follows from the others, and refuses it when it has no room in its field.
Refusal Form::derive(std::size_t field)
{
    const FormField &is = description_.fields[field];
    if (!is.shown)
        return {};
    const QString value = is.shown(tables(), typedRow());
    const bool fits = value.size() <= is.picture.width;
    inputs_[field]->setValue(fits ? value : QString());
    return fits ? Refusal() : Refusal(is.label.trimmed() + " no cabe en el campo");
}

void Form::deriveAll()
{
    try {
        for (std::size_t i = 0; i < inputs_.size(); ++i)
            derive(i);
    } catch (const std::exception &) {
        // The user is told when he confirms.
    }
}

Refusal Form::refusal(std::size_t field)
{
    const FormField &is = description_.fields[field];
    if (const QString problem = editable(field) ? inputs_[field]->problem() : QString(); !problem.isEmpty())
        return problem;
    if (Refusal why = findNamed(field))
        return why;
    if (Refusal why = derive(field))
        return why;
    if (Refusal why = is.check ? is.check(*this) : Refusal())
        return why;
    const std::span<const FormField> behind = std::span(description_.fields).subspan(field + 1);
    if (is.use != FormField::Key || std::ranges::count(behind, FormField::Key, &FormField::use) > 0)
        return {};
    if (Refusal why = acceptKey())
        return why;
    return description_.keyAccepted ? description_.keyAccepted(*this) : Refusal();
}

// Checks the fields that the cursor passes. At the first that is refused it stays, or where no
// field before takes input the form closes.
bool Form::pass(std::size_t from, std::size_t to)
{
    Refusal why;
    std::size_t field = from;
    checking_ = true;
    const bool done = work([&] {
        for (; field < to && !why; ++field)
            why = refusal(field);
    });
    checking_ = false;
    if (done && !why)
        return true;
    if (why && !why->isEmpty())
        tell(this, *why);
    while (field > 0 && !editable(field - 1))
        --field;
    if (field == 0)
        QDialog::reject();
    else
        goTo(field - 1);
    return false;
}

bool Form::mayDropChanges()
{
    return !changed() || ask(this, "Descarta modificaciones (S/N)");
}

// Finds out what the typed key means: a row to change, which is then held, or a new one. An empty
// refusal keeps the user where he is without a word.
Refusal Form::acceptKey()
{
    const AnyRow typed = !automatic_ && mode_ == Mode::Update ? row_ : typedRow();
    const std::string key = keyOf(typed).bytes();
    if (key == acceptedKey_)
        return {};
    const std::optional<AnyRow> found = tables().rows(keyOf(typed)).first();
    if (!found) {
        if (!automatic_ && mode_ != Mode::Insert)
            return gone;
        lock_.reset();
        if (row_.number() == 0) {
            setMode(Mode::Insert); // what was typed so far belongs to the new key
        } else if (mode_ != Mode::Insert) {
            if (!mayDropChanges())
                return QString();
            AnyRow fresh = start_;
            for (const FormField &field : description_.fields)
                if (field.use == FormField::Key)
                    setValue(fresh, field.field.index, valueOf(typed, field.field.index));
            showRow(fresh, Mode::Insert);
        }
        acceptedKey_ = key;
        return {};
    }
    if (!automatic_ && mode_ == Mode::Insert) {
        if (keyGiven())
            showRow(*found, Mode::Insert);
        return exists;
    }
    std::optional<RowLock> lock = tables().tryLock(*found);
    if (!lock)
        return held;
    const std::optional<AnyRow> now = tables().again(*found); // as it stands, now that nobody else can change it
    if (!now)
        return gone;
    if (now->number() != row_.number() && !mayDropChanges())
        return QString();
    if (now->number() != row_.number() || !changed())
        showRow(*now, Mode::Update);
    lock_ = std::move(lock);
    acceptedKey_ = key;
    return {};
}

void Form::confirm()
{
    if (mode_ != Mode::Display && pass(0, inputs_.size()))
        store();
}

void Form::store()
{
    AnyRow row = typedRow();
    Refusal why;
    const Mode mode = mode_;
    if (!work(
            [&] {
                why = description_.beforeStore ? description_.beforeStore(*this, row) : Refusal();
                if (why)
                    return;
                const Outcome outcome = mode == Mode::Insert ? tables().insert(row) : tables().save(row);
                why = outcome == Outcome::Exists ? Refusal(exists)
                      : outcome == Outcome::Gone ? Refusal(gone)
                                                 : Refusal();
                if (!why && description_.afterStore)
                    description_.afterStore(*this, row, mode);
            },
            false))
        return;
    acceptedKey_.clear();
    lock_.reset();
    if (why) { // what was typed stays; the key is checked again before the next try
        if (automatic_)
            setMode(Mode::Update);
        tell(this, *why);
        return;
    }
    if (!automatic_ && (mode != Mode::Insert || keyGiven())) {
        accept();
        return;
    }
    showRow(mode == Mode::Insert ? start_ : row, mode);
    rowStored();
}

void Form::remove()
{
    if (mode_ == Mode::Update && automatic_ && description_.mayDelete)
        runDelete();
    else if (mode_ != Mode::Display)
        goTo(0);
}

// Why a row can't be deleted; holds it when it can.
Refusal Form::deletable(AnyRow &row)
{
    const std::optional<AnyRow> now = row.number() != 0 ? tables().again(row) : std::nullopt;
    if (!now)
        return gone;
    row = *now;
    lock_ = tables().tryLock(row);
    if (!lock_)
        return held;
    const std::string use = description_.inUse ? description_.inUse(tables(), row) : "";
    return use.empty() ? Refusal() : Refusal(fromText(use));
}

void Form::runDelete()
{
    AnyRow row = row_;
    Refusal why;
    setMode(Mode::Delete);
    bool done = work([&] { why = deletable(row); });
    if (done && !why) {
        done = ask(this, deleteQuestion()) && work([&] {
                   why = deleteLines();
                   if (why)
                       return;
                   tables().remove(row);
                   if (description_.afterStore)
                       description_.afterStore(*this, row, Mode::Delete);
               });
    }
    if (why)
        tell(this, *why);
    lock_.reset();
    acceptedKey_.clear();
    if (!automatic_)
        return;
    if (!done || why) {
        setMode(Mode::Update);
        return;
    }
    work([&] {
        const std::optional<AnyRow> next = allowed().beyond(row).first();
        next ? showRow(*next, Mode::Update) : showRow(start_, Mode::Insert);
    });
    goTo(0);
}

AnyRows Form::allowed()
{
    return tables().rows(keyOf(start_, description_.fixedParts));
}

void Form::moveTo(const AnyRows &rows)
{
    if (!mayDropChanges())
        return;
    work([&] {
        if (const std::optional<AnyRow> row = rows.first()) {
            lock_.reset();
            acceptedKey_.clear();
            showRow(*row, automatic_ ? Mode::Update : mode_);
        }
    });
}

void Form::first()
{
    moveTo(allowed());
}

void Form::last()
{
    moveTo(allowed().backward());
}

void Form::next()
{
    moveTo(row_.number() != 0 ? allowed().beyond(row_) : allowed().from(keyOf(typedRow())));
}

void Form::previous()
{
    moveTo(row_.number() != 0 ? allowed().backward().beyond(row_) : allowed().backward().from(keyOf(typedRow())));
}

void Form::choose()
{
    if (!description_.choose || !mayDropChanges())
        return;
    const std::optional<AnyRow> chosen = description_.choose(*this);
    for (std::size_t i = 0; i < inputs_.size(); ++i) // the answer was to drop them
        inputs_[i]->setValue(loaded_[i]);
    moveTo(chosen ? allowed().from(keyOf(*chosen)) : allowed());
    goTo(0);
}

void Form::chooseField()
{
    const auto field = fieldOf(focusWidget());
    if (field && editable(*field) && description_.fields[*field].pick)
        description_.fields[*field].pick(*this);
    deriveAll();
}

Input &Form::input(const AnyField &field)
{
    return *inputs_[std::size_t(std::ranges::find(description_.fields, field, &FormField::field) -
                                description_.fields.begin())];
}

std::optional<std::size_t> Form::fieldOf(const QObject *widget) const
{
    for (std::size_t i = 0; i < inputs_.size(); ++i)
        if (inputs_[i]->widget() == widget)
            return i;
    return {};
}

void Form::goTo(std::size_t field)
{
    while (field < inputs_.size() && !editable(field))
        ++field;
    if (field == inputs_.size())
        return;
    current_ = field;
    inputs_[field]->widget()->setFocus(Qt::TabFocusReason);
    if (auto *entry = dynamic_cast<Entry *>(inputs_[field]))
        entry->selectAll(); // also when the cursor never left
}

// On to the next field, once those that the cursor leaves behind are accepted. Behind the last one
// the row is confirmed.
void Form::enter(QWidget *from)
{
    const auto field = fieldOf(from);
    std::size_t next = field ? *field + 1 : inputs_.size();
    while (next < inputs_.size() && !editable(next))
        ++next;
    if (next == inputs_.size())
        confirm();
    else if (pass(*field, next))
        goTo(next);
}

bool Form::focusNextPrevChild(bool next)
{
    QWidget *from = focusWidget();
    if (!next || !fieldOf(from) || mode_ == Mode::Display)
        return Window::focusNextPrevChild(next);
    enter(from);
    return true;
}

// A click may lead past fields as well.
bool Form::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::FocusIn && !checking_) {
        if (const auto field = fieldOf(watched); field && *field != current_) {
            const std::size_t from = std::exchange(current_, *field);
            if (*field > from)
                QTimer::singleShot(0, this, [this, from, to = *field] { pass(from, to); });
        }
    }
    return Window::eventFilter(watched, event);
}
