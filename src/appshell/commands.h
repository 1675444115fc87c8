// The commands of the capture program. One table, in menus.cpp, says of each the identifier that
// calls it, what users read, the object that it runs and the filings that it concerns. The menus, the
// toolbar and the complete print-out all follow it.
#pragma once

#include "appshell/session.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

class Output;
class Window;

// What a command runs: a function that takes as much as it needs.
//
//     void ttipocam(Window &);                         the window that it opens from
//     void ti3i(Window &, const Filing &);             and the filing in force
//     void wvalidac(Window &, const Session &);        and all else that the main window holds
//     void wcambper(Window &, Session &);              the same, to change it
//     void rbuso(Tables &, Output &, const Filing &);  a report, for the preview or the printer
//
// A name in quotes is an object that is still to be built: its command is greyed. So is one that
// takes the filing or the session as it is, while the folder has no filing.
class Object
{
public:
    using Report = std::function<void(Tables &, Output &, const Filing &)>;

    Object() = default;
    Object(const char *) {}
    template <class Function> Object(Function function);

    const Object &on(Date reportDate) const; // the one that serves filings of this day
    bool ready(const Session &session) const;
    void run(Window &window, Session &session) const;
    const Report &report() const { return report_; }

    friend Object before(int day, int month, int year, Object earlier, Object later);

private:
    std::function<void(Window &, Session &)> run_;
    Report report_;
    bool needsFiling_ = true;
    Date laterFrom_;
    std::shared_ptr<const Object> later_;
};

// One object for the filings before a day, another one from that day on.
Object before(int day, int month, int year, Object earlier, Object later);

template <class Function> Object::Object(Function function)
{
    if constexpr (std::is_invocable_v<Function, Tables &, Output &, const Filing &>) {
        report_ = function;
    } else if constexpr (std::is_invocable_v<Function, Window &, const Filing &>) {
        run_ = [function](Window &window, Session &session) { function(window, std::as_const(session.filing)); };
    } else if constexpr (std::is_invocable_v<Function, Window &, const Session &>) {
        run_ = [function](Window &window, Session &session) { function(window, std::as_const(session)); };
    } else if constexpr (std::is_invocable_v<Function, Window &, Session &>) {
        run_ = function;
        needsFiling_ = false;
    } else {
        run_ = [function](Window &window, Session &) { function(window); };
        needsFiling_ = false;
    }
}

// with(rvaliif, "N"): an object that takes something more than the others.
template <class Function, class... Given> auto with(Function function, Given... given)
{
    return [=](auto &...usual) requires std::is_invocable_v<Function, decltype(usual)..., Given...>
    {
        function(usual..., given...);
    };
}

// Two reports that one command issues, one after the other.
template <class First, class Second> auto both(First first, Second second)
{
    return [=](Tables &tables, Output &output, const Filing &filing) {
        first(tables, output, filing);
        second(tables, output, filing);
    };
}

template <class... Given> const char *with(const char *toBeBuilt, Given...)
{
    return toBeBuilt;
}
inline const char *both(const char *toBeBuilt, const char *)
{
    return toBeBuilt;
}

// The filings that a command concerns. It is hidden for the others.
struct Concern
{
    Date before = {}; // only filings before this day
    bool (*branches)(const Branches &) = nullptr;

    bool holds(const Session &session) const;
};

struct Command
{
    std::string_view identifier;
    std::string_view caption; // the access key is marked with "&" where it isn't the usual one
    Object object = {};
    Concern concern = {};
    std::string_view title = {};       // of a report: its title in the index of the complete print-out
    std::vector<Command> submenu = {}; // without an identifier: a menu
};

// The menus of the main window, from left to right, with all that is in them. A command without a
// caption stands in no menu; one with neither caption nor identifier is a line between others.
const std::vector<Command> &menus();

// The command that an identifier names, letter case ignored; none: null.
const Command *commandNamed(std::string_view identifier);

// A button of the toolbar, or another name by which a command is called.
struct Button
{
    std::string_view identifier;
    std::string_view command;
    std::string_view tip = {};
    std::string_view picture = {}; // none: no button
};
const std::vector<Button> &buttons();
