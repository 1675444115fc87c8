// Exchange rates, and what is valued with them.
#include "refdata/refdata.h"

std::optional<Filing> filingInForce(Tables &tables)
{
    const auto last = tables.rows(PARAME::inotaste).backward().first();
    if (!last)
        return std::nullopt;
    Filing filing = last->filing();
    // Whichever transfer the last row belongs to, the filing is returned with transfer 0.
    filing.transfer = 0;
    return filing;
}

// The end is the first day on which the table no longer applies. With a start of 01/01/2005 and an
// end of 01/01/2010, a report of 31/12/2009 has it and one of 01/01/2010 doesn't. An empty end
// leaves it open.
bool appliesAt(const Row<TABLAS> &table, Date reportDate)
{
    const Date end = table[TABLAS::tabfchhas];
    return table[TABLAS::tabfchdes] <= reportDate && (end.empty() || reportDate < end);
}

std::string companyName(Tables &tables, const Filing &filing)
{
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    return company ? (*company)[EMPRESAS::empnomlar] : "";
}

// A stored rate of 0 counts as none. "VD" then falls back to 1, but a rate stored for it goes
// first.
Decimal exchangeRate(Tables &tables, std::string_view currency, Date date)
{
    const auto rate = tables.find(TIPOCAMB::itipocam, currency, date);
    if (rate && !(*rate)[TIPOCAMB::TipCamImp].isZero())
        return (*rate)[TIPOCAMB::TipCamImp];
    return currency == "VD" ? 1 : 0;
}

// A missing rate is remembered as 0 too, so a rate stored later isn't noticed by the same object.
// The reference stays valid as long as the object lives, because a map doesn't move its entries
// when others are added.
const Decimal &Rates::of(const std::string &currency, Date date)
{
    const auto [known, isNew] = known_.try_emplace({currency, date});
    if (isNew)
        known->second = exchangeRate(tables_, currency, date);
    return known->second;
}

Decimal pcotizac(Tables &tables, Date date)
{
    // Reads backward from the date, passing over quotes of 0. With 5.10 on 1 March and 0 on 2
    // March, 3 March gives 5.10, where exchangeRate would find nothing for that day.
    const auto quotes = tables.rows(TIPOCAMB::itipocam, indexedUnit).backward();
    for (const auto &quote : quotes.from(Tables::key(TIPOCAMB::itipocam, indexedUnit, date)))
        if (!quote[TIPOCAMB::TipCamImp].isZero())
            return quote[TIPOCAMB::TipCamImp];
    return 0;
}

std::string rateInUse(Tables &tables, std::string_view currency, Date date)
{
    // Each tag's key must begin with currency and date, in that order, since the search is built
    // from these parts. The labels bring their own spaces, because the message joins them on
    // without one.
    static constexpr Dependant valued[] = {
        {CREDTARJ::icredta1, " CredTarj "},      {VALINMOB::ivalinm2, " ValInmo1 "},
        {VALIIF::ivaliif2, " ValIif "},          {VALEXT3::ivalex27, " ValExt3 "},
        {VALEXTR::ivalex22, " ValExtr "},        {VALEXT::ivalext1, " ValExt "},
        {PRIMXMON::iprimxm1, " PrimxMon "},      {INSTRREG::iinstrr1, " InstrRegMon "},
        {CUOTAPAR::icuotap1, " CuotapartesFI "}, {CTCTERA::ictcter1, " CtCteRA "},
        {CTAXMONE::ictaxmo1, " CtaxMone "},      {CTACTERP::ictacte3, " CtaCteRP "},
        {CCTECO::iccteco1, " CCteCO "},          {VALEMPU::ivalemp1, " valempu "},
    };
    return refuseDeletion(tables, valued, currency, date);
}

namespace {

// Without a rate, or without an amount in the row's currency, the stored value is the best there is.
template <class Table>
void follow(Row<Table> &row, Field<Table, Decimal> national, Field<Table, Decimal> amount, const Decimal &rate)
{
    if (!rate.isZero() && !row[amount].isZero())
        row.set(national, (row[amount] * rate).rounded(2));
}

} // namespace

// This table keeps both the rate and three values made with it. A rate of 0 leaves all four as
// they were.
void followRate(Row<VALEMPU> &security, const Decimal &rate)
{
    if (!rate.isZero())
        security.set(VALEMPU::TipCamImp, rate);
    follow(security, VALEMPU::AccVRMN, VALEMPU::AccVrMO, rate);
    follow(security, VALEMPU::ValEmpVrMN, VALEMPU::ValEmpVrMO, rate);
    follow(security, VALEMPU::ValENCVRMN, VALEMPU::ValENCVRMO, rate);
}

void followRate(Row<VALIIF> &deposit, const Decimal &rate)
{
    follow(deposit, VALIIF::valiifvrmn, VALIIF::valiifvrmo, rate);
}

void followRate(Row<CUOTAPAR> &shares, const Decimal &rate)
{
    follow(shares, CUOTAPAR::cfiimpmn, CUOTAPAR::cfiimpmo, rate);
}

void followRate(Row<VALINMOB> &property, const Decimal &rate)
{
    follow(property, VALINMOB::valinmres, VALINMOB::valinmresm, rate);
}

// Only the copied rate is replaced here; no value in national currency is recalculated.
void followRate(Row<VALESTVD> &security, const Decimal &rate)
{
    if (!rate.isZero())
        security.set(VALESTVD::valesttc, rate);
}

// All tables share one Group and one commit. The rows are returned as changed, so that a caller
// can take back just this change.
std::vector<AnyRow> qzu86(Tables &tables, std::string_view currency, Date date)
{
    std::vector<AnyRow> followed;
    const std::optional<Filing> filing = filingInForce(tables);
    if (!filing)
        return followed;
    const Decimal rate = exchangeRate(tables, currency, date);
    Group changes(tables);
    // Works on a copy, and the row's type picks the followRate that fits.
    const auto follow = [&](const auto &stored) {
        auto row = stored;
        followRate(row, rate);
        // Rows of other filings keep the values they were reported with. A row that the rate
        // doesn't alter is neither saved nor returned.
        if (row.filing() != *filing || !row.changed())
            return;
        followed.push_back(row);
        changes.save(std::move(row));
    };
    std::ranges::for_each(tables.rows(VALEMPU::ivalemp1, currency, date), follow);
    std::ranges::for_each(tables.rows(VALIIF::ivaliif2, currency, date), follow);
    std::ranges::for_each(tables.rows(CUOTAPAR::icuotap1, currency, date), follow);
    std::ranges::for_each(tables.rows(VALINMOB::ivalinm2, currency, date), follow);
    // State securities are found through their filing and not by currency and date, so the
    // currency is compared row by row.
    if (date == filing->reportDate) // the day whose rate a state security has
        for (const auto &security : tables.rows(VALESTVD::ivalestu, *filing))
            if (security[VALESTVD::ValEstMonI] == currency)
                follow(security);
    changes.commit();
    return followed;
}
