// Securities issued by the state.
#include "example/books.h"

#include "refdata/refdata.h"

namespace example {
namespace {

constexpr struct
{
    std::string_view account, instrument;
    int nominal, price; // price in hundredths of a per cent
} stateSecurities[] = {
    {"1.2.1.1.", "BT-2033", 12000000, 10325},       {"1.2.1.1.", "BEVD-2020", 40000000, 10180},
    {"1.2.1.2.", "LRM-2016-09", 350000000, 8214},   {"1.2.1.2.", "LBUI-2016-12", 22000000, 9640},
    {"1.2.10.1.1.", "BEVD-2020", 110000000, 10180},
};

} // namespace

void enterStateSecurities(Books &books)
{
    for (const auto &held : stateSecurities) {
        const auto instrument = *books.tables.find(INSTRUME::iinstrum, held.instrument);
        const std::string currency = instrument[INSTRUME::ItrMonId];
        auto row = Row<VALESTVD>()
                       .set(filing)
                       .set(VALESTVD::valestid, held.instrument)
                       .set(VALESTVD::ItrId, held.instrument)
                       .set(VALESTVD::valestfeca, Date(30, 9, 2014))
                       .set(VALESTVD::valestvalt, "PM")
                       .set(VALESTVD::valestadm, "S")
                       .set(VALESTVD::ValEstMonI, currency)
                       .set(VALESTVD::ValEstTIt, instrument[INSTRUME::ItrTItId])
                       .set(VALESTVD::valestfchv, instrument[INSTRUME::ItrFchVtoF])
                       .set(VALESTVD::valestvnom, held.nominal)
                       .set(VALESTVD::valestpres, Decimal(held.price, 2))
                       .set(VALESTVD::valestcotm, "S")
                       .set(VALESTVD::valesttc, exchangeRate(books.tables, currency, filing.reportDate));
        BalanceLine &of = *books.line(held.account);
        of.amount = of.detailTotal +=
            valueOf(books.tables, books.add(held.account, row), held.instrument).realisationNational;
    }
}

} // namespace example
