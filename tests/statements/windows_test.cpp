// The way from the question before the balance listing to its preview or its printer, by keyboard.
#include "statements/windows.h"

#include "report/preview.h"
#include "screen/user.h"
#include "statements/sample.h"

#include <deque>
#include <fstream>

namespace {

class BalanceListing : public testing::Test
{
protected:
    BalanceListing() { sample.balance("1.", "1"); }

    // Lists a chapter and types these keys, one text into each window that opens. Returns for each
    // window whether it was the preview.
    std::vector<bool> list(const char *chapter, std::deque<QString> keys)
    {
        std::vector<bool> previews;
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, [&] {
            QWidget *window = QApplication::activeModalWidget();
            if (window == nullptr)
                return;
            previews.push_back(dynamic_cast<PreviewWindow *>(window) != nullptr);
            QApplication::setActiveWindow(window);
            for (const QChar key : keys.empty() ? "\x1b" : keys.front())
                QTest::keyClick(QApplication::focusWidget(), key.toLatin1());
            if (!keys.empty())
                keys.pop_front();
        });
        look.start(10);
        rbalance(desk, sample.filing, chapter);
        return previews;
    }

    Sample sample;
    User user;
    Window desk{Window::Kind::Panel, sample.tables, nullptr};
};

TEST_F(BalanceListing, IsShownUnlessCancelledOrEmpty)
{
    EXPECT_EQ(list("1", {"Marzo\r", "\x1b"}), (std::vector{false, true}));
    EXPECT_EQ(list("1", {"Marzo\x1b"}), std::vector{false});
    EXPECT_EQ(list("2", {"Marzo\r"}), std::vector{false});
    EXPECT_TRUE(user.read.empty());
}

TEST_F(BalanceListing, NamesAPrinterThatIsMissing)
{
    std::ofstream(sample.folder / "QZPRN.INI") << "IMPRESORA=Ninguna de este mundo\n";
    EXPECT_EQ(list("1", {"\tI\r"}), std::vector{false});
    ASSERT_EQ(user.read.size(), 1);
    EXPECT_NE(user.read[0].find("impresora"), std::string::npos);
}

} // namespace
