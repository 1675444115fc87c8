// What inputs make of what is typed and pasted.
#include "screen/input.h"

#include <QApplication>
#include <QClipboard>
#include <QTest>
#include <gtest/gtest.h>

namespace {

struct Case
{
    Picture picture;
    const char *given;
    const char *taken; // the value, or why there is none
};

std::string outcome(const Entry &entry)
{
    return toText(entry.problem().isEmpty() ? entry.value() : entry.problem());
}

TEST(Input, KeysThatCantBelongToTheValueDoNothing)
{
    const Case cases[] = {
        {Picture::number(15, 2), "1.234,5", "1234.50"},
        {Picture::number(15, 2), "-12abc", "-12.00"},
        {Picture::number(15, 2), "1.5", "El número no es válido"},
        {Picture::number(15, 2), "1,234", "El número admite 2 decimales"},
        {Picture::number(4), "1,5", "El número no admite decimales"},
        {Picture::number(4), "12345", "El número no cabe en el campo"},
        {Picture::day(), "311239", "20391231"},
        {Picture::day(), "1-2-40", "19400201"},
        {Picture::day(), "31/03/20155", "20150331"},
        {Picture::day(), "29/02/2015", "La fecha no es válida"},
        {Picture::text(2, true), "usd", "US"},
    };
    for (const Case &test : cases) {
        Entry entry(test.picture);
        entry.selectAll();
        QTest::keyClicks(&entry, test.given);
        EXPECT_EQ(outcome(entry), test.taken) << test.given;
    }
}

TEST(Input, WhatIsPastedNeverTurnsIntoAnotherNumber)
{
    const Case cases[] = {
        {Picture::number(15, 2), "1.234,50\r\n", "1234.50"}, // a cell of a spreadsheet
        {Picture::number(15, 2), "12\n34", "El número no es válido"},
        {Picture::number(15, 2), "1E5", "El número no es válido"},
        {Picture::number(4), "      12345", "El número no cabe en el campo"},
        {Picture::day(), "31/03/20155", "La fecha no es válida"},
        {Picture::text(20), "Calle 1\nPiso 2\n", "Calle 1 Piso 2"},
        {Picture::text(20, true), "año", "AÑO"},
        {Picture::text(20), "Łódź", "El texto contiene caracteres que no se pueden guardar"},
    };
    for (const Case &test : cases) {
        Entry entry(test.picture);
        entry.selectAll();
        QApplication::clipboard()->setText(test.given);
        entry.paste();
        EXPECT_EQ(outcome(entry), test.taken) << test.given;
    }
}

} // namespace
