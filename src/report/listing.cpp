#include "report/listing.h"

#include <numeric>

namespace {

constexpr int padding = 5;

// Draws one row after the other, each on its band.
class Table
{
public:
    Table(Report &report, const Listing &listing)
        : report_(report), listing_(listing), left_(listing.left(report)), right_(left_ + listing.width())
    {
    }

    void draw(const ListingRow &row, int together)
    {
        const RowLook &look = *row.look;
        const int page = report_.pageNumber();
        report_.keepTogether(together);
        Band band = report_.band(look.height);
        if (page != report_.pageNumber() && last_) {
            close();
            rule(band, 0);
        }
        drawRules(band, look);
        drawCells(band, row);
        last_ = band;
        lastHeight_ = look.height;
        if (look.endsPage) {
            close();
            report_.endPage();
        }
    }

    // The table's lower border.
    void close()
    {
        if (last_)
            rule(*last_, lastHeight_);
        last_.reset();
    }

private:
    void rule(Band &band, int y) const
    {
        if (listing_.border > 0)
            band.rule(left_, y, right_, y, listing_.border);
    }

    void drawRules(Band &band, const RowLook &look) const
    {
        if (listing_.border > 0) {
            band.rule(left_, 0, left_, look.height, listing_.border);
            band.rule(right_, 0, right_, look.height, listing_.border);
        }
        int x = left_;
        for (std::size_t i = 0; listing_.ruled && i + 1 < listing_.columns.size(); ++i) {
            x += listing_.columns[i].width;
            band.rule(x, 0, x, look.height, 0.5F);
        }
        if (look.rule != RowLook::Rule::None) {
            const int from = look.rule == RowLook::Rule::Whole ? left_ : left_ + listing_.columns.front().width;
            band.rule(from, look.ruleAt, right_, look.ruleAt, look.pen);
        }
    }

    void drawCells(Band &band, const ListingRow &row) const
    {
        Face face = listing_.face;
        face.bold = row.look->bold;
        face.italic = row.look->italic;
        int x = left_;
        for (std::size_t i = 0; i < row.cells.size(); ++i) {
            const ListingColumn &column = listing_.columns[i];
            const auto *text = std::get_if<std::string>(&row.cells[i]);
            const auto *figure = std::get_if<Decimal>(&row.cells[i]);
            if (text != nullptr || figure != nullptr)
                band.text(x + padding, x + column.width - padding, row.look->baseline,
                          text != nullptr ? *text : figure->shown(column.decimals), face, column.align);
            x += column.width;
        }
    }

    Report &report_;
    const Listing &listing_;
    int left_, right_;
    std::optional<Band> last_;
    int lastHeight_ = 0;
};

} // namespace

int Listing::width() const
{
    return std::accumulate(columns.begin(), columns.end(), 0,
                           [](int sum, const ListingColumn &column) { return sum + column.width; });
}

void Listing::drawTitles(Band &band, int left, int bottom) const
{
    const int top = bottom - titlesHeight;
    Face bold = face;
    bold.bold = true;
    for (const auto &title : titles) {
        int from = left;
        for (int i = 0; i < title.column; ++i)
            from += columns[std::size_t(i)].width;
        int to = from;
        for (int i = title.column; i < title.column + title.columns; ++i)
            to += columns[std::size_t(i)].width;
        const int end = title.bottom > 0 ? top + title.bottom : bottom;
        const Align align = ruled || title.columns > 1 ? Align::Centre : columns[std::size_t(title.column)].align;
        band.paragraph(from + padding, top + title.top, to - padding, end, title.text, bold, align);
        if (ruled)
            band.box(from, top + title.top, to, end, 0.5F);
    }
    if (border > 0)
        band.box(left, top, left + width(), bottom, border);
}

void printRows(Report &report, const Listing &listing, const std::vector<ListingRow> &rows)
{
    Table drawn(report, listing);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        int together = rows[i].look->height;
        for (std::size_t next = i + 1; next < rows.size() && rows[next].look->withPrevious; ++next)
            together += rows[next].look->height;
        drawn.draw(rows[i], together);
    }
    drawn.close();
}

void Totals::add(const std::vector<Cell> &cells)
{
    for (std::size_t i = 0; i < cells.size(); ++i)
        if (const auto *figure = std::get_if<Decimal>(&cells[i]); figure != nullptr && listing_.columns[i].summed)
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
