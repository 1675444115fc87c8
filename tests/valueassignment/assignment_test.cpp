// Moving securities between twin accounts.
#include "valueassignment/valueassignment.h"

#include "screen/list.h"
#include "statesecurities/portfolio.h"
#include "tables/files.h"
#include "valueassignment/twins.h"

#include <csignal>
#include <sys/resource.h>

namespace {

// The windows show this after a successful move, while pactvale itself reports success with an
// empty text.
constexpr char moved[] = "Se realizó la modificación correctamente";

class Assignments : public Portfolio
{
protected:
    // The two fixed fields make a row count double in the detail totals: a nominal of 100 adds
    // 200, and 10 adds 20.
    Row<VALESTVD> bond(const char *code, const Row<INSTRUME> &instrument, int nominal)
    {
        auto row = stateSecurity(place(code), instrument).set(VALESTVD::valestvnom, nominal);
        return add(tables, row.set(VALESTVD::valestpres, 100).set(VALESTVD::valesttc, 2));
    }

    // Gives impperact/impdetcal without decimals, so one string shows both the amount a move must
    // leave alone and the detail total it must update.
    std::string lineOf(const char *code)
    {
        const auto line = tables.find(BALANCE::ibalanc2, filing, code).value();
        return line[BALANCE::impperact].stored(0) + "/" + line[BALANCE::impdetcal].stored(0);
    }
};

TEST_F(Assignments, ASecurityMovesThereAndBackWithTheDetailTotalsButNotTheAmounts)
{
    // No impdetcal is set here, yet 20 is expected after the first move: the total is summed anew
    // from the rows left, not reduced by 200.
    add(tables, place("1.2.1.1.").set(BALANCE::impperact, 220));
    add(tables, place("1.2.10.1.1."));
    bond("1.2.1.1.", issue("B1", "BT"), 100);
    bond("1.2.1.1.", issue("B2", "BT"), 10);
    wmodifin(desk);
    auto &panel = opened<ListWindow>();
    panel.command("modificar");
    EXPECT_EQ(lineOf("1.2.1.1.") + " " + lineOf("1.2.10.1.1."), "220/20 0/200");
    EXPECT_EQ(panel.grid().model()->index(0, 7).data().toString(), "Previsional");
    panel.command("modificar");
    EXPECT_EQ(lineOf("1.2.1.1.") + " " + lineOf("1.2.10.1.1."), "220/220 0/0");
    EXPECT_EQ(told(), (Boxes{moved, moved}));
    // A later filing turns the one on the desk into a past one. Answering no leaves a single box
    // and the row where it was.
    add(tables, Row<PARAME>().set(Filing{"A", "0001", Date(31, 12, 2030)}));
    user.yes = false;
    panel.command("modificar"); // of a past filing
    EXPECT_EQ(lineOf("1.2.1.1."), "220/220");
    EXPECT_EQ(told().size(), 1);
    panel.command("salir");
}

TEST_F(Assignments, EachAccountGetsTheTotalOfItsOwnPanel)
{
    add(tables, place("1.2.2.1.").set(BALANCE::impdetcal, 7));
    add(tables, place("1.2.10.3.").set(BALANCE::impdetcal, 5));
    // A row of another table already counts 5 in the receiving account, so its total must become 5
    // + 7 = 12.
    Row<VALIIF> deposit;
    deposit.takeLike(place("1.2.10.3."));
    add(tables, deposit.set(VALIIF::valiifvrmn, 5));
    const auto bond = companySecurity(place("1.2.2.1."), issue("1", "ON")).set(VALEMPU::ValEmpVrMN, 7);
    EXPECT_EQ(pactvale(tables, add(tables, bond), account("1.2.10.3.")), "");
    EXPECT_EQ(lineOf("1.2.2.1.") + " " + lineOf("1.2.10.3."), "0/0 0/12");
}

TEST_F(Assignments, NothingChangesWhenTheMoveIsImpossible)
{
    const auto instrument = issue("B1", "BT");
    auto row = bond("1.2.1.1.", instrument, 100);
    const Account twin = account("1.2.10.1.1.");
    EXPECT_EQ(pactuali(tables, row, twin), "No se realizó la modificación: el balance no tiene la cuenta 1.2.10.1.1.");
    add(tables, place("1.2.10.1.1."));
    // The twin holds the same instrument from here to the end of the test, so the later answers
    // about the lock and the missing row also show that those checks come before the one for
    // duplicates.
    bond("1.2.10.1.1.", instrument, 1);
    EXPECT_EQ(pactuali(tables, row, twin),
              "No se realizó la modificación: el valor ya existe en la cuenta 1.2.10.1.1.");
    {
        const auto held = other.tryLock(row);
        EXPECT_EQ(pactuali(tables, row, twin), "Registro  reservado por otro");
    }
    const auto listed = row;
    other.remove(row);
    EXPECT_EQ(pactuali(tables, listed, twin), "No se encontro el registro");
    // The bond of nominal 1 would count 2 if this total were summed again, so 0/0 shows that no
    // refused move touched it.
    EXPECT_EQ(lineOf("1.2.10.1.1."), "0/0");
}

TEST_F(Assignments, TheTotalsStayWithTheRowWhicheverWriteFails)
{
    add(tables, place("1.2.1.1.").set(BALANCE::impdetcal, 200));
    const auto taking = add(tables, place("1.2.10.1.1."));
    Group ballast(tables); // makes the files of this table so large that a limit refuses only them
    for (int number = 0; number < 3000; ++number)
        ballast.insert(Row<VALESTVD>().set(VALESTVD::valestid, std::to_string(number)));
    ballast.commit();
    const auto row = bond("1.2.1.1.", issue("B1", "BT"), 100);
    // Throwing here ends the wait for a record that other has locked, so the move fails with
    // Cancelled instead of hanging the test.
    struct : Progress
    {
        void waitFor(std::string_view) override { throw Cancelled(); }
    } givesUp;
    Tables own(folder, givesUp);
    const auto move = [&] { return pactuali(own, row, account("1.2.10.1.1.")); };
    const auto standing = [&] {
        return tables.find(VALESTVD::ivalest4, "B1").value()[VALESTVD::ImpCtaCod] + " " + lineOf("1.2.1.1.") + " " +
               lineOf("1.2.10.1.1.");
    };

    // Writing past the limit raises SIGXFSZ, which ends a process by default; when ignored, the
    // write fails with an error instead. Both settings hold for the whole process, and an ordinary
    // one cannot raise its hard limit again, so this must go through apart.
    const auto moveOnFullDisk = [&] {
        const rlimit room{500'000, 500'000};
        std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &room);
        return messageOf(move).ends_with("el disco está lleno");
    };
    EXPECT_TRUE(apart(moveOnFullDisk));
    EXPECT_EQ(standing(), "1.2.1.1. 0/200 0/0");

    // Now the receiving balance line is locked, so the move fails on a total rather than on the
    // table of the security.
    const auto held = other.tryLock(taking);
    EXPECT_THROW(move(), Cancelled);
    EXPECT_EQ(standing(), "1.2.1.1. 0/200 0/0");
}

TEST_F(Assignments, TheFirstTwinForTheTypeCounts)
{
    clear<PRENOPRE>(tables);
    // LT fits both pairs and takes the first; LTUI is not LT and falls to the pair with the blank
    // type. From the pension side, BT still finds 1.2.1.1. although its pair names LT.
    for (const auto &[pension, type] : {std::pair("1.2.10.1.1.", "LT"), {"1.2.10.1.2.", ""}}) {
        auto row = Row<PRENOPRE>().set(PRENOPRE::ctapre, pension).set(PRENOPRE::ctafecpre, Date(1, 1, 1996));
        row.set(PRENOPRE::ctanopre, "1.2.1.1.").set(PRENOPRE::ctafecnopr, Date(1, 1, 1996));
        add(tables, row.set(PRENOPRE::tpoinsnopr, type));
    }
    EXPECT_EQ(twinOf(tables, account("1.2.1.1."), "LT"), account("1.2.10.1.1."));
    EXPECT_EQ(twinOf(tables, account("1.2.1.1."), "LTUI"), account("1.2.10.1.2."));
    EXPECT_EQ(twinOf(tables, account("1.2.10.1.1."), "BT"), account("1.2.1.1."));
    EXPECT_EQ(twinOf(tables, account("1.2.7."), "BT"), std::nullopt);
}

TEST_F(Assignments, ACompanySecurityNeedsARatingAndLosesItsAdmissionWherePensionFundsMayNotHoldIt)
{
    for (const char *code : {"1.2.2.1.", "1.2.10.4.", "1.2.4.", "1.2.10.3."})
        add(tables, place(code));
    const std::string question = "No se puede pasar como admisible un instrumento que no sea afapeable\n"
                                 "Desea cambiar el valor de admisible a N ?";
    const std::string unrated = "No se realizó la modificación por no existir clasificación para el valor";
    const std::string declined = "No se realizó la modificación por no aceptar cambiar el valor admisible a N";
    // The boxes are the expected texts in order, questions included. An unrated ON is stopped
    // before any question, an unrated FF asks and moves with N, and a CD keeps its S. Case 5 moves
    // the other way and needs no rating.
    const struct
    {
        const char *id, *type, *account;
        bool rated, agrees;
        Boxes boxes;
        const char *after;
    } cases[] = {
        {"1", "ON", "1.2.2.1.", false, true, {unrated}, "1.2.2.1. S"},
        {"2", "NCH", "1.2.2.1.", true, false, {question, declined}, "1.2.2.1. S"},
        {"3", "FF", "1.2.2.1.", false, true, {question, moved}, "1.2.10.4. N"},
        {"4", "CD", "1.2.4.", false, true, {moved}, "1.2.10.3. S"},
        {"5", "ON", "1.2.10.4.", false, true, {moved}, "1.2.2.1. S"},
        {"6", "FA", "1.2.2.1.", true, true, {}, "1.2.2.1. S"},
    };
    wmodvale(desk);
    auto &panel = opened<ListWindow>();
    for (const auto &test : cases) {
        auto row = companySecurity(place(test.account), issue(test.id, test.type));
        add(tables, row.set(VALEMPU::ValEmpAdm, "S").set(VALEMPU::ValEmpVrMN, 7));
        if (test.rated)
            add(tables, Row<INSTRCAL>().set(INSTRCAL::ItrId, test.id).set(INSTRCAL::itrcal, "AA"));
        user.yes = test.agrees;
        // The row was added while the window was open, so the list is read again and its last line
        // chosen before the command.
        panel.refresh();
        panel.last();
        panel.command("modificar");
        const auto after = tables.find(VALEMPU::ivalemp6, test.id).value();
        EXPECT_EQ(after[VALEMPU::ImpCtaCod] + " " + after[VALEMPU::ValEmpAdm], test.after) << test.type;
        EXPECT_EQ(told(), test.boxes) << test.type;
    }
    // Only the CD of case 4 ended in this account, hence 7.
    EXPECT_EQ(lineOf("1.2.10.3."), "0/7");
    panel.close();
}

} // namespace
