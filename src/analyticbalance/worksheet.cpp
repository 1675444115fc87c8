// A filing's balance as its user works on it.
#include "analyticbalance/analyticbalance.h"

#include "tables/text.h"

#include <algorithm>
#include <functional>
#include <stdexcept>

namespace {

constexpr std::string_view byCurrency = "MONEDA";
constexpr Date currencyDetails(30, 6, 2003); // later filings have them

char detailOf(const std::string &kind, Date reportDate)
{
    if (trimmed(kind).empty())
        return ' ';
    if (!sameName(trimmed(kind), byCurrency))
        return '*';
    return reportDate > currencyDetails ? 'M' : ' ';
}

bool isShown(const Row<BALANCE> &row)
{
    return row[BALANCE::impctavis] == "S";
}

// The filing's lines that pass, by code. An account may lack its chart entry.
std::vector<BalanceLine> lines(Tables &tables, const Filing &filing,
                               const std::function<bool(const Row<BALANCE> &, const Row<PLANCTA> *)> &wanted)
{
    const std::map<Account, Row<PLANCTA>> chart = wholeChart(tables);
    std::vector<BalanceLine> found;
    for (const auto &row : tables.rows(BALANCE::ibalanc2, filing)) {
        const auto known = chart.find({row[BALANCE::ImpCtaCod], row[BALANCE::ImpCtaFecD]});
        const Row<PLANCTA> *entry = known == chart.end() ? nullptr : &known->second;
        if (wanted(row, entry))
            found.push_back(lineOf(row, entry));
    }
    return found;
}

// As texts, "1.2.10." would come before "1.2.2.".
std::vector<BalanceLine> inChartOrder(std::vector<BalanceLine> lines)
{
    std::ranges::stable_sort(lines, {}, &BalanceLine::place);
    return lines;
}

// What another user has stored since a line was read stays, and shows: nobody writes over what he hasn't seen.
std::vector<std::string> yieldToOthers(Tables &tables, const Filing &filing, std::vector<BalanceLine> &lines)
{
    std::vector<std::string> told;
    std::map<Account, Amount> now;
    if (std::ranges::any_of(lines, [](const BalanceLine &line) { return line.amount != line.stored; }))
        for (const auto &row : tables.rows(BALANCE::ibalanc2, filing))
            now.emplace(Account{row[BALANCE::ImpCtaCod], row[BALANCE::ImpCtaFecD]}, row[BALANCE::impperact]);
    for (BalanceLine &line : lines) {
        const auto theirs = now.find(line.account);
        if (line.amount == line.stored || theirs == now.end() || theirs->second == line.stored ||
            theirs->second == line.amount)
            continue;
        told.push_back("Cuenta " + line.account.code + ": otro usuario grabó " + theirs->second.shown(2) +
                       ". El importe que usted escribió, " + line.amount.shown(2) + ", no se grabó");
        line.amount = line.stored = theirs->second;
    }
    return told;
}

} // namespace

BalanceLine lineOf(const Row<BALANCE> &row, const Row<PLANCTA> *entry)
{
    BalanceLine line;
    line.account = {row[BALANCE::ImpCtaCod], row[BALANCE::ImpCtaFecD]};
    line.amount = line.stored = row[BALANCE::impperact];
    line.previous = row[BALANCE::impperant];
    line.detailTotal = row[BALANCE::impdetcal];
    line.shown = isShown(row);
    if (entry) {
        line.name = (*entry)[PLANCTA::basctades];
        line.detail = detailOf((*entry)[PLANCTA::basctadet], row[BALANCE::ImpFecInf]);
        line.place = (*entry)[PLANCTA::basctasec];
        line.parent = (*entry)[PLANCTA::ctaintsec];
        line.rank = (*entry)[PLANCTA::basctalar];
    }
    return line;
}

std::vector<BalanceLine> allLines(Tables &tables, const Filing &filing)
{
    return lines(tables, filing, [](const auto &, auto) { return true; });
}

std::vector<BalanceLine> shownLines(Tables &tables, const Filing &filing)
{
    return inChartOrder(lines(tables, filing, [](const auto &row, auto) { return isShown(row); }));
}

std::vector<BalanceLine> shownChildren(Tables &tables, const Filing &filing, const Account &parent)
{
    return inChartOrder(lines(tables, filing, [&](const auto &row, const Row<PLANCTA> *entry) {
        return isShown(row) && entry && (*entry)[PLANCTA::ctaintcod] == parent.code &&
               (*entry)[PLANCTA::ctaintfecd] == parent.from;
    }));
}

void rollUp(std::vector<BalanceLine> &lines)
{
    std::vector<BalanceLine *> upward;
    for (BalanceLine &line : lines)
        upward.push_back(&line);
    std::ranges::stable_sort(upward, std::greater(), &BalanceLine::rank);
    std::map<int, Amount> sums; // of shown children, by the parent's place
    for (BalanceLine *line : upward) {
        if (const auto sum = sums.find(line->place); sum != sums.end())
            line->amount = sum->second;
        if (line->parent != 0)
            sums[line->parent] += line->amount;
    }
}

std::vector<std::string> storeAmounts(Tables &tables, const Filing &filing, std::vector<BalanceLine> &lines)
{
    std::vector<std::string> told = yieldToOthers(tables, filing, lines);
    AmountsByCode changed;
    for (const BalanceLine &line : lines)
        if (line.amount != line.stored)
            changed.emplace_back(line.account.code, line.amount);
    const std::vector<std::string> missing = pactporc(tables, filing, changed);
    for (BalanceLine &line : lines)
        if (missing.empty() || tables.find(BALANCE::ibalanc2, filing, line.account.code))
            line.stored = line.amount;
    told.insert(told.end(), missing.begin(), missing.end());
    return told;
}

std::vector<std::string> storeTotals(Tables &tables, const Filing &filing)
{
    std::vector<BalanceLine> lines = shownLines(tables, filing);
    rollUp(lines);
    return storeAmounts(tables, filing, lines);
}

std::vector<std::string> storeChildren(Tables &tables, const Filing &filing, std::vector<BalanceLine> &children)
{
    std::vector<std::string> told = yieldToOthers(tables, filing, children);
    for (BalanceLine &child : children) {
        if (child.amount == child.stored)
            continue;
        pactimp(tables, filing, child.account, child.amount);
        if (tables.find(BALANCE::ibalanc2, filing, child.account.code, child.account.from))
            child.stored = child.amount;
    }
    return told;
}
