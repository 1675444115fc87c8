// The rows that carry a filing: its delivery row, its transfer rows and its authorised branches.
#pragma once

#include "tables/tables.h"

// The last transfer number of a filing's delivery: the highest of its transfer rows, -1 when it has
// none; 0 when the delivery row itself is missing.
int pobtultt(Tables &tables, const Filing &filing);

// The rows that a data-entry form needs before it accepts a filing.
enum class Need {
    Company,     // of the register of companies
    Delivery,    // held while the form works on the filing
    Transfer,    // must exist
    OwnTransfer, // heads the form: held, and made by the form's first save when it is missing
};

// A filing that a data-entry form works on. The forms of one filing exclude each other by holding
// its delivery row, and each save stamps that row with the last transfer number.
class FilingInWork
{
public:
    FilingInWork(Tables &tables, Filing filing) : tables_(tables), filing_(std::move(filing)) {}

    // Looks for these rows in this order. Returns why the filing is refused, in the user's
    // language, and then holds nothing; empty when it is accepted.
    std::string accept(std::initializer_list<Need> needs);

    // The user went down to the form's lines: the last transfer number is determined anew.
    void enterLines() { lastTransfer_ = pobtultt(tables_, filing_); }

    // Belongs to every save: after a row was inserted, changed or deleted.
    void stamp();

    // Lets others work on the filing.
    void letGo();

    // Deletes the transfer row that heads the form and the form's own lines, found through this
    // tag, and stamps. Ask transferInUse first.
    void removeTransfer(AnyTag ownLines = {});

    const Filing &filing() const { return filing_; }
    int lastTransfer() const { return lastTransfer_; }
    const std::optional<Row<EMPRESAS>> &company() const { return company_; }
    const std::optional<Row<TRANSFER>> &transfer() const { return transfer_; } // nothing: the form inserts it

private:
    std::string look(Need need);

    Tables &tables_;
    Filing filing_;
    int lastTransfer_ = 0;
    std::optional<Row<EMPRESAS>> company_;
    std::optional<Row<ENTREGAS>> delivery_;
    std::optional<Row<TRANSFER>> transfer_;
    std::vector<RowLock> held_;
};

// Why a filing's transfer row can't be deleted, in the user's language: data still hang on it.
// Rows found through `ownLines` don't count, because the form deletes them too.
std::string transferInUse(Tables &tables, const Filing &filing, AnyTag ownLines = {});

// How many branches enter the minimum capital: of those that the supervisor's register authorises
// to the company at the report date ("KVN"), or of those that the filing itself declares ("EMP").
int pcntrams(Tables &tables, const Filing &filing, std::string_view source);
