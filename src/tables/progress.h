// How work over tables speaks with the person who started it. The windows give it a status line,
// a keyboard and questions; this plain one stays silent and never cancels.
#pragma once

#include <string_view>

// Ends a run that its user cancelled. It unwinds to the command that started the run.
struct Cancelled
{
};

class Progress
{
public:
    virtual ~Progress() = default;

    // Shows what is being done; an empty text clears it.
    virtual void say(std::string_view) {}

    // Called for every row that a loop passes. Throws Cancelled when the user wants to stop.
    virtual void step() {}

    // Somebody else holds the table or a row of it. Returns after a moment, to try again, or
    // throws Cancelled.
    virtual void waitFor(std::string_view table);

    static Progress &silent();
};
