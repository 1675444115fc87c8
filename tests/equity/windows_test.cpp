// The deductions from net equity and the capital contributions, at the keyboard.
#include "equity/windows.h"

#include "equity/equity.h"
#include "screen/lists.h"
#include "setup/setup.h"

namespace {

// Works in the windows as a user does, by keys and commands, and then checks both what they show
// and what is stored. piniciar() has to run first in each test, as it sets up the filing on which
// the windows open. Leaving a form is part of what is tested, since a sum may be refused there.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

using Equity = AtList;

TEST_F(Equity, ADeductionLowersNetEquityAndIsNotLeftNegative)
{
    piniciar(tables, filing);
    const auto panel = [&](Window &window) {
        User::in([&] { window.command("detalleoa"); },
                 [&](Window &form) {
                     // 100 - 150 makes -50, which the form must not be left with.
                     User::type("\n\nCuadros\n100\nAjuste\t-150\n");
                     EXPECT_FALSE(heldByUser(*other.find(ENTREGAS::ientreg1, filing))); // colleagues work on
                     press(Qt::Key_E, Qt::AltModifier); // no "Cerrar" leads around the check
                     form.command("salir");
                     EXPECT_EQ(told(), Boxes{"Importe total debe ser positivo"});
                     // Goes back up to the line of -150. Once that is deleted, 100 remain and the
                     // form closes.
                     press(Qt::Key_Up);
                     form.command("QZ_DELREC");
                     form.command("salir");
                     EXPECT_FALSE(form.isVisible());
                 });
        // The deduction appears with its sign turned.
        EXPECT_TRUE(shows(window, "-100,00"));
    };
    User::in([&] { wpatneto(desk, filing); }, panel);
    EXPECT_EQ((*tables.find(PATNETO::ipatneto, filing, "OA"))[PATNETO::PaNDes], "Otros Activos");
}

TEST_F(Equity, ThereIsOneContributionForEachDay)
{
    piniciar(tables, filing);
    User::in([&] { taportes(desk, filing); },
             [](Window &) {
                 User::type("\n\n\n50\n"); // without a day; passing the empty line stores nothing
                 // The second entry for 15/02 replaces the 100 with 250. The days are typed out of
                 // order to show that the rows come back sorted.
                 User::type("150215\t100\n010115\t7\n150215\t250\n");
             });
    std::string stored;
    for (const auto &line : tables.rows(APORTESC::iaportes, filing))
        stored += line[APORTESC::NACFch].shown() + " " + line[APORTESC::NACImp].stored(0) + " ";
    // The line without a day is stored first, and its date shows as nothing.
    EXPECT_EQ(stored, " 50 01/01/2015 7 15/02/2015 250 ");
}

} // namespace
