// A listing: rows under column titles, on as many pages as they need. A report of this kind is a
// table of its columns and a function that computes its rows, captions and totals among them.
//
//     const Listing table{.columns = {texts("Emisor", 300), {"Importe", 110}}, .border = 1};
//
//     Totals totals(table); // one for each level of groups
//     for (...) {
//         rows.push_back({&look::line, {name, amount}});
//         totals.add(rows.back().cells);
//     }
//     rows.push_back({&look::total, totals.cells("TOTALES")});
//     printListing(tables, output, {.document = "Valores"}, table, head, rows);
//
// Nothing is cut. The columns share the room between the margins; one whose figures need more takes it
// from the others, texts break into lines and let their row grow, and only when all that is not enough
// the type gets smaller.
#pragma once

#include "report/report.h"

#include <variant>

// A column of figures, unless it is made by texts().
struct ListingColumn
{
    std::string title;      // breaks into lines by itself, and at "\n"
    int width = 110;        // its share of the room
    std::string label = {}; // stands below the title: "(1+2)"
    int decimals = 2;
    bool thousands = true; // marks them; a year has none
    bool summed = true;
    Align align = Align::Right;
};

inline ListingColumn texts(std::string title, int width, Align align = Align::Left)
{
    return {.title = std::move(title), .width = width, .summed = false, .align = align};
}

// A title over the titles of several columns. One that lies within an earlier one stands below it.
struct CommonTitle
{
    std::string text;
    std::size_t first, last; // columns, counted from 0
};

struct Listing
{
    std::vector<ListingColumn> columns; // when none has a title, no room is taken for titles
    std::vector<CommonTitle> commonTitles = {};
    int titlesHeight = 0;      // at least
    int headHeight = 0;        // from the top of the page to the first row, at least
    bool headEveryPage = true; // or on the first only
    Face face = {};
    float border = 0;          // pen of the table's frame, closed on each page; 0 = none
    bool ruled = false;        // rules between the columns
    std::string footnote = {}; // below the table's end
};

// How the rows of one kind look.
struct RowLook
{
    // Across the last column, from the second one on, or from the first.
    enum class Rule : std::uint8_t { None, Last, Figures, Whole };

    int height;       // with one line of text
    int baseline = 0; // of the first line; 0: in the middle
    bool bold = false;
    bool italic = false;
    Shade shade = Shade::None;
    Rule rule = Rule::None;
    int ruleAt = 0;
    bool ruleBelow = false; // the same rule at the row's foot too
    float pen = 1;
    bool withPrevious = false; // never begins a page: the row before it goes with it to the next one
    bool withNext = false;     // never ends one
    bool endsPage = false;
    int endsPagePast = 0; // only when its foot lies deeper on the page than this
};

// The looks that most listings share.
namespace look {
inline constexpr RowLook line{.height = 21};
inline constexpr RowLook caption{.height = 24, .bold = true, .withNext = true};
inline constexpr RowLook subtotal{.height = 24, .bold = true, .shade = Shade::Light, .withPrevious = true};
inline constexpr RowLook total{
    .height = 30, .bold = true, .shade = Shade::Medium, .rule = RowLook::Rule::Whole, .withPrevious = true};
} // namespace look

// A text, a figure or nothing, with what sets it apart from its row and its column:
//
//     {&look::subtotal, {Cell("Valores Admitidos").spanning(7), Cell(sum).prefixed("$")}}
//
// Where columns aren't ruled, a text also runs on over the empty cells that follow it.
struct Cell
{
    Cell() = default;
    Cell(std::string text) : value(std::move(text)) {}
    Cell(const char *text) : value(std::string(text)) {}
    Cell(Decimal figure) : value(figure) {}
    Cell(int figure) : value(Decimal(figure)) {}

    Cell spanning(int columns) && { return span = columns, std::move(*this); } // the next cell follows them
    Cell shaded(Shade how = Shade::Dark) && { return shade = how, std::move(*this); }
    Cell inBold(bool whether = true) && { return bold = whether, std::move(*this); }
    Cell withUnderline(bool whether = true) && { return underlined = whether, std::move(*this); }
    Cell indented(int steps = 1) && { return indent = steps, std::move(*this); }
    Cell aligned(Align how) && { return align = how, std::move(*this); }
    Cell withDecimals(int count) && { return decimals = count, std::move(*this); }
    Cell prefixed(std::string text) && { return prefix = std::move(text), std::move(*this); } // before a figure
    Cell noted(std::string text) && { return note = std::move(text), std::move(*this); }      // plain, behind a text

    bool empty() const { return std::holds_alternative<std::monostate>(value); }
    const Decimal *figure() const { return std::get_if<Decimal>(&value); }

    std::variant<std::monostate, std::string, Decimal> value;
    std::string prefix, note;
    int span = 1;
    int indent = 0;
    std::optional<int> decimals;
    std::optional<Align> align;
    Shade shade = Shade::None;
    bool bold = false;
    bool underlined = false;
};

struct ListingRow
{
    const RowLook *look;
    std::vector<Cell> cells;
};

// Prints a whole report: the head, the titles and the rows, page after page. Without rows, no page.
void printListing(Tables &tables, Output &output, Sheet sheet, const Listing &listing, const Head &head,
                  const std::vector<ListingRow> &rows);

// The same as one part of a report, from a new page on; under a Head, or one that the report draws.
void addListing(Report &report, const Listing &listing, const Head &head, const std::vector<ListingRow> &rows);
void addListing(Report &report, const Listing &listing, int headHeight, const Report::Heading &drawHead,
                const std::vector<ListingRow> &rows);

// Only the rows, from where the report stands.
void printRows(Report &report, const Listing &listing, const std::vector<ListingRow> &rows);

// Whether the head, the titles and all the rows have room on one page.
bool fitsOnePage(const Report &report, const Listing &listing, const Head &head, const std::vector<ListingRow> &rows);

// The sums of the figures of some rows.
class Totals
{
public:
    explicit Totals(const Listing &listing) : listing_(listing), sums_(listing.columns.size()) {}

    void add(const std::vector<Cell> &cells);
    const Decimal &operator[](std::size_t column) const { return sums_[column]; }
    std::vector<Cell> cells(std::string label) const; // the label spans the columns before the first sum

private:
    const Listing &listing_;
    std::vector<Decimal> sums_;
};
