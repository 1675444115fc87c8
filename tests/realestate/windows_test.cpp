// The three ways of entering properties, at the keyboard.
#include "realestate/realestate.h"

#include "realestate/property.h"
#include "screen/atlines.h"

namespace {

using P = VALINMOB;

class Properties : public AtLines
{
protected:
    // Reads through the second opening of the tables, so it sees what was really saved and not
    // what a form still holds.
    Row<P> stored(std::string_view address) { return other.find(P::ivalinmo, filing, address).value(); }
    // Cuts each message to its first four words, which tell the messages apart without their
    // changing ends. Like told(), it hands over only what came since the last call.
    Boxes beginnings() // of what was told
    {
        Boxes boxes = told();
        for (std::string &text : boxes)
            text = toText(fromText(text).section(' ', 0, 3));
        return boxes;
    }
};

TEST_F(Properties, TheFormRefusesAtTheFieldAndWarnsOnce)
{
    add(tables, Row<TRANSFER>().set(filing));
    inList([&] { wvalinmo(desk, filing, true); },
           [&](WorkWindow &list) {
               fill(list, "nuevo",
                    "Calle 1\nVelmo\nLocal\n50\n\ns\n"  // not saying whether it is admitted
                    "311214\nus\n010115\n310315\n100\n" // a day without a rate
                    "010614\n010115\n010614\n"          // appraised within the year, and before its valuation began
                    "1000\n200\n50\n"
                    "020115\n010614\n900\n\n\n"); // acquired after the appraisal
               // 1,000 + 200 - 50.
               EXPECT_EQ(column(list, 3), "1.150,00");
               // In the order in which the fields were left: each message appears once, although
               // the entry went on after the warnings.
               EXPECT_EQ(beginnings(),
                         (Boxes{"Campo Admitido fuera del", "No existe TipoCamb.", "Hay una diferencia menor",
                                "La fecha de comienzo", "La fecha de adquisición"}));
               // The 100 dollars are stored in local currency at the rate of the filing's date.
               EXPECT_EQ(stored("Calle 1")[P::valinmres],
                         (exchangeRate(other, "US", filing.reportDate) * 100).rounded(2));
           });
}

TEST_F(Properties, AnAppraisalWithoutACurrencyStaysAsItWasStored)
{
    add(tables, Row<TRANSFER>().set(filing));
    // An appraisal of 700 with no currency, as no window would leave it.
    add(tables, Row<P>().set(filing).set(P::valinmdir, "Calle 1").set(P::valinmadm, "S").set(P::valinmres, 700));
    inList(
        [&] { wvalinmo(desk, filing, true); },
        [&](WorkWindow &list) { fill(list, "QZ_CONFIRM", "Velmo" + QString(7, '\n') + "5\n0" + QString(10, '\n')); });
    EXPECT_EQ(told(), Boxes{"Indique la moneda de la tasación"});
    User::in([&] { wvalinmo(desk, filing, false); },
             [](Window &list) {
                 User::in([&] { list.command("visualizar"); },
                          [](Window &form) { // as III.4.vii prints it
                              // The stored 700 isn't shown as if it had been entered; no field of
                              // the form holds it.
                              EXPECT_EQ(
                                  std::ranges::count(form.findChildren<QLineEdit *>(), "700,00", &QLineEdit::text), 0);
                          });
             });
    // The rest of the form was saved, while the appraisal kept its stored amount.
    EXPECT_EQ(stored("Calle 1")[P::valinmciu], "Velmo");
    EXPECT_EQ(stored("Calle 1")[P::valinmres], 700);
}

TEST_F(Properties, AHiddenColumnThatRefusesBringsUpItsView)
{
    inForm(tvalinm2, [&](HeaderForm &form) {
        User::type("Calle 1\tVelmo\tLocal\t50\t020105\t80");
        form.command("vc");
        // Typed after changing the view: the appraisal of 1 June 2004. The acquisition entered
        // before, 2 January 2005, is later than that and will be refused on completing the line.
        User::type("010604\t100");
        form.command("ultima");
        User::type("010105\t90\n");
        EXPECT_EQ(beginnings(), (Boxes{"Hay una diferencia menor", "La fecha de adquisición"}));
        // The refused date stands in the first view, so that view has to come back before the
        // cursor can be put on it.
        EXPECT_TRUE(shows(form, "COSTO HISTORICO ORIGINAL"));
        EXPECT_EQ(cursorIn(form), "Fecha Adquisicion");
        User::type("010604\n\n"); // on to the first amount, which completes the line
        EXPECT_EQ(told(), Boxes{"Campo Admitido fuera del rango"});
        User::type("n\n");
        EXPECT_EQ(line(form, 0), "Calle 1|Velmo|Local|50|01/06/2004|80,00|0,00|0,00|80,00|90,00|N");

        press(Qt::Key_Up); // passing through a stored line tells nothing; changing and leaving it checks it
        User::type("\t\t\t\t");
        EXPECT_EQ(told(), Boxes());
        // Again a date after the appraisal, now in a stored line. The view is changed before
        // leaving, so the refusal must bring back both line and column.
        User::type("020105");
        form.command("vc");
        press(Qt::Key_Down);
        EXPECT_EQ(beginnings(), (Boxes{"Hay una diferencia menor", "La fecha de adquisición"}));
        EXPECT_EQ(cursorIn(form), "Fecha Adquisicion");
    });
    // The refused change wasn't saved: the date is still the corrected one.
    EXPECT_EQ(stored("Calle 1")[P::valinmchfe], Date(1, 6, 2004));
    EXPECT_EQ(stored("Calle 1")[P::TipCamFec], filing.reportDate);
}

TEST_F(Properties, TheFirstKeyInAStoredLineChecksTheColumnsBeforeIt)
{
    auto property = Row<P>().set(filing).set(P::valinmdir, "Calle 1").set(P::valinmadm, "S");
    // Acquired one day after the appraisal, which the check refuses, though nobody has typed it in
    // this session.
    add(tables, property.set(P::valinmfect, Date(1, 1, 2005)).set(P::valinmchfe, Date(2, 1, 2005)));
    inForm(tvalinm2, [&](HeaderForm &) {
        // Five tabs pass the columns freely; the 8 is the first change, so the columns before it
        // are checked now and the cursor goes back to the date.
        User::type("\t\t\t\t\t8");
        EXPECT_EQ(beginnings(), Boxes{"La fecha de adquisición"});
        // The day of the appraisal itself is accepted, and the amount can then be entered.
        User::type("010105\t8\n");
    });
    EXPECT_EQ(stored("Calle 1")[P::valinmchva], 8);
}

TEST_F(Properties, OnlyTheLaterGridChecksWhatItDoesNotShow)
{
    // The currency XX exists in no table, and the column that holds it isn't shown in either grid.
    add(tables, Row<P>().set(filing).set(P::valinmdir, "Calle 1").set(P::valinmadm, "S").set(P::valinmmoni, "XX"));
    inForm(tvalinm2, [&](HeaderForm &form) {
        User::type("\tV"); // the first key is refused, and the cursor is free to go
        // A refused key must not leave the row reserved, or others would be kept from it.
        EXPECT_FALSE(heldByUser(stored("Calle 1")));
        press(Qt::Key_Down);
        EXPECT_EQ(form.lines().grid().row(), 1);
    });
    EXPECT_EQ(told(), Boxes{"No existe Monedas."});
    inForm(tvalinmo, [&](HeaderForm &form) {
        User::type("\tVelmo\t\t100\t\t\t30\t10\n");
        // The same row is accepted here without a message: 100 + 30 - 10 gives the 120,00.
        EXPECT_EQ(line(form, 0), "Calle 1|Velmo||100,00||0|30,00|10,00|120,00||0,00|S|120,00");
    });
    EXPECT_EQ(told(), Boxes());
    EXPECT_EQ(stored("Calle 1")[P::valinmrev], 30);
}

} // namespace
