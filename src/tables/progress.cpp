/*
 * The default wait sleeps 5 ms; whoever calls silent() shares one object.
 */
#include "tables/progress.h"

#include <chrono>
#include <thread>

void Progress::waitFor(std::string_view)
{
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

Progress &Progress::silent()
{
    static Progress progress;
    return progress;
}
