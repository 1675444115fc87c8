// A listing: rows under column titles, on as many pages as they need. A report of this kind is a
// table of its columns and a function that computes its rows, captions and totals among them.
//
//     const Listing table{.columns = {texts("Emisor", 300), {"Importe", 110}}, .border = 1};
//     const RowLook line{.height = 19};
//     const RowLook total{.height = 30, .baseline = 20, .bold = true, .rule = RowLook::Rule::Figures};
//
//     Totals totals(table); // one for each level of groups
//     for (...) {
//         rows.push_back({&line, {name, amount}});
//         totals.add(rows.back().cells);
//     }
//     rows.push_back({&total, totals.cells("TOTALES")});
//     printListing(tables, output, {.document = "Valores"}, table, {{{"Empresa:", company}}}, rows);
#pragma once

#include "report/report.h"

#include <variant>

// A column of figures, unless it is made by texts().
struct ListingColumn
{
    std::string title; // breaks into lines by itself, and at "\n"
    int width;
    std::string label = {}; // stands below the title: "(1+2)"
    int decimals = 2;
    bool summed = true;
    Align align = Align::Right;
};

inline ListingColumn texts(std::string title, int width)
{
    return {.title = std::move(title), .width = width, .summed = false, .align = Align::Left};
}

// A title over the titles of several columns. One that lies within an earlier one stands below it.
struct CommonTitle
{
    std::string text;
    std::size_t first, last; // columns, counted from 0
};

struct Listing
{
    std::vector<ListingColumn> columns;
    std::vector<CommonTitle> commonTitles = {};
    int titlesHeight = 22;
    int headHeight = 130;      // from the top of the page to the first row
    bool headEveryPage = true; // or on the first only
    Face face = {};
    float border = 0;   // pen of the table's frame, closed on each page; 0 = none
    bool ruled = false; // rules between the columns

    int width() const;
    int left(int pageWidth) const { return (pageWidth - width()) / 2; } // it stands in the middle
};

// How the rows of one kind look.
struct RowLook
{
    enum class Rule : std::uint8_t { None, Figures, Whole }; // from the second column on, or from the first

    int height;
    int baseline = 13;
    bool bold = false;
    bool italic = false;
    Shade shade = Shade::None;
    Rule rule = Rule::None;
    int ruleAt = 0;
    float pen = 1;
    bool withPrevious = false; // never begins a page: the row before it goes with it to the next one
    bool endsPage = false;
};

// A text, a figure or nothing. Where columns aren't ruled, a text may run on over empty cells.
using Cell = std::variant<std::monostate, std::string, Decimal>;

struct ListingRow
{
    const RowLook *look;
    std::vector<Cell> cells;
};

// Prints a whole report: the head, the titles and the rows, page after page.
void printListing(Tables &tables, Output &output, Sheet sheet, const Listing &listing, const Head &head,
                  const std::vector<ListingRow> &rows);

// Its parts, for a report with a head of its own. The titles stand at the foot of the head's band.
void drawTitles(Band &band, const Listing &listing, int left);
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
