// Reads the lines of a page.
#include "report/printed.h"

#include <algorithm>

std::string Printed::line(std::string_view start, std::size_t page) const
{
    if (documents.empty() || page >= documents.back().pages.size())
        return "";
    auto texts = documents.back().pages[page].texts;
    const auto first = std::ranges::find_if(texts, [&](const auto &text) { return text.text.starts_with(start); });
    if (first == texts.end())
        return "";
    const int baseline = first->baseline;
    std::erase_if(texts, [&](const auto &text) { return text.baseline != baseline; });
    std::ranges::stable_sort(texts, {}, &Page::Text::left);
    std::string line;
    for (const auto &text : texts)
        line += (line.empty() ? "" : "|") + text.text;
    return line;
}
