// Detail panels, from the line of the balance to the total that is stored with it.
#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"

#include "balancewindow/balancewindow.h"
#include "institutionsecurities/institutionsecurities.h"
#include "screen/lists.h"
#include "screen/rowform.h"

#include <QHeaderView>
#include <QPushButton>

namespace {

// Date takes day, month, year. Where forms below are fed 01042015, that is the day after the
// report date, and 01032015 lies before it.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};
// Asked on closing when the stored amount differs from the sum of the detail rows. Boxes are
// compared with it letter by letter, line break included.
constexpr char question[] = "No coincide el importe declarado en el Balance con la suma de los valores\n"
                            "Desea actualizar el importe en el Balance por la suma de los valores?";

Decimal number(const char *text)
{
    return *Decimal::parse(text);
}

// A new row of an account.
template <class Table> Row<Table> rowOf(const BalanceLine &line)
{
    // Fills the part of the key that the detail tables share. The caller has to set the rest, such
    // as DETALLE::detnro, before the row is added.
    return Row<Table>().set(filing).set(Table::ImpCtaCod, line.account.code).set(Table::ImpCtaFecD, line.account.from);
}

// A working folder whose filing has the lines of some accounts, and somebody who opens their panels.
class DetailPanels : public AtList
{
protected:
    // The line of an account in the version that the chart has now.
    BalanceLine line(const std::string &code, const char *amount = "0")
    {
        // Reading backward gives the last version of the code. The code must exist in the chart,
        // because the entry is dereferenced unchecked.
        const auto entry = tables.rows(PLANCTA::iplancta, code).backward().first();
        BalanceLine line{
            .account = accountOf(*entry), .detail = code == "1.1.1." ? 'M' : '*', .amount = number(amount)};
        Row<BALANCE> row;
        // impdetcal isn't set, so the detail total reads 0.00 until a panel is closed and settles
        // with the line.
        row.set(filing).set(BALANCE::ImpCtaCod, code).set(BALANCE::ImpCtaFecD, line.account.from);
        row.set(BALANCE::impperact, line.amount);
        tables.insert(row);
        return line;
    }

    // What the balance holds of it: amount and detail total.
    std::string stored(const BalanceLine &line)
    {
        // Reads the line afresh from the table, so it tells what was written and not what the
        // passed line says. "10.00 30.00" is an amount of 10 beside rows that sum to 30.
        const auto row = tables.find(BALANCE::ibalanc2, filing, line.account.code, line.account.from);
        return (*row)[BALANCE::impperact].stored(2) + " " + (*row)[BALANCE::impdetcal].stored(2);
    }

    void open(const BalanceLine &line, const std::function<void(DetailWindow &)> &use, bool update = true)
    {
        // The first function opens the panel, the second runs while it stands open. When open()
        // returns, the panel has closed and settled with the balance, which is why the tests read
        // stored() after it.
        User::in([&] { openDetail(desk, filing, line, update); },
                 [&](Window &window) { use(dynamic_cast<DetailWindow &>(window)); });
    }
};

TEST_F(DetailPanels, RowsAreTypedAndTheirTotalBecomesTheAmount)
{
    // Decimals are typed with a comma and compared with a point. At the folder's rate 1000 dollars
    // are 22994.56; half a VD, which is worth 1, is taken off and leaves 22994.06. The deposit of
    // 90 dollars gives 2069.51. An empty line keeps what the form offers in that field.
    const struct
    {
        const char *account;
        QString typed; // into an empty form, one row after the other
        const char *total;
    } cases[] = {
        {"1.1.1.", "us\n\n1000\nvd\n\n-0,5\n", "22994.06"},
        {"8.1.1.", "ar\n1000,25\nbe\n2\n", "1002.25"},
        {"3.4.5.", "bbr-2019\n7\n", "7.00"},
        {"1.3.5.1.", "\n0002\n10\n\n0005\n20\n", "30.00"},
        {"4.1.3.1.5.", "12\n10\n0\nMesas\n5,5\n", "15.50"},
        {"1.4.3.", "Alquileres\n10\nSeguros\n-20\n", "-10.00"},
        {"1.1.2.", "10\nccte\nCC-1\n01032015\n\n\n\nus\n\n100\n\n90\n\n\n", "2069.51"},
    };
    for (const auto &is : cases) {
        SCOPED_TRACE(is.account);
        user.read.clear();
        // 3 differs from the total of each case, so closing has something to ask.
        const BalanceLine account = line(is.account, "3");
        open(account, [&](DetailWindow &panel) { fill(panel, "nuevo", is.typed); });
        EXPECT_EQ(user.read, Boxes{question});
        EXPECT_EQ(stored(account), std::string(is.total) + " " + is.total);
    }
}

TEST_F(DetailPanels, ARowIsChangedShownAndDeleted)
{
    const BalanceLine account = line("1.4.3.", "10");
    open(account, [&](DetailWindow &panel) {
        fill(panel, "nuevo", "Alquileres\n10\nSeguros\n20\nViajes\n30\n");
        panel.last();
        fill(panel, "visualizar", "Otros99\n");
        User::in([&] { User::type("\n"); }, [&](Window &) { User::type("\n33\n"); }); // Enter on the last row
        EXPECT_EQ(panel.grid().current()->decimal(DETALLE::detimp).stored(2), "33.00");
        panel.command("borrar");
        EXPECT_EQ(panel.grid().current()->text(DETALLE::detdes), "Alquileres"); // its place is gone
        // The no serves twice: Alquileres isn't deleted, so the row after it is Seguros, and the
        // question on closing leaves the amount at 10.
        user.yes = false;
        panel.command("borrar");
        panel.command("QZ_NEXT");
        EXPECT_EQ(panel.grid().current()->text(DETALLE::detdes), "Seguros");
    });
    const std::string sure = "Realmente desea eliminar estos datos? ";
    EXPECT_EQ(user.read, (Boxes{sure, sure, question}));
    // The detail total is stored whatever the answer: Alquileres 10 and Seguros 20 are left, since
    // Viajes was deleted with its 33.
    EXPECT_EQ(stored(account), "10.00 30.00"); // the user kept the amount
}

TEST_F(DetailPanels, ANewRowAboveDoesntMoveTheMark)
{
    const BalanceLine account = line("1.3.5.1.");
    for (int company = 1001; company <= 1060; ++company) // as many as are read at first
        add(tables,
            rowOf<IMPXEMPR>(account).set(IMPXEMPR::ietipentco, "A").set(IMPXEMPR::ieempcod, std::to_string(company)));
    open(account, [&](DetailWindow &panel) {
        panel.last();
        // 0002 sorts before 1001, so the new row pushes the other sixty down by one. The mark must
        // stay on company 1060 and remain in view, or the next command would work on another row
        // than the one the user had chosen.
        fill(panel, "nuevo", "\n0002\n10\n");
        Grid &grid = panel.grid();
        EXPECT_EQ(grid.current()->text(IMPXEMPR::ieempcod), "1060");
        EXPECT_TRUE(grid.viewport()->rect().contains(grid.visualRect(grid.currentIndex())));
    });
}

TEST_F(DetailPanels, AnEqualTotalIsRecordedWithoutAQuestion)
{
    const BalanceLine account = line("1.4.3.");
    open(account, [&](DetailWindow &panel) {
        EXPECT_EQ(panel.said(), "No hay registros que cumplan la condicion");
        // Enter stands for changing the current row. With an empty list it tells that there is
        // none, as the two commands after it do.
        user.type("\n");
        panel.command("borrar");
        panel.command("visualizar");
    });
    EXPECT_EQ(user.read, (Boxes{"No existen registros para modificar", "No existen registros para eliminar",
                                "No existen registros para visualizar"}));
    EXPECT_EQ(stored(account), "0.00 0.00");
}

TEST_F(DetailPanels, ClosingTakesRowsAndAmountAsAnotherUserLeftThem)
{
    const BalanceLine account = line("1.4.3.");
    int rows = 0;
    const auto addSeven = [&] {
        add(other, rowOf<DETALLE>(account).set(DETALLE::detnro, ++rows).set(DETALLE::detimp, 7));
    };
    open(account, [&](DetailWindow &) {
        addSeven();
        // The other user settles the balance at 7, while this panel was opened on an amount of 0.
        // Closing has to read rows and amount again: 7 equals 7, so nothing is asked. With the
        // amount from the opening the question would come up for no reason.
        pactimp(other, filing, account.account, 7);
        pactdet(other, filing, account.account, 7);
    });
    EXPECT_EQ(user.read, Boxes());
    EXPECT_EQ(stored(account), "7.00 7.00");

    // One row before the question, and one while it stands.
    const Answers slowly([&](const QString &) { return addSeven(), true; });
    // The amount is 7 and the rows sum to 14, so the question comes. Answering it adds a third
    // row, and 21 is stored: the sum is taken again after the answer, not carried over from before
    // it.
    open(account, [&](DetailWindow &) { addSeven(); });
    EXPECT_EQ(stored(account), "21.00 21.00");
}

TEST_F(DetailPanels, AQueryChangesNothing)
{
    const BalanceLine account = line("1.4.3.", "10");
    // A row of 7 against an amount of 10: a panel that may update would ask and write on closing.
    // Opened with update false, it has to leave the row, the amount and the unset detail total as
    // they are.
    add(tables, rowOf<DETALLE>(account).set(DETALLE::detnro, 1).set(DETALLE::detimp, 7));
    const auto use = [&](DetailWindow &panel) {
        user.type("\n");
        panel.command("nuevo");
        panel.command("borrar");
        fill(panel, "visualizar", "Otros99\n");
    };
    open(account, use, false);
    EXPECT_EQ(user.read, Boxes());
    EXPECT_EQ(stored(account), "10.00 0.00");
    EXPECT_EQ(psumdetx(tables, filing, account.account), Decimal(7));
}

TEST_F(DetailPanels, OfferTheButtonsThatTheirAccountAllows)
{
    const struct
    {
        const char *account;
        bool update;
        // 8.1.1. is opened as a query: what would change rows is disabled, while sorting and
        // viewing stay. 15.7. is opened for updates and still refuses new rows and deletion, as
        // its rows follow those of 1.3.5.1.
        const char *buttons; // in brackets when disabled
    } cases[] = {
        {"1.4.3.", true, "Nuevo Confirmar borrar Visualizar Ayuda Refrescar Salir"},
        {"8.1.1.", false, "(Nuevo) (Confirmar) (borrar) Visualizar asc desc Ayuda Refrescar Salir"},
        {"1.3.5.1.", true, "Nuevo Modificar borrar Visualizar Refrescar Salir"},
        {"15.7.", true, "(Nuevo) Modificar (borrar) Visualizar Refrescar Salir"},
        {"1.1.3.", true, "Nuevo Modificar Eliminar Visualizar Ayuda Refrescar Salir"},
    };
    for (const auto &is : cases) {
        QStringList names;
        const auto look = [&](DetailWindow &panel) {
            for (const QPushButton *button : panel.findChildren<QPushButton *>())
                if (button->isVisible())
                    names << (button->isEnabled() ? button->toolTip() : '(' + button->toolTip() + ')');
        };
        open(line(is.account), look, is.update);
        EXPECT_EQ(names.join(' ').toStdString(), is.buttons);
    }
}

// Or the user would change rows whose panel isn't open, and whose total nobody stores.
TEST_F(DetailPanels, AFormNeverLeavesItsRowForAnotherAccount)
{
    // In this test other is a second balance line and hides the fixture's tables of the same name.
    const BalanceLine account = line("1.4.3."), other = line("1.4.8.");
    add(tables, rowOf<DETALLE>(account).set(DETALLE::detnro, 1).set(DETALLE::detdes, "Propio"));
    add(tables, rowOf<DETALLE>(other).set(DETALLE::detnro, 1).set(DETALLE::detdes, "Ajeno"));
    open(account, [&](DetailWindow &panel) {
        for (const char *command : {"QZ_CONFIRM", "nuevo"}) {
            User::in([&] { panel.command(command); },
                     [](Window &form) {
                         // Would carry the form to the row Ajeno if it could leave its account. It
                         // stays, so the change gives Propio's row 5 and the new row adds another
                         // 5, which makes the 10 below.
                         form.last();
                         User::type("Otro\n5\n");
                     });
        }
    });
    EXPECT_EQ(stored(account), "10.00 10.00");
    EXPECT_EQ(psumdetx(tables, filing, other.account), Decimal(0));
}

TEST_F(DetailPanels, ARowThatAnotherUserHoldsOrDeletedIsLeftAlone)
{
    const BalanceLine account = line("8.1.1.");
    auto row = add(other, rowOf<PRYSIXPA>(account).set(PRYSIXPA::pyspaicod, "AR"));
    open(account, [&](DetailWindow &panel) {
        // Both commands stop at the lock, and borrar does so before it asks whether to delete:
        // user.read holds no such question.
        auto held = other.tryLock(row);
        panel.confirm();
        panel.command("borrar");
        // Released before the row is removed, so the next confirm meets a missing row and not a
        // held one. The list then drops it, which leaves the column empty.
        held.reset();
        other.remove(row);
        panel.confirm();
        EXPECT_EQ(column(panel, 0), "");
    });
    const std::string held = "Registro  reservado por otro";
    EXPECT_EQ(user.read, (Boxes{held, held, "No se encontro el registro"}));
}

TEST_F(DetailPanels, ConceptsAreNumberedUntilNoNumberIsFree)
{
    const BalanceLine account = line("1.4.3.");
    const auto next = [&] {
        auto row = rowOf<DETALLE>(account);
        // giveNumber returns something true when it has no number to give; 0 stands for that here.
        return giveNumber(tables, row) ? 0 : row[DETALLE::detnro];
    };
    EXPECT_EQ(next(), 1);
    add(tables, rowOf<DETALLE>(account).set(DETALLE::detnro, 7));
    // The highest number plus one, and not the first gap, since 1 to 6 are free.
    EXPECT_EQ(next(), 8);
    Group rows(tables);
    for (int number = 1; number <= 999; ++number)
        if (number != 500)
            rows.insert(rowOf<DETALLE>(account).set(DETALLE::detnro, number));
    rows.commit();
    // With 999 taken nothing is left above the highest number, so Cabe gets the one gap, 500, and
    // No cabe is refused. Both amounts are 0, which keeps the question on closing out of
    // user.read.
    open(account, [&](DetailWindow &panel) { fill(panel, "nuevo", "Cabe\n0\nNo cabe\n0\n"); });
    EXPECT_EQ(tables.find(DETALLE::idetalle, filing, "1.4.3.", account.account.from, 500).value()[DETALLE::detdes],
              "Cabe");
    EXPECT_EQ(user.read, Boxes{"La cuenta admite 999 conceptos"});
}

TEST_F(DetailPanels, DepositsOfOneAccountAreSortedByTheirHeaders)
{
    const BalanceLine account = line("1.1.2."), savings = line("1.1.3.");
    const auto deposit = [&](const BalanceLine &of, const char *id, int value) {
        add(tables, rowOf<VALIIF>(of).set(VALIIF::valiifid, id).set(VALIIF::valiifvrmn, value));
    };
    deposit(account, "D", 9);
    deposit(savings, "B", 5); // its key stands between theirs
    deposit(account, "A", 100);
    deposit(account, "C", 9);
    // Positions of the two columns in the panel's grid, counted from 0. They must follow any
    // change in the order of its columns.
    constexpr int identifier = 2, value = 11;
    open(account, [&](DetailWindow &panel) {
        QHeaderView &header = *panel.grid().horizontalHeader();
        EXPECT_EQ(column(panel, identifier), "A C D");
        // A is worth 100, C and D are worth 9. The first click sorts upward with the tie in key
        // order, the second turns the whole list round, tie included, and the third sorts upward
        // again.
        for (const char *order : {"C D A", "A D C", "C D A"}) {
            // The column has to be in view before its position is read, or the click would miss
            // its caption.
            panel.grid().scrollTo(panel.grid().model()->index(0, value));
            const QPoint caption(header.sectionViewportPosition(value) + 20, 5);
            QTest::mouseClick(header.viewport(), Qt::LeftButton, {}, caption);
            EXPECT_EQ(column(panel, identifier), order);
        }
    });
    EXPECT_EQ(stored(account), "118.00 118.00");
}

TEST_F(DetailPanels, AFigureThatDoesNotFitIsRefusedAndNeverCut)
{
    const BalanceLine account = line("1.4.3.", "3");
    open(account, [&](DetailWindow &panel) {
        fill(panel, "nuevo", "Uno\n9999999999999\n\b999999999999\nDos\n1\n"); // erased and typed again, it fits
        EXPECT_EQ(column(panel, 1), "999.999.999.999,00 1,00");
    });
    // 999,999,999,999 and 1 make a sum with a thirteenth digit. The user says yes to the question,
    // the total is refused, and neither figure of the balance is written. The entry of thirteen
    // nines that the form refused opened no box, hence two.
    ASSERT_EQ(user.read.size(), 2);
    EXPECT_EQ(user.read[0], question);
    EXPECT_NE(user.read[1].find("no cabe"), std::string::npos) << user.read[1]; // the total, in the balance
    EXPECT_EQ(stored(account), "3.00 0.00");
}

TEST_F(DetailPanels, AChangedDepositKeepsItsRowAndIsValuedAnew)
{
    const BalanceLine account = line("1.1.2.");
    auto rate = tables.find(TIPOCAMB::itipocam, "US", filing.reportDate).value();
    open(account, [&](DetailWindow &panel) {
        fill(panel, "nuevo", "10\nccte\nCC-1\n01032015\n\n\n\nus\n\n\n\n90\n\n\n");
        // The rate changes while the panel is open. Viewing still shows the 2069.51 that was
        // stored; saving the changed deposit values it again, and 90 at 2 gives 180.
        tables.save(rate.set(TIPOCAMB::TipCamImp, 2));
        User::in(
            [&] { panel.command("visualizar"); },
            [](Window &form) { EXPECT_EQ(dynamic_cast<Form &>(form).input(VALIIF::valiifvrmn).value(), "2069.51"); });
        QApplication::setActiveWindow(&panel);
        // Two Enters lead to the identifier, and those after CC-2 leave the other fields as they
        // are. The column then holds CC-2 alone: the changed row took the place of CC-1 instead of
        // standing beside it.
        fill(panel, "QZ_CONFIRM", "\n\nCC-2\n\n\n\n\n\n\n\n\n\n\n\n");
        EXPECT_EQ(column(panel, 2), "CC-2");
    });
    EXPECT_EQ(stored(account), "180.00 180.00");
}

TEST_F(DetailPanels, FormsRefuseWhatCantBeCounted)
{
    // One case types these fields twice and is refused at the last of them, before an amount is
    // entered. With us in place of vd the same fields make a different deposit.
    const QString depositKey = "10\nccte\n1\n01032015\n\n\n\nvd\n";
    const struct
    {
        const char *account;
        QString typed;
        // In the order in which they come. A refused field takes the text that is typed next, so
        // one case can collect three boxes.
        Boxes boxes;
    } cases[] = {
        {"1.1.1.", "xx\n", {"No existe Monedas."}},
        {"1.1.1.",
         "us\n01042015\n",
         {"No hay tipo de cambio de la moneda en esa fecha\nIngréselo en Tablas Basicas › Tipos de Cambio."}},
        {"8.1.1.", "ar\n1\nar\n", {"Ya existe el registro"}},
        {"4.1.3.1.5.", "\n\n", {"Indique un gasto o describa uno no codificado"}},
        {"4.1.3.1.5.", "5\n1\n5\n", {"Ya existe el registro"}},
        {"1.4.3.", "\n", {"Escriba el concepto"}},
        {"1.1.2.", "10\nccte\n1\n01032015\n28022015\n", {"El vencimiento no puede ser anterior a la adquisición"}},
        {"1.1.2.",
         "10\nccte\n\n1\n\n01042015\n",
         {"Debe ingresar Identif.valor", "Debe ingresar Fecha Const./Adq.",
          "Fecha de Adquisición del Valor no puede ser mayor que Fecha del Balance"}},
        {"1.1.2.", depositKey + "\n\n\n5\n\n\n" + depositKey, {"Ya existe el registro"}},
        // Fits in dollars, but not in national currency.
        {"1.1.2.", "10\nccte\n1\n01032015\n\n\n\nus\n\n\n\n999999999\n", {"Valor Realización MN no cabe en el campo"}},
        {"1.1.1.", "us\n\n99999999999\n", {"Importe MN no cabe en el campo"}},
    };
    for (const auto &is : cases) {
        SCOPED_TRACE(is.account + is.typed.toStdString());
        open(line(is.account), [&](DetailWindow &panel) {
            // Cleared once the panel is open and compared before it closes, because closing may
            // ask its question: the ar of 1 that was accepted differs from the balance's 0.
            user.read.clear();
            fill(panel, "nuevo", is.typed);
            EXPECT_EQ(user.read, is.boxes);
        });
    }
}

TEST_F(DetailPanels, ACompanyFollowsInTheTwinAccounts)
{
    // Companies entered in 1.3.5.1. are carried to 15.7. and 1.3.5.9.1., and so is their deletion.
    // It doesn't work the other way: the last deletion, made in 1.3.5.9.1., leaves the other two
    // accounts as they were.
    const BalanceLine leading = line("1.3.5.1."), confirmed = line("15.7."), allowance = line("1.3.5.9.1.");
    const auto companies = [&](const BalanceLine &account) {
        std::string codes;
        for (const auto &row : tables.rows(IMPXEMPR::iimpxemp, filing, account.account.code, account.account.from))
            codes += row[IMPXEMPR::ieempcod] + " ";
        return codes;
    };
    open(leading, [&](DetailWindow &panel) { fill(panel, "nuevo", "\n0002\n10\n\n0005\n20\n"); });
    EXPECT_EQ(companies(confirmed) + companies(allowance), "0002 0005 0002 0005 ");
    open(confirmed, [&](DetailWindow &) { User::in([&] { User::type("\n"); }, [&](Window &) { User::type("4\n"); }); });
    EXPECT_EQ(stored(confirmed), "4.00 4.00");

    user.yes = false;
    // Takes away the texts told so far, so that front() below is the question of the deletion.
    told();
    open(leading, [&](DetailWindow &panel) { panel.command("borrar"); });
    EXPECT_TRUE(told().front().ends_with("\nSe elimina también su importe de 15.7."));
    EXPECT_EQ(companies(leading) + companies(confirmed), "0002 0005 0002 0005 ");
    user.yes = true;
    ScreenProgress::instance().setPatient(false);
    for (const AnyRow &needed : {AnyRow(*other.find(IMPXEMPR::iimpxemp, filing, "1.3.5.9.1.")),
                                 AnyRow(*other.find(BALANCE::ibalanc2, filing, "15.7."))}) {
        // The other user holds one row that the deletion needs: first the company's row in
        // 1.3.5.9.1., then the balance line of 15.7., whose total would change. The deletion is
        // done in full or not at all, so the three accounts keep both companies. The lock ends
        // with this pass of the loop.
        const auto held = other.tryLock(needed);
        const Answers givesUp([](const QString &text) { return !text.endsWith("reservado por otro"); });
        open(leading, [&](DetailWindow &panel) { panel.command("borrar"); });
        EXPECT_EQ(companies(leading) + companies(confirmed) + companies(allowance), "0002 0005 0002 0005 0002 0005 ");
    }
    // The instance is shared by the whole program, so the setting must go back for what runs
    // later.
    ScreenProgress::instance().setPatient(true);
    open(leading, [&](DetailWindow &panel) { panel.command("borrar"); });
    EXPECT_EQ(companies(leading) + companies(confirmed) + companies(allowance), "0005 0005 0005 ");
    // The 4 belonged to 0002, which is gone, and 0005 has no amount in 15.7.
    EXPECT_EQ(stored(confirmed), "4.00 0.00"); // its amount is the user's, its total follows

    open(allowance, [&](DetailWindow &panel) { panel.command("borrar"); });
    EXPECT_EQ(companies(leading) + companies(confirmed) + companies(allowance), "0005 0005 ");
}

TEST_F(DetailPanels, CountriesStayInTheChosenOrder)
{
    open(line("8.1.1."), [&](DetailWindow &panel) {
        fill(panel, "nuevo", "be\n1\nar\n2\nat\n3\n");
        EXPECT_EQ(column(panel, 0), "Argentina Austria Bélgica");
        panel.command("DESC");
        EXPECT_EQ(column(panel, 0), "Bélgica Austria Argentina");
        fill(panel, "nuevo", "au\n1\n");
        // The new row goes to its place in the order chosen, not to the end. Austria precedes
        // Australia here because the sixth letters, i and a, are compared downward.
        EXPECT_EQ(column(panel, 0), "Bélgica Austria Australia Argentina");
        panel.command("asc");
        EXPECT_EQ(column(panel, 0), "Argentina Australia Austria Bélgica");
    });
}

TEST_F(DetailPanels, TheTotalCoversMoreRowsThanTheListHolds)
{
    const BalanceLine account = line("1.3.5.1.");
    Group rows(tables);
    // Counts from 9999 down to 0. Type A gives 10000 rows and company 7 gets one more of type M,
    // which makes 10001 rows of 1, one beyond what the list holds.
    for (int company = 10000; company-- > 0;)
        for (const char *type : {"A", "M"}) {
            auto row = rowOf<IMPXEMPR>(account);
            row.set(IMPXEMPR::ietipentco, type)
                .set(IMPXEMPR::ieempcod, std::to_string(company))
                .set(IMPXEMPR::ieimp, 1);
            if (*type == 'A' || company == 7)
                rows.insert(row);
        }
    rows.commit();
    open(account, [&](DetailWindow &panel) {
        panel.last();
        QApplication::processEvents();
        EXPECT_EQ(panel.grid().model()->rowCount(), 10000);
    });
    EXPECT_EQ(user.read, (Boxes{"Numero de lineas excedio el limite de 10000", question}));
    // The sum is taken from the table and not from the grid, which would give 10000.
    EXPECT_EQ(stored(account), "10001.00 10001.00");
}

TEST_F(DetailPanels, APanelMayHoldTwoKindsOfRowsFilterThemAndHaveAFollowUp)
{
    const BalanceLine account = line("1.1.2.");
    const auto deposit = [&](const char *id, Date matures) {
        auto row = rowOf<VALIIF>(account).set(VALIIF::valiifid, id).set(VALIIF::valiiffchv, matures);
        add(tables, row.set(VALIIF::valiifvrmn, 10));
    };
    deposit("first", Date(31, 12, 2016));
    deposit("second", Date(31, 12, 2017));
    deposit("unlisted", Date(31, 12, 2017));

    const auto isDeposit = [](const AnyRow &row) { return &row.table() == VALIIF::definition; };
    const auto name = [&](const AnyRow &row) {
        return isDeposit(row) ? valueOf(row, VALIIF::valiifid) : valueOf(row, VALEMPU::OblItrId);
    };
    // A certificate gives an empty text here, which can't equal the day in the filter, so
    // filtering drops CD from the list.
    const auto matures = [&](const AnyRow &row) {
        return isDeposit(row) ? valueOf(row, VALIIF::valiiffchv) : QString();
    };
    DetailPanel panel = wvaliif({tables, filing, account.account});
    panel.rows = {VALIIF::ivaliif, VALEMPU::ivalemp5};
    panel.columns = {{"Valor", Mask::text(30), name}};
    // Keeps a row out of the list but not out of the total.
    panel.takes = [&](const AnyRow &row) { return name(row) != "unlisted"; };
    panel.filters = {{.label = "Fecha vencimiento", .mask = Mask::day(), .value = matures, .test = Filter::Equals}};
    // Takes the place of the panel's form and adds a certificate of 5 without asking. takeLike
    // brings filing and account over from the panel's row, or the certificate wouldn't count for
    // this line.
    panel.form = [&](Window &, const AnyRow &row, Mode) {
        Row<VALEMPU> certificate;
        certificate.takeLike(row);
        add(tables, certificate.set(VALEMPU::OblItrId, "CD").set(VALEMPU::ValEmpVrMN, 5));
    };
    std::string followed;
    panel.closed = [&](Window &) { followed = stored(account); };

    User::in([&] { DetailWindow(desk, panel, filing, account, true).exec(); },
             [&](Window &opened) {
                 auto &window = dynamic_cast<DetailWindow &>(opened);
                 window.command("nuevo");
                 EXPECT_EQ(column(window, 0), "first second CD");
                 window.findChild<QLineEdit *>()->setFocus();
                 User::type("31122017"); // counts when the user goes back to the rows
                 window.grid().setFocus();
                 EXPECT_EQ(column(window, 0), "second");
             });
    // Three deposits of 10 and the certificate of 5: the total covers both tables, the row
    // unlisted and the rows that the filter hides. It was already stored when closed ran.
    EXPECT_EQ(followed, "35.00 35.00");
}

// Amounts are valued row by row, at the rate of the row's own day.
TEST_F(DetailPanels, CurrenciesAreValuedAtTheirOwnRates)
{
    const BalanceLine account = line("1.1.1.");
    // 0.1 times 0.25 is 0.025, and halves are rounded away from zero, to 0.03 and -0.03. Without a
    // rate BR counts as 0, whereas VD needs none.
    const struct
    {
        const char *currency, *rate, *amount, *national;
    } cases[] = {
        {"EU", "0.1", "0.25", "0.03"},          {"GB", "0.1", "-0.25", "-0.03"},
        {"US", "40.12345", "1000", "40123.45"}, {"VD", nullptr, "5", "5.00"}, // worth 1 without a rate
        {"BR", nullptr, "5", "0.00"},
    };
    // The day after the report date: a rate looked up by the filing's date instead of the row's
    // TipCamFec would give other figures.
    const Date day(1, 4, 2015);
    for (const auto &is : cases) {
        Row<TIPOCAMB> rate;
        if (is.rate)
            add(tables, rate.set(TIPOCAMB::MonId, is.currency)
                            .set(TIPOCAMB::TipCamFec, day)
                            .set(TIPOCAMB::TipCamImp, number(is.rate)));
        auto row = rowOf<CTAXMONE>(account);
        row.set(CTAXMONE::cxmmonid, is.currency)
            .set(CTAXMONE::cxmimpmo, number(is.amount))
            .set(CTAXMONE::TipCamFec, day);
        row = add(tables, row);
        EXPECT_EQ(pimpcxmm(tables, filing, account.account).stored(2), is.national) << is.currency;
        // Without this the sum of the next case would include the row of this one.
        tables.remove(row);
    }
}

} // namespace
