#include "screen/lines.h"

#include "screen/messages.h"

#include <algorithm>

namespace {

constexpr char held[] = "Registro  reservado por otro";
constexpr char exists[] = "Ya existe el registro";
constexpr char gone[] = "No se encontro el registro";

} // namespace

KeyedLines::KeyedLines(Window &window, LinesDescription description)
    : window_(window), description_(std::move(description))
{
}

std::vector<EditColumn> KeyedLines::columns() const
{
    std::vector<EditColumn> columns;
    for (const LineColumn &column : description_.columns) {
        Picture picture = column.field ? Picture::of(column.field) : column.picture;
        picture.capitals = column.capitals;
        columns.push_back({column.caption, picture, column.pick});
    }
    return columns;
}

void KeyedLines::load(const AnyRow &header, int headerParts)
{
    header_ = header;
    headerParts_ = headerParts;
    lines_.clear();
    const KeyStart start = KeyStart(AnyTag{description_.table, 0}).addFrom(newLine().row, headerParts);
    for (const AnyRow &row : window_.tables().rows(start)) {
        lines_.push_back({row, true});
        show(lines_.back());
    }
    if (!description_.readOnly)
        lines_.push_back(newLine());
    if (grid_ != nullptr)
        grid_->reload();
}

KeyedLines::Line KeyedLines::newLine() const
{
    AnyRow row(*description_.table);
    row.takeLike(*header_);
    return {row, false, std::vector<QString>(description_.columns.size())};
}

void KeyedLines::show(Line &line)
{
    line.shown.assign(description_.columns.size(), {});
    for (std::size_t i = 0; i < description_.columns.size(); ++i)
        if (description_.columns[i].shown)
            line.shown[i] = description_.columns[i].shown(window_.tables(), line.row);
}

std::string KeyedLines::keyOf(const AnyRow &row) const
{
    const AnyTag primary{description_.table, 0};
    return KeyStart(primary).addFrom(row, int(primary.definition().parts.size())).bytes();
}

QString KeyedLines::value(int row, int column) const
{
    const Line &line = lines_[std::size_t(row)];
    const LineColumn &is = description_.columns[std::size_t(column)];
    if (!is.field)
        return line.shown[std::size_t(column)];
    // A line that is still empty shows nothing, not zeros.
    const bool blank = !line.keyed && line.row.number() == 0 && line.row.empty(is.field.index);
    return blank ? QString() : valueOf(line.row, is.field.index);
}

bool KeyedLines::takesInput(int row, int column) const
{
    const LineColumn &is = description_.columns[std::size_t(column)];
    const Line &line = lines_[std::size_t(row)];
    if (description_.readOnly || is.use == LineColumn::Shown || (is.use == LineColumn::Typed && !line.keyed))
        return false;
    return !description_.closed || !description_.closed(line.row, column);
}

Refusal KeyedLines::hold(Line &line)
{
    if (line.row.number() == 0 || line.lock)
        return {};
    line.lock = window_.tables().tryLock(line.row);
    if (!line.lock)
        return held;
    const std::optional<AnyRow> now = window_.tables().again(line.row);
    if (!now)
        return gone;
    line.row = *now;
    return {};
}

Refusal KeyedLines::put(int row, int column, const QString &value)
{
    const LineColumn &is = description_.columns[std::size_t(column)];
    if (is.use == LineColumn::Key)
        return putKey(row, column, value);
    Line &line = lines_[std::size_t(row)];
    if (Refusal why = hold(line))
        return why;
    if (Refusal why = description_.keyCheck ? description_.keyCheck(window_.tables(), line.row) : Refusal())
        return why;
    setValue(line.row, is.field.index, value);
    if (description_.derive)
        description_.derive(window_.tables(), line.row);
    show(line);
    return {};
}

// A key names one line. Typing that of another line goes there; typing a new one over a stored line
// begins a new line, and the stored one stays as it is.
Refusal KeyedLines::putKey(int row, int column, const QString &value)
{
    AnyRow typed = lines_[std::size_t(row)].row;
    if (typed.number() != 0) {
        typed = newLine().row;
        for (const LineColumn &key : description_.columns)
            if (key.use == LineColumn::Key)
                setValue(typed, key.field.index, valueOf(lines_[std::size_t(row)].row, key.field.index));
    }
    setValue(typed, description_.columns[std::size_t(column)].field.index, value);

    const std::string key = keyOf(typed);
    const auto same =
        std::find_if(lines_.begin(), lines_.end() - 1, [&](const Line &line) { return keyOf(line.row) == key; });
    if (same != lines_.end() - 1 && same != lines_.begin() + row) {
        grid_->goTo(int(same - lines_.begin()), column);
        return {};
    }
    // With several key columns the key counts once the last of them was typed.
    const auto later = std::any_of(description_.columns.begin() + column + 1, description_.columns.end(),
                                   [](const LineColumn &next) { return next.use == LineColumn::Key; });
    if (!later)
        if (Refusal why = description_.keyCheck ? description_.keyCheck(window_.tables(), typed) : Refusal())
            return why;

    if (lines_[std::size_t(row)].row.number() != 0)
        row = int(lines_.size()) - 1;
    Line &line = lines_[std::size_t(row)];
    line.row = typed;
    line.keyed = !later;
    if (line.keyed) {
        // Another user may have stored this line since the grid was loaded.
        if (const auto stored = window_.tables()
                                    .rows(KeyStart(AnyTag{description_.table, 0})
                                              .addFrom(typed, int(description_.table->tags[0].parts.size())))
                                    .first()) {
            line.row = *stored;
            if (Refusal why = hold(line))
                return why;
        } else if (description_.derive) {
            description_.derive(window_.tables(), line.row);
        }
    }
    show(line);
    grid_->goTo(row, column);
    return {};
}

Refusal KeyedLines::leave(int row)
{
    Line &line = lines_[std::size_t(row)];
    if (!line.keyed) { // a new line without a whole key is dropped
        line = newLine();
        grid_->refreshRow(row);
        return {};
    }
    if (line.row.number() != 0 && !line.row.changed()) {
        line.lock.reset();
        return {};
    }
    return store(line);
}

Refusal KeyedLines::store(Line &line)
{
    Tables &tables = window_.tables();
    if (Refusal why = description_.beforeStore ? description_.beforeStore(tables, line.row) : Refusal())
        return why;
    const Mode mode = line.row.number() == 0 ? Mode::Insert : Mode::Update;
    const Outcome outcome = mode == Mode::Insert ? tables.insert(line.row) : tables.save(line.row);
    if (outcome != Outcome::Done)
        return outcome == Outcome::Exists ? exists : gone;
    line.lock.reset();
    if (description_.afterStore)
        description_.afterStore(line.row, mode);
    show(line);
    if (lines_.back().row.number() != 0) {
        lines_.push_back(newLine());
        grid_->reload();
    }
    return {};
}

void KeyedLines::remove()
{
    const int row = grid_->row();
    if (row < 0 || isNew(row) || description_.readOnly) {
        grid_->setFocus();
        return;
    }
    Line &line = lines_[std::size_t(row)];
    Refusal why;
    bool done = window_.work([&] { why = hold(line); });
    if (done && !why && ask(&window_, "Realmente desea eliminar estos datos? "))
        done = window_.work([&] {
            why = description_.beforeStore ? description_.beforeStore(window_.tables(), line.row) : Refusal();
            if (why)
                return;
            window_.tables().remove(line.row);
            if (description_.afterStore)
                description_.afterStore(line.row, Mode::Delete);
            lines_.erase(lines_.begin() + row);
        });
    else if (!why)
        done = false;
    if (why)
        tell(&window_, *why);
    if (!done || why)
        line.lock.reset();
    grid_->reload();
    grid_->setFocus();
}

Refusal KeyedLines::removeAll()
{
    Refusal stays;
    Group group(window_.tables());
    for (Line &line : lines_) {
        if (line.row.number() == 0)
            continue;
        const Refusal why = description_.beforeStore ? description_.beforeStore(window_.tables(), line.row) : Refusal();
        why ? void(stays = why) : group.add(OpenTable::Change::Kind::Remove, line.row);
    }
    group.commit();
    return stays;
}

bool KeyedLines::abandon()
{
    for (Line &line : lines_)
        line.lock.reset();
    return true;
}
