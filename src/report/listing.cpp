// Draws the titles and the rows of listings.
#include "report/listing.h"

namespace {

constexpr int padding = 5;
constexpr int titleLevel = 22; // the height of a common title, and of the labels
constexpr float hairline = 0.5F;

// Where each column begins, and the last one ends.
std::vector<int> edgesOf(const Listing &listing, int left)
{
    std::vector<int> edges{left};
    for (const auto &column : listing.columns)
        edges.push_back(edges.back() + column.width);
    return edges;
}

// Draws one row after the other, each on its band.
class Table
{
public:
    Table(Report &report, const Listing &listing)
        : report_(report), listing_(listing), edges_(edgesOf(listing, listing.left(report.width())))
    {
    }

    // `together` is the height of the row and of those that must stand on its page.
    void draw(const ListingRow &row, int together)
    {
        const RowLook &look = *row.look;
        if (!report_.fits(together))
            endPage();
        Band band = report_.band(look.height);
        if (!last_)
            drawBorder(band, 0);
        drawRules(band, look);
        drawCells(band, row);
        last_ = {band, look.height};
        if (look.endsPage)
            endPage();
    }

    // The table's lower border.
    void close()
    {
        if (last_)
            drawBorder(last_->band, last_->height);
        last_.reset();
    }

private:
    void endPage()
    {
        close();
        report_.endPage();
    }

    void drawBorder(Band &band, int y) const
    {
        if (listing_.border > 0)
            band.rule(edges_.front(), y, edges_.back(), y, listing_.border);
    }

    void drawRules(Band &band, const RowLook &look) const
    {
        band.fill(edges_.front(), 0, edges_.back(), look.height, look.shade);
        for (const int x : edges_) {
            const bool outer = x == edges_.front() || x == edges_.back();
            if (outer ? listing_.border > 0 : listing_.ruled)
                band.rule(x, 0, x, look.height, outer ? listing_.border : hairline);
        }
        if (look.rule != RowLook::Rule::None)
            band.rule(edges_[look.rule == RowLook::Rule::Whole ? 0 : 1], look.ruleAt, edges_.back(), look.ruleAt,
                      look.pen);
    }

    void drawCells(Band &band, const ListingRow &row) const
    {
        Face face = listing_.face;
        face.bold = row.look->bold;
        face.italic = row.look->italic;
        for (std::size_t i = 0; i < row.cells.size(); ++i) {
            const ListingColumn &column = listing_.columns[i];
            const auto write = [&](std::string_view text, std::size_t end) {
                band.text(edges_[i] + padding, edges_[end] - padding, row.look->baseline, text, face, column.align);
            };
            if (const auto *figure = std::get_if<Decimal>(&row.cells[i]))
                write(figure->shown(column.decimals), i + 1);
            else if (const auto *text = std::get_if<std::string>(&row.cells[i]))
                write(*text, roomEnd(row, i));
        }
    }

    // The column before which a text must end.
    std::size_t roomEnd(const ListingRow &row, std::size_t column) const
    {
        const auto empty = [&](std::size_t i) {
            return i >= row.cells.size() || std::holds_alternative<std::monostate>(row.cells[i]);
        };
        std::size_t end = column + 1;
        if (!listing_.ruled && listing_.columns[column].align == Align::Left)
            while (end < listing_.columns.size() && empty(end))
                ++end;
        return end;
    }

    struct Drawn
    {
        Band band;
        int height;
    };

    Report &report_;
    const Listing &listing_;
    std::vector<int> edges_;
    std::optional<Drawn> last_; // on this page
};

} // namespace

int Listing::width() const
{
    return edgesOf(*this, 0).back();
}

void drawTitles(Band &band, const Listing &listing, int left)
{
    const auto edges = edgesOf(listing, left);
    const int bottom = listing.headHeight;
    const int top = bottom - listing.titlesHeight;
    Face bold = listing.face;
    bold.bold = true;
    const auto write = [&](std::string_view text, int from, int above, int to, int below, Align align) {
        band.paragraph(from + padding, above, to - padding, below, text, bold, listing.ruled ? Align::Centre : align);
        if (listing.ruled)
            band.box(from, above, to, below, hairline);
    };

    band.fill(left, top, edges.back(), bottom, Shade::Light);
    std::vector<int> taken(listing.columns.size(), top); // in each column, down to where
    for (const auto &[text, first, last] : listing.commonTitles) {
        const int below = taken[first] + titleLevel;
        write(text, edges[first], taken[first], edges[last + 1], below, Align::Centre);
        for (std::size_t i = first; i <= last; ++i)
            taken[i] = below;
    }
    for (std::size_t i = 0; i < listing.columns.size(); ++i) {
        const ListingColumn &column = listing.columns[i];
        const int below = column.label.empty() ? bottom : bottom - titleLevel;
        write(column.title, edges[i], taken[i], edges[i + 1], below, column.align);
        if (!column.label.empty())
            write(column.label, edges[i], below, edges[i + 1], bottom, column.align);
    }
    if (listing.border > 0)
        band.box(left, top, edges.back(), bottom, listing.border);
    else
        band.rule(left, bottom, edges.back(), bottom, hairline);
}

void printRows(Report &report, const Listing &listing, const std::vector<ListingRow> &rows)
{
    Table table(report, listing);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        int together = rows[i].look->height;
        if (!rows[i].look->withPrevious) // else the first of them has made room
            for (std::size_t next = i + 1; next < rows.size() && rows[next].look->withPrevious; ++next)
                together += rows[next].look->height;
        table.draw(rows[i], together);
    }
    table.close();
}

void printListing(Tables &tables, Output &output, Sheet sheet, const Listing &listing, const Head &head,
                  const std::vector<ListingRow> &rows)
{
    const int left = listing.left(paperWidth(sheet.landscape));
    sheet.footerLeft = left;
    Report report(tables, output, std::move(sheet));
    const auto drawHead = [&](Band &band) {
        head.draw(band, left, left + listing.width(), listing.headHeight - listing.titlesHeight,
                  std::max(1.0F, listing.border));
        drawTitles(band, listing, left);
    };
    if (listing.headEveryPage) {
        report.heading(listing.headHeight, drawHead);
    } else {
        Band band = report.band(listing.headHeight);
        drawHead(band);
    }
    printRows(report, listing, rows);
    report.print();
}

void Totals::add(const std::vector<Cell> &cells)
{
    for (std::size_t i = 0; i < cells.size(); ++i)
        if (const auto *figure = std::get_if<Decimal>(&cells[i]))
            sums_[i] += *figure;
}

std::vector<Cell> Totals::cells(std::string label) const
{
    std::vector<Cell> cells(sums_.size());
    cells[0] = std::move(label);
    for (std::size_t i = 1; i < cells.size(); ++i)
        if (listing_.columns[i].summed)
            cells[i] = sums_[i];
    return cells;
}
