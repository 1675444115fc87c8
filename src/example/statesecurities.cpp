// Securities issued by the state.
#include "example/books.h"

#include "statesecurities/values.h"

namespace example {
namespace {

// Enters the state's securities from a typed table. Each entry names an instrument that has to be
// in the tables; stateSecurity starts the row from it, and the nominal amount, price and rate are
// added. The account takes its total after each row, so the last one leaves it complete.
constexpr struct
{
    std::string_view account, instrument;
    int nominal, price; // price in hundredths of a per cent
    bool funded = false;
} stateSecurities[] = {
    {"1.2.1.1.", "BT-2033", 12000000, 10325},
    {"1.2.1.1.", "BEVD-2020", 40000000, 10180},
    {"1.2.1.2.", "LRM-2016-09", 350000000, 8214},
    {"1.2.1.2.", "LBUI-2016-12", 22000000, 9640},
    {"1.2.10.1.1.", "BEVD-2020", 230000000, 10180},
    {"1.2.10.1.1.", "BT-2033", 400000, 9850, true},
    {"1.2.7.", "BPH-2021", 15000, 0},
    {"1.2.10.7.", "LRM-2016-09", 20000000, 8214},
};

} // namespace

void enterStateSecurities(Books &books)
{
    Date acquired(30, 9, 2014);
    for (const auto &held : stateSecurities) {
        // Moves on before use, so the first purchase is on 7 October 2014 and no two rows share a
        // date.
        acquired = acquired.plusDays(7);
        auto row = stateSecurity(Row<VALESTVD>().set(filing), *books.tables.find(INSTRUME::iinstrum, held.instrument));
        row.set(VALESTVD::valestfeca, acquired)
            .set(VALESTVD::valestvnom, held.nominal)
            .set(VALESTVD::valestpres, Decimal(held.price, 2))
            .set(VALESTVD::valesttc, exchangeRate(books.tables, row[VALESTVD::ValEstMonI], filing.reportDate));
        if (held.funded)
            row.set(VALESTVD::valestvalt, "FV").set(VALESTVD::valestprea, 98).set(VALESTVD::valestajuf, Decimal(5, 1));
        books.add(held.account, row);
        books.takeTotal(held.account, pimpvale);
    }
}

} // namespace example
