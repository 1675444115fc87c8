// Turns the lines of a schedule into the rows of a listing.
#include "report/schedule.h"

#include <algorithm>

namespace {

constexpr int mostPitch = 24, leastPitch = 12;
constexpr int pitchOnPages = 19; // where one page is too little anyway

// The labels, the signs that end some of them, and the values.
Listing listingOf(const Schedule &schedule, const std::vector<ScheduleLine> &lines, Margins margins)
{
    constexpr Face face{.points = 8.5F};
    int signWidth = 0; // with room to spare, of which wide values take some
    for (const ScheduleLine &line : lines)
        if (!line.sign.empty())
            signWidth = std::max(signWidth, int(widthOf(line.sign, face)) + 40);
    const int valueWidth = schedule.columns > 3 ? 88 : 110;
    // The labels get what the other columns leave, so the row fills the width between the margins.
    // Four columns of values take 4 * 88 = 352, three take 3 * 110 = 330.
    const int labelWidth = margins.right - margins.left - signWidth - schedule.columns * valueWidth;
    const auto title = [&](int i) {
        return std::size_t(i) < schedule.titles.size() ? schedule.titles[std::size_t(i)] : "";
    };
    Listing listing{.columns = {texts(title(0), labelWidth), texts("", signWidth, Align::Right)},
                    .face = face,
                    .border = 1,
                    .footnote = schedule.footnote};
    // Values begin at the third column of the listing; a title that isn't given stays blank.
    for (int i = 1; i <= schedule.columns; ++i)
        listing.columns.push_back({title(i), valueWidth});
    return listing;
}

RowLook lookOf(const ScheduleLine &line, int pitch)
{
    const Rank &rank = line.rank;
    return {.height = pitch + rank.extraHeight,
            .shade = rank.shade,
            .rule = rank.rule,
            .ruleBelow = rank.ruleBelow,
            .pen = rank.pen,
            .withPrevious = rank.shade == Shade::Medium,
            .withNext = line.value.empty()};
}

std::vector<Cell> cellsOf(const ScheduleLine &line, int columns)
{
    const Rank &rank = line.rank;
    const int given = line.column.value_or(rank.column);
    // Negative columns count from the right: of 3 columns, -1 is index 2 and -2 is index 1. With a
    // single column, -2 would come to -1 and is clamped to 0. There must be at least one column,
    // as clamp needs its bounds in order.
    const int column = std::clamp(given < 0 ? columns + given : given, 0, columns - 1);
    // Label, sign and one blank cell for each column skipped; the value pushed behind them lands
    // at index column + 2.
    std::vector<Cell> cells(std::size_t(column) + 2);
    cells[0] =
        Cell(line.label).indented(rank.indent).inBold(rank.bold).withUnderline(rank.underlined).noted(line.notes);
    if (!line.sign.empty())
        cells[1] = line.sign;
    cells.push_back(Cell(line.value).inBold());
    return cells;
}

} // namespace

void printSchedule(Tables &tables, Output &output, Sheet sheet, const Schedule &schedule, const Head &head,
                   const std::vector<ScheduleLine> &lines)
{
    Report report(tables, output, std::move(sheet));
    const Listing listing = listingOf(schedule, lines, report.margins());
    // Sized once, since the rows keep pointers into it: fitsAt() rewrites the looks in place and
    // the rows see the new pitch.
    std::vector<RowLook> looks(lines.size());
    std::vector<ListingRow> rows;
    for (std::size_t i = 0; i < lines.size(); ++i)
        rows.push_back({&looks[i], cellsOf(lines[i], schedule.columns)});

    const auto fitsAt = [&](int pitch) {
        std::ranges::transform(lines, looks.begin(), [&](const auto &line) { return lookOf(line, pitch); });
        return fitsOnePage(report, listing, head, rows);
    };
    int pitch = mostPitch;
    // The widest pitch that fits wins, and its looks are already in place when the loop ends.
    while (pitch >= leastPitch && !fitsAt(pitch))
        --pitch;
    // Called only for the looks that it sets; whether they fit no longer matters.
    if (pitch < leastPitch)
        fitsAt(pitchOnPages);
    addListing(report, listing, head, rows);
    report.print();
}
