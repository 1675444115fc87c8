// Foreign securities from a workbook: what their forms would refuse, and their storing.
#include "filingcopies/imports.h"

#include "balancewindow/balancewindow.h"
#include "foreignsecurities/foreignsecurities.h"
#include "office/sheet.h"
#include "refdata/refdata.h"
#include "screen/holding.h"
#include "tables/text.h"

namespace {

using Faults = std::vector<std::string>;

constexpr int firstRow = 2, accountColumn = 1;

// The columns behind the account's. A code must be a row of its table.
const struct
{
    // The order of the entries is the order of the columns: the first is B and the last is O. The
    // letters J to M in read() rely on it, so an entry that is added or moved shifts them.
    const char *caption;
    AnyField field;
    // Without a table the value is not looked up.
    const TableDefinition *codes = nullptr;
    bool needed = false;
} columns[] = {
    {"Tipo de instrumento", VALEXT3::valextinid, TPOITRCA::definition, true},
    {"Denominación", VALEXT3::valexden, nullptr, true},
    {"Inst. emisora", VALEXT3::valexemico, INSTITUC::definition, true},
    {"País de la institución", VALEXT3::valexpcodi, PAISES::definition, true},
    {"Segundo país", VALEXT3::valexpcodc, PAISES::definition},
    {"Moneda", VALEXT3::valexmonid, MONEDAS::definition, true},
    {"Fecha adquisición", VALEXT3::valexfecad, nullptr, true},
    {"Fecha vencimiento", VALEXT3::valexfecvt},
    {"Valor Nominal MO", VALEXT3::valexvnmo},
    {"Valor Realización MO", VALEXT3::valexvmmo},
    {"Capital MO", VALEXT3::valexcapmo},
    {"Intereses MO", VALEXT3::valexintde},
    {"Calificación", VALEXT3::calcod},
    {"Calificadora", VALEXT3::calinscod},
};

// Puts a cell into a field. Says why it can't, if so.
std::string_view take(const SheetValues &sheet, int row, int column, Row<VALEXT3> &security, const AnyField &field)
{
    constexpr std::string_view tooLong = "no cabe en el campo";
    const FieldDefinition &is = field.definition();
    if (is.kind == Kind::Day) {
        // The reasons returned are literals, so the view stays valid after the function ends.
        const std::optional<Date> day = sheet.day(row, column);
        if (!day)
            return "no es una fecha";
        security.setDate(field, *day);
    } else if (is.kind == Kind::Number) {
        const std::optional<Decimal> figure = sheet.figure(row, column);
        // A field without decimals holds a code, so 12.5 is refused there. A field with decimals
        // takes the figure rounded to them.
        if (!figure || (is.decimals == 0 && *figure != figure->rounded(0)))
            return is.decimals == 0 ? "no es un código" : "no es un número";
        if (std::ssize(figure->stored(is.decimals)) > is.width)
            return tooLong;
        security.setDecimal(field, figure->rounded(is.decimals));
    } else {
        // Trims the text and reduces inner runs of spaces to one, before the width is measured.
        const std::string text = toText(fromText(sheet.text(row, column)).simplified());
        if (!fitsFile(text))
            return "contiene caracteres que no se pueden guardar";
        if (int(length(text)) > is.width)
            return tooLong;
        // The denomination keeps its letters as typed; the other texts are stored in capitals.
        security.setText(field, field == VALEXT3::valexden ? text : capitals(text));
    }
    // An empty reason means that the field was set.
    return {};
}

class Import
{
public:
    // Reads and checks the whole sheet but changes no table; that is left to store(). Faults are
    // collected instead of thrown, so the user gets them all at once.
    Import(Tables &tables, const Filing &filing, const std::filesystem::path &file) : tables_(tables), filing_(filing)
    {
        for (const BalanceLine &line : allLines(tables, filing)) // of two versions the later stays
            if (line.shown && detailRoute(filing, line.account.code, line.detail).panel == wvalext3)
                accounts_[line.account.code] = line.account;
        const SheetValues sheet(file, tables.progress());
        row_ = firstRow - 1; // the captions', which name no account
        // A first cell of only digits, points and spaces looks like an account, so a value stands
        // where the captions belong. A cell such as 1.02 is a fault, while Cuenta is not.
        if (const std::string code = sheet.text(row_, accountColumn);
            !code.empty() && code.find_first_not_of("0123456789. ") == std::string::npos)
            fault("hay valores encima de la fila 2, la primera que se lee");
        // The row is a member because fault() puts it into each message.
        for (row_ = firstRow; !sheet.text(row_, accountColumn).empty(); ++row_) {
            tables.progress().say("Validando la fila " + std::to_string(row_));
            read(sheet);
        }
        tables.progress().say("");
        if (row_ == firstRow)
            fault("la planilla no tiene valores");
        // Asks for an account and a type together, so that a lone remark or total below the list
        // is not taken for a security.
        const auto holdsSecurity = [&](int row) {
            return !sheet.text(row, accountColumn).empty() && !sheet.text(row, accountColumn + 1).empty();
        };
        // Moves on to the first security below the gap, so that the fault names its row.
        while (row_ <= sheet.lastRow() && !holdsSecurity(row_))
            ++row_;
        if (row_ <= sheet.lastRow())
            fault("hay valores debajo de una fila sin cuenta");
        // Each security may fit its own fields while their sum doesn't fit the balance line. This
        // concerns no single row, so it bypasses fault().
        for (const auto &[account, total] : totals_)
            if (std::ssize(total.stored(2)) > BALANCE::impdetcal.definition().width)
                faults_.push_back("El total de la cuenta " + account.code + " no cabe en el campo");
    }

    const Faults &faults() const { return faults_; }

    // Replaces all the filing's foreign securities with those of the sheet. It must run only when
    // there are no faults, since rows that failed check() are among the collected securities too.
    void store()
    {
        Group changes(tables_);
        for (const auto &old : tables_.rows(VALEXT3::ivalex25, filing_)) {
            // Adds a zero total only for an account that the sheet didn't bring. An account that
            // had three securities and now has none thus gets zero instead of keeping its old
            // total.
            totals_.try_emplace({old[VALEXT3::ImpCtaCod], old[VALEXT3::ImpCtaFecD]}); // it may be left without rows
            changes.remove(old);
        }
        for (const Row<VALEXT3> &security : securities_)
            changes.insert(security);
        // The line is fetched again from the table, and an account that no longer has one is
        // passed over.
        for (const auto &[account, total] : totals_)
            if (auto line = tables_.find(BALANCE::ibalanc2, filing_, account.code, account.from))
                changes.save(line->set(BALANCE::impdetcal, total));
        changes.commit();
        pcargcap(tables_, filing_); // without the dollar's rate it follows once that is entered
    }

private:
    void fault(const std::string &what) { faults_.push_back("Fila " + std::to_string(row_) + ": " + what); }

    void read(const SheetValues &sheet)
    {
        // Remembers the count, to tell whether this row brought faults of its own.
        const std::size_t before = faults_.size();
        Row<VALEXT3> security;
        security.set(filing_).set(VALEXT3::valextipva, "PM").set(VALEXT3::TipCamFec, filing_.reportDate);
        const std::string code(trimmed(sheet.text(row_, accountColumn)));
        const auto account = accounts_.find(code);
        // The reading goes on, so that the faults in the row's other cells are told as well. The
        // return further down keeps this invalid iterator from being used.
        if (account == accounts_.end())
            fault("la cuenta " + code + " no lleva valores extranjeros");
        int place = accountColumn;
        for (const auto &column : columns) {
            // The place starts at the account's column and is raised first, so the first entry
            // reads column 2. Place 8 is shown as H.
            const std::string written = sheet.text(row_, ++place);
            const std::string named = std::string(column.caption) + " (columna " + char('A' + place - 1) + ")";
            // A cell gets one fault at most: it can't be stored, it is needed but empty, or its
            // code isn't in the table.
            if (const std::string_view why = take(sheet, row_, place, security, column.field); !why.empty())
                fault(named + " \"" + written + "\" " + std::string(why));
            else if (written.empty() && column.needed)
                fault("falta " + named);
            else if (!written.empty() && column.codes &&
                     !rowNamed(tables_, {column.codes, 0}, security, {column.field}))
                fault(named + " \"" + written + "\" no existe");
        }
        if (faults_.size() > before) // the rules would only say it again
            return;
        // Turns a letter into a column number: K gives 11.
        const auto has = [&](char column) { return !sheet.text(row_, column - 'A' + 1).empty(); };
        // A security with a nominal value needs its realisation value too. A term deposit is worth
        // its capital and interest, so values in J or K alone are refused.
        if (security[VALEXT3::valextinid] != termDeposit && has('J') && !has('K'))
            fault("falta Valor Realización MO (columna K)");
        else if (security[VALEXT3::valextinid] == termDeposit && (has('J') || has('K')) && !has('L') && !has('M'))
            fault("el valor de un depósito son su capital y sus intereses (columnas L y M)");
        security.set(VALEXT3::ImpCtaCod, code).set(VALEXT3::ImpCtaFecD, account->second.from);
        check(security);
        // The sum starts at zero with the account's first row, and the later rows add to it.
        totals_[account->second] += nationalValue(tables_, security);
        securities_.push_back(std::move(security));
    }

    // The rules are mostly independent, so one row may bring several faults. Authorisation is
    // asked about only when the account takes the type at all.
    void check(const Row<VALEXT3> &security)
    {
        const std::string account = security[VALEXT3::ImpCtaCod], type = security[VALEXT3::valextinid];
        const std::string currency = security[VALEXT3::valexmonid], rating = security[VALEXT3::calcod];
        const Date acquired = security[VALEXT3::valexfecad], matures = security[VALEXT3::valexfecvt];
        const int rater = security[VALEXT3::calinscod];
        if (!takesForeignType(filing_.reportDate, account, type))
            fault("la cuenta " + account + " no admite el tipo " + type);
        else if (needsAuthorisation(account, type) && !authorised(security))
            fault("la KVD no autorizó a la empresa un valor con esa denominación, emisora y vencimiento");
        if (exchangeRate(tables_, currency, filing_.reportDate).isZero())
            fault("no hay tipo de cambio de " + currency + " al " + filing_.reportDate.shown() + whereRatesAre);
        if (type != termDeposit && !(security.empty(VALEXT3::valexcapmo) && security.empty(VALEXT3::valexintde)))
            fault("sólo un depósito lleva capital e intereses");
        // An acquisition on the report date itself is accepted, and so is a maturity on the day of
        // acquisition.
        if (acquired > filing_.reportDate)
            fault("la adquisición no puede ser posterior a la fecha del balance");
        // A security without a maturity date passes.
        if (matures && matures < acquired)
            fault("el vencimiento no puede ser anterior a la adquisición");
        // Rating and rater are looked up as a pair as soon as either is given, so one without the
        // other is normally a fault.
        if ((!rating.empty() || rater != 0) && !tables_.find(CALIFICA::icalific, rating, rater))
            fault("no existe la calificación \"" + rating + "\" de la calificadora " + std::to_string(rater));
        // A key that is already there keeps its first row. If rows 4, 9 and 12 are the same
        // security, both 9 and 12 are reported as repeating row 4.
        if (const auto [first, isNew] = rowsByKey_.emplace(keyOf(security).bytes(), row_); !isNew)
            fault("repite el valor de la fila " + std::to_string(first->second));
    }

    // Denomination, issuer and maturity must all be equal to those of one authorisation of this
    // company. A security without maturity therefore matches only an authorisation without one.
    bool authorised(const Row<VALEXT3> &security)
    {
        for (const auto &given : tables_.rows(VALAUT::ivalaut, filing_.entityType, filing_.company))
            if (given[VALAUT::vaden] == security[VALEXT3::valexden] &&
                given[VALAUT::InsId] == security[VALEXT3::valexemico] &&
                given[VALAUT::vafchvto] == security[VALEXT3::valexfecvt])
                return true;
        return false;
    }

    Tables &tables_;
    const Filing filing_;
    std::map<std::string, Account> accounts_; // that take such securities, by their codes
    int row_ = 0;
    Faults faults_;
    // Filled while reading, and written only by store().
    std::vector<Row<VALEXT3>> securities_;
    std::map<std::string, int> rowsByKey_;
    std::map<Account, Amount> totals_;
};

} // namespace

Faults rvalvale(Tables &tables, const Filing &filing, const std::filesystem::path &file)
{
    // The result is a copy, so it outlives the temporary import.
    return Import(tables, filing, file).faults();
}

Faults pimpexcv(Tables &tables, const Filing &filing, const std::filesystem::path &file)
{
    Import import(tables, filing, file);
    // A single fault keeps the whole sheet out, the good rows included. An empty answer therefore
    // means that the securities were stored.
    if (import.faults().empty())
        import.store();
    return import.faults();
}
