// What the company holds in banks and in investment funds.
#include "example/books.h"

#include "institutionsecurities/institutionsecurities.h"
#include "securities/securities.h"

namespace example {
namespace {

constexpr struct
{
    std::string_view account, name;
    int institution;
    std::string_view type, currency;
    // In the deposit's own currency; nationalValue converts it when the row is entered.
    int amount;
} deposits[] = {
    {"1.2.4.", "Cuenta 001-44770", 10, "CCTE", "VD", 18406900}, {"1.2.4.", "Cuenta 120-9015", 11, "CCTE", "US", 214300},
    {"1.2.4.", "Caja 55-70812", 10, "CAHO", "US", 385000},      {"1.2.4.", "Plazo 88120", 12, "PFIJO", "VD", 64000000},
    {"1.2.10.3.", "Plazo 90417", 11, "PFIJO", "VD", 38500000},
};

constexpr struct
{
    std::string_view account;
    int administrator, fund;
    std::string_view currency;
    int amount;
} fundShares[] = {
    {"1.2.6.", 30, 1, "VD", 9640200},
    {"1.2.6.", 30, 2, "US", 182500},
    {"1.2.10.4.3.", 31, 3, "VD", 12118700},
};

void enterCertificate(Books &books)
{
    const auto instrument = books.tables.find(INSTRUME::iinstrum, "CD-BELSAMAR-2017").value();
    // The typed figures have to agree: 15000000 at 102 per cent is 15300000.
    auto row = companySecurity(Row<VALEMPU>().set(filing), instrument)
                   .set(VALEMPU::ValEmpFecA, Date(15, 10, 2014))
                   .set(VALEMPU::ValEmpValT, "PM")
                   .set(VALEMPU::TipCamFec, filing.reportDate)
                   .set(VALEMPU::ValEmpVnMO, 15000000)
                   .set(VALEMPU::ValEmpPreA, 100)
                   .set(VALEMPU::ONNPreSC, 102)
                   .set(obligationValue.own, 15300000)
                   .set(VALEMPU::ValEmpAdm, "S");
    // The rate is looked up for the row as filled in so far, so its date and amounts are set
    // first.
    followRate(row, obligationValue.valued().rate(books.tables, row));
    books.add("1.2.4.", row);
}

void enterFundShares(Books &books)
{
    for (const auto &shares : fundShares) {
        auto row = Row<CUOTAPAR>()
                       .set(CUOTAPAR::AFIId, shares.administrator)
                       .set(CUOTAPAR::FdIId, shares.fund)
                       .set(CUOTAPAR::cfimonid, shares.currency)
                       .set(CUOTAPAR::TipCamFec, filing.reportDate)
                       .set(CUOTAPAR::cfiimpmo, shares.amount)
                       .set(CUOTAPAR::cfiadm, "S");
        books.add(shares.account, row.set(CUOTAPAR::cfiimpmn, nationalValue(books.tables, row)));
        // Each call replaces the line's total, so 1.2.6. ends with both of its rows and does not
        // count the first twice.
        books.takeTotal(shares.account, pimpcfim);
    }
}

} // namespace

void enterDeposits(Books &books)
{
    enterCertificate(books);
    for (const auto &deposit : deposits) {
        auto row = Row<VALIIF>()
                       .set(VALIIF::valiifid, deposit.name)
                       .set(VALIIF::valiiffeca, Date(31, 12, 2014))
                       .set(VALIIF::valiifmoni, deposit.currency)
                       .set(VALIIF::valiiftit, deposit.type)
                       .set(VALIIF::InsId, deposit.institution)
                       .set(VALIIF::TipCamFec, filing.reportDate)
                       .set(VALIIF::valiifvnom, deposit.amount)
                       .set(VALIIF::valiifvrmo, deposit.amount)
                       .set(VALIIF::valiifadm, "S")
                       .set(VALIIF::valiifdis, "S");
        // enterDiversification later adds up this national value by institution, so it has to be
        // in the row when it is stored.
        books.add(deposit.account, row.set(VALIIF::valiifvrmn, nationalValue(books.tables, row)));
        books.takeTotal(deposit.account, pimpviif);
    }
    enterFundShares(books);
}

} // namespace example
