// Reads the figures of statements from the balance.
#include "filingreport/statement.h"

#include "tables/text.h"

namespace {

// A line belongs to the version of the account with its code and starting date. The version still
// counts on its last day; a line whose version isn't in the chart doesn't count.
bool inForce(Tables &tables, const Row<BALANCE> &line, const Filing &filing)
{
    const auto version = tables.find(PLANCTA::iplancta, line[BALANCE::ImpCtaCod], line[BALANCE::ImpCtaFecD]);
    return version && (*version)[PLANCTA::basctafech] >= filing.reportDate;
}

struct Figure
{
    std::optional<Amount> amount; // a caption has none
    std::string notes;            // "(3)(12)"
};

// Adds to a line's figure what the balance holds for one of its accounts.
void gather(Figure &figure, Tables &tables, const Filing &filing, const Source &source, bool onlyInForce)
{
    // What earlier sources gave is kept apart, so that versions which aren't summed replace each
    // other but not those sources. With 100 before and versions of 30 and 50, the result is 180
    // when summed, else 150.
    const Amount before = figure.amount.value_or(0);
    // Set even if the balance has no row for the code: a line with a source then shows 0, not a
    // blank.
    figure.amount = before;
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing, source.code)) {
        if (onlyInForce && !inForce(tables, line, filing))
            continue;
        figure.amount =
            (source.versions == Source::Versions::Summed ? *figure.amount : before) + line[BALANCE::impperact];
        const std::string comment = line[BALANCE::impnotcom];
        const auto note = trimmed(comment);
        if (note.empty() || source.notes == Source::Notes::None)
            continue;
        // A blank note never gets this far, so it can't wipe out an earlier one. Notes 3 and 12
        // leave "(12)" here, and "(3)(12)" without replacing.
        if (source.notes == Source::Notes::Replace)
            figure.notes.clear();
        figure.notes.append("(").append(note).append(")");
    }
}

std::vector<Figure> figuresOf(Tables &tables, const Filing &filing, const Statement &statement)
{
    const auto &lines = statement.lines;
    // One figure for each line, at the same index; printStatement() pairs them by that.
    std::vector<Figure> figures(lines.size());
    for (std::size_t i = 0; i < lines.size(); ++i)
        for (const auto &source : lines[i].sources)
            gather(figures[i], tables, filing, source, statement.inForce);

    // A second pass, as a subheading stands before the items it adds up, and these must have their
    // amounts first.
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (lines[i].rank != rank::Subheading || !lines[i].sources.empty())
            continue;
        Amount sum;
        // Stops at the first line that isn't an item: items of 10 and 20 followed by another
        // subheading give 30. With no items the subheading shows 0.
        for (std::size_t item = i + 1; item < lines.size() && lines[item].rank == rank::Item; ++item)
            sum += figures[item].amount.value_or(0);
        figures[i].amount = sum;
    }
    return figures;
}

} // namespace

std::vector<StatementLine> versionOf(std::vector<StatementLine> lines, Version version)
{
    // Lines for any version stay in every case; asking for Version::Any drops those meant for a
    // particular one.
    std::erase_if(lines, [&](const auto &line) { return line.only != Version::Any && line.only != version; });
    return lines;
}

void printStatement(Tables &tables, Output &output, const Filing &filing, const Statement &statement)
{
    std::vector<ScheduleLine> lines;
    for (const Figure &figure : figuresOf(tables, filing, statement)) {
        // The number of lines made so far is the index of the current figure, so this must come
        // before the line is added.
        const StatementLine &line = statement.lines[lines.size()];
        lines.push_back({.label = line.label,
                         .rank = line.rank,
                         .value = figure.amount ? Cell(*figure.amount) : Cell(),
                         .notes = statement.withNotes ? figure.notes : ""});
    }
    printSchedule(tables, output, statement.sheet, statement.schedule, filingHead(tables, filing, statement.titles),
                  lines);
}
