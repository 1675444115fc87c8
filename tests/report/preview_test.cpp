#include "report/preview.h"

#include <QImage>
#include <gtest/gtest.h>

namespace {

TEST(Preview, ShowsThePageAskedForAtAnyScale)
{
    Document document{.name = "Prueba"};
    for (int i = 0; i < 9; ++i)
        Band(document.pages.emplace_back(), 0).fill(0, 0, 794, 1123, i == 6 ? Shade::Dark : Shade::None);
    PageView view(document, nullptr);
    view.resize(600, 400);
    const auto middle = [&] { return view.grab().toImage().pixelColor(290, 200); };

    for (const double scale : {PageView::fitWidth, PageView::fitPage, 0.5, 3.0}) {
        view.setScale(scale);
        view.goTo(7);
        EXPECT_EQ(view.page(), 7);
        EXPECT_EQ(middle(), QColor(192, 192, 192));
        view.goTo(8);
        EXPECT_EQ(middle(), QColor(Qt::white));
    }
    view.setScale(PageView::fitWidth);
    EXPECT_EQ(view.page(), 8);
    view.goTo(99);
    EXPECT_EQ(view.page(), 9);
}

} // namespace
