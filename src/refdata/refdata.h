// Reference data that every filing rests on: exchange rates and adjustment coefficients.
// windows.h has its windows, fields.h what forms and lists show of it.
#pragma once

#include "tables/tables.h"

#include <map>

// The filing in force: that of the last company-data row. Nothing in a folder without filings.
std::optional<Filing> filingInForce(Tables &tables);

// A filing and the one that follows it at the change of period.
struct NextPeriod
{
    Filing from, to;

    bool yearEnd() const { return to.reportDate.year() > from.reportDate.year(); }
};

// Whether filings of a report date have a table of the list of tables.
bool appliesAt(const Row<TABLAS> &table, Date reportDate);

// The long name of a filing's company; blank when it isn't known.
std::string companyName(Tables &tables, const Filing &filing);

// National currency for one unit of a currency at exactly this date; 0 where no rate is stored.
Decimal exchangeRate(Tables &tables, std::string_view currency, Date date);

// The same for work over many rows: each rate is looked up once.
class Rates
{
public:
    explicit Rates(Tables &tables) : tables_(tables) {}

    const Decimal &of(const std::string &currency, Date date);
    Amount national(const Amount &amount, const std::string &currency, Date date) // in cents
    {
        return (amount * of(currency, date)).rounded(2);
    }

private:
    Tables &tables_;
    std::map<std::pair<std::string, Date>, Decimal> known_;
};

// Ends every message about a rate that is missing.
inline constexpr char whereRatesAre[] = "\nIngréselo en Tablas Basicas › Tipos de Cambio.";

// The fields in which a row holds an amount in some currency, and the day of the rate that values it.
struct Valued
{
    AnyField amount, currency, day;

    Decimal rate(Tables &tables, const AnyRow &row) const // 0 where none is stored
    {
        return exchangeRate(tables, row.text(currency), row.date(day));
    }
    Amount national(Tables &tables, const AnyRow &row) const
    {
        return (row.decimal(amount) * rate(tables, row)).rounded(2);
    }
};

inline constexpr char indexedUnit[] = "UI"; // its quotes stand among the rates

// The quote of the indexed unit valid at a date: the last one stored up to then, else 0.
Decimal pcotizac(Tables &tables, Date date);

// The factor that brings an amount of a past month to the value of the report date's month.
Decimal pvarcoef(Tables &tables, Date reportDate, int month, int year);

// Why a rate can't be deleted, in the user's language: some row is valued with it. Empty: none is.
std::string rateInUse(Tables &tables, std::string_view currency, Date date);

// Runs after a rate was stored: some investments of the filing in force keep a copy of it, or values in
// national currency, which follow it here. Returns those that did, with this change, which can so be undone.
std::vector<AnyRow> qzu86(Tables &tables, std::string_view currency, Date date);

// The same for one of them and the rate that it is valued with.
void followRate(Row<VALEMPU> &security, const Decimal &rate);
void followRate(Row<VALIIF> &deposit, const Decimal &rate);
void followRate(Row<CUOTAPAR> &shares, const Decimal &rate);
void followRate(Row<VALINMOB> &property, const Decimal &rate);
void followRate(Row<VALESTVD> &security, const Decimal &rate);

// A tag through which rows of another table are found that need a row, and what users call that table.
struct Dependant
{
    AnyTag tag;
    std::string_view label;
};

// Refuses a deletion while a dependant has a row whose key begins with these parts: names the first
// such table in the user's language. Empty: nothing stands in the way.
template <class... Parts>
std::string refuseDeletion(Tables &tables, std::span<const Dependant> dependants, const Parts &...parts)
{
    for (const Dependant &dependant : dependants) {
        KeyStart key(dependant.tag);
        (key.add(parts), ...);
        if (tables.rows(key).first())
            return "Eliminacion invalida, hay informacion en" + std::string(dependant.label);
    }
    return {};
}
