// The example's subjects, in the order in which they rest on each other.
#include "example/example.h"

#include "example/books.h"
#include "mincapital/mincapital.h"
#include "setup/setup.h"

#include <algorithm>

namespace example {
namespace {

// The result of the year goes into equity, and the accumulated results take what is left.
void balance(Books &books)
{
    // The headings 1. to 4. are read below, so they must hold the sums of their accounts first.
    rollUp(books.lines);
    books.line("3.6.")->amount = books.line("4.")->amount;
    rollUp(books.lines);
    // The result is in 3. by now, and 3.5.1. closes the gap. With 100 in 1., 60 in 2. and 25 in 3.
    // it gets 15, and the last rollUp brings 3. to 40. The line is overwritten, so nothing may be
    // entered in it before.
    books.line("3.5.1.")->amount = books.line("1.")->amount - books.line("2.")->amount - books.line("3.")->amount;
    rollUp(books.lines);
}

void store(Books &books)
{
    storeAmounts(books.tables, filing, books.lines);
    for (const BalanceLine &line : books.lines)
        if (!line.detailTotal.isZero())
            pactdet(books.tables, filing, line.account, line.detailTotal);
    pcargcap(books.tables, filing);
}

} // namespace

// The pointer leads into lines and holds only until that list changes size; an unknown code gives
// null.
BalanceLine *Books::line(std::string_view code)
{
    const auto found = std::ranges::find(lines, code, [](const BalanceLine &line) { return line.account.code; });
    return found == lines.end() ? nullptr : &*found;
}

// An account that is not there counts as zero, so callers can add up accounts without asking
// whether they exist.
Amount Books::amount(std::string_view code)
{
    const BalanceLine *of = line(code);
    return of != nullptr ? of->amount : Amount();
}

void Books::enter(std::string_view code, const Amount &amount)
{
    const auto childOf = [&](const BalanceLine &parent) {
        return std::ranges::find(lines, parent.place, &BalanceLine::parent);
    };
    BalanceLine *to = line(code);
    if (!to)
        return; // not every branch has every account
    // Goes down by the first child until a line has none, since rollUp works out the headings from
    // the lines below them.
    for (auto child = childOf(*to); child != lines.end(); child = childOf(*to))
        to = &*child;
    to->amount += amount;
}

// Replaces the amount, so it can be called again after each new row. The account must be among the
// lines.
void Books::takeTotal(std::string_view code, Amount (*total)(Tables &, const Filing &, const Account &))
{
    BalanceLine &of = *line(code);
    of.amount = of.detailTotal = total(tables, filing, of.account);
}

} // namespace example

void makeExample(const std::filesystem::path &folder)
{
    using namespace example;
    Tables tables(folder);
    if (tables.find(PARAME::inotaste, filing))
        return; // somebody may have worked on it
    piniciar(tables, filing);
    enterCompany(tables);

    Books books{tables, shownLines(tables, filing)};
    enterAmounts(books);
    enterStateSecurities(books);
    enterCompanySecurities(books);
    enterDeposits(books);
    enterForeignSecurities(books);
    enterDetails(books);
    enterCurrentAccounts(books);

    // Every amount has to be in by now, as a later one would upset the balance. The subjects after
    // store read finished amounts, and enterDiversification also needs the rows of
    // enterProperties.
    balance(books);
    splitByCurrency(books);
    store(books);

    enterProperties(books);
    enterAssets(books);
    enterEquity(books);
    enterCoverage(books);
    enterDiversification(books);
    enterSolvency(books);
    enterSchedules(books);
    pcapmin(tables, filing);
}
