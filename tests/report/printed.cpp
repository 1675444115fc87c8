// Reads the lines of a page.
#include "report/printed.h"

#include <algorithm>

// Turns captured documents into something that a test can compare. line() looks only at the last
// document and rebuilds one printed line from the texts that share a baseline, while blemishes()
// goes through all documents and measures each text against its box, the margins and the texts
// after it. Neither changes what was captured, so they can be called in any order and repeatedly.
std::string Printed::line(std::string_view start, std::size_t page) const
{
    if (documents.empty() || page >= documents.back().pages.size())
        return "";
    // This is a copy, because the texts of other lines are erased from it below.
    auto texts = documents.back().pages[page].texts;
    const auto first = std::ranges::find_if(texts, [&](const auto &text) { return text.text.starts_with(start); });
    if (first == texts.end())
        return "";
    // The baseline is taken out first, since erasing invalidates the iterator.
    const int baseline = first->baseline;
    std::erase_if(texts, [&](const auto &text) { return text.baseline != baseline; });
    std::ranges::stable_sort(texts, {}, &Page::Text::left);
    std::string line;
    for (const auto &text : texts)
        line += (line.empty() ? "" : "|") + text.text;
    return line;
}

std::vector<std::string> Printed::blemishes() const
{
    std::vector<std::string> all;
    for (const Document &document : documents)
        for (const Page &page : document.pages)
            for (const Page::Text &text : page.texts) {
                const Margins margins = marginsOf(document.landscape);
                const auto [from, to] = extentOf(text);
                const auto note = [&](const std::string &what) {
                    all.push_back(document.name + ": " + text.text + what);
                };
                if (widthOf(text.text, text.face) > text.right - text.left)
                    note(" is squeezed");
                if (from < margins.left || to > margins.right || text.baseline < margins.top ||
                    text.baseline > document.height() - 24)
                    note(" is outside");
                // Starting behind the text itself compares each pair once. The walk goes by
                // address and so needs the texts to lie in contiguous storage. Extents that merely
                // touch do not count as a collision.
                for (const Page::Text *other = &text + 1; other <= &page.texts.back(); ++other)
                    if (std::abs(text.baseline - other->baseline) < text.face.points &&
                        from < extentOf(*other).second && extentOf(*other).first < to)
                        note(" runs into " + other->text);
            }
    return all;
}
