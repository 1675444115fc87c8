// The example's balance while it is filled in. Each subject has a file of its own, and enters its rows
// by the rules of its panels and forms.
#pragma once

#include "analyticbalance/analyticbalance.h"

namespace example {

inline const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

struct Books
{
    Tables &tables;
    std::vector<BalanceLine> lines;

    BalanceLine *line(std::string_view code); // none: the company doesn't see this account
    Amount amount(std::string_view code);

    // Adds to an account, or to the first of its sub-accounts where it has some.
    void enter(std::string_view code, const Amount &amount);

    // Stores a detail row of an account.
    template <class Table> Row<Table> add(std::string_view code, Row<Table> row)
    {
        const Account &account = line(code)->account;
        tables.insert(row.set(filing).set(Table::ImpCtaCod, account.code).set(Table::ImpCtaFecD, account.from));
        return row;
    }

    // Makes the total of an account's rows its amount, as its panel offers on closing.
    void takeTotal(std::string_view code, Amount (*total)(Tables &, const Filing &, const Account &));
};

void enterCompany(Tables &tables);

// ---- Subjects that make up the balance

void enterAmounts(Books &books);
void enterStateSecurities(Books &books);
void enterCompanySecurities(Books &books);
void enterDeposits(Books &books);
void enterForeignSecurities(Books &books);
void enterDetails(Books &books);
void enterCurrentAccounts(Books &books);

// ---- Those that follow from it, once it adds up

void splitByCurrency(Books &books);
void enterProperties(Books &books);
void enterAssets(Books &books);
void enterEquity(Books &books);
void enterCoverage(Books &books);
void enterDiversification(Books &books);
void enterSolvency(Books &books);
void enterSchedules(Books &books);

} // namespace example
