// A listing: rows under column titles, on as many pages as they need. A report computes its rows
// first, headings, totals and closing rules among them, and hands them over in their order.
//
//     const RowLook line{.height = 19}, total{.height = 30, .baseline = 20, .face = {.bold = true}, .rule =
//     Rule::Amounts}; Totals totals; for (...) {
//         rows.push_back({line, {name, amount, rate}});
//         totals.add(rows.back());
//     }
//     rows.push_back({total, totals.cells("TOTALES")});
#pragma once

#include "report/report.h"

#include <variant>

// A text, a figure or nothing. A column shows its figures with its own number of decimals.
using Cell = std::variant<std::monostate, std::string, Decimal>;

struct ListingColumn
{
    int width;
    Align align = Align::Right;
    int decimals = 2;
    bool summed = true;
};

// A title over one column or several, in a frame of its own where the listing is ruled.
struct ColumnTitle
{
    std::string text;
    int column;
    int columns = 1;
    int top = 0;    // in the block of titles
    int bottom = 0; // 0 = the block's
};

// How the rows of one kind look.
struct RowLook
{
    enum class Rule : std::uint8_t { None, Figures, Whole };

    int height;
    int baseline = 13;
    bool bold = false;
    bool italic = false;
    Rule rule = Rule::None;
    int ruleAt = 0;
    float pen = 1;
    bool withPrevious = false; // never begins a page: it follows the row before it to the next one
    bool endsPage = false;
};

struct ListingRow
{
    const RowLook *look;
    std::vector<Cell> cells;
};

struct Listing
{
    std::vector<ListingColumn> columns;
    std::vector<ColumnTitle> titles = {};
    int titlesHeight = 0;
    Face face = {};
    float border = 0;   // pen of the table's frame, closed on each page; 0 = none
    bool ruled = false; // rules between the columns

    int width() const;
    int left(const Report &report) const { return (report.width() - width()) / 2; } // stands in the middle
    // Draws the titles so that they end at `bottom`.
    void drawTitles(Band &band, int left, int bottom) const;
};

// Prints the rows, page after page.
void printRows(Report &report, const Listing &listing, const std::vector<ListingRow> &rows);

// The sums of the figures of some rows.
class Totals
{
public:
    explicit Totals(const Listing &listing) : listing_(listing), sums_(listing.columns.size()) {}

    void add(const std::vector<Cell> &cells);
    std::vector<Cell> cells(std::string label) const; // the label in the first column

private:
    const Listing &listing_;
    std::vector<Decimal> sums_;
};
