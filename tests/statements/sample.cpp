/*
 * Fills a sample filing with data for the report tests. balance() enters one account by hand;
 * fillBalance() gives the chart's accounts amounts that add up from the lowest level to the top;
 * fillOthers() adds the company, notes, branches, equity and fixed asset rows. The two fill
 * methods insert through a Group and commit at their end. They must run once per filing, on top of
 * a chart and catalogues that are already there.
 */
#include "statements/sample.h"

#include <algorithm>
#include <map>

// The amount must be text that Decimal::parse accepts, because its result is used unchecked. An
// account entered twice in the same version throws, so a mistake in a test shows at the line that
// made it.
void Sample::balance(const char *account, const char *amount, const char *note, Date version)
{
    auto row = Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, account).set(BALANCE::ImpCtaFecD, version);
    row.set(BALANCE::impperact, *Decimal::parse(amount)).set(BALANCE::impnotcom, note);
    if (tables.insert(row) != Outcome::Done)
        throw std::logic_error("the sample holds this account already");
}

void Sample::fillBalance()
{
    std::vector<Row<PLANCTA>> accounts;
    std::map<std::string, std::string> parents;
    // An account counts up to and including its last day. When two versions of a code qualify,
    // both get a row, but they share one parent and one amount.
    for (const auto &account : tables.rows(PLANCTA::iplancta))
        if (account[PLANCTA::basctafech] >= filing.reportDate) {
            accounts.push_back(account);
            parents[account[PLANCTA::basctacod]] = account[PLANCTA::ctaintcod];
        }
    std::map<std::string, Decimal> amounts;
    int seed = 1;
    for (const auto &[code, parent] : parents) {
        seed = seed * 7919 % 1000003;
        // A leaf is an account that no other names as its parent. Just the leaves get amounts of
        // their own, and each amount is added to the leaf and to the accounts above it until the
        // parent is empty. What "1.1.1." receives is thus also in "1.1." and "1.".
        const bool leaf = std::ranges::none_of(parents, [&](const auto &other) { return other.second == code; });
        if (leaf)
            for (std::string at = code; !at.empty(); at = parents[at])
                amounts[at] += Decimal(std::int64_t(seed) * 131 - 9000000, 2);
    }
    Group group(tables);
    for (const auto &account : accounts) {
        const std::string code = account[PLANCTA::basctacod];
        auto line = Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, code);
        line.set(BALANCE::ImpCtaFecD, account[PLANCTA::basctafecd]).set(BALANCE::impperact, amounts[code]);
        // Codes such as "1.1.2." get a note made of their middle, here "1.2". With a last digit of
        // 4 or more, or another length, the note stays empty.
        group.insert(line.set(BALANCE::impnotcom, code.size() == 6 && code[4] < '4' ? code.substr(2, 3) : ""));
    }
    group.commit();
}

void Sample::fillOthers()
{
    Group group(tables);
    auto company = Row<PARAME>()
                       .set(filing)
                       .set(PARAME::parciadir, "Av. 18 de Julio 1234, piso 5")
                       .set(PARAME::parciaciu, "Puerto Velmo");
    company.set(PARAME::parciadep, "Velmo").set(PARAME::parciacodp, "VD").set(PARAME::parciacp, "11200");
    company.set(PARAME::parciatel, "2900 1234")
        .set(PARAME::parciafax, "2900 1235")
        .set(PARAME::parciaema, "informes@asegnac.vd");
    // The staff number differs from the 140 in TRANSFER below, so a printed figure tells which row
    // it came from.
    group.insert(company.set(PARAME::parciatote, 142));
    std::string notes = "NOTA 1 - Información básica sobre la empresa";
    for (int i = 0; i < 30; ++i)
        notes += "\r\nLa empresa opera en las ramas autorizadas y valúa sus inversiones según las normas vigentes al "
                 "cierre del período, número " +
                 std::to_string(i) + ".";
    group.insert(Row<TRANSFER>().set(filing).set(TRANSFER::infnottxt, notes).set(TRANSFER::inftotemp, 140));
    for (int branch = 1; branch <= 9; ++branch)
        group.insert(
            Row<RAMASAUT>().set(filing).set(RAMASAUT::parramsec, branch).set(RAMASAUT::parramfecd, Date(1, 1, 2000)));
    int amount = 1;
    for (const auto &line : tables.rows(EVPATNET::ievpatne)) {
        auto row = Row<EVPNIMP>().set(filing).set(EVPNIMP::evpncod, line[EVPATNET::evpncod]);
        // Headings marked "N" still get their row, but without amounts.
        if (line[EVPATNET::evpning] != "N")
            row.set(EVPNIMP::evpnimp1, Decimal(amount * 1234567, 2)).set(EVPNIMP::evpnimp4, Decimal(-amount * 7654, 2));
        group.insert(row);
        // Runs 1, 3, 9, 27, 81, 41 and so on. It can't become 0, because 101 is prime and doesn't
        // divide 3. The fixed asset rows continue the sequence where the equity rows stopped.
        amount = amount * 3 % 101;
    }
    for (const auto &heading : tables.rows(BSUSO::ibsuso)) {
        auto row = Row<BUSOIMP>().set(filing).set(BUSOIMP::busocod, heading[BSUSO::busocod]);
        row.set(BUSOIMP::busoimp1, Decimal(amount * 98765432, 2)).set(BUSOIMP::busoimp3, -amount * 1000);
        row.set(BUSOIMP::busoimp6, amount * 4321).set(BUSOIMP::busoimp9, 10).set(BUSOIMP::busoimp10, amount * 250);
        group.insert(row);
        amount = amount * 3 % 101;
    }
    group.commit();
}
