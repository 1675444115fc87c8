// The monthly tables, at the keyboard.
#include "solvency/solvency.h"

#include "premiumschedules/premiumschedules.h"
#include "screen/atlines.h"
#include "solvency/months.h"

namespace {

// Gives the window tests a known set of indices. The coefficient of a month is the index of the
// report month divided by its own: January has 150 / 100 = 1.5, March has 1, and February, which
// has no index, shows 0.
class MonthlyTables : public AtLines
{
protected:
    MonthlyTables()
    {
        clear<COEFICIE>(tables);
        for (const auto &[month, index] : {std::pair(1, 100), {3, 150}})
            add(tables, Row<COEFICIE>()
                            .set(COEFICIE::coefanio, 2015)
                            .set(COEFICIE::coefmes, month)
                            .set(COEFICIE::coeftpo, 4)
                            .set(COEFICIE::coefval, index));
    }

    // Lines are stored under this row; the last test removes it and expects the entry to be
    // refused.
    Row<TRANSFER> transfer = add(tables, Row<TRANSFER>().set(filing));
};

TEST_F(MonthlyTables, EachKeepsItsOwnMonthsAndShowsThemAdjusted)
{
    // For each window the keys that enter one line, and the cells expected when it is opened
    // again. In the first, 100 and 10 at 1.5 become 150 and 15, so the net of 90 becomes 135.
    const struct
    {
        void (*open)(Window &, const Filing &);
        const char *keys, *shown;
    } members[] = {
        {ti3i, "1\n2015\t100\t10\n", "1|2015|1,500000|100,00|150,00|10,00|15,00|90,00|135,00"},
        {ti3ii, "3\t15\t1\t2\t", "3|2015|1,000000|1,00|1,00|2,00|2,00|-1,00|-1,00"},
        {ti4i, "1\t2015\t100\t20\t10\t4\n",
         "1|2015|1,500000|100,00|150,00|20,00|30,00|10,00|15,00|110,00|165,00|4,00|6,00|159,00"},
        {ti4ii, "1\t2015\t100\t20\t10\t4\n",
         "1|2015|1,500000|100,00|150,00|20,00|30,00|10,00|15,00|4,00|110,00|165,00|6,00|159,00"},
        {ti4iii, "2\t2015\t7\n", "2|2015|0,000000|7,00|0,00|0,00|0,00|0,00|0,00|7,00|0,00|0,00|0,00|0,00"},
        {[](Window &desk, const Filing &of) { tprimsin(desk, of, "C"); }, "2015\t2\t5\t1\n", "2015|2|5,00|1,00|4,00"},
    };
    // Everything is entered before anything is checked, so a window that wrote among the months of
    // another would be noticed in the second loop.
    for (const auto &member : members)
        inForm(member.open, [&](HeaderForm &) { User::type(member.keys); });
    for (const auto &member : members) {
        inForm(member.open, [&](HeaderForm &form) {
            // The stored line and the empty one that waits for the next entry.
            EXPECT_EQ(form.lines().rows(), 2);
            EXPECT_EQ(line(form, 0), member.shown);
        });
    }
    EXPECT_EQ(claimMonths(other, filing, "R").at(0).paid, 7);
    EXPECT_EQ(premiumMonths(other, filing, "G").at(0).premiums, 100);
    EXPECT_EQ(told(), Boxes());
}

// Enter moves through month and year and stores the line at the first amount, so a column of
// figures can be entered with that key alone. The test also types a key over itself and confirms
// from a cell before the amount.
TEST_F(MonthlyTables, EnterGoesOnUpToTheFirstAmountAndConfirmingStoresFromAnyCell)
{
    inForm(ti3i, [&](HeaderForm &form) {
        User::type("\t\t\n1\n2015\n90\n"); // the empty line is passed without a word
        press(Qt::Key_Up);
        User::type("1\n2015\n91\n"); // its own key, typed over a stored line
        press(Qt::Key_Down);
        // No Enter follows the year. confirm() must store the line from there, with an amount of
        // 0.
        User::type("2\n2015");
        form.confirm();
        // Two stored lines and the empty one: retyping 1/2015 replaced the 90 by 91 and added no
        // row.
        EXPECT_EQ(form.lines().rows(), 3);
    });
    const auto months = premiumMonths(other, filing, "G");
    EXPECT_EQ(months.at(0).premiums, 91);
    EXPECT_EQ(months.at(1).premiums, 0);
    EXPECT_EQ(told(), Boxes());
}

// Changes a line through a second set of tables while the window shows it. Moving among its cells
// must not hold the row; the first typed key must hold it and bring in the change, and storing
// must let it go.
TEST_F(MonthlyTables, AStoredLineIsReadAgainAndHeldFromTheFirstKey)
{
    inForm(ti3i, [&](HeaderForm &form) {
        User::type("1\n2015\n100\n");
        press(Qt::Key_Up);
        auto theirs = other.find(SOLVPRI1::ii3i11).value();
        other.save(theirs.set(SOLVPRI1::solvprianu, 7));
        User::type("\t\t");
        EXPECT_FALSE(heldByUser(theirs));
        User::type("2");
        EXPECT_TRUE(heldByUser(theirs));
        // Column 5 is the annulments, so the 7 saved from elsewhere has replaced what the window
        // read before.
        EXPECT_EQ(form.lines().value(0, 5), "7.00");
        User::type("\n");
        EXPECT_FALSE(heldByUser(theirs));
    });
}

TEST_F(MonthlyTables, EarlierMonthsAreClosedButInTheExemptFiling)
{
    inForm(ti3i, [](HeaderForm &) { User::type("12\t2014\t5\n"); }); // the 5 begins the next line
    EXPECT_EQ(premiumMonths(other, filing, "G").at(0).premiums, 0);

    // A month long before this filing's quarter takes an amount in ti3i, but the type "A" table
    // stays closed even here and stores 0.
    const Filing exempt{"A", "0016", Date(30, 6, 2013), 0};
    // The base class and the fixture provide for their own filing, so this one needs both rows
    // before a line can be stored.
    add(tables, Row<ENTREGAS>().set(exempt));
    add(tables, Row<TRANSFER>().set(exempt));
    User::in([&] { ti3i(desk, exempt); }, [](Window &) { User::type("12\t2011\t5\n"); });
    User::in([&] { tprimsin(desk, exempt, "A"); }, [](Window &) { User::type("2011\t12\t5\n"); });
    EXPECT_EQ(premiumMonths(other, exempt, "G").at(0).premiums, 5);
    EXPECT_EQ(premiumMonths(other, exempt, "A").at(0).premiums, 0);
}

TEST_F(MonthlyTables, AFigureThatIsRefusedKeepsTheWindowOpen)
{
    inForm(ti3i, [&](HeaderForm &form) {
        // Escape would leave the window, but the malformed figure is refused first and the window
        // stays with its message.
        User::type("1\n2015\n41.000.00\x1b");
        EXPECT_TRUE(form.isVisible());
        EXPECT_TRUE(form.said().startsWith("El número no es válido"));
        press(Qt::Key_Delete);
        // With a valid figure in its place the line is stored, and Escape closes the window.
        User::type("41\n\x1b");
        EXPECT_FALSE(form.isVisible());
    });
    EXPECT_EQ(premiumMonths(other, filing, "G").at(0).premiums, 41);
}

TEST_F(MonthlyTables, TheDeleteOfAClosedMonthSaysThatItsAmountsAreLost)
{
    // Answering no leaves both lines where they are, so the second round still finds the open
    // month at row 1.
    user.yes = false;
    inForm(ti3i, [&](HeaderForm &form) {
        // The closed December 2014 has no amount to stop at, so the 1 after it is already the
        // month of the next line.
        User::type("12\n2014\n1\n2015\n5\n");
        for (const int row : {0, 1}) {
            form.lines().grid().goTo(row);
            form.remove();
        }
    });
    const std::string question = "Realmente desea eliminar estos datos? ";
    EXPECT_EQ(told(), (Boxes{question + "\nSus importes no se pueden volver a escribir.", question}));
}

TEST_F(MonthlyTables, TheKeysOfTheViewMenuLeadThroughTheLinesAndStoreTheOneTheyLeave)
{
    inForm(ti3i, [&](HeaderForm &form) {
        // The comma operator presses the key first and then gives the row the cursor reached.
        const auto rowAfter = [&](Qt::Key key) { return press(key, Qt::ControlModifier), form.lines().grid().row(); };
        User::type("1\t2015\t100\n2\t2015\t200\n");
        EXPECT_EQ(rowAfter(Qt::Key_Home), 0);
        EXPECT_EQ(rowAfter(Qt::Key_PageUp), 0);
        EXPECT_EQ(rowAfter(Qt::Key_PageDown), 1);
        form.command("QZ_FIRST"); // the menu's own commands are the header's
        // Two tabs lead from the month to the amount of the second line. The 250 is stored because
        // End leaves that line, not because of Enter.
        User::type("\t\t250");
        EXPECT_EQ(rowAfter(Qt::Key_End), 2);
        EXPECT_EQ(cursorIn(form), "Mes");
    });
    EXPECT_EQ(premiumMonths(other, filing, "G").at(1).premiums, 250);
    EXPECT_EQ(told(), Boxes());
}

// The year goes to 2014, whose month is closed, and back to 2015. The 100 typed before must
// survive that detour: 100 less the 7 of annulments leaves 93.
TEST_F(MonthlyTables, TypedAmountsSurviveAKeyThatIsPutBack)
{
    inForm(ti3i, [&](HeaderForm &) {
        User::type("1\t2015\t100");
        press(Qt::Key_Backtab);
        User::type("2014");
        press(Qt::Key_Backtab);
        User::type("\t2015\t\t7\n");
    });
    EXPECT_EQ(premiumMonths(other, filing, "G").at(0).net(), 93);
}

// While the window is open the SOLVPRI row is held. Storing or deleting a line also needs the
// filing's ENTREGAS row free and its TRANSFER row present, and fails with a message otherwise.
TEST_F(MonthlyTables, OnlyTheHeaderIsHeldAndEveryLineNeedsTheFiling)
{
    inForm(ti3i, [&](HeaderForm &form) {
        User::type("1\t2015\t100\n");
        EXPECT_TRUE(heldByUser(*other.find(SOLVPRI::ii3i)));
        // The block limits the lock's life: at its end ENTREGAS is free again and the same delete
        // can succeed.
        form.lines().grid().goTo(0);
        {
            const auto held = other.tryLock(*other.find(ENTREGAS::ientreg1, filing));
            ASSERT_TRUE(held);
            form.remove();
            EXPECT_EQ(told().back(), "Entregas reservado por otro");
        }
        add(other, Row<TRANSFER>().set(filing).set(TRANSFER::ImpNroTrf, 3));
        form.remove();
        EXPECT_EQ(stamp(), 3);
        // Reading the messages also empties them, so the count of two further down starts afresh.
        told();
    });
    other.remove(transfer);
    inForm(ti3i, [](HeaderForm &) { User::type("1\t2015\n"); });
    EXPECT_EQ(told(), Boxes(2, "No existe Transferencias."));
    EXPECT_FALSE(other.find(SOLVPRI1::ii3i12, filing));
}

} // namespace
