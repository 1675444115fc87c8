// The keyed lines below a form's header.
#include "screen/lines.h"

#include "screen/holding.h"
#include "screen/messages.h"
#include "screen/screenprogress.h"
#include "screen/widegrid.h"

#include <algorithm>

LineColumn figureOfLine(const QString &caption, std::function<Decimal(Tables &, const AnyRow &)> figure, int decimals)
{
    const auto shown = [figure, decimals](Tables &tables, const AnyRow &line) {
        return fromText(figure(tables, line).stored(decimals));
    };
    return {.caption = caption,
            .use = LineColumn::Shown,
            .mask = Mask::number(decimals > 2 ? 12 : 15, decimals),
            .shown = shown};
}

LineColumn::Check doubtfulYear(AnyField year, Date reportDate)
{
    return [year, last = reportDate.year()](Tables &, const AnyRow &line) {
        const int typed = line.whole(year);
        return typed > last - 50 && typed <= last ? Refusal() : QString("¿Es correcto el año %1?").arg(typed);
    };
}

KeyedLines::State KeyedLines::Line::state() const
{
    if (typedKey)
        return State::Keying;
    if (isStored())
        return held() ? State::Held : State::Stored;
    return begun ? State::New : State::Empty;
}

bool KeyedLines::Line::hasOwnKey() const
{
    return (isStored() || begun) && sameKey(typed(), row);
}

bool KeyedLines::Line::unstored() const
{
    const TableDefinition &table = row.table();
    const auto isKey = [&](int field) { return std::ranges::count(table.tags[0].parts, field, &KeyPart::field) > 0; };
    for (int field = 0; (isStored() || begun) && field < std::ssize(table.fields); ++field)
        if (!isKey(field) && valueOf(row, field) != valueOf(read, field))
            return true;
    return false;
}

KeyedLines::KeyedLines(Window &window, LinesDescription description, bool readOnly)
    : window_(window), description_(std::move(description)), readOnly_(readOnly)
{
    std::vector<EditColumn> columns;
    for (const LineColumn &column : description_.columns) {
        columns.push_back({column.caption, column.mask.over(column.field, column.capitals), column.pick});
        if (column.use == LineColumn::Key)
            keyEnd_ = int(columns.size());
    }
    grid_ = makeLinesGrid(std::move(columns), *this, window);
    grid_->setProperty("movesItself", true); // the window leaves it the keys of "Ver", whose commands are the header's
    grid_->rowChanged = [this](int) {
        if (modeChanged)
            modeChanged(mode());
    };
    QObject::connect(
        grid_->selectionModel(), &QItemSelectionModel::currentColumnChanged, grid_, [this] { followCursor(); },
        Qt::QueuedConnection);
    const auto dropDown = [this](const QModelIndex &cell) {
        if (!description_.columns[std::size_t(cell.column())].mask.choices.empty())
            guarded(grid_, [this] { grid_->chooseField(); });
    };
    QObject::connect(grid_, &QAbstractItemView::doubleClicked, grid_, dropDown, Qt::QueuedConnection);
}

AnyRow KeyedLines::newRow() const
{
    AnyRow row(*description_.table);
    row.takeLike(*header_);
    if (description_.prepare)
        description_.prepare(row);
    return row;
}

KeyedLines::Line KeyedLines::lineOf(const AnyRow &row)
{
    Line line{row, row, std::vector<QString>(description_.columns.size())};
    if (line.isStored())
        show(line);
    return line;
}

std::vector<AnyRow> KeyedLines::read()
{
    std::vector<AnyRow> rows;
    for (const AnyRow &row : window_.tables().rows(keyOf(newRow(), description_.headerParts)))
        if (!description_.belongs || description_.belongs(row))
            rows.push_back(row);
    return rows;
}

void KeyedLines::load(const AnyRow &header)
{
    header_ = header;
    std::vector<Line> lines; // the grid may draw the old ones meanwhile
    for (const AnyRow &row : read())
        lines.push_back(lineOf(row));
    if (!readOnly_)
        lines.push_back(lineOf(newRow()));
    lines_ = std::move(lines);
    grid_->reload();
}

void KeyedLines::show(Line &line)
{
    for (std::size_t i = 0; i < line.shown.size(); ++i)
        if (const Derived &shown = description_.columns[i].shown)
            line.shown[i] = shown(window_.tables(), line.row);
}

void KeyedLines::revert(Line &line)
{
    line = lineOf(line.read);
    grid_->refreshRow(int(&line - lines_.data()));
}

// Whether storing the line would undo what somebody else has changed meanwhile.
bool KeyedLines::wouldOverwrite(const Line &line, const AnyRow &now) const
{
    for (int field = 0; field < int(now.table().fields.size()); ++field)
        if (valueOf(line.row, field) != valueOf(line.read, field) && valueOf(now, field) != valueOf(line.read, field))
            return true;
    return false;
}

// The line stands for this stored row from now on. What the user has changed stays as typed, unless it would undo
// what he hasn't seen.
Refusal KeyedLines::rebase(Line &line, const AnyRow &now)
{
    if (wouldOverwrite(line, now)) {
        if (ask(&window_, dropChanges))
            line = lineOf(now);
        return refusedSilently;
    }
    AnyRow row = now;
    for (int field = 0; field < int(row.table().fields.size()); ++field)
        if (valueOf(line.row, field) != valueOf(line.read, field))
            setValue(row, field, valueOf(line.row, field));
    line.read = now;
    line.row = row;
    show(line);
    return {};
}

Mode KeyedLines::mode() const
{
    const int row = grid_->row();
    return readOnly_ ? Mode::Display : row >= 0 && lines_[std::size_t(row)].isStored() ? Mode::Update : Mode::Insert;
}

void KeyedLines::showView(const QString &name)
{
    for (int column = 0; column < std::ssize(description_.columns); ++column) {
        const QString &view = description_.columns[std::size_t(column)].view;
        grid_->setColumnHidden(column, !view.isEmpty() && view != name);
    }
    const int row = grid_->row();
    if (row < 0 || !grid_->isColumnHidden(grid_->currentIndex().column()))
        return;
    int column = nextCell(row, -1, 1);
    while (column >= 0 && description_.columns[std::size_t(column)].view != name)
        column = nextCell(row, column, 1);
    grid_->goTo(row, column);
}

void KeyedLines::comeFromHeader()
{
    grid_->goTo(keyEnd_ == 0 && !readOnly_ ? rows() - 1 : grid_->row());
}

QString KeyedLines::value(int row, int column) const
{
    const Line &line = lines_[std::size_t(row)];
    const LineColumn &is = description_.columns[std::size_t(column)];
    if (!is.field)
        return line.shown[std::size_t(column)];
    // The empty line shows nothing, not zeros.
    return line.isStored() || line.begun || !line.typed().empty(is.field) ? valueOf(line.typed(), is.field) : QString();
}

bool KeyedLines::takesInput(int row, int column) const
{
    const LineColumn &is = description_.columns[std::size_t(column)];
    const Line &line = lines_[std::size_t(row)];
    const bool awaitsKey = line.state() == State::Keying || (line.state() == State::Empty && keyEnd_ > 0);
    if (readOnly_ || is.use == LineColumn::Shown || (is.use == LineColumn::Typed && awaitsKey))
        return false;
    return !is.closed || !is.closed(line.row);
}

// The next cell of a line in this direction that the cursor stops at; -1 when there is none.
int KeyedLines::nextCell(int row, int column, int step) const
{
    for (column += step; column >= 0 && column < int(description_.columns.size()); column += step)
        if (takesInput(row, column) && !grid_->isColumnHidden(column))
            return column;
    return -1;
}

// Among the columns in view; -1 when there is none.
int KeyedLines::firstAmount() const
{
    for (int column = keyEnd_; column < std::ssize(description_.columns); ++column) {
        const LineColumn &is = description_.columns[std::size_t(column)];
        if (is.use == LineColumn::Typed && is.field.definition().decimals > 0 && !grid_->isColumnHidden(column))
            return column;
    }
    return -1;
}

// Before a stored line is changed.
Refusal KeyedLines::hold(Line &line)
{
    if (!line.isStored() || line.held())
        return {};
    AnyRow now = line.read;
    std::optional<RowLock> lock;
    if (Refusal why = holdRow(window_.tables(), now, lock))
        return why;
    if (Refusal why = description_.keyCheck ? description_.keyCheck(window_.tables(), now) : Refusal())
        return why;
    if (Refusal why = rebase(line, now))
        return why;
    line.lock = std::move(lock);
    return {};
}

Refusal KeyedLines::begin(int row, int column)
{
    Line &line = lines_[std::size_t(row)];
    refusedAt_ = -1;
    if (description_.columns[std::size_t(column)].use == LineColumn::Key) {
        line.typedKey = AnyRow(line.typed());
        return {};
    }
    if (line.state() != State::Stored)
        return {};
    const QString seen = value(row, column);
    Refusal why = hold(line);
    if (!why && value(row, column) != seen) // nobody types over what he hasn't seen
        why = "Otro usuario lo cambió: ahora es " + grid_->model()->index(row, column).data().toString();
    if (!why && (why = check(line, 0, column, false))) // a box of warning would swallow the rest of the value
        line.lock.reset();
    return why;
}

Refusal KeyedLines::put(int row, int column, const QString &value)
{
    const LineColumn &is = description_.columns[std::size_t(column)];
    Line &line = lines_[std::size_t(row)];
    if (is.use == LineColumn::Key) {
        line.typedKey = AnyRow(line.typed());
        setValue(*line.typedKey, is.field, value);
        return {};
    }
    AnyRow typed = line.row;
    setValue(typed, is.field, value);
    if (description_.derive)
        description_.derive(window_.tables(), typed);
    line.row = typed;
    line.begun = !line.isStored();
    line.warned.erase(column);
    show(line);
    return {};
}

// Asks before what was typed behind the key is lost. False when the user wants to keep it; a stored line then shows
// its own key again.
bool KeyedLines::mayDrop(Line &line)
{
    if (!line.unstored() || ask(&window_, dropChanges))
        return true;
    if (line.isStored())
        line.typedKey.reset();
    return false;
}

// Leads from the key typed in `row` to the line that it names, and says in which row that stands: the same line, where
// the key is its own, a stored one, or else a new one.
Refusal KeyedLines::findKey(int &row)
{
    Line &typedIn = lines_[std::size_t(row)];
    AnyRow key = newRow();
    for (const LineColumn &column : description_.columns)
        if (column.use == LineColumn::Key)
            setValue(key, column.field, valueOf(typedIn.typed(), column.field));
    // Another user may have stored the line since the grid was loaded, or since this one began.
    const std::optional<AnyRow> stored = window_.tables().rows(keyOf(key)).first();
    if (!typedIn.hasOwnKey() || (stored && !typedIn.isStored()))
        return stored ? goToStored(row, *stored) : beginNew(row, key);
    const Refusal why = hold(typedIn);
    if (!why)
        typedIn.typedKey.reset();
    return why;
}

Refusal KeyedLines::goToStored(int &row, const AnyRow &stored)
{
    Line &typedIn = lines_[std::size_t(row)];
    Line named = lineOf(stored);
    if (Refusal why = hold(named))
        return why;
    if (!mayDrop(typedIn))
        return refusedSilently;
    revert(typedIn);
    const auto empty = lines_.end() - 1;
    const auto place =
        std::find_if(lines_.begin(), empty, [&](const Line &line) { return sameKey(line.read, stored); });
    row = int(place - lines_.begin());
    *place = std::move(named);
    if (lines_.back().isStored())
        lines_.push_back(lineOf(newRow()));
    return {};
}

// It takes along what was typed in another new line.
Refusal KeyedLines::beginNew(int &row, const AnyRow &key)
{
    Line &typedIn = lines_[std::size_t(row)];
    if (Refusal why = description_.keyCheck ? description_.keyCheck(window_.tables(), key) : Refusal())
        return why;
    if (typedIn.isStored() && !mayDrop(typedIn))
        return refusedSilently;
    Line named = lineOf(newRow());
    named.row = key;
    named.begun = true;
    named.warned = typedIn.warned;
    for (const LineColumn &column : description_.columns)
        if (typedIn.begun && column.use == LineColumn::Typed && !(column.closed && column.closed(key)))
            setValue(named.row, column.field, valueOf(typedIn.row, column.field));
    if (description_.derive)
        description_.derive(window_.tables(), named.row);
    show(named);
    revert(typedIn);
    row = rows() - 1;
    lines_.back() = std::move(named);
    return {};
}

// Checks a key that was typed. The cursor then stands behind the key of the line that it names, or
// stays on the key.
bool KeyedLines::passKey()
{
    int row = grid_->row();
    const bool found = goesThrough(window_, [&] {
        const Refusal why = check(current(), 0, keyEnd_);
        return why ? why : findKey(row);
    });
    grid_->reload();
    const int behind = found ? nextCell(row, keyEnd_ - 1, 1) : -1;
    grid_->goTo(row, behind >= 0 ? behind : toMend(keyEnd_ - 1));
    return found;
}

// An arrow key or a click leads past a typed key as well.
void KeyedLines::followCursor()
{
    const bool behindKey = grid_->currentIndex().column() >= keyEnd_;
    if (behindKey && current().state() == State::Keying && !ScreenProgress::instance().running())
        passKey();
}

Refusal KeyedLines::check(Line &line, int from, int to, bool warns)
{
    refusedAt_ = -1;
    if (line.state() == State::Empty || line.state() == State::Stored)
        return {};
    for (int column = from; column < to; ++column) {
        const LineColumn &is = description_.columns[std::size_t(column)];
        if (Refusal why = is.check ? is.check(window_.tables(), line.typed()) : Refusal()) {
            refusedAt_ = column;
            if (grid_->isColumnHidden(column) && viewNeeded)
                viewNeeded(is.view);
            return why;
        }
        const Refusal warning = warns && is.warning ? is.warning(window_.tables(), line.typed()) : Refusal();
        if (warns && !warning)
            line.warned.erase(column);
        else if (warning && line.warned.insert(column).second)
            tell(&window_, *warning);
    }
    return {};
}

// Every command begins with the value that is being typed. False when it can't go on.
bool KeyedLines::takeValue()
{
    return grid_->row() >= 0 && !readOnly_ && grid_->finish();
}

// Whether the untouched line has a key that may be stored.
bool KeyedLines::blankKeyFits()
{
    const AnyRow blank = newRow();
    const auto refuses = [&](const LineColumn &column) {
        return column.use == LineColumn::Key && column.check && column.check(window_.tables(), blank);
    };
    bool fits = false;
    window_.work(
        [&] {
            fits = keyEnd_ > 0 && std::ranges::none_of(description_.columns, refuses) &&
                   !(description_.keyCheck && description_.keyCheck(window_.tables(), blank));
        },
        false);
    return fits;
}

bool KeyedLines::tab(bool forward)
{
    if (!takeValue())
        return grid_->row() >= 0 && !readOnly_;
    const int row = grid_->row(), column = grid_->currentIndex().column();
    const int next = nextCell(row, column, forward ? 1 : -1);
    if (!forward) {
        if (next >= 0)
            grid_->goTo(row, next);
        else if (row > 0)
            grid_->goTo(row - 1, nextCell(row - 1, int(description_.columns.size()), -1));
        return next >= 0 || row > 0;
    }
    if (next >= 0) {
        const bool passed = goesThrough(window_, [&] { return check(current(), column, next); });
        grid_->goTo(row, passed ? next : toMend(column));
    } else if (current().state() == State::Empty && blankKeyFits()) {
        current().typedKey = newRow();
        passKey();
    } else if (current().state() != State::Keying || (passKey() && nextCell(grid_->row(), keyEnd_ - 1, 1) < 0)) {
        complete(1); // no cell follows, nor did the key open any
    }
    return true;
}

void KeyedLines::enter()
{
    if (!takeValue())
        return;
    const State state = current().state();
    const bool beforeAmounts = grid_->currentIndex().column() < std::max(keyEnd_, firstAmount());
    const bool goesOn = state == State::New || keyEnd_ == 0; // a key of its own would be typed over next
    if (state == State::Keying || (goesOn && state != State::Empty && beforeAmounts) ||
        (state == State::Empty && blankKeyFits()))
        tab(true);
    else
        complete(0);
}

void KeyedLines::confirm()
{
    if (!takeValue())
        return;
    const bool toOtherLine = current().state() == State::Keying && !current().hasOwnKey();
    const bool overStored = toOtherLine && current().isStored();
    if (current().state() == State::Keying && !passKey())
        return;
    if (overStored && current().state() == State::New && nextCell(grid_->row(), keyEnd_ - 1, 1) >= 0)
        return window_.say("Renglón nuevo: el anterior queda como estaba"); // a key can't be corrected
    if (!toOtherLine || current().state() == State::New) // a key that leads to a stored line only goes there
        complete(0);
}

// Stores the line. The cursor goes so many lines on, and from a new one always to the empty line.
void KeyedLines::complete(int step)
{
    window_.say("");
    const int row = grid_->row();
    if (current().state() == State::New && !current().changed()) // a blank key was passed, and nothing typed
        revert(current());
    if (current().state() == State::Empty)
        return grid_->goTo(row);
    const int next = row + (current().state() == State::New ? 1 : step);
    const bool done = goesThrough(window_, [this] { return store(current()); });
    grid_->reload();
    if (done)
        grid_->goTo(next);
    else
        grid_->goTo(row, toMend(grid_->currentIndex().column()));
    if (modeChanged)
        modeChanged(mode());
}

Refusal KeyedLines::leave(int row)
{
    Line &line = lines_[std::size_t(row)];
    if (!line.isStored() || !line.hasOwnKey())
        return mayDrop(line) ? (revert(line), Refusal()) : refusedSilently;
    line.typedKey.reset();
    return store(line);
}

Refusal KeyedLines::store(Line &line)
{
    refusedAt_ = -1;
    Tables &tables = window_.tables();
    const Mode mode = line.isStored() ? Mode::Update : Mode::Insert;
    if (mode == Mode::Update && !line.changed()) {
        line.lock.reset();
        return {};
    }
    if (Refusal why = hold(line))
        return why;
    if (Refusal why = check(line, 0, int(description_.columns.size())))
        return why;
    AnyRow row = line.row;
    if (Refusal why = description_.beforeStore ? description_.beforeStore(tables, row) : Refusal())
        return why;

    RowBefore before(tables, row);
    const Refusal why = storeRow(tables, row);
    if (!why && description_.afterStore)
        before.follow(row, [&] { description_.afterStore(row, mode); });
    if (!why)
        line = lineOf(row);
    else if (mode == Mode::Insert && keyEnd_ > 0) { // another user was faster: the key is checked again
        line.typedKey = AnyRow(line.row);
        refusedAt_ = keyEnd_ - 1;
    }
    if (lines_.back().isStored())
        lines_.push_back(lineOf(newRow()));
    if (!why && stored)
        stored();
    return why;
}

void KeyedLines::remove()
{
    if (!grid_->finish())
        grid_->drop();
    const bool otherKey = grid_->row() >= 0 && current().typedKey && !current().hasOwnKey();
    if (mode() != Mode::Update || (otherKey && (!passKey() || mode() != Mode::Update))) // the line that it names
        return;
    const int row = grid_->row();
    if (modeChanged)
        modeChanged(Mode::Delete);
    goesThrough(window_, [&]() -> Refusal {
        AnyRow now = current().read;
        std::optional<RowLock> lock;
        if (Refusal why = holdRow(window_.tables(), now, lock))
            return why;
        const Refusal unseen = rebase(current(), now); // what was typed stays when he answers "No"
        grid_->refreshRow(row);
        if (unseen)
            return unseen;
        const bool closed = std::ranges::any_of(
            description_.columns, [&](const LineColumn &column) { return column.closed && column.closed(now); });
        if (!ask(&window_, closed ? QString(reallyDelete) + "\nSus importes no se pueden volver a escribir."
                                  : QString(reallyDelete)))
            return refusedSilently;
        if (Refusal why = description_.beforeDelete ? description_.beforeDelete(window_.tables(), now) : Refusal())
            return why;
        RowBefore before(window_.tables(), now);
        window_.tables().remove(now);
        if (description_.afterStore)
            before.follow(now, [&] { description_.afterStore(now, Mode::Delete); });
        lines_.erase(lines_.begin() + row);
        grid_->reload();
        if (stored)
            stored();
        return {};
    });
    grid_->goTo(std::clamp(row, 0, std::max(0, rows() - 2))); // on a stored line, while there is one
    if (modeChanged)
        modeChanged(mode());
}

bool KeyedLines::abandon()
{
    if (!grid_->finish()) // a figure that is refused is mended first
        return false;
    if (grid_->row() < 0)
        return true;
    if (current().unstored() && !ask(&window_, dropChanges))
        return false;
    window_.work([this] { revert(current()); }, false);
    return true;
}
