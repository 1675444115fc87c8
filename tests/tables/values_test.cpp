// Figures, days and texts: how they are typed, rounded, stored and shown.
#include "tables/row.h"
#include "tables/text.h"

#include <gtest/gtest.h>

namespace {

// Takes the point as decimal mark, unlike Decimal::typed. A text that isn't a figure makes value()
// throw.
Decimal figure(const char *text)
{
    return Decimal::parse(text).value();
}

TEST(Texts, ACharacterIsReplacedWhereverItStands)
{
    // Trailing spaces are dropped, the leading one stays.
    EXPECT_EQ(psustitu(" 31/12/09  ", '/', "-"), " 31-12-09");
    EXPECT_EQ(psustitu("S.A.", '.', ""), "SA");
    EXPECT_EQ(psustitu("Ñandú ñ", U'Ñ', "N"), "Nandú ñ");
}

TEST(Figures, AreTypedWithACommaAndNeverGuessed)
{
    // A point may only separate thousands: "1.000" is one thousand, while "1.5" and "0.125" are
    // refused rather than read as decimals. An empty text is zero.
    const std::pair<const char *, const char *> cases[] = {
        {"1.234,56", "1234.56"},
        {"1234,5", "1234.50"},
        {"-0,01", "-0.01"},
        {",5", "0.50"},
        {"", "0.00"},
        {" 12 ", "12.00"},
        {"1.5", "refused"},
        {"1234.567", "refused"},
        {"1,2,3", "refused"},
        {"1,234.5", "refused"},
        {"12a", "refused"},
        {"--1", "refused"},
        {"1 2", "refused"},
        {"1e3", "refused"},
        {"1.000", "1000.00"},
        {"0.125", "refused"},
    };
    for (const auto &[typed, stored] : cases) {
        const auto value = Decimal::typed(typed);
        EXPECT_EQ(value ? value->stored(2) : "refused", stored) << typed;
    }
}

TEST(Figures, RoundHalvesAwayFromZero)
{
    // A negative figure that rounds to zero loses its sign, and 999999.995 carries through every
    // digit into a new group.
    const std::pair<const char *, const char *> cases[] = {
        {"2.675", "2,68"},
        {"-2.675", "-2,68"},
        {"0.004999", "0,00"},
        {"-0.004", "0,00"},
        {"999999.995", "1.000.000,00"},
    };
    for (const auto &[exact, shown] : cases) {
        EXPECT_EQ(figure(exact).shown(2), shown);
        EXPECT_EQ(Fraction(figure(exact)).rounded(2).shown(2), shown);
    }
}

TEST(Figures, QuotientsStayExactUntilTheyAreRounded)
{
    const Amount large = figure("999999999999.99");
    // A third rounded to some number of decimals, then multiplied by a figure this large, would
    // miss the last cents.
    EXPECT_EQ((Decimal(1) / Decimal(3) * large * 3).rounded(2), large);
    // Dividing by zero gives zero and doesn't throw.
    EXPECT_EQ((large / Decimal(0)).rounded(2), 0);
    EXPECT_THROW(large * large * large * large, std::overflow_error);
}

TEST(Figures, ThatDontFitTheirFieldAreRefusedNotCut)
{
    // 999999999999.995 would round up to 1000000000000.00, one digit too many. The longest that
    // fit, with or without sign, have 15 characters.
    const std::pair<const char *, bool> cases[] = {
        {"999999999999.99", true}, {"999999999999.995", false}, {"1000000000000", false},
        {"-99999999999.99", true}, {"-100000000000", false}, // the sign takes a place
    };
    for (const auto &[text, fits] : cases) {
        // The 7 is there first to show that a refused set leaves the old value alone.
        auto row = Row<BALANCE>().set(BALANCE::impperact, 7);
        try {
            row.set(BALANCE::impperact, figure(text));
        } catch (const DoesNotFit &) {
        }
        EXPECT_EQ(row[BALANCE::impperact], fits ? figure(text) : 7) << text;
    }
}

TEST(Days, AreTypedDayFirstAndMustExist)
{
    // Two-digit years turn at 40: 39 is 2039, 40 is 1940. Years of one or three digits are
    // refused, and an empty mask is an empty date, not a mistake.
    const std::pair<const char *, const char *> cases[] = {
        {"1/2/39", "01/02/2039"},  {"1/2/40", "01/02/1940"}, {"29/02/2000", "29/02/2000"}, {"29/02/1900", "refused"},
        {"31/02/2015", "refused"}, {"1/13/2015", "refused"}, {"1/2/", "refused"},          {"a/2/2015", "refused"},
        {"  /  /    ", ""},        {"31/12/201", "refused"}, {"31/12/1", "refused"},
    };
    for (const auto &[typed, shown] : cases) {
        const auto date = Date::typed(typed);
        EXPECT_EQ(date ? date->shown() : "refused", shown) << typed;
    }
}

TEST(Days, AMonthLaterIsTheLastOfAShorterMonth)
{
    EXPECT_EQ(Date(31, 1, 2016).plusMonths(1), Date(29, 2, 2016));
    EXPECT_EQ(Date(31, 3, 2015).plusMonths(-4), Date(30, 11, 2014));
    // The span contains 29 February 2016, hence 366.
    EXPECT_EQ(Date(1, 3, 2016).daysSince(Date(1, 3, 2015)), 366);
}

TEST(Texts, KeepEveryCharacterThatAFileCanHold)
{
    for (int code = 33; code < 256; ++code) {
        const std::string byte(1, char(code));
        EXPECT_EQ(textForFile(textFromFile(byte)), byte) << code;
    }
    // A character without a one-byte form and a broken UTF-8 sequence each become one question
    // mark.
    EXPECT_EQ(textForFile("a\u4E2Db\xC3"), "a?b?");
    EXPECT_EQ(capitals("año, límite"), "AÑO, LÍMITE");
    // The accent may also be a separate combining mark after its letter; it goes too, while º
    // stays.
    EXPECT_EQ(searchable("Año 2º, LI\u0301mite, pingüino"), "ANO 2º, LIMITE, PINGUINO");
}

} // namespace
