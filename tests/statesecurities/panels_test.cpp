// The panels of state and company securities, at the keyboard.
#include "statesecurities/statesecurities.h"

#include "screen/list.h"
#include "statesecurities/portfolio.h"

namespace {

// Adds to Portfolio the two steps that the tests share: inPanel opens a panel on one account, and
// addNew drives "nuevo" in the list it shows.
class SecurityPanels : public Portfolio
{
protected:
    void inPanel(DescribePanel panel, const char *code, const std::function<void(WorkWindow &)> &use)
    {
        // The line carries an account but no amount, so the panel has nothing to settle with when
        // it closes.
        const BalanceLine line{.account = account(code)};
        inList(
            [&] {
                DetailWindow(desk, panel({tables, filing, line.account}), filing, line, true).exec();
            },
            [&](WorkWindow &list) {
                use(list);
                list.hide(); // without settling with a balance that isn't there
            });
    }

    // "Nuevo", with the keys for each window that opens in turn. Returns what the last picker offered.
    static std::string addNew(WorkWindow &list, const QStringList &keys)
    {
        // The list's command opens modal windows, each with its own event loop, so a timer has to
        // do the typing from inside them.
        QStringList offered;
        qsizetype used = 0;
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, [&] {
            auto *window = dynamic_cast<Window *>(QApplication::activeModalWidget());
            // Ticks are ignored until a window other than the list is on top and no progress is
            // showing, or the keys would go to the wrong window.
            if (window == nullptr || window == &list || ScreenProgress::instance().running())
                return;
            // Stopped while a window is handled, because processing events could fire the timer
            // again and type the next keys into the same window.
            look.stop();
            QApplication::setActiveWindow(window);
            QApplication::processEvents();
            if (auto *picker = dynamic_cast<ListWindow *>(window)) {
                // Each picker replaces what the one before it offered, so only the last one's
                // first column is returned.
                offered.clear();
                for (int row = 0; row < picker->grid().model()->rowCount(); ++row)
                    offered << picker->grid().model()->index(row, 0).data().toString();
            }
            // Past the end of the list, value gives an empty string: an unexpected window gets no
            // keys and is closed below, but still raises the count.
            User::type(keys.value(used++));
            // A window left open by its keys is closed here, as otherwise the command would never
            // return.
            if (window->isVisible())
                window->close();
            look.start();
        });
        look.start();
        list.command("nuevo");
        // Fails both when keys are left over and when more windows opened than there are keys.
        // With an empty list it demands that no window opens.
        EXPECT_EQ(used, keys.size());
        QApplication::setActiveWindow(&list);
        return offered.join(' ').toStdString();
    }
};

// Each instrument bears its type as its code, so the picker's text tells which types an account
// admits. The empty keys close the picker without adding anything.
TEST_F(SecurityPanels, TheStatePickerOffersWhatNoOtherDoesAndTrustsOnlyOnTheirAccounts)
{
    for (const char *type : {"A", "BT", "CD", "EXT1", "FA", "FF", "LT", "NCH", "ON"})
        issue(type, type);
    // Its type is admitted, so only its issue on the day after the report date keeps it out of the
    // expected lists.
    auto later = issue("LATER", "BT");
    tables.save(later.set(INSTRUME::ItrFchEmi, filing.reportDate.plusDays(1)));
    inPanel(wvalestu, "1.2.1.1.", [&](WorkWindow &list) { EXPECT_EQ(addNew(list, {""}), "BT LT"); });
    inPanel(wvalestu, "1.2.10.1.99.", [&](WorkWindow &list) { EXPECT_EQ(addNew(list, {""}), "BT FA LT"); });
}

// B1 matures on the report date and still counts at its quote; B2 matured the day before and
// counts at nominal, whatever price is typed.
TEST_F(SecurityPanels, StateSecuritiesAreTypedOneAfterTheOtherAndAMaturedOneCountsAtNominal)
{
    issue("B1", "BT", filing.reportDate);
    issue("B2", "BT", filing.reportDate.plusDays(-1));
    inPanel(wvalestu, "1.2.1.1.", [&](WorkWindow &list) {
        addNew(list, {"\n", "\n15/01/2014\n\n\n1000\n101,5\n\n2\n0,33\n"
                            "B2\n15/01/2014\n\n\n1000\n90\n\n\n\n"});
        EXPECT_EQ(column(list, 2), "PM VE");
        // B1: 1000 at 101,5 is 1.015, the 2 adds 20 and the last figure 0,33. At the rate of 2.5
        // that makes 2.588,33. B2 ignores its 90: 1.000 by 2.5 is 2.500.
        EXPECT_EQ(column(list, 3), "1.035,33 1.000,00");
        EXPECT_EQ(column(list, 5), "2.588,33 2.500,00");
        EXPECT_TRUE(shows(list, "5.088,33"));

        // The admitted flag can be mended, though it is a part of the key.
        User::in([&] { list.confirm(); }, [](Window &) { User::type("\n\n \n2000\n\n\n\n\n"); });
        // With 2000 nominal, 2.030 + 40 + 0,33. Just two figures in the column mean that the row
        // under the old key did not stay behind.
        EXPECT_EQ(column(list, 3), "2.070,33 1.000,00");
    });
    EXPECT_EQ(told(), Boxes{});
    EXPECT_EQ(tables.find(VALESTVD::ivalest4, "B1").value()[VALESTVD::valestadm], "N");
    EXPECT_EQ(tables.find(VALESTVD::ivalest4, "B2").value()[VALESTVD::ItrId], "B2");
}

// The value shown must be worked out again when the instrument changes, not only when an amount is
// typed.
TEST_F(SecurityPanels, AnInstrumentPickedOverAnotherShowsAtOnceWhatItWillCount)
{
    issue("B1", "BT");
    const AnyRow matured = stateSecurity(place("1.2.1.1."), issue("B2", "BT", Date(1, 1, 2015)));
    // Counts the fields that read exactly 1.000,00: the nominal value, and the resulting value if
    // it equals it.
    const auto figures = [](const Window &form) {
        return std::ranges::count(form.findChildren<QLineEdit *>(), "1.000,00", &QLineEdit::text);
    };
    User::in([&] { tvalestu(desk, matured, Mode::Insert); },
             [&](Window &form) {
                 User::type("\n15/01/2014\n\n\n1000\n");
                 EXPECT_EQ(figures(form), 2); // matured, it counts at its nominal value
                 dynamic_cast<Form &>(form).input(VALESTVD::valestid).widget()->setFocus();
                 User::in([&] { form.chooseField(); }, [](Window &) { User::type("\n"); });
                 // B1 has no maturity, so its value no longer follows the nominal one, and only
                 // the nominal field still shows the figure.
                 EXPECT_EQ(figures(form), 1);
             });
}

// The space typed after the price turns the quoted flag to N. The value is then 1000 at 95 per
// cent, 950, in the instrument's own currency.
TEST_F(SecurityPanels, ASecurityThatIsNotQuotedIsWorthThePriceTyped)
{
    const AnyRow works = stateSecurity(place("1.2.1.1."), issue("O1", "OTR"));
    User::in([&] { tvalestu(desk, works, Mode::Insert); },
             [](Window &) { User::type("\n15/01/2014\n\n\n1000\n95\n \n\n\n\n\n\n\n"); });
    const auto stored = tables.find(VALESTVD::ivalest4, "O1").value();
    EXPECT_EQ(stored[VALESTVD::valestcotm], "N");
    EXPECT_EQ(valueOf(tables, stored, "O1").realisation, 950);
    EXPECT_EQ(told(), Boxes{});
}

// One form gets every wrong entry in turn, and each refusal leaves the cursor in the field for the
// next try. The messages are therefore expected in the order of the keys.
TEST_F(SecurityPanels, BadInputIsRefusedAtItsField)
{
    const auto bond = issue("B1", "BT", Date(1, 1, 2015));
    issue("B2", "BT", {}, "UR");
    issue("L", "LT");
    // Stored beforehand with the date that is typed last, so that an entry with valid fields still
    // fails as a duplicate.
    add(tables, stateSecurity(place("1.2.1.1."), bond).set(VALESTVD::valestfeca, Date(1, 1, 2014)));
    inPanel(wvalestu, "1.2.1.1.", [&](WorkWindow &list) {
        addNew(list, {"\n", "X\nL\nB2\nB1\n\n01/04/2015\n31/12/2009\n02/01/2015\n01/01/2014\n\n\n"});
    });
    EXPECT_EQ(
        told(),
        (Boxes{
            "No existe Instrumentos.", "El instrumento debe ser del tipo BT",
            "No hay tipo de cambio de la moneda a la Fecha del Balance\nIngréselo en Tablas Basicas › Tipos de Cambio.",
            "Debe ingresar Fecha Adquisición del Valor",
            "Fecha de Adquisición del Valor no puede ser mayor que Fecha del Balance",
            "Fecha de Adquisición anterior a la emisión del instrumento (01/01/2010)",
            "Fecha de Adquisición posterior al vencimiento del instrumento (01/01/2015)", "Ya existe el registro"}));
}

// The value is scaled by the quote at the report date over the one at issue: 1000 by 3 / 2 is
// 1.500. Without the former, the instrument is refused at once.
TEST_F(SecurityPanels, AnIndexedBondNeedsTheQuoteOfTheReportDate)
{
    issue("B1", "BEVD", {}, "VD");
    auto quote = Row<TIPOCAMB>().set(TIPOCAMB::MonId, "UI").set(TIPOCAMB::TipCamImp, 2);
    add(tables, quote.set(TIPOCAMB::TipCamFec, Date(1, 1, 2010)));
    inPanel(wvalestu, "1.2.1.1.", [&](WorkWindow &list) {
        addNew(list, {"\n", "\n"});
        EXPECT_EQ(told(), Boxes{std::string("No hay cotización de la UI a la Fecha del Balance") + whereRatesAre});
        // The same row is changed and inserted again under the report date; the quote of 2 from
        // the day of issue stays in the table.
        add(tables, quote.set(TIPOCAMB::TipCamFec, filing.reportDate).set(TIPOCAMB::TipCamImp, 3));
        addNew(list, {"\n", "\n15/01/2014\n\n\n1000\n100\n\n\n"});
        EXPECT_EQ(column(list, 5), "1.500,00");
    });
}

// The nominal value itself can be typed, but by 2.5 it becomes 1.000.000.000.000. The empty column
// shows that no row was kept.
TEST_F(SecurityPanels, ANationalValueThatTheBalanceCantHoldIsRefused)
{
    issue("B1", "BT");
    inPanel(wvalestu, "1.2.1.1.", [&](WorkWindow &list) {
        addNew(list, {"\n", "\n15/01/2014\n\n\n400000000000\n100\n\n\n\n"});
        EXPECT_EQ(column(list, 5), "");
    });
    EXPECT_EQ(told(), Boxes{"Valor Realización MN no cabe en el campo"});
}

// No keys are given, so addNew also checks that neither picker nor form opens.
TEST_F(SecurityPanels, TheAccountThatHeldBothKindsSaysThatItTakesNoMore)
{
    inPanel(wvalempn, "1.2.2.2.", [&](WorkWindow &list) { addNew(list, {}); });
    EXPECT_EQ(told(), Boxes{"Esta cuenta no admite valores nuevos"});
}

// AVIAL sorts before FA-BOND by code, yet is listed after it, so the kind decides the order. The
// total is 10 plus 98,01 by 2.5, rounded to 245,03.
TEST_F(SecurityPanels, ATrustFollowsTheStateSecuritiesAndOpensItsOwnForm)
{
    issue("AVIAL", "FA");
    auto bond = stateSecurity(place("1.2.1.99."), issue("FA-BOND", "BT")).set(VALESTVD::valesttc, 1);
    add(tables, bond.set(VALESTVD::valestvnom, 10).set(VALESTVD::valestpres, 100));
    inPanel(wvalestu, "1.2.1.99.", [&](WorkWindow &list) {
        addNew(list, {"\n", "\n15/01/2014\n\n\n100\n99\n98\n98,01\n\n"});
        EXPECT_EQ(column(list, 1), "FA-BOND AVIAL");
        EXPECT_TRUE(shows(list, "255,03"));
        list.last();
        list.command("eliminar");
        EXPECT_EQ(column(list, 5), "10,00");
    });
}

// Listed shares, bonds and unlisted shares each have a value field of their own. Shares of both
// accounts draw on one series of numbers, while the bond keeps 0.
TEST_F(SecurityPanels, EachKindOfCompanySecurityKeepsItsValueInItsOwnFieldsAndSharesAreNumbered)
{
    issue("SHARE", "A");
    issue("BOND", "ON");
    const QString share = "\n15/01/2014\n\n1\n1\n1\n10\n\n";
    inPanel(wvalempu, "1.2.2.1.", [&](WorkWindow &list) {
        addNew(list, {"\n", "\n", share + share});
        EXPECT_EQ(addNew(list, {"O\n", "\n", "\n15/01/2014\n\n\n1\n1\n1\n20\n\n"}), "BOND");
        EXPECT_EQ(column(list, 4), "50,00 25,00 25,00");
        EXPECT_TRUE(shows(list, "100,00"));
        list.command("eliminar"); // the first share, still marked: frees the number 1
    });
    const QString unlisted = "Molinos\nSerie A\nUS\n15/01/2014\n\n1\n1\n1\n40\n\n";
    inPanel(wvalempn, "1.2.2.2.2.", [&](WorkWindow &list) {
        addNew(list, {unlisted + unlisted});
        EXPECT_TRUE(shows(list, "200,00"));
    });
    std::string stored;
    for (const auto &row : tables.rows(VALEMPU::ivalempu, filing))
        stored += row[VALEMPU::valEmpTitI] + std::to_string(row[VALEMPU::AccNroSec]) + " " +
                  row[VALEMPU::AccVRMN].stored(0) + "/" + row[VALEMPU::ValEmpVrMN].stored(0) + "/" +
                  row[VALEMPU::ValENCVRMN].stored(0) + " at " + row[VALEMPU::TipCamImp].stored(1) + ", ";
    // The unlisted shares took 1, freed by the deletion, and 3, as 2 was still in use. Values are
    // 20, 10 and 40 by 2.5.
    EXPECT_EQ(stored, "ON0 0/50/0 at 2.5, ON1 0/0/100 at 2.5, A2 25/0/0 at 2.5, ON3 0/0/100 at 2.5, ");
}

// On the last day before shares have instruments, the form follows the first picker directly, and
// name, nominal value and currency are typed. The date must be set before the panel opens.
TEST_F(SecurityPanels, AnEarlyShareIsDescribedInWords)
{
    filing.reportDate = sharesHaveInstruments.plusDays(-1);
    inPanel(wvalempu, "1.2.2.1.", [&](WorkWindow &list) {
        addNew(list, {"\n", "Serie A\n40\nVD\n15/01/2004\n\n1\n1\n1\n10\n\n"});
        EXPECT_EQ(column(list, 4), "10,00");
    });
    EXPECT_EQ(told(), Boxes{});
}

} // namespace
