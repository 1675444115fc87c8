// The steps of the change of period.
#include "periodchange/periodchange.h"

#include "balancewindow/balancewindow.h"
#include "periodchange/rules.h"
#include "screen/holding.h"

#include <algorithm>
#include <set>

namespace {

using Change = OpenTable::Change::Kind;

// All rows of a company and report date, whatever their transfer, in the order in which they were stored.
std::vector<AnyRow> rowsOfDate(Tables &tables, const TableDefinition &table, const Filing &filing)
{
    // A table for which filingOrder finds no order gives an empty result, so callers can pass
    // tables of the catalogue that hold no filings.
    std::vector<AnyRow> rows;
    if (const AnyTag order = filingOrder(table)) {
        // The pattern exists to lend its key values: the first three parts of the order are entity
        // type, company and report date in some sequence, as filingOrder guarantees, so three
        // parts match the date and leave the transfer open.
        AnyRow pattern(table);
        pattern.setFiling(filing);
        for (const AnyRow &row : tables.rows(KeyStart(order).addFrom(pattern, 3)))
            rows.push_back(row);
    }
    // The rows arrive in the order of the key. Sorting by number restores the order of storage,
    // which the copies then keep when they are inserted.
    std::ranges::sort(rows, {}, &AnyRow::number);
    return rows;
}

// Rows behind accounts go to the lines that succeed theirs, where those have a panel to show them.
void followAccounts(std::vector<AnyRow> &rows, const std::map<Account, Account> &successors)
{
    std::vector<AnyRow> following;
    for (AnyRow &row : rows) {
        const int code = row.table().field("ImpCtaCod"), from = row.table().field("ImpCtaFecD");
        // A table without an account code leaves here at its first row, with the batch untouched.
        // An empty batch skips the loop and stays empty.
        if (code < 0)
            return;
        // The key is the account's code with its start date. A row whose account has no successor
        // is not collected and so drops out of the new filing; for the others the start date is
        // replaced and the code stays as it was.
        if (const auto next = successors.find({row.text(code), row.date(from)}); next != successors.end()) {
            following.push_back(row);
            following.back().setDate(from, next->second.from);
        }
    }
    rows = std::move(following);
}

// Amounts are kept in cents; rates and prices, which value nothing by themselves, have more decimals.
bool holdsAmount(const AnyRow &row)
{
    const std::span<const FieldDefinition> fields = row.table().fields;
    // One amount other than zero is enough, whatever its sign. A row of zeros needs no rate, since
    // it is worth zero at any.
    for (std::size_t field = 0; field < fields.size(); ++field)
        if (fields[field].decimals == 2 && !row.decimal(int(field)).isZero())
            return true;
    return false;
}

// Adds to `unrated` the currencies whose rate is missing for some amount.
void revalue(Tables &tables, const CarryRule &rule, std::vector<AnyRow> &rows, Date date,
             std::set<std::string> &unrated)
{
    for (AnyRow &row : rows) {
        // The day moves before the currency is looked at, so rows without a currency get the new
        // date too. A rule may have a currency and no rateDay, as that of VALESTVD does.
        if (rule.rateDay)
            row.setDate(rule.rateDay, date);
        const std::string currency = row.text(rule.currency);
        if (currency.empty())
            continue;
        // A rate of zero stands for a missing one. The currency is collected instead of thrown at
        // once, so that one message can name those of several tables.
        const Decimal rate = exchangeRate(tables, currency, date);
        if (rate.isZero() && holdsAmount(row))
            unrated.insert(currency);
        // Indexed rows depend on two quotes, that of their currency and that of the indexed unit,
        // and either can be missing by itself.
        if (rule.indexed != nullptr && rule.indexed(row) && holdsAmount(row) &&
            exchangeRate(tables, indexedUnit, date).isZero())
            unrated.insert(indexedUnit);
        // This also runs with a rate of zero. Where an amount depended on it, refuseUnrated throws
        // before the rows are written.
        if (rule.follow)
            rule.follow(row, rate);
    }
}

// Throws a single message for the whole change. The set has already sorted the currencies and
// merged repeats; when it is empty the function returns quietly.
void refuseUnrated(const std::set<std::string> &currencies, Date date)
{
    std::string names;
    for (const std::string &currency : currencies)
        names += (names.empty() ? "" : ", ") + currency;
    if (!names.empty())
        throw std::runtime_error("Falta el tipo de cambio al " + date.shown() + " de: " + names + whereRatesAre);
}

// Maps an old account to the one that takes over its detail. Lines that take none, or whose new
// account has no panel, are left out, and followAccounts then drops the rows behind them. If two
// lines took the detail of one account, the later would win.
std::map<Account, Account> successorsOf(const std::vector<CarriedLine> &lines, const Filing &filing)
{
    std::map<Account, Account> successors;
    for (const CarriedLine &carried : lines)
        if (carried.takesDetailOf &&
            detailRoute(filing, carried.line.account.code, carried.line.detail).panel != nullptr)
            successors[*carried.takesDetailOf] = carried.line.account;
    return successors;
}

// The detail rows must be stored by now.
std::vector<AnyRow> withDetailTotals(Tables &tables, const std::vector<CarriedLine> &lines)
{
    std::vector<AnyRow> rows;
    for (const CarriedLine &carried : lines)
        rows.push_back(withDetailTotal(tables, carried.row, carried.line));
    return rows;
}

} // namespace

// Starting from the following day makes the end of a quarter lead to the next one: 31 December
// 2005 gives 1 January 2006, (1 + 2) / 3 * 3 = 3, so 31 March 2006. A date inside a quarter gives
// the end of that quarter: 15 May gives (5 + 2) / 3 * 3 = 6, so 30 June.
Date pfechas(Date reportDate)
{
    const Date day = reportDate.plusDays(1);
    return Date(1, (day.month() + 2) / 3 * 3, day.year()).endOfMonth();
}

PeriodChange::PeriodChange(Tables &tables, const Filing &from, Date next)
    : tables_(tables), from_(from), to_{from.entityType, from.company, next, 0}
{
    constexpr char notInForce[] = "El período actual ya no es el que se muestra";
    // An empty result differs from every filing, so this refuses as well when no filing is in
    // force.
    if (filingInForce(tables) != from)
        throw std::runtime_error(notInForce);
    // An equal date must be refused too: removeNewRows deletes by report date whatever the
    // transfer, and would otherwise delete the filing that is being carried.
    if (next <= from.reportDate)
        throw std::runtime_error("La fecha del próximo periodo debe ser posterior a la actual");
    company_ = tables.find(PARAME::inotaste, from.entityType, from.company, from.reportDate).value_or(company_);
    if (const Refusal why = holdRow(tables, company_, hold_))
        throw std::runtime_error(toText(*why));
    if (filingInForce(tables) != from) // whoever held the row before may have changed the period
        throw std::runtime_error(notInForce);
    // The settings are read once, so pinictab and pactpara agree on them: a table that was left
    // out of the copy is one whose old rows are deleted later.
    settings_ = periodSettings(tables, from);
}

// A table that holds another's lines obeys the setting of that header, as ECOTRCOM does that of
// ESTCOB. A table without a setting is not emptied.
bool PeriodChange::emptied(const TableDefinition &table) const
{
    const TableDefinition *header = carryRule(table).header;
    return std::ranges::any_of(settings_, [name = (header != nullptr ? *header : table).name](const AnyRow &setting) {
        return setting.text(TABLAS1::tabnom) == name && setting.text(TABLAS1::tabzap) == "S";
    });
}

PeriodChange::Batch PeriodChange::oldRows(const TableDefinition &table)
{
    Batch rows = rowsOfDate(tables_, table, from_);
    // rowsOfDate spans the transfers of the date. Comparing the whole filing keeps rows of the
    // others from being copied here or deleted by pactpara.
    std::erase_if(rows, [&](const AnyRow &row) { return row.filing() != from_; });
    return rows;
}

// As the table's rule leaves them, under the new filing's key.
PeriodChange::Batch PeriodChange::carriedRows(const TableDefinition &table)
{
    const CarryRule rule = carryRule(table);
    const NextPeriod period{from_, to_};
    // Whether the table applies is judged at the new report date, so one that ends between the two
    // periods isn't carried. A table that TABLAS doesn't list passes this test.
    const auto listed = tables_.find(TABLAS::itablas, table.name);
    if (rule.copied == CarryRule::Never || (rule.copied == CarryRule::WithinYear && period.yearEnd()) ||
        emptied(table) || (listed && !appliesAt(*listed, to_.reportDate)))
        return {};
    Batch rows = oldRows(table);
    // The rule may change the number of rows, and can make one where there was none, as begunAnew
    // does.
    if (rule.carry)
        rule.carry(tables_, period, rows);
    // The key is set last because the rule expects the old one, and so that rows the rule has made
    // get the new key as well.
    for (AnyRow &row : rows)
        row.setFiling(to_);
    return rows;
}

// Stores or deletes one batch in a group of its own. Since batches are committed one after
// another, a failure in a later one leaves the earlier ones stored, which is why pinictab cleans
// up.
void PeriodChange::write(Change kind, const Batch &rows)
{
    // The table's name is taken from the first row, so an empty batch has to leave before that.
    if (rows.empty())
        return;
    tables_.progress().say((kind == Change::Insert ? "Grabando " : "Eliminando datos de ") +
                           std::string(rows.front().table().name));
    Group changes(tables_);
    for (const AnyRow &row : rows)
        changes.add(kind, row);
    changes.commit();
}

// Goes through the whole catalogue, not just the batches at hand, because leftovers may lie in
// tables that the present settings would skip. It clears by date alone, so it must not run once
// pactpara has put the new filing in force.
void PeriodChange::removeNewRows()
{
    for (const TableDefinition &table : catalogue)
        write(Change::Remove, rowsOfDate(tables_, table, to_));
}

// Builds the batches in memory first, then checks the rates, clears leftovers and writes. Whatever
// can be refused for a missing rate is thus refused while the stored data are still as they were.
void PeriodChange::pinictab()
{
    tables_.progress().say("Preparando el próximo periodo");
    const std::vector<CarriedLine> lines = carriedLines(tables_, company_, to_);
    const std::map<Account, Account> successors = successorsOf(lines, to_);
    std::vector<Batch> batches;
    std::set<std::string> unrated;
    for (const TableDefinition &table : catalogue) {
        // The company data are left to pactpara, whose insert puts the filing in force. The
        // balance is written at the end, from the carried lines.
        if (&table == PARAME::definition || &table == BALANCE::definition || !filingOrder(table))
            continue;
        // The reference holds until the next emplace_back, which may move the batches.
        Batch &rows = batches.emplace_back(carriedRows(table));
        // This comes before the revaluation so that rows which are dropped here don't ask for a
        // rate.
        followAccounts(rows, successors);
        if (const CarryRule rule = carryRule(table); rule.currency)
            revalue(tables_, rule, rows, to_.reportDate, unrated);
    }
    refuseUnrated(unrated, to_.reportDate);

    removeNewRows(); // a crash left them
    try {
        for (const Batch &rows : batches)
            write(Change::Insert, rows);
        write(Change::Insert, withDetailTotals(tables_, lines));
    } catch (...) {
        try {
            removeNewRows();
        } catch (...) { // the first reason is the one to tell, and the next change removes them
        }
        // The inner handler has ended by now, so this throws the first exception again and not one
        // from the cleaning.
        throw;
    }
}

// Call it after pinictab has returned: the insert makes the new filing the one in force, so its
// other tables must already be complete.
void PeriodChange::pactpara()
{
    // The new data go into a separate row, and company_ stays the old one, through which the memo
    // is read.
    auto company = Row<PARAME>();
    company.takeLike(company_);
    write(Change::Insert, {company.set(to_).set(PARAME::parmemo, tables_.memo(company_, PARAME::parmemo))});
    // Deleting comes after the insert. If it fails, the new period is in force and some old rows
    // remain, which is the case PeriodWindow::change reports by its own message.
    for (const TableDefinition &table : catalogue)
        if (emptied(table))
            write(Change::Remove, oldRows(table));
    tables_.progress().say("");
}
