// A whole validation, on the example filing.
#include "validation/validation.h"

#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"
#include "balancewindow/balancewindow.h"
#include "company/company.h"
#include "example/example.h"
#include "report/printed.h"
#include "rows.h"
#include "screen/list.h"
#include "screen/screenprogress.h"
#include "screen/user.h"
#include "setup/setup.h"
#include "validation/windows.h"
#include "workfolder.h"

#include <QLabel>

namespace {

// The filing that the example holds; the tests that start from an empty folder use it too.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

// The beginnings of the user's findings, a line each.
std::string found(Tables &tables, const Filing &of, const std::string &user)
{
    std::string all;
    // The number at the start of each line shows the order in which findings were stored. The cut
    // at 60 counts bytes, so a text with an accented letter ends one character sooner.
    for (const auto &finding : tables.rows(ERRORES::ierrores, of, user))
        all += std::to_string(finding[ERRORES::ErrId]) + finding[ERRORES::ErrTip] + " " +
               finding[ERRORES::ErrMsg].substr(0, 60) + "\n";
    return all;
}

// A filing whose balance has one line, of the policies at the start of the year.
void addFiling(Tables &tables, const Filing &other, const Amount &policies)
{
    add(tables, Row<ENTREGAS>().set(other));
    add(tables, Row<TRANSFER>().set(other));
    add(tables, Row<PARAME>().set(other));
    add(tables, Row<BALANCE>().set(other).set(BALANCE::ImpCtaCod, "6.1.").set(BALANCE::impperact, policies));
}

// The example, and ways to spoil it.
struct Example
{
    Example() { makeExample(folder); }

    // The code must be in the example: the result of the search is used without a test.
    Row<BALANCE> line(const char *code) { return *tables.find(BALANCE::ibalanc2, filing, code); }
    // Changes this line alone. Parents keep their old sums, so one call can cause findings on
    // several levels.
    void amount(const char *code, const Amount &amount) { save(line(code).set(BALANCE::impperact, amount)); }
    void details(const char *code, const Amount &total) { save(line(code).set(BALANCE::impdetcal, total)); }
    void save(Row<BALANCE> row) { EXPECT_EQ(tables.save(row), Outcome::Done); }
    // Validates and reads back what was stored for the user, so a repeated call shows the state
    // after the latest change.
    std::string validate(const std::string &user = "ana")
    {
        pvalidar(tables, filing, user);
        return found(tables, filing, user);
    }

    // Must stay above the tables: members are built in this order and destroyed in reverse, so the
    // folder is there before Tables opens it and until Tables is gone.
    WorkFolder folder;
    Tables tables{folder};
};

TEST(Validation, FindsNothingInTheExample)
{
    EXPECT_EQ(Example().validate(), "");
}

TEST(Validation, FindsEveryKindOfMistakeInOrder)
{
    Example example;
    example.amount("11.", -5);
    example.amount("12.", -6);
    example.amount("12.4.1.2.", 7);
    example.amount("15.6.", -1);
    example.details("1.1.1.", 0);
    // Clearing the stored total, not the amount, makes the line disagree with its detail.
    example.details("1.4.3.", 0);
    example.amount("2.1.3.1.", 0);
    // Far above whatever these accounts are compared with, so equalities and upper limits both
    // fail.
    for (const char *code : {"3.", "4.", "9.1.", "15.1.", "15.2.", "15.3.", "15.7."})
        example.amount(code, 900000000);
    // Raises the part of one company in 15.7., which gives the last finding, the one by company.
    auto recovery = *example.tables.find(IMPXEMPR::iimpxemp, filing, "15.7.");
    example.tables.save(recovery.set(IMPXEMPR::ieimp, 7000000));
    // The year end before the filing. Its 6.1. has 3 where the example has 0,00 as previous
    // figure, which gives finding 5, a warning and not an error.
    const Filing yearEnd{"A", "0001", Date(31, 12, 2014), 0};
    addFiling(example.tables, yearEnd, 3);
    // The numbers run on through the checks: signs (1 to 4), opening balances (5), details (6 to
    // 8), sums of children (9 to 18), relations between accounts (19 to 26) and companies (27). A
    // change in the order of the checks changes these numbers.
    EXPECT_EQ(example.validate(), "1E ERROR: Importe del Nivel 11. debe ser positivo\n"
                                  "2W ADVERTENCIA: Importe del Nivel 12. es negativo, si verifica \n"
                                  "3W ADVERTENCIA: Importe del Nivel 12.4.1.2. es positivo, si ver\n"
                                  "4E Nivel 15.6. no puede ser negativo\n"
                                  "5W ADVERTENCIA: El importe anterior del Nivel 6.1.: 0,00 no coi\n"
                                  "6E Existe una diferencia de más del 0,05 % entre el importe de\n"
                                  "7E El importe del Nivel 1.4.3. no coincide con el total del cua\n"
                                  "8E El importe del Nivel 15.7. no coincide con el total del cuad\n"
                                  "9E El importe del Nivel 2.1.3. no coincide con la suma de sus s\n"
                                  "10E El importe del Nivel 3. no coincide con la suma de sus subni\n"
                                  "11E El importe del Nivel 4. no coincide con la suma de sus subni\n"
                                  "12E El importe del Nivel 9. no coincide con la suma de sus subni\n"
                                  "13E El importe del Nivel 9.1. no coincide con la suma de sus sub\n"
                                  "14E El importe del Nivel 11. no coincide con la suma de sus subn\n"
                                  "15E El importe del Nivel 12. no coincide con la suma de sus subn\n"
                                  "16E El importe del Nivel 12.4.1. no coincide con la suma de sus \n"
                                  "17E El importe del Nivel 12.4.1.2. no coincide con la suma de su\n"
                                  "18E El importe del Nivel 15. no coincide con la suma de sus subn\n"
                                  "19E ERROR: Nivel 3. debe ser igual a Nivel 1. menos Nivel 2.\n"
                                  "20E ERROR: Nivel 4. debe ser igual que 3.6.\n"
                                  "21E ERROR: Nivel 15.1. debe ser <= que 1.3.1.1. + 1.3.1.2. +1.3.\n"
                                  "22E ERROR: Nivel 15.2. debe ser <= que 1.3.4.1. (900000000,00 - \n"
                                  "23E ERROR: Nivel 15.3. debe ser <= que 1.2.5. (900000000,00 - 0,\n"
                                  "24E ERROR: Nivel 15.6. debe ser <= que 2.1.3.1. - 1.3.4.3.  (-1,\n"
                                  "25E ERROR:Nivel 9.1. debe ser igual a 4.1.1.1.1.8.+4.1.1.1.2.8.+\n"
                                  "26E ERROR: Nivel 15.7. debe ser <= que 1.3.5.1. + 1.3.5.9.1.  (9\n"
                                  "27E ERROR: El importe correspondiente a la empresa Belsamar Comp\n");
}

TEST(Validation, WarnsOfAmountsThatADeletedBranchLeftBehind)
{
    const WorkFolder folder;
    Tables tables(folder);
    piniciar(tables, filing);
    // With this row account 17.1.4.4. is shown; removing it later hides the account.
    auto branch = add(tables, Row<RAMASAUT>().set(filing).set(RAMASAUT::parramsec, 4));
    pctavis(tables, filing);
    pactporc(tables, filing, {{"17.1.4.4.", -1234}, {"17.2.4.", 5}}); // the chart itself hides the second
    // Keeps the warnings and passes over errors, which this nearly empty balance may give as well.
    // A validation replaces the findings of the one before, so nothing adds up between calls.
    const auto warnings = [&] {
        pvalidar(tables, filing, "ana");
        std::string all;
        for (const auto &finding : tables.rows(ERRORES::ierrores, filing))
            all += finding[ERRORES::ErrTip] == "W" ? finding[ERRORES::ErrMsg] : "";
        return all;
    };
    EXPECT_EQ(warnings(), "");
    tables.remove(branch);
    // Hides the account again after its branch is gone, but leaves its amount of -1234, which the
    // warning is about.
    pctavis(tables, filing);
    EXPECT_EQ(warnings(), "ADVERTENCIA: El Nivel 17.1.4.4. está oculto porque su rama no está autorizada, pero tiene "
                          "importe: -1234,00");
    // After this the hidden account no longer gives a warning.
    pverctas(tables, filing);
    EXPECT_EQ(warnings(), "");
}

TEST(Validation, HoldsALaterFilingToTheStartOfItsYearButNotACompanysFirst)
{
    const WorkFolder folder;
    Tables tables(folder);
    // Its own company has no filing earlier in 2015 yet: the one in March belongs to 0002 and the
    // other is ten years old. So June counts as a first filing and its 3 isn't questioned.
    const Filing june{"A", "0001", Date(30, 6, 2015), 0};
    addFiling(tables, june, 3);
    addFiling(tables, {"A", "0002", Date(31, 3, 2015), 0}, 3);
    add(tables, Row<ENTREGAS>().set(Filing{"A", "0001", Date(30, 6, 2005), 0})); // left by a mistyped date
    pvalidar(tables, june, "ana");
    EXPECT_EQ(found(tables, june, "ana"), "");
    // With a March filing of the same company, June is no longer the first, and the 3 in 6.1. has
    // to agree with the start of the year.
    addFiling(tables, filing, 3);
    pvalidar(tables, june, "ana");
    EXPECT_EQ(found(tables, june, "ana"), "1E El importe del Nivel 6.1.: 3,00 no coincide con el importe a\n");
}

TEST(Findings, TakeThePlaceOfTheSameUsersOlderOnesAndOfNoOthers)
{
    const WorkFolder folder;
    Tables tables(folder);
    const Filing other{"A", "0001", Date(30, 6, 2015), 0};
    const Findings two{{Finding::Error, "uno"}, {Finding::Warning, std::string(300, 'x')}};
    pguardar(tables, filing, "ana", two);
    // A user whose name begins with the other's: findings must be replaced by whole name, not by
    // prefix.
    pguardar(tables, filing, "anabel", two);
    pguardar(tables, other, "ana", two);
    pguardar(tables, filing, "ana", {{Finding::Error, "tres"}});
    EXPECT_EQ(found(tables, filing, "ana"), "1E tres\n");
    EXPECT_EQ(found(tables, filing, "anabel"), found(tables, other, "ana"));
    // The 300 characters are cut to 254 when stored, and the row is kept.
    EXPECT_EQ((*tables.find(ERRORES::ierrores, other, "ana", 2))[ERRORES::ErrMsg], std::string(254, 'x'));

    // The last number is 9999. That row gives up its own finding for the notice that there are
    // more, so the user isn't left to think the list complete.
    pguardar(tables, filing, "ana", Findings(10000, two[0])); // more than have a number
    const auto last = tables.rows(ERRORES::ierrores, filing, "ana").backward().first();
    EXPECT_EQ((*last)[ERRORES::ErrId], 9999);
    EXPECT_EQ((*last)[ERRORES::ErrMsg], "Hay más errores. Corrija estos y valide nuevamente.");
    pguardar(tables, filing, "ana", {});
    EXPECT_EQ(found(tables, filing, "ana"), "");
}

// ---- Windows

struct Desk : Window
{
    explicit Desk(const std::filesystem::path &folder) : Window(Kind::Panel, folder, nullptr) { show(); }
};

// What the window that opens shows when its work is done. Esc closes it.
std::string shown(const std::function<void()> &open)
{
    QString text;
    QTimer look;
    look.callOnTimeout([&] {
        // Tries again at the next tick while there is no window yet or its work is still running.
        auto *window = QApplication::activeModalWidget();
        if (window == nullptr || ScreenProgress::instance().running())
            return;
        // Stopped before the key is sent, so that no further tick reads or closes another window.
        look.stop();
        auto *list = dynamic_cast<ListWindow *>(window);
        text =
            window->windowTitle() + ": " +
            (list ? list->grid().model()->index(0, 0).data().toString() : window->findChild<QLabel *>("line")->text());
        QTest::keyClick(window, Qt::Key_Escape);
    });
    look.start(0);
    open();
    EXPECT_EQ(QApplication::activeModalWidget(), nullptr);
    return text.toStdString();
}

TEST(ValidationWindows, ListWhatWasFoundOrSayThatThereIsNothing)
{
    Example example;
    Desk desk(example.folder);
    User user;
    // This way of validating opens a window even when nothing was found. The other two calls just
    // give a message, which User records: hence two messages below.
    EXPECT_EQ(shown([&] { wvalidac(desk, filing); }), "Validacion: No hay errores de validación");
    validate(desk, filing, false);
    pmostrar(desk, filing);
    EXPECT_EQ(user.read, std::vector<std::string>(2, "No hay errores de validación"));

    example.amount("15.6.", -1);
    const std::string listed = "Errores de Validación: Nivel 15.6. no puede ser negativo";
    EXPECT_EQ(shown([&] { wvalidac(desk, filing); }), listed);
    EXPECT_EQ(shown([&] { validate(desk, filing, false); }), listed);
    EXPECT_EQ(shown([&] { pmostrar(desk, filing); }), listed);
    // Still the two from before: with findings, the list takes the place of the message.
    EXPECT_EQ(user.read.size(), 2);
}

// The example is what a user could have typed: every form takes its rows as they are, and every panel
// comes to the total that is stored.
TEST(ValidationWindows, FindNothingAfterEveryDetailRowOfTheExampleWasConfirmed)
{
    Example example;
    Desk desk(example.folder);
    User user;
    int confirmed = 0;
    QTimer next;
    // Acts as the user inside each panel that openDetail leaves open: confirms the form of every
    // row, moves on and closes the panel.
    next.callOnTimeout([&] {
        auto *panel = dynamic_cast<DetailWindow *>(QApplication::activeModalWidget());
        if (panel == nullptr || ScreenProgress::instance().running())
            return;
        // Confirming a row opens a form with its own event loop. A timer still running would enter
        // this function again from there.
        next.stop();
        for (int row = 0; row < panel->grid().model()->rowCount(); ++row, ++confirmed) {
            // The first function opens the form, the second confirms it as it stands.
            User::in([&] { panel->confirm(); }, [](Window &form) { form.confirm(); });
            panel->next();
        }
        panel->close();
        // Ready for the panel that the loop below opens next.
        next.start(0);
    });
    next.start(0);
    for (const BalanceLine &line : shownLines(desk.tables(), filing))
        if (detailRoute(filing, line.account.code, line.detail).message.empty())
            openDetail(desk, filing, line, true);
    // Without this the test would also pass if no panel had ever been worked through.
    EXPECT_GT(confirmed, 40);
    // No form or panel had anything to say, so the rows were accepted as they are.
    EXPECT_EQ(user.read, std::vector<std::string>());
    EXPECT_EQ(example.validate(), "");
}

TEST(ValidationWindows, TellOfACancelAndLeaveTheOldFindings)
{
    Example example;
    Desk desk(example.folder);
    User user;
    // Stored under userName(), the name that the windows validate for; otherwise the run would
    // have no old finding to replace.
    pguardar(example.tables, filing, userName(), {{Finding::Error, "de antes"}});
    // The lock on the old finding keeps the validation waiting when it comes to replace it, which
    // leaves time for Esc. It has to be held in a variable until the run has ended.
    const auto held = example.tables.tryLock(*example.tables.find(ERRORES::ierrores, filing, userName()));
    QTimer escape;
    escape.callOnTimeout([&] { QTest::keyClick(&desk, Qt::Key_Escape); });
    // Repeats, since the first Esc may come before the validation has begun to wait.
    escape.start(20);
    validate(desk, filing, false);
    EXPECT_EQ(user.read,
              (std::vector<std::string>{"Cancela el programa (S/N)?", "Validación cancelada por el usuario"}));
    // The old findings are replaced as a whole or not at all.
    EXPECT_EQ(found(example.tables, filing, userName()), "1E de antes\n");
}

TEST(ValidationWindows, PrintLongFindingsOnSeveralLines)
{
    const WorkFolder folder;
    Tables tables(folder);
    std::string text;
    // 231 characters in all, below the 254 at which a stored message is cut, so the last word must
    // reach the paper.
    for (int word = 1; word <= 60; ++word)
        text += std::to_string(word) + ". ";
    pguardar(tables, filing, "ana", {{Finding::Error, "corto"}, {Finding::Error, text}});
    Printed output;
    rerrores(tables, output, filing, "ana");
    EXPECT_EQ(output.line("Empresa:"), "Empresa:|Aseguradora Nacional de Valdoria");
    EXPECT_EQ(output.line("corto"), "1|corto");
    const std::string first = output.line("1. 2. 3.");
    ASSERT_TRUE(first.starts_with("2|1. 2. 3."));
    // Takes the last number on the first line and adds one: after a line that ends in " 30." the
    // next must begin with 31.
    const int next = std::stoi(first.substr(first.rfind(' '))) + 1;
    // The line with that next number runs to 60, so no word was lost at the break.
    EXPECT_TRUE(output.line(std::to_string(next) + ". ").ends_with(" 60."));
}

} // namespace
