// The writers of a filing's balance lines.
#include "analyticbalance/analyticbalance.h"

#include "tables/text.h"

namespace {

// The tables that hold accounts' detail rows; some accounts have them in two. They only count for a new line that
// brings a detail total, as none does in the programs: a new panel needs nothing here.
constexpr struct
{
    // Creates and changes the balance lines of a filing. storeTotal and pactcome save a single
    // line at once, pactporc and pactvisi gather their changes in a Group and commit it, and
    // pcrearct adds to its caller's Group and leaves the commit to the caller. These writers save
    // an existing line only if its value changed. paltabal makes a new line but doesn't store it.
    std::string_view table, second, accounts;
} detailTables[] = {
    {"VALESTVD", "", "1.2.1.1. 1.2.1.2. 1.2.7. 1.2.10.1.1. 1.2.10.1.2. 1.2.10.7. 1.2.10.2."},
    {"VALESTVD", "VALEMPU", "1.2.1.99. 1.2.10.1.99."},
    {"CTAXMONE", "",
     "1.1.1. 1.2.5. 1.2.9. 1.3.1. 1.3.4. 1.3.5. 1.3.7. 1.3.9. 1.3.10. 1.3.11. 1.4. 1.5. 2.1.1.1. "
     "2.1.1.2. 2.1.3. 2.1.4. 2.1.10.1. 2.1.10.2. 2.2.1. 2.2.3. 2.2.5. 2.3. 2.4."},
    {"CUOTAPAR", "", "1.2.6. 1.2.10.4.3."},
    {"GTOSIMP", "", "4.1.3.1.5."},
    {"IMPXEMPR", "", "1.3.5.1. 1.3.5.9.1. 15.7."},
    {"VALEMPU", "", "1.2.2.1. 1.2.2.2.1. 1.2.2.2.2. 1.2.10.4."},
    {"VALEXT3", "", "1.2.3."},
    {"VALIIF", "", "1.1.2. 1.1.3. 1.2.9.1."},
    {"VALEMPU", "VALIIF", "1.2.4. 1.2.10.3."},
    {"RESVALFO", "", "3.4.5."},
    {"DETALLE", "", "1.4.3. 1.4.8. 2.4.9."},
};

// Whether the change of period keeps a table's rows.
bool kept(Tables &tables, std::string_view table)
{
    // "N" is the setting that keeps the rows. A table without a setting counts as not kept.
    for (const auto &setting : tables.rows(TABLAS1::itablas1))
        if (setting[TABLAS1::tabzap] == "N" && sameName(setting[TABLAS1::tabnom], table))
            return true;
    return false;
}

void storeTotal(Tables &tables, const Filing &filing, const Account &account, const Field<BALANCE, Decimal> &field,
                const Amount &total)
{
    auto line = tables.find(BALANCE::ibalanc2, filing, account.code, account.from);
    // setTotal returns the same line, so changed() is asked after the new total is in it.
    if (line && setTotal(*line, field, total).changed())
        tables.save(*line);
}

std::string rightAligned(const Amount &figure)
{
    constexpr std::size_t width = 10;
    const std::string digits = figure.rounded(0).stored(0);
    // The figure 1234 gets six blanks before it. One of 12 digits gets none and isn't cut; without
    // min the unsigned subtraction would wrap round to a huge count.
    return std::string(width - std::min(width, digits.size()), ' ') + digits;
}

std::string noAccount(const Filing &filing, const std::string &code)
{
    std::string company = filing.company, date = filing.reportDate.shown();
    // Brings the company code to exactly four characters, by padding or by cutting.
    company.resize(4, ' ');
    // erase throws when its position lies behind the end of the text, so an empty date is left
    // alone. A date shown as 31/12/2024 becomes 31/12/24.
    if (!date.empty())
        date.erase(6, 2);
    return "No encuentra cuenta -" + code + "- de la empresa " + company + " de fecha " + date + " Nro. Transf. " +
           rightAligned(filing.transfer);
}

void sayStoring(Tables &tables, const Row<BALANCE> &line, const Amount &amount)
{
    // The chart may lack the version that the line names; the message then goes without a
    // description.
    const auto entry = tables.find(PLANCTA::iplancta, line[BALANCE::ImpCtaCod], line[BALANCE::ImpCtaFecD]);
    tables.progress().say("Actualizando importe de la cuenta " + line[BALANCE::ImpCtaCod] + " " +
                          (entry ? (*entry)[PLANCTA::basctades] : "") + "..." + rightAligned(amount));
}

} // namespace

Row<BALANCE> paltabal(Tables &tables, const Filing &filing, const Account &account, const Amount &previous,
                      const Amount &detail)
{
    Row<BALANCE> line;
    line.set(filing).set(BALANCE::ImpCtaCod, account.code).set(BALANCE::ImpCtaFecD, account.from);
    line.set(BALANCE::impperant, previous);
    // The detail total survives only if the rows behind it do. For 1.2.4., which has rows in
    // VALEMPU and VALIIF, both tables must be kept, or impdetcal stays unset. Codes are compared
    // whole, so a subaccount needs its own place in the table above.
    if (!detail.isZero())
        for (const auto &details : detailTables)
            if (listed(details.accounts, account.code) && kept(tables, details.table) &&
                (details.second.empty() || kept(tables, details.second)))
                line.set(BALANCE::impdetcal, detail);
    return line;
}

void pactvisi(Tables &tables, const Filing &filing, const std::map<Account, bool> &shown)
{
    Group changes(tables);
    for (auto line : tables.rows(BALANCE::ibalanc2, filing)) {
        const auto judged = shown.find({line[BALANCE::ImpCtaCod], line[BALANCE::ImpCtaFecD]});
        // A line whose account version has no judgement keeps the flag it has.
        if (judged != shown.end() && line.set(BALANCE::impctavis, judged->second ? "S" : "N").changed())
            changes.save(std::move(line));
    }
    changes.commit();
}

Row<BALANCE> &setTotal(Row<BALANCE> &line, const Field<BALANCE, Decimal> &field, const Amount &total)
try {
    // The try block is the whole function body, and its handler can still read the line by
    // reference to name the account.
    return line.set(field, total);
} catch (const DoesNotFit &) {
    throw std::overflow_error("El total de la cuenta " + line[BALANCE::ImpCtaCod] + " no cabe en el campo");
}

void pactimp(Tables &tables, const Filing &filing, const Account &account, const Amount &amount)
{
    storeTotal(tables, filing, account, BALANCE::impperact, amount);
}

void pactdet(Tables &tables, const Filing &filing, const Account &account, const Amount &detailTotal)
{
    storeTotal(tables, filing, account, BALANCE::impdetcal, detailTotal);
}

void pactcome(Tables &tables, const Filing &filing, const Account &account, std::string_view comment)
{
    auto line = tables.find(BALANCE::ibalanc2, filing, account.code, account.from);
    if (line && line->set(BALANCE::impnotcom, comment).changed())
        tables.save(*line);
}

std::vector<std::string> pactporc(Tables &tables, const Filing &filing, const AmountsByCode &amounts)
{
    Group changes(tables);
    for (const auto &[code, amount] : amounts) {
        // Without a date the search takes every version of the code, and each gets the same
        // amount.
        for (auto line : tables.rows(BALANCE::ibalanc2, filing, code)) {
            sayStoring(tables, line, amount);
            // An amount that doesn't fit throws here, before the commit below is reached.
            if (setTotal(line, BALANCE::impperact, amount).changed())
                changes.save(std::move(line));
        }
    }
    changes.commit();
    tables.progress().say("");
    std::vector<std::string> missing; // afterwards: another user may have removed a line meanwhile
    for (const auto &[code, amount] : amounts)
        if (!tables.find(BALANCE::ibalanc2, filing, code))
            missing.push_back(noAccount(filing, code));
    return missing;
}

void pcrearct(Tables &tables, const Filing &filing, const std::map<Account, Amount> &amounts, Group &changes)
{
    for (const auto &[account, amount] : amounts) {
        const auto stored = tables.find(BALANCE::ibalanc2, filing, account.code, account.from);
        // Previous amount and detail total are 0, as there is no old line to take them from.
        Row<BALANCE> line = stored ? *stored : paltabal(tables, filing, account, 0, 0);
        setTotal(line, BALANCE::impperact, amount);
        // A new line is inserted even when its amount is 0; an existing one is saved only when the
        // amount changes it.
        if (!stored)
            changes.insert(line);
        else if (line.changed())
            changes.save(line);
    }
}
