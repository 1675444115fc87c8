// The analytic balance: a filing's amounts on the supervisor's chart of accounts.
//
// The chart (PLANCTA) holds each account in one or more versions. A filing has one line (BALANCE) for
// each version in force at its report date; the grid shows those that concern the company.
//
//     windows.h          the windows on accounts; the balance itself is typed in balancewindow/
//     accountswindow.h   what windows that list accounts share; search.h finds the way in them
//     statevaluation.h   what many state securities are worth, in one run
#pragma once

#include "tables/tables.h"

#include <map>
#include <set>

// A version of an account: its code, and the day from which it is valid.
struct Account
{
    std::string code;
    Date from;

    friend auto operator<=>(const Account &, const Account &) = default;
};

// ---- The chart of accounts

Account accountOf(const Row<PLANCTA> &entry);
bool inForce(const Row<PLANCTA> &entry, Date date);
std::map<Account, Row<PLANCTA>> wholeChart(Tables &tables);

// Whether a list of account codes, separated by blanks, holds this very code.
bool listed(std::string_view codes, std::string_view code);

// What the query of the chart lists: entries that pass every condition; ' ' and empty take all.
struct ChartFilter
{
    std::string prefix;      // of the account code
    Date date;               // in force at it
    char reinsurers = 'N';   // 'S' only those for reinsurers, 'N' only the others
    char authorisable = 'N'; // 'S' only those authorised company by company, 'N' only the others
    char hidden = 'N';       // 'S' only hidden ones, 'N' only the others
};
std::vector<Row<PLANCTA>> chartEntries(Tables &tables, const ChartFilter &filter); // in the chart's order
std::vector<Row<PLANCTA>> subaccounts(Tables &tables, const Account &parent);

// ---- A filing's lines

// Brings the lines into agreement with the chart in force, then judges which are shown.
void parmarba(Tables &tables, const Filing &filing);

void pctavis(Tables &tables, const Filing &filing);  // shows the accounts that concern the company
void pverctas(Tables &tables, const Filing &filing); // shows all accounts in force

// Whether each account of the chart concerns a company at a date, by the data and branches of one of its filings.
std::map<Account, bool> shownAccounts(Tables &tables, const Row<PARAME> &company, Date date);

// The accounts that belong to branches, none of which the filing is authorised in.
std::set<Account> accountsWithoutBranch(Tables &tables, const Filing &filing);

// Stores which lines are shown.
void pactvisi(Tables &tables, const Filing &filing, const std::map<Account, bool> &shown);

// A new line, to be inserted. It keeps the detail amount where the company's settings keep the
// account's detail rows at the change of period.
Row<BALANCE> paltabal(Tables &tables, const Filing &filing, const Account &account, const Amount &previous,
                      const Amount &detail);

// Gives a line its amount or its detail total. One that doesn't fit is told by its account.
Row<BALANCE> &setTotal(Row<BALANCE> &line, const Field<BALANCE, Decimal> &field, const Amount &total);

// Store one value of one line; without that line nothing happens.
void pactimp(Tables &tables, const Filing &filing, const Account &account, const Amount &amount);
void pactdet(Tables &tables, const Filing &filing, const Account &account, const Amount &detailTotal);
void pactcome(Tables &tables, const Filing &filing, const Account &account, std::string_view comment);

// Makes amounts those of their accounts, in all versions that the filing has. Returns what the user
// must know: a text for each code that the filing lacks. Windows run it as work that can't be cancelled.
using AmountsByCode = std::vector<std::pair<std::string, Amount>>;
std::vector<std::string> pactporc(Tables &tables, const Filing &filing, const AmountsByCode &amounts);

// Adds the changes that make amounts those of account versions, with new lines where the filing lacks them.
void pcrearct(Tables &tables, const Filing &filing, const std::map<Account, Amount> &amounts, Group &changes);

// ---- Work on the balance

// A line as its user works on it, with what the chart says of its account.
struct BalanceLine
{
    Account account;
    std::string name;
    bool shown = true;
    char detail = ' '; // 'M' detail by currency, '*' another detail table
    Amount amount;     // as typed
    Amount stored;     // as last loaded or stored
    Amount previous;
    Amount detailTotal; // as the account's detail panel left it
    int place = 0;      // in the chart; 0: the chart lacks the account
    int parent = 0;     // the parent's place; 0: none
    int rank = 0;       // above the parent's
};

BalanceLine lineOf(const Row<BALANCE> &row, const Row<PLANCTA> *entry);    // the chart may lack the account
std::vector<BalanceLine> allLines(Tables &tables, const Filing &filing);   // by code
std::vector<BalanceLine> shownLines(Tables &tables, const Filing &filing); // in the chart's order, as these:
std::vector<BalanceLine> shownChildren(Tables &tables, const Filing &filing, const Account &parent);

// Gives every account with shown children their sum, from the bottom up.
void rollUp(std::vector<BalanceLine> &lines);

// Stores the amounts that changed since they were loaded or stored, as pactporc does.
std::vector<std::string> storeAmounts(Tables &tables, const Filing &filing, std::vector<BalanceLine> &lines);

// Rolls the stored amounts up and stores the sums likewise; none when one has no room in its field.
std::vector<std::string> storeTotals(Tables &tables, const Filing &filing);

// Stores the changed amounts of shown children, each in its own version.
std::vector<std::string> storeChildren(Tables &tables, const Filing &filing, std::vector<BalanceLine> &children);

// Writes lines into a workbook in the working folder, in the layout that the balance import reads. Its
// name is made of the company and the report date. Returns the file.
std::filesystem::path exportBalance(Tables &tables, const Filing &filing, const std::vector<BalanceLine> &lines);
// What stands above its columns, in this row.
constexpr int captionsRow = 3;
constexpr const char *exportedCaptions[] = {"Código", "Vigente desde", "Descripción", "Importe Periodo Actual",
                                            "Importe Periodo Anterior"};

// ---- The change of period

struct CarriedLine
{
    Row<BALANCE> row;                     // to be inserted, once it has its detail total
    BalanceLine line;                     // what the chart says of it
    std::optional<Account> takesDetailOf; // the old line whose detail rows become its own
};

// The lines with which the filing after that of these company data begins. The old amounts are their previous
// ones; their own are 0, but for the accounts that tell the beginning of the year.
std::vector<CarriedLine> carriedLines(Tables &tables, const Row<PARAME> &company, const Filing &next);

// ---- Derived values, recomputed when the balance closes

// The accounts of chapter 10: state and foreign securities in dollars. Returns why it couldn't.
std::string pcargcap(Tables &tables, const Filing &filing);
std::string pcargcap(Tables &tables, const Filing &filing, Group &changes); // stored with these

// Gives an account its detail row in readjustable units, where it has none yet.
void pcargcta(Tables &tables, const Filing &filing, std::string_view accountCode);

// ---- State securities

// Whether one grows with the indexed unit, whatever its currency: then it needs that quote of the report date.
bool isIndexed(const AnyRow &security);

// What one is worth at its filing's report date; amounts in its currency unless they say otherwise.
struct StateSecurityValue
{
    Decimal unitNow;     // quote of the indexed unit at the report date
    Decimal unitAtIssue; // and at the date of issue
    Amount coupon;
    Amount withInterest;
    Amount value; // nominal or market value
    Amount realisation;
    Amount realisationNational; // in national currency
};
// `issued` is the instrument whose date of issue counts.
StateSecurityValue valueOf(Tables &tables, const Row<VALESTVD> &security, std::string_view issued);
