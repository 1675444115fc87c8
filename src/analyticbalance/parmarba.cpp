// A filing's balance lines follow the chart of accounts, and the company's business decides which of
// them are shown.
#include "analyticbalance/analyticbalance.h"

namespace {

// Brings a filing's balance lines into step with the chart and decides which are shown. parmarba
// has followChart insert and remove lines first and then calls pctavis, so that new lines are
// judged too. pctavis takes its judgement from shownAccounts, while pverctas makes its own without
// regard to branches. Both judge by account version into a map, which pactvisi then stores.
bool open(Date from, Date until, Date date)
{
    // An empty end means an open one here, whereas inForce rejects an entry without an end.
    return from <= date && (until.empty() || until >= date);
}

void say(Tables &tables, std::string_view what, const Row<PLANCTA> &entry)
{
    tables.progress().say(std::string(what) + entry[PLANCTA::basctacod] + " " + entry[PLANCTA::basctades]);
}

void followChart(Tables &tables, const Filing &filing)
{
    std::map<Account, Row<BALANCE>> lines;
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing))
        lines.emplace(Account{line[BALANCE::ImpCtaCod], line[BALANCE::ImpCtaFecD]}, line);
    Group changes(tables);
    // The chart drives the loop, so a line whose account version isn't in the chart at all is
    // neither removed nor changed.
    for (const auto &entry : tables.rows(PLANCTA::uplancta)) {
        const Account account = accountOf(entry);
        tables.progress().say(account.code);
        const auto line = lines.find(account);
        const bool wanted = inForce(entry, filing.reportDate);
        if (wanted && line == lines.end())
            changes.insert(paltabal(tables, filing, account, 0, 0));
        else if (!wanted && line != lines.end())
            changes.remove(line->second);
    }
    changes.commit();
}

// Accounts that belong to branches, and whether the filing is authorised in any of them.
std::map<Account, bool> accountsOfBranches(Tables &tables, const Filing &filing, Date date)
{
    std::set<int> authorised;
    for (const auto &branch : tables.rows(RAMASAUT::iparame2, filing, 0))
        if (open(branch[RAMASAUT::parramfecd], branch[RAMASAUT::parramfech], date))
            authorised.insert(branch[RAMASAUT::parramsec]);
    std::map<Account, bool> accounts;
    // A new map entry starts as false, and one authorised branch is enough to make it true. With
    // branches 3 and 7 on an account and only 7 authorised, the result is true. Accounts without a
    // row in INCLUIR don't get into the map, which callers read as belonging to no branch.
    for (const auto &branch : tables.rows(INCLUIR::iplanct2))
        accounts[{branch[INCLUIR::basctacod], branch[INCLUIR::basctafecd]}] |=
            authorised.contains(branch[INCLUIR::ctaramsec]);
    return accounts;
}

} // namespace

void parmarba(Tables &tables, const Filing &filing)
{
    try {
        // Only a cancellation is followed by a judgement here; another error leaves at once and
        // the flags stay as they are.
        followChart(tables, filing);
    } catch (const Cancelled &) {
        pctavis(tables, filing); // whatever lines there are must be judged
        throw;
    }
    pctavis(tables, filing);
}

void pctavis(Tables &tables, const Filing &filing)
{
    // Without company data nothing is judged, and the lines keep their flags.
    if (const auto company = tables.find(PARAME::inotaste, filing, 0))
        pactvisi(tables, filing, shownAccounts(tables, *company, filing.reportDate));
    tables.progress().say("");
}

std::map<Account, bool> shownAccounts(Tables &tables, const Row<PARAME> &company, Date date)
{
    const Filing filing = company.filing();
    // Whatever isn't "N", an empty value too, counts as a reinsurer.
    const bool reinsurer = company[PARAME::parciareas] != "N";
    const std::map<Account, bool> ofBranches = accountsOfBranches(tables, filing, date);
    const auto concerns = [&](const Row<PLANCTA> &entry, const Account &account) {
        const bool forReinsurers = entry[PLANCTA::basreaseg] == "S";
        // These tests come first because they need no search: hidden accounts, those for
        // reinsurers in another company, and those not valid at the date are out whatever else
        // holds.
        if (entry[PLANCTA::ctaocu] == "S" || (forReinsurers && !reinsurer) ||
            !open(account.from, entry[PLANCTA::basctafech], date))
            return false;
        if (entry[PLANCTA::basctaaut] == "S") {
            say(tables, "Procesando Cuenta Especialmente Autorizable por la KVN ", entry);
            // An authorisable account needs a row for this company and this very version. With it,
            // one for reinsurers is shown at once, while others must still pass the branch test
            // below.
            if (!tables.find(CTAAUT1::ictaaut2, filing.entityType, filing.company, account.code, account.from))
                return false;
            say(tables, "Autorizando Cuenta  ", entry);
            if (forReinsurers)
                return true;
        }
        const auto branches = ofBranches.find(account);
        // An account tied to no branch is shown; one with branches needs an authorised one among
        // them.
        return branches == ofBranches.end() || branches->second;
    };
    std::map<Account, bool> shown;
    for (const auto &entry : tables.rows(PLANCTA::iplancta)) {
        say(tables, "Procesando Cuenta ", entry);
        const Account account = accountOf(entry);
        shown[account] = concerns(entry, account);
    }
    return shown;
}

std::set<Account> accountsWithoutBranch(Tables &tables, const Filing &filing)
{
    std::set<Account> accounts;
    // Only accounts tied to branches are in this map, so those without any aren't returned.
    for (const auto &[account, authorised] : accountsOfBranches(tables, filing, filing.reportDate))
        if (!authorised)
            accounts.insert(account);
    return accounts;
}

void pverctas(Tables &tables, const Filing &filing)
{
    const auto authorised = [&](const Row<PLANCTA> &entry, const Account &account) {
        say(tables, "Procesando Cuenta Especialmente Autorizable por la KVN ", entry);
        for (const auto &row : tables.rows(CTAAUT1::ictaaut3, account.code, account.from)) {
            if (row[CTAAUT1::ctaautciac] == filing.company) {
                say(tables, "Autorizando Cuenta  ", entry);
                return true;
            }
        }
        return false;
    };
    std::map<Account, bool> shown;
    for (const auto &entry : tables.rows(PLANCTA::iplancta)) {
        say(tables, "Procesando Cuenta ", entry);
        const Account account = accountOf(entry);
        // The reference is to the map's own entry, which each of the cases below sets.
        bool &show = shown[account];
        if (entry[PLANCTA::ctaocu] == "S")
            show = false;
        else if (entry[PLANCTA::basctaaut] == "S" && open(account.from, entry[PLANCTA::basctafech], filing.reportDate))
            show = authorised(entry, account);
        else
            show = inForce(entry, filing.reportDate);
    }
    pactvisi(tables, filing, shown);
    tables.progress().say("");
}
