// The company data with their branches, and the user's settings.
#include "company/windows.h"

#include "analyticbalance/analyticbalance.h"
#include "screen/desk.h"
#include "screen/headerform.h"
#include "setup/setup.h"

namespace {

// Drives the window of company data, a header with lines for its branches, and the window of a
// user's settings. The fixtures store their rows through `other`, a second user's access, which
// also holds or changes rows while a form is open and reads back what was stored. use() starts in
// the header; useLines() first confirms it, since that is the way into the lines. Messages pile up
// until told() collects them, so an expectation covers what came since the one before.
const Filing filing{"A", "0002", Date(31, 3, 2015), 0}, earlier{"A", "0001", Date(31, 12, 2014), 0};
// Messages are compared as a whole, so the double blank here and the blank at the end of
// reallyDelete matter.
constexpr char held[] = "Registro  reservado por otro";
constexpr char reversed[] = "Fecha desde debe ser menor ó igual que Fecha hasta";
constexpr char reallyDelete[] = "Realmente desea eliminar estos datos? ";
constexpr char deleteAll[] = "Eliminar toda la informacion en  Parame ?";
constexpr char branchesChanged[] =
    "Se modificaron las Ramas autorizadas para la empresa aseguradora. Se va a ejecutar el proceso que genera cuentas "
    "visibles en el Balance Analítico.";

// Two filings, each with its delivery, and branches 1 and 3 on the later one are the start of
// every test. All rows are read through `other`, so that they show what is stored and not what a
// form has in memory.
class CompanyData : public AtDesk
{
protected:
    CompanyData()
    {
        addFiling(earlier);
        addFiling(filing);
        addBranch(1, {1, 1, 2000});
        addBranch(3, {1, 1, 2003});
    }

    void addFiling(const Filing &which)
    {
        add(other, Row<PARAME>().set(which).set(PARAME::parciacodp, "VD"));
        // The delivery is shared by all transfers of a filing, so it is added just once, with
        // transfer 0.
        if (which.transfer == 0)
            add(other, Row<ENTREGAS>().set(which));
    }
    // Without `until` the branch has no end, which branches() shows as year 0: "1:2000-0".
    void addBranch(int branch, Date from, Date until = {})
    {
        add(other, Row<RAMASAUT>()
                       .set(filing)
                       .set(RAMASAUT::parramsec, branch)
                       .set(RAMASAUT::parramfecd, from)
                       .set(RAMASAUT::parramfech, until));
    }
    void use(const std::function<void(HeaderForm &)> &work, const Filing &which = filing)
    {
        // The cast to a reference throws if another kind of window opens, so a test can't go on
        // with the wrong one.
        User::in([&] { tparame(desk, which); }, [&](Window &form) { work(dynamic_cast<HeaderForm &>(form)); });
    }
    void useLines(const std::function<void(HeaderForm &)> &work)
    {
        use([&](HeaderForm &form) { form.confirm(), work(form); });
    }

    Row<PARAME> company(const Filing &which = filing) { return other.find(PARAME::inotaste, which).value(); }
    Row<ENTREGAS> delivery(const Filing &which = filing) { return other.find(ENTREGAS::ientreg1, which).value(); }
    Row<RAMASAUT> branch(int number) { return other.find(RAMASAUT::iparame2, filing, 0, number).value(); }
    // "branch:year-year" for each.
    std::string branches()
    {
        QStringList all;
        for (const auto &row : other.rows(RAMASAUT::iparame2, filing))
            all << QString("%1:%2-%3")
                       .arg(row[RAMASAUT::parramsec])
                       .arg(row[RAMASAUT::parramfecd].year())
                       .arg(row[RAMASAUT::parramfech].year());
        return toText(all.join(' '));
    }
};

TEST_F(CompanyData, TheWayIntoTheLinesStoresTheHeaderAndStampsTheDelivery)
{
    use([&](HeaderForm &form) {
        user.type("12\nCalle 1\n\n\n\nxx\n");
        EXPECT_EQ(told(), Boxes{"No existe Paises."});
        const auto clickIntoLines = [&] {
            form.lines().grid().setFocus(Qt::MouseFocusReason);
            // The form answers the change of focus from the event loop, so the loop has to run
            // before anything is checked.
            QTest::qWait(1);
        };
        clickIntoLines();
        EXPECT_EQ(told(), Boxes{"No existe Paises."});
        // The refused country held back the entire header, the address typed before it included.
        EXPECT_EQ(company()[PARAME::parciadir], "");
        user.type("ar");
        clickIntoLines();
        EXPECT_TRUE(form.inLines());
        press(Qt::Key_Backtab, Qt::ShiftModifier);
        EXPECT_FALSE(form.inLines());
        // The header was stored on the way into the lines. Escape gives up just the 99 typed
        // later, and 12 remains.
        user.type("99\x1b");
    });
    EXPECT_EQ(told(), Boxes{"Descarta modificaciones (S/N)"});
    EXPECT_EQ(company()[PARAME::parciatote], 12);
    EXPECT_EQ(company()[PARAME::parciacodp], "AR");
    // There is a delivery but no transfer, so the stamp is -1.
    EXPECT_EQ(delivery()[ENTREGAS::infulttrf], -1);
}

TEST_F(CompanyData, OneUserAtATimeWorksOnAFiling)
{
    useLines([&](HeaderForm &) { EXPECT_TRUE(heldByUser(company()) && heldByUser(delivery())); });
    use([&](HeaderForm &form) {
        form.first();
        // Moving to another filing gives back both holds.
        EXPECT_FALSE(heldByUser(company()) || heldByUser(delivery()));
        const auto lock = other.tryLock(delivery(earlier));
        form.confirm();
        EXPECT_EQ(told(), Boxes{"Entregas reservado por otro"});
        EXPECT_TRUE(form.isVisible());
        // The delivery was refused, so the company row must not stay held either.
        EXPECT_FALSE(heldByUser(company(earlier)));
    });
    for (const AnyRow &row : {AnyRow(company()), AnyRow(delivery())}) {
        // The lock ends with each round, so the second round meets the held delivery alone.
        const auto lock = other.tryLock(row);
        tparame(desk, filing); // closes by itself
    }
    auto row = delivery();
    other.remove(row);
    tparame(desk, filing);
    tparame(desk, {"M", "0001", filing.reportDate});
    EXPECT_EQ(told(), (Boxes{held, "Entregas reservado por otro", "No existe Entregas.", "No existe empresas."}));
}

TEST_F(CompanyData, OtherTransfersAreReachedOnlyThroughTheList)
{
    const Filing second{earlier.entityType, earlier.company, earlier.reportDate, 1};
    addFiling(second);
    use([&](HeaderForm &form) {
        // Stepping back from 0002 passes over transfer 1 of 0001 and lands on its transfer 0.
        form.previous();
        EXPECT_EQ(form.typedRow().filing(), earlier);
        form.next();
        EXPECT_EQ(form.typedRow().filing(), filing);
        User::in([&] { form.choose(); }, [](Window &list) { list.next(), list.confirm(); });
        form.last();
        EXPECT_EQ(form.typedRow().filing(), second);
        // The list is left without confirm(), and the form is then on transfer 0 of 0001, not on
        // the transfer it showed before.
        User::in([&] { form.choose(); }, [](Window &) {});
        EXPECT_EQ(form.typedRow().filing(), earlier);
    });
}

TEST_F(CompanyData, AKeyNamesOneLine)
{
    useLines([&](HeaderForm &form) {
        // A key typed over a line looks up the line with that key and doesn't rename the current
        // one: branch 1 keeps its data, and 3 gets its end in 2020.
        user.type("3\t\t311220\t"); // over branch 1: goes to branch 3
        EXPECT_TRUE(shows(form, "Insertar"));
        user.type("99\t");
        EXPECT_EQ(told(), Boxes{"No existe Ramas."});
        user.type("5\t010110\t010109\t");
        EXPECT_EQ(told(), Boxes{reversed});
        user.type("010110\n");
        press(Qt::Key_Up);
        EXPECT_TRUE(shows(form, "Modificar"));
        // With a key that has no line yet, a new one begins and branch 5 stays as it is.
        user.type("2"); // over branch 5: begins a new line
        press(Qt::Key_Tab);
        user.type("\n");
    });
    EXPECT_EQ(branches(), "1:2000-0 2:0-0 3:2003-2020 5:2010-2010");
    // Two branches were added, but the accounts are generated and announced once, after the form.
    EXPECT_EQ(told(), Boxes{branchesChanged});
}

TEST_F(CompanyData, LeavingALineStoresItsChangesAndAsksAboutANewOne)
{
    useLines([&](HeaderForm &form) {
        user.type("\t010101");
        press(Qt::Key_Down);
        // An end in 2002 lies before the beginning in 2003, so the line can't be left and the
        // cursor stays in row 1.
        user.type("\t010102"); // before its beginning
        press(Qt::Key_Up);
        EXPECT_EQ(told(), Boxes{reversed});
        EXPECT_EQ(form.lines().grid().row(), 1);
        user.type("010104\n7\t010107");
        press(Qt::Key_Up);
        press(Qt::Key_Home);
        user.type("8");
        press(Qt::Key_Up);
        EXPECT_EQ(form.lines().value(1, 0), "3");
        EXPECT_EQ(form.lines().value(2, 0), "");
        user.type("9\t010109\x1b");
        EXPECT_FALSE(form.isVisible());
    });
    EXPECT_EQ(branches(), "1:2001-0 3:2003-2004");
    // Three new lines are given up, 7, 8 and 9, but two questions come: 8 had nothing beyond its
    // key. The changed dates of 1 and 3 don't count as a change of branches.
    EXPECT_EQ(told(), Boxes(2, "Descarta modificaciones (S/N)")); // and no branch came or went
}

TEST_F(CompanyData, LinesThatOthersHoldOrStoreMeanwhile)
{
    useLines([&](HeaderForm &form) {
        auto lock = other.tryLock(branch(1));
        form.remove();
        // The first change to a line needs a hold on it, so the refusal comes while typing and not
        // at the end.
        user.type("\t0");
        EXPECT_EQ(told(), Boxes(2, held));
        lock.reset();
        user.type("010101\t\t\t\t\t4\t010104\t");
        // The other user stores branch 4 after it was typed here but before Enter, so the
        // duplicate shows up when the line is stored.
        addBranch(4, {1, 1, 1990}, {1, 1, 2030});
        user.type("\n");
        EXPECT_EQ(told(), Boxes{"Ya existe el registro"});
        EXPECT_EQ(branches(), "1:2001-0 3:2003-0 4:1990-2030");
        // A refused duplicate leads to the question whether to discard. No keeps the typed 2004,
        // yes brings the stored 1990.
        user.yes = false;
        user.type("\n");
        EXPECT_EQ(toText(form.lines().value(2, 3)), "20040101"); // what was typed stays
        user.yes = true;
        user.type("\n"); // only now he sees the other one's line
        EXPECT_EQ(toText(form.lines().value(2, 3)), "19900101");
        EXPECT_EQ(told(), Boxes(2, "Descarta modificaciones (S/N)"));
    });
    EXPECT_EQ(branches(), "1:2001-0 3:2003-0 4:1990-2030");
}

TEST_F(CompanyData, ADeleteTakesTheLineThatItsKeyNamesUnlessItsDatesAreReversed)
{
    addBranch(77, {1, 1, 2010}, {1, 1, 2009});
    useLines([&](HeaderForm &form) {
        user.type("3"); // over branch 1
        // The line that goes is 3, whose key was typed, and not 1, on which the cursor stood.
        form.remove();
        EXPECT_EQ(told(), Boxes{reallyDelete});
        form.remove();
        // The cursor is now on 77. Its reversed dates are looked at after the question has been
        // answered, and the line stays.
        EXPECT_EQ(told(), (Boxes{reallyDelete, reversed}));
        press(Qt::Key_Down);
        form.remove(); // the empty line
        EXPECT_EQ(told(), Boxes());
    });
    EXPECT_EQ(branches(), "1:2000-0 77:2010-2009");
}

TEST_F(CompanyData, TheHeaderGoesWithAllItsLinesOrNothingGoes)
{
    // Reversed dates keep a single line from being deleted, but this one must go when the header
    // takes all its lines along.
    addBranch(5, {1, 1, 2010}, {1, 1, 2009});
    use([&](HeaderForm &form) {
        {
            const auto lock = other.tryLock(branch(3));
            Boxes asked;
            // Answers yes twice and no the third time: delete, try the held line again, then give
            // up. These texts land in `asked`, so told() has nothing of them later.
            const Answers givesUp([&](const QString &text) { return asked.push_back(toText(text)), asked.size() < 3; });
            form.remove();
            EXPECT_EQ(asked, (Boxes{deleteAll, "RAMASAUT   reservado por otro", "RAMASAUT   reservado por otro"}));
        }
        // Branch 1 was free to go, but the lock on 3 keeps all of them.
        EXPECT_EQ(branches(), "1:2000-0 3:2003-0 5:2010-2009");
        form.remove(); // no filing follows it
        EXPECT_FALSE(form.isVisible());
    });
    EXPECT_EQ(told(), (Boxes{deleteAll, "No existe empresas.", branchesChanged}));
    EXPECT_EQ(branches(), "");
    EXPECT_FALSE(other.find(PARAME::inotaste, filing));
    EXPECT_EQ(delivery()[ENTREGAS::infulttrf], -1);
    // The delivery of the filing is still there but its company row isn't, so the window opens on
    // the other filing.
    use([&](HeaderForm &form) { EXPECT_EQ(form.typedRow().filing(), earlier); });
}

TEST_F(CompanyData, TheAccountsShownFollowTheBranchesOfTheFilingThatChanged)
{
    const Filing fresh{"A", "0005", filing.reportDate, 0};
    piniciar(tables, fresh);
    const auto lifeShown = [&] {
        // Account 1.2.5. serves as the sign that life branches are shown. It comes with branch 8
        // and goes with it.
        return std::ranges::any_of(shownLines(tables, fresh),
                                   [](const auto &line) { return line.account.code == "1.2.5."; });
    };
    ASSERT_FALSE(lifeShown());
    use(
        [&](HeaderForm &form) {
            user.type("\n\n\n\n\nvd\n\n\n\n\n8\t010110\n");
            press(Qt::Key_Up);
            press(Qt::Key_Backtab, Qt::ShiftModifier);
            // The form is left on another filing on purpose: the accounts must follow the filing
            // whose branches changed, not the one last shown.
            form.first(); // another filing is on screen at the end
            EXPECT_EQ(form.typedRow().filing(), earlier);
        },
        fresh);
    EXPECT_TRUE(lifeShown());
    // The way into the lines puts the cursor on the only branch, 8, so remove() takes the line and
    // not the header.
    use([&](HeaderForm &form) { form.confirm(), form.remove(); }, fresh);
    EXPECT_FALSE(lifeShown());
}

// Opens the settings of "ana" for one program, in the mode a test asks for. settings() lists the
// rows of all users, so a change to somebody else's row would show.
class UserSettings : public AtDesk
{
protected:
    void use(Mode mode, const std::function<void(Window &)> &work)
    {
        User::in([&] { tparusr(desk, "ana", "ACROBAT", mode); }, work);
    }
    Boxes settings()
    {
        Boxes all;
        for (const auto &row : other.rows(PARUSR::iparusr))
            all.push_back(row[PARUSR::puusr] + " " + row[PARUSR::pudato]);
        return all;
    }
};

TEST_F(UserSettings, AUserFindsHisRowInAnyLetterCaseAndNobodyElses)
{
    for (const char *name : {"ANA", "luis"})
        add(other, Row<PARUSR>().set(PARUSR::puusr, name).set(PARUSR::putpo, "ACROBAT").set(PARUSR::pudato, "old"));
    // The row is stored as "ANA" and still counts as a duplicate for "ana".
    tparusr(desk, "ana", "ACROBAT", Mode::Insert);
    EXPECT_EQ(told(), Boxes{"Ya existe el registro"});
    use(Mode::Update, [&](Window &form) {
        // Moving, deleting and choosing from the list are all tried in order to reach the row of
        // luis. The text typed afterwards must still land in ANA's row, and no question may come
        // up.
        form.last();
        form.remove();
        User::in([&] { form.choose(); }, [](Window &list) { list.last(), list.confirm(); });
        // Another window was open in between, so the form has to be made active again to receive
        // the keys.
        QApplication::setActiveWindow(&form);
        user.type("new\n");
        EXPECT_FALSE(form.isVisible());
    });
    EXPECT_EQ(told(), Boxes());
    EXPECT_EQ(settings(), (Boxes{"ANA new", "luis old"}));
}

TEST_F(UserSettings, OfTwoWhoInsertAtOnceTheLaterIsRefused)
{
    use(Mode::Insert, [&](Window &form) {
        // The row appears after the form has opened, so the check at the start can't catch it and
        // storing has to.
        add(other, Row<PARUSR>().set(PARUSR::puusr, "ana").set(PARUSR::putpo, "ACROBAT").set(PARUSR::pudato, "first"));
        user.type("second\n\n");
        EXPECT_EQ(told(), Boxes(2, "Ya existe el registro"));
        // The form stays open with what was typed, and a second Enter is refused in the same way.
        EXPECT_TRUE(form.isVisible());
    });
    EXPECT_EQ(settings(), Boxes{"ana first"});
}

} // namespace
