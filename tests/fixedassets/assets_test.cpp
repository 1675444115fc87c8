// Sums of the fixed-asset table for which its fields have no room.
#include "fixedassets/fixedassets.h"

#include "rows.h"
#include "workfolder.h"

namespace {

// Brings two sums of fixed assets one step past the room of their field and checks that the
// refusal names the heading and the sum. pactimpb adds assets 012 and 013 under heading 01: twice
// 9,999,999,999,999. carryAssets already fails within one asset, where 9,999,999,999,999 and 1
// make 10,000,000,000,000.
TEST(FixedAssets, ASumThatDoesNotFitNamesItsHeading)
{
    const WorkFolder folder;
    Tables tables(folder);
    const Filing filing{"A", "0001", Date(31, 12, 2015)};
    const Amount most = *Decimal::parse("9999999999999");
    std::vector<AnyRow> rows;
    add(tables, Row<BUSOIMP>().set(filing).set(BUSOIMP::busocod, "01"));
    for (const char *heading : {"012", "013"}) {
        auto asset = Row<BUSOIMP>().set(filing).set(BUSOIMP::busocod, heading);
        rows.push_back(add(tables, asset.set(BUSOIMP::busoimp2, most).set(BUSOIMP::busoimp4, 1)));
    }
    // Gives the text of the error, or "" when the work succeeds, which then fails the comparison.
    const auto refusal = [](const std::function<void()> &work) -> std::string {
        try {
            return work(), "";
        } catch (const std::runtime_error &error) {
            return error.what();
        }
    };
    EXPECT_EQ(refusal([&] { pactimpb(tables, filing, {}); }),
              "BIENES DE USO: la suma 19.999.999.999.998,00 no cabe en el campo");
    const NextPeriod newYear{filing, {"A", "0001", Date(31, 3, 2016)}};
    EXPECT_EQ(refusal([&] { carryAssets(tables, newYear, rows); }),
              "Muebles y útiles: la suma 10.000.000.000.000,00 no cabe en el campo");
}

} // namespace
