// Detail panels: the work list of the rows behind one account of the balance, with their total set
// against its amount.
#pragma once

#include "analyticbalance/analyticbalance.h"
#include "screen/worklist.h"

// The account that a panel is described for.
struct DetailedAccount
{
    Tables &tables;
    Filing filing;
    Account account;

    // A panel's total, from the function that sums an account's rows in national currency.
    template <class Sum> std::function<Amount()> total(Sum sum) const
    {
        return [of = *this, sum] { return sum(of.tables, of.filing, of.account); };
    }
};

// Its window adds the account to the heading and to what is fixed. `closed` follows once the total is stored.
using DetailPanel = WorkList;
using DescribePanel = DetailPanel (*)(const DetailedAccount &);

constexpr WorkWording plainWording{.change = "Confirmar", .declared = "Importe  en Balance:", .total = "Total "};
constexpr WorkWording nationalWording{.declared = "Importe MN en Balance:", .total = "Total MN"};
constexpr WorkWording securitiesWording{
    .remove = "E&liminar", .declared = "Importe MN declarado en Balance:", .total = "TOTAL MN:"};

class DetailWindow : public WorkWindow
{
public:
    DetailWindow(Window &opener, const DetailPanel &panel, const Filing &filing, const BalanceLine &line, bool update);

private:
    bool settle(const Amount &shown) override; // with the balance

    const Filing filing_;
    const Account account_;
    const std::function<Amount()> currentTotal_;
};
