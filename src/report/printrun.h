// Several reports, one after the other onto one output. One that fails doesn't stop the others; the
// user hears of all that failed once, at the end.
#pragma once

#include "report/output.h"
#include "tables/progress.h"

#include <functional>

class PrintRun
{
public:
    PrintRun(Output &output, Progress &progress) : output_(output), progress_(progress) {}

    Output &output() { return output_; }

    // Returns the page on which the report began; 0 when it printed none. Cancelled goes on.
    int print(std::string_view title, const std::function<void()> &report);

    const std::string &latest() const { return latest_; } // the title of the report begun last
    std::string failures() const;                         // why, and what wasn't printed; empty: all was

private:
    Output &output_;
    Progress &progress_;
    std::string latest_;
    std::vector<std::string> reasons_, unprinted_;
};
