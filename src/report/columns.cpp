// Shares the room between the margins out among a listing's columns.
#include "report/columns.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {

constexpr float leastPoints = 5.5F;
constexpr double longestWord = 96; // one that is wider is broken, rather than take the others' room

double sum(const std::vector<double> &widths)
{
    return std::accumulate(widths.begin(), widths.end(), 0.0);
}

// Blanks and line breaks part the words. After the last word `to` is the text's size, which ends
// the loop; an empty text gives 0.
double widestWord(std::string_view text, Face face)
{
    double widest = 0;
    for (std::size_t from = 0; from < text.size();) {
        const std::size_t to = std::min(text.find_first_of(" \n", from), text.size());
        widest = std::max(widest, widthOf(text.substr(from, to - from), face));
        from = to + 1;
    }
    return std::min(widest, longestWord);
}

// For each column the width of what can't be broken: its widest figure or word.
std::vector<double> unbreakable(const Columns &columns, const Listing &listing, const std::vector<ListingRow> &rows)
{
    // Titles and labels are measured in bold because ColumnTitles draws them so.
    Face bold = columns.face;
    bold.bold = true;
    std::vector<double> widths;
    for (const auto &column : listing.columns)
        widths.push_back(std::max(widestWord(column.title, bold), widthOf(column.label, bold)));
    for (const auto &row : rows)
        for (std::size_t i = 0; const Cell &cell : row.cells) {
            // A cell over several columns has no single column to charge with its width, so it is
            // not measured, but `i` must still move on by its span.
            if (cell.span == 1 && !cell.empty()) {
                const Face face = columns.faceOf(cell, *row.look);
                // A figure is measured as shown() will print it, prefix included, and without the
                // limit of longestWord, since it is not broken into lines.
                const double width = cell.figure() ? widthOf(shown(*cell.figure(), cell, listing.columns.at(i)), face)
                                                   : widestWord(std::get<std::string>(cell.value), face);
                widths.at(i) = std::max(widths.at(i), width + cell.indent * indentStep);
            }
            i += std::size_t(cell.span);
        }
    return widths;
}

} // namespace

Columns::Columns(const Listing &listing, const std::vector<ListingRow> &rows, Margins margins) : face(listing.face)
{
    const double room = margins.right - margins.left;
    std::vector<double> needs;
    // Measures again with type half a point smaller until the needs fit or leastPoints is reached;
    // they may then still exceed the room. The object is half built here: `face` is set, `edges`
    // is still empty.
    for (;; face.points -= 0.5F) {
        needs = unbreakable(*this, listing, rows);
        for (double &need : needs)
            need = std::ceil(need) + 2 * cellPadding;
        if (sum(needs) <= room || face.points <= leastPoints)
            break;
    }

    // What is left over goes to the columns that are still short of their share.
    double shares = 0;
    for (const auto &column : listing.columns)
        shares += column.width;
    std::vector<double> wants;
    // With room 600, widths 300 and 100 and needs 200 and 180, the shares are 450 and 150, so the
    // wants are 250 and 0. The spare 220 all goes to the first column: 420 and 180.
    for (std::size_t i = 0; i < needs.size(); ++i)
        wants.push_back(std::max(0.0, listing.columns[i].width * room / shares - needs[i]));
    const double spare = room - sum(needs), wanted = sum(wants);

    double edge = margins.left;
    edges.push_back(margins.left);
    for (std::size_t i = 0; i < needs.size(); ++i) {
        // The wants add up to at least the spare, so `wanted` isn't 0 when there is any. Otherwise
        // `room - spare` is the sum of the needs, and all columns shrink in proportion: 400 and
        // 300 in 600 become about 343 and 257.
        edge += spare > 0 ? needs[i] + wants[i] * spare / wanted : needs[i] * room / (room - spare);
        // The small addition keeps a sum such as 599.9999999 from being cut to 599.
        edges.push_back(int(edge + 0.001));
    }
}

Face Columns::faceOf(const Cell &cell, const RowLook &look) const
{
    return {face.points, look.bold || cell.bold, look.italic, cell.underlined, face.narrow};
}

std::string shown(const Decimal &figure, const Cell &cell, const ListingColumn &column)
{
    std::string text = figure.shown(cell.decimals.value_or(column.decimals));
    if (!column.thousands)
        std::erase(text, '.');
    return cell.prefix.empty() ? text : cell.prefix + " " + text;
}
