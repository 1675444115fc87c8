#include "report/statement.h"

#include "tables/text.h"

#include <array>

namespace {

constexpr int left = 48;
constexpr int amountWidth = 116;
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
    static const std::array<Look, 5> looks{{{0, plain, 0, 0.35},
                                            {0, bold, 0, 0.35},
                                            {12, {.points = 8.5F, .underlined = true}, 1, 0.15},
                                            {24, plain, -1, 0},
                                            {42, plain, -1, 0}}};
    return looks[std::size_t(rank)];
}

bool inForce(Tables &tables, const Row<BALANCE> &line, const Filing &filing)
{
    const auto version = tables.find(PLANCTA::iplancta, line[BALANCE::ImpCtaCod], line[BALANCE::ImpCtaFecD]);
    return version && (*version)[PLANCTA::basctafech] >= filing.reportDate;
}

Figure figureOf(Tables &tables, const Filing &filing, const Source &source, bool onlyInForce)
{
    Figure figure;
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing, source.code)) {
        if (onlyInForce && !inForce(tables, line, filing))
            continue;
        figure.amount = source.everyVersion ? figure.amount + line[BALANCE::impperact] : line[BALANCE::impperact];
        const std::string comment = line[BALANCE::impnotcom];
        const auto note = trimmed(comment);
        if (note.empty() || source.notes == Source::Notes::None)
            continue;
        if (source.notes == Source::Notes::Latest)
            figure.notes.clear();
        figure.notes.append("(").append(note).append(")");
    }
    return figure;
}

// Where the lines stand, and where the amounts end.
class Body
{
public:
    Body(Band &band, const Statement &statement, int width)
        : band_(band), columns_(statement.amountColumns), right_(width - left)
    {
    }

    void draw(const StatementLine &line, const Figure &figure, int baseline)
    {
        const Look &look = lookOf(line.rank);
        const int column = look.columnFromRight < 0 ? 0 : columns_ - 1 - look.columnFromRight;
        const int start = left + 12 + look.indent;
        const int room = columnEnd(column) - amountWidth;
        band_.text(start, room, baseline, line.label, look.face);
        if (!figure.notes.empty())
            band_.text(std::min(room - 20, start + int(widthOf(line.label, look.face)) + 5), room, baseline,
                       figure.notes, plain);
        if (!line.sources.empty() || line.special == StatementLine::Special::SumOfItems)
            band_.text(columnEnd(column) - amountWidth + 6, columnEnd(column), baseline, figure.amount.shown(2), bold,
                       Align::Right);
    }

    void rule(Across across, int y)
    {
        if (across == Across::Everything)
            band_.rule(left, y, right_, y);
        else if (across != Across::Nothing)
            band_.rule(columnEnd(across == Across::Amounts ? 0 : columns_ - 1) - amountWidth + 12, y,
                       columnEnd(columns_ - 1), y, 0.5);
    }

private:
    int columnEnd(int column) const { return right_ - 12 - (columns_ - 1 - column) * amountWidth; }

    Band &band_;
    int columns_;
    int right_;
};

void drawLines(Band &band, const Statement &statement, const std::vector<Figure> &figures, int top, int width)
{
    double lines = 1;
    for (const auto &line : statement.lines)
        lines += 1 + lookOf(line.rank).space;
    const int pitch = int(std::min(20.0, (statement.height - top) / lines)); // whole units: an even rhythm

    Body body(band, statement, width);
    int y = top + pitch / 4;
    for (std::size_t i = 0; i < statement.lines.size(); ++i) {
        const auto &line = statement.lines[i];
        y += pitch + (i > 0 ? int(lookOf(line.rank).space * pitch) : 0);
        body.draw(line, figures[i], y - pitch / 4);
        const bool groupEnds =
            line.rank == Rank::Item && i + 1 < statement.lines.size() && statement.lines[i + 1].rank == Rank::Heading;
        const bool ruled = statement.groupRules && groupEnds && line.ruleBelow == Across::Nothing;
        body.rule(ruled ? Across::Amounts : line.ruleBelow, y + pitch / 5);
    }
    band.box(left, top, width - left, y + pitch / 2);
}

} // namespace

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
    for (std::size_t i = 0; i < figures.size(); ++i)
        if (statement.lines[i].special == StatementLine::Special::SumOfItems)
            for (std::size_t item = i + 1; item < figures.size() && statement.lines[item].rank == Rank::Item; ++item)
                figures[i].amount += figures[item].amount;
    return figures;
}

void printStatement(Tables &tables, Output &output, const Filing &filing, const Statement &statement)
{
    using NoCompany = Statement::NoCompany;
    Report report(tables, output, {.document = statement.document});
    const auto figures = figuresOf(tables, filing, statement);
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    if (company || statement.withoutCompany != NoCompany::NoPage) {
        Band band = report.band(statement.height);
        const bool dated = company || statement.withoutCompany == NoCompany::NoName;
        const std::string from = statement.period ? "1/1/" + std::to_string(filing.reportDate.year()) + "-" : "";
        drawHeading(band, left, 34, report.width() - left,
                    {{"Empresa:", company ? (*company)[EMPRESAS::empnomlar] : ""},
                     {statement.heading, dated ? from + filing.reportDate.shown() : ""}});
        band.text(left, report.width() - left, 106, statement.title, {.points = 13, .bold = true}, Align::Centre);
        drawLines(band, statement, figures, statement.title.empty() ? 92 : 116, report.width());
    }
    report.print();
}

std::vector<StatementLine> versionOf(std::vector<StatementLine> lines, int version)
{
    std::erase_if(lines, [&](const auto &line) { return line.version != 0 && line.version != version; });
    return lines;
}
