#include "appshell/commands.h"

#include "report/output.h"
#include "screen/window.h"
#include "tables/text.h"

#include <algorithm>

Object before(int day, int month, int year, Object earlier, Object later)
{
    earlier.laterFrom_ = Date(day, month, year);
    earlier.later_ = std::make_shared<const Object>(std::move(later));
    return earlier;
}

const Object &Object::on(Date reportDate) const
{
    return later_ && reportDate >= laterFrom_ ? later_->on(reportDate) : *this;
}

bool Object::ready(const Session &session) const
{
    return (run_ || report_) && (!needsFiling_ || !session.filing.company.empty());
}

void Object::run(Window &window, Session &session) const
{
    if (!ready(session))
        return;
    if (run_)
        return run_(window, session);
    PreviewOutput preview(window.tables().folder(), &window);
    window.work([&] { report_(window.tables(), preview, session.filing); });
}

bool Concern::holds(const Session &session) const
{
    return (before.empty() || session.filing.reportDate < before) &&
           (branches == nullptr || branches(session.branches));
}

namespace {

const Command *find(const std::vector<Command> &commands, std::string_view identifier)
{
    for (const Command &command : commands) {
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
