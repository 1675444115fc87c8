// Adjustment coefficients: price indexes by month, in several series that replaced one another.
#include "refdata/refdata.h"

namespace {

enum Series { NationalPrices = 1, ConsumerPrices = 2, ConsumerPricesBase2010 = 4 };

} // namespace

Decimal pvarcoef(Tables &tables, Date reportDate, int month, int year)
{
    if (month < 1 || month > 12 || year <= 1900)
        return 0;
    const auto index = [&](Series series, int ofYear, int ofMonth) -> Decimal {
        const auto row = tables.find(COEFICIE::icoefici, ofYear, ofMonth, int(series));
        return row ? (*row)[COEFICIE::coefval] : 0;
    };
    const auto growth = [&](Series series) {
        return index(series, reportDate.year(), reportDate.month()) / index(series, year, month);
    };
    if (reportDate > Date(31, 12, 2012))
        return growth(ConsumerPricesBase2010).rounded(6);
    if (reportDate <= Date(31, 12, 2002))
        return growth(NationalPrices).rounded(6);
    if (year > 2002 || (year == 2002 && month == 12))
        return growth(ConsumerPrices).rounded(6);

    // An older month is carried to December 2002 by one series and from there by the other.
    const Fraction before = index(NationalPrices, 2002, 12) / index(NationalPrices, year, month);
    const Fraction since =
        index(ConsumerPrices, reportDate.year(), reportDate.month()) / index(ConsumerPrices, 2002, 12);
    return (before * since).rounded(6);
}
