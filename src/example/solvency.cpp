// The monthly premiums and claims of the three years up to the report date.
#include "example/books.h"

namespace example {
namespace {

// The amounts of the report month, near a third of the quarter's in the balance.
constexpr struct
{
    std::string_view type;
    int premiums;
} premiums[] = {{"G", 139600000}, {"V", 14900000}, {"A", 10200000}, {"C", 39900000}};

constexpr struct
{
    std::string_view type;
    int paid, cededPercent;
} claims[] = {{"G", 52900000, 29}, {"V", 5650000, 27}, {"R", 5650000, 27}};

// Business grew by some ten per cent a year, and no month is like the one before.
Amount earlier(int amount, int monthsBack, int permille)
{
    const int swing = (monthsBack * 37 + permille) % 61 - 30;
    return (Fraction(amount) * (1000 - 7 * monthsBack + swing) / 1000 * permille / 1000).rounded(2);
}

} // namespace

void enterSolvency(Books &books)
{
    Group rows(books.tables);
    for (const auto &table : premiums)
        rows.insert(Row<SOLVPRI>().set(filing).set(SOLVPRI::SolvPriTip, table.type));
    for (const auto &table : claims)
        rows.insert(Row<SOLVSIN>().set(filing).set(SOLVSIN::SolvSinTip, table.type));

    for (int back = 35; back >= 0; --back) {
        const Date day = filing.reportDate.plusMonths(-back);
        for (const auto &table : premiums) {
            auto line = Row<SOLVPRI1>().set(filing).set(SOLVPRI1::SolvPriTip, table.type);
            line.set(SOLVPRI1::SolvPriAni, day.year()).set(SOLVPRI1::SolvPriMes, day.month());
            line.set(SOLVPRI1::solvpripri, earlier(table.premiums, back, 1000));
            rows.insert(line.set(SOLVPRI1::solvprianu, earlier(table.premiums, back, 50)));
        }
        for (const auto &table : claims) {
            auto line = Row<SOLVSIN1>().set(filing).set(SOLVSIN1::SolvSinTip, table.type);
            line.set(SOLVSIN1::SolvSinAni, day.year()).set(SOLVSIN1::SolvSinMes, day.month());
            line.set(SOLVSIN1::solvsinsin, earlier(table.paid, back, 1000));
            line.set(SOLVSIN1::solvsingto, earlier(table.paid, back, 53));
            line.set(SOLVSIN1::solvsinsrt, earlier(table.paid, back, 26));
            rows.insert(line.set(SOLVSIN1::solvsinsrp, earlier(table.paid, back, table.cededPercent * 10)));
        }
    }
    rows.commit();
}

} // namespace example
