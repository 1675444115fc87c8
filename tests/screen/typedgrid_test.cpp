// Typed grids, with the fixed-asset table and the statement of changes in equity for members.
#include "screen/typedgrid.h"

#include "company/company.h"
#include "equity/equity.h"
#include "equity/windows.h"
#include "fixedassets/windows.h"
#include "screen/desk.h"
#include "setup/setup.h"

namespace {

// Types into the grids of fixed assets and of changes in equity, and then checks what their
// windows show and what they stored. The fixture first sets up the tables for this filing. Closing
// a grid is what stores it, so most checks follow the call of in, which closes the window after
// its use. Rows are read and changed through a second session, which also plays the other user.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

class Typed : public AtDesk
{
protected:
    Typed() { piniciar(tables, filing); }

    void in(void (*open)(Window &, const Filing &), const std::function<void(TypedWindow &)> &use)
    {
        User::in([&] { open(desk, filing); }, [&](Window &window) { use(dynamic_cast<TypedWindow &>(window)); });
    }

    // The figures that a row shows.
    static std::string shown(TypedWindow &window, int row)
    {
        // Leaves out the heading and the hidden columns. Zero decimals are cut, so 100,00 reads
        // "100" while 12,50 stays whole.
        QStringList cells;
        for (int column = 1; column < window.grid().model()->columnCount(); ++column)
            if (!window.grid().isColumnHidden(column))
                cells << window.grid().model()->index(row, column).data().toString().remove(",00");
        return cells.join(' ').toStdString();
    }

    // Reads through the other session, and so sees what was stored and not what a window still
    // holds.
    Row<BUSOIMP> asset(const char *heading) { return other.find(BUSOIMP::ibusoimp, filing, heading).value(); }
};

TEST_F(Typed, EachValueGoesIntoItsOwnColumnAndGroupsAddUp)
{
    in(wcuadrob, [](TypedWindow &window) {
        press(Qt::Key_Left);
        User::type("\n9");                // the opening value takes nothing
        User::type("\t100\t-30\t5\t200"); // the last one in the next row: hidden columns are passed
        // The last two columns stay at 0 until the totals are asked for.
        EXPECT_EQ(shown(window, 1), "0 100 -30 5 0 0");
        window.command("cambiar");
        User::type("1\t-2\t12,5\t40");
        window.command("totalizar");
        EXPECT_EQ(window.grid().row(), 2);
        // Here 0 + 1 - 2 + 40 gives 39, and the 200 typed before less 39 gives 161. The 12,50
        // takes no part in the sum.
        EXPECT_EQ(shown(window, 2), "0 1 -2 12,50 40 39 161");
        // The group adds up its assets: 75 (100 - 30 + 5) and 200 make 275, less 39 is 236. The
        // column of the 12,50 is not added and shows 0.
        EXPECT_EQ(shown(window, 0), "0 1 -2 0 40 39 236");
        window.command("cambiar");
        EXPECT_EQ(shown(window, 0), "0 300 -30 5 275 236");
        User::type("7\x1b");
    });
    // The 7 took the place of the 200, so the group is 100 + 7. Leaving adds up again without the
    // command.
    EXPECT_EQ(asset("01")[BUSOIMP::busoimp2], Amount(107));
    EXPECT_EQ(asset("02")[BUSOIMP::busoimp2], Amount(0));
    EXPECT_EQ(told(), Boxes{});
}

TEST_F(Typed, NobodyUndoesWhatAnotherStoredMeanwhile)
{
    in(wcuadrob, [&](TypedWindow &) {
        for (const char *heading : {"011", "012"})
            other.save(asset(heading).set(BUSOIMP::busoimp4, 50));
        User::type("\n8");
    });
    EXPECT_EQ(asset("011")[BUSOIMP::busoimp2], Amount(8));
    EXPECT_EQ(asset("011")[BUSOIMP::busoimp4], Amount(50));
    // The group takes in the 50 that the other session gave to each of two assets, though this
    // window was opened before.
    EXPECT_EQ(asset("01")[BUSOIMP::busoimp4], Amount(100));
    EXPECT_EQ(told(), Boxes{});
    in(wcuadrob, [&](TypedWindow &) {
        other.save(asset("011").set(BUSOIMP::busoimp2, 60)); // the same cell
        User::type("\n9");
    });
    // Both changed the same cell, so the value stored first stays and the user is told once.
    // Above, the two had changed different columns of a row, and both values were kept.
    EXPECT_EQ(asset("011")[BUSOIMP::busoimp2], Amount(60));
    EXPECT_EQ(told().size(), 1);
}

TEST_F(Typed, WhatCannotBeStoredStaysUntilItsUserGivesItUp)
{
    in(wcuadrob, [&](TypedWindow &window) {
        user.yes = false;
        User::type("\n9999999999999\n1\x1b"); // their sum has no room
        ASSERT_TRUE(window.isVisible());
        // The first box tells of the failure and the second is this question. Answered with no, it
        // keeps the window open with its figures.
        EXPECT_EQ(told().at(1), "Descarta modificaciones (S/N)");
        EXPECT_EQ(shown(window, 2), "0 1 0 0 0 0");
        // The window is closed after this use, which now has to be able to discard.
        user.yes = true;
    });
    // Not even the 1, which had room by itself, was stored.
    EXPECT_EQ(asset("012")[BUSOIMP::busoimp2], Amount(0));
}

TEST_F(Typed, ClosedCellsArePassedAndARefusedValueKeepsTheCursor)
{
    TypedColumn column = typedColumn("Aumentos", BUSOIMP::busoimp2);
    column.closed = [](const AnyRow &row) { return row.text(BUSOIMP::busocod) == "012"; };
    column.refuses = [](const AnyRow &, const QString &value) {
        return value.startsWith('-') ? Refusal("No") : Refusal();
    };
    std::string stored;
    const TypedGrid grid{.title = "",
                         .help = 0,
                         .rows = [&] { return allOf(tables.rows(BUSOIMP::ibusoimp, filing, Beginning{"01"})); },
                         .store =
                             [&](const auto &rows) {
                                 // Starts afresh, so that the text holds the rows of the latest
                                 // call alone.
                                 stored.clear();
                                 for (const AnyRow &row : rows)
                                     stored += row.decimal(BUSOIMP::busoimp2).stored(0);
                             },
                         .columns = {{Column::of("Rubro", BUSOIMP::busocod)}, column}};
    User::in([&] { TypedWindow(desk, grid).runModal(); }, [](Window &) { User::type("-1\n1\n2\t3\n"); });
    // One digit for each row. The refused -1 keeps the cursor in the first row, where 1 replaces
    // it; then come 2, the 0 of the closed 012 that Tab passes, 3, and two rows left at 0.
    EXPECT_EQ(stored, "120300");
    EXPECT_EQ(told(), Boxes{"No"});
}

TEST_F(Typed, TheChangesInEquityAreCheckedAsTheirUserSeesThem)
{
    other.save(other.find(BALANCE::ibalanc2, filing, "3.")->set(BALANCE::impperact, 15));
    in(wevpatne, [&](TypedWindow &window) {
        const auto type = [&](int row, const char *keys) {
            // Ends the edit under way before moving, so that the keys begin in the row asked for.
            window.grid().finish(), window.grid().goTo(row), User::type(keys);
        };
        type(0, "99");               // a caption, whose amounts nobody sees on paper
        type(1, "10\n\n10");         // at the start, and adjusted
        type(16, "0\t0\t0\t0\t5\n"); // the result
        type(17, "10\t0\t0\t0\t5");
        type(19, "15");
        // One less than the 15 of the lines above and of account 3., so this single figure fails
        // two checks.
        type(24, "14");
        User::in([&] { window.command("validar"); }, [](Window &) {});
        // The list of errors was modal and took the activation. The grid needs it back before more
        // is typed.
        QApplication::setActiveWindow(&window);
        const std::string name = toText(window.grid().model()->index(0, 0).data().toString().trimmed());
        std::vector<std::string> found;
        for (const auto &finding : tables.rows(ERRORES::ierrores, filing, userName()))
            found.push_back(finding[ERRORES::ErrMsg]);
        EXPECT_EQ(found,
                  (Boxes{name + ": los importes de un título no se imprimen ni se suman",
                         "PATRIMONIO TOTAL, Capital: el importe 14,00 difiere de la suma de sus renglones, 15,00",
                         "PATRIMONIO TOTAL: el Patrimonio Total 14,00 difiere del importe de la cuenta 3., 15,00"}));
        type(24, "15");
        type(0, "0");
        // With the two figures corrected no list of errors opens, and a plain box says so. That is
        // why this call does without User::in.
        window.command("validar");
        // The last figure, 15, is the sum of the row, 10 + 5, which nobody typed.
        EXPECT_EQ(shown(window, 17), "10 0 0 0 5 15");
    });
    EXPECT_EQ(told(), Boxes{"No hay errores de validación"});
}

} // namespace
