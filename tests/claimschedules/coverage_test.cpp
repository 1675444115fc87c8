// The coverage state and the claims payable, at the keyboard.
#include "claimschedules/claimschedules.h"
#include "claimschedules/coverage.h"

#include "screen/lists.h"
#include "setup/setup.h"

#include <QLineEdit>

namespace {

// Drives the list of monthly coverage states and the list of claims payable by typed keys, then
// compares the columns shown, the messages and the stored rows. The fixture prepares the filing
// once per test, and months() opens the coverage list on it. The report date is 30 March, not the
// last day of the month, which matters for the date that the month of the report gets.
const Filing filing{"A", "0001", Date(30, 3, 2015), 0};

class Coverage : public AtList
{
protected:
    Coverage() { piniciar(tables, filing); }

    void months(const std::function<void(WorkWindow &)> &use)
    {
        inList([&] { westcob(desk, filing, nullptr); }, use);
    }
    Row<ESTCOB> stored(Date month) { return tables.find(ESTCOB::iestcob, filing, month).value(); }
};

TEST_F(Coverage, AMonthIsAddedAtItsEndAndItsCommitmentsAreSummed)
{
    months([&](WorkWindow &list) {
        // The question for the month blocks fill() until it is answered, so the answer has to be
        // queued beforehand and runs inside the question's own event loop. The dialog is made
        // active first because the keys go to the active window.
        QTimer::singleShot(0, [] {
            QApplication::setActiveWindow(QApplication::activeModalWidget());
            User::type("310215\n"); // no such day: the question stays
            User::type("100215\n");
        });
        fill(list, "nuevo",
             "100\n20\n3\n0,40\n"         // at hand
             "5\n2\n1\n"                  // lawsuits
             "1\n2\n3\n4\n5\n6\n7\n999\n" // payable
             "Sueldos\t60\nAlquiler\t50\n\x1b");
        EXPECT_EQ(column(list, 0), "28/02/2015");
        // At hand there are 123,40. Payable are 1 to 7, which make 28, and the commitments of 60 +
        // 50: 123,40 - 138 = -14,60. The typed 999 gives way to the sum of the commitments.
        EXPECT_EQ(column(list, 1), "-14,60");
        fill(list, "modificar", QString(14, '\n') + "Sueldos\t10\n"); // their sum is no longer typed
    });
    // Sueldos went from 60 to 10, and Alquiler still has its 50.
    EXPECT_EQ(stored(Date(28, 2, 2015))[ESTCOB::estsub22], Decimal(60));
    // The lawsuits typed as 5, 2 and 1 give 6, not their plain sum of 8.
    EXPECT_EQ(lawsuitLines().back().of(stored(Date(28, 2, 2015))), Decimal(6));
    EXPECT_EQ(told(), Boxes{"La fecha no es válida"});
}

TEST_F(Coverage, AFilingKeepsThreeMonthsAndOneGoesWithItsOwnLines)
{
    months([](WorkWindow &list) { list.command("modificar"), list.command("eliminar"), list.command("imprimir"); });
    EXPECT_EQ(told(),
              (Boxes{"No existen datos que puedan ser modificados.", "No existen datos que puedan ser eliminados",
                     "No existen datos que puedan ser impresos"}));
    // January comes twice but is listed once, and its second line adds nothing: three lines are
    // stored, of which two are left when February goes.
    for (const int month : {3, 1, 2, 1}) {
        const Date date = paltaec(tables, filing, Date(5, month, 2015))[ESTCOB::estcobfec];
        auto line = Row<ECOTRCOM>().set(filing).set(ECOTRCOM::estcobfec, date).set(ECOTRCOM::estcobocno, "Otro");
        tables.insert(line);
    }
    months([&](WorkWindow &list) {
        // Months end on their last day, except the month of the report, which ends on the report
        // date: 30/03, not 31/03.
        EXPECT_EQ(column(list, 0), "31/01/2015 28/02/2015 30/03/2015");
        list.command("nuevo");
        EXPECT_TRUE(told().at(0).starts_with("Se alcanzó el nro.máximo de meses"));
        // The list opens on January, so one step reaches February, the month whose line must go
        // too.
        list.next();
        list.command("eliminar");
        EXPECT_EQ(column(list, 0), "31/01/2015 30/03/2015");
        EXPECT_EQ(list.grid().currentIndex().row(), 0);
    });
    EXPECT_EQ(std::ranges::distance(tables.rows(ECOTRCOM::iecotrco, filing)), 2);
    EXPECT_FALSE(tables.find(ECOTRCOM::iecotrco, filing, Date(28, 2, 2015)));
}

TEST_F(Coverage, ClaimsArePayableToOtherInsurersOnly)
{
    inList([&] { wsinapag(desk, filing, true); },
           [&](WorkWindow &list) {
               // These are refused in turn as the reporting company itself, as the wrong type of
               // company, and as a company that doesn't exist.
               for (const char *refused : {"A\n0001\n", "R\n0012\n", "A\n0003\n"})
                   fill(list, "nuevo", refused);
               User::in([&] { list.command("nuevo"); },
                        [&](Window &) {
                            // The form stays open after a stored claim and takes the next one, so
                            // two claims are typed in one go. The list behind it must already show
                            // both.
                            User::type("m\n0007\n5\n\n0012\n1234567,5\n");
                            EXPECT_EQ(column(list, 1), "1.234.567,50 5,00"); // while the form is still open
                            // The same company a second time is refused as a duplicate.
                            User::type("\n0012\n");
                        });
           });
    EXPECT_EQ(told(),
              (Boxes{"La empresa debe ser otra que la que informa", "La empresa debe ser una aseguradora o una mutua",
                     "No existe empresas.", "Ya existe el registro"}));
}

} // namespace
