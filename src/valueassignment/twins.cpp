// The twin of an account, and the move to it.
#include "valueassignment/twins.h"

#include "institutionsecurities/institutionsecurities.h"
#include "screen/holding.h"
#include "statesecurities/values.h"

namespace {

using Total = Amount (*)(Tables &, const Filing &, const Account &);

// `valueOf` is what a security adds to the `total` of the account that it names. The totals are written first: what a
// crash leaves between the two tables is then a difference that the validation reports.
template <class Table, class Value>
std::string moveSecurity(Tables &tables, Row<Table> security, const Account &to, Total total, Value valueOf)
{
    const auto held = tables.tryLock(security);
    if (!held)
        return rowHeld;
    // Read under the lock. Values and totals are worked out from this row, while `security`
    // supplies the key and the changes to be stored.
    const auto stored = tables.again(security); // its figures may have changed since it was listed
    if (!stored)
        return rowGone;

    const Filing filing = security.filing();
    // Must be taken before the account fields of `security` are overwritten below; afterwards both
    // accounts would be the same.
    const Account from = accountBehind(security);
    const auto lineOf = [&](const Account &account) {
        return tables.find(BALANCE::ibalanc2, filing, account.code, account.from);
    };
    if (!lineOf(to))
        return "No se realizó la modificación: el balance no tiene la cuenta " + to.code;
    security.set(Table::ImpCtaCod, to.code).set(Table::ImpCtaFecD, to.from);
    // `security` already has its new account, so this looks for a row with the key it is about to
    // take. Up to here nothing has been written, and returning needs no clearing up.
    if (tables.rows(keyOf(security)).first())
        return "No se realizó la modificación: el valor ya existe en la cuenta " + to.code;

    // Read once: a table whose write has failed may not be readable.
    const Amount inTaking = total(tables, filing, to), inGiving = total(tables, filing, from);
    // Always starts from the totals read above, so it can be called twice. With 100 in the taking
    // account, 300 in the giving one and a security of 50, the first call writes 150 and 250; a
    // call with zeros writes 100 and 300 again.
    const auto recordTotals = [&](const Amount &taken, const Amount &given) {
        Group lines(tables);
        if (auto taking = lineOf(to))
            lines.save(setTotal(*taking, BALANCE::impdetcal, inTaking + taken));
        // Only the taking account is required to have a line. If the giving one has none, its
        // total is passed over.
        if (auto giving = lineOf(from))
            lines.save(setTotal(*giving, BALANCE::impdetcal, inGiving - given));
        lines.commit();
    };
    // Valued under the new account, because the amount may depend on it: shownValue chooses its
    // source by the account. What one side gains can thus differ from what the other loses.
    Row<Table> moved(*stored);
    moved.set(Table::ImpCtaCod, to.code).set(Table::ImpCtaFecD, to.from);
    recordTotals(valueOf(moved), valueOf(*stored));
    try {
        // A refusal is turned into an exception so that it takes the same way back as a failed
        // write: the old totals are restored and the caller gets the error.
        if (const Refusal why = storeRow(tables, security))
            throw std::runtime_error(toText(*why));
    } catch (...) {
        recordTotals(0, 0);
        throw;
    }
    return {};
}

// Certificates of deposit stand among the deposits.
bool holdsDeposits(const Account &account)
{
    return listed("1.2.4. 1.2.10.3.", account.code);
}

// Twins may belong to different panels.
Amount companyTotal(Tables &tables, const Filing &filing, const Account &account)
{
    // Called for each account separately, so one move may use both functions, for example from
    // 1.2.4. to 1.2.2.1.
    return holdsDeposits(account) ? pimpviif(tables, filing, account) : ptotvrva(tables, filing, account);
}

} // namespace

Account accountBehind(const AnyRow &security)
{
    const TableDefinition &table = security.table();
    return {security.text(table.field("ImpCtaCod")), security.date(table.field("ImpCtaFecD"))};
}

bool isPrevisional(Tables &tables, const Account &account)
{
    const auto entry = tables.find(PLANCTA::iplancta, account.code, account.from);
    // An account that isn't in the chart counts as not previsional.
    return entry && (*entry)[PLANCTA::basctaafep] == "S";
}

std::optional<Account> twinOf(Tables &tables, const Account &account, std::string_view type)
{
    const bool previsional = isPrevisional(tables, account);
    for (const auto &twins : tables.rows(PRENOPRE::iprenopr)) {
        const Account pension{twins[PRENOPRE::ctapre], twins[PRENOPRE::ctafecpre]};
        const Account other{twins[PRENOPRE::ctanopre], twins[PRENOPRE::ctafecnopr]};
        // The type is read from the column of the side the security is on now, so a pair can be
        // open to all types in one direction and to a single one in the other. Empty means all
        // types.
        const std::string only = twins[previsional ? PRENOPRE::tpoinspre : PRENOPRE::tpoinsnopr];
        // The first fitting row in the order of iprenopr wins. A row open to all types hides any
        // later row for the same account.
        if ((previsional ? pension : other) == account && (only.empty() || only == type))
            return previsional ? other : pension;
    }
    return {};
}

Amount shownValue(const Row<VALEMPU> &security)
{
    return holdsDeposits(accountBehind(security)) ? security[obligationValue.national] : listedValue(security);
}

std::string pactuali(Tables &tables, const Row<VALESTVD> &security, const Account &to)
{
    return moveSecurity(tables, security, to, pimpvale, [&](const Row<VALESTVD> &row) {
        return valueOf(tables, row, row[VALESTVD::valestid]).realisationNational;
    });
}

std::string pactvali(Tables &tables, const Row<VALIIF> &security, const Account &to)
{
    return moveSecurity(tables, security, to, pimpviif, [](const Row<VALIIF> &row) { return row[VALIIF::valiifvrmn]; });
}

std::string pactvale(Tables &tables, const Row<VALEMPU> &security, const Account &to)
{
    return moveSecurity(tables, security, to, companyTotal, shownValue);
}
