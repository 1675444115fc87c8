// Headers with lines, in the shapes that the company data don't show.
#include "screen/headerform.h"

#include "company/filingform.h"
#include "screen/desk.h"

namespace {

// Opens forms that join a header row to a grid of lines, each described on the spot, and compares
// the tables with what was typed. One ENTREGAS row for the filing is there before each test, since
// some forms need it and count in it. A form runs modally inside use(), so checks within the work
// see the tables while it is open, and those after use() see what is left when it has closed. The
// tables are read through the second user, who sees what is stored and not what is merely typed.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

class Headers : public AtDesk
{
protected:
    Headers() { add(tables, Row<ENTREGAS>().set(filing)); }

    void use(const HeaderDescription &description, const AnyRow &start, const std::function<void(HeaderForm &)> &work)
    {
        // runModal() returns when the form is closed, so the work has to be done from inside. The
        // cast throws if some other kind of window has opened.
        User::in([&] { HeaderForm(desk, description, start).runModal(); },
                 [&](Window &form) { work(dynamic_cast<HeaderForm &>(form)); });
    }
    // The rows of a table, with some of their fields.
    Boxes stored(const std::vector<AnyField> &fields)
    {
        Boxes rows;
        // Reads the whole table that the first field belongs to, in key order and whatever the
        // filing; the other fields must be of the same table.
        for (const AnyRow &row : other.rows(KeyStart({fields.front().table, 0}))) {
            QStringList values;
            for (const AnyField &field : fields)
                values << valueOf(row, field);
            rows.push_back(toText(values.join(' ')));
        }
        return rows;
    }
};

TEST_F(Headers, TheTransferRowIsMadeAsTheFormOpensAndGoesWithItsLines)
{
    // The four fixed parts of the header's key are the filing itself, and the lines are found by
    // the same four. So nothing of the key is left to type.
    const HeaderDescription contributions = ofFiling(
        HeaderDescription{
            .header = {.table = TRANSFER::definition,
                       .fields = {{.field = TRANSFER::ImpFecInf, .use = FormField::Key, .closed = true}},
                       .fixedParts = 4,
                       .inUse = [](Tables &in,
                                   const AnyRow &) { return transferInUse(in, filing, APORTESC::iaporte1); }},
            .lines = {.table = APORTESC::definition,
                      .columns = {{.field = APORTESC::NACFch, .use = LineColumn::Key}, {.field = APORTESC::NACImp}},
                      .headerParts = 4},
            .name = "Transferencias"},
        {Need::HeldDelivery, Need::Company});
    use(contributions, Row<TRANSFER>().set(filing), [&](HeaderForm &form) {
        EXPECT_TRUE(heldByUser(*other.find(TRANSFER::ibalance, filing)));
        EXPECT_EQ(stored({ENTREGAS::infulttrf}), Boxes{"-1"}); // counted before the row was there
        user.type("150115\t100\t");
        EXPECT_EQ(stored({APORTESC::NACFch, APORTESC::NACImp}), Boxes{"20150115 100.00"});
        EXPECT_EQ(stored({ENTREGAS::infulttrf}), Boxes{"0"});

        // This row of the same filing is what inUse finds; while it is there the header can't go.
        auto company = add(other, Row<PARAME>().set(filing));
        form.Form::remove();
        EXPECT_EQ(told(), Boxes{"Eliminacion invalida, hay informacion en Parame "});
        other.remove(company);
        // The one question covers the header and its lines, and both tables are empty afterwards.
        form.Form::remove();
        EXPECT_EQ(told(), Boxes{"Eliminar toda la informacion en  Transferencias ?"});
    });
    EXPECT_EQ(stored({APORTESC::NACImp}), Boxes());
    EXPECT_EQ(stored({TRANSFER::EmpCod}), Boxes());
}

TEST_F(Headers, AFormBelowTheTransferRowNeedsItAndStampsItsNumber)
{
    const FormDescription item =
        ofFiling(FormDescription{.table = PATNETO::definition,
                                 .fields = {{.field = PATNETO::PaNCod, .use = FormField::Key, .closed = true},
                                            {.field = PATNETO::PaNDes}},
                                 .fixedParts = 5},
                 {Need::FreeDelivery, Need::Transfer});
    const auto open = [&] { Form(desk, item, Row<PATNETO>().set(filing).set(PATNETO::PaNCod, "OA")).runModal(); };
    // Without a transfer row the form tells so and returns without opening, so no keys are needed.
    open();
    EXPECT_EQ(told(), Boxes{"No existe Transferencias."});
    // Of the two numbers, 0 and 2, the later one is what ENTREGAS shows after storing.
    for (const int number : {0, 2})
        add(other, Row<TRANSFER>().set(filing).set(TRANSFER::ImpNroTrf, number));
    User::in(open, [&](Window &) { user.type("uno\ndos\n"); }); // inserted, then changed
    EXPECT_EQ(told(), Boxes());
    EXPECT_EQ(other.find(PATNETO::ipatneto, filing).value()[PATNETO::PaNDes], "dos");
    EXPECT_EQ(stored({ENTREGAS::infulttrf}), Boxes{"2"});
}

TEST_F(Headers, MonthlyLinesHaveTwoKeyColumnsAndShareTheirHeaderWithOtherFilings)
{
    const auto isMonth = [](Tables &, const AnyRow &line) {
        const int month = line.whole(SOLVPRI1::SolvPriMes);
        return month >= 1 && month <= 12 ? Refusal() : outOfRange("Mes");
    };
    const auto old = [](const AnyRow &line) { return line.whole(SOLVPRI1::SolvPriAni) < 2015; };
    const auto hidePremiums = [](Form &form) { dynamic_cast<HeaderForm &>(form).lines().grid().hideColumn(2); };
    // The three key parts shared with the header don't tell filings apart. So belongs leaves out
    // the lines of other filings, and prepare gives a new line its own.
    const HeaderDescription premiums{
        .header = {.table = SOLVPRI::definition, .fixedParts = 3, .commands = {{"vista", "Vista", hidePremiums}}},
        .lines = {.table = SOLVPRI1::definition,
                  .columns = {{.field = SOLVPRI1::SolvPriMes, .use = LineColumn::Key, .check = isMonth},
                              {.field = SOLVPRI1::SolvPriAni, .use = LineColumn::Key},
                              {.field = SOLVPRI1::solvpripri, .closed = old},
                              {.field = SOLVPRI1::solvprianu, .closed = old}},
                  .headerParts = 3,
                  .prepare = [](AnyRow &line) { line.setFiling(filing); },
                  .belongs = [](const AnyRow &line) { return line.filing() == filing; }}};
    add(tables, Row<SOLVPRI1>()
                    .set(Filing{"A", "0001", Date(31, 12, 2014), 0})
                    .set(SOLVPRI1::SolvPriTip, "G")
                    .set(SOLVPRI1::SolvPriAni, 2014)
                    .set(SOLVPRI1::SolvPriMes, 12)
                    .set(SOLVPRI1::solvpripri, 7));
    use(premiums, Row<SOLVPRI>().set(filing).set(SOLVPRI::SolvPriTip, "G"), [&](HeaderForm &form) {
        // The line of the 2014 filing isn't shown; the one row is the empty one to type into.
        EXPECT_EQ(form.lines().rows(), 1);
        user.type("13\t");
        EXPECT_EQ(told(), Boxes{"Campo Mes fuera del rango"});
        user.type("1\t2015\t100\t5\t");
        user.type("12\t2014\t"); // its amounts are closed
        form.command("VISTA");
        // With column 2 hidden the 6 goes into the last column, so the line ends up with 0.00 and
        // 6.00.
        user.type("2\t2015\t6\t");
        EXPECT_EQ(told(), Boxes());
    });
    EXPECT_EQ(stored({SOLVPRI::SolvPriTip}), Boxes{"G"});
    // The year comes before the month in the key: both lines of 2014 stand ahead of months 1 and 2
    // of 2015. The 7.00 of the other filing is untouched.
    EXPECT_EQ(stored({SOLVPRI1::SolvPriMes, SOLVPRI1::solvpripri, SOLVPRI1::solvprianu}),
              (Boxes{"12 7.00 0.00", "12 0.00 0.00", "1 100.00 5.00", "2 0.00 6.00"}));
}

TEST_F(Headers, AKeyTypedOverALineLosesNoAmount)
{
    const HeaderDescription premiums{.header = {.table = SOLVPRI::definition, .fixedParts = 3},
                                     .lines = {.table = SOLVPRI1::definition,
                                               .columns = {{.field = SOLVPRI1::SolvPriMes, .use = LineColumn::Key},
                                                           {.field = SOLVPRI1::SolvPriAni, .use = LineColumn::Key},
                                                           {.field = SOLVPRI1::solvpripri},
                                                           {.field = SOLVPRI1::solvprianu}},
                                               .headerParts = 3,
                                               .prepare = [](AnyRow &line) { line.setFiling(filing); }}};
    const auto months = [&] { return stored({SOLVPRI1::SolvPriMes, SOLVPRI1::solvpripri, SOLVPRI1::solvprianu}); };
    use(premiums, Row<SOLVPRI>().set(filing).set(SOLVPRI::SolvPriTip, "G"), [&](HeaderForm &form) {
        EditGrid &grid = form.lines().grid();
        user.type("1\t2015\t10\t1\t");
        user.type("2\t2015\t30\t3"); // March's
        // The line isn't stored yet, so its key can still be corrected: the 30 and 3 typed under
        // month 2 go along to month 3, and no line for month 2 is left.
        grid.goTo(1, 0);
        user.type("3\t2015\t\t\t");
        EXPECT_EQ(months(), (Boxes{"1 10.00 1.00", "3 30.00 3.00"}));

        grid.goTo(0, 2);
        user.type("22\t2"); // February's, typed into January's line
        grid.goTo(0, 0);
        EXPECT_EQ(told(), Boxes());
        // Another key typed over a stored line starts a line of its own and doesn't rename the
        // stored one. The 22 and 2 would be lost by that, hence the question. After the yes, 20
        // and 2 belong to month 2.
        user.type("2\t2015\t20\t2");
        EXPECT_EQ(told(), Boxes{"Descarta modificaciones (S/N)"});
        EXPECT_EQ(months(), (Boxes{"1 10.00 1.00", "3 30.00 3.00"}));
        grid.goTo(grid.row(), 0);
        user.yes = false;
        // Month 3 has a line already, and going there would drop the 20 and 2. After the no they
        // are still in hand, and typing their own key again is enough to store them.
        user.type("3\t2015\t");
        EXPECT_EQ(told(), Boxes{"Descarta modificaciones (S/N)"});
        grid.goTo(grid.row(), 0);
        user.type("2\t2015\t");
        form.lines().confirm();
        EXPECT_EQ(told(), Boxes());

        grid.goTo(0, 0);
        user.type("4"); // a stored key isn't corrected, nor is a line with zeros made of it
        form.lines().confirm();
        // The cursor is on the empty line past the three stored ones, and no month 4 has been
        // made.
        EXPECT_EQ(grid.row(), 3);

        grid.goTo(0, 2);
        user.type("12\t");
        grid.goTo(0, 0);
        user.type("5\t2015\t"); // kept: its own key shows again, and the next key stores it
        EXPECT_EQ(told(), Boxes{"Descarta modificaciones (S/N)"});
        EXPECT_EQ(grid.model()->index(0, 0).data().toString(), "1");
        // Leaving the row stores the 12 under month 1, where it was typed.
        press(Qt::Key_Down);
    });
    EXPECT_EQ(months(), (Boxes{"1 12.00 1.00", "2 20.00 2.00", "3 30.00 3.00"}));
}

TEST_F(Headers, ClosingAsksBeforeTheFiguresAboveTheLinesAreLost)
{
    const HeaderDescription vehicles{
        .header = {.table = TRANSFER::definition, .fields = {{.field = TRANSFER::sivdvehvig}}, .fixedParts = 4},
        .lines = {.table = APORTESC::definition, .columns = {{.field = APORTESC::NACImp}}, .headerParts = 4}};
    add(tables, Row<TRANSFER>().set(filing).set(TRANSFER::sivdvehvig, 8));
    const auto closeAfter = [&](const char *typed) {
        use(vehicles, Row<TRANSFER>().set(filing), [&](HeaderForm &form) {
            user.type(typed);
            user.yes = false;
            form.reject();
            // The form stays open exactly when it has asked. told() empties the list here, so what
            // is returned below comes from the second closing, which is answered with yes.
            EXPECT_EQ(form.isVisible(), !told().empty());
            user.yes = true;
        });
        return told();
    };
    EXPECT_EQ(closeAfter(""), Boxes());
    EXPECT_EQ(closeAfter("7"), Boxes{"Descarta modificaciones (S/N)"});
}

TEST_F(Headers, LinesWithoutATypedKeyAreNumberedAndSummed)
{
    int number = 0;
    // Added up from the stored lines of the filing, so a line counts once it is stored.
    const auto total = [](Tables &in, const AnyRow &) {
        Decimal sum;
        for (const auto &line : in.rows(PATNETO1::ipatnet2, filing))
            sum += line[PATNETO1::PNDImp];
        return fromText(sum.stored(2));
    };
    const auto giveNumber = [&](Tables &, AnyRow &line) {
        // Only a line without a number gets one; a line that is changed later keeps its own, or it
        // would be stored as another line.
        if (line.number() == 0)
            line.setWhole(PATNETO1::PNDSec, ++number);
        return Refusal();
    };
    const HeaderDescription items{
        .header = {.table = PATNETO::definition,
                   .fields = {{.use = FormField::Shown, .mask = Mask::number(15, 2), .below = true, .shown = total}},
                   .fixedParts = 5},
        .lines = {.table = PATNETO1::definition,
                  .columns = {{.field = PATNETO1::PNDDes}, {.field = PATNETO1::PNDImp}},
                  .headerParts = 5,
                  .beforeStore = giveNumber}};
    use(items, Row<PATNETO>().set(filing).set(PATNETO::PaNCod, "OA"), [&](HeaderForm &form) {
        user.type("\nuno\t100\n");
        // With the counter set back, "dos" is given 1, which "uno" has, and is refused. The next
        // Enter tries again with 2.
        number = 0; // a number that is taken never leads to the other line
        user.type("dos\t-150\n");
        EXPECT_EQ(told(), Boxes{"Ya existe el registro"});
        user.type("\n");
        // The sum of both lines: 100 - 150 = -50.
        EXPECT_EQ(form.input(0).value(), "-50.00");
    });
    EXPECT_EQ(stored({PATNETO1::PNDSec, PATNETO1::PNDDes}), (Boxes{"1 uno", "2 dos"}));
}

} // namespace
