// Net equity and its items.
#include "equity/equity.h"

#include "rows.h"
#include "workfolder.h"

namespace {

// Works out net equity from a handful of balances and items, beginning with empty tables, which
// must give 0. The amounts are chosen so that every wrong version, subaccount or item would change
// the result by a figure of its own.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

TEST(NetEquity, IsTheEquityLessIntangiblesAndTheDeductionsThatTheFilingHas)
{
    const WorkFolder folder;
    Tables tables(folder);
    EXPECT_EQ(pcalcpn(tables, filing), Amount(0));

    // Of "3." and "1.8." the version with the latest start counts, 1500 and 30. "1.4.4." is added
    // over both versions, 100 + 50. The subaccounts with 7 and 9 stay out.
    const std::tuple<const char *, int, int> versions[] = {
        {"3.", 2008, 1500},   {"3.", 2003, 1000},    {"3.1.", 2009, 7}, {"1.4.4.", 2003, 100},
        {"1.4.4.", 2008, 50}, {"1.4.4.1.", 2003, 9}, {"1.8.", 2003, 3}, {"1.8.", 2008, 30},
    };
    for (const auto &[code, year, amount] : versions) {
        auto line = Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, code).set(BALANCE::impperact, amount);
        add(tables, line.set(BALANCE::ImpCtaFecD, Date(1, 1, year)));
    }
    int number = 0;
    for (const auto &[item, amount] : {std::pair{"DU", 200}, {"DU", -20}, {"OA", 5}, {"XX", 1}}) {
        auto line = Row<PATNETO1>().set(filing).set(PATNETO1::PaNCod, item).set(PATNETO1::PNDImp, amount);
        add(tables, line.set(PATNETO1::PNDSec, ++number));
    }
    // "XX" and "DU" share the place 3, which tests the order among equals.
    for (const auto &[item, place] : {std::pair{"XX", 3}, {"DU", 3}, {"PC", 1}, {"IN", 2}, {"CT", 5}})
        add(tables, Row<PATNETO>().set(filing).set(PATNETO::PaNCod, item).set(PATNETO::PaNSec, place));

    // 180 is 200 - 20 from the two "DU" lines. The result is 1140.
    EXPECT_EQ(pcalcpn(tables, filing), Amount(1500 - 150 - 30 - 180)); // the filing lacks the item "OA"
    EXPECT_EQ(pcalcite(tables, filing, "OA"), Amount(5));
    std::string listed;
    for (const auto &item : netEquityItems(tables, filing))
        listed += item[PATNETO::PaNCod] + pcalcite(tables, filing, item[PATNETO::PaNCod]).stored(0) + " ";
    // "PC" is 1500 - 150. "XX" gives 0 although it has a line of 1.
    EXPECT_EQ(listed, "PC1350 IN30 XX0 DU180 CT0 ");
}

} // namespace
