// The view of pages in the preview.
#include "report/preview.h"

#include <QImage>
#include <gtest/gtest.h>

namespace {

TEST(Preview, ShowsThePageAskedForAtAnyScale)
{
    Document document{.name = "Prueba"};
    // Pages are asked for from 1, so the dark one at index 6 is page 7.
    for (int i = 0; i < 9; ++i)
        Band(document.pages.emplace_back(), 0).fill(0, 0, 794, 1123, i == 6 ? Shade::Dark : Shade::None);
    PageView view(document, nullptr);
    view.resize(600, 400);
    // A point near the middle of the window shows the page itself at each scale, not its
    // surroundings.
    const auto middle = [&] { return view.grab().toImage().pixelColor(290, 200); };

    for (const double scale : {PageView::fitWidth, PageView::fitPage, 0.5, 3.0}) {
        view.setScale(scale);
        view.goTo(7);
        EXPECT_EQ(view.page(), 7);
        EXPECT_EQ(middle(), QColor(192, 192, 192));
        view.goTo(8);
        EXPECT_EQ(middle(), QColor(Qt::white));
    }
    // A new scale must keep the current page, and a number past the end stops at the last one.
    view.setScale(PageView::fitWidth);
    EXPECT_EQ(view.page(), 8);
    view.goTo(99);
    EXPECT_EQ(view.page(), 9);
}

TEST(Preview, TurnsToEveryPageWhenSeveralAreInSight)
{
    const Document document{.name = "Prueba", .landscape = true, .pages = std::deque<Page>(5)};
    PageView view(document, nullptr);
    view.resize(900, 1300);
    view.show();
    view.setScale(0.5);
    // The order also turns back, from 5 to 4, where both pages may already be in sight.
    for (const int page : {1, 2, 5, 4}) {
        view.goTo(page);
        EXPECT_EQ(view.page(), page);
    }
}

} // namespace
