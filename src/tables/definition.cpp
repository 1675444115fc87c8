/*
 * Finds fields and tags of a table by name. The first item that sameName accepts gives its
 * position in the table's own list, which the caller can use as index after ruling out -1.
 */
#include "tables/definition.h"

#include "tables/text.h"

#include <algorithm>

namespace {

template <class Items> int place(const Items &items, std::string_view name)
{
    const auto found =
        std::find_if(items.begin(), items.end(), [&](const auto &item) { return sameName(item.name, name); });
    return found == items.end() ? -1 : int(found - items.begin());
}

} // namespace

bool TableDefinition::hasMemo() const
{
    return std::any_of(fields.begin(), fields.end(), [](const auto &field) { return field.kind == Kind::Memo; });
}

int TableDefinition::field(std::string_view name) const
{
    return place(fields, name);
}

int TableDefinition::tag(std::string_view name) const
{
    return place(tags, name);
}
