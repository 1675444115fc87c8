// The supervisor's rules, each on a balance of a few lines.
#include "validation/checks.h"

#include <gtest/gtest.h>

namespace {

// Two dates from which an account can hold. Lines with the same code but different dates are
// different accounts.
const Date early(1, 1, 1996), later(1, 7, 2003);

// Sets just the filing and the lines. What a test needs beyond that, such as places, year-end
// figures or company parts, it fills in afterwards.
CheckedFiling balance(Date reportDate, std::vector<BalanceLine> lines = {})
{
    return {.filing = {"A", "0001", reportDate}, .lines = std::move(lines)};
}

BalanceLine line(const char *code, const Amount &amount, Date from = early)
{
    return {.account = {code, from}, .amount = amount};
}

// What was found, a line each.
std::string found(const Findings &findings)
{
    std::string all;
    for (const Finding &finding : findings)
        all += std::string(1, finding.kind) + " " + finding.text + "\n";
    return all;
}

// A hidden line is judged like a shown one here: 11.1. is found. Codes are matched by whole
// levels, so 12.4.1.20. isn't below 12.4.1.2. and is held to the rule of group 12., while
// 12.4.1.2. and 12.4.1.2.1. are expected to be negative. The findings follow the groups, not the
// lines: 12.4.1.20. comes before 12.4.1.2.1., although its line stands after it.
TEST(Signs, ThatAreWrongAreFoundGroupByGroup)
{
    BalanceLine hidden = line("11.1.", -1);
    hidden.shown = false;
    const CheckedFiling checked =
        balance({31, 3, 2015}, {line("1.", -1), line("11.", -1), hidden, line("11.2.", 0), line("12.1.", -1),
                                line("12.2.", 1), line("12.4.1.2.", -1), line("12.4.1.2.1.", 1), line("12.4.1.20.", -1),
                                line("15.6.", 1), line("15.6.", -1, later), line("15.6.1.", -1)});
    EXPECT_EQ(found(pvalsign(checked)),
              "E ERROR: Importe del Nivel 11. debe ser positivo\n"
              "E ERROR: Importe del Nivel 11.1. debe ser positivo\n"
              "W ADVERTENCIA: Importe del Nivel 12.1. es negativo, si verifica que es correcto, incluya una "
              "explicación al respecto en las Notas a los Estados Contables.\n"
              "W ADVERTENCIA: Importe del Nivel 12.4.1.20. es negativo, si verifica que es correcto, incluya una "
              "explicación al respecto en las Notas a los Estados Contables.\n"
              "W ADVERTENCIA: Importe del Nivel 12.4.1.2.1. es positivo, si verifica que es correcto, incluya una "
              "explicación al respecto en las Notas a los Estados Contables.\n"
              "E Nivel 15.6. no puede ser negativo\n");
    // Of two accounts with the code 15.6., the later one decides: above, its -1 was found although
    // the earlier had 1; here its 1 clears the earlier -1.
    EXPECT_EQ(found(pvalsign(balance({31, 3, 2015}, {line("15.6.", -1), line("15.6.", 1, later)}))), "");
}

TEST(OpeningBalances, AreComparedAsTheDateAndTheCompanyAskFor)
{
    // Each row gives the accounts that must be compared, in the order of their findings. The query
    // flag adds account 1. for company 0001 in June 2005, but changes nothing for 0016 in June
    // 2013. For company 0002 the entity type decides whether 6.1. and 9.7. are compared in March
    // 2013.
    const struct
    {
        Date date;
        const char *entityType, *company;
        bool query;
        const char *tested; // accounts
    } cases[] = {
        {{31, 3, 2005}, "A", "0001", false, "6.1. 9.7. 1."},
        {{30, 6, 2005}, "A", "0001", false, "6.1. 9.7."},
        {{30, 6, 2005}, "A", "0001", true, "6.1. 9.7. 1."},
        {{31, 3, 2013}, "A", "0002", false, "1."},
        {{31, 3, 2013}, "M", "0002", false, "6.1. 9.7. 1."},
        {{31, 3, 2013}, "A", "0016", false, "6.1. 9.7."},
        {{30, 6, 2013}, "A", "0016", false, ""},
        {{30, 6, 2013}, "A", "0016", true, ""},
        {{31, 3, 2014}, "A", "0016", false, "6.1. 9.7. 1."},
        {{31, 3, 2013}, "M", "0016", false, "6.1. 9.7."},
    };
    for (const auto &tested : cases) {
        // The lines hold 5 and the year end 3, so an account that is compared always gives a
        // finding. 6.10. has no year-end figure and must not be taken for 6.1., whose code it
        // resembles.
        CheckedFiling checked =
            balance(tested.date, {line("1.", 5), line("6.1.", 5), line("6.10.", 5), line("9.7.", 5)});
        checked.filing.entityType = tested.entityType;
        checked.filing.company = tested.company;
        checked.yearEnd = {{"1.", 3}, {"6.1.", 3}, {"9.7.", 3}};
        std::string accounts;
        for (const Finding &finding : pctrlsdo(checked, tested.query)) {
            // Cuts the code out of the message: from "Nivel 6.1.: 5,00" it takes what stands
            // between "Nivel " (6 characters) and the colon, "6.1.".
            const std::size_t code = finding.text.find("Nivel ") + 6;
            accounts += (accounts.empty() ? "" : " ") + finding.text.substr(code, finding.text.find(':', code) - code);
        }
        EXPECT_EQ(accounts, tested.tested) << tested.date.shown() << tested.company;
    }
}

TEST(OpeningBalances, MustBeKeptDuringTheYearButNotInACompanysFirstFiling)
{
    // 7.1.2. equals its opening figure and stays silent. 9.7. has 500,00 against 1.500.000,50,
    // which Decimal(150000050, 2) stands for.
    CheckedFiling checked = balance({30, 9, 2005}, {line("7.1.2.", 1500000), line("9.7.", 500)});
    checked.lines[0].previous = 1500000;
    checked.lines[1].previous = Decimal(150000050, 2);
    EXPECT_EQ(found(pctrlsdo(checked, false)), "E El importe del Nivel 9.7.: 500,00 no coincide con el importe al "
                                               "comienzo del ejercicio: 1.500.000,50\n");
    // The same figures pass once the filing is the company's first.
    checked.first = true;
    EXPECT_EQ(found(pctrlsdo(checked, false)), "");
}

TEST(Details, MustAddUpToTheirLine)
{
    // Added together when both kinds are found, so 3 means one finding of each.
    constexpr int rounded = 1, foreign = 2;
    const Date before(30, 6, 2003), after(30, 9, 2003);
    // An ordinary detail may differ by 1,00: 1000,00 against 999,00 passes, against 998,99 it
    // doesn't, and negative amounts are treated alike. In foreign currency 0,05 % is allowed as
    // well as that: of 600,00 it is 0,30, so 599,70 passes and 599,69 doesn't. On an amount of
    // zero nothing is allowed, so one cent is found.
    const struct
    {
        Date date;
        const char *code;
        char detail;
        bool inForeignCurrency;
        int cents, details;
        int found;
    } cases[] = {
        {after, "1.4.3.", '*', false, 100000, 99900, 0},
        {after, "1.4.3.", '*', false, 100000, 99899, rounded},
        {after, "1.4.3.", '*', false, -100000, -99899, rounded},
        {after, "1.4.3.", ' ', false, 100000, 0, 0},
        {after, "1.1.1.", 'M', false, 60000, 59900, 0},
        {after, "1.1.1.", 'M', false, 60000, 59899, rounded},
        {after, "1.1.1.", 'M', true, 60000, 59970, 0},
        {after, "1.1.1.", 'M', true, 60000, 59969, foreign},
        {after, "1.1.1.", 'M', true, 60000, 60100, foreign},
        {after, "1.1.1.", 'M', true, 0, 1, foreign},
        {{31, 12, 2002}, "1.2.2.2.", ' ', false, 1000, 0, rounded},
        {{31, 3, 2003}, "1.2.2.2.", '*', false, 1000, 0, 0},
        {before, "1.2.2.2.1.", ' ', false, 1000, 0, rounded},
        {{31, 12, 2002}, "1.2.2.2.1.", '*', false, 1000, 0, 0},
        {after, "1.2.2.2.1.", 'M', true, 1000, 0, rounded + foreign},
    };
    for (const auto &tested : cases) {
        CheckedFiling checked = balance(tested.date, {line(tested.code, Decimal(tested.cents, 2))});
        // A line without a place counts as missing from the chart and would give another finding.
        checked.lines[0].place = 1;
        checked.lines[0].detail = tested.detail;
        checked.lines[0].detailTotal = Decimal(tested.details, 2);
        if (tested.inForeignCurrency)
            checked.foreign.insert(checked.lines[0].account);
        int kinds = 0;
        // The foreign currency message is known by its beginning; whatever else is found counts as
        // the ordinary difference.
        for (const Finding &finding : pval_det(checked))
            kinds += finding.text.starts_with("Existe una diferencia") ? foreign : rounded;
        EXPECT_EQ(kinds, tested.found) << tested.code << " " << tested.cents << " " << tested.details;
        // A hidden line isn't compared with its detail, whatever the difference.
        checked.lines[0].shown = false;
        EXPECT_EQ(found(pval_det(checked)), "");
    }
}

TEST(Details, CantBeJudgedForAnAccountThatTheChartLacks)
{
    // The helper leaves the line's place unset, which is how an account outside the chart appears.
    EXPECT_EQ(found(pval_det(balance({31, 3, 2015}, {line("1.99.", 5)}))),
              "E El Nivel 1.99. no está en el Plan de Cuentas\n");
}

TEST(Details, OfAParentAreItsShownChildren)
{
    std::vector<BalanceLine> lines{line("1.", 300), line("1.1.", 250), line("1.2.", 40), line("2.", 7),
                                   line("2.1.", 0)};
    // A child names its parent by place, not by code: 1.1. and 1.2. point to 10, the place of 1.,
    // and 2.1. to 40, that of 2. Zero means no parent.
    const int places[] = {10, 20, 30, 40, 50}, parents[] = {0, 10, 10, 0, 40};
    for (std::size_t i = 0; i < lines.size(); ++i) {
        lines[i].place = places[i];
        lines[i].parent = parents[i];
    }
    CheckedFiling checked = balance({31, 3, 2015}, lines);
    EXPECT_EQ(
        found(pval_det(checked)),
        "E El importe del Nivel 1. no coincide con la suma de sus subniveles:          300,00 -          290,00\n"
        "E El importe del Nivel 2. no coincide con la suma de sus subniveles:            7,00 -            0,00\n");
    // 2. now equals its only child.
    checked.lines[3].amount = 0;
    // A hidden parent counts as 0,00 and is still compared, and a hidden child leaves the sum: 290
    // less the 40 of 1.2. gives 250.
    checked.lines[0].shown = checked.lines[2].shown = false;
    EXPECT_EQ(
        found(pval_det(checked)),
        "E El importe del Nivel 1. no coincide con la suma de sus subniveles:            0,00 -          250,00\n");
    checked.lines[0].shown = true;
    checked.lines[0].amount = 250;
    EXPECT_EQ(found(pval_det(checked)), "");
}

TEST(Relations, BetweenAccountsHoldToTheCent)
{
    // Some relations change between these two dates: 4.1.1.1.5.8. counts towards 9.1. in June but
    // not in September, and 15.7. has a limit in September but none in June.
    const Date old(30, 6, 2003), now(30, 9, 2003);
    const Amount cent(1, 2);
    // An account without a line counts as zero, as 3.6. does against 4. A case expects the whole
    // text found, so it also shows that no other relation objects. For 15.6. the limit is a
    // difference: 7 less 3 is 4, and 5 exceeds it.
    const struct
    {
        Date date;
        std::vector<BalanceLine> lines;
        const char *found;
    } cases[] = {
        {now, {line("1.", 250), line("2.", 150), line("3.", 100)}, ""},
        {now,
         {line("1.", 250), line("2.", 150), line("3.", cent + 100)},
         "E ERROR: Nivel 3. debe ser igual a Nivel 1. menos Nivel 2. \n"},
        {now, {line("4.", 1)}, "E ERROR: Nivel 4. debe ser igual que 3.6. \n"},
        {now, {line("1.3.1.1.", 1), line("1.3.9.1.", 1), line("15.1.", 2)}, ""},
        {now, {line("1.3.4.1.", 1000), line("15.2.", 1000)}, ""},
        {now,
         {line("1.3.4.1.", 1000), line("15.2.", cent + 1000)},
         "E ERROR: Nivel 15.2. debe ser <= que 1.3.4.1. (1000,01 - 1000,00)\n"},
        {now,
         {line("1.3.4.3.", 3), line("15.6.", 5), line("2.1.3.1.", 7)},
         "E ERROR: Nivel 15.6. debe ser <= que 2.1.3.1. - 1.3.4.3.  (5,00 - 4,00)\n"},
        {old, {line("4.1.1.1.5.8.", 5), line("9.1.", 5)}, ""},
        {now, {line("4.1.1.1.11.8.", 5), line("9.1.", 5)}, ""},
        {now,
         {line("4.1.1.1.5.8.", 5), line("9.1.", 5)},
         "E ERROR:Nivel 9.1. debe ser igual a 4.1.1.1.1.8.+4.1.1.1.2.8.+4.1.1.1.3.8.+4.1.1.1.4.8.+4.1.1.1.8.8.+ "
         "4.1.1.1.9.8.+4.1.1.1.10.8.+4.1.1.1.11.8.+4.1.1.1.7.8.+4.1.1.2.1.8.+4.1.1.2.2.8.+4.1.1.2.3.8.+ "
         "4.1.1.2.4.8.+4.1.1.2.5.8.+4.1.1.2.6.8.(5,00-0,00)\n"},
        {old, {line("15.7.", 1)}, ""},
        {now, {line("15.7.", 1)}, "E ERROR: Nivel 15.7. debe ser <= que 1.3.5.1. + 1.3.5.9.1.  (1,00 - 0,00)\n"},
    };
    for (const auto &tested : cases)
        EXPECT_EQ(found(pval_ent(balance(tested.date, tested.lines))), tested.found);
}

TEST(Relations, LimitWhatEachCompanyOwes)
{
    CheckedFiling checked = balance({31, 3, 2003});
    // A company is known by entity type and number together. A 0002 owes 10 against 8 + 2 and
    // passes. M 0003 owes 1 and has nothing of its own to set against it, since the 100 belong to
    // A 0003. Its name is empty, which leaves two spaces in the message.
    checked.companyParts = {{"1.3.5.1.", "A", "0002", "Dos", 8},   {"1.3.5.1.", "A", "0003", "Tres", 100},
                            {"1.3.5.9.1.", "A", "0002", "Dos", 2}, {"15.7.", "A", "0002", "Dos", 10},
                            {"15.7.", "M", "0003", "", 1},         {"15.7.", "M", "0004", "", 0}};
    EXPECT_EQ(
        found(pval_ent(checked)),
        "E ERROR: El importe correspondiente a la empresa  en la cuenta 15.7 (1,00) no debe superar la suma de los "
        "importes correspondientes a las cuentas 1.3.5.1. y 1.3.5.9.1. (0,00)\n");
}

} // namespace
