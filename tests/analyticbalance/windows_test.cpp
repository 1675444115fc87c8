// The balance at the keyboard.
#include "analyticbalance/windows.h"

#include "analyticbalance/worksheet.h"
#include "balancewindow/balancewindow.h"
#include "office/cells.h"
#include "refdata/refdata.h"
#include "screen/editgrid.h"
#include "screen/shutdown.h"
#include "screen/user.h"

#include <QGroupBox>
#include <csignal>

namespace {

using Texts = std::vector<std::string>;

const std::string noDollar = std::string("No está disponible el tipo de cambio del dólar") + whereRatesAre;

// The chart: 1.10. 1. 1.1. 1.1.1. 1.1.2. 1.2.
struct Desk : Worksheet
{
    // The Worksheet base has already made the folder, the tables and the chart, so window can take
    // tables as it is built. A test hands its typing to balance() and checks stored() while the
    // window is open and again once it has closed, because closing stores typed amounts as well.
    Desk()
    {
        window.show();
        names("1.", "Activo");
        names("1.1.", "Disponible");
        names("1.2.", "Depósitos a plazo");
        names("1.1.1.", "Caja en moneda nacional");
        names("1.1.2.", "Depósitos a la vista");
    }
    void names(const char *code, const char *name)
    {
        auto entry = *tables.find(PLANCTA::iplancta, code);
        tables.save(entry.set(PLANCTA::basctades, name));
    }
    // Opens the balance over window and runs use while it is up. User::in closes it afterwards, so
    // a test that types no Esc still gets what closing does. With update false the balance is a
    // query.
    void balance(const std::function<void(Window &)> &use, bool update = true)
    {
        User::in([&] { wbalance(window, filing, update); }, use);
    }
    void comment(const char *text) { pactcome(tables, filing, {"1.2.", begin}, text); }
    std::string comment() { return (*tables.find(BALANCE::ibalanc2, filing, "1.2."))[BALANCE::impnotcom]; }

    struct Opener : Window
    {
        explicit Opener(Tables &tables) : Window(Kind::Panel, tables, nullptr) {}
    } window{tables};
    User user;
};

// The entries go down the chart: 8 to 1.10., 9 to 1., nothing to 1.1., 1 to 1.1.1., 2,5 to 1.1.2.
// and 4 to 1.2. Alt+T then makes 1.1. 1 + 2.5 = 3.5 and replaces the 9 in 1. by 3.5 + 4 = 7.5;
// stored() rounds these to 4 and 8.
TEST(BalanceWindow, AmountsAreTypedOneBelowTheOther)
{
    Desk desk;
    desk.balance([&](Window &) {
        desk.user.type("8\n9\n\n1\n2,5\n4\n"); // on the last line Enter stays
        EXPECT_EQ(desk.stored(), "1.10.0 1.0 1.1.0 1.1.1.0 1.1.2.0 1.2.0 ");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_T, Qt::AltModifier); // before the next key counts
        EXPECT_EQ(desk.stored(), "1.10.8 1.8 1.1.4 1.1.1.1 1.1.2.3 1.2.4 ");      // shown without decimals
        // The 6 replaces the 4 in 1.2., where the keyboard stayed. Closing stores it but adds
        // nothing up, so 1. keeps its 7.5.
        desk.user.type("6\x1b");
    });
    EXPECT_EQ(desk.stored(), "1.10.8 1.8 1.1.4 1.1.1.1 1.1.2.3 1.2.6 ");
}

// A refused figure holds the keyboard: what follows 1.23, even Esc, is swallowed, so that none of
// it lands in another account. After F2 typing goes on behind the text, and the 0 makes it 1.230,
// which is 1230. Enter then moves to 1., which gets the 2.
TEST(BalanceWindow, KeysTypedPastARefusedFigureGoNowhere)
{
    Desk desk;
    desk.balance([&](Window &window) {
        desk.user.type("1.23\n4\n222\t333\n\x1b"); // "1.234" would be a figure
        EXPECT_EQ(desk.user.read, Texts{});
        EXPECT_EQ(toText(window.said()), "El número no es válido. Ej.: 1.234,56 (Supr borra, F2 corrige)");
        EXPECT_EQ(dynamic_cast<Entry &>(*QApplication::focusWidget()).text(), "1.23");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_F2);
        desk.user.type("0\n2\n");
    });
    EXPECT_EQ(desk.stored(), "1.10.1230 1.2 1.1.0 1.1.1.0 1.1.2.0 1.2.0 ");
    desk.balance([&](Window &window) {
        desk.user.type("1.1.1.\n"); // an account where an amount is wanted
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Delete);
        desk.user.type("o\n");
        EXPECT_TRUE(window.said().startsWith("Para buscar"));
    });
}

// Three Enters lead to 1.1.1., which takes the 100. The o then begins a search that is too short
// to run, and the figures after it are swallowed: 222, 333 and 4 are missing from the final
// amounts.
TEST(BalanceWindow, ALetterAmongAmountsLeadsNowhere)
{
    Desk desk;
    desk.balance([&](Window &window) {
        desk.user.type("\n\n\n100\no\n222\n333\t4\n");
        EXPECT_TRUE(window.said().startsWith("Para buscar"));
        window.command("grabar");
        desk.user.type("5\npla\n6\nv");                        // it goes on where it was; three letters are meant
        EXPECT_EQ(QApplication::activePopupWidget(), nullptr); // the offers leave the keyboard where it is
        // Down takes the offer Activo, Enter goes to its account 1., and the 7 is stored there.
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
        desk.user.type("\n7\n"); // and so is an offer that was picked
    });
    EXPECT_EQ(desk.stored(), "1.10.0 1.7 1.1.0 1.1.1.100 1.1.2.5 1.2.6 ");
}

TEST(BalanceWindow, AShutdownStoresWhatWasTyped)
{
    // Both endings must store the 8 that was entered. The second amount is still being typed: 9 is
    // a figure and is stored without Enter, while (9 isn't one yet, so 1. keeps 0.
    for (const auto &[ending, last, stored] :
         {std::tuple(SIGTERM, "9", "1.10.8 1.9 "), {SIGINT, "(9", "1.10.8 1.0 "}}) {
        Desk desk;
        // The handler found here is put back at the end of the round, after shutdown has been
        // reset, so that neither the next round nor another test meets a handler of this one.
        const auto before = std::signal(ending, SIG_DFL);
        std::optional<Shutdown> shutdown(std::in_place);
        desk.balance([&](Window &window) {
            desk.user.type(QString("8\n") + last);
            std::raise(ending);
            EXPECT_TRUE(QTest::qWaitFor([&] { return !window.isVisible(); }, 60000));
            shutdown.reset();
        });
        std::signal(ending, before);
        EXPECT_TRUE(desk.stored().starts_with(stored)) << desk.stored();
    }
}

// Another Tables object on the same folder acts as a second user and removes the row of 1.10.
// after 8 was typed for it. Saving must then not report success, and Esc must still ask, because
// the 8 has nowhere to go. The 9 for 1. is stored all the same.
TEST(BalanceWindow, AnAmountWhoseLineIsGoneIsNeverCalledStored)
{
    Desk desk;
    desk.balance([&](Window &window) {
        desk.user.type("8\n9\n");
        Tables other(desk.folder);
        auto line = *other.find(BALANCE::ibalanc2, desk.filing, "1.10.");
        other.remove(line);
        window.command("grabar");
        EXPECT_NE(window.said(), "Importes grabados");
        desk.user.yes = false;
        desk.user.type("\x1b");
        EXPECT_EQ(desk.user.read.back(), "Descarta modificaciones (S/N)");
        EXPECT_TRUE(window.isVisible());
        desk.user.yes = true;
    });
    EXPECT_TRUE(desk.stored().starts_with("1.9 "));
}

TEST(BalanceWindow, AnEmptyGridLooksAgainAndAMissedAccountIsSoughtAgain)
{
    Desk desk;
    // Marks as shown just the accounts whose code begins with the given text: "none" fits no code
    // and empties the grid, "1.1." fits 1.1., 1.1.1. and 1.1.2. but not 1.10., and "1." fits all
    // six.
    const auto show = [&](const char *only) {
        for (auto line : desk.tables.rows(BALANCE::ibalanc2, desk.filing))
            desk.tables.save(line.set(BALANCE::impctavis, line[BALANCE::ImpCtaCod].starts_with(only) ? "S" : "N"));
    };
    show("none");
    desk.balance([&](Window &window) {
        auto &grid = *window.findChild<EditGrid *>();
        show("1.1.");
        grid.clearFocus();
        grid.setFocus();
        EXPECT_EQ(grid.model()->rowCount(), 3);
        window.command("ubicar cuenta");
        desk.user.type("1.2.\n");
        // 1.2. is hidden at this point, so no line is chosen. The search is remembered: once the
        // account is shown, the refresh repeats it and lands on the last of six lines.
        EXPECT_EQ(grid.row(), -1);
        show("1.");
        window.refresh();
        EXPECT_EQ(grid.row(), 5);
    });
}

// 1.1.1. gets 999999999999 and 1.1.2. gets 1, so their sum, 1000000000000, has one digit more. The
// totals are refused with one message and stay 0, but both typed amounts are stored, even the 1
// that no Enter followed.
TEST(BalanceWindow, ATotalThatDoesNotFitCostsNoTypedAmount)
{
    Desk desk;
    desk.balance([&](Window &window) {
        desk.user.type("\n\n\n999999999999\n1");
        window.command("totalizar");
        EXPECT_EQ(desk.user.read, Texts{"El total de la cuenta 1. no cabe en el campo"});
        EXPECT_EQ(desk.stored(), "1.10.0 1.0 1.1.0 1.1.1.999999999999 1.1.2.1 1.2.0 ");
    });
    EXPECT_EQ(desk.user.read.back(), noDollar); // it closed without a question
}

TEST(BalanceWindow, StaysOpenWithWhatCouldNotBeStored)
{
    struct Impatient : Progress
    {
        // The lock is released further down by the same thread, so waiting for it could not end.
        // Giving up at once turns the lock into a failed save.
        void waitFor(std::string_view) override { throw Cancelled(); }
    } impatient;
    Desk desk;
    Tables tables(desk.folder, impatient);
    Desk::Opener opener(tables);
    auto held = desk.tables.tryLock(*desk.tables.find(BALANCE::ibalanc2, desk.filing, "1.10.")); // by another user
    desk.user.yes = false;
    User::in([&] { wbalance(opener, desk.filing, true); },
             [&](Window &window) {
                 desk.user.type("8\n9\x1b");
                 EXPECT_EQ(desk.user.read, Texts{"Descarta modificaciones (S/N)"});
                 EXPECT_TRUE(window.isVisible());
                 held.reset();
             });
    EXPECT_EQ(desk.stored(), "1.10.8 1.9 1.1.0 1.1.1.0 1.1.2.0 1.2.0 ");
}

TEST(BalanceWindow, TotalsTakeInWhatAnotherUserHasStored)
{
    Desk desk;
    desk.balance([&](Window &window) {
        Tables other(desk.folder);
        // The window has already loaded 1.2. as 0. Totalling must read it again: 1. gets 1 + 6 =
        // 7, where the loaded amounts would give 1.
        pactimp(other, desk.filing, {"1.2.", desk.begin}, 6);
        desk.user.type("\n\n\n1");
        window.command("totalizar");
        EXPECT_EQ(desk.stored(), "1.10.0 1.7 1.1.1 1.1.1.1 1.1.2.0 1.2.6 ");
    });
}

TEST(BalanceWindow, ClosingDerivesFromWhatWasTyped)
{
    Desk desk;
    desk.account("2.2.10.", 1, 1, "", "MONEDA");
    clear<TIPOCAMB>(desk.tables);
    add(desk.tables, Row<TIPOCAMB>()
                         .set(TIPOCAMB::MonId, "UR")
                         .set(TIPOCAMB::TipCamFec, desk.filing.reportDate)
                         .set(TIPOCAMB::TipCamImp, 250));
    // Place 1 makes the new account the first line, where the keyboard begins. Closing alone
    // stores the 1000 and derives the detail from it: at the only rate there is, 250, that makes
    // 1000 / 250 = 4.
    desk.balance([&](Window &) { desk.user.type("1000"); });
    EXPECT_EQ(desk.user.read, Texts{noDollar}); // which doesn't keep the row from being made
    const auto row = desk.tables.find(CTAXMONE::ictaxmon, desk.filing, "2.2.10.");
    ASSERT_TRUE(row);
    EXPECT_EQ((*row)[CTAXMONE::cxmimpmo], Amount(4));
    EXPECT_EQ((*desk.tables.find(BALANCE::ibalanc2, desk.filing, "2.2.10."))[BALANCE::impdetcal], Amount(1000));
}

// Both commands would lose the typed 8, so each asks, and a no keeps it until grabar stores it.
// The later yes lets qz_refresh drop the 9. Closing would store a 9 that was still there, so the 8
// found at the end shows that it was gone.
TEST(BalanceWindow, TypedAmountsAreDroppedOnlyWhenTheUserAgrees)
{
    Desk desk;
    desk.user.yes = false;
    desk.balance([&](Window &window) {
        desk.user.type("8");
        window.command("qz_refresh");
        window.command("aplicpdec");
        EXPECT_EQ(desk.user.read, (Texts{"Descarta modificaciones (S/N)", "Descarta modificaciones (S/N)"}));
        User::in([&] { window.command("editarcomentarios"); }, [&](Window &) { desk.user.type("\n"); });
        window.command("grabar");
        EXPECT_EQ(desk.stored().substr(0, 6), "1.10.8");
        desk.user.yes = true;
        desk.user.type("9");
        window.command("qz_refresh");
    });
    EXPECT_EQ(desk.stored().substr(0, 6), "1.10.8");
}

// A query takes no figures, so closing has nothing to ask. The three commands still count as known
// and return true without an effect; otro is unknown and returns false.
TEST(BalanceWindow, AQueryChangesNothing)
{
    Desk desk;
    desk.balance(
        [&](Window &window) {
            desk.user.type("8\n");
            for (const char *command : {"grabar", "totalizar", "aplicpdec"})
                EXPECT_TRUE(window.command(command));
            EXPECT_FALSE(window.command("otro"));
        },
        false);
    EXPECT_EQ(desk.stored(), "1.10.0 1.0 1.1.0 1.1.1.0 1.1.2.0 1.2.0 ");
    EXPECT_EQ(desk.user.read, Texts());
}

TEST(BalanceWindow, AccountsAreFoundByCodeWordsAndAmount)
{
    Desk desk;
    desk.balance([&](Window &window) {
        const auto &grid = *window.findChild<EditGrid *>();
        // The command moves the keyboard to the search, which takes the typed text. The result is
        // a place in the chart, from 0 for 1.10. to 5 for 1.2., or -1 when no line is chosen.
        const auto find = [&](const char *command, const char *typed) {
            window.command(command);
            desk.user.type(typed);
            return grid.row();
        };
        EXPECT_EQ(find("ubicar cuenta", "1.1.\n"), 2);
        EXPECT_EQ(find("ubicar cuenta", "1.2.\t"), 5);
        EXPECT_EQ(find("ubicar cuenta", "1.1\n"), -1); // a code is whole with its last point
        desk.user.type(".\n");
        EXPECT_EQ(grid.row(), 2);
        EXPECT_EQ(find("ubicar cuenta", "plazo\x1b"), 2);
        EXPECT_EQ(find("ubicar cuenta", "dep\n"), 4);
        EXPECT_EQ(window.said().toStdString(), "Activo  ›  Disponible");
        EXPECT_EQ(find("ubicar cuenta", "disponible caja\n"), 3); // by the account above it
        EXPECT_EQ(find("ubicar cuenta", "DEPOSITOS vista\n"), 4);
        desk.user.type("3\n"); // right into the account found
        EXPECT_EQ(find("buscarmonto", "3\n"), 4);
        EXPECT_EQ(find("ubicar cuenta", "1.3.\n"), -1);
        EXPECT_EQ(window.said().toStdString(), "No hay registros que cumplan la condicion");
        window.command("grabar"); // what is typed next has no account yet
        EXPECT_EQ(grid.row(), -1);
        desk.user.type("x\x1b"); // back to where the search began
        EXPECT_EQ(grid.row(), 4);
        desk.user.type("caja"); // letters begin a search
        desk.user.type("\n");
        EXPECT_EQ(grid.row(), 3);
    });
}

TEST(BalanceWorkbook, HasTheLayoutThatTheImportReads)
{
    if (!libreOfficeIsInstalled())
        GTEST_SKIP() << "LibreOffice isn't installed";
    Desk desk;
    auto company = *desk.tables.find(EMPRESAS::iempresa, "A", "0001");
    desk.tables.save(company.set(EMPRESAS::empnomlar, "Ñandu España S.A."));
    const BalanceLine line{.account = {"1.2.", desk.begin}, .name = "Otros", .amount = Amount(-150, 2), .previous = 3};
    const auto file = exportBalance(desk.tables, desk.filing, {line});
    // The file name is the company's name with plain letters for Ñ and ñ, then the report date as
    // ddmmyy: 31 March 2015 gives 310315.
    EXPECT_EQ(file, desk.tables.folder() / "Nandu Espana S.A.310315.xls");
    EXPECT_EQ(cellsOf(file), R"("Día:" )" + QDate::currentDate().toString(Qt::ISODate).toStdString() + " \n\n" +
                                 R"("Código" "Vigente desde" "Descripción" "Importe Periodo Actual" )" +
                                 R"("Importe Periodo Anterior" )" + "\n" + R"("1.2." 1996-01-01 "Otros" -1.5 3)");
}

TEST(ChartWindow, ListsWhatItsFiltersPassAndFindsAccountsInIt)
{
    Desk desk;
    Group entries(desk.tables);
    // The loop includes limit, so there are 10001 entries, one more than the list takes.
    for (int i = 0; i <= GridModel::limit; ++i)
        entries.insert(Row<PLANCTA>()
                           .set(PLANCTA::basctacod, "5." + std::to_string(i) + ".")
                           .set(PLANCTA::basctasec, 100 + i)
                           .set(PLANCTA::ctaocu, "N")
                           .set(PLANCTA::basreaseg, "N")
                           .set(PLANCTA::basctaaut, "N"));
    entries.commit();
    User::in(
        [&] { wconsult(desk.window); },
        [&](Window &window) {
            const auto &grid = *window.findChild<EditGrid *>();
            const auto filter = [&](const char *typed) {
                window.findChild<QGroupBox *>()->findChild<Entry *>()->setFocus(Qt::TabFocusReason);
                desk.user.type(typed);
                return grid.model()->rowCount();
            };
            // 5.999. and 5.9990. to 5.9999. make eleven, which puts 5.9991. in row 2.
            EXPECT_EQ(filter("5.999\n"), 11);
            desk.user.type("5.9991.\n"); // typing in the list begins a search
            EXPECT_EQ(grid.row(), 2);
            // Leaving the first field with 5. asks for too many entries, and 31 February is no
            // date. Both are refused and the eleven lines stay. The valid date after that finds
            // nothing, since these entries were given no end date.
            EXPECT_EQ(filter("5.\t31/02/2015\n"), 11);
            EXPECT_EQ(desk.user.read, (Texts{"Numero de lineas excedio el limite de 10000", "La fecha no es válida"}));
            desk.user.type("310315\n");
            EXPECT_EQ(window.said().toStdString(), "No hay registros que cumplan la condicion");
        });
}

TEST(Integration, TheSumOfItsAccountsBecomesAnAccountsAmountWhenTheUserAgrees)
{
    Desk desk;
    BalanceLine line = shownLines(desk.tables, Worksheet::filing)[2];
    const auto integrate = [&](const char *typed, bool agrees) {
        bool stored = false;
        desk.user.yes = agrees;
        User::in([&] { stored = wintegra(desk.window, Worksheet::filing, line, true); },
                 [&](Window &) { desk.user.type(typed); });
        return stored;
    };
    EXPECT_FALSE(integrate("", false));
    EXPECT_EQ(desk.user.read, Texts()); // 0 is 0
    // 3 + 4 = 7 differs from the 0 of 1.1., so there is one question. A no leaves 1.1. at 0, yet
    // both typed amounts are stored and the result is true. The next call types nothing, and its
    // yes brings the 7.
    EXPECT_TRUE(integrate("3\n4", false));
    ASSERT_EQ(desk.user.read.size(), 1);
    EXPECT_EQ(desk.stored(), "1.10.0 1.0 1.1.0 1.1.1.3 1.1.2.4 1.2.0 ");
    EXPECT_TRUE(integrate("", true));
    EXPECT_EQ(desk.stored(), "1.10.0 1.0 1.1.7 1.1.1.3 1.1.2.4 1.2.0 ");

    line = shownLines(desk.tables, Worksheet::filing)[5];
    desk.user.read.clear();
    EXPECT_FALSE(integrate("", true));
    EXPECT_EQ(desk.user.read, Texts{"Esta cuenta no se integra con otras cuentas"});
}

TEST(Integration, AddsUpWhatOthersHaveStoredMeanwhile)
{
    Desk desk;
    const BalanceLine line = shownLines(desk.tables, Worksheet::filing)[2];
    const auto integrate = [&](const char *typed, const std::map<const char *, int> &byOthers) {
        User::in([&] { wintegra(desk.window, Worksheet::filing, line, true); },
                 [&](Window &) {
                     desk.user.type(typed);
                     Tables other(desk.folder);
                     for (const auto &[code, amount] : byOthers)
                         pactimp(other, Worksheet::filing, {code, Desk::begin}, amount);
                 });
    };
    // The 5 arrives while the window is open, and closing must still add 3 + 5 = 8. In the second
    // round the sum is 3 + 6 = 9 and 1.1. has been made 9 meanwhile, so no question comes,
    // although line still holds the amount from the start.
    integrate("3", {{"1.1.2.", 5}});
    EXPECT_EQ(desk.stored(), "1.10.0 1.0 1.1.8 1.1.1.3 1.1.2.5 1.2.0 ");
    desk.user.read.clear();
    integrate("", {{"1.1.2.", 6}, {"1.1.", 9}});
    EXPECT_EQ(desk.user.read, Texts()); // they agree by now
}

TEST(Comments, ALongOneIsNeverCut)
{
    Desk desk;
    const BalanceLine line = shownLines(desk.tables, Worksheet::filing)[5];
    const auto edit = [&](const char *typed, bool update = true) {
        User::in([&] { weditarc(desk.window, Worksheet::filing, line, update); },
                 [&](Window &) { desk.user.type(typed); });
        return desk.comment();
    };
    desk.comment("Nota 4, con 30 letras en total");
    EXPECT_EQ(edit("\n"), "Nota 4, con 30 letras en total");
    EXPECT_EQ(edit("Nota 5\n", false), "Nota 4, con 30 letras en total");
    EXPECT_EQ(edit("Nota 5\x1b"), "Nota 4, con 30 letras en total");
    EXPECT_EQ(edit("Nota 5\n"), "Nota 5");
}

TEST(ChapterToPrint, EveryWayOfClosingKeepsTheChoice)
{
    Desk desk;
    const auto asked = [&](const char *typed) {
        std::optional<std::string> chapter;
        User::in([&] { chapter = wpedirca(desk.window); }, [&](Window &) { desk.user.type(typed); });
        // The word nothing marks the lack of a choice and keeps it apart from the empty chapter,
        // which is a choice. One space makes that choice and a second takes it back; after Tab a
        // code can be typed.
        return chapter.value_or("nothing");
    };
    EXPECT_EQ(asked("\x1b"), "nothing");
    EXPECT_EQ(asked(" \x1b"), "");
    EXPECT_EQ(asked("\t1.2.\x1b"), "1.2.");
    EXPECT_EQ(asked("  \t\n"), "nothing");
}

} // namespace
