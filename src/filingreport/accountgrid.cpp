// Reads the figures of account grids from the balance.
#include "filingreport/accountgrid.h"

namespace {

Listing listingOf(const AccountGrid &grid)
{
    // From eight columns on, the narrow face is used and the labels' column shrinks from 200 to
    // 190. The labels are column 0, so the grid's first column is the listing's column 1.
    const bool many = grid.columns.size() > 7;
    Listing listing{.columns = {texts(grid.rowTitle, many ? 190 : 200)},
                    .commonTitles = grid.commonTitles,
                    .face = {.narrow = many},
                    .border = 1,
                    .ruled = true};
    for (const GridColumn &column : grid.columns)
        listing.columns.push_back({.title = column.title, .label = column.label, .decimals = grid.decimals});
    return listing;
}

Amount sumOf(Tables &tables, const Filing &filing, const Codes &codes, const std::string &n)
{
    Amount sum;
    // Each code is copied, as the pattern is filled in place and the grid must keep it for the
    // next row.
    for (std::string code : codes) {
        // For "2.2.1.1.{n}." and "3" the three characters "{n}" go, giving "2.2.1.1.3.". For a
        // blank n the point goes too, giving "2.2.1.1." and not a double point.
        if (const auto at = code.find("{n}."); at != std::string::npos)
            code.replace(at, n.empty() ? 4 : 3, n);
        sum += code.starts_with('-') ? -accountAmount(tables, filing, code.substr(1))
                                     : accountAmount(tables, filing, code);
    }
    return sum;
}

// Blank when all its terms are.
Cell derived(const std::vector<Cell> &cells, const std::vector<int> &terms)
{
    // Stays unset until a term has a figure, which tells blank from zero: for {1, -2}, 500 and a
    // blank give 500, and two blanks give a blank.
    std::optional<Amount> sum;
    for (const int term : terms)
        if (const Decimal *figure = cells.at(std::size_t(std::abs(term))).figure())
            sum = sum.value_or(0) + (term < 0 ? -*figure : *figure);
    return sum ? Cell(*sum) : Cell();
}

ListingRow rowOf(Tables &tables, const Filing &filing, const AccountGrid &grid, const GridRow &row)
{
    std::vector<Cell> cells{Cell(row.label).indented(row.indent)};
    for (const GridColumn &column : grid.columns) {
        // The label is cell 0, so the number of cells so far is the number of the column being
        // filled. A row's own accounts come first, then a sum of columns, then the pattern, else a
        // blank. A sum is thus also worked out in rows with accounts of their own.
        if (const auto own = row.own.find(int(cells.size())); own != row.own.end())
            cells.emplace_back(sumOf(tables, filing, own->second, row.n.value_or("")));
        else if (!column.sumOf.empty())
            cells.push_back(derived(cells, column.sumOf));
        else if (row.own.empty() && row.n)
            cells.emplace_back(sumOf(tables, filing, column.codes, *row.n));
        else
            cells.emplace_back();
    }
    // An n that is present but blank means the account above, so such a row isn't a caption.
    const bool caption = !row.n && row.own.empty();
    return {row.look ? row.look : caption ? &look::caption : &look::line, std::move(cells)};
}

} // namespace

std::vector<GridRow> branchRows(Tables &tables, bool (*wanted)(const Row<RAMAS> &))
{
    std::vector<GridRow> rows;
    for (const auto &branch : tables.rows(RAMAS::iramas))
        if (!wanted || wanted(branch))
            rows.push_back({branch[RAMAS::RamDes], std::to_string(branch[RAMAS::RamSec])});
    return rows;
}

bool generalBranch(const Row<RAMAS> &branch)
{
    return branch[RAMAS::ramseggen] == "S";
}

void printGrid(Tables &tables, Output &output, const Filing &filing, const AccountGrid &grid)
{
    const Listing listing = listingOf(grid);
    Totals totals(listing);
    std::vector<ListingRow> rows;
    for (const GridRow &row : grid.rows) {
        tables.progress().step();
        rows.push_back(rowOf(tables, filing, grid, row));
        // Every row goes into the totals here, before the last row is added, so that one doesn't
        // count itself.
        totals.add(rows.back().cells);
    }
    if (!grid.total.empty())
        rows.push_back({&look::total, totals.cells(grid.total)});
    printListing(tables, output, grid.sheet, listing, filingHead(tables, filing, grid.titles), rows);
}
