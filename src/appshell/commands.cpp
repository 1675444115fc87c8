// Finding commands in their table.
#include "appshell/commands.h"

#include "tables/text.h"

#include <algorithm>

// Decides whether a command concerns a filing and looks commands up in the nested table. A lookup
// first turns a button's identifier into the command behind it, then searches depth first, an
// entry before its submenu. The pointer handed back points into the table itself.
bool Concern::holds(const Session &session) const
{
    return holdsAt(session.filing.reportDate) && (branches == nullptr || branches(session.branches));
}

namespace {

const Command *find(const std::vector<Command> &commands, std::string_view identifier)
{
    for (const Command &command : commands) {
        // Lines and menus have no identifier; without the first test an empty name would find one
        // of them.
        if (!command.identifier.empty() && sameName(command.identifier, identifier))
            return &command;
        if (const Command *inside = find(command.submenu, identifier))
            return inside;
    }
    return nullptr;
}

} // namespace

const Command *commandNamed(std::string_view identifier)
{
    const auto button = std::ranges::find_if(
        buttons(), [&](const Button &b) { return !b.identifier.empty() && sameName(b.identifier, identifier); });
    return find(menus(), button != buttons().end() ? button->command : identifier);
}

std::vector<Command> reportsIn(const std::vector<Command> &commands)
{
    std::vector<Command> reports;
    for (const Command &command : commands) {
        if (!command.title.empty())
            reports.push_back(command);
        std::ranges::move(reportsIn(command.submenu), std::back_inserter(reports));
    }
    return reports;
}
