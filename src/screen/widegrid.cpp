// Columns that share the width of their window.
#include "screen/widegrid.h"

#include <QHeaderView>
#include <QRegularExpression>
#include <QScrollBar>
#include <algorithm>
#include <utility>

namespace {

// Chooses between two grids for a set of columns: a plain EditGrid while their full widths add up
// to no more than roomyWidth, else a WideGrid with wrapped captions. The WideGrid keeps a least, a
// held and a full width per column. measure raises the held ones as the model changes, and share
// divides the viewport among the visible columns, after each measurement and each update of the
// geometries. given_ keeps the last division, so that only a different one is applied.
constexpr int roomyWidth = 1100, widest = 1500; // of a grid, in pixels
constexpr int leastCharacters = 8;              // that a column has room for, before it holds any

// Broken behind blanks, points and hyphens.
QString wrapped(const QString &caption, const QFontMetrics &metrics)
{
    // Matches between characters, so that the blank, point or hyphen stays with the word before
    // it. A break never comes before a blank: "Doc. Int" gives "Doc. " and "Int".
    static const QRegularExpression breaks("(?<=[ .-])(?! )");
    const int room = metrics.horizontalAdvance("999.999.999,99");
    QStringList lines{QString()};
    for (const QString &word : caption.trimmed().split(breaks)) {
        // Measured without the blank at its end, which is cut off anyway. A word wider than the
        // room still gets a line, as an empty line takes whatever comes.
        if (!lines.back().isEmpty() && metrics.horizontalAdvance((lines.back() + word).trimmed()) > room) {
            lines.back() = lines.back().trimmed();
            lines << QString();
        }
        lines.back() += word;
    }
    return lines.join('\n');
}

class WideGrid : public EditGrid
{
public:
    WideGrid(const std::vector<EditColumn> &columns, GridSource &source, Window &window)
        : EditGrid(columns, Enter::Right, source, window)
    {
        setProperty("crowded", true); // the look leaves less room beside its texts
        horizontalHeader()->setProperty("crowded", true);
        margins_ = 2 * style()->pixelMetric(QStyle::PM_FocusFrameHMargin, nullptr, this) + 4;
        const QFontMetrics metrics = fontMetrics();
        for (const EditColumn &column : columns) {
            // size() heeds the line breaks, so a wrapped caption counts with its widest line. Of
            // the mask at most 8 characters count: a width of 3 asks for three zeros, one of 20
            // for eight.
            const int least = std::max(metrics.size(0, column.caption).width(),
                                       metrics.horizontalAdvance('0') * std::min(column.mask.width, leastCharacters));
            // The held width starts at the least one and only grows from there. A text of up to 8
            // characters is treated like a figure and is not cut.
            widths_.push_back({least + margins_, least + margins_, columnWidthFor(metrics, column.caption, column.mask),
                               column.mask.kind == Kind::Text && column.mask.width > leastCharacters});
        }
        // Else the header would widen the last column by itself, past what share gave it.
        horizontalHeader()->setStretchLastSection(false);
        horizontalHeader()->setMinimumSectionSize(0);
        // A model without rows gives the range 0 to -1: nothing is measured, but the widths are
        // shared again.
        connect(model(), &QAbstractItemModel::modelReset, this, [this] { measure(0, model()->rowCount() - 1); });
        connect(model(), &QAbstractItemModel::dataChanged, this,
                [this](const QModelIndex &first, const QModelIndex &last) { measure(first.row(), last.row()); });
    }

    QSize sizeHint() const override
    {
        int width = verticalScrollBar()->sizeHint().width() + 2 * frameWidth();
        for (std::size_t column = 0; column < widths_.size(); ++column)
            width += isColumnHidden(int(column)) ? 0 : widths_[column].full;
        return {std::min(width, widest), EditGrid::sizeHint().height() - verticalHeader()->defaultSectionSize()};
    }

protected:
    void updateGeometries() override
    {
        // The base goes first, as share needs the new width of the viewport.
        EditGrid::updateGeometries();
        share();
    }

private:
    struct Width
    {
        int least, held, full; // for its caption, for that and its values, for whatever its mask admits
        bool text;             // may be cut short, as no figure may
        qsizetype longest = 0; // value so far, in characters
    };

    void measure(int firstRow, int lastRow)
    {
        for (std::size_t column = 0; column < widths_.size(); ++column) {
            Width &width = widths_[column];
            for (int row = firstRow; row <= lastRow; ++row) {
                const QString value = model()->index(row, int(column)).data().toString();
                // Only values at least as long as the longest so far are measured, which spares
                // most of the work. Equal length counts too, since "WWW" is wider than "iii".
                if (value.size() >= width.longest) {
                    width.longest = value.size();
                    width.held = std::max(width.held, fontMetrics().horizontalAdvance(value) + margins_);
                }
            }
        }
        share();
    }

    // Each column gets what it can't do without. What is left goes to the texts that are cut, and then to all.
    void share()
    {
        std::vector<int> given(widths_.size());
        // May fall below zero once the first widths are taken off. Then the grants give nothing
        // and the columns together are wider than the viewport.
        int left = viewport()->width();
        const auto grant = [&](const auto &wish) {
            const auto lack = [&](std::size_t i) {
                return isColumnHidden(int(i)) ? 0 : std::max(0, wish(widths_[i]) - given[i]);
            };
            int lacking = 0;
            for (std::size_t i = 0; i < given.size(); ++i)
                lacking += lack(i);
            for (std::size_t i = 0; i < given.size() && lacking > 0 && left > 0; ++i) {
                // Each column gets its part of what is left, by its part of what is still lacking.
                // With 50 left and lacks of 30, 60 and 10 they get 15, 30 and 5: as both sums
                // shrink along the way, rounding loses no pixel.
                const int own = lack(i), part = std::min(own, left * own / lacking);
                given[i] += part;
                left -= part;
                lacking -= own;
            }
        };
        for (std::size_t i = 0; i < given.size(); ++i)
            left -= given[i] = isColumnHidden(int(i)) ? 0 : widths_[i].text ? widths_[i].least : widths_[i].held;
        grant([](const Width &width) { return width.held; });
        grant([](const Width &width) { return width.full; });
        grant([](const Width &) { return widest; });
        // Stored before the widths are set, so that an update of the geometries which this causes
        // finds the same division and stops here.
        if (std::exchange(given_, given) == given) // widths that the user has dragged stay
            return;
        for (std::size_t i = 0; i < given.size(); ++i)
            if (!isColumnHidden(int(i)))
                setColumnWidth(int(i), given[i]);
    }

    int margins_;
    std::vector<Width> widths_;
    std::vector<int> given_;
};

} // namespace

EditGrid *makeLinesGrid(std::vector<EditColumn> columns, GridSource &source, Window &window)
{
    const QFontMetrics metrics = window.fontMetrics();
    int width = 0;
    for (const EditColumn &column : columns)
        width += columnWidthFor(metrics, column.caption, column.mask);
    if (width <= roomyWidth)
        return new EditGrid(std::move(columns), EditGrid::Enter::Right, source, window);
    // Only after the sum was taken from the unbroken captions, and before the WideGrid measures
    // them.
    for (EditColumn &column : columns)
        column.caption = wrapped(column.caption, metrics);
    return new WideGrid(columns, source, window);
}
