// The screens of the diversification, at the keyboard.
#include "diversification/diversification.h"

#include "diversification/invested.h"
#include "screen/lists.h"

namespace {

// Opens the screens on a filing, types into them and compares the amounts shown with what is in
// the tables. The second set of tables, "other", plays the colleague who holds a row or looks at
// it from outside. Messages are collected as they appear, and told() gives them back for
// comparison, so a test can also prove that nothing was said.
class DiversificationScreens : public AtList
{
protected:
    Filing filingAt(Date reportDate)
    {
        const Filing filing{"A", "0001", reportDate, 0};
        // The delivery row has to exist, since the tests below look at its lock and hold it as
        // another user.
        add(tables, Row<ENTREGAS>().set(filing));
        add(tables, Row<TRANSFER>().set(filing));
        return filing;
    }

    // What stands beside a caption.
    static std::string amount(const Window &screen, const QString &caption)
    {
        // The amount is found through the buddy of its label, which has to be a line edit. The
        // first label that begins with the caption decides.
        for (const QLabel *label : screen.findChildren<QLabel *>())
            if (label->text().startsWith(caption))
                return qobject_cast<QLineEdit *>(label->buddy())->text().toStdString();
        return "none";
    }
};

TEST_F(DiversificationScreens, TypedAmountsWaitAcrossADetailListAndOnlyConfirmingStores)
{
    const Filing filing = filingAt({31, 3, 2015});
    User::in([&] { tdinvnpr(desk, filing); },
             [&](Window &screen) {
                 User::type("100\n7\n");
                 // 1000 + 200 are stored by the list itself, while the 100 and the 7 typed before
                 // are still waiting on the screen.
                 inList([&] { screen.command("valxemis"); },
                        [&](WorkWindow &list) { fill(list, "nuevo", "40\n1000\n200\n"); });
                 inList([&] { screen.command("credetc"); }, [&](WorkWindow &list) { fill(list, "nuevo", "20\n9\n"); });
                 // The lists have taken the focus; the screen must be active again before it is
                 // used further.
                 QApplication::setActiveWindow(&screen);
                 // (B) shows the 1.200 of the details without the waiting 7, which joins them on
                 // confirming: 1.207.
                 EXPECT_EQ(amount(screen, "(A)") + " " + amount(screen, "(B)"), "100,00 1.200,00");
                 // The credit of 9 was entered as one with a card issuer, so it belongs in (H) and
                 // not in (C).
                 EXPECT_EQ(amount(screen, "(C)") + " " + amount(screen, "(H)"), "0,00 9,00");
                 EXPECT_FALSE(tables.find(DIVINVNP::idivinvn, filing));
                 screen.confirm();
                 EXPECT_EQ(amount(screen, "(B)"), "1.207,00");
                 EXPECT_TRUE(shows(screen, "Modificar"));
                 // After storing, the screen goes on in order to change the row and so keeps it
                 // locked, but it lets the delivery row go for the others.
                 EXPECT_TRUE(heldByUser(tables.find(DIVINVNP::idivinvn, filing).value()));
                 EXPECT_FALSE(heldByUser(tables.find(ENTREGAS::ientreg1, filing).value()));
             });
    EXPECT_EQ(told(), Boxes{});
}

TEST_F(DiversificationScreens, EachSideKeepsTheOthersAmountsAndADeleteWarnsOfThem)
{
    const Filing filing = filingAt({30, 6, 2011});
    Invested{tables, filing}.typed({{DIVINVNP::dnpvalinm, 5}, {DIVINVNP::diplite, 6}});
    User::in([&] { tdivinvp(desk, filing); },
             [&](Window &screen) {
                 User::type("1\n2\n");
                 const auto row = tables.find(DIVINVNP::idivinvn, filing).value();
                 // 5 from the other side, 6 that was not touched and the 2 just typed, which is in
                 // the table without a confirm().
                 EXPECT_EQ(row[DIVINVNP::dnpvalinm] + row[DIVINVNP::diplite] + row[DIVINVNP::dipvalbhv], 13);
                 // Both sides share one row, so deleting it here takes the 5 along; hence the
                 // question.
                 screen.remove();
                 EXPECT_EQ(amount(screen, "(E)"), "0,00");
                 EXPECT_TRUE(shows(screen, "Insertar"));
             });
    EXPECT_EQ(told(),
              Boxes{"Realmente desea eliminar estos datos? \nSe eliminan también los importes no previsionales."});
}

TEST_F(DiversificationScreens, TheOldestOneAddsUpTheForeignPartsWhileTheyAreTyped)
{
    const Filing filing = filingAt({31, 3, 2003});
    User::in([&] { tdivinvn(desk, filing); },
             [&](Window &screen) {
                 // No Enter follows the 4: the sum 1 + 2 + 4 must already contain the number being
                 // typed.
                 User::type("\n\n\n1\n2\n4");
                 EXPECT_EQ(amount(screen, "(H)"), "7,00");
             });
}

TEST_F(DiversificationScreens, TheDeliveryRowIsTestedOnTheWayInAndAwaitedForADelete)
{
    const Filing filing = filingAt({31, 3, 2015});
    Invested{tables, filing}.typed({{DIVINVNP::dnpvalinm, 5}});
    User::in([&] { tdinvnpr(desk, filing); },
             [&](Window &screen) {
                 // The lock is taken after the screen has opened, so typing goes on undisturbed
                 // and without a message.
                 auto lock = other.tryLock(other.find(ENTREGAS::ientreg1, filing).value());
                 screen.first();
                 User::type("1\n2\n");
                 EXPECT_EQ(amount(screen, "(A)"), "1,00");
                 EXPECT_EQ(told(), Boxes());
                 // Lets go when the question comes and answers that it should be tried again.
                 // Without this the delete would go on waiting.
                 const Answers letGo([&](const QString &text) {
                     if (text == "ENTREGAS   reservado por otro")
                         lock.reset();
                     return true;
                 });
                 screen.remove();
                 // The lock is gone, which proves that the question was really asked.
                 EXPECT_FALSE(lock);
             });
    EXPECT_FALSE(tables.find(DIVINVNP::idivinvn, filing));
}

TEST_F(DiversificationScreens, ItClosesWhileAnotherUserHasTheRow)
{
    const Filing filing = filingAt({31, 3, 2015});
    Invested{tables, filing}.typed({});
    const auto held = other.tryLock(other.find(DIVINVNP::idivinvn, filing).value());
    // Called directly and without any keys, because it has to return by itself after the message.
    // The lock lasts as long as "held" does.
    tdinvpre(desk, filing);
    EXPECT_EQ(told(), Boxes{"Registro  reservado por otro"});
}

} // namespace
