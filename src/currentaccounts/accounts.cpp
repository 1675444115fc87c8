// The totals of current accounts and of credits with card issuers.
#include "currentaccounts/accounts.h"

namespace {

// Works out totals of accounts from tables of different layout with one set of routines. An
// AccountKind tells which fields to add and where currency, rate day and other concepts are kept.
// An account's total is its items plus its concept rows in its own currency; national() converts
// and rounds it, and the functions at the end add up the rows behind one account of the balance.
// Credits with card issuers have no such items and are converted separately. In each item list the
// opening balance must stay first, because opening() takes the front item.
constexpr AccountItem coinsuranceItems[] = {
    {CCTECO::cccosdo, "Saldo inicial", " Saldo Inicial "},
    {CCTECO::cccopgocob, "Pagos o cobros", " Pagos o Cobros "},
    {CCTECO::cccopri, "Primas", " Primas "},
    {CCTECO::cccosin, "Siniestros", " Siniestros "},
};

// No item here sets counts or standing, so all of them enter the total at any date and are cleared
// when the account is carried over.
constexpr AccountItem activeItems[] = {
    {CTCTERA::ccrasdo, "Saldo inicial", " Saldo Inicial "},
    {CTCTERA::ccrapgocob, "Pagos o cobros", " Pagos o Cobros "},
    {CTCTERA::ccraprirea, "Primas de reaseguro", " Primas de Reaseguro "},
    {CTCTERA::ccraint, "Intereses a pagar", " Intereses a pagar "},
    {CTCTERA::ccracom, "Comisiones de reaseguro", " Comisiones de reaseguro "},
    {CTCTERA::ccrasin, "Siniestros a cargo del reasegurador", " Siniestros a cargo del reas. "},
    {CTCTERA::ccradep, "Depósitos en garantía", " Depósitos en gtia "},
    {CTCTERA::ccrapar, "Participación en los beneficios", " Participación en los beneficios "},
};

// Each account is rounded before it is added. Two accounts worth 10.004 give 20.00, whereas
// rounding their sum of 20.008 would give 20.01.
template <class Table> Amount nationalSum(Tables &tables, const AccountKind &kind, const Rows<Table> &accounts)
{
    Amount sum;
    for (const auto &account : accounts)
        sum += kind.national(tables, account);
    return sum;
}

} // namespace

// The extern declaration in the header gives this constant external linkage; constexpr alone would
// keep it local to this source. The span refers to the array above and does not copy it.
constexpr AccountKind coinsurance{
    .items = coinsuranceItems,
    .currency = CCTECO::cccomonid,
    .rateDay = CCTECO::TipCamFec,
    .isNew = CCTECO::ccconew,
    .conceptText = CCTECO1::cccootrdes,
    .conceptAmount = CCTECO1::cccootrimp,
};

constexpr AccountKind activeReinsurance{
    .items = activeItems,
    .currency = CTCTERA::ccramonid,
    .rateDay = CTCTERA::TipCamFec,
    .isNew = CTCTERA::ccranew,
    .conceptText = CTCTERA1::ccraotdes,
    .conceptAmount = CTCTERA1::ccraotimp,
};

AnyRows AccountKind::concepts(Tables &tables, const AnyRow &account) const
{
    AnyRow pattern(*conceptAmount.table); // a concept's key begins with that of its account
    pattern.takeLike(account);
    // The number of parts in the account's own first key limits the search. If that key has 4
    // parts, the rows found are those whose concept key starts with the same 4 values, whatever
    // follows.
    const int parts = int(account.table().tags[0].parts.size());
    return tables.rows(KeyStart({conceptAmount.table, 0}).addFrom(pattern, parts));
}

Amount AccountKind::otherConcepts(Tables &tables, const AnyRow &account) const
{
    Amount sum;
    for (const AnyRow &line : concepts(tables, account))
        sum += line.decimal(conceptAmount);
    return sum;
}

// Items are skipped when they don't count at the report date of the account's own filing. An
// opening balance of 100, movements of -30 and 5 and concepts of 20 give 95.
Amount AccountKind::total(Tables &tables, const AnyRow &account) const
{
    const Date reportDate = account.filing().reportDate;
    Amount sum = otherConcepts(tables, account);
    for (const AccountItem &item : items)
        if (item.countsAt(reportDate))
            sum += account.decimal(item.field);
    return sum;
}

Amount AccountKind::national(Tables &tables, const AnyRow &account) const
{
    // Rounding comes last, after the whole total was converted, so the items bring no rounding
    // differences of their own.
    return (total(tables, account) * valued().rate(tables, account)).rounded(2);
}

// The account is taken by value, so the caller's row stays as it was, and the concept rows are
// read but not changed. Opening 100, premiums 50, claims -20 and concepts 5 give an opening
// balance of 135 with the movements at 0.
AnyRow AccountKind::carriedOver(Tables &tables, AnyRow account) const
{
    Amount balance = otherConcepts(tables, account);
    for (const AccountItem &item : items) {
        if (item.countsAt(account.filing().reportDate) && !item.standing) {
            balance += account.decimal(item.field);
            account.setDecimal(item.field, 0);
        }
    }
    // This has to follow the loop, which also adds the old opening balance and sets that field to
    // 0.
    account.setDecimal(opening(), balance);
    account.setText(isNew, "N");
    return account;
}

Amount coinsuranceTotal(Tables &tables, const Filing &filing, const Account &account)
{
    return nationalSum(tables, coinsurance, tables.rows(CCTECO::iccteco, filing, account.code, account.from));
}

Amount activeReinsuranceTotal(Tables &tables, const Filing &filing, const Account &account)
{
    return nationalSum(tables, activeReinsurance, tables.rows(CTCTERA::ictctera, filing, account.code, account.from));
}

Amount nationalCredit(Tables &tables, const AnyRow &credit)
{
    // Net amount and tax are added before conversion, as both use the one rate of the credit: 100
    // plus 22 at a rate of 40 gives 4880.
    const Amount withTax = credit.decimal(CREDTARJ::crtimpnetm) + credit.decimal(CREDTARJ::crtimpivam);
    return (withTax * netCredit.rate(tables, credit)).rounded(2);
}

// Sums credits already rounded one by one, as nationalSum does for accounts; without credits the
// result is zero.
Amount pimpctmn(Tables &tables, const Filing &filing, const Account &account)
{
    Amount sum;
    for (const auto &credit : tables.rows(CREDTARJ::icredta2, filing, account.code, account.from))
        sum += nationalCredit(tables, credit);
    return sum;
}
