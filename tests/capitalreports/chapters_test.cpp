// The pages of chapters I and II.
#include "capitalreports/capitalreports.h"

#include "mincapital/insurer.h"
#include "report/printed.h"
#include "screen/desk.h"

namespace {

using Function = void (*)(Tables &, Output &, const Filing &);
constexpr Function chapterI[] = {ri1, ri2i1, ri2i2, ri2ii1, ri2ii2, ri2iii, pi3i, pi3ii, pi4i, pi4ii, pi4iii, ri5};

class Chapters : public AtDesk
{
protected:
    // Its texts in the order in which they are drawn, each behind a "|".
    std::string page(Function report)
    {
        Printed printed;
        report(tables, printed, filing);
        std::string texts;
        for (const Document &document : printed.documents)
            for (const Page &page : document.pages)
                for (const Page::Text &text : page.texts)
                    texts += "|" + text.text;
        return texts;
    }

    // The parts must appear in the given order, with anything between them. The search goes on
    // from the start of the last match, not from its end, so neighbouring parts may share a "|",
    // and the same part given twice would be satisfied by one place.
    void expectOn(Function report, std::initializer_list<std::string_view> parts)
    {
        const std::string texts = page(report);
        std::size_t at = 0;
        for (const std::string_view part : parts) {
            at = texts.find(part, at);
            ASSERT_NE(at, std::string::npos) << part << "\nisn't in its place in\n" << texts;
        }
    }

    // Must stand before filing, which refers to a member of it.
    Insurer insurer{tables};
    const Filing &filing = insurer.filing;
};

TEST_F(Chapters, TheMinimumCapitalIsFollowedFromTheMonthsToNetEquity)
{
    insurer.enter("3.", 2'900'000);
    // Works out the figures that the reports below print, so it runs after the entries, and again
    // after the company is changed.
    pcapmin(tables, filing);
    expectOn(pi3i,
             {"TOTALES|12.500.000,00|12.500.000,00|500.000,00|500.000,00|12.000.000,00|12.000.000,00|", "1 de 12"});
    expectOn(pi4iii, {"1 de 36", "X  =  1.000.000,00", "Y  =  700.000,00", "=  0,3000000000"});
    // 10.000.000 * 0,18 + 2.000.000 * 0,16 = 2.120.000. With X = 9.000.000 and Y = 3.000.000, A is
    // 0,6666666667, which brings this to 1.413.333,33.
    expectOn(ri2i1, {"PRIMAS|12.000.000,00", "0.18|1.800.000,00", "0.16|320.000,00", "(1)|2.120.000,00", "9.000.000,00",
                     "3.000.000,00", "A  =  (  X  -  Y  )  /  X  =|0,6666666667", "TOTAL(1)|1.413.333,33",
                     "TOTAL(1)|0,00", "TOTAL(2)|1.413.333,33"});
    // A third of 9.500.000 is 3.166.666,67; times 0,26 and times A this gives 548.888,89.
    expectOn(ri2i2, {"FINAL DEL PERIODO|2.000.000,00", "(3)|9.500.000,00", "=|3.166.666,67", "TOTAL(5)|548.888,89"});
    expectOn(ri2ii1, {"PRIMAS|3.000.000,00", "TOTAL(1)|0,00", "TOTAL(1)|270.000,00", "TOTAL(2)|270.000,00"});
    // The odd cent goes to one half only, so that 56.333,34 + 56.333,33 is again 112.666,67.
    expectOn(ri2ii2, {"SINIESTROS|1.200.000,00", "(4)|112.666,67", "TOTAL(4)|56.333,34", "TOTAL(5)|56.333,33"});
    expectOn(ri2iii, {"1.000.000,00|200.000,00|800.000,00|300.000,00|50.000,00|250.000,00", "=|6.800,00", "=|1.650,00",
                      "=|8.450,00"});
    expectOn(ri1, {"GRUPO I|1.333.333,33", "GRUPO I|1.413.333,33", "siniestros|548.888,89", "GRUPO II|1.500.000,00",
                   "GRUPO II|278.450,00", "|270.000,00", "|8.450,00", "ACTIVOS|ACREDITACION", "TOTAL|2.913.333,33",
                   "NETO|2.900.000,00", "DEFICIT|-13.333,33"});

    auto company = *tables.find(EMPRESAS::iempresa, "A", "0001");
    tables.save(company.set(EMPRESAS::emprea, "S"));
    pcapmin(tables, filing);
    expectOn(ri1, {"MINIMO DEL GRUPO I|G R U P O", "GRUPO II|CAPITAL BASICO REASEGUROS ACTIVOS|10.000.000,00"});
}

TEST_F(Chapters, OnlyTheGeneralClaimsScaleIsNotRoundedOnTheWay)
{
    auto row = Row<CAPMIN>().set(filing).set(CAPMIN::cmiciavid, "S").set(CAPMIN::cmicbas1ra, Amount(2, 2));
    add(tables, row.set(CAPMIN::cmix1, Amount(49, 2)).set(CAPMIN::cmix2, Amount(49, 2))); // 0,0364 + 0,0054
    // Both pages show 0,04 and 0,01. Here the sum is taken before rounding, 0,0418, and gives
    // 0,04; the next page adds the rounded parts and gives 0,05.
    expectOn(ri2i2, {"0.26|0,04", "0,23|0,01", "(4)|0,04"});
    expectOn(ri2ii2, {"0.26|0,04", "0,23|0,01", "(4)|0,05"});
}

TEST_F(Chapters, AMonthBeforeThePeriodIsMarkedAndNotCounted)
{
    // Months 0 and 5 are left out, as the insurer already has premiums there. Of the others, 1 to
    // 4 and 6 to 11 lie in the period and add 10 to the 3.000.000; -1 and 12 to 14 don't count.
    for (int before = -1; before <= 14; ++before)
        if (before != 0 && before != 5)
            insurer.premiums("V", before, 1);
    expectOn(pi3ii, {"Actualizadas|* 3|2014|", "|4|2014|", "|3|2015|", "TOTALES|3.000.010,00|", "11 de 12"});

    // March 2014 is only shown, so its index may be missing. April 2014 is the first month that
    // counts, and without its index the page can't be worked out.
    auto index = *tables.find(COEFICIE::icoefici, 2014, 3, 4);
    tables.remove(index);
    EXPECT_NO_THROW(page(pi3ii));
    index = *tables.find(COEFICIE::icoefici, 2014, 4, 4);
    tables.remove(index);
    EXPECT_THROW(page(pi3ii), MissingInput);
}

TEST_F(Chapters, WithoutDataABoxTakesThePlaceOfThePage)
{
    // Each report must notice the lack by itself, draw nothing and name its own page in the box.
    clear<SOLVSIN1>(tables);
    for (const Function report : {ri1, ri2ii2, ri2iii, pi4iii})
        EXPECT_EQ(page(report), "");
    const std::string none = "No hay datos para generar el Cuadro ";
    EXPECT_EQ(told(), (Boxes{none + "I.1", none + "I.2.ii.2", none + "I.2.iii", none + "I.4.iii"}));
}

TEST_F(Chapters, AGeneralInsurerGetsZerosForLifeAndNoneOfItsMonths)
{
    insurer.authorise({1});
    pcapmin(tables, filing);
    // One Printed for all reports, so that lastPage tells where the whole chapter ends.
    Printed printed;
    for (const Function report : chapterI)
        report(tables, printed, filing);
    EXPECT_EQ(printed.lastPage, 9);
    EXPECT_EQ(told(), Boxes());
    expectOn(ri2iii, {"0,00|0,00|0,00|0,00|0,00|0,00", "(8) =|0,00"});
}

TEST_F(Chapters, NetEquityListsTheLinesOfDeductionsOnly)
{
    insurer.enter("3.", 1000);
    // Entered in reverse, to show that the place decides the order and not the code. Both items
    // get a line of 30, but only that of DU is listed and deducted: 1.000 - 30 = 970.
    for (const auto &[code, place] : {std::pair("DU", 2), std::pair("PC", 1)}) {
        auto item = Row<PATNETO>().set(filing).set(PATNETO::PaNCod, code);
        add(tables, item.set(PATNETO::PaNSec, place).set(PATNETO::PaNDes, code));
        auto line = Row<PATNETO1>().set(filing).set(PATNETO1::PaNCod, code);
        add(tables, line.set(PATNETO1::PNDSec, 1).set(PATNETO1::PNDDes, "uno").set(PATNETO1::PNDImp, 30));
    }
    expectOn(ri5, {"|PC|1.000,00|DU|30,00|uno|30,00|Patrimonio Neto|970,00"});
}

TEST_F(Chapters, ReservesAreGrossCededAndNet)
{
    // What reinsurers bear is entered as a negative amount and printed as a positive one. The
    // amounts differ in size, so that a wrong account shows in the digits of a sum.
    const std::pair<const char *, int> amounts[] = {
        {"2.2.4.1.", 7},          {"2.2.5.3.1.", 1},         {"2.2.5.1.1.1.", 20},   {"2.2.5.2.1.1.", 300},
        {"2.2.5.4.1.1.", 4000},   {"2.2.5.1.2.1.", -2},      {"2.2.5.2.2.1.", -30},  {"2.2.5.4.2.1.", -400},
        {"2.2.6.3.8.", 5},        {"2.2.6.1.1.8.", 60},      {"2.2.6.1.2.8.", -6},   {"2.2.10.1.1.1.", 50},
        {"2.2.10.1.2.2.1.", 900}, {"2.2.10.1.2.2.2.", -300}, {"2.2.10.1.3.3.1.", 8}, {"2.2.10.1.4.1.", 20},
        {"2.2.10.1.5.2.", -1},
    };
    for (const auto &[account, amount] : amounts)
        insurer.enter(account, amount);
    expectOn(rii1ii, {"VIDA|200.007,00|50.000,00|150.007,00"});
    // Gross is 1 + 20 + 300 + 4.000 = 4.321, ceded 2 + 30 + 400 = 432, net 3.889.
    expectOn(pii1iiir, {"SEGURO DIRECTO", "Incendio|1,00|20,00|300,00|4.000,00|4.321,00|432,00|3.889,00", "404.321,00",
                        "REASEGURO ACTIVO", "VIDA|5,00|60,00|65,00|6,00|59,00"});
    // The total of 978 is 50 + 900 + 8 + 20; less the ceded 300 + 1 it leaves 677.
    expectOn(rii2,
             {"50,00|0,00|0,00|50,00", "NETO|0,00|600,00|0,00|600,00", "|TOTAL|20,00|A CARGO REASEG.|0,00|NETO|20,00",
              "TOTALES|TOTAL|50,00|900,00|8,00|978,00|A CARGO REASEG.|0,00|300,00|0,00|301,00|"
              "NETO|50,00|600,00|8,00|677,00"});
}

} // namespace
