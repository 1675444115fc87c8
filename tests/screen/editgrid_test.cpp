// Grids that are typed into.
#include "screen/memorylines.h"

#include "screen/user.h"
#include "workfolder.h"

#include <QClipboard>
#include <QScrollBar>
#include <QVBoxLayout>
#include <gtest/gtest.h>

namespace {

using Numbers = MemoryLines<int>;

// Types and clicks into a small grid of whole numbers held in memory, then compares the numbers
// with what should have been taken. The window gives its own enter and mayClose to the grid, so
// closing it takes in a value still being typed. Keys go to whichever widget has the focus, and
// values() reads the numbers behind the grid, not the cells on screen. The name in column 0 can't
// be written, the number in column 1 can.
struct Column : Window
{
    explicit Column(const std::filesystem::path &folder, int rows) : Window(Kind::Panel, folder, nullptr)
    {
        // The lines are filled behind the grid's back, so it has to reload. No test types a 7,
        // which tells an untouched row from a cleared one, whose number is 0.
        numbers.lines.assign(std::size_t(rows), 7);
        grid.reload();
        body()->addWidget(&grid);
        show();
        // QApplication::focusWidget() is null while no window is active, and the keys are sent
        // there.
        QApplication::setActiveWindow(this);
        grid.setFocus();
    }
    // The grid is a member, though the layout has given it a Qt parent; it is detached while the
    // window is still whole.
    ~Column() override { grid.setParent(nullptr); }

    void enter(QWidget *) override { grid.enter(); }
    bool mayClose() override { return grid.finish(); }

    void press(Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); }
    void click(int row)
    {
        QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.visualRect(grid.model()->index(row, 0)).center());
    }
    std::string values() const
    {
        std::string all;
        for (const int number : numbers.lines)
            all += std::to_string(number) + " ";
        return all;
    }

    // Stands before the grid, which is built from it: members are made in this order and destroyed
    // in reverse. QString::toInt gives 0 for what it can't read, so the setter needs plain digits.
    Numbers numbers{{{{"Name", Mask::text(10)}, [](const int &) { return "a"; }},
                     {{"Number", Mask::number(5)},
                      [](const int &number) { return QString::number(number); },
                      [](int &number, const QString &typed) { number = typed.toInt(); }}},
                    true};
    EditGrid grid{numbers.columns(), EditGrid::Enter::Down, numbers, *this};
};

TEST(EditGrid, AValueBelongsToItsRowHoweverTheCellIsLeft)
{
    const WorkFolder folder;
    Column column(folder, 6);
    User user;
    // Enter takes the 1, Down the 2, Tab the 3 and the click the 4. Row 4 is jumped over and keeps
    // its 7.
    user.type("1\n2");
    column.press(Qt::Key_Down);
    user.type("3\t4");
    column.click(5);
    EXPECT_EQ(column.values(), "1 2 3 4 7 7 ");
    user.type("6\x1b"); // into the row's own cell; Esc takes it and closes
    EXPECT_EQ(column.values(), "1 2 3 4 7 6 ");
    EXPECT_FALSE(column.isVisible());
}

TEST(EditGrid, ARefusedValueKeepsTheUserInItsCell)
{
    const WorkFolder folder;
    Column column(folder, 3);
    User user;
    const auto clickWithATremblingHand = [&] {
        const QPoint cell = column.grid.visualRect(column.grid.model()->index(2, 1)).center();
        // One pixel of movement between press and release could pass for a drag; the refusal has
        // to hold there too.
        QTest::mousePress(column.grid.viewport(), Qt::LeftButton, {}, cell);
        QTest::mouseMove(column.grid.viewport(), cell + QPoint(1, 0));
        QTest::mouseRelease(column.grid.viewport(), Qt::LeftButton, {}, cell + QPoint(1, 0));
    };
    const std::vector<std::function<void()>> ways{
        [&] { column.press(Qt::Key_Down); }, [&] { column.click(2); }, clickWithATremblingHand,
        [&] { column.grid.last(); },         [&] { user.type("\n"); },
    };
    user.type("1-");
    for (const auto &leave : ways) {
        leave();
        QApplication::processEvents();
        EXPECT_TRUE(column.said().startsWith("El número no es válido"));
        EXPECT_EQ(column.grid.row(), 0);
    }
    // With the refused text cleared the 5 stands alone and is taken, which also empties the
    // message.
    column.press(Qt::Key_Delete);
    user.type("5\n");
    EXPECT_EQ(column.values(), "5 7 7 ");
    EXPECT_EQ(column.said(), "");
}

TEST(EditGrid, ACellIsClearedAndPastedIntoLikeASelectedText)
{
    const WorkFolder folder;
    Column column(folder, 3);
    column.press(Qt::Key_Delete);
    User::type("\n");
    column.press(Qt::Key_Backspace);
    User::type("\n");
    // The thousands dot and the line break are dropped on the way: the cell stores 1234.
    QApplication::clipboard()->setText("1.234\n");
    QTest::sendKeyEvent(QTest::Click, QApplication::focusWidget(), Qt::Key_V, "\x16", Qt::ControlModifier);
    User::type("\n");
    EXPECT_EQ(column.values(), "0 0 1234 ");
    column.grid.goTo(2);
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_X, Qt::ControlModifier);
    EXPECT_EQ(QApplication::clipboard()->text(), "1234");
    User::type("\n");
    EXPECT_EQ(column.values(), "0 0 0 ");
}

TEST(EditGrid, WhatIsTypedPastTheLastRowGoesNowhere)
{
    const WorkFolder folder;
    Column column(folder, 2);
    // The 3 has no row; it must not replace the 2 either.
    User::type("1\n2\n3\n");
    EXPECT_EQ(column.values(), "1 2 ");
    column.press(Qt::Key_F2);
    User::type("4\n"); // at the end of what stands there
    EXPECT_EQ(column.values(), "1 24 ");
}

TEST(EditGrid, AnEmptyOneHasNothingToCut)
{
    const WorkFolder folder;
    Column column(folder, 0);
    QApplication::clipboard()->setText("7");
    QTest::keyClick(&column.grid, Qt::Key_X, Qt::ControlModifier);
    EXPECT_EQ(QApplication::clipboard()->text(), "7");
}

TEST(EditGrid, ADoubleClickOpensTheCellOfItsRow)
{
    const WorkFolder folder;
    Column column(folder, 3);
    const QPoint name = column.grid.visualRect(column.grid.model()->index(1, 0)).center();
    // Both clicks fall on the name, yet the 5 goes into the number of that row.
    QTest::mouseClick(column.grid.viewport(), Qt::LeftButton, {}, name);
    QTest::mouseDClick(column.grid.viewport(), Qt::LeftButton, {}, name);
    User::type("5\n");
    EXPECT_EQ(column.values(), "7 5 7 ");
}

TEST(EditGrid, NobodyTypesIntoACellThatHeDoesntSee)
{
    const WorkFolder folder;
    Column column(folder, 200);
    const auto inView = [&] {
        return column.grid.viewport()->rect().contains(column.grid.visualRect(column.grid.currentIndex()));
    };
    for (const char *keys : {"4", "0"}) { // the first key and the next
        column.grid.verticalScrollBar()->setValue(150);
        EXPECT_FALSE(inView());
        User::type(keys);
        EXPECT_TRUE(inView());
    }
}

TEST(EditGrid, ARightClickOpensTheCalculatorWhereAFigureIsTyped)
{
    const WorkFolder folder;
    Column column(folder, 3);
    const auto rightClick = [&](int row, int at) {
        const QPoint place = column.grid.visualRect(column.grid.model()->index(row, at)).center();
        QTest::mouseClick(column.grid.viewport(), Qt::RightButton, {}, place);
        // QTest sends the mouse events alone, so the context menu event that a real right click
        // brings is sent by hand.
        QContextMenuEvent menu(QContextMenuEvent::Mouse, place, column.grid.viewport()->mapToGlobal(place));
        QApplication::sendEvent(column.grid.viewport(), &menu);
        QApplication::processEvents();
        return QApplication::activePopupWidget();
    };
    EXPECT_EQ(rightClick(1, 0), nullptr);
    QWidget *calculator = rightClick(1, 1);
    ASSERT_NE(calculator, nullptr);
    // The calculator starts from the figure in the cell: 7 * 6 = 42. Its Return hands the result
    // over, and the Enter after it stores it.
    QTest::keyClicks(calculator, "*6");
    QTest::keyClick(calculator, Qt::Key_Return);
    User::type("\n");
    EXPECT_EQ(column.values(), "7 42 7 ");
}

TEST(EditGrid, TypingGoesOnAfterALookIntoAnotherWindow)
{
    const WorkFolder folder;
    Column column(folder, 2);
    QWidget other;
    other.show();
    QApplication::processEvents();
    const auto lookAway = [&](const char *typed) {
        QApplication::setActiveWindow(&column);
        User::type(typed);
        QApplication::setActiveWindow(&other);
    };
    // The 12 is still open when the window loses the keyboard; the 34 is added to it and doesn't
    // replace it.
    lookAway("12");
    lookAway("34\n5");
    column.close(); // from outside
    EXPECT_EQ(column.values(), "1234 5 ");
}

TEST(EditGrid, ALetterNeverReplacesAFigure)
{
    const WorkFolder folder;
    Column column(folder, 2);
    User user;
    user.type(" \nx\n");
    column.grid.drop();
    EXPECT_EQ(column.values(), "7 7 ");
    QString searched;
    // Set only now: the x typed before had nobody to go to and still left the 7 alone.
    column.grid.searchTyped = [&](const QString &letter) { searched = letter; };
    user.type("x");
    EXPECT_EQ(searched, "x");
}

} // namespace
