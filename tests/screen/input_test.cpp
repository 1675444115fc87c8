// What inputs make of what is typed and pasted.
#include "screen/input.h"

#include <QApplication>
#include <QClipboard>
#include <QTest>
#include <gtest/gtest.h>

namespace {

struct Case
{
    Mask mask;
    const char *given;
    const char *taken; // the value, or why there is none
};

std::string outcome(const Entry &entry)
{
    return toText(entry.problem().isEmpty() ? entry.value() : entry.problem());
}

TEST(Input, WhatIsTypedIsTakenWholeOrRefused)
{
    const Case cases[] = {
        {Mask::number(15, 2), "1.234,5", "1234.50"},
        {Mask::number(15, 2), "-12abc", "El número no es válido"},
        {Mask::number(15, 2), "(500)", "El número no es válido"},
        {Mask::number(15, 2), "100+200", "El número no es válido"},
        {Mask::number(15, 2), "0.125", "El número no es válido"},
        {Mask::number(12, 5), "40.125", "El número no es válido"},
        {Mask::number(12, 5), "1.420,5", "1420.50000"},
        {Mask::number(2), "0000123", "El número no cabe en el campo"},
        {Mask::number(15, 2), "1.5", "El número no es válido"},
        {Mask::number(15, 2), "1,234", "El número admite 2 decimales"},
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
        entry.selectAll();
        QTest::keyClicks(&entry, test.given);
        EXPECT_EQ(outcome(entry), test.taken) << test.given;
    }
}

TEST(Input, WhatIsPastedNeverTurnsIntoAnotherNumber)
{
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

} // namespace
