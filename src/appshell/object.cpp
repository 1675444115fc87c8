// Objects: their versions by report date, and those that are made of others.
#include "appshell/object.h"

#include "report/output.h"
#include "screen/window.h"

#include <algorithm>

Object::Object(std::vector<Object> parts, Run flow) : run_(std::move(flow)), parts_(std::move(parts)) {}

Object::Object(Object earlier, Date change, Object later)
    : change_(change), versions_({std::move(earlier), std::move(later)})
{
}

const Object &Object::on(Date reportDate) const
{
    // The day of the change belongs to the later version: with a change on 1 July 2011, 30 June
    // takes index 0 and 1 July index 1. The chosen version may have versions too, hence the
    // recursion.
    return versions_.empty() ? *this : versions_[reportDate < change_ ? 0 : 1].on(reportDate);
}

bool Object::ready(const Session &session) const
{
    const Object &object = on(session.filing.reportDate);
    // An object with neither flow nor report, such as a separator's, is never ready. The parts are
    // asked through ready() so that each picks its own version for the date.
    return (object.run_ || object.report_) && (!object.needsFiling_ || session.hasFiling()) &&
           std::ranges::all_of(object.parts_, [&](const Object &part) { return part.ready(session); });
}

bool Object::run(Window &window, Session &session) const
{
    if (!ready(session))
        return false;
    // A plain report has no run_ and goes on to the preview below.
    if (const Run &run = on(session.filing.reportDate).run_)
        return run(window, session);
    PreviewOutput preview(window.tables().folder(), &window);
    return window.runStep([&] { print(window.tables(), preview, session.filing); });
}

void Object::print(Tables &tables, Output &output, const Filing &filing) const
{
    const Object &object = on(filing.reportDate);
    if (object.report_)
        object.report_(tables, output, filing);
    // A composed object has no report_ of its own, so its pages come from its parts, in order;
    // parts that are no reports print nothing.
    for (const Object &part : object.parts_)
        part.print(tables, output, filing);
}

Object inTurn(const std::vector<Object> &objects)
{
    return Object(objects, [objects](Window &window, Session &session) {
        bool all = true;
        // The run stands before the && so that an earlier failure can't skip it.
        for (const Object &object : objects)
            all = object.run(window, session) && all;
        return all;
    });
}

Object provided(const Object &first, const Object &second)
{
    return Object({first, second}, [first, second](Window &window, Session &session) {
        return first.run(window, session) && second.run(window, session);
    });
}
