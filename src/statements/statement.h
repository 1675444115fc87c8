// A statement: one page of fixed lines, each the amount of some accounts as the filing's balance
// stores them, with their references to the notes. A report of this kind is a table of its lines:
//
//     {"DEUDAS POR SEGUROS", Heading, {"2.1."}},
//     {"Deudas por reaseguros pasivos", Item, sumOf("2.1.10.2.", "2.1.3.")},
#pragma once

#include "report/report.h"

// What an account gives to a line. A filing can hold several versions of one account: as a rule
// the latest counts, and its reference to the notes takes the place of earlier ones.
struct Source
{
    enum class Versions : std::uint8_t { Latest, Summed };
    enum class Notes : std::uint8_t { Replace, Append, None };

    Source(const char *code, Versions versions = Versions::Latest, Notes notes = Notes::Replace)
        : code(code), versions(versions), notes(notes)
    {
    }

    const char *code;
    Versions versions;
    Notes notes;
};

// All versions of an account, with all their notes.
inline Source summed(const char *code, Source::Notes notes = Source::Notes::Append)
{
    return {code, Source::Versions::Summed, notes};
}

// The latest version, with the notes of all.
inline Source latest(const char *code, Source::Notes notes = Source::Notes::Append)
{
    return {code, Source::Versions::Latest, notes};
}

template <class... Codes> std::vector<Source> sumOf(Codes... codes)
{
    return {summed(codes)...};
}

// The total of other lines: it has no notes of its own.
template <class... Codes> std::vector<Source> totalOf(Codes... codes)
{
    return {latest(codes, Source::Notes::None)...};
}

// A line's rank gives it its place, its look and its rules.
enum class Rank : std::uint8_t {
    Heading, // at the left, its amount in the last column; a rule parts it from the heading before
    Total,   // like a heading, between rules of the whole width
    Section, // at the left in bold, its amount in the last column
    Result,  // like a section, below a rule
    Group,   // underlined, its amount in the last column but one; without accounts the sum of its items
    Item,    // indented, its amount in the first column; without accounts only a caption
    SubItem, // indented more
};

enum class Version : std::uint8_t { Any, First, Second };

struct StatementLine
{
    std::string label;
    Rank rank;
    std::vector<Source> sources = {}; // in the order in which their notes are printed
    Version only = Version::Any;      // of the statement
};

struct Statement
{
    // What is left out for a company that isn't known.
    enum class Missing : std::uint8_t { Name, NameAndDate, Page };

    Sheet sheet;
    std::string dateLabel;  // stands before the report date
    bool period = false;    // the head names the year to date, not only the date
    std::string title = ""; // above the lines
    std::vector<StatementLine> lines = {};
    int amountColumns = 2;
    bool inForce = false; // only account versions that haven't ended at the report date
    Missing withoutCompany = Missing::Name;
};

// The lines that belong to a version.
std::vector<StatementLine> versionOf(std::vector<StatementLine> lines, Version version);

struct Figure
{
    std::optional<Amount> amount; // a caption has none
    std::string notes;            // "(3)(12)"
};

// The figures of a statement's lines.
std::vector<Figure> figuresOf(Tables &tables, const Filing &filing, const Statement &statement);

void printStatement(Tables &tables, Output &output, const Filing &filing, const Statement &statement);
