// Vehicle claims, at the keyboard.
#include "claimschedules/claimschedules.h"

#include "screen/atlines.h"

namespace {

using VehicleClaims = AtLines;

// Vehicle claims are typed in two halves of one form, with "cambiar" to go from one to the other.
// The counts of both halves belong to one TRANSFER row and the yearly lines to SINIESTV rows, and
// `other` reads them back as a second user would. Fields with sivd come from the first half, those
// with sivr from the second, so values that differ throughout reveal a mix-up.
TEST_F(VehicleClaims, BothHalvesAreStoredTogether)
{
    inForm(tsiniest, [&](HeaderForm &form) {
        User::type("1,5");
        form.command("cambiar");
        EXPECT_TRUE(form.said().startsWith("El número no admite decimales"));
        User::type("\b10\n11");
        form.command("cambiar");
        QApplication::processEvents();
        EXPECT_TRUE(shows(form, "RESPONSABILIDAD CIVIL"));
        EXPECT_FALSE(other.find(TRANSFER::ibalance, filing)); // the switch stores nothing
        User::type("20\n21\n2014\n500\t5");
        form.command("cambiar");
        User::type("900\t9\n");
        EXPECT_EQ(line(form, 0), "2014|900,00|9|0,00|0,00|0");
    });
    const auto counts = other.find(TRANSFER::ibalance, filing).value();
    EXPECT_EQ((std::vector{counts[TRANSFER::sivdvehexp], counts[TRANSFER::sivdvehvig], counts[TRANSFER::sivrvehexp],
                           counts[TRANSFER::sivrvehvig]}),
              (std::vector{10, 11, 20, 21}));
    const auto year = other.find(SINIESTV::isiniest, filing, 2014).value();
    EXPECT_EQ(year[SINIESTV::sivrsinpim], 500);
    EXPECT_EQ(year[SINIESTV::sivrsinpnr], 5);
    EXPECT_EQ(told(), Boxes());
}

TEST_F(VehicleClaims, ACountThatAColleagueHasStoredMeanwhileIsShownBeforeItIsReplaced)
{
    // The row kept here is the colleague's copy. He goes on changing and saving it while the form
    // is open.
    auto row = add(tables, Row<TRANSFER>().set(filing).set(TRANSFER::sivdvehexp, 100));
    const auto counts = [&] {
        const auto now = other.again(row).value();
        return std::pair(now[TRANSFER::sivdvehexp], now[TRANSFER::sivdvehvig]);
    };
    inForm(tsiniest, [&](HeaderForm &form) {
        User::type("555\n");
        other.save(row.set(TRANSFER::sivdvehvig, 7)); // another one, which stays
        form.confirm();
        // The form writes the count that was typed and leaves the other as stored: 555 from the
        // user, 7 from the colleague.
        EXPECT_EQ(counts(), std::pair(555, 7));
    });
    EXPECT_EQ(told(), Boxes());
    inForm(tsiniest, [&](HeaderForm &form) {
        User::type("556\n");
        // Now both have changed the same count. The form can't keep 556 without overwriting 666,
        // so it asks, and then shows the colleague's number.
        other.save(row.set(TRANSFER::sivdvehexp, 666));
        form.confirm();
        EXPECT_EQ(told(), Boxes{"Descarta modificaciones (S/N)"});
        EXPECT_EQ(form.input(TRANSFER::sivdvehexp).value(), "666");
    });
    EXPECT_EQ(counts(), std::pair(666, 7));
}

TEST_F(VehicleClaims, ACountThatIsTakenForAYearIsQuestioned)
{
    inForm(tsiniest, [&](HeaderForm &form) {
        User::type("0\n0\n2014\n500\n"); // Enter stores the line, and the number of claims begins the next one
        // The field that is expected to hold a year gets 14, a number meant as a count. The
        // question is what tells the user that he is already on the next line.
        User::type("14\t");
        EXPECT_EQ(told(), Boxes{"¿Es correcto el año 14?"});
        // The line of 2014 must not have taken the 14.
        EXPECT_EQ(line(form, 0), "2014|500,00|0|0,00|0,00|0");
    });
}

TEST_F(VehicleClaims, TheTransferGoesWithItsYearsWhenNothingElseHangsOnIt)
{
    add(tables, Row<TRANSFER>().set(filing));
    add(tables, Row<SINIESTV>().set(filing));
    // A PARAME row of the same filing is enough to refuse the delete. The first remove() meets it,
    // the second comes after it has gone.
    auto company = add(tables, Row<PARAME>().set(filing));
    inForm(tsiniest, [&](HeaderForm &form) {
        form.remove();
        other.remove(company);
        form.remove();
        // One line is left on screen, the empty one for typing.
        EXPECT_EQ(form.lines().rows(), 1);
    });
    EXPECT_EQ(told(), (Boxes{"Eliminacion invalida, hay informacion en Parame ",
                             "Eliminar toda la informacion en  Transferencias ?"}));
    EXPECT_FALSE(other.find(TRANSFER::ibalance, filing));
    EXPECT_FALSE(other.find(SINIESTV::isiniest, filing));
}

} // namespace
