// Reads the figures of statements from the balance and lays their lines out on the page.
#include "statements/statement.h"

#include "tables/text.h"

namespace {

// The account version is found by its code and ImpCtaFecD. One whose basctafech is the report date
// itself still counts; a balance line without a match in PLANCTA does not.
bool inForce(Tables &tables, const Row<BALANCE> &line, const Filing &filing)
{
    const auto version = tables.find(PLANCTA::iplancta, line[BALANCE::ImpCtaCod], line[BALANCE::ImpCtaFecD]);
    return version && (*version)[PLANCTA::basctafech] >= filing.reportDate;
}

// Adds to a line's figure what the balance holds for one of its accounts.
void gather(Figure &figure, Tables &tables, const Filing &filing, const Source &source, bool onlyInForce)
{
    // What earlier sources gave is kept apart, so that a later version replaces amounts of this
    // account alone. With 100 before and versions of 40 and 55, Latest ends at 155 and Summed at
    // 195.
    const Amount before = figure.amount.value_or(0);
    // Set even if the balance has no row for the account: such a line shows 0, while a caption,
    // which has no sources, stays without an amount.
    figure.amount = before;
    for (const auto &line : tables.rows(BALANCE::ibalanc2, filing, source.code)) {
        if (onlyInForce && !inForce(tables, line, filing))
            continue;
        // The latest version is simply the last one read, so this relies on the order of ibalanc2.
        figure.amount =
            (source.versions == Source::Versions::Summed ? *figure.amount : before) + line[BALANCE::impperact];
        const std::string comment = line[BALANCE::impnotcom];
        const auto note = trimmed(comment);
        // A blank note leaves earlier notes standing, even under Replace.
        if (note.empty() || source.notes == Source::Notes::None)
            continue;
        // This clears the notes of the line's earlier sources as well. Notes 3 and then 12 become
        // "(12)" here, but "(3)(12)" under Append.
        if (source.notes == Source::Notes::Replace)
            figure.notes.clear();
        figure.notes.append("(").append(note).append(")");
    }
}

constexpr Face plain{.points = 8.5F};
constexpr Face bold{.points = 8.5F, .bold = true};

struct Look
{
    int indent = 0;
    Face face = plain;
    int extraHeight = 0;
    Shade shade = Shade::None;
};

Look lookOf(Rank rank)
{
    switch (rank) {
    case Rank::Heading:
        return {.extraHeight = 3, .shade = Shade::Light};
    case Rank::Total:
        return {.extraHeight = 7, .shade = Shade::Medium};
    case Rank::Section:
        return {.face = bold, .extraHeight = 3, .shade = Shade::Light};
    case Rank::Result:
        return {.face = bold, .extraHeight = 7, .shade = Shade::Medium};
    case Rank::Group:
        return {.indent = 12, .face = {.points = 8.5F, .underlined = true}, .extraHeight = 3};
    case Rank::Item:
        return {.indent = 24};
    case Rank::SubItem:
        return {.indent = 42};
    }
    return {};
}

// The lines in their frame, amounts in columns at the right.
class Body
{
public:
    // Keeps references, so statement and figures must outlive the Body. Both are read by the same
    // index and need the same length.
    Body(const Statement &statement, const std::vector<Figure> &figures, int right)
        : statement_(statement), figures_(figures), right_(right)
    {
    }

    // The lines share the height evenly, up to what reads well.
    void draw(Band &band, int top, int bottom)
    {
        // The pitch is first tried with long notes on lines of their own. If it falls below 12,
        // all notes go beside their labels and the pitch is worked out again. With 600 of height,
        // 40 lines, 15 of them with notes below, and no extra heights, 600 / 55 gives 10, so the
        // notes move up and 600 / 40 gives 15. This must come before any drawing, as notesBelow
        // depends on it.
        if (pitchFor(bottom - top) < leastPitch)
            roomBelow_ = false;
        const int pitch = pitchFor(bottom - top);
        int y = top;
        for (std::size_t i = 0; i < figures_.size(); ++i) {
            const int height = pitch + look(i).extraHeight;
            const int baseline = y + (height + capitalHeight) / 2;
            const int end = y + height + (notesBelow(i) ? pitch : 0);
            band.fill(left, y, right_, end, look(i).shade);
            drawRules(band, i, y, end);
            drawTexts(band, i, baseline, baseline + pitch);
            y = end;
        }
        // The frame ends with the last line, which can be well above bottom when the pitch is held
        // at 21.
        band.box(left, top, right_, y);
    }

private:
    static constexpr int left = pageMargin;
    static constexpr int padding = 12;
    static constexpr int amountWidth = 108, gap = 6;
    static constexpr int capitalHeight = 8;
    static constexpr int leastPitch = 12, mostPitch = 21;

    Rank rank(std::size_t i) const { return statement_.lines[i].rank; }
    Look look(std::size_t i) const { return lookOf(rank(i)); }
    int labelLeft(std::size_t i) const { return left + padding + look(i).indent; }
    int notesLeft(std::size_t i) const
    {
        return labelLeft(i) + int(widthOf(withoutTrailingBlanks(statement_.lines[i].label), look(i).face)) + 5;
    }

    int lastColumn() const { return statement_.amountColumns - 1; }
    // With two columns, groups share the first with the items; with three, they have the middle
    // one.
    int column(std::size_t i) const
    {
        if (rank(i) == Rank::Item || rank(i) == Rank::SubItem)
            return 0;
        return rank(i) == Rank::Group ? lastColumn() - 1 : lastColumn();
    }
    // Counted from the right edge. With right_ at 800 and two columns, amounts end at 680 and 788,
    // and the text of an item must end at 572.
    int amountRight(int column) const { return right_ - padding - (lastColumn() - column) * amountWidth; }
    int amountLeft(int column) const { return amountRight(column) - amountWidth + gap; }
    int textRight(std::size_t i) const { return amountLeft(column(i)) - gap; }

    // Notes stand beside the label as long as they can be read there.
    bool notesBelow(std::size_t i) const
    {
        // A note may be squeezed to 80 percent before it moves down: one 100 wide stays beside its
        // label if 80 are free.
        return roomBelow_ && notesLeft(i) + widthOf(figures_[i].notes, plain) * 0.8 > textRight(i);
    }

    // Extra heights are taken off first, and a line with its note below counts twice. The lower
    // bound of 1 avoids a division by zero for a statement without lines.
    int pitchFor(int height) const
    {
        int count = 0;
        for (std::size_t i = 0; i < figures_.size(); ++i) {
            height -= look(i).extraHeight;
            count += notesBelow(i) ? 2 : 1;
        }
        return std::min(mostPitch, height / std::max(1, count));
    }

    void drawTexts(Band &band, std::size_t i, int baseline, int nextBaseline) const
    {
        band.text(labelLeft(i), textRight(i), baseline, statement_.lines[i].label, look(i).face);
        if (notesBelow(i))
            band.text(labelLeft(i) + padding, right_ - padding, nextBaseline, figures_[i].notes, plain);
        else
            band.text(notesLeft(i), textRight(i), baseline, figures_[i].notes, plain);
        if (figures_[i].amount)
            band.text(amountLeft(column(i)), amountRight(column(i)), baseline, figures_[i].amount->shown(2), bold,
                      Align::Right);
    }

    void drawRules(Band &band, std::size_t i, int top, int bottom) const
    {
        if (rank(i) == Rank::Total) {
            band.rule(left, top, right_, top);
            band.rule(left, bottom, right_, bottom);
        } else if (rank(i) == Rank::Result) {
            // A heading right after a total needs no rule, since the total has drawn one at its
            // lower edge.
            band.rule(amountLeft(lastColumn()), top, right_, top);
        } else if (rank(i) == Rank::Heading && i > 0 && rank(i - 1) != Rank::Total) {
            band.rule(amountLeft(0), top, right_, top, 0.5F);
        }
    }

    const Statement &statement_;
    const std::vector<Figure> &figures_;
    int right_;
    bool roomBelow_ = true; // for notes on lines of their own; else they are drawn narrower
};

} // namespace

std::vector<StatementLine> versionOf(std::vector<StatementLine> lines, Version version)
{
    // Unmarked lines stay in either version. Asking for Version::Any keeps those alone.
    std::erase_if(lines, [&](const auto &line) { return line.only != Version::Any && line.only != version; });
    return lines;
}

std::vector<Figure> figuresOf(Tables &tables, const Filing &filing, const Statement &statement)
{
    const auto &lines = statement.lines;
    std::vector<Figure> figures(lines.size());
    for (std::size_t i = 0; i < lines.size(); ++i)
        for (const auto &source : lines[i].sources)
            gather(figures[i], tables, filing, source, statement.inForce);

    // A second pass, because a group comes before its items and needs their finished amounts. The
    // sum stops at the first line that isn't an Item, so a SubItem ends the group too; a caption
    // among the items adds 0.
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (lines[i].rank != Rank::Group || !lines[i].sources.empty())
            continue;
        Amount sum;
        for (std::size_t item = i + 1; item < lines.size() && lines[item].rank == Rank::Item; ++item)
            sum += figures[item].amount.value_or(0);
        figures[i].amount = sum;
    }
    return figures;
}

// Reads all figures first, then draws head and body into a single band of the page's usable
// height, so a statement doesn't run on to a second page.
void printStatement(Tables &tables, Output &output, const Filing &filing, const Statement &statement)
{
    using enum Statement::Missing;
    Report report(tables, output, statement.sheet);
    const auto figures = figuresOf(tables, filing, statement);
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    // The report is still printed, but without head or lines.
    if (!company && statement.withoutCompany == Page)
        return report.print();

    const std::string since = statement.period ? "1/1/" + std::to_string(filing.reportDate.year()) + "-" : "";
    // For an unknown company the date stays if just the name is to be left out; NameAndDate drops
    // both.
    const bool dated = company || statement.withoutCompany == Name;
    const Head head{.lines = {{"Empresa:", company ? (*company)[EMPRESAS::empnomlar] : ""},
                              {statement.dateLabel, dated ? since + filing.reportDate.shown() : ""}},
                    .title = statement.title,
                    .titlePoints = 13};
    const int right = report.width() - pageMargin;
    const int top = statement.title.empty() ? 98 : 126;
    Band band = report.band(report.usableHeight());
    head.draw(band, pageMargin, right, top);
    Body(statement, figures, right).draw(band, top, report.usableHeight());
    report.print();
}
