// Draws the titles and the rows of listings.
#include "report/listing.h"

#include "report/columns.h"
#include "tables/text.h"

#include <algorithm>

namespace {

constexpr int titleLevel = 22; // the height of a common title, and of the labels
constexpr float hairline = 0.5F;

// The titles of the columns.
class ColumnTitles
{
public:
    // The height is that of the tallest column: a level for each common title above it, one for
    // its title and one for its label, plus a pitch for each further line of the title. With one
    // common title, a label and a title of two lines that is 3 * 22 and one pitch. Without any
    // title it stays at titlesHeight, and at 0 draw() leaves the band alone.
    ColumnTitles(const Listing &listing, const Columns &columns)
        : listing_(listing), edges_(columns.edges), face_(columns.face), height_(listing.titlesHeight)
    {
        face_.bold = true;
        for (std::size_t i = 0; i < listing.columns.size(); ++i) {
            const ListingColumn &column = listing.columns[i];
            const auto above = std::ranges::count_if(
                listing.commonTitles, [&](const auto &common) { return common.first <= i && i <= common.last; });
            // The same width that write() leaves to the text, so that the lines counted here are
            // those drawn.
            const auto lines = linesOf(column.title, face_, edges_[i + 1] - edges_[i] - 2 * cellPadding).size();
            if (!column.title.empty())
                height_ = std::max(height_, titleLevel * (int(above) + 1 + !column.label.empty()) +
                                                pitchOf(face_) * (int(lines) - 1));
        }
    }

    int height() const { return height_; }

    void draw(Band &band, int top) const
    {
        if (height_ == 0)
            return;
        const int bottom = top + height_;
        band.fill(edges_.front(), top, edges_.back(), bottom, Shade::Light);
        // A common title starts where its first column is taken down to, so the outer one has to
        // come first in the list: one over columns 1 to 4 and then one over 2 to 3 puts the second
        // 22 lower.
        std::vector<int> taken(listing_.columns.size(), top); // in each column, down to where
        for (const auto &[text, first, last] : listing_.commonTitles) {
            const int below = taken[first] + titleLevel;
            write(band, text, edges_[first], taken[first], edges_[last + 1], below, Align::Centre);
            for (std::size_t i = first; i <= last; ++i)
                taken[i] = below;
        }
        for (std::size_t i = 0; i < listing_.columns.size(); ++i) {
            const ListingColumn &column = listing_.columns[i];
            // The label keeps the lowest level; the title gets what lies between the common titles
            // and that.
            const int below = column.label.empty() ? bottom : bottom - titleLevel;
            write(band, column.title, edges_[i], taken[i], edges_[i + 1], below, column.align);
            if (!column.label.empty())
                write(band, column.label, edges_[i], below, edges_[i + 1], bottom, column.align);
        }
        if (listing_.border > 0)
            band.box(edges_.front(), top, edges_.back(), bottom, listing_.border);
        else
            band.rule(edges_.front(), bottom, edges_.back(), bottom, hairline);
    }

private:
    void write(Band &band, std::string_view text, int left, int top, int right, int bottom, Align align) const
    {
        band.paragraph(left + cellPadding, top, right - cellPadding, bottom, text, face_,
                       listing_.ruled ? Align::Centre : align);
        if (listing_.ruled)
            band.box(left, top, right, bottom, hairline);
    }

    const Listing &listing_;
    std::vector<int> edges_;
    Face face_;
    int height_;
};

// A row set into its columns: its texts, their baselines counted from the row's top, and its height.
struct SetRow
{
    // Keeps a pointer to the row, which must outlive this object. `at` counts cells and `column`
    // counts columns; they part as soon as a cell spans more than one, and the loop's step moves
    // both on for empty cells too.
    SetRow(const ListingRow &row, const Listing &listing, const Columns &columns) : row(&row), height(row.look->height)
    {
        const auto &cells = row.cells;
        texts.reserve(cells.size());
        for (std::size_t at = 0, column = 0; at < cells.size(); column += std::size_t(cells[at++].span)) {
            const Cell &cell = cells[at];
            if (cell.empty())
                continue;
            const ListingColumn &own = listing.columns.at(column);
            const Align align = cell.align.value_or(own.align);
            std::size_t end = column + std::size_t(cell.span);
            // In five columns, a text followed by two empty cells and a figure ends at the edge of
            // the figure's column. When nothing but empty cells follow, or the row simply stops,
            // it may run to the end of the last column.
            if (!listing.ruled && align == Align::Left) {
                std::size_t next = at + 1;
                for (; next < cells.size() && cells[next].empty(); ++next)
                    end += std::size_t(cells[next].span);
                if (next == cells.size())
                    end = listing.columns.size();
            }
            const Face face = columns.faceOf(cell, *row.look);
            // Without a baseline of its own the row centres the type: a height of 21 with 8 points
            // gives (21 + 8) / 2 = 14. `at(end)` throws if the spans go beyond the listing's
            // columns.
            Page::Text text{columns.edges[column] + cellPadding + cell.indent * indentStep,
                            columns.edges.at(end) - cellPadding,
                            row.look->baseline > 0 ? row.look->baseline : (row.look->height + int(face.points)) / 2,
                            face,
                            align,
                            cell.figure() ? shown(*cell.figure(), cell, own) : ""};
            if (cell.figure())
                texts.push_back(std::move(text));
            else
                addLines(text, cell, columns.face);
        }
    }

    const ListingRow *row;
    int height;
    std::vector<Page::Text> texts;

private:
    // `line` is a copy that serves as a pen: each line added moves its baseline down by one pitch,
    // so afterwards it stands one line below the last text.
    void addLines(Page::Text line, const Cell &cell, Face plain)
    {
        const int first = line.baseline, pitch = pitchOf(plain);
        const auto add = [&](std::string_view text) {
            for (std::string &part : linesOf(text, line.face, line.right - line.left)) {
                texts.push_back(line);
                texts.back().text = std::move(part);
                line.baseline += pitch;
            }
        };
        add(std::get<std::string>(cell.value));
        if (!cell.note.empty()) {
            // The note goes behind the last line of the text if it fits there whole. The baseline
            // then has to go back up one pitch, as it has already moved on; otherwise the note
            // starts on the next line, one step further in.
            const int behind = line.left + int(widthOf(withoutTrailingBlanks(texts.back().text), line.face)) + 5;
            const bool beside = behind + widthOf(cell.note, plain) <= line.right;
            line.left = beside ? behind : line.left + indentStep;
            line.baseline -= beside ? pitch : 0;
            line.face = plain;
            add(cell.note);
        }
        // One line leaves the look's height as it is, and each further one adds a pitch: three
        // lines at a pitch of 10 make 21 into 41. The tallest cell decides.
        height = std::max(height, row->look->height + line.baseline - pitch - first);
    }
};

// Draws the rows, each on its band.
class Body
{
public:
    Body(Report &report, const Listing &listing, const Columns &columns)
        : report_(report), listing_(listing), columns_(columns), edges_(columns.edges)
    {
    }

    void draw(const std::vector<ListingRow> &rows)
    {
        for (auto next = rows.begin(); next != rows.end();) {
            std::vector<SetRow> together; // on one page
            int height = 0;
            // Gathers rows as long as the next one wants its predecessor or the last one taken
            // wants its successor, so a caption, a line and a subtotal move to a new page as one.
            // The last group must leave room for the footnote as well.
            do {
                height += together.emplace_back(*next++, listing_, columns_).height;
            } while (next != rows.end() && (next->look->withPrevious || std::prev(next)->look->withNext));
            if (!report_.fits(height + (next == rows.end() ? footnoteHeight() : 0)))
                endPage();
            for (const SetRow &row : together)
                draw(row);
        }
        // Comes before the footnote, so that the border closes the table above it.
        close();
        if (!rows.empty() && !listing_.footnote.empty())
            drawFootnote();
    }

private:
    void draw(const SetRow &set)
    {
        const RowLook &look = *set.row->look;
        // Rows of a group that fitted pass this; it breaks up a group that is too tall even for a
        // new page.
        if (!report_.fits(set.height))
            endPage();
        Band band = report_.band(set.height);
        // No row has been drawn since the page or the table began, so this one carries the upper
        // border.
        if (!last_)
            drawBorder(band, 0);
        drawCells(band, set);
        if (look.rule != RowLook::Rule::None) {
            // The edges are one more than the columns, so the last but one is where the last
            // column begins.
            const int from = look.rule == RowLook::Rule::Last ? edges_[edges_.size() - 2]
                                                              : edges_[look.rule == RowLook::Rule::Whole ? 0 : 1];
            band.rule(from, look.ruleAt, edges_.back(), look.ruleAt, look.pen);
            if (look.ruleBelow)
                band.rule(from, set.height, edges_.back(), set.height, look.pen);
        }
        for (const auto &text : set.texts)
            band.text(text.left, text.right, text.baseline, text.text, text.face, text.align);
        // Whether this is the last row on the page shows only later, so its band is kept for
        // close() to draw the lower border on.
        last_ = {band, set.height};
        if (look.endsPage || (look.endsPagePast > 0 && report_.position() > look.endsPagePast))
            endPage();
    }

    // Their shades, and the rules at their sides.
    void drawCells(Band &band, const SetRow &set) const
    {
        static const Cell none;
        const auto &cells = set.row->cells;
        band.fill(edges_.front(), 0, edges_.back(), set.height, set.row->look->shade);
        // Counts columns, not cells: a row with fewer cells is filled up with empty ones, so that
        // the side rules reach across the whole table. A cell's shade goes over the row's, and its
        // left rule over both.
        for (std::size_t at = 0, column = 0; column < listing_.columns.size(); ++at) {
            const Cell &cell = at < cells.size() ? cells[at] : none;
            const int left = edges_[column];
            column += std::size_t(cell.span);
            band.fill(left, 0, edges_.at(column), set.height, cell.shade);
            if (listing_.ruled && at > 0)
                band.rule(left, 0, left, set.height, hairline);
        }
        if (listing_.border > 0)
            for (const int x : {edges_.front(), edges_.back()})
                band.rule(x, 0, x, set.height, listing_.border);
    }

    int footnoteHeight() const
    {
        const auto lines = linesOf(listing_.footnote, columns_.face, edges_.back() - edges_.front());
        return listing_.footnote.empty() ? 0 : int(lines.size()) * pitchOf(columns_.face) + 12;
    }

    void drawFootnote()
    {
        const int height = footnoteHeight();
        report_.band(height).paragraph(edges_.front(), 0, edges_.back(), height, listing_.footnote, columns_.face,
                                       Align::Left);
    }

    void drawBorder(Band &band, int y) const
    {
        if (listing_.border > 0)
            band.rule(edges_.front(), y, edges_.back(), y, listing_.border);
    }

    // The table's lower border.
    void close()
    {
        // Does nothing when no row has been drawn since the last call, so endPage() and the end of
        // draw() can both call it without a second border.
        if (last_)
            drawBorder(last_->band, last_->height);
        last_.reset();
    }

    void endPage()
    {
        // The border belongs on the page that holds the last row, so it must be drawn before the
        // report leaves that page.
        close();
        report_.endPage();
    }

    struct Drawn
    {
        Band band;
        int height;
    };

    Report &report_;
    const Listing &listing_;
    const Columns &columns_;
    const std::vector<int> &edges_;
    std::optional<Drawn> last_; // on this page
};

// `drawHead` is told where the titles begin.
void addPages(Report &report, const Listing &listing, int headHeight, const std::function<void(Band &, int)> &drawHead,
              const std::vector<ListingRow> &rows)
{
    // Columns come first, as the titles break into lines by their widths, and the titles' height
    // in turn settles where the rows begin.
    const Columns columns(listing, rows, report.margins());
    const ColumnTitles titles(listing, columns);
    // The titles stand at the foot of this height, directly above the first row. With headHeight
    // 200, a head of 120 and titles of 44 they begin at 156; a head of 180 pushes the rows down to
    // 224.
    const int height = std::max(listing.headHeight, headHeight + titles.height());
    const auto drawAbove = [&](Band &band) {
        drawHead(band, height - titles.height());
        titles.draw(band, height - titles.height());
    };
    report.endPage();
    if (listing.headEveryPage) {
        report.heading(height, drawAbove);
    } else {
        Band band = report.band(height);
        drawAbove(band);
    }
    Body(report, listing, columns).draw(rows);
    // The heading drew through references to this function's locals, so it must not stay with the
    // report after the return.
    report.heading();
}

} // namespace

void printListing(Tables &tables, Output &output, Sheet sheet, const Listing &listing, const Head &head,
                  const std::vector<ListingRow> &rows)
{
    Report report(tables, output, std::move(sheet));
    addListing(report, listing, head, rows);
    report.print();
}

void addListing(Report &report, const Listing &listing, const Head &head, const std::vector<ListingRow> &rows)
{
    const Margins margins = report.margins();
    // `bottom` is where addPages() puts the titles. The pen handed to the head is the table's
    // border, but at least 1.
    const auto draw = [&](Band &band, int bottom) { head.draw(band, margins, bottom, std::max(1.0F, listing.border)); };
    addPages(report, listing, head.height(margins), draw, rows);
}

void addListing(Report &report, const Listing &listing, int headHeight, const Report::Heading &drawHead,
                const std::vector<ListingRow> &rows)
{
    // This kind of heading has a fixed height and isn't told where the titles begin.
    addPages(
        report, listing, headHeight, [&](Band &band, int) { drawHead(band); }, rows);
}

void printRows(Report &report, const Listing &listing, const std::vector<ListingRow> &rows)
{
    // The columns are fitted to these rows alone, so the same listing printed with other rows may
    // get other edges or a smaller type.
    const Columns columns(listing, rows, report.margins());
    Body(report, listing, columns).draw(rows);
}

bool fitsOnePage(const Report &report, const Listing &listing, const Head &head, const std::vector<ListingRow> &rows)
{
    const Columns columns(listing, rows, report.margins());
    // The same height that addPages() gives the head and titles. The rows are then set as for
    // drawing, because texts that break into lines make them taller than their look says.
    int height = std::max(listing.headHeight, head.height(report.margins()) + ColumnTitles(listing, columns).height());
    for (const auto &row : rows)
        height += SetRow(row, listing, columns).height;
    return height <= report.usableHeight();
}

// A figure counts for the last column its cell spans: after a label over 7 columns, the next
// single cell adds to sums_[7]. Figures in columns that aren't summed are added too, but cells()
// leaves them out. Spans beyond the listing's columns make at() throw if a figure stands there.
void Totals::add(const std::vector<Cell> &cells)
{
    for (std::size_t column = 0; const Cell &cell : cells) {
        column += std::size_t(cell.span);
        if (const Decimal *figure = cell.figure())
            sums_.at(column - 1) += *figure;
    }
}

std::vector<Cell> Totals::cells(std::string label) const
{
    // Starts at 1 because the label needs at least the first column, whose own sum is therefore
    // not shown. If only the third and fifth of five columns are summed, the label spans two, and
    // a sum, an empty cell and a sum follow. Without summed columns the label takes the whole row.
    std::size_t column = 1;
    while (column < sums_.size() && !listing_.columns[column].summed)
        ++column;
    std::vector<Cell> cells{Cell(std::move(label)).spanning(int(column))};
    for (; column < sums_.size(); ++column)
        cells.push_back(listing_.columns[column].summed ? Cell(sums_[column]) : Cell());
    return cells;
}
