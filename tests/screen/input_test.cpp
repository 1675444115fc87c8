// What inputs make of what is typed and pasted.
#include "screen/input.h"

#include "screen/calculator.h"
#include "screen/user.h"
#include "workfolder.h"

#include <QClipboard>
#include <QVBoxLayout>
#include <QWheelEvent>

namespace {

// Types and pastes into entries the way a keyboard or clipboard would, and checks the value they
// give or the words with which they refuse it. The first two tests run tables of cases through
// fresh entries, with outcome folding value and refusal into one string. The others share a
// fixture that puts a figure and a drop-down into an active window, set to 500.00 and VD before
// the test begins. Finding one of those two again at the end therefore means that the input in
// between left it alone.
struct Case
{
    Mask mask;
    const char *given;
    const char *taken; // the value, or why there is none
};

// A problem hides the value, so a case that expects a value also requires that nothing was
// refused.
std::string outcome(const Entry &entry)
{
    return toText(entry.problem().isEmpty() ? entry.value() : entry.problem());
}

TEST(Input, WhatIsTypedIsTakenWholeOrRefused)
{
    // The comma starts the decimals and the point groups thousands: "1.234,5" is 1234.50, but
    // "1.5" is refused rather than read as one and a half. "40.125" is refused although its point
    // stands where one of thousands could, while the comma in "1.420,5" lets it pass. Two-digit
    // years turn at 40: "39" gives 2039 and "40" gives 1940. Figures and dates that are too long
    // are refused whole, whereas the code "usd" is cut to its two letters.
    const Case cases[] = {
        {Mask::number(15, 2), "1.234,5", "1234.50"},
        {Mask::number(15, 2), "-12abc", "El número no es válido"},
        {Mask::number(15, 2), "(500)", "El número no es válido"},
        {Mask::number(15, 2), "100+200", "El número no es válido"},
        {Mask::number(15, 2), "0.125", "El número no es válido"},
        {Mask::number(12, 5), "40.125", "El número no es válido"},
        {Mask::number(12, 5), "1.420,5", "1420.50000"},
        {Mask::number(2), "0000123", "El número no cabe en el campo"},
        {Mask::number(15, 2), "9999999999999999999999999999999999999", "El número no es válido"}, // a stuck key
        {Mask::number(15, 2), "1.5", "El número no es válido"},
        {Mask::number(15, 2), "1,234", "El número admite 2 decimales"},
        {Mask::number(15, 2), "30,000", "El número admite 2 decimales"}, // thirty thousand, as some write it
        {Mask::number(4), "1,5", "El número no admite decimales"},
        {Mask::number(4), "12345", "El número no cabe en el campo"},
        {Mask::day(), "311239", "20391231"},
        {Mask::day(), "1-2-40", "19400201"},
        {Mask::day(), "31/03/20155", "La fecha no es válida"},
        {Mask::day(), "29/02/2015", "La fecha no es válida"},
        {Mask::text(2, true), "usd", "US"},
    };
    for (const Case &test : cases) {
        Entry entry(test.mask);
        // Selects whatever a new entry shows, so that the keys replace it instead of joining it.
        entry.selectAll();
        QTest::keyClicks(&entry, test.given);
        EXPECT_EQ(outcome(entry), test.taken) << test.given;
    }
}

TEST(Input, WhatIsPastedNeverTurnsIntoAnotherNumber)
{
    // A line break at the end of a figure is dropped, but one inside it refuses the paste:
    // "12\n34" must not become 1234. The blanks before "12345" change nothing either, as five
    // digits are refused in a field of four instead of being cut to fewer. In a text, an inner
    // line break becomes a blank.
    const Case cases[] = {
        {Mask::number(15, 2), "1.234,50\r\n", "1234.50"}, // a cell of a spreadsheet
        {Mask::number(15, 2), "12\n34", "El número no es válido"},
        {Mask::number(15, 2), "1E5", "El número no es válido"},
        {Mask::number(4), "      12345", "El número no cabe en el campo"},
        {Mask::day(), "31/03/20155", "La fecha no es válida"},
        {Mask::text(20), "Calle 1\nPiso 2\n", "Calle 1 Piso 2"},
        {Mask::text(20, true), "año", "AÑO"},
        {Mask::text(20), "Łódź", "El texto contiene caracteres que no se pueden guardar"},
    };
    for (const Case &test : cases) {
        Entry entry(test.mask);
        entry.selectAll();
        QApplication::clipboard()->setText(test.given);
        entry.paste();
        EXPECT_EQ(outcome(entry), test.taken) << test.given;
    }
}

// A figure and a drop-down in a window.
class Inputs : public testing::Test
{
protected:
    Inputs()
    {
        auto *body = new QVBoxLayout;
        for (QWidget *input : {figure.widget(), choice.widget()})
            body->addWidget(input);
        // The cast relies on the window having a QVBoxLayout. The body goes in front of what the
        // window already holds.
        static_cast<QVBoxLayout *>(window.layout())->insertLayout(0, body);
        window.show();
        // Keyboard focus needs an active window, so without this the tests that set the focus
        // would type into nothing.
        QApplication::setActiveWindow(&window);
        figure.setValue("500.00");
        choice.setValue("VD");
        QApplication::processEvents();
    }

    void click()
    {
        QTest::mouseClick(&figure, Qt::LeftButton, {}, QPoint(figure.width() / 2, figure.height() / 2));
        QApplication::processEvents();
    }
    std::string chosen() { return toText(choice.value()); }

    // The order of these members matters. They are destroyed from the last to the first, so the
    // inputs leave their parent before it goes; a window destroyed first would try to delete them
    // as its children.
    const WorkFolder folder;
    Window window{Window::Kind::Panel, folder, nullptr};
    Entry figure{Mask::number(15, 2), &window};
    Choice choice{
        {.choices =
             {{"VD", "Peso"}, {"BR", "Real Brasileño"}, {"US", "Dólar"}, {"EU", "Dinar"}, {"UI", "Unidad Indexada"}}},
        &window};
};

TEST_F(Inputs, TheFirstClickLeavesAllSelectedAndTheNextOnePlacesTheCursor)
{
    choice.setFocus();
    figure.setFocus(Qt::TabFocusReason);
    click();
    // With all still selected after the click, "12" replaces 500.00. A cursor placed in the middle
    // would have put the digits among the old ones.
    User::type("12");
    EXPECT_EQ(toText(figure.value()), "12.00");
    choice.setFocus();
    click();
    click();
    EXPECT_FALSE(figure.hasSelectedText());
}

TEST_F(Inputs, AFigureThatWasRefusedIsOnlyZeroWhenZeroIsTyped)
{
    figure.setFocus(Qt::TabFocusReason);
    User::type("12x");
    EXPECT_TRUE(figure.refusal());
    figure.selectWhole();
    for (int presses = 0; presses < 3; ++presses) // one more than needed
        QTest::keyClick(&figure, Qt::Key_Delete);
    // Emptying the refused text brings back the last good value, 500.00, and not zero.
    EXPECT_EQ(toText(figure.value()), "500.00");
    User::type("0");
    EXPECT_EQ(toText(figure.value()), "0.00");
}

TEST_F(Inputs, TheWheelChangesNothingThatIsClosed)
{
    const QPointF at(5, 5);
    // One notch downwards, which can move a plain QComboBox to its next entry, here from VD to BR.
    QWheelEvent turn(at, choice.mapToGlobal(at), {}, {0, -120}, Qt::NoButton, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(&choice, &turn);
    EXPECT_EQ(chosen(), "VD");
}

TEST_F(Inputs, TypedLettersFindTheEntryThatBeginsWithThem)
{
    choice.setFocus();
    // One letter repeated walks through the names that begin with it, and starts over after the
    // last: from VD, "d" reaches Dólar, "dd" Dinar and "ddd" Dólar again. Different letters are
    // read together as the beginning of a name, blanks included, without regard to capitals or
    // accents.
    const std::pair<const char *, const char *> cases[] = {{"dolar", "US"}, {"DÓL", "US"}, {"d", "US"},
                                                           {"dd", "EU"},    {"ddd", "US"}, {"real b", "BR"}};
    for (const auto &[typed, found] : cases) {
        choice.setValue("VD");
        for (const QChar letter : QString(typed)) // as it comes from one key or from two
            if (letter.unicode() < 128) {
                QTest::keyClicks(&choice, letter);
            } else {
                QInputMethodEvent accented;
                accented.setCommitString(letter);
                QApplication::sendEvent(&choice, &accented);
            }
        EXPECT_EQ(chosen(), found) << typed;
        EXPECT_FALSE(choice.refusal());
    }
}

TEST_F(Inputs, WhatNoEntryBeginsWithIsSaidAndTheChoiceStays)
{
    choice.setFocus();
    QTest::keyClicks(&choice, "us"); // whose first letter finds another one
    // "u" alone reaches Unidad Indexada, but no name begins with "us", so the choice returns to
    // VD. That US is the code of an entry does not help, since the names are searched.
    EXPECT_EQ(chosen(), "VD");
    EXPECT_TRUE(window.said().startsWith("Ninguna opción empieza con \"us\""));
    // Tab may not leave the choice while its letters are refused. Delete forgets them and clears
    // the message, so that "un" starts a new search.
    User::type("\t");
    EXPECT_TRUE(choice.hasFocus());
    QTest::keyClick(&choice, Qt::Key_Delete);
    EXPECT_EQ(window.said(), "");
    QTest::keyClicks(&choice, "un");
    EXPECT_EQ(chosen(), "UI");
}

TEST_F(Inputs, AFigureTypedOnAMarkIsRefused)
{
    Mark mark(&window);
    mark.show();
    mark.setFocus();
    QTest::keyClicks(&mark, "s");
    EXPECT_EQ(toText(mark.value()), "S");
    QTest::keyClicks(&mark, "1,25");
    User::type("\t");
    EXPECT_TRUE(mark.hasFocus());
    EXPECT_TRUE(mark.refusal());
    EXPECT_TRUE(window.said().startsWith("Es una marca"));
    // The blank turns the mark over from the S it kept through the refused figure, and ends the
    // refusal.
    QTest::keyClicks(&mark, " ");
    EXPECT_EQ(toText(mark.value()), "N");
    EXPECT_FALSE(mark.refusal());
}

TEST_F(Inputs, TheCalculatorTypesItsResult)
{
    const std::pair<const char *, const char *> cases[] = {
        {"+1,5\n", "501.50"},    // it begins with the value
        {"2*3+4\n", "10.00"},    // from the left to the right
        {"100/3*3\n", "100.00"}, // exactly
        {"2/3\n", "0.67"},       // rounded as it is taken
        {"7/0\n\x1b", "500.00"}, // refused
        {"1.5\n\x1b", "500.00"}, // no figure
        {"12\x1b", "500.00"},    // left
        {"99999999999*99999999999\n", "El número no cabe en el campo"},
    };
    for (const auto &[keys, result] : cases) {
        figure.setValue("500.00");
        figure.setFocus(Qt::TabFocusReason);
        figure.hold("El número no es válido");
        openCalculator(figure);
        for (const QChar key : QString(keys))
            if (QWidget *calculator = QApplication::activePopupWidget())
                key == '\n'     ? QTest::keyClick(calculator, Qt::Key_Return)
                : key == '\x1b' ? QTest::keyClick(calculator, Qt::Key_Escape)
                                : QTest::keyClicks(calculator, key);
        EXPECT_EQ(QApplication::activePopupWidget(), nullptr) << keys;
        EXPECT_EQ(outcome(figure), result) << keys;
        // Taking a result clears the message held above, while leaving with Esc lets it stand.
        EXPECT_EQ(window.said().isEmpty(), !QString(keys).endsWith('\x1b')) << keys; // what was said of another figure
    }
}

} // namespace
