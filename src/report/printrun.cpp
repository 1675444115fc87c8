// Prints reports in turn and keeps account of those that fail.
#include "report/printrun.h"

#include <algorithm>

int PrintRun::print(std::string_view title, const std::function<void()> &report)
{
    const int before = output_.lastPage;
    latest_ = output_.underWay = title;
    progress_.say(output_.status());
    progress_.step();
    try {
        report();
    } catch (const std::exception &error) {
        // A reason shared by several reports is kept once, while the title of each is listed.
        if (std::ranges::count(reasons_, std::string(error.what())) == 0)
            reasons_.emplace_back(error.what());
        unprinted_.push_back(latest_);
    }
    progress_.say("");
    // When lastPage goes from 12 to 15 this gives 13, also when the report failed after its first
    // pages.
    return output_.lastPage > before ? before + 1 : 0;
}

std::string PrintRun::failures() const
{
    constexpr std::size_t most = 14; // more would make a box that is higher than the screen
    if (unprinted_.empty())
        return {};
    std::string text;
    for (const std::string &reason : reasons_)
        text += reason + "\n";
    text += "\nNo se imprimió:";
    // Beyond 14 only 12 are named, to make room for the closing line: 15 give 12 and "y 3 reportes
    // más", so its plural holds.
    const std::size_t named = unprinted_.size() > most ? most - 2 : unprinted_.size();
    for (std::size_t i = 0; i < named; ++i)
        text += "\n" + unprinted_[i];
    if (named < unprinted_.size())
        text += "\ny " + std::to_string(unprinted_.size() - named) + " reportes más";
    return text;
}
