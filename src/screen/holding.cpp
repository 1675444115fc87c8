// Holding and storing the rows of forms.
#include "screen/holding.h"

#include "screen/messages.h"

// Locks, stores and restores table rows for forms. holdRow() takes a row before it is changed,
// storeRow() writes it, and RowBefore keeps the earlier contents so that a failing later step can
// be undone. Refusals are returned as values, and goesThrough() shows them to the user.
KeyStart keyOf(const AnyRow &row, int parts)
{
    return KeyStart(AnyTag{&row.table(), 0}).addFrom(row, parts);
}

KeyStart keyOf(const AnyRow &row)
{
    return keyOf(row, int(row.table().tags[0].parts.size()));
}

bool sameKey(const AnyRow &a, const AnyRow &b)
{
    // Only the fields of the first tag count; rows that differ elsewhere are still the same.
    return keyOf(a).bytes() == keyOf(b).bytes();
}

Refusal holdRow(Tables &tables, AnyRow &row, std::optional<RowLock> &lock)
{
    if (row.number() == 0)
        return rowGone;
    std::optional<AnyRow> now = tables.again(row);
    if (!now) // a rebuild of the indexes may have moved it
        now = tables.rows(keyOf(row)).first();
    if (!now)
        return rowGone;
    std::optional<RowLock> taken = tables.tryLock(*now);
    if (!taken)
        return rowHeld;
    // Read once more under the lock, as another user may have changed or removed the row just
    // before. The caller's row and lock are set only on success.
    now = tables.again(*now);
    if (!now)
        return rowGone;
    row = *now;
    lock = std::move(taken);
    return {};
}

RowLock awaitRow(Window &window, const AnyRow &row)
{
    for (;;) {
        if (std::optional<RowLock> lock = window.tables().tryLock(row))
            return std::move(*lock);
        if (!tellAndRetry(&window, fromText(std::string(row.table().name)) + "   reservado por otro"))
            throw Cancelled();
    }
}

Refusal storeRow(Tables &tables, AnyRow &row)
{
    // Number 0 marks a row not stored yet.
    const Outcome outcome = row.number() == 0 ? tables.insert(row) : tables.save(row);
    return outcome == Outcome::Done ? Refusal() : Refusal(outcome == Outcome::Exists ? rowExists : rowGone);
}

// The texts are read while they are still the row's.
RowBefore::RowBefore(Tables &tables, const AnyRow &changing)
    : tables_(tables), row_(changing.number() != 0 ? tables.again(changing) : std::nullopt)
{
    for (int field = 0; row_ && field < std::ssize(row_->table().fields); ++field)
        if (row_->table().fields[std::size_t(field)].kind == Kind::Memo)
            row_->setMemo(field, tables.memo(*row_, field));
}

void RowBefore::follow(const AnyRow &changed, const std::function<void()> &step)
{
    try {
        step();
    } catch (...) {
        // The earlier state returns first, then the same exception goes on to the caller.
        putBack(changed);
        throw;
    }
}

void RowBefore::putBack(const AnyRow &changed)
{
    std::optional<AnyRow> now = tables_.again(changed);
    // There was no row before, so undoing means removing the new one, if it is still there.
    if (!row_) {
        if (now)
            tables_.remove(*now);
        return;
    }
    // A row still present keeps its place and is saved; one that is gone is inserted anew.
    AnyRow back = now.value_or(AnyRow(row_->table()));
    back.takeLike(*row_);
    for (const auto &[field, text] : row_->memos())
        back.setMemo(field, text);
    now ? tables_.save(back) : tables_.insert(back);
}

bool goesThrough(Window &window, const std::function<Refusal()> &step)
{
    Refusal why;
    const bool done = window.work([&] { why = step(); }, false);
    // An empty refusal shows no message but still gives false.
    if (why && !why->isEmpty())
        tell(&window, *why);
    return done && !why;
}
