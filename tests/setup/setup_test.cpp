// Setting up a working folder.
#include "setup/setup.h"

#include "analyticbalance/analyticbalance.h"
#include "example/example.h"
#include "rows.h"
#include "screen/user.h"
#include "setup/window.h"
#include "workfolder.h"

namespace {

const Filing filing{"A", "0021", Date(31, 3, 2015), 0}; // of a reinsurer

// Walks the whole table in the order of its first index and compares each row's filing. With an
// empty filing it counts the rows that belong to none, which is how the tests size the catalogues.
template <class Table> int count(Tables &tables, const Filing &of)
{
    int rows = 0;
    for (const AnyRow &row : tables.rows(KeyStart({Table::definition, 0})))
        rows += row.filing() == of;
    return rows;
}

// How many rows a filing has of each kind.
std::vector<int> rowsOf(Tables &tables, const Filing &of)
{
    // PATNETO has to stay last, because the first test clears that count through back().
    return {count<PARAME>(tables, of),  count<TRANSFER>(tables, of), count<ENTREGAS>(tables, of),
            count<BALANCE>(tables, of), count<BUSOIMP>(tables, of),  count<EVPNIMP>(tables, of),
            count<PATNETO>(tables, of)};
}

TEST(FirstFiling, HasARowForEveryAccountInForceHeadingAndItemOnce)
{
    const WorkFolder folder;
    Tables tables(folder);
    const int accounts = int(chartEntries(tables, {"", filing.reportDate, ' ', ' ', ' '}).size());
    const int items = count<PATNETO>(tables, {});
    ASSERT_GT(accounts, 1000);
    ASSERT_GT(items, 0);
    // Taken before piniciar runs: the equity items without a filing pass to the first filing
    // created, so counting them later would give another number.
    const std::vector<int> whole{1, 1, 1, accounts, count<BSUSO>(tables, {}), count<EVPATNET>(tables, {}), items};

    add(tables, Row<TRANSFER>().set(filing).set(TRANSFER::inftotemp, 7)); // of a creation that was interrupted
    piniciar(tables, filing);
    EXPECT_EQ(rowsOf(tables, filing), whole);
    // A repeated creation must neither add a second row of a kind nor overwrite one, so the 7
    // entered in TRANSFER beforehand is still there below.
    piniciar(tables, filing);
    EXPECT_EQ(rowsOf(tables, filing), whole);
    EXPECT_EQ((*tables.find(TRANSFER::ibalance, filing))[TRANSFER::inftotemp], 7);
    EXPECT_EQ((*tables.find(PARAME::inotaste, filing))[PARAME::parciareas], "S");
    EXPECT_EQ((*tables.find(PATNETO::ipatneto, filing, "PC"))[PATNETO::PaNDes], "Patrimonio Contable");
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing))
        ASSERT_NE(line[BALANCE::impctavis], "") << line[BALANCE::ImpCtaCod];

    // The equity items went into the first filing.
    const Filing second{"M", "0007", Date(30, 6, 2015), 0};
    piniciar(tables, second);
    auto without = whole;
    without.back() = 0;
    EXPECT_EQ(rowsOf(tables, second), without);
}

// A user who cancels at some row.
struct Impatient : Progress
{
    // The test looks at the value before it is lowered. Starting at 3, three steps pass and the
    // fourth throws. The counter is then -1 and keeps falling, so the same user doesn't cancel the
    // repeated creation.
    void step() override
    {
        if (rowsLeft-- == 0)
            throw Cancelled();
    }
    // A negative start doesn't reach 0, so the default just counts the steps.
    int rowsLeft = -1;
};

// Creates a filing once undisturbed to learn the number of steps, then cancels at several of them
// in a new folder each time. Repeating the creation must give the same state as the undisturbed
// one.
TEST(FirstFiling, CancelledAnywhereEndsCompleteWhenRepeated)
{
    // Adds the number of lines the balance window would show to the row counts, so rows that exist
    // but don't lead to a shown line are noticed too.
    const auto stateOf = [](Tables &tables) {
        std::vector<int> state = rowsOf(tables, filing);
        state.push_back(int(shownLines(tables, filing).size()));
        return state;
    };
    const WorkFolder uncancelled;
    Impatient counter;
    Tables whole(uncancelled, counter);
    piniciar(whole, filing);
    // The counter starts at -1 and loses one per step: after 100 steps it is -101, and -1 + 101
    // gives 100.
    const int steps = -1 - counter.rowsLeft;

    // Near the start, at an eighth, halfway and at the very last step, since steps - 1 lets all
    // but one pass.
    for (const int rows : {3, steps / 8, steps / 2, steps - 1}) {
        const WorkFolder folder;
        Impatient user;
        user.rowsLeft = rows;
        Tables tables(folder, user);
        EXPECT_THROW(piniciar(tables, filing), Cancelled) << rows;
        piniciar(tables, filing);
        EXPECT_EQ(stateOf(tables), stateOf(whole)) << rows;
    }
}

// Drives the window by keyboard through its refusals, in the order company, date given, date
// valid, and checks that none of them left a PARAME row. The last part completes the entry and
// expects the filing.
TEST(SetupWindow, CreatesNothingWithoutACompanyOfTheTypeAndADate)
{
    const WorkFolder folder;
    Tables tables(folder);
    User user;
    SetupWindow window(folder);
    window.show();
    window.prepare();
    window.activateWindow();
    // The keys go to whichever widget has the focus, so nothing may be typed before the window is
    // active.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    const auto down = [] { QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down); };

    User::type("\n"); // each refusal leads to what is missing
    down();
    User::type("\n31/02/2015\n");
    // With the type changed, the company chosen under the former type no longer counts, so the
    // next Enter is refused for want of a company although the date field has been visited.
    window.findChild<Choice *>()->setValue("M");
    User::type("\n");
    EXPECT_EQ(user.read, (std::vector<std::string>{"Debe elegir una empresa", "Debe indicar la fecha de la información",
                                                   "La fecha no es válida", "Debe elegir una empresa"}));
    EXPECT_FALSE(tables.rows(PARAME::inotaste).first());

    down();
    // The date may be typed without separators: 310315 is stored as 31/3/2015.
    User::type("\t310315\n");
    EXPECT_TRUE(user.read.back().starts_with("El Dovant está listo"));
    // Down picked the first company in the list, which is the first row of type M in the index.
    const std::string firstMutual = (*tables.find(EMPRESAS::iempresa, "M"))[EMPRESAS::EmpCod];
    EXPECT_TRUE(tables.find(PARAME::inotaste, Filing{"M", firstMutual, Date(31, 3, 2015)}));

    window.findChild<Choice *>()->setFocus();
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_F4);
    EXPECT_NE(QApplication::activePopupWidget(), nullptr); // the entity types
}

// Checks that the example filing is consistent in itself: details against balance lines, parents
// against their sub-accounts, and totals that appear under two accounts.
TEST(Example, AddsUp)
{
    const WorkFolder folder;
    makeExample(folder);
    makeExample(folder); // again changes nothing
    Tables tables(folder);
    const Filing shown = tables.rows(PARAME::inotaste).first()->filing();
    auto lines = shownLines(tables, shown);
    std::map<std::string, Amount> amounts;
    for (const BalanceLine &line : lines) {
        // The amounts are noted before rollUp recomputes them. As the loop after it requires both
        // to agree, the sums further down hold for the stored figures.
        amounts[line.account.code] = line.amount;
        const Amount details = (*tables.find(BALANCE::ibalanc2, shown, line.account.code))[BALANCE::impdetcal];
        if (line.detail != ' ' && line.account.code != "1.2.2.2.") { // whose detail is in its sub-accounts
            // The details may differ from the line by 0.0005 of its amount, so a line of 1,000,000
            // allows 500 either way.
            EXPECT_LE((line.amount - details).absolute(), line.amount.absolute() * Decimal(5, 4)) << line.account.code;
        }
    }
    rollUp(lines);
    for (const BalanceLine &line : lines)
        EXPECT_EQ(line.amount, line.stored) << line.account.code;
    EXPECT_GT(amounts["3."], Amount(0));
    EXPECT_EQ(amounts["3."], amounts["1."] - amounts["2."]);
    EXPECT_EQ(amounts["4."], amounts["3.6."]);
    EXPECT_EQ(amounts["9.9."], amounts["14.1."]);
    EXPECT_EQ(amounts["9.10."], amounts["14.3."]);
    const Amount notAdmitted = 4946700; // the dwelling
    EXPECT_EQ(tables.rows(DIVINVNP::idivinvn, shown).first().value()[DIVINVNP::dnpvalinm],
              amounts["1.6."] - notAdmitted);
}

// Enters copies that disagree with their sources, runs qzlred and expects them brought into line.
// A copy whose source is absent has its own expected result, such as the amounts in a currency
// without a rate.
TEST(StoredCopies, FollowTheRowsTheyComeFrom)
{
    const WorkFolder folder;
    Tables tables(folder);
    const Date date = filing.reportDate;
    // Leaves the 2.5 for "US" as the one rate in the table, so the results don't depend on what a
    // new folder contains.
    clear<TIPOCAMB>(tables);
    add(tables, Row<TIPOCAMB>()
                    .set(TIPOCAMB::MonId, "US")
                    .set(TIPOCAMB::TipCamFec, date)
                    .set(TIPOCAMB::TipCamImp, Decimal(25, 1)));
    add(tables, Row<ENTREGAS>().set(filing).set(ENTREGAS::infulttrf, 3));
    for (const char *currency : {"US", "EU"}) { // there is no rate of the euro
        add(tables, Row<CUOTAPAR>()
                        .set(filing)
                        .set(CUOTAPAR::ImpCtaCod, currency)
                        .set(CUOTAPAR::cfimonid, currency)
                        .set(CUOTAPAR::TipCamFec, date)
                        .set(CUOTAPAR::cfiimpmo, 10)
                        .set(CUOTAPAR::cfiimpmn, 1));
        add(tables, Row<VALIIF>()
                        .set(filing)
                        .set(VALIIF::valiifmoni, currency)
                        .set(VALIIF::TipCamFec, date)
                        .set(VALIIF::valiifvrmo, 10)
                        .set(VALIIF::valiifvrmn, 1));
        add(tables, Row<VALEMPU>()
                        .set(filing)
                        .set(VALEMPU::ImpCtaCod, currency)
                        .set(VALEMPU::ValEmpMonI, currency)
                        .set(VALEMPU::TipCamFec, date)
                        .set(VALEMPU::ValENCVRMO, 10)
                        .set(VALEMPU::ValENCVRMN, 1));
    }
    auto parent = *tables.find(PLANCTA::iplancta, "1.1.");
    // The value set on "1.1." must arrive in its sub-account "1.1.1.", while "1.", which has no
    // account above it, must end with 0.
    tables.save(parent.set(PLANCTA::basctasec, 2999));

    qzlred(tables);
    // The test adds no TRANSFER row for this filing, and the 3 entered above gives way to -1.
    EXPECT_EQ((*tables.find(ENTREGAS::ientreg1, filing))[ENTREGAS::infulttrf], -1);
    EXPECT_EQ((*tables.find(PLANCTA::iplancta, "1.1.1."))[PLANCTA::ctaintsec], 2999);
    EXPECT_EQ((*tables.find(PLANCTA::iplancta, "1."))[PLANCTA::ctaintsec], 0);
    // 10 at the rate of 2.5 makes 25, whereas the euro rows keep the 1 they were entered with.
    for (const auto &[currency, national] : {std::pair("US", 25), {"EU", 1}}) {
        EXPECT_EQ((*tables.find(CUOTAPAR::icuotap1, currency))[CUOTAPAR::cfiimpmn], Amount(national));
        EXPECT_EQ((*tables.find(VALIIF::ivaliif2, currency))[VALIIF::valiifvrmn], Amount(national));
        EXPECT_EQ((*tables.find(VALEMPU::ivalemp1, currency))[VALEMPU::ValENCVRMN], Amount(national));
    }
}

} // namespace
