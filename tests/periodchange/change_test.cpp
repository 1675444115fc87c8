// The change of period.
#include "periodchange/periodchange.h"

#include "balancewindow/balancewindow.h"
#include "cededreinsurance/ceded.h"
#include "equity/equity.h"
#include "example/example.h"
#include "fixedassets/fixedassets.h"
#include "periodchange/rules.h"
#include "periodchange/windows.h"
#include "screen/desk.h"
#include "setup/setup.h"
#include "solvency/months.h"

#include <sys/wait.h>
#include <unistd.h>

namespace {

Filing at(int day, int month, int year)
{
    return {"A", "0001", Date(day, month, year), 0};
}
// The first three lie in one year and newYear in the next, which matters because some figures are
// carried differently when the year turns.
const Filing march = at(31, 3, 2015), june = at(30, 6, 2015), december = at(31, 12, 2015), newYear = at(31, 3, 2016);

// Both steps work on one PeriodChange, in this order. If the constructor or pinictab throws,
// pactpara isn't reached and the exception goes on to the caller.
void change(Tables &tables, const Filing &from, const Filing &to)
{
    PeriodChange steps(tables, from, to.reportDate);
    steps.pinictab();
    steps.pactpara();
}

// All rows of a filing, by table.
using Contents = std::map<std::string, std::string>;
// Reads through a Tables of its own, opened on the folder for this call. A table without rows of
// the filing gets no entry, so comparing with an empty Contents asks whether the filing has left
// any trace.
Contents contents(const std::filesystem::path &folder, const Filing &filing)
{
    Tables tables(folder);
    Contents all;
    for (const TableDefinition &table : catalogue)
        if (const AnyTag order = filingOrder(table))
            for (const AnyRow &row : tables.rows(KeyStart(order).add(filing)))
                all[std::string(table.name)] += row.bytes();
    return all;
}

class Period : public AtDesk
{
protected:
    // Expects the line to be there: value() throws when it isn't, which ends the test.
    Row<BALANCE> line(const Filing &filing, const char *code)
    {
        return tables.find(BALANCE::ibalanc2, filing, code).value();
    }
    // The current amount, a blank and the previous one: "0 30" is an account that starts again at
    // zero after closing with 30.
    std::string amounts(const Filing &filing, const char *code)
    {
        return line(filing, code)[BALANCE::impperact].stored(0) + " " +
               line(filing, code)[BALANCE::impperant].stored(0);
    }

    // Gives the account a detail of 100 units of the currency. The key takes the first day of the
    // account's version from its balance line, so that line has to exist before, as piniciar
    // leaves it.
    void addCurrency(const Filing &filing, const char *code, const char *currency)
    {
        auto row = Row<CTAXMONE>().set(filing).set(CTAXMONE::ImpCtaCod, code).set(CTAXMONE::cxmmonid, currency);
        row.set(CTAXMONE::ImpCtaFecD, line(filing, code)[BALANCE::ImpCtaFecD]).set(CTAXMONE::cxmimpmo, 100);
        add(tables, row.set(CTAXMONE::TipCamFec, filing.reportDate));
    }

    // Marks with "S" each table that periodSettings offers and stores the marks. Rows are lost
    // only when a change of period follows.
    void emptyAllTables(const Filing &filing)
    {
        std::vector<AnyRow> settings = periodSettings(tables, filing);
        for (AnyRow &setting : settings)
            setting.setText(TABLAS1::tabzap, "S");
        pactconf(tables, settings);
    }

    // The message of a refused change, or an empty string when it went through; in that case the
    // tables have been changed.
    std::string refusal(const Filing &from, const Filing &to)
    {
        try {
            change(tables, from, to);
        } catch (const std::runtime_error &error) {
            return error.what();
        }
        return {};
    }
};

TEST(PeriodRules, NoTableOfAFilingIsOverlooked)
{
    for (const TableDefinition &table : catalogue) {
        // field() gives a negative number for a column that the table lacks. A table belongs to
        // filings when it has both the date and the company.
        const bool ofFilings = table.field("ImpFecInf") >= 0 && table.field("EmpCod") >= 0;
        // Fails as soon as a table of filings joins the catalogue without an order to find its
        // rows by, or another table gets one.
        EXPECT_EQ(bool(filingOrder(table)), ofFilings) << table.name;
        if (ofFilings && table.field("TipCamFec") >= 0) {
            // Tables of filings with a rate date need a rule for it; VALINMOB is the one exception
            // and must have none.
            EXPECT_EQ(bool(carryRule(table).rateDay), &table != VALINMOB::definition) << table.name;
        }
    }
    // The end of a quarter leads to the end of the next one, also across the year; a day earlier,
    // 29 June, leads only to the end of its own quarter.
    EXPECT_EQ(pfechas(Date(31, 12, 2015)), Date(31, 3, 2016));
    EXPECT_EQ(pfechas(Date(29, 6, 2015)), Date(30, 6, 2015));
}

TEST_F(Period, TheExampleGoesOnWithWhatItClosedWith)
{
    makeExample(folder);
    // Kept to show below that a change leaves the filing it starts from as it was.
    const Contents before = contents(folder, march);
    change(tables, march, june);
    EXPECT_EQ(filingInForce(tables), june);
    EXPECT_EQ(contents(folder, march), before);

    const Decimal dollar = exchangeRate(tables, "US", june.reportDate);
    // The amount in its own currency is valued again at the rate of the new date and rounded to
    // two decimals.
    for (const auto &deposit : tables.rows(VALIIF::ivaliif, june))
        EXPECT_EQ(deposit[VALIIF::valiifvrmn],
                  (deposit[VALIIF::valiifvrmo] * exchangeRate(tables, deposit[VALIIF::valiifmoni], june.reportDate))
                      .rounded(2));
    // Read backwards, the index gives its last row for "US" first, which has to be the one just
    // carried into June.
    const auto bonds = tables.rows(VALESTVD::ivalest1, "US").backward().first().value();
    EXPECT_EQ(bonds.filing(), june);
    EXPECT_EQ(bonds[VALESTVD::valesttc], dollar);

    const auto closed = tables.find(CTACTERP::ictacte2, march).value(),
               opened = tables.find(CTACTERP::ictacte2, june).value();
    // The opening balance leaves ccrpinc out, yet both totals agree. With a total of 500 and a
    // ccrpinc of 20 the new row opens with 480 and comes to 500 again.
    EXPECT_EQ(opened[CTACTERP::ccrpsdo], cededReinsurance.total(tables, closed) - closed[CTACTERP::ccrpinc]);
    EXPECT_EQ(cededReinsurance.total(tables, opened), cededReinsurance.total(tables, closed));
    EXPECT_EQ(premiumMonths(tables, june, "G").size(), 9U);
    EXPECT_EQ(claimMonths(tables, june, "G").size(), 33U);

    // Lines are compared by position, so both filings must give the same accounts in the same
    // order; the size is asserted first to keep the index within range.
    const std::vector<BalanceLine> old = allLines(tables, march), lines = allLines(tables, june);
    ASSERT_EQ(lines.size(), old.size());
    for (std::size_t i = 0; i < lines.size(); ++i) {
        EXPECT_EQ(lines[i].previous, old[i].amount) << old[i].account.code;
        EXPECT_EQ(lines[i].shown, old[i].shown) << old[i].account.code;
        // Only whether there are details is compared, since their amounts may move with the rates.
        EXPECT_EQ(lines[i].detailTotal.isZero(), old[i].detailTotal.isZero()) << old[i].account.code;
    }

    // Goes straight from June into the next year. As nothing was entered for June, the opening
    // values of the new year can be held against the closing ones of March.
    change(tables, june, newYear);
    const auto asset = tables.find(BUSOIMP::ibusoimp, march, "012").value(),
               next = tables.find(BUSOIMP::ibusoimp, newYear, "012").value();
    EXPECT_EQ(next[BUSOIMP::busoimp1], closingValue(asset));
    EXPECT_EQ(next[BUSOIMP::busoimp6], closingAmortisation(asset));
    // Value and amortisation open with what they closed with, so the net value stays the same
    // across the year.
    EXPECT_EQ(closingValue(next) - closingAmortisation(next), closingValue(asset) - closingAmortisation(asset));
    EXPECT_EQ(next[BUSOIMP::busoimp9], Decimal(10));
    for (const auto &equity : tables.rows(EVPNIMP::ievpnimp, newYear)) {
        const int code = equity[EVPNIMP::evpncod];
        // At the start of a year the rows 2, 4 and 38 hold the net worth of account "3."; the
        // others start at zero.
        EXPECT_EQ(lineTotal(equity),
                  code == 2 || code == 4 || code == 38 ? line(march, "3.")[BALANCE::impperact] : Amount());
    }
    // These rows are carried within the year but not into the next one.
    EXPECT_TRUE(tables.find(GTOSIMP::igtosimp, june));
    EXPECT_FALSE(tables.find(GTOSIMP::igtosimp, newYear));
}

// With the rates of March the example's amounts fit every later quarter.
TEST_F(Period, WithItsFiguresEnteredAgainTheExampleValidatesCleanForAYear)
{
    makeExample(folder);
    Group rates(tables);
    for (auto rate : tables.rows(TIPOCAMB::itipocam))
        if (rate[TIPOCAMB::TipCamFec] > march.reportDate && rate[TIPOCAMB::TipCamFec] <= newYear.reportDate)
            rates.save(rate.set(TIPOCAMB::TipCamImp, exchangeRate(tables, rate[TIPOCAMB::MonId], march.reportDate)));
    rates.commit();
    const std::vector<BalanceLine> first = allLines(tables, march);
    for (const Filing &filing : {june, at(30, 9, 2015), december, newYear}) {
        // Each change starts from the filing in force, so the four form a chain: March, June,
        // September, December and March again.
        change(tables, filingInForce(tables).value(), filing);
        AmountsByCode typed;
        for (const BalanceLine &line : first) {
            typed.emplace_back(line.account.code, line.amount);
            // A new year lacks the details of expenses and of business abroad.
            if (filing == newYear && (line.account.code.starts_with("4.") || line.account.code.starts_with("8.")) &&
                !line.detailTotal.isZero())
                pactdet(tables, filing, line.account, line.detailTotal);
        }
        // The amounts of March are entered again for each filing, because accounts of movements
        // would otherwise stand at zero.
        pactporc(tables, filing, typed);
        pvalidar(tables, filing, "ana");
        // pvalidar leaves what it finds as rows, so each row found here is a failure of its own,
        // shown with its date and message.
        for (const auto &finding : tables.rows(ERRORES::ierrores, filing))
            ADD_FAILURE() << filing.reportDate.shown() << " " << finding[ERRORES::ErrMsg];
        EXPECT_EQ(pcalcpn(tables, filing), pcalcpn(tables, march));
    }
    EXPECT_TRUE(pval_evp(tables, december).empty());
}

TEST_F(Period, TablesThatAreSetSoLoseTheirRowsAndTheirLines)
{
    makeExample(folder);
    change(tables, march, june);
    const Contents first = contents(folder, march);
    // The marks are set on June, the filing that the next change leaves.
    emptyAllTables(june);
    add(tables, Row<TABLAS1>().set(june).set(TABLAS1::tabnom, "BALANCE").set(TABLAS1::tabzap, "S")); // isn't offered
    change(tables, june, december);
    for (const Filing &filing : {june, december}) {
        std::string left;
        for (const auto &[table, rows] : contents(folder, filing))
            left += table + " ";
        // Both the filing that was left and the new one keep only these tables. BALANCE is among
        // them although marked by hand. The names come sorted because Contents is a map.
        EXPECT_EQ(left,
                  "BALANCE BUSOIMP ENTREGAS EVPNIMP PARAME PATNETO PATNETO1 RAMASAUT SOLVPRI1 SOLVSIN1 TRANSFER ");
    }
    for (const BalanceLine &line : allLines(tables, december))
        EXPECT_TRUE(line.detailTotal.isZero());
    // March, two periods back, keeps its rows: the marks reach only the two filings of the change.
    EXPECT_EQ(contents(folder, march), first);
}

TEST_F(Period, OpeningAccountsLastAYearAndThenTakeTheClosingOnes)
{
    piniciar(tables, june);
    add(tables, Row<RAMASAUT>().set(june).set(RAMASAUT::parramsec, 1));
    // Opening amounts in 6.1.1. and 9.3.1., movements in 6.2.1. and 6.3.1., and a closing amount
    // in 9.4.1.
    pactporc(tables, june, {{"6.1.1.", 100}, {"6.2.1.", 30}, {"6.3.1.", -5}, {"9.3.1.", 7}, {"9.4.1.", 9}});
    change(tables, june, december);
    // Within the year the opening account keeps its 100, and so does its total 6.1., while the
    // movement 6.2.1. falls to 0 and shows its 30 as the previous amount.
    EXPECT_EQ(amounts(december, "6.1.1."), "100 100");
    EXPECT_EQ(amounts(december, "6.1."), "100 100");
    EXPECT_EQ(amounts(december, "6.2.1."), "0 30");
    pactporc(tables, december, {{"6.2.1.", 40}, {"6.4.1.", -10}, {"9.4.1.", 11}});
    change(tables, december, newYear);
    // The new year opens with what December closed with: 100 + 40 - 10 = 130. The -5 of June plays
    // no part, as 6.3.1. started again at zero in December.
    EXPECT_EQ(amounts(newYear, "6.1.1."), "130 100");
    // Opens with the 11 that 9.4.1. closed with; the previous amount is the 7 that 9.3.1. had kept
    // since June.
    EXPECT_EQ(amounts(newYear, "9.3.1."), "11 7");
    EXPECT_EQ(line(newYear, "6.")[BALANCE::impperact], Amount(130));
}

TEST_F(Period, DetailRowsFollowTheirAccountIntoItsNextVersion)
{
    piniciar(tables, march);
    // Both accounts end their version on the last day of March, but only 1.1.1. gets another from
    // 1 April. So the detail of 1.1.1. moves on and that of 2.3. has nowhere to go.
    for (const char *code : {"1.1.1.", "2.3."}) {
        addCurrency(march, code, "US");
        tables.save(tables.find(PLANCTA::iplancta, code)->set(PLANCTA::basctafech, march.reportDate));
    }
    tables.save(line(march, "1.1.1.").set(BALANCE::impperact, 5).set(BALANCE::impnotcom, "Nota 3"));
    auto version = tables.find(PLANCTA::iplancta, "1.1.1.").value();
    add(tables, version.set(PLANCTA::basctafecd, Date(1, 4, 2015)).set(PLANCTA::basctafech, Date(31, 12, 2099)));
    change(tables, march, june);

    // The note follows the account too, along with the 5 as previous amount.
    EXPECT_EQ(amounts(june, "1.1.1.") + line(june, "1.1.1.")[BALANCE::impnotcom], "0 5Nota 3");
    EXPECT_EQ(line(june, "1.1.1.")[BALANCE::impdetcal], (exchangeRate(tables, "US", june.reportDate) * 100).rounded(2));
    // The first day of the version is part of the key, so the carried row must bear the new one.
    EXPECT_TRUE(tables.find(CTAXMONE::ictaxmon, june, "1.1.1.", Date(1, 4, 2015)));
    EXPECT_EQ(std::ranges::distance(tables.rows(CTAXMONE::ictaxmon, june)), 1);
}

TEST_F(Period, ARefusedChangeWritesNothing)
{
    piniciar(tables, march);
    for (const char *currency : {"VD", "US", "UI"})
        addCurrency(march, "1.1.1.", currency);
    // The missing rates are named together in one message. VD isn't among them: it needs no rate.
    EXPECT_EQ(refusal(march, at(1, 1, 2039)),
              std::string("Falta el tipo de cambio al 01/01/2039 de: UI, US") + whereRatesAre);
    EXPECT_EQ(contents(folder, at(1, 1, 2039)), Contents());
    EXPECT_EQ(refusal(march, march), "La fecha del próximo periodo debe ser posterior a la actual");
    // March is in force, so a change that starts from June is refused whatever its target.
    EXPECT_EQ(refusal(june, december), "El período actual ya no es el que se muestra");
    // The lock lasts as long as this variable, and it must be held by another opening of the
    // tables to stand in the way.
    const auto held = other.tryLock(*other.find(PARAME::inotaste, march));
    EXPECT_EQ(refusal(march, june), "Registro  reservado por otro");
}

TEST_F(Period, AnIndexedBondNeedsItsQuoteAndARowWithoutAmountsNoRate)
{
    const Filing next = at(31, 3, 2039);
    piniciar(tables, march);
    pcargcta(tables, march, "2.2.10."); // an empty row in "UR"
    Row<VALESTVD> bond;
    bond.takeLike(line(march, "1.2.1.1."));
    // The bond is in VD, which needs no rate, yet the refusal below names UI: its title makes it
    // depend on that quote.
    bond.set(VALESTVD::ValEstTIt, "BEVD").set(VALESTVD::ValEstMonI, "VD").set(VALESTVD::valestpres, 100);
    // The row is taken back as it was stored, so that the save below changes it instead of adding
    // a second one.
    bond = add(tables, bond.set(VALESTVD::valestvnom, 1000));
    ASSERT_EQ(refusal(march, next), std::string("Falta el tipo de cambio al 31/03/2039 de: UI") + whereRatesAre);
    // With a nominal value of zero nothing has to be valued, so the missing quote no longer
    // matters. The empty row in "UR" wasn't named either.
    tables.save(bond.set(VALESTVD::valestvnom, 0));
    EXPECT_EQ(refusal(march, next), "");
    EXPECT_TRUE(tables.find(CTAXMONE::ictaxmon, next, "2.2.10."));
}

// Ends the change before its n-th write.
struct Interrupter : Progress
{
    Interrupter(int writes, std::function<void()> end) : writes(writes), end(std::move(end)) {}
    void say(std::string_view text) override
    {
        // Relies on the change announcing each write beforehand. The number falls only for texts
        // that count: with 3, three writes pass and the fourth is stopped; with 0, the first.
        if ((text.starts_with("Grabando") || (deletesCount && text.starts_with("Eliminando"))) && writes-- == 0)
            end();
        // Deletions count only once PARAME is announced, so those that come before it don't use up
        // the number.
        deletesCount |= text == "Grabando PARAME";
    }

    int writes;
    std::function<void()> end;
    bool deletesCount = false;
};

TEST_F(Period, WhereverItIsKilledOrFailsOnePeriodIsWholeAndInForce)
{
    piniciar(tables, march);
    addCurrency(march, "1.1.1.", "US");
    // Marks the tables so that the change has rows to delete as well as to write.
    emptyAllTables(march);
    tables.close();
    const Contents old = contents(folder, march);
    // Opens its own Tables each time, so a child process shares no open tables with the test and a
    // copy of the folder can be changed alike.
    const auto changeIn = [](const std::filesystem::path &where, Progress &progress) {
        Tables own(where, progress);
        change(own, march, june);
    };
    // The same change done without a break gives the result that the interrupted one must reach in
    // the end.
    const WorkFolder undisturbed;
    using Copy = std::filesystem::copy_options;
    std::filesystem::copy(folder, undisturbed, Copy::recursive | Copy::overwrite_existing);
    changeIn(undisturbed, Progress::silent());

    // An exception, unlike a kill, lets the change clean up: no row of June may remain after the
    // fourth write fails.
    Interrupter failure(3, [] { throw std::runtime_error("el disco está lleno"); });
    EXPECT_THROW(changeIn(folder, failure), std::runtime_error);
    EXPECT_EQ(contents(folder, june), Contents());

    int kills = 0;
    // Each turn lets a child get one write further, on top of what the last one left behind. The
    // loop ends when June has its row in PARAME, which makes it the period in force.
    for (; !contents(folder, june).contains("PARAME"); ++kills) {
        ASSERT_LT(kills, 20);
        const pid_t child = fork();
        if (child == 0) {
            // _exit runs no destructors, so nothing is undone or closed in order, as when the
            // process is killed.
            Interrupter killer(kills, [] { _exit(0); });
            changeIn(folder, killer);
            // Reached only if the change finished without being stopped; the 1 then fails the
            // assertion on the status.
            _exit(1);
        }
        int status = 1;
        waitpid(child, &status, 0);
        ASSERT_EQ(status, 0);
        // Holds after the last turn as well: that child is stopped before the first counted
        // deletion, so March is still whole while June is in force.
        ASSERT_EQ(contents(folder, march), old) << kills;
    }
    // Guards against a loop that ends too early to have tried several places.
    EXPECT_GT(kills, 6);
    EXPECT_EQ(contents(folder, june), contents(undisturbed, june));
}

TEST_F(Period, TheWindowsAskStoreAndHandBackTheDateInForce)
{
    piniciar(tables, march);
    User::in([&] { wtablas(desk, march); },
             [](Window &) {
                 User::type("x\nx");
                 press(Qt::Key_F5);
                 User::type("\ns");
             });
    const std::vector<AnyRow> settings = periodSettings(tables, march);
    // Neither x was kept; only the s in the second row was stored.
    EXPECT_EQ(settings[0].text(TABLAS1::tabzap) + "," + settings[1].text(TABLAS1::tabzap), ",S");

    Date handedBack;
    User::in([&] { handedBack = wcambper(desk); },
             [&](Window &window) {
                 constexpr char completed[] = "Se completó el proceso de cambio de periodo";
                 // The first command is answered with no and must change nothing; the second goes
                 // through and brings June into force.
                 user.yes = false;
                 window.command("cambiar");
                 user.yes = true;
                 window.command("cambiar");
                 EXPECT_TRUE(shows(window, completed));
                 change(other, june, december); // another user is faster
                 window.command("cambiar");
                 EXPECT_FALSE(shows(window, completed));
                 EXPECT_EQ(told().back(), "El período actual ya no es el que se muestra");
             });
    // The window hands back December, set by the other user, and not the June that it reached
    // itself.
    EXPECT_EQ(handedBack, december.reportDate);
}

} // namespace
