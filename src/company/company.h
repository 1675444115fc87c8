// The rows that carry a filing: its delivery row and its transfer rows. branches.h has its authorised branches,
// windows.h the windows, and filingform.h what the forms of a filing share.
#pragma once

#include "tables/tables.h"

// The log-on name, as rows keep it.
std::string userName();

// The last transfer number of a filing's delivery: the highest of its transfer rows, -1 when it has
// none; 0 when the delivery row itself is missing.
int pobtultt(Tables &tables, const Filing &filing);

// The rows that a data-entry form needs before it accepts a filing.
enum class Need {
    Company,      // of the register of companies
    FreeDelivery, // only tested: no other user may hold it just now
    HeldDelivery, // tested and kept, which turns other users away from every form of the filing
    Transfer,     // must exist, where it doesn't head the form itself
};

// A filing that a data-entry form works on. Each save stamps its delivery row with the last transfer number; a hold
// on that row lasts as long as this lives.
class FilingInWork
{
public:
    FilingInWork(Tables &tables, Filing filing) : tables_(tables), filing_(std::move(filing)) {}

    // Looks for these rows in this order. Returns why the filing is refused, in the user's
    // language, and then holds nothing; empty when it is accepted.
    std::string accept(const std::vector<Need> &needs);

    // Determines the last transfer number anew, as when the user goes down to the form's lines.
    void countTransfers() { lastTransfer_ = pobtultt(tables_, filing_); }

    // Belongs to every save: after a row was inserted, changed or deleted.
    void stamp();

private:
    std::string look(Need need);

    Tables &tables_;
    Filing filing_;
    int lastTransfer_ = 0;
    std::optional<RowLock> delivery_;
};

// Why a filing's transfer row can't be deleted, in the user's language: data still hang on it.
// Rows of the table of `ownLines` don't count, because the form deletes them too.
std::string transferInUse(Tables &tables, const Filing &filing, AnyTag ownLines = {});
