// What the company holds in banks.
#include "example/books.h"

#include "institutionsecurities/institutionsecurities.h"

namespace example {
namespace {

constexpr struct
{
    std::string_view account, name;
    int institution;
    std::string_view type, currency;
    int amount;
} deposits[] = {
    {"1.1.2.", "Cuenta 001-44770", 10, "CCTE", "VD", 18406900},
    {"1.1.2.", "Cuenta 120-9015", 11, "CCTE", "US", 214300},
    {"1.1.3.", "Caja 55-70812", 10, "CAHO", "US", 385000},
    {"1.2.4.", "Plazo 88120", 12, "PFIJO", "VD", 64000000},
};

} // namespace

void enterDeposits(Books &books)
{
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
        books.add(deposit.account, row.set(VALIIF::valiifvrmn, nationalValue(books.tables, row)));
        books.takeTotal(deposit.account, pimpviif);
    }
}

} // namespace example
