// Pages as reports draw them: texts, rules and boxes, placed in units of 1/96 inch from the top
// left corner. A page knows neither window nor printer; paint() puts it onto either.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class QPainter;

enum class Align : std::uint8_t { Left, Centre, Right };

// Light sets headings off, Medium totals; Dark marks cells that hold no figure.
enum class Shade : std::uint8_t { None, Light, Medium, Dark };

// A4.
constexpr int paperWidth(bool landscape)
{
    return landscape ? 1123 : 794;
}
constexpr int paperHeight(bool landscape)
{
    return paperWidth(!landscape);
}

// Where a page may be written on. The wide margin is the edge at which it is bound: the left one of an
// upright page, the top of one that lies on its side.
struct Margins
{
    int left, right, top;
};
constexpr Margins marginsOf(bool landscape)
{
    constexpr int bound = 72, free = 36;
    return {landscape ? free : bound, paperWidth(landscape) - free, landscape ? bound : free};
}

// How a text looks. The narrow face is for tables with many columns.
struct Face
{
    float points = 8;
    bool bold = false;
    bool italic = false;
    bool underlined = false;
    bool narrow = false;
};

struct Page
{
    struct Text
    {
        int left, right; // the room that it has
        int baseline;
        Face face;
        Align align;
        std::string text;
    };
    struct Rule
    {
        int x1, y1, x2, y2;
        float pen;
    };
    struct Box
    {
        int left, top, right, bottom;
        float pen;
    };
    struct Fill
    {
        int left, top, right, bottom;
        Shade shade;
    };
    std::vector<Fill> fills; // lie below all else
    std::vector<Box> boxes;
    std::vector<Rule> rules;
    std::vector<Text> texts;
};

// A strip across a page, on which positions count from the strip's top.
class Band
{
public:
    Band(Page &page, int top) : page_(&page), top_(top) {}

    // One line of text. When it is wider than its room it is drawn narrower, never cut.
    void text(int left, int right, int baseline, std::string_view text, Face face = {}, Align align = Align::Left);
    // As many lines as the width asks for, in the middle of the height.
    void paragraph(int left, int top, int right, int bottom, std::string_view text, Face face = {},
                   Align align = Align::Centre);
    void rule(int x1, int y1, int x2, int y2, float pen = 1);
    void box(int left, int top, int right, int bottom, float pen = 1);
    void fill(int left, int top, int right, int bottom, Shade shade);

private:
    Page *page_;
    int top_;
};

int pitchOf(Face face); // from line to line
double widthOf(std::string_view text, Face face);
std::pair<double, double> extentOf(const Page::Text &text); // from where to where it is drawn

// A text cut into lines that fit a width: between words, and within a word that is too long alone.
// Its own line ends count, and no line has more than `most` characters.
std::vector<std::string> linesOf(std::string_view text, Face face, int width, int most = 1000);

// The painter's unit must be 1/96 inch, its origin the page's corner.
void paint(const Page &page, QPainter &painter);
