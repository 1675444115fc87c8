// The amounts that are typed into the balance itself.
#include "example/books.h"

namespace example {
namespace {

// The company's business by branch. Many accounts follow from it.
constexpr struct
{
    // Branches 8 and 9 have no policies, so the shares of policies come to zero for them.
    int branch, premiums, policies;
} business[] = {
    {1, 38214560, 21480}, {2, 212508900, 48930}, {3, 17420350, 9120},  {4, 29806700, 7645},
    {5, 21337800, 3310},  {6, 33915240, 2870},   {7, 8604150, 5230},   {8, 74260900, 0},
    {9, 118042300, 0},    {10, 14715600, 640},   {11, 26108450, 1985}, {12, 9530700, 2760},
};

// A percentage of a branch's premiums or policies that goes to one account. Negative ones give
// amounts that reduce their group.
struct Share
{
    std::string_view account; // has a sub-account for each branch
    int percent;
};

// Branch 1 has premiums of 38214560, so its sub-account "2.2.1.1.1." gets 45 per cent of that,
// 17196552.
constexpr Share ofPremiums[] = {
    {"2.2.1.1.", 45},    {"2.2.1.2.", -10},   {"2.2.5.1.1.", 26},  {"2.2.5.1.2.", -7}, {"2.2.5.3.", 6},
    {"4.1.1.1.1.", 100}, {"4.1.1.1.2.", -5},  {"4.1.1.1.3.", -24}, {"4.1.1.1.4.", 1},  {"4.1.1.1.7.", 2},
    {"4.1.1.1.8.", -8},  {"4.1.1.1.9.", 2},   {"4.1.2.1.1.", -38}, {"4.1.2.1.2.", 11}, {"4.1.2.1.5.", -3},
    {"4.1.2.1.6.", 1},   {"4.1.2.1.12.", -2}, {"4.1.3.1.1.", -13}, {"4.1.3.1.2.", -2}, {"4.1.3.1.7.", 5},
    {"4.1.3.1.8.", -3},  {"17.1.1.", 24},     {"17.1.2.", 5},
};

// For the 21480 policies of branch 1, "6.2.1." gets 12 per cent, 2577.6, which is entered as 2578.
constexpr Share ofPolicies[] = {{"6.1.", 100}, {"6.2.", 12}, {"6.3.", -2}, {"6.4.", -9}};

constexpr struct
{
    std::string_view account;
    // The largest amount below, 2104500000, is near the limit of a 32-bit int, 2147483647.
    // Anything beyond that needs a wider type here.
    int amount;
} others[] = {
    // Assets
    {"1.1.1.", 1245830},
    {"1.3.1.1.", 148320450},
    {"1.3.1.2.", 21774310},
    {"1.3.1.3.", 9115200},
    {"1.3.4.1.", 34908770},
    {"1.3.4.3.1.", 6220140},
    {"1.3.5.2.", 4412900},
    {"1.3.9.1.", -3870000},
    {"1.4.5.", 7640915},
    {"1.5.1.", 12380600},
    {"1.6.1.", 96450000},
    {"1.6.2.", -18240500},
    {"1.7.1.", 74300000},
    {"1.7.2.", 11905400},
    {"1.7.3.", 6330000},
    {"1.7.4.", 15842700},
    {"1.8.", 8514300},
    // Liabilities
    {"2.1.1.1.", 27516900},
    {"2.1.3.1.", 58403220},
    {"2.1.4.", 36118540},
    {"2.2.3.1.", 212640000},
    {"2.2.3.2.", -18300000},
    {"2.2.10.1.1.1.", 42300000},
    {"2.2.10.2.", 486711500}, // with the line above a whole number of readjustable units
    {"2.4.3.", 14270860},
    {"2.4.4.", 6815330},
    {"2.4.5.", 22940770},
    {"2.4.7.", 9120000},
    // Equity
    {"3.1.1.", 420000000},
    {"3.3.1.", 24610000},
    {"3.4.1.", 58930000},
    {"3.4.3.", 15000000},
    // Results
    {"4.1.3.1.4.", -61480300},
    {"4.2.1.", 7312480},
    {"4.2.2.", -9850000},
    {"4.2.4.1.1.1.", 21663900},
    {"4.2.4.1.1.2.", 6904210},
    {"4.2.4.2.", 4118300},
    {"4.2.5.", 2790000},
    {"4.2.6.", -1344620},
    // Life policies, claims and reserves
    {"7.1.1.1.", 12480},
    {"7.2.1.1.", 930},
    {"7.3.1.1.", -115},
    {"9.2.1.1.", 14852180},
    {"9.4.1.1.", 194340000},
    {"14.1.", 2104500000},
    {"14.3.", 486200000},
    // Non-residents, and what covers the reserves
    {"11.2.1.", 41390100},
    {"12.5.1.1.1.2.", 39204700},
    {"12.5.1.2.1.2.", -17318400},
    {"15.1.", 139850000},
    {"15.2.", 30416200},
    {"15.6.", 18702300},
};

// Account codes end in a dot, so the branch and another dot complete them: "6.1." and branch 12
// give "6.1.12.". The product is taken as a Fraction because as int it would overflow, for example
// with 100 per cent of 212508900, and so that rounding to whole units happens just once, at the
// end.
void enterShares(Books &books, std::span<const Share> shares, int branch, int whole)
{
    for (const Share &share : shares)
        books.enter(std::string(share.account) + std::to_string(branch) + ".",
                    (Fraction(whole) * share.percent / 100).rounded(0));
}

} // namespace

// The order matters: the accounts at the end are derived from amounts that the two loops have
// entered before.
void enterAmounts(Books &books)
{
    for (const auto &branch : business) {
        enterShares(books, ofPremiums, branch.branch, branch.premiums);
        enterShares(books, ofPolicies, branch.branch, branch.policies);
    }
    for (const auto &other : others)
        books.enter(other.account, other.amount);
    Amount life; // net premiums of branch 8
    // The rank keeps out "4.1.1.1.8.", which also ends in ".8." but is the parent of branch
    // accounts, while "4.1.1.1.8.8." belongs to the branch. The shares of "4.1.1." above add up to
    // 68 per cent, which for the 74260900 of branch 8 makes 50497412.
    for (const BalanceLine &line : books.lines)
        if (line.account.code.starts_with("4.1.1.") && line.account.code.ends_with(".8.") && line.rank == 6)
            life += line.amount;
    books.enter("9.1.", life);
    // Read back instead of written out again, so that a change to "14.1." or "14.3." above carries
    // over to these accounts.
    books.enter("9.9.", books.amount("14.1.")); // the capital insured, and its ceded part
    books.enter("9.10.", books.amount("14.3."));
}

} // namespace example
