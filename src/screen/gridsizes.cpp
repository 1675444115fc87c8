// The sizes of a grid that its user can drag.
#include "screen/gridsizes.h"

#include <QApplication>
#include <QHeaderView>
#include <QMouseEvent>
#include <QTableView>

namespace {

// Mouse drags near a lower edge become a new height for rows or captions, and a resize becomes a
// new width for the one column that fills the spare room. Both arrive through an event filter on
// the viewports of the grid and its header. A press at an edge sets top_, moves with the left
// button held use it, and the release clears it. Once growing_ is -1, no column is widened any
// more.
constexpr int grip = 3;    // pixels above an edge
constexpr int tallest = 5; // lines of text

class Sizes : public QObject
{
public:
    explicit Sizes(QTableView &grid) : QObject(&grid), grid_(grid), captions_(*grid.horizontalHeader())
    {
        // A section in Stretch mode can't be dragged, so it becomes Interactive and grow() does
        // the stretching instead.
        for (int column = 0; column < captions_.count(); ++column)
            if (captions_.sectionResizeMode(column) == QHeaderView::Stretch)
                captions_.setSectionResizeMode(growing_ = column, QHeaderView::Interactive);
        // The signal comes for the resizing in grow() as well, so only a change with the pointer
        // on the captions and a button down counts as the user's.
        connect(&captions_, &QHeaderView::sectionResized, this, [this] {
            if (captions_.underMouse() && QApplication::mouseButtons() != Qt::NoButton)
                growing_ = -1;
        });
        for (QWidget *part : {grid.viewport(), captions_.viewport()}) {
            part->setMouseTracking(true);
            part->installEventFilter(this);
        }
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        auto &part = *static_cast<QWidget *>(watched);
        switch (event->type()) {
        case QEvent::Resize:
            grow();
            return false;
        case QEvent::MouseButtonPress:
        case QEvent::MouseMove:
        case QEvent::MouseButtonRelease:
            return drag(part, *static_cast<QMouseEvent *>(event));
        default:
            return false;
        }
    }

private:
    void grow()
    {
        if (growing_ < 0)
            return;
        // With a viewport of 600 and columns of 500 in all, 200 of them this one's, the others
        // take 300 and this one gets 300.
        const int others = captions_.length() - captions_.sectionSize(growing_);
        captions_.resizeSection(growing_,
                                std::max(grid_.viewport()->width() - others, captions_.sectionSizeHint(growing_)));
    }

    // Rows are taken in their first column, so that a click on an amount never drags.
    bool atEdge(const QWidget &part, QPoint at) const
    {
        if (&part == captions_.viewport())
            return at.y() >= part.height() - grip;
        // A point is at an edge if another row lies 3 pixels below it. Below the last row rowAt()
        // gives -1, so that edge counts too.
        return grid_.columnAt(at.x()) == 0 && grid_.rowAt(at.y()) != grid_.rowAt(at.y() + grip);
    }

    bool drag(QWidget &part, const QMouseEvent &mouse)
    {
        const bool ofCaptions = &part == captions_.viewport();
        const QPoint at = mouse.position().toPoint();
        if (mouse.buttons() != Qt::LeftButton) {
            const bool edge = atEdge(part, at);
            edge ? part.setCursor(Qt::SplitVCursor) : part.unsetCursor();
            // The release that ends a drag is swallowed, as are moves along an edge.
            return std::exchange(top_, std::nullopt) || (edge && mouse.type() == QEvent::MouseMove);
        }
        // top_ is the y at which the height would be zero: captions 20 high, pressed at 18, give
        // -2, and a move to 30 then makes them 32 high.
        if (mouse.type() == QEvent::MouseButtonPress && atEdge(part, at))
            top_ = at.y() - (ofCaptions ? part.height() : grid_.verticalHeader()->defaultSectionSize());
        if (!top_)
            return false;
        const int line = grid_.fontMetrics().height();
        const int height = std::clamp(at.y() - *top_, line, line * tallest);
        if (ofCaptions) {
            captions_.setFixedHeight(height);
            grid_.doItemsLayout();
        } else {
            grid_.verticalHeader()->setDefaultSectionSize(height);
        }
        return true;
    }

    QTableView &grid_;
    QHeaderView &captions_;
    int growing_ = -1;       // a column
    std::optional<int> top_; // of what is being dragged
};

} // namespace

void makeSizesDraggable(QTableView &grid)
{
    // The grid is its parent and deletes it.
    new Sizes(grid);
}
