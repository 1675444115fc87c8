// What a command runs.
#pragma once

#include "appshell/session.h"

#include <functional>
#include <vector>

class Output;
class Window;

// A function that takes as much as it needs:
//
//     void wvercoef(Window &);                         the window that it opens from
//     void ti3i(Window &, const Filing &);             and the filing in force
//     void wvalidac(Window &, const Session &);        and all else that the main window holds
//     void wcambper(Window &, Session &);              the same, to change it
//     void rbuso(Tables &, Output &, const Filing &);  a report, for the preview or the printer
//
// One that opens from a window may return whether it succeeded, for a flow that depends on it. It can
// return nothing else: an error text would pass for a success.
//
// A cancel is no failure: Cancelled goes on through the flows, and the main window tells of it.
//
// While the folder has no filing, the command of one that takes the filing or the session as it is is greyed.
class Object
{
public:
    using Run = std::function<bool(Window &, Session &)>;

    Object() = default;
    template <class Function> Object(Function function);
    Object(std::vector<Object> parts, Run flow); // ready when all the parts are that the flow runs

    bool ready(const Session &session) const;
    bool run(Window &window, Session &session) const;                       // a report: into the preview
    void print(Tables &tables, Output &output, const Filing &filing) const; // its reports, and nothing else

    // One object for the filings before a day, another one from that day on.
    Object(Object earlier, Date change, Object later);

private:
    const Object &on(Date reportDate) const;
    template <class Function, class... Given> static bool succeeds(const Function &function, Given &...given);

    Run run_;
    std::function<void(Tables &, Output &, const Filing &)> report_;
    bool needsFiling_ = false;
    std::vector<Object> parts_;
    Date change_;
    std::vector<Object> versions_; // before that day and from it on; none: it is the same at all dates
};

// The versions of an object, and between them the report dates from which the next one serves:
// byDate(ractivo, Date(1, 7, 2011), ractivov).
template <class... Later> Object byDate(Object first, Date change, Object next, Later... later)
{
    if constexpr (sizeof...(later) == 0)
        return {std::move(first), change, std::move(next)};
    else
        return {std::move(first), change, byDate(std::move(next), later...)};
}

// One after the other, even when one fails. Succeeds when all do.
Object inTurn(const std::vector<Object> &objects);

// The second one only after the first has succeeded.
Object provided(const Object &first, const Object &second);

// with(rvaliif, "N"): an object that takes something more than the others.
template <class Function, class... Given> auto with(Function function, Given... given)
{
    return [=](auto &...usual) requires std::is_invocable_v<Function, decltype(usual)..., Given...>
    {
        return function(usual..., given...);
    };
}

// inMode(wbalance): a window on the filing that is told, last of all, whether it may change it.
template <class Function, class... Given> Object inMode(Function function, Given... given)
{
    return [=](Window &window, const Session &session) { function(window, session.filing, given..., session.update); };
}

template <class Function> Object::Object(Function function)
{
    if constexpr (std::is_invocable_v<Function, Tables &, Output &, const Filing &>) {
        report_ = function;
        needsFiling_ = true;
    } else if constexpr (std::is_invocable_v<Function, Window &, const Filing &>) {
        run_ = [function](Window &window, const Session &held) { return succeeds(function, window, held.filing); };
        needsFiling_ = true;
    } else if constexpr (std::is_invocable_v<Function, Window &, const Session &>) {
        run_ = [function](Window &window, const Session &held) { return succeeds(function, window, held); };
        needsFiling_ = true;
    } else if constexpr (std::is_invocable_v<Function, Window &, Session &>) {
        run_ = [function](Window &window, Session &held) { return succeeds(function, window, held); };
    } else {
        run_ = [function](Window &window, Session &) { return succeeds(function, window); };
    }
}

template <class Function, class... Given> bool Object::succeeds(const Function &function, Given &...given)
{
    if constexpr (std::is_same_v<decltype(function(given...)), bool>) {
        return function(given...);
    } else {
        static_assert(std::is_void_v<decltype(function(given...))>,
                      "an object returns whether it succeeded, or nothing");
        function(given...);
        return true;
    }
}
