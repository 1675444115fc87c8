// The details of accounts by company, expense, concept, country and currency.
#include "example/books.h"

#include "accountdetail/accountdetail.h"
#include "refdata/refdata.h"

namespace example {
namespace {

// What other insurers owe, the allowance made for it, and the part that covers reserves.
constexpr struct
{
    std::string_view company;
    // The three amounts go to 1.3.5.1., 1.3.5.9.1. and 15.7. in turn. An allowance is entered with
    // its sign, so it is negative or zero.
    int owed, allowance, covering;
} recoveries[] = {{"0002", 5310400, 0, 4100000}, {"0012", 2204850, -204850, 1500000}};

constexpr struct
{
    int expense, amount;
} expenses[] = {{1, -6420500}, {3, -4118000},  {4, -7306250}, {5, -2211740},
                {8, -3904600}, {16, -1871300}, {18, -3016900}};

constexpr struct
{
    std::string_view account, text;
    int amount;
} concepts[] = {
    {"1.4.3.", "Anticipos a proveedores", 2870400},
    {"1.4.3.", "Licencias pagadas por adelantado", 1644900},
    {"1.4.8.", "Depósitos en garantía", 3210000},
    {"2.4.9.", "Honorarios a pagar", 4716350},
};

constexpr struct
{
    std::string_view account, country;
    int amount;
} countries[] = {{"8.2.1.", "DE", 21940300}, {"8.2.1.", "CH", 17264400}, {"8.2.2.", "DE", 17318400}};

// Accounts partly held in dollars.
constexpr struct
{
    std::string_view account;
    int dollars;
} inDollars[] = {{"1.1.1.", 12000}, {"1.3.4.", 900000}, {"2.1.3.", 1800000}, {"2.2.5.", 1500000}};

// The row under 1.3.5.1. goes in first, and addToTwins has to leave a row for the same company
// under the other two accounts. The inner loop looks those up and puts in amounts of their own.
void enterRecoveries(Books &books)
{
    for (const auto &recovery : recoveries) {
        auto row = Row<IMPXEMPR>().set(IMPXEMPR::ietipentco, "A").set(IMPXEMPR::ieempcod, recovery.company);
        addToTwins(books.tables, books.add("1.3.5.1.", row.set(IMPXEMPR::ieimp, recovery.owed)));
        for (const auto &[code, amount] : {std::pair("1.3.5.9.1.", recovery.allowance), {"15.7.", recovery.covering}}) {
            auto twin = books.tables.find(IMPXEMPR::iimpxemp, filing, code, books.line(code)->account.from, "A",
                                          recovery.company);
            books.tables.save(twin.value().set(IMPXEMPR::ieimp, amount));
        }
    }
    // Totals wait until the companies are all in and the twins have their final amounts.
    for (const char *code : {"1.3.5.1.", "1.3.5.9.1.", "15.7."})
        books.takeTotal(code, psumimpx);
}

} // namespace

// Each group stores its rows before its account takes the total, so these balance lines follow
// from the rows and are not typed anywhere else.
void enterDetails(Books &books)
{
    enterRecoveries(books);
    for (const auto &spent : expenses)
        books.add("4.1.3.1.5.",
                  Row<GTOSIMP>().set(GTOSIMP::gtoimpcod, spent.expense).set(GTOSIMP::gtoimpimp, spent.amount));
    books.takeTotal("4.1.3.1.5.", psumgtos);
    // Numbers run from 1 within each account: 1.4.3. gets 1 and 2, then 1.4.8. starts again at 1,
    // because a new entry of the map begins at zero.
    std::map<std::string_view, int> numbers;
    for (const auto &paid : concepts) {
        auto row = Row<DETALLE>().set(DETALLE::detnro, ++numbers[paid.account]).set(DETALLE::detdes, paid.text);
        books.add(paid.account, row.set(DETALLE::detimp, paid.amount));
        books.takeTotal(paid.account, psumdetx);
    }
    for (const auto &part : countries) {
        books.add(part.account,
                  Row<PRYSIXPA>().set(PRYSIXPA::pyspaicod, part.country).set(PRYSIXPA::pysimp, part.amount));
        books.takeTotal(part.account, pimppysm);
    }
}

// These accounts have their amounts already; their rows say in which currencies.
void splitByCurrency(Books &books)
{
    for (BalanceLine &line : books.lines) {
        if (line.detail != 'M' || line.amount.isZero())
            continue;
        // Stores one currency's part and takes the total again, so that detailTotal covers the
        // rows stored so far.
        const auto hold = [&](const char *currency, const Amount &amount) {
            auto row = Row<CTAXMONE>().set(CTAXMONE::cxmmonid, currency).set(CTAXMONE::cxmimpmo, amount);
            books.add(line.account.code, row.set(CTAXMONE::TipCamFec, filing.reportDate));
            line.detailTotal = pimpcxmm(books.tables, filing, line.account);
        };
        // Dollars go first because the national currency takes what they leave, the amount less
        // detailTotal. A dollar part worth more than its account would make that remainder
        // negative.
        for (const auto &share : inDollars)
            if (share.account == line.account.code)
                hold("US", share.dollars);
        // Rounding the units to two decimals can leave detailTotal slightly off the amount, which
        // itself stays as it was.
        if (line.account.code == "2.2.10.") // kept in readjustable units
            hold("UR", (line.amount / exchangeRate(books.tables, "UR", filing.reportDate)).rounded(2));
        else
            hold("VD", line.amount - line.detailTotal);
    }
}

} // namespace example
