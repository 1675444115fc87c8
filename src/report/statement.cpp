/*
 * Turns a table of fixed lines into one printed page. The figures come first: the rows of each
 * account in the filing's balance are reduced to an amount and its notes, these are added up over
 * the sources of a line, and sums of items are filled in last. Only then is the report begun, with
 * a single band for heading, title and frame, in which the lines are spaced to suit the height.
 * Figures and lines are matched by index alone, so figures computed elsewhere must come in the
 * order of the lines, one for each.
 */
#include "report/statement.h"

#include "tables/text.h"

#include <array>

namespace {

constexpr int left = 48;
constexpr int amountWidth = 108;
constexpr Face plain{.points = 8.5F};
constexpr Face bold{.points = 8.5F, .bold = true};

struct Look
{
    int indent;
    Face face;
    int columnFromRight; // of the amount; -1 = the first column
    double space;        // above the line, in lines
};

const Look &lookOf(Rank rank)
{
    // Indexed by the rank's number, so the entries must keep the order of the enum, and a new rank
    // needs its own entry here.
    static const std::array<Look, 5> looks{{{0, plain, 0, 0.35},
                                            {0, bold, 0, 0.35},
                                            {12, {.points = 8.5F, .underlined = true}, 1, 0.15},
                                            {24, plain, -1, 0},
                                            {42, plain, -1, 0}}};
    return looks[std::size_t(rank)];
}

bool inForce(Tables &tables, const Row<BALANCE> &line, const Filing &filing)
{
    // A version that ends on the report date itself still counts; a line whose version isn't found
    // does not.
    const auto version = tables.find(PLANCTA::iplancta, line[BALANCE::ImpCtaCod], line[BALANCE::ImpCtaFecD]);
    return version && (*version)[PLANCTA::basctafech] >= filing.reportDate;
}

// The lines in their frame, amounts in columns at the right.
class Body
{
public:
    Body(Band &band, const Statement &statement, const std::vector<Figure> &figures, int width)
        : band_(band), statement_(statement), figures_(figures), right_(width - left)
    {
    }

    void draw(int top)
    {
        // The 1 to begin with covers the quarter pitch above the lines and the half below them,
        // and keeps the division from meeting 0 when there are no figures.
        double height = 1; // in lines
        for (std::size_t i = 0; i < figures_.size(); ++i)
            height += 1 + look(i).space + (notesBelow(i) ? 1 : 0);
        // From 116 to 1000 there are 884 units: 60 lines get 14 each, while 30 lines could have 29
        // but stop at 20.
        const int pitch = int(std::min(20.0, (statement_.height - top) / height)); // whole units: an even rhythm

        int y = top + pitch / 4;
        for (std::size_t i = 0; i < figures_.size(); ++i) {
            // y is the foot of the line. At a pitch of 20 a heading is set off by int(0.35 * 20) =
            // 7, its baseline is 5 above y and its rule 4 below. The first line needs no such
            // space.
            y += pitch + (i > 0 ? int(look(i).space * pitch) : 0);
            drawLine(i, y - pitch / 4);
            if (notesBelow(i)) {
                // Moving y itself puts the rule below the notes as well, not between them and
                // their label.
                y += pitch;
                band_.text(start(i) + 12, amountLeft(column(i)), y - pitch / 4, figures_[i].notes, plain);
            }
            drawRule(i, y + pitch / 5);
        }
        band_.box(left, top, right_, y + pitch / 2);
    }

private:
    const StatementLine &line(std::size_t i) const { return statement_.lines[i]; }
    const Look &look(std::size_t i) const { return lookOf(line(i).rank); }
    int start(std::size_t i) const { return left + 12 + look(i).indent; }
    int notesStart(std::size_t i) const { return start(i) + int(widthOf(line(i).label, look(i).face)) + 5; }

    int column(std::size_t i) const
    {
        return look(i).columnFromRight < 0 ? 0 : statement_.amountColumns - 1 - look(i).columnFromRight;
    }
    // Columns are counted from the left but placed from the right: of two, the second ends 12
    // inside the frame and the first 108 before that.
    int amountRight(int column) const { return right_ - 12 - (statement_.amountColumns - 1 - column) * amountWidth; }
    int amountLeft(int column) const { return amountRight(column) - amountWidth + 6; }

    // Notes stand beside the label as long as they can be read there.
    bool notesBelow(std::size_t i) const
    {
        // Notes may claim a fifth more than their room: 100 wide and starting at 300, they count
        // as ending at 380. draw() asks this both when it adds up the height and when it places
        // the lines, so the two agree.
        return notesStart(i) + widthOf(figures_[i].notes, plain) * 0.8 > amountLeft(column(i));
    }

    void drawLine(std::size_t i, int baseline)
    {
        const int from = amountLeft(column(i));
        band_.text(start(i), from, baseline, line(i).label, look(i).face);
        if (!notesBelow(i))
            band_.text(notesStart(i), from, baseline, figures_[i].notes, plain);
        // A line with neither sources nor a sum is a caption, and its figure isn't printed even if
        // one was handed in. An amount of zero is.
        if (!line(i).sources.empty() || line(i).special == StatementLine::Special::SumOfItems)
            band_.text(from, amountRight(column(i)), baseline, figures_[i].amount.shown(2), bold, Align::Right);
    }

    void drawRule(std::size_t i, int y)
    {
        // The rule of a group comes after an item with a heading right below it; the last line
        // never gets one this way. A rule of the line's own goes before it.
        const bool groupEnds = statement_.groupRules && line(i).rank == Rank::Item && i + 1 < figures_.size() &&
                               line(i + 1).rank == Rank::Heading;
        const Across across = line(i).ruleBelow == Across::Nothing && groupEnds ? Across::Amounts : line(i).ruleBelow;
        const int last = statement_.amountColumns - 1;
        if (across == Across::Everything)
            band_.rule(left, y, right_, y);
        else if (across != Across::Nothing)
            band_.rule(amountLeft(across == Across::Amounts ? 0 : last), y, amountRight(last), y, 0.5);
    }

    Band &band_;
    const Statement &statement_;
    const std::vector<Figure> &figures_;
    int right_;
};

} // namespace

Figure figureOf(Tables &tables, const Filing &filing, const Source &source, bool onlyInForce)
{
    Figure figure;
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing, source.code)) {
        if (onlyInForce && !inForce(tables, line, filing))
            continue;
        // Without everyVersion each row replaces the one before, so the last row in the order of
        // the index gives the amount.
        figure.amount = source.everyVersion ? figure.amount + line[BALANCE::impperact] : line[BALANCE::impperact];
        const std::string comment = line[BALANCE::impnotcom];
        const auto note = trimmed(comment);
        if (note.empty() || source.notes == Source::Notes::None)
            continue;
        // Cleared only once a new note is at hand, so a later version without one keeps the
        // earlier. Notes 3, none and 5 give "(5)" here, and "(3)(5)" with Notes::All.
        if (source.notes == Source::Notes::Latest)
            figure.notes.clear();
        figure.notes.append("(").append(note).append(")");
    }
    return figure;
}

std::vector<Figure> figuresOf(Tables &tables, const Filing &filing, const Statement &statement)
{
    std::vector<Figure> figures;
    for (const auto &line : statement.lines) {
        Figure sum;
        for (const auto &source : line.sources) {
            const Figure figure = figureOf(tables, filing, source, statement.inForce);
            sum.amount += figure.amount;
            if (line.special == StatementLine::Special::LastNoteOnly && !figure.notes.empty())
                sum.notes.clear();
            sum.notes += figure.notes;
        }
        figures.push_back(sum);
    }
    // A second pass, as the items stand below their sum and must be known first. The first line of
    // another rank ends the run: items of 100 and 50, then a SubItem of 30, add 150 to what the
    // line's own sources gave.
    for (std::size_t i = 0; i < figures.size(); ++i)
        if (statement.lines[i].special == StatementLine::Special::SumOfItems)
            for (std::size_t item = i + 1; item < figures.size() && statement.lines[item].rank == Rank::Item; ++item)
                figures[i].amount += figures[item].amount;
    return figures;
}

void printStatement(Tables &tables, Output &output, const Filing &filing, const Statement &statement)
{
    printStatement(tables, output, filing, statement, figuresOf(tables, filing, statement));
}

void printStatement(Tables &tables, Output &output, const Filing &filing, const Statement &statement,
                    const std::vector<Figure> &figures)
{
    using NoCompany = Statement::NoCompany;
    Report report(tables, output, {.document = statement.document});
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    // With NoPage and no company no band is taken, so print() finds no pages and tells the user
    // so.
    if (company || statement.withoutCompany != NoCompany::NoPage) {
        Band band = report.band(statement.height);
        const bool dated = company || statement.withoutCompany == NoCompany::NoName;
        const std::string from = statement.period ? "1/1/" + std::to_string(filing.reportDate.year()) + "-" : "";
        drawHeading(band, left, 34, report.width() - left,
                    {{"Empresa:", company ? (*company)[EMPRESAS::empnomlar] : ""},
                     {statement.heading, dated ? from + filing.reportDate.shown() : ""}});
        band.text(left, report.width() - left, 106, statement.title, {.points = 13, .bold = true}, Align::Centre);
        Body(band, statement, figures, report.width()).draw(statement.title.empty() ? 92 : 116);
    }
    report.print();
}

std::vector<StatementLine> versionOf(std::vector<StatementLine> lines, int version)
{
    // Lines of version 0 stay whatever is asked for. The table came by value, so the caller's own
    // keeps all its lines.
    std::erase_if(lines, [&](const auto &line) { return line.version != 0 && line.version != version; });
    return lines;
}
