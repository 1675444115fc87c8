// Work on the balance: what is shown, totals, detail panels.
#include "analyticbalance/worksheet.h"

namespace {

const Date begin(1, 1, 1996);
const Filing &filing = Worksheet::filing;

// Types amounts and totals them. What is stored then.
std::string total(Worksheet &sheet, const std::map<std::string, Amount> &typed)
{
    std::vector<BalanceLine> lines = shownLines(sheet.tables, filing);
    for (BalanceLine &line : lines)
        if (const auto amount = typed.find(line.account.code); amount != typed.end())
            line.amount = amount->second;
    // Totalling comes before storing, so what was typed for a parent with shown children is
    // overwritten first.
    rollUp(lines);
    EXPECT_EQ(storeAmounts(sheet.tables, filing, lines), std::vector<std::string>());
    return sheet.stored();
}

// The sums go from the bottom up: 1.1. = 1 + 2 = 3, then 1. = 3 + 4 = 7, and both 99 are lost. A
// hidden child no longer counts: without 1.1.2. it is 1.1. = 1 and 1. = 1 - 3 = -2. Once 1.1. is
// hidden too, its 10 drops out and 1. is -3.
TEST(Worksheet, EveryParentGetsTheSumOfItsShownChildren)
{
    Worksheet sheet;
    EXPECT_EQ(total(sheet, {{"1.", 99}, {"1.1.", 99}, {"1.1.1.", 1}, {"1.1.2.", 2}, {"1.2.", 4}, {"1.10.", 8}}),
              "1.10.8 1.7 1.1.3 1.1.1.1 1.1.2.2 1.2.4 ");
    EXPECT_EQ(total(sheet, {{"1.2.", -3}}), "1.10.8 1.0 1.1.3 1.1.1.1 1.1.2.2 1.2.-3 ");

    sheet.hide("1.1.2.");
    EXPECT_EQ(total(sheet, {}), "1.10.8 1.-2 1.1.1 1.1.1.1 1.2.-3 ");
    sheet.hide("1.1.1."); // no shown child: the parent keeps its own amount
    EXPECT_EQ(total(sheet, {{"1.1.", 10}}), "1.10.8 1.7 1.1.10 1.2.-3 ");
    sheet.hide("1.1.");
    EXPECT_EQ(total(sheet, {}), "1.10.8 1.-3 1.2.-3 ");
}

TEST(Worksheet, StoresOnlyWhatChangedHere)
{
    Worksheet sheet;
    Tables other(sheet.folder);
    std::vector<BalanceLine> lines = shownLines(sheet.tables, filing);
    lines[0].amount = 5;
    pactimp(other, filing, {"1.2.", begin}, 6); // by another user
    // lines still has 0 for 1.2., but that is what was loaded, so the other user's 6 stays.
    // Storing also makes 5 the amount that lines[0] is compared with from now on; otherwise the 0
    // further down would not count as a change.
    storeAmounts(sheet.tables, filing, lines);
    EXPECT_EQ(total(sheet, {}), "1.10.5 1.6 1.1.0 1.1.1.0 1.1.2.0 1.2.6 ");
    lines[0].amount = 0; // typed back to what was first loaded
    storeAmounts(sheet.tables, filing, lines);
    EXPECT_EQ(total(sheet, {}), "1.10.0 1.6 1.1.0 1.1.1.0 1.1.2.0 1.2.6 ");
}

TEST(Worksheet, AnAmountThatAnotherUserHasStoredSinceStays)
{
    Worksheet sheet;
    Tables other(sheet.folder);
    std::vector<BalanceLine> lines = shownLines(sheet.tables, filing);
    lines[0].amount = 5;
    pactimp(other, filing, lines[0].account, 7);
    // Loaded 0, typed 5, stored 7: both sides have changed, so the stored amount wins. The line
    // takes over the 7, which leaves a second call nothing to store or report.
    EXPECT_EQ(storeAmounts(sheet.tables, filing, lines),
              std::vector<std::string>{
                  "Cuenta 1.10.: otro usuario grabó 7,00. El importe que usted escribió, 5,00, no se grabó"});
    EXPECT_EQ(lines[0].amount, 7);
    EXPECT_EQ(storeAmounts(sheet.tables, filing, lines), std::vector<std::string>());
    EXPECT_EQ(shownLines(sheet.tables, filing)[0].amount, 7);
}

TEST(Worksheet, ChildrenAreTheShownLinesOfOneParentVersion)
{
    Worksheet sheet;
    auto children = shownChildren(sheet.tables, filing, {"1.1.", begin});
    ASSERT_EQ(children.size(), 2);
    EXPECT_EQ(children[0].account.code, "1.1.1.");
    children[1].amount = 9;
    EXPECT_EQ(storeChildren(sheet.tables, filing, children), std::vector<std::string>());
    children[1].amount = 8;
    pactimp(sheet.tables, filing, children[0].account, 1);
    // The other change was to 1.1.1., which was left alone here, so there is no conflict. There is
    // one in the next call: 8 was stored last, 9 is found and 7 is typed.
    EXPECT_EQ(storeChildren(sheet.tables, filing, children), std::vector<std::string>());
    pactimp(sheet.tables, filing, children[1].account, 9); // by another user
    children[1].amount = 7;
    EXPECT_EQ(storeChildren(sheet.tables, filing, children).size(), 1);
    EXPECT_EQ((*sheet.tables.find(BALANCE::ibalanc2, filing, "1.1.2."))[BALANCE::impperact], Amount(9));
    // The starting date is part of the parent's key, so a day later there are no children.
    EXPECT_TRUE(shownChildren(sheet.tables, filing, {"1.1.", begin.plusDays(1)}).empty());
}

TEST(Worksheet, AnAccountWithADetailIsMarked)
{
    Worksheet sheet;
    const auto markers = [&](const Filing &of) {
        std::string all;
        for (const BalanceLine &line : shownLines(sheet.tables, of))
            all += line.detail;
        return all;
    };
    // Six lines give six characters: a star for OTRO at 1.10., an M for MONEDA at 1.1.1. and a
    // space for each of the others.
    EXPECT_EQ(markers(filing), "*  M  ");
}

TEST(Worksheet, TheChartIsListedByFiveConditions)
{
    const WorkFolder folder;
    Tables tables(folder);
    clear<PLANCTA>(tables);
    const struct
    {
        const char *code;
        Date until;
        const char *hidden, *reinsurers, *authorisable;
    } entries[] = {{"2.1.", {31, 12, 2099}, "N", "N", "N"}, {"2.10.", {31, 12, 2099}, "N", "N", "N"},
                   {"2.2.", {30, 3, 2015}, "N", "N", "N"},  {"2.3.", {}, "N", "N", "N"},
                   {"2.4.", {31, 12, 2099}, "S", "N", "N"}, {"2.5.", {31, 12, 2099}, "N", "S", "N"},
                   {"2.6.", {31, 12, 2099}, "N", "N", "S"}, {"2.7.", {31, 12, 2099}, "", "N", "N"}};
    // Places count down, so the list comes out in the reverse of the order above.
    int place = 100;
    for (const auto &entry : entries)
        add(tables, Row<PLANCTA>()
                        .set(PLANCTA::basctacod, entry.code)
                        .set(PLANCTA::basctafech, entry.until)
                        .set(PLANCTA::basctasec, --place)
                        .set(PLANCTA::ctaocu, entry.hidden)
                        .set(PLANCTA::basreaseg, entry.reinsurers)
                        .set(PLANCTA::basctaaut, entry.authorisable));
    const auto codes = [&](const ChartFilter &filter) {
        std::string all;
        for (const auto &entry : chartEntries(tables, filter))
            all += entry[PLANCTA::basctacod] + " ";
        return all;
    };
    // By default all three marks must be N, which the empty mark of 2.7. isn't; a space lets any
    // mark pass. The date drops 2.2., which ended the day before, and 2.3., which has no end. The
    // last of the three marks is the hidden one, as 2.4. shows.
    EXPECT_EQ(codes({"", filing.reportDate}), "2.10. 2.1. ");
    EXPECT_EQ(codes({" 2.1. ", filing.reportDate}), "2.1. ");
    EXPECT_EQ(codes({"", {}}), "2.3. 2.2. 2.10. 2.1. ");
    EXPECT_EQ(codes({"", filing.reportDate, ' ', ' ', ' '}), "2.7. 2.6. 2.5. 2.4. 2.10. 2.1. ");
    EXPECT_EQ(codes({"", {}, 'N', 'N', 'S'}), "2.4. ");
}

} // namespace
