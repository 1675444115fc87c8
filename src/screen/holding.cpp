// Holding and storing the rows of forms.
#include "screen/holding.h"

#include "screen/messages.h"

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
    const Outcome outcome = row.number() == 0 ? tables.insert(row) : tables.save(row);
    return outcome == Outcome::Done ? Refusal() : Refusal(outcome == Outcome::Exists ? rowExists : rowGone);
}

bool goesThrough(Window &window, const std::function<Refusal()> &step)
{
    Refusal why;
    const bool done = window.work([&] { why = step(); }, false);
    if (why && !why->isEmpty())
        tell(&window, *why);
    return done && !why;
}
