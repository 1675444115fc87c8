// What the financial statements print for a filing.
#include "analyticbalance/analyticbalance.h"
#include "example/example.h"
#include "report/printed.h"
#include "setup/setup.h"
#include "statements/sample.h"
#include "statements/statements.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {

// Keeps one filing and one recording printer for a test. Each print uses sample.filing as it
// stands at that moment, so a test changes the date or the company and prints again. output.line()
// gives the cells of the line that begins with a text, joined by "|", and takes a page counted
// from 0.
class Statements : public testing::Test
{
protected:
    Sample sample;
    Printed output;

    template <class Report> void print(Report report) { report(sample.tables, output, sample.filing); }
};

// Amounts come from each account's own row: "1.1." prints its -4,500 although the accounts below
// it hold other figures. The test also covers padded notes, two versions of an account and lines
// made of two accounts.
TEST_F(Statements, AssetsShowEachAccountAsStored)
{
    sample.balance("1.1.", "-4500", "9");
    sample.balance("1.1.1.", "1234567.89", "  4 ");
    sample.balance("1.1.2.", "5");
    // Both versions are stored, and the later one must win: 20 is printed, without the note of the
    // earlier one.
    sample.balance("1.3.8.", "10", "2", Date(1, 1, 2010));
    sample.balance("1.3.8.", "20", "", Date(1, 7, 2011));
    sample.balance("1.2.1.1.", "77");
    // Two accounts on one line: 1000 + 250.50 = 1250.50, with their notes side by side.
    sample.balance("21.1.1.", "1000", "3");
    sample.balance("21.2.1.", "250.50", "5");
    // Page numbers go on from an earlier report, so the single page printed next is number 8.
    output.lastPage = 7;
    print(ractivov);
    EXPECT_EQ(output.line("Empresa:"), "Empresa:|Aseguradora Nacional de Valdoria");
    EXPECT_EQ(output.line("ESTADO DE SIT"), "ESTADO DE SITUACION PATRIMONIAL AL:|31/03/2015");
    EXPECT_EQ(output.line("DISPONIBLIDADES"), "DISPONIBLIDADES|(9)|-4.500,00");
    EXPECT_EQ(output.line("Caja"), "Caja|(4)|1.234.567,89");
    EXPECT_EQ(output.line("Bancos"), "");
    EXPECT_EQ(output.line("Créditos con emisores"), "Créditos con emisores de tarjetas de crédito|(2)|20,00");
    EXPECT_EQ(output.line("Valores Públicos"), "Valores Públicos emitidos por el Estado Valdoriano|0,00");
    EXPECT_EQ(output.line("CUENTAS DE ORDEN"), "CUENTAS DE ORDEN Y CONTINGENCIA|(3)(5)|1.250,50");
    EXPECT_EQ(output.lastPage, 8);

    // The same rows in the other layout: "1.1.2." has a line here and none in ractivov, while the
    // line of "1.3.8." is missing here.
    print(ractivo);
    EXPECT_EQ(output.line("Bancos Cuenta"), "Bancos Cuenta Corriente|5,00");
    EXPECT_EQ(output.line("Créditos con emisores"), "");
    EXPECT_EQ(output.documents.back().name, "Activo");

    sample.filing.company = "9999";
    print(ractivov);
    EXPECT_EQ(output.lastPage, 9);
}

// Or its heading wouldn't be the sum of the lines below it.
TEST_F(Statements, EveryAssetThatCanBeTypedHasItsLine)
{
    // Each layout is tried with a date of its own, on either side of the quarter's end that
    // separates them.
    for (const auto &[date, report] : {std::pair(Date(30, 6, 2011), &ractivo), {Date(30, 9, 2011), &ractivov}}) {
        sample.filing.reportDate = date;
        piniciar(sample.tables, sample.filing);
        pverctas(sample.tables, sample.filing);
        AmountsByCode typed; // each account of the third level an amount of its own
        // The place of a line serves as its amount, so no two accounts share a figure and a
        // missing line can't hide behind another.
        for (const BalanceLine &line : shownLines(sample.tables, sample.filing))
            if (line.account.code.starts_with("1.") && line.rank == 3)
                typed.emplace_back(line.account.code, line.place);
        pactporc(sample.tables, sample.filing, typed);
        print(report);
        for (const auto &[code, amount] : typed) {
            // Looks for the figure as printed with two decimals, anywhere on the first page.
            const auto isIt = [figure = amount.shown(2)](const Page::Text &text) { return text.text == figure; };
            EXPECT_TRUE(std::ranges::any_of(output.documents.back().pages[0].texts, isIt)) << code;
        }
    }
}

TEST_F(Statements, RulesCloseTheGroupsOfAmounts)
{
    // The labels of the lines on the last page that have a rule right above their amounts.
    const auto ruled = [&] {
        // In page units: a text starting left of 300 is a label, and a rule within 30 above its
        // baseline belongs to its line.
        constexpr int labels = 300, lineHeight = 30;
        const Page &page = output.documents.back().pages[0];
        std::string found;
        for (const Page::Text &text : page.texts) {
            const auto above = [&](const Page::Rule &rule) {
                // The rule must be horizontal and reach into the amounts. Heights grow downwards,
                // so a smaller y1 lies above the text.
                return rule.x1 > labels && rule.y1 == rule.y2 && rule.y1 < text.baseline &&
                       rule.y1 > text.baseline - lineHeight;
            };
            if (text.left < labels && std::ranges::any_of(page.rules, above))
                found += text.text + '|';
        }
        return found;
    };
    print(ractivov);
    EXPECT_EQ(ruled(), "DISPONIBLIDADES|INVERSIONES EN ACTIVOS FINANCIEROS|CREDITOS DE SEGUROS|OTROS CREDITOS|"
                       "RECUPEROS Y SALVATAJES|INVERSIONES INMOBILIARIAS|BIENES DE USO|INTANGIBLES|"
                       "CUENTAS DE ORDEN Y CONTINGENCIA|");
    print(rpasivov);
    EXPECT_EQ(ruled(), "DEUDAS POR SEGUROS|RESERVAS TECNICAS|DEUDAS FINANCIERAS|DEUDAS DIVERSAS|CAPITAL|"
                       "APORTES A CAPITALIZAR AJUSTADOS POR INFLACIÓN|AJUSTES AL PATRIMONIO|RESERVAS|"
                       "RESULTADOS ACUMULADOS AJUSTADOS POR INFLACION|RESULTADO DEL EJERCICIO AJUSTADO POR INFLACION|"
                       "CUENTAS DE ORDEN Y CONTINGENCIA|");
    // The results have just two such lines, so the rules don't follow the groups as in the other
    // two statements.
    print(restadod);
    EXPECT_EQ(ruled(), "RESULTADO ANTES DE TEVU|RESULTADO NETO|");
}

// An amount counts if the chart has that version of the account and it hasn't ended before the
// report date. The test sets an account on each side of that limit and then checks the lines that
// add several accounts.
TEST_F(Statements, LiabilitiesCountAccountsInForceAndAddUpEquity)
{
    auto ended = Row<PLANCTA>().set(PLANCTA::basctacod, "2.1.2.").set(PLANCTA::basctafecd, Date(1, 1, 1990));
    // Ended the day before the report date, so the 99 must not be printed.
    ended.set(PLANCTA::basctafech, Date(30, 3, 2015));
    ASSERT_EQ(sample.tables.insert(ended), Outcome::Done);
    sample.balance("2.1.2.", "99", "", Date(1, 1, 1990));
    sample.balance("2.1.2.", "98", "", Date(1, 1, 1991)); // unknown to the chart
    // The same row is reused for another account, which ends on the report date itself. That day
    // still counts, and the 97 is printed.
    ended.set(PLANCTA::basctacod, "2.1.4.").set(PLANCTA::basctafech, sample.filing.reportDate);
    ASSERT_EQ(sample.tables.insert(ended), Outcome::Done);
    sample.balance("2.1.4.", "97", "", Date(1, 1, 1990));
    sample.balance("2.1.1.", "100", "5");
    sample.balance("2.1.10.1.", "20", "6");
    sample.balance("2.1.10.2.", "1", "8");
    sample.balance("2.1.3.", "2", "7");
    sample.balance("2.", "1000", "1");
    sample.balance("3.", "500.01");
    print(rpasivov);
    // 100 of "2.1.1." and 20 of "2.1.10.1.".
    EXPECT_EQ(output.line("Deudas con asegurados"), "Deudas con asegurados|(5)(6)|120,00");
    // 1 + 2, with the notes in the order in which the report adds the accounts, not in numeric
    // order.
    EXPECT_EQ(output.line("Deudas por reaseguros"), "Deudas por reaseguros pasivos|(8)(7)|3,00");
    EXPECT_EQ(output.line("Cuenta Corriente - Coas"), "Cuenta Corriente - Coaseguros otorgados|0,00");
    EXPECT_EQ(output.line("Deudas con intermediarios"), "Deudas con intermediarios|97,00");
    // The stored totals of "2." and "3." are added: 1000 + 500.01.
    EXPECT_EQ(output.line("TOTAL DEL PASIVO + "), "TOTAL DEL PASIVO + PATRIMONIO|1.500,01");
    EXPECT_EQ(output.line("AJUSTES AL"), "AJUSTES AL PATRIMONIO|0,00");
    print(rpasivo);
    EXPECT_EQ(output.line("AJUSTES AL"), "");

    sample.filing.company = "9999";
    print(rpasivo);
    // Without the company's row the heading is printed, but its date stays blank.
    EXPECT_EQ(output.line("ESTADO DE SIT"), "ESTADO DE SITUACION PATRIMONIAL AL:");
}

TEST_F(Statements, ResultsChangeTheirReserveAccountsInSeptember2003)
{
    // Enters the same amounts for whatever filing is set at the time, so both dates can be
    // compared on equal data.
    auto fill = [&] {
        sample.balance("4.1.1.1.5.", "10", "1");
        sample.balance("4.1.1.1.6.", "3");
        sample.balance("4.1.1.1.8.", "200", "2");
        sample.balance("4.1.1.1.11.", "7", "4");
        sample.balance("4.1.2.1.1.", "1", "3");
        sample.balance("4.1.2.2.1.", "2", "7");
        sample.balance("4.1.3.1.1.", "40", "1");
        sample.balance("4.1.3.1.7.", "-15", "1");
        sample.balance("4.1.3.1.4.", "5", "8");
        sample.balance("4.1.3.2.4.", "6", "9");
        sample.balance("4.1.", "50");
        sample.balance("4.4.", "11");
        sample.balance("4.6.", "0.50");
    };
    sample.filing.reportDate = Date(29, 9, 2003);
    fill();
    print(restadod);
    // Up to 29/9/2003 the line adds the accounts ending in 5 and 6: 10 + 3.
    EXPECT_EQ(output.line("Variación reserva de"), "Variación reserva de riesgos en curso y rva. matemática|13,00");

    sample.filing.reportDate = Date(30, 9, 2003);
    fill();
    print(restadod);
    // From the next day it adds those ending in 8 and 11 instead: 200 + 7, now with notes.
    EXPECT_EQ(output.line("Variación reserva de"),
              "Variación reserva de riesgos en curso y rva. matemática|(2)(4)|207,00");
    EXPECT_EQ(output.line("ESTADO DE RES"), "ESTADO DE RESULTADOS - PERIODO  |1/1/2003-30/09/2003");
    EXPECT_EQ(output.line("Primas emitidas"), "Primas emitidas netas de anulacs.");
    EXPECT_EQ(output.line("Siniestros"), "Siniestros|(3)(7)|3,00");
    // 40 - 15: an amount is added with the sign it is stored with. The notes "1" of these accounts
    // don't appear.
    EXPECT_EQ(output.line("(-) Gastos de adquisición"), "(-) Gastos de adquisición netos|25,00");
    // 5 + 6 = 11, but just the note of the second account is printed.
    EXPECT_EQ(output.line("Retribuciones"), "Retribuciones y cargas sociales|(9)|11,00");
    // 50 + 0.50; the 11 of "4.4." isn't part of it.
    EXPECT_EQ(output.line("RESULTADO ANTES"), "RESULTADO ANTES DE TEVU|50,50");
}

// The rows of code 38 close a page, so what has a higher code is printed on the next one under a
// repeated heading. Rows are entered out of order to show that the code decides their place.
TEST_F(Statements, ChangesInEquityEndAPageWithTheFinalBalances)
{
    print(revpatne);
    EXPECT_EQ(output.line("No se dispone"), "No se dispone de información");
    for (const int code : {38, 41, 2, 99})
        sample.tables.insert(Row<EVPNIMP>()
                                 .set(sample.filing)
                                 .set(EVPNIMP::evpncod, code)
                                 .set(EVPNIMP::evpnimp1, code)
                                 .set(EVPNIMP::evpnimp5, 1));
    print(revpatne);
    EXPECT_EQ(output.documents.back().pages.size(), 2);
    // The company's short name, then year, month and day without leading zeros: 2015, 3, 31.
    EXPECT_EQ(output.documents.back().file, "ASEGNAC2015331");
    // The last cell is computed by the report: 2 + 1 = 3.
    EXPECT_EQ(output.line("  Saldos al inicio"), "  Saldos al inicio|2,00|0,00|0,00|0,00|1,00|3,00");
    EXPECT_EQ(output.line("SALDOS FINALES"), "SALDOS FINALES|38,00|0,00|0,00|0,00|1,00|39,00");
    EXPECT_EQ(output.line("Empresa:", 1), "Empresa:|Aseguradora Nacional de Valdoria");
    EXPECT_EQ(output.line("99,00", 1), "99,00|0,00|0,00|0,00|1,00|100,00"); // a line that nobody named
}

// A heading row such as "01" prints its own amounts but stays out of the totals, which add the
// longer codes "011" and "012".
TEST_F(Statements, FixedAssetsTotalTheDetailRowsOnly)
{
    auto asset = [&](const char *code, int start, int decrease, int rate, int amortised) {
        auto row = Row<BUSOIMP>().set(sample.filing).set(BUSOIMP::busocod, code).set(BUSOIMP::busoimp1, start);
        row.set(BUSOIMP::busoimp3, decrease).set(BUSOIMP::busoimp9, rate).set(BUSOIMP::busoimp10, amortised);
        sample.tables.insert(row);
    };
    asset("01", 1000, 0, 5, 0);
    asset("011", 100, 10, 2, 30);
    asset("012", 200, 0, 3, 1);
    print(rbuso);
    EXPECT_TRUE(output.documents.empty()); // without a transfer there is no filing
    sample.tables.insert(Row<TRANSFER>().set(sample.filing));
    print(rbuso);
    const std::string none = "|0,00";
    EXPECT_EQ(output.line("BIENES DE USO"), "BIENES DE USO|1.000,00" + none + none + none + "|1.000,00" + none + none +
                                                none + none + none + "|1.000,00");
    // 100 + 10 = 110, less 30 of amortisation, leaves 80.
    EXPECT_EQ(output.line("Inmuebles"), "Inmuebles asiento de la empresa|100,00" + none + "|10,00" + none + "|110,00" +
                                            none + none + none + "|2,00|30,00|30,00|80,00");
    // 100 + 200 = 300 without the heading's 1000, and 310 - 31 = 279.
    EXPECT_EQ(output.line("TOTALES"),
              "TOTALES|300,00" + none + "|10,00" + none + "|310,00" + none + none + none + "|31,00|31,00|279,00");
}

TEST_F(Statements, TheBalanceIsListedByChapter)
{
    sample.balance("1.", "1");
    sample.balance("1.1.", "2");
    sample.balance("10.1.", "3");
    sample.balance("2.", "0");
    // Prints one chapter and collects the account codes from the page. A code is a text that
    // starts with a digit and ends with a point, which leaves out amounts and titles.
    auto list = [&](const char *chapter) {
        rbalance(sample.tables, output, sample.filing, chapter, "Marzo");
        std::string codes;
        for (const auto &text : output.documents.back().pages[0].texts)
            if (text.text.ends_with('.') && std::isdigit(text.text[0]))
                codes += text.text + " ";
        return codes;
    };
    // Blanks and a final point in the chapter don't matter, and "1" must not bring in "10.1.".
    EXPECT_EQ(list(" 1 "), "1. 1.1. ");
    EXPECT_EQ(list("1."), "1. 1.1. ");
    // No chapter means the whole balance, in numeric order: as plain text "10.1." would come
    // before "2.".
    EXPECT_EQ(list(""), "1. 1.1. 2. 10.1. ");
    // A balance of zero is still listed.
    EXPECT_EQ(output.line("2."), "2.|TOTAL DEL PASIVO|0,00");
    EXPECT_EQ(output.line("Marzo"), "Marzo");
}

TEST_F(Statements, TheCoverNamesTheLifeBranchesInForce)
{
    const Date day = sample.filing.reportDate;
    sample.tables.insert(Row<PARAME>().set(sample.filing).set(PARAME::parciatote, 12));
    // Each call adds a branch to those entered before and prints the cover anew, so the
    // expectations below build on one another.
    auto authorise = [&](int branch, Date from, Date until) {
        sample.tables.insert(Row<RAMASAUT>()
                                 .set(sample.filing)
                                 .set(RAMASAUT::parramsec, branch)
                                 .set(RAMASAUT::parramfecd, from)
                                 .set(RAMASAUT::parramfech, until));
        rcaratul(sample.tables, output, sample.filing);
        return output.line("GRUPO II:");
    };
    // Branch 9 alone names nothing in group II; it shows up once 8 is there as well.
    EXPECT_EQ(authorise(9, Date(), Date()), "GRUPO II:");
    EXPECT_EQ(authorise(1, Date(), Date()), "GRUPO II:");
    // Authorised for the report date alone, so both limits count as in force.
    EXPECT_EQ(authorise(8, day, day), "GRUPO II:|VIDA y VIDA PREVISIONAL");
    // Of branches 9, 1 and 8, just 1 belongs to group I. Its empty dates set no limit.
    EXPECT_EQ(output.line("GRUPO I:"), "GRUPO I:|1|ramas");
    EXPECT_EQ(output.line("TOTAL DE EMPLEADOS:"), "TOTAL DE EMPLEADOS:|12");
}

// With false as last argument the cover takes company and branches from the register tables, and
// the staff from TRANSFER, instead of from the filed PARAME and RAMASAUT rows.
TEST_F(Statements, TheCoverCanShowTheRegisterInstead)
{
    const Filing &filing = sample.filing;
    sample.tables.insert(Row<TRANSFER>().set(filing).set(TRANSFER::inftotemp, 7));
    Group ends(sample.tables);
    // Every branch of the company ends the day before the report except 8. The date 30/12/1899
    // must be read as having no end, since 8 is expected on the cover.
    for (auto branch : sample.tables.rows(EMPRAMAU::iempres3, filing.entityType, filing.company))
        ends.save(branch.set(EMPRAMAU::empramfech,
                             branch[EMPRAMAU::empramsec] == 8 ? Date(30, 12, 1899) : filing.reportDate.plusDays(-1)));
    ends.commit();
    rcaratul(sample.tables, output, filing, false);
    EXPECT_EQ(output.line("EMPRESA:"), "EMPRESA:|Aseguradora Nacional de Valdoria");
    EXPECT_EQ(output.line("TOTAL DE EMPLEADOS:"), "TOTAL DE EMPLEADOS:|7");
    EXPECT_EQ(output.line("GRUPO II:"), "GRUPO II:|VIDA");

    rcaratul(sample.tables, output, filing); // nothing was filed
    EXPECT_EQ(output.line("EMPRESA:"), "EMPRESA:");
    EXPECT_EQ(output.line("INFORMACION AL:"), "INFORMACION AL:");
}

// Without a TRANSFER row there is no document. With one, the notes wrap and run on to a second
// page that doesn't repeat the heading.
TEST_F(Statements, NotesGoOnWithoutTheirTitle)
{
    print(rnotaste);
    EXPECT_TRUE(output.documents.empty());

    std::string notes;
    for (int line = 1; line < 30; ++line)
        notes += "Nota " + std::to_string(line) + ".\r\n";
    // 87 narrow letters are the most that go on a line here, so "resto" moves to the next. The 80
    // line breaks at the end must not produce further pages.
    notes += std::string(87, 'i') + "resto" + std::string(80, '\n');
    sample.tables.insert(Row<TRANSFER>().set(sample.filing).set(TRANSFER::infnottxt, notes));
    print(rnotaste);
    EXPECT_EQ(output.lastPage, 2);
    EXPECT_EQ(output.line("Nota 29."), "Nota 29.");
    EXPECT_EQ(output.line("iii", 1), std::string(87, 'i'));
    EXPECT_EQ(output.line("resto", 1), "resto");
    EXPECT_EQ(output.line("Empresa:", 1), "");
}

// A long name, and the widest amounts and notes in every line.
void widen(Tables &tables, const Filing &filing)
{
    const Amount widest = *Decimal::parse("-99999999999.99");
    // Sets the widest amount in the named fields and returns the changed copy, so a call can be
    // chained. At least one field is needed, since an empty list would return nothing to chain on.
    const auto fill = [&](auto row, auto... amounts) { return (row.set(amounts, widest), ...); };
    Group group(tables);
    // Changes rows that exist and adds none, so the filing must have been filled before.
    for (auto row : tables.rows(BALANCE::ibalanc2, filing))
        group.save(fill(row, BALANCE::impperact).set(BALANCE::impnotcom, "ver nota 12 y anexo III"));
    for (auto row : tables.rows(EVPNIMP::ievpnimp, filing))
        group.save(
            fill(row, EVPNIMP::evpnimp1, EVPNIMP::evpnimp2, EVPNIMP::evpnimp3, EVPNIMP::evpnimp4, EVPNIMP::evpnimp5));
    for (auto row : tables.rows(BUSOIMP::ibusoimp, filing))
        group.save(fill(row, BUSOIMP::busoimp1, BUSOIMP::busoimp2, BUSOIMP::busoimp6, BUSOIMP::busoimp10));
    // Both finds are used unchecked: the company and the filing's TRANSFER row have to be there.
    auto company = *tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    group.save(company.set(EMPRESAS::empnomlar, "Compañía Aseguradora y Reaseguradora Nacional de Valdoria, S.A."));
    auto transfer = *tables.find(TRANSFER::ibalance, filing);
    std::string notes;
    // 400 times 18 characters, 7,200 in all without a line break, so the report has to wrap the
    // text itself and go on over several pages.
    for (int i = 0; i < 400; ++i)
        notes += "MEMORIA Y BALANCE ";
    group.save(transfer.set(TRANSFER::infnottxt, notes));
    group.commit();
}

// Prints the ten reports with the widest content and asks once at the end, so blemishes() covers
// the documents of all of them.
TEST_F(Statements, NoTextRunsIntoAnotherOneOrOverTheEdge)
{
    makeExample(sample.folder);
    widen(sample.tables, sample.filing);
    for (const auto report : {ractivo, ractivov, rpasivo, rpasivov, restadod, revpatne, rbuso, rnotaste})
        print(report);
    rcaratul(sample.tables, output, sample.filing);
    rbalance(sample.tables, output, sample.filing, "", "Un título");
    EXPECT_EQ(output.blemishes(), std::vector<std::string>{});
}

} // namespace
