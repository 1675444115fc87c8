// Selection lists and views.
#include "screen/list.h"

#include "company/windows.h"
#include "refdata/windows.h"
#include "screen/desk.h"

namespace {

// Opens selection lists and views, types into them as a user would, and checks which rows remain
// and which one is chosen. The selection lists are modal: User::in runs the call that opens one,
// uses the window from a timer, and the call then returns the choice. The views stay open beside
// the test and are fetched with opened. Filters are reached by their position among the line
// edits, and keys typed in the list itself end up in one of them.
constexpr char noRows[] = "No hay registros que cumplan la condicion";

class Lists : public AtDesk
{
protected:
    static std::vector<std::string> column(Window &window, int number)
    {
        Grid &grid = dynamic_cast<ListWindow &>(window).grid();
        std::vector<std::string> texts;
        // Counts the rows that the model has loaded so far, which may be fewer than the table has.
        // The test of the screenful depends on this.
        for (int row = 0; row < grid.model()->rowCount(); ++row)
            texts.push_back(toText(grid.model()->index(row, number).data().toString()));
        return texts;
    }
    static void goToFilter(Window &window, int number)
    {
        // The number follows the order in which findChildren gives the line edits, so a filter
        // added in front shifts the ones after it. Coming by Tab selects the old text, and the
        // next keys replace it.
        window.findChildren<QLineEdit *>()[number]->setFocus(Qt::TabFocusReason);
    }
};

TEST_F(Lists, WhatIsTypedInTheListGoesToAFilter)
{
    int branch = 0;
    User::in([&] { branch = wqz0240(desk); },
             [&](Window &list) {
                 user.type("11");
                 // Digits go to the filter of the code, which is a lower bound: "11" keeps 11 and
                 // 12. Once they are erased, letters go to the name instead.
                 EXPECT_EQ(column(list, 0), (Boxes{"11", "12"}));
                 press(Qt::Key_Backspace);
                 press(Qt::Key_Backspace);
                 user.type("transp\n");
             });
    EXPECT_EQ(branch, 6);
}

TEST_F(Lists, ACodeTypedInTheListFindsItsOwnRow)
{
    std::string currency;
    User::in([&] { currency = wqz01p0(desk); },
             [&](Window &list) {
                 user.type("us"); // as in "Unidad Reajustable", which comes first
                 EXPECT_EQ(column(list, 0), (Boxes{"UR", "US"}));
                 // UR stands first, yet Enter takes US, because a code equal to what was typed
                 // wins over a name that contains it.
                 user.type("\n");
             });
    EXPECT_EQ(currency, "US");
}

TEST_F(Lists, ASearchMindsNoCapitalsNorAccentsAndChoosesNothingWhereItFindsNothing)
{
    std::string country;
    User::in([&] { country = wqz01y0(desk); },
             [&](Window &list) {
                 goToFilter(list, 1);
                 user.type("belgicax\n");
                 // With no row found, Enter neither closes the list nor chooses. Taking away the
                 // "x" leaves "belgica", which finds the country without its accent.
                 EXPECT_TRUE(list.isVisible());
                 press(Qt::Key_Backspace);
                 user.type("\n");
                 EXPECT_FALSE(list.isVisible());
             });
    EXPECT_EQ(country, "BE");
}

TEST_F(Lists, WhatAFilterHasNoRoomForGoesToTheNext)
{
    std::optional<AnyRow> rate;
    // The currency filter is full after "us", so the digits go on into the date filter without a
    // Tab.
    User::in([&] { rate = wqz02e0(desk); }, [&](Window &) { user.type("us 31032015\n"); });
    ASSERT_TRUE(rate);
    EXPECT_EQ(rate->text(TIPOCAMB::MonId) + rate->date(TIPOCAMB::TipCamFec).shown(), "US31/03/2015");
}

TEST_F(Lists, AFilterNarrowsTheListAsItIsTyped)
{
    int branch = -1;
    User::in([&] { branch = wqz0240(desk); },
             [&](Window &list) {
                 goToFilter(list, 0);
                 user.type("10\tt\t\t\t\t\t");
                 EXPECT_EQ(column(list, 1), (Boxes{"IT", "OT"}));
                 goToFilter(list, 4);
                 user.type("w");
                 press(Qt::Key_F5);
                 EXPECT_TRUE(shows(list, noRows));
                 // Tries to copy while the grid has no row at all, which must do no harm to the
                 // list.
                 QTest::keyClick(&dynamic_cast<ListWindow &>(list).grid(), Qt::Key_C, Qt::ControlModifier);
                 press(Qt::Key_Backspace);
                 press(Qt::Key_F5);
                 EXPECT_FALSE(shows(list, noRows));
                 goToFilter(list, 0);
                 user.type("12\n"); // chooses from the rows that he sees
             });
    EXPECT_EQ(branch, 12);
    User::in([&] { branch = wqz0240(desk); }, [&](Window &) { user.type("\x1b"); });
    // Leaving with Esc gives 0, and not the 12 chosen before.
    EXPECT_EQ(branch, 0);
}

TEST_F(Lists, FilingsAreThoseOfOneEntityTypeFromADateOn)
{
    for (const Filing &filing : {Filing{"A", "0001", {31, 12, 2009}}, Filing{"A", "0010", {31, 3, 2010}},
                                 Filing{"A", "0002", {30, 6, 2010}}, Filing{"M", "0001", {30, 6, 2010}}})
        add(tables, Row<PARAME>().set(filing));
    // The filing of type M stays out although it shares its number and date with others.
    User::in([&] { wqz0021(desk, "A"); },
             [&](Window &list) {
                 EXPECT_EQ(column(list, 0), (Boxes{"0001", "0002", "0010"}));
                 goToFilter(list, 1);
                 user.type("310310");
                 list.refresh();
                 // The date is an inclusive lower bound: 0010, of that very day, stays and 0001,
                 // of December 2009, goes.
                 EXPECT_EQ(column(list, 0), (Boxes{"0002", "0010"}));
             });
}

TEST_F(Lists, RowsComeByTheScreenfulUpToALimit)
{
    clear<TIPOCAMB>(tables);
    const auto rate = [](int day) { return Row<TIPOCAMB>().set(TIPOCAMB::TipCamFec, Date(1, 1, 1980).plusDays(day)); };
    Group group(tables);
    for (int day = 0; day < 10000; ++day)
        group.insert(rate(day));
    group.commit();
    User::in([&] { wqz02e0(desk); },
             [&](Window &list) {
                 EXPECT_LT(column(list, 0).size(), 500);
                 press(Qt::Key_End, Qt::ControlModifier);
                 // Exactly 10000 rows are still within the limit, so going to the end loads them
                 // all and says nothing. The row added next is the one too many.
                 EXPECT_EQ(told(), Boxes());
                 add(other, rate(10000));
                 list.refresh();
                 press(Qt::Key_End, Qt::ControlModifier);
                 press(Qt::Key_End, Qt::ControlModifier);
                 // The end is asked for twice, but the limit is told once.
                 EXPECT_EQ(told(), Boxes{"Numero de lineas excedio el limite de 10000"});
                 EXPECT_EQ(column(list, 0).size(), 10000);
             });
}

TEST_F(Lists, CoefficientsComeByTypeAndEachFilterCountsByItself)
{
    clear<COEFICIE>(tables);
    for (const auto &[type, year, month] :
         {std::tuple{7, 2010, 6}, {2, 2011, 7}, {2, 2011, 5}, {2, 2009, 8}, {1, 2012, 9}})
        add(tables,
            Row<COEFICIE>().set(COEFICIE::coeftpo, type).set(COEFICIE::coefanio, year).set(COEFICIE::coefmes, month));
    wvercoef(desk);
    auto &view = opened<ListWindow>();
    // The months show the order by type, year and month: type 1 gives 9, type 2 gives 8 of 2009
    // and then 5 and 7 of 2011, and type 7 gives 6.
    EXPECT_EQ(column(view, 1), (Boxes{"9", "8", "5", "7", "6"}));
    goToFilter(view, 0);
    // Year and month are separate lower bounds, not one date: May 2011 is after June 2010, but its
    // month 5 is below 6 and the row goes. The type chosen next then drops type 1, which leaves
    // two rows.
    user.type("2010\t6\t");
    User::in([&] { view.command("coef"); }, [&](Window &types) { types.next(), types.confirm(); });
    view.refresh();
    EXPECT_EQ(column(view, 2), (Boxes{"Índice de Precios al Consumo (IPC)", ""}));
    EXPECT_TRUE(shows(view, "Índice de Precios al Consumo (IPC)"));
}

TEST_F(Lists, RatingsAreFoundByAnyPartOfTheCountrysName)
{
    add(tables, Row<CALPAISE>().set(CALPAISE::paicod, "VD").set(CALPAISE::paicalcod, "ZZ"));
    wverpais(desk);
    auto &view = opened<ListWindow>();
    goToFilter(view, 0);
    user.type("ALDOR\n");
    // In a view, Enter chooses nothing and must leave the window open.
    ASSERT_TRUE(view.isVisible());
    EXPECT_EQ(column(view, 0).front(), "Valdoria");
    EXPECT_EQ(column(view, 2).back(), "nada");
}

} // namespace
