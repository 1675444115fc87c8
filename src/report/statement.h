// A statement: one page of fixed lines, each the amount of an account as the filing's balance
// stores it. A report of this kind is a table of its lines.
#pragma once

#include "report/report.h"

// What an account gives to a line. A filing can hold several versions of one account: as a rule
// the latest counts, with the latest reference to the notes.
struct Source
{
    enum class Notes : std::uint8_t { Latest, All, None };

    Source(const char *code, bool everyVersion = false, Notes notes = Notes::Latest)
        : code(code), everyVersion(everyVersion), notes(notes)
    {
    }

    const char *code;
    bool everyVersion; // their sum
    Notes notes;
};

inline Source every(const char *code)
{
    return {code, true, Source::Notes::All};
}
inline Source allNotes(const char *code)
{
    return {code, false, Source::Notes::All};
}
inline Source amountOnly(const char *code, bool everyVersion = false)
{
    return {code, everyVersion, Source::Notes::None};
}

// Several accounts: every version with its notes, or the latest amounts without notes.
template <class... Codes> std::vector<Source> sumOf(Codes... codes)
{
    return {every(codes)...};
}
template <class... Codes> std::vector<Source> amountsOf(Codes... codes)
{
    return {amountOnly(codes)...};
}

// A line's rank gives it its place and look. Headings, sections and groups stand at the left;
// an item stands below them, with its amount in the first column.
enum class Rank : std::uint8_t { Heading, Section, Group, Item, SubItem };

enum class Across : std::uint8_t { Nothing, LastAmount, Amounts, Everything };

struct StatementLine
{
    std::string label;
    Rank rank;
    std::vector<Source> sources = {}; // in the order in which their notes are printed
    Across ruleBelow = Across::Nothing;
    int version = 0; // only in this version of the statement; 0 = in all
    enum class Special : std::uint8_t { None, SumOfItems, LastNoteOnly } special = Special::None;
};

struct Statement
{
    std::string document;
    std::string heading;    // stands before the report date
    std::string title = ""; // above the lines
    int height = 1000;
    std::vector<StatementLine> lines = {};
    int amountColumns = 2;
    bool groupRules = false; // below the last item of each group
    bool period = false;     // the heading names the year to date, not only the date
    bool inForce = false;    // only account versions that haven't ended at the report date
    enum class NoCompany : std::uint8_t { NoName, NoNameNorDate, NoPage } withoutCompany = NoCompany::NoName;
};

struct Figure
{
    Amount amount;
    std::string notes; // "(3)(12)"
};

// What a filing's balance holds for an account; nothing when it has no line.
Figure figureOf(Tables &tables, const Filing &filing, const Source &source, bool inForce = false);

// The figures of all lines.
std::vector<Figure> figuresOf(Tables &tables, const Filing &filing, const Statement &statement);

// Prints a statement with the figures of its accounts, or with others computed for its lines.
void printStatement(Tables &tables, Output &output, const Filing &filing, const Statement &statement);
void printStatement(Tables &tables, Output &output, const Filing &filing, const Statement &statement,
                    const std::vector<Figure> &figures);

// The lines that belong to a version.
std::vector<StatementLine> versionOf(std::vector<StatementLine> lines, int version);
