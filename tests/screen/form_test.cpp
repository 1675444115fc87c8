// The frame of forms, tried on the exchange rates.
#include "screen/form.h"

#include "balancewindow/balancewindow.h"
#include "refdata/windows.h"
#include "screen/desk.h"
#include "screen/rowform.h"

namespace {

// Works forms as a user at the keyboard would and compares three things: what is on screen, what
// is stored and which boxes were told. The exchange rates are tried in a window that stays open
// beside the desk, with a second user's tables to read what is stored, take locks and change rows
// in between. Further down, forms are opened for one task and run modally, so their keys have to
// be typed from inside User::in. As told() empties the list of boxes, each look covers just what
// came after the look before.
const Date march(31, 3, 2015), april(1, 4, 2015);
constexpr char dropChanges[] = "Descarta modificaciones (S/N)";
constexpr char reallyDelete[] = "Realmente desea eliminar estos datos? ";
constexpr char held[] = "Registro  reservado por otro";
constexpr char gone[] = "No se encontro el registro";

class Rates : public AtDesk
{
protected:
    Rates()
    {
        // With nothing else in the table EU is the first row and US the last, which the tests that
        // step through the rows count on. The rows must be stored before the window opens, since
        // it starts on the first one.
        clear<TIPOCAMB>(tables);
        addRate("EU", march, 30);
        addRate("US", march, 25);
        ttipocam(desk, refreshDetailTotals);
        form = &opened<Form>();
    }

    void addRate(const char *currency, Date date, int value)
    {
        add(other, Row<TIPOCAMB>()
                       .set(TIPOCAMB::MonId, currency)
                       .set(TIPOCAMB::TipCamFec, date)
                       .set(TIPOCAMB::TipCamImp, value));
    }
    std::optional<Row<TIPOCAMB>> row(const char *currency, Date date = march)
    {
        // Looked up through the second user's tables, so this is what is stored and not what the
        // form has in hand. Empty if there is no such row.
        return other.find(TIPOCAMB::itipocam, currency, date);
    }
    std::string rate(const char *currency, Date date = march)
    {
        const auto stored = row(currency, date);
        // Two decimals here, while the form shows five: a rate of 25 is "25.00" stored and
        // "25.00000" on screen.
        return stored ? (*stored)[TIPOCAMB::TipCamImp].stored(2) : "none";
    }
    std::string shown(const AnyField &field) { return toText(form->input(field).value()); }
    bool cursorOn(const AnyField &field) { return form->input(field).widget()->hasFocus(); }
    void click(const AnyField &field)
    {
        // The form may refuse to let go of the field that is left, so the cursor can be back there
        // once the events have run.
        form->input(field).widget()->setFocus(Qt::MouseFocusReason);
        QApplication::processEvents();
    }

    // A child of the desk; the fixture only points to it.
    Form *form;
};

TEST_F(Rates, AKeyDecidesBetweenChangingAndInserting)
{
    EXPECT_EQ(shown(TIPOCAMB::MonId), "EU");
    // The Enter after the date completes the key and so decides: US has a row for March, which
    // makes this a change. For 1 April there is none, and the same keys lead to an insert.
    user.type("us\n31/3/15\n");
    EXPECT_TRUE(shows(*form, "Modificar"));
    user.type("25,5\tn\t");
    EXPECT_EQ(rate("US"), "25.50");
    EXPECT_EQ(shown(TIPOCAMB::tipcammod), "N"); // it stays on screen

    user.type("us\n01042015\n");
    EXPECT_TRUE(shows(*form, "Insertar"));
    EXPECT_EQ(shown(TIPOCAMB::TipCamImp), "0.00000");
    user.type("26\n\n");
    EXPECT_EQ(rate("US", april), "26.00");
    EXPECT_EQ(shown(TIPOCAMB::MonId), ""); // ready for the next one
    EXPECT_TRUE(cursorOn(TIPOCAMB::MonId));
    EXPECT_EQ(told(), Boxes());
}

TEST_F(Rates, WhatCantBeTakenKeepsTheUserOnTheField)
{
    user.type("xx\n");
    EXPECT_EQ(told(), Boxes{"No existe Monedas."});
    user.type("euro\n"); // whose beginning is a code
    EXPECT_EQ(told(), Boxes{"\"EURO\" no es un código (F4 muestra la lista)"});
    EXPECT_TRUE(cursorOn(TIPOCAMB::MonId));
    user.type("us\n31/02/2015\n");
    EXPECT_EQ(told(), Boxes{"La fecha no es válida"});
    click(TIPOCAMB::tipcammod); // no way around it either
    EXPECT_EQ(told(), Boxes{"La fecha no es válida"});
    EXPECT_TRUE(cursorOn(TIPOCAMB::TipCamFec));
    // The refused date is still in the field; it is selected so that the new one replaces it.
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_A, Qt::ControlModifier);
    user.type("310315\n1234567");
    form->confirm();
    // None of these keys may reach the next field or store anything: the amount still doesn't fit,
    // so the cursor stays and the rate remains 25.
    user.type("\n5\t7\n"); // typed ahead
    EXPECT_TRUE(form->said().startsWith("El número no cabe en el campo"));
    EXPECT_TRUE(cursorOn(TIPOCAMB::TipCamImp));
    EXPECT_EQ(rate("US"), "25.00");
}

TEST_F(Rates, ARowIsHeldFromItsKeyUntilTheUserLeavesIt)
{
    EXPECT_FALSE(heldByUser(*row("EU"))); // only shown
    // Storing by Enter through the last two fields, going back into the key, and moving to another
    // row.
    const std::function<void()> waysToLeave[] = {[&] { user.type("\n\n"); }, [&] { click(TIPOCAMB::TipCamFec); },
                                                 [&] { form->first(); }};
    for (const auto &leave : waysToLeave) {
        click(TIPOCAMB::MonId);
        user.type("us\n310315\n");
        EXPECT_TRUE(heldByUser(*row("US")));
        leave();
        EXPECT_FALSE(heldByUser(*row("US")));
    }
}

TEST_F(Rates, ARateThatAnotherUserHoldsIsNeitherChangedNorDeleted)
{
    // The lock lasts as long as this variable, here to the end of the test.
    const auto lock = other.tryLock(*row("EU"));
    // The first Enter passes the currency, the second completes the key. There the row would be
    // claimed, so there the user is stopped.
    user.type("\n\n");
    EXPECT_EQ(told(), Boxes{held});
    EXPECT_TRUE(cursorOn(TIPOCAMB::TipCamFec));
    // The hold is tried before the question: one box is told, and it isn't the one that asks about
    // deleting.
    form->remove();
    EXPECT_EQ(told(), Boxes{held});
    EXPECT_EQ(form->mode(), Mode::Update);
    EXPECT_EQ(rate("EU"), "30.00");
}

TEST_F(Rates, TwoUsersInsertOneKey)
{
    user.type("us\n01042015\n27\n"); // accepted as new
    // The key is taken between its acceptance and the storing, so the insert fails although the
    // form had found the key free.
    addRate("US", april, 28);
    other.save(row("US", april)->set(TIPOCAMB::tipcammod, "S"));
    user.type("\n");
    EXPECT_EQ(told(), Boxes{"Ya existe el registro"});
    user.yes = false;
    // Answered with no, the 27 stays on screen and nothing is stored. Answered with yes, the 28
    // takes its place and the form goes on with the stored row.
    form->confirm();
    EXPECT_EQ(shown(TIPOCAMB::TipCamImp), "27.00000");
    user.yes = true;
    form->confirm(); // only now he sees the other rate
    EXPECT_EQ(shown(TIPOCAMB::TipCamImp), "28.00000");
    EXPECT_EQ(told(), Boxes(2, dropChanges));
    EXPECT_EQ(rate("US", april), "28.00");
    EXPECT_TRUE(cursorOn(TIPOCAMB::TipCamImp));
    // This is now a change of the other user's row, so his S, which was never typed here, has to
    // survive.
    user.type("27\n\n");
    EXPECT_EQ(told(), Boxes());
    EXPECT_EQ(rate("US", april), "27.00");
    EXPECT_EQ((*row("US", april))[TIPOCAMB::tipcammod], "S");
}

TEST_F(Rates, ARateThatIsGoneIsToldAndNothingElseIsTouched)
{
    auto theirs = *row("EU");
    other.remove(theirs);
    form->remove();
    EXPECT_EQ(told(), Boxes{gone});
    // The first confirm tells that the row is gone and stores nothing; the one further down
    // inserts the row anew.
    form->confirm();
    EXPECT_EQ(told(), Boxes{gone});
    EXPECT_EQ(rate("EU"), "none");
    EXPECT_EQ(rate("US"), "25.00");
    form->confirm(); // what is on screen isn't lost
    EXPECT_EQ(rate("EU"), "30.00");
}

TEST_F(Rates, ChangesAreDroppedOnlyAfterAQuestion)
{
    user.yes = false;
    user.type("\n\n31");
    // The first question, answered with no. The second comes when another key is entered; after
    // that no the key goes back to EU and the 31 is still there.
    form->next();
    click(TIPOCAMB::MonId);
    user.type("us\n\n");
    EXPECT_EQ(told(), Boxes(2, dropChanges));
    EXPECT_EQ(shown(TIPOCAMB::MonId), "EU");
    EXPECT_EQ(shown(TIPOCAMB::TipCamImp), "31.00000");

    user.yes = true;
    press(Qt::Key_PageDown, Qt::ControlModifier);
    press(Qt::Key_PageDown, Qt::ControlModifier); // at the end nothing changes
    EXPECT_EQ(told(), Boxes{dropChanges});
    EXPECT_EQ(shown(TIPOCAMB::TipCamImp), "25.00000");
    // EU shows 30 again: the 31 was dropped and had not been stored.
    press(Qt::Key_PageUp, Qt::ControlModifier);
    EXPECT_EQ(shown(TIPOCAMB::TipCamImp), "30.00000");
}

TEST_F(Rates, AnotherRowIsShownWithTheCursorInItsKey)
{
    // In this order every way really moves: from EU to US, back to EU, to US and to EU again.
    void (Form::*const ways[])() = {&Form::last, &Form::previous, &Form::next, &Form::first};
    for (const auto way : ways) {
        click(TIPOCAMB::TipCamImp);
        (form->*way)();
        EXPECT_TRUE(cursorOn(TIPOCAMB::MonId));
    }
}

TEST_F(Rates, ANewRowStandsPastTheLastOne)
{
    user.type("eu\n01042015\n31\n\n");
    // After an insert the form is empty and stands behind all rows. So there is no next one, and
    // the previous one is US, the last in the table, not a neighbour of the rate just stored.
    form->next();
    EXPECT_EQ(shown(TIPOCAMB::MonId), "");
    form->previous();
    EXPECT_EQ(shown(TIPOCAMB::MonId), "US");
}

TEST_F(Rates, ADeleteTakesTheRowShownUnlessItIsInUseAndGoesOnToTheNext)
{
    // A detail that refers to this currency and date blocks the delete before any question is
    // asked.
    auto detail = add(other, Row<CTAXMONE>().set(CTAXMONE::cxmmonid, "EU").set(CTAXMONE::TipCamFec, march));
    form->remove();
    EXPECT_EQ(told(), Boxes{"Eliminacion invalida, hay informacion en CtaxMone "});
    other.remove(detail);
    user.yes = false;
    form->remove();
    EXPECT_EQ(rate("EU"), "30.00");
    // A no to the question also gives the lock back.
    EXPECT_FALSE(heldByUser(*row("EU")));

    user.yes = true;
    form->remove();
    EXPECT_EQ(rate("EU"), "none");
    EXPECT_EQ(shown(TIPOCAMB::TipCamImp), "25.00000");
    addRate("EU", march, 30);
    user.type("eu"); // whose row is shown before it goes
    form->remove();
    EXPECT_EQ(rate("EU"), "none");
    EXPECT_EQ(rate("US"), "25.00");
    form->remove();
    EXPECT_EQ(form->mode(), Mode::Insert);
    form->remove(); // there is nothing to ask about
    // One question answered with no, then one for each row deleted: EU, EU once more and US.
    EXPECT_EQ(told(), Boxes(4, reallyDelete));
}

TEST_F(Rates, ADeleteThatDeletesNothingLeavesWhatIsTyped)
{
    user.type("us\n010415\n27");
    form->remove(); // of a row that isn't stored
    EXPECT_EQ(told(), Boxes());
    EXPECT_TRUE(cursorOn(TIPOCAMB::MonId));
    EXPECT_EQ(shown(TIPOCAMB::TipCamImp), "27.00000");
    // One Enter for each of the four fields; the last one stores the 27 that the delete had left
    // alone.
    user.type("\n\n\n\n");
    EXPECT_EQ(rate("US", april), "27.00");

    user.type("eu\n310315\n31");
    user.yes = false;
    form->remove();
    EXPECT_EQ(told(), Boxes{reallyDelete});
    EXPECT_EQ(shown(TIPOCAMB::TipCamImp), "31.00000");

    click(TIPOCAMB::MonId); // which lets others have the row
    other.save(row("EU")->set(TIPOCAMB::TipCamImp, 35));
    // Delete and confirm both find that the stored row isn't the one the form had read, and ask
    // whether to drop the 31. The answer is still no, so neither touches the 35.
    form->remove();
    form->confirm();
    EXPECT_EQ(told(), Boxes(2, dropChanges));
    EXPECT_EQ(rate("EU"), "35.00");
}

TEST_F(Rates, TheWindowGoesOnAfterARebuildHasMovedItsRow)
{
    user.type("us\n310315\n26");
    // The rebuild comes between typing and storing. EU is checked as well, because a 26 written to
    // the wrong place would show there.
    rebuildIndex(folder, *TIPOCAMB::definition, true, Progress::silent());
    form->confirm();
    EXPECT_EQ(told(), Boxes());
    EXPECT_EQ(rate("US"), "26.00");
    EXPECT_EQ(rate("EU"), "30.00");
}

TEST_F(Rates, ARebuildEndsTheHoldAndSoTheClaim)
{
    user.type("us\n310315\n26");
    rebuildIndex(folder, *TIPOCAMB::definition, true, Progress::silent());
    // The second user can save a row that the form had claimed. The form must notice this as it
    // stores, or its 26 would overwrite the 28.
    other.save(row("US")->set(TIPOCAMB::TipCamImp, 28));
    form->confirm();
    EXPECT_EQ(told(), Boxes{dropChanges});
    EXPECT_EQ(shown(TIPOCAMB::TipCamImp), "28.00000");
    EXPECT_EQ(rate("US"), "28.00");
}

TEST_F(Rates, AClickIntoTheAmountOfANewRowLeavesItSelected)
{
    user.type("us\n010415");
    QWidget *amount = form->input(TIPOCAMB::TipCamImp).widget();
    QTest::mouseClick(amount, Qt::LeftButton); // on the way the new row is claimed
    QApplication::processEvents();
    // The 27 replaces the zeros shown in the amount because they are selected.
    user.type("27\n\n");
    EXPECT_EQ(rate("US", april), "27.00");
}

TEST_F(Rates, ListsFillTheKey)
{
    // The list is modal: the first function opens it and returns when it is closed, the second
    // works in it meanwhile. Enter takes the first currency, BR.
    User::in([&] { press(Qt::Key_F4); }, [&](Window &) { user.type("\n"); });
    EXPECT_EQ(shown(TIPOCAMB::MonId), "BR");
    User::in([&] { form->choose(); }, [&](Window &list) { list.last(), list.confirm(); });
    EXPECT_EQ(shown(TIPOCAMB::MonId), "US");
    User::in([&] { form->choose(); }, [&](Window &) { user.type("\x1b"); });
    EXPECT_EQ(shown(TIPOCAMB::MonId), "US"); // no choice, no move
}

TEST_F(Rates, TheWindowExistsOnceAndUnderstandsTheCommonCommands)
{
    EXPECT_TRUE(form->command("qz_last"));
    // A second call brings up the window that is already there, still on US.
    ttipocam(desk, refreshDetailTotals);
    EXPECT_EQ(desk.findChildren<QDialog *>().size(), 1);
    EXPECT_EQ(shown(TIPOCAMB::MonId), "US");
    EXPECT_TRUE(form->command("QZ_SELECTALL") && form->command("QZ_DELETE") && form->command("QZ_TOOLBAR"));
    EXPECT_EQ(shown(TIPOCAMB::MonId), "");
    EXPECT_FALSE(form->command("QZ_NOTHING"));
}

TEST_F(AtDesk, ARowIsWhatItWasWhenWhatFollowsFromItCantBeStored)
{
    clear<TIPOCAMB>(tables);
    add(other, Row<TIPOCAMB>().set(TIPOCAMB::MonId, "US").set(TIPOCAMB::TipCamFec, march).set(TIPOCAMB::TipCamImp, 25));
    // Throws after the row itself has been written, so the form has to take that back too.
    ttipocam(desk, [](Tables &) { throw std::runtime_error("no cabe"); });
    Form &form = opened<Form>();
    const auto rates = [&] {
        std::string all;
        for (const auto &row : other.rows(TIPOCAMB::itipocam))
            all += row[TIPOCAMB::TipCamFec].shown() + " " + row[TIPOCAMB::TipCamImp].stored(0) + "\n";
        return all;
    };
    const std::function<void()> ways[] = {[&] { user.type("us\n310315\n26\n\n"); }, [&] { form.remove(); },
                                          [&] { user.type("us\n010415\n27\n\n"); }};
    for (const auto &tries : ways) {
        form.first();
        tries();
        // Only the last box counts, since a question may come before it.
        EXPECT_EQ(told().back(), "no cabe");
        EXPECT_EQ(rates(), "31/03/2015 25\n");
        EXPECT_EQ(form.said(), "No se grabó ningún cambio");
    }
}

class FixedMode : public AtDesk
{
protected:
    void open(Mode mode) { Form(desk, notes, Row<TRANSFER>().set(filing), mode).runModal(); }
    // Needs the row to be there: the result of find is used without a look.
    std::string stored() { return tables.memo(*tables.find(TRANSFER::ibalance, filing), TRANSFER::infnottxt); }

    const Filing filing{"A", "0001", march, 0};
    const FormDescription notes{
        .title = "Notas",
        .help = 1,
        .table = TRANSFER::definition,
        .fields = {{.label = "Empresa", .field = TRANSFER::EmpCod, .use = FormField::Key, .closed = true},
                   {.label = "Texto", .field = TRANSFER::infnottxt}}};
};

TEST_F(FixedMode, EachModeDoesItsOneThingAndCloses)
{
    // With no row to work on these two return by themselves, so no keys are needed to close them.
    open(Mode::Update);
    open(Mode::Delete);
    EXPECT_EQ(told(), Boxes(2, gone));

    // The last key of the text has to end the form. The keys are captured by value because the
    // inner function is used after this one has returned.
    const auto types = [&](const char *keys) {
        return [&, keys](Window &form) {
            press(Qt::Key_A, Qt::ControlModifier);
            user.type(keys);
            EXPECT_FALSE(form.isVisible());
        };
    };
    // In the long text Enter is a line break, so it is Tab that stores.
    User::in([&] { open(Mode::Insert); }, types("one\ntwo\t"));
    EXPECT_EQ(stored(), "one\ntwo");
    open(Mode::Insert);
    EXPECT_EQ(told(), Boxes{"Ya existe el registro"});
    User::in([&] { open(Mode::Update); }, types("three\t"));
    // Esc closes without storing: the display that follows still shows "three".
    User::in([&] { open(Mode::Update); }, types("four\x1b"));
    User::in([&] { open(Mode::Display); },
             [&](Window &window) {
                 EXPECT_EQ(dynamic_cast<Form &>(window).input(1).value(), "three");
                 window.confirm();
                 window.remove();
                 EXPECT_TRUE(shows(window, "DSP"));
             });
    EXPECT_EQ(told(), Boxes());
    open(Mode::Delete);
    EXPECT_EQ(told(), Boxes{reallyDelete});
    EXPECT_FALSE(tables.find(TRANSFER::ibalance, filing));
}

TEST_F(FixedMode, ARowFormKeepsItsRowAndWhatWasTypedWhateverIsPressed)
{
    const auto currency = tables.find(MONEDAS::imonedas, "US").value();
    const FormDescription form{
        .table = MONEDAS::definition,
        .fields = {{.field = MONEDAS::MonId, .use = FormField::Key}, {.field = MONEDAS::MonNom}}};
    User::in([&] { editRow(desk, form, currency, Mode::Update); },
             [&](Window &window) {
                 user.type("Doblones");
                 // Moving on or deleting would let go of the row. These commands do neither, and
                 // the name typed before them is still there to be stored.
                 for (const char *command : {"QZ_FIRST", "QZ_NEXT", "QZ_DELREC"}) {
                     window.command(command);
                     EXPECT_TRUE(heldByUser(currency)) << command;
                 }
                 user.type("\n");
             });
    EXPECT_EQ(told(), Boxes());
    EXPECT_EQ(tables.again(currency)->text(MONEDAS::MonNom), "Doblones");
}

} // namespace
