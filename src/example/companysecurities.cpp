// Securities of national companies, and a trust that the state guarantees.
#include "example/books.h"

#include "statesecurities/values.h"

namespace example {
namespace {

// Enters the example's holdings as VALEMPU rows and makes the amounts of their accounts follow
// from them. Listed securities take their description from INSTRUME through companySecurity, while
// unlisted ones carry issuer and name in their own table. Both then pass through enter, which
// fills in purchase, price, value and rate and stores the row. takeTotal runs after each row, so
// an account with several ends with the total of them all.
constexpr struct
{
    std::string_view account, instrument;
    int nominal, price; // price in hundredths of a per cent
    std::string_view admitted = "S";
} listedSecurities[] = {
    {"1.2.2.1.", "A-ENERGIA", 9000000, 18450},      {"1.2.2.1.", "ON-PUERTOS-2020", 850000, 10210},
    {"1.2.2.1.", "ON-ENERGIA-2018", 5200000, 9975}, {"1.2.2.1.", "A-LACTEOS", 2500000, 11200, "N"},
    {"1.2.10.4.", "FF-ENERGIA-2019", 600000, 9860}, {"1.2.1.99.", "FA-VIAL-2026", 7000000, 10045},
};

constexpr struct
{
    std::string_view account, type, issuer, name;
    int nominal, price;
} unlistedSecurities[] = {
    {"1.2.2.2.1.", "A", "Talleres Asociados de Belsamar S.A.", "Acciones ordinarias serie B", 3000000, 12600},
    {"1.2.2.2.2.", "ON", "Molinos de Tarvinia S.A.", "Obligaciones 2019", 4500000, 9700},
};

// All were bought at par.
void enter(Books &books, std::string_view account, Row<VALEMPU> row, const CompanyValue &value, int nominal, int price)
{
    const bool share = isShare(row[VALEMPU::valEmpTitI]);
    // Shares store the nominal amount where other securities store 100, the price of a purchase at
    // par. The price of 18450 for "A-ENERGIA" is kept as 184.50, and its value is 9000000 times
    // 1.8450, that is 16605000.
    row.set(VALEMPU::ValEmpFecA, Date(15, 8, 2014))
        .set(VALEMPU::AccNroSec, share || row.empty(VALEMPU::OblItrId) ? freeShareNumber(books.tables, filing) : 0)
        .set(VALEMPU::ValEmpValT, "PM")
        .set(VALEMPU::TipCamFec, filing.reportDate)
        .set(VALEMPU::ValEmpVnMO, nominal)
        .set(share ? VALEMPU::ValEmpVNAd : VALEMPU::ValEmpPreA, share ? nominal : 100)
        .set(share ? VALEMPU::ValEmpUltC : VALEMPU::ONNPreSC, Decimal(price, 2))
        .set(value.own, nominal * Decimal(price, 4));
    // The rate is worked out from the row, so this has to follow the fields set above.
    followRate(row, value.valued().rate(books.tables, row));
    books.add(account, row);
}

} // namespace

void enterCompanySecurities(Books &books)
{
    for (const auto &held : listedSecurities) {
        // Each listed instrument must exist in INSTRUME, because the row found is used directly.
        auto row = companySecurity(Row<VALEMPU>(), *books.tables.find(INSTRUME::iinstrum, held.instrument));
        const std::string type = row[VALEMPU::valEmpTitI];
        enter(books, held.account, row.set(VALEMPU::ValEmpAdm, held.admitted),
              isShare(type) ? listedShareValue : obligationValue, held.nominal, held.price);
        // The total must suit the kind of security: a state trust has a function of its own.
        books.takeTotal(held.account, isStateTrust(type) ? pimpvale : ptotvrva);
    }
    for (const auto &held : unlistedSecurities) {
        auto row = Row<VALEMPU>().set(VALEMPU::valEmpTitI, held.type).set(VALEMPU::ValEmpMonI, "VD");
        row.set(VALEMPU::ValENCEmi, held.issuer).set(VALEMPU::ValEmpDen, held.name).set(VALEMPU::ValEmpAdm, "N");
        enter(books, held.account, row, unlistedValue, held.nominal, held.price);
        books.takeTotal(held.account, pimpvncm);
    }
}

} // namespace example
