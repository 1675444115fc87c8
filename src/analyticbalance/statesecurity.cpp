// The value of a state security at its filing's report date.
#include "analyticbalance/statevaluation.h"

#include "refdata/refdata.h"

#include <algorithm>

namespace {

// A security and what its valuation asks of it again and again.
struct Security
{
    // Has to stay the first member, because the others are initialised from it in the order of
    // declaration. As a reference, it also ties the security to the life of its row.
    const Row<VALESTVD> &row;
    std::string type = row[VALESTVD::ValEstTIt];
    std::string valuation = row[VALESTVD::valestvalt];
    Date reportDate = row.filing().reportDate;
    Fraction nominal = row[VALESTVD::valestvnom];
    // Stays 1 until StateValuation::of sets it, which must happen before a value is asked for.
    Fraction growth = 1; // of the indexed unit since the issue

    // Compares whole types: "LT" doesn't take in "LTUI".
    bool is(std::initializer_list<std::string_view> types) const
    {
        return std::find(types.begin(), types.end(), type) != types.end();
    }
    bool atMarket() const { return valuation == "PM"; }
    bool matured() const { return valuation == "VE"; }
    Fraction percent(const Decimal &rate) const { return nominal * rate / 100; }

    // Not quoted and without a price: its net price follows an index.
    bool byIndex() const { return row[VALESTVD::valestpres].isZero() && row[VALESTVD::valestcotm] == "N"; }
    // The net price as a percentage, scaled by the index: nominal 1000, valestneta 95 and an index
    // that went from 100 to 120 give 1140.
    Fraction indexed() const
    {
        return percent(row[VALESTVD::valestneta]) * row[VALESTVD::valestind1] / row[VALESTVD::valestind0];
    }
};

// Nominal or market value. Letters have none.
std::optional<Fraction> nominalOrMarket(const Security &security)
{
    const Row<VALESTVD> &row = security.row;
    const Decimal price = row[VALESTVD::valestpres];
    // Before the test for maturity, so even a matured letter has no value here; pcalcvev then
    // takes its nominal.
    if (security.is({"LT", "LRM"}))
        return std::nullopt;
    if (security.matured())
        return security.nominal;
    // Only a BPH at market that follows the index goes on to the cases below. Another is worth its
    // nominal with the adjustment: 1000 with valestajuv 2 gives 1020.
    if (security.is({"BPH"}) && !(security.atMarket() && security.byIndex()))
        return security.percent(100 + row[VALESTVD::valestajuv]);
    // Off the market, the price of acquisition and its two adjustments count: 97 + 1 + 0.5 on a
    // nominal of 1000 is 985, times the growth if indexed.
    if (!security.atMarket()) {
        const Decimal acquired = row[VALESTVD::valestprea] + row[VALESTVD::valestajuf] + row[VALESTVD::valestajuc];
        return security.percent(acquired) * (isIndexed(row) ? security.growth : 1);
    }
    if (isIndexed(row))
        return security.percent(price) * security.growth;
    // Reached at market only; elsewhere these types got their value above. From 31/3/2011 on, an
    // LRUI goes on to be valued like the rest.
    if (security.is({"LTUI"}) || (security.is({"LRUI"}) && security.reportDate < Date(31, 3, 2011)))
        return std::nullopt;
    if (security.byIndex() && !security.is({"BBR"}))
        return security.indexed();
    // This price is for one unit, not a percentage: nominal 10 at 50 is 500.
    if (security.is({"OHR"}))
        return security.nominal * price;
    return security.percent(security.is({"OTR", "BIP"}) ? row[VALESTVD::valotrpres] : price);
}

// What the holder would get: the value and the interest since the last payment. A letter is worth its
// price, and its nominal value once it has matured.
Amount pcalcvev(const Security &security, const std::optional<Amount> &value, const Amount &coupon)
{
    const Row<VALESTVD> &row = security.row;
    // Needed where nominalOrMarket had no value. It is rounded before the interest is added, so
    // the result is a sum of rounded amounts.
    const Fraction price = security.matured()   ? security.nominal
                           : security.byIndex() ? security.indexed()
                                                : security.percent(row[VALESTVD::valestpres]);
    // A BBR brings its whole interest in one field, which replaces the coupon and valestintn.
    const Amount interest = security.is({"BBR"}) ? row[VALESTVD::bbrintdevm] : coupon + row[VALESTVD::valestintn];
    return (value ? *value : price.rounded(2)) + interest;
}

} // namespace

bool isIndexed(const AnyRow &security)
{
    return security.text(VALESTVD::ValEstTIt) == "BEVD";
}

const StateValuation::Instrument &StateValuation::instrument(const std::string &id)
{
    // An unknown id is remembered too, as an empty Instrument with issuer 0, so it isn't looked up
    // again. The references handed out stay valid while the map grows.
    if (const auto known = instruments_.find(id); known != instruments_.end())
        return known->second;
    const auto row = tables_.find(INSTRUME::iinstrum, id);
    return instruments_[id] =
               row ? Instrument{(*row)[INSTRUME::ItrFchEmi], (*row)[INSTRUME::ItrIdInsEm]} : Instrument();
}

const Decimal &StateValuation::quote(Date date)
{
    if (const auto known = quotes_.find(date); known != quotes_.end())
        return known->second;
    return quotes_[date] = pcotizac(tables_, date);
}

// Builds a valuation for this one call, so nothing is remembered for the next. Loops should keep a
// StateValuation instead.
StateSecurityValue valueOf(Tables &tables, const Row<VALESTVD> &security, std::string_view issued)
{
    return StateValuation(tables).of(security, std::string(issued));
}

StateSecurityValue StateValuation::of(const Row<VALESTVD> &row, const std::string &issued)
{
    const Filing filing = row.filing();
    StateSecurityValue worth;
    worth.unitNow = quote(filing.reportDate);
    // The date of issue comes from the instrument in `issued`, while the issuer is looked up
    // further down by the row's own ItrId. The two may differ.
    worth.unitAtIssue = quote(instrument(issued).issued);

    Security security{row};
    // With the unit at 2 on issue and at 3 now, the growth is 1.5.
    security.growth = worth.unitNow / worth.unitAtIssue;
    const Fraction coupon = security.percent(row[security.is({"BIP"}) ? VALESTVD::valotrcupc : VALESTVD::valestcupc]);
    // Rounded here, since the interest and the realisation below are built on the rounded coupon.
    worth.coupon = (isIndexed(row) ? coupon * security.growth : coupon).rounded(2);
    worth.withInterest = row[VALESTVD::valbhvvefm] + (security.is({"OTR"}) ? row[VALESTVD::valotrintm] : worth.coupon);
    // Stays empty where there is no value, which tells pcalcvev to use the price. A 0 would be
    // taken for a real value; it goes into worth.value only.
    std::optional<Amount> value;
    if (const auto exact = nominalOrMarket(security))
        value = exact->rounded(2);
    worth.value = value.value_or(0);
    worth.realisation = pcalcvev(security, value, worth.coupon);

    // The mortgage bank's securities once counted with their stored value.
    const bool stored = filing.reportDate < Date(30, 3, 2003) && instrument(row[VALESTVD::ItrId]).issuer == 91 &&
                        !security.is({"BBR"}) && !(filing.company == "0001" && filing.reportDate == Date(31, 12, 2002));
    // Converts the stored value or the calculated one at the row's rate and rounds again.
    // worth.realisation itself keeps the calculated value in either case.
    worth.realisationNational =
        ((stored ? worth.withInterest : worth.realisation) * row[VALESTVD::valesttc]).rounded(2);
    return worth;
}
