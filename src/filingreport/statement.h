// A statement: a schedule of fixed lines, each the amount of some accounts as the filing's balance
// stores them, with their references to the notes. A report of this kind is a table of its lines:
//
//     {"DEUDAS POR SEGUROS", Heading, {"2.1."}},
//     {"Deudas por reaseguros pasivos", Item, sumOf("2.1.10.2.", "2.1.3.")},
#pragma once

#include "filingreport/filingreport.h"
#include "report/schedule.h"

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

enum class Version : std::uint8_t { Any, First, Second };

struct StatementLine
{
    std::string label;
    Rank rank;                        // without accounts a Subheading is the sum of its items, any other a caption
    std::vector<Source> sources = {}; // in the order in which their notes are printed
    Version only = Version::Any;      // of the statement
};

struct Statement
{
    Sheet sheet;
    Titles titles;
    Schedule schedule = {.columns = 2};
    std::vector<StatementLine> lines;
    bool inForce = false; // only account versions that haven't ended at the report date
    bool withNotes = true;
};

// The lines that belong to a version.
std::vector<StatementLine> versionOf(std::vector<StatementLine> lines, Version version);

void printStatement(Tables &tables, Output &output, const Filing &filing, const Statement &statement);
