// Puts holdings in order, and their totals between them.
#include "detailreports/holdings.h"

#include "filingreport/filingreport.h"

namespace {

using Groups = Holdings::Groups;
using Neighbour = Holdings::Neighbour;

// Turns a vector of holdings into the rows of a printed listing. printHoldings sorts them by kind
// and, where the report has groups, by currency; HoldingRows then walks them once in its
// constructor, keeps running sums and puts in a total where the currency or the kind changes. The
// walk looks only at neighbouring lines, so it depends on that sorting.
struct Sums
{
    Decimal own, national;

    void add(const Decimal &moreOwn, const Decimal &moreNational) { own += moreOwn, national += moreNational; }
};

// The rows of the listing, which point to its looks.
class HoldingRows
{
public:
    // Moves the cells out of the holdings, so the vector can't be listed twice.
    HoldingRows(Tables &tables, const Holdings &report, std::vector<Holding> &holdings)
        : report_(report), names_(tables)
    {
        for (Holding &holding : holdings)
            addLine(holding);
        closeGroup();
        // The call of addAdmitted does nothing if a line that isn't admitted has already brought
        // that total out. The total of the others appears even when it is zero.
        if (report.hasAdmitted) {
            addAdmitted(kind_);
            addTotal(kind_, "Valores No Admitidos", others_);
        }
        // From here on others_ is the grand total: 100 admitted and 30 others print as 100, 30 and
        // 130. Without hasAdmitted the sum still takes in both.
        others_.add(admitted_.own, admitted_.national);
        addTotal(total_, report.total, others_);
    }
    // The rows point to the looks held in this object, so those of a copy would point into the
    // original.
    HoldingRows(const HoldingRows &) = delete;

    const std::vector<ListingRow> &rows() const { return rows_; }

private:
    void addLine(Holding &holding)
    {
        if (last_ != nullptr && !last_->currency.empty() && last_->currency != holding.currency)
            closeGroup();
        // Runs before the line is added, so the total stands above the first "N". Take 10 admitted
        // and 5 others in one currency: ByCurrency gives subtotals of 10 and 5, AcrossAdmitted a
        // single 15 below the admitted total.
        if (report_.hasAdmitted && holding.admitted == "N" && !admittedShown_) {
            if (report_.groups != Groups::AcrossAdmitted)
                closeGroup();
            addAdmitted(report_.admittedStays == Neighbour::Next ? kindAbove_ : kind_);
        }
        rows_.push_back({&line_, std::move(holding.cells)});
        // Only the cells have been moved away; currency and rate are still read through this
        // pointer.
        last_ = &holding;
        group_.add(holding.own, holding.national);
        (holding.admitted == "S" ? admitted_ : others_).add(holding.own, holding.national);
    }

    void closeGroup()
    {
        // No group is open when there are no holdings or when the last one has just been closed.
        if (last_ == nullptr || report_.groups == Groups::None)
            return;
        // With convertsGroups, an own sum of 150 and a last rate of 40 give 6000, whatever the
        // national values of the lines add up to.
        addSums(subtotal_, "TOTAL " + names_.currency(last_->currency), group_.own,
                report_.convertsGroups ? group_.own * last_->rate : group_.national);
        rows_.back().cells.front().indent = 2;
        group_ = {};
        last_ = nullptr;
    }

    void addAdmitted(const RowLook &look)
    {
        if (std::exchange(admittedShown_, true))
            return;
        // The line above gets the look without an early page end, so no break parts it from the
        // total. There may be no line above if nothing is admitted.
        if (report_.admittedStays == Neighbour::Previous && !rows_.empty())
            rows_.back().look = &lineAbove_;
        addTotal(look, "Valores Admitidos", admitted_);
    }

    void addTotal(const RowLook &look, const std::string &label, const Sums &sums)
    {
        addSums(look, label, report_.totalsOwn ? Cell(sums.own) : Cell(), sums.national);
    }

    void addSums(const RowLook &look, const std::string &label, Cell own, const Decimal &national)
    {
        // The label spans every column before the first figure. With the national column at 8 and
        // the own one at 7, a row with both has three cells and a label over 7; without the own
        // sum it has two and a label over 8. In that case cells[1] is also the last cell, so the
        // national sum must be written after it.
        const std::size_t labelled = own.empty() ? report_.nationalColumn : report_.ownColumn;
        std::vector<Cell> cells(report_.nationalColumn - labelled + 2);
        cells[0] = Cell(label).spanning(int(labelled));
        cells[1] = std::move(own);
        cells.back() = Cell(national).prefixed(report_.nationalSign);
        rows_.push_back({&look, std::move(cells)});
    }

    static RowLook ending(RowLook look, int depth) { return look.endsPagePast = depth, look; }

    static constexpr RowLook ruled{
        .height = 35, .bold = true, .rule = RowLook::Rule::Whole, .ruleBelow = true, .pen = 0.5F};

    const Holdings &report_;
    const RowLook lineAbove_{.height = report_.lineHeight}; // "above": no early end of a page follows it
    // Members are initialised in the order of their declaration, so lineAbove_ has to come before
    // this one, as kindAbove_ before kind_.
    const RowLook line_ = ending(lineAbove_, report_.lineDepth);
    const RowLook subtotal_ = ending(ruled, report_.depth);
    const RowLook kindAbove_{.height = 34,
                             .bold = true,
                             .shade = Shade::Light,
                             .rule = RowLook::Rule::Whole,
                             .ruleBelow = true,
                             .pen = 0.5F};
    const RowLook kind_ = ending(kindAbove_, report_.depth);
    const RowLook total_{.height = 51, .bold = true, .shade = Shade::Medium, .rule = RowLook::Rule::Whole};

    Names names_;
    std::vector<ListingRow> rows_;
    const Holding *last_ = nullptr; // of the open group
    Sums group_, admitted_, others_;
    bool admittedShown_ = false;
};

Head headOf(Tables &tables, const Filing &filing, const Holdings &report)
{
    Head head = filingHead(tables, filing, {.title = report.title, .undatedWithoutCompany = !report.needsDelivery});
    // Without a delivery row the lines of the head remain, but their second parts are emptied.
    if (report.needsDelivery && !tables.find(ENTREGAS::ientreg1, filing))
        for (auto &line : head.lines)
            line.second.clear();
    return head;
}

} // namespace

void printHoldings(Tables &tables, Output &output, const Filing &filing, const Holdings &report,
                   std::vector<Holding> holdings)
{
    // Descending order puts "S" before "N". Currencies compare by code, not by the name printed,
    // and equal holdings keep the caller's order.
    std::ranges::stable_sort(holdings, [&](const Holding &a, const Holding &b) {
        return a.admitted != b.admitted ? a.admitted > b.admitted
                                        : report.groups != Groups::None && a.currency < b.currency;
    });
    const Listing table{.columns = report.columns,
                        .commonTitles = report.commonTitles,
                        .headHeight = report.headHeight,
                        .face = {.narrow = report.columns.size() > 8},
                        .border = 1,
                        .ruled = true,
                        .footnote = report.footnote};
    // The temporary HoldingRows lives until this whole statement ends, which keeps its rows and
    // their looks valid while printListing runs.
    printListing(tables, output, {.document = report.document, .landscape = true}, table,
                 headOf(tables, filing, report), HoldingRows(tables, report, holdings).rows());
}

ListingColumn dates(std::string title)
{
    return texts(std::move(title), 70, Align::Centre);
}

ListingColumn figures(std::string title, int decimals, int width)
{
    return {.title = std::move(title), .width = width, .decimals = decimals};
}

Cell day(Date date)
{
    return date ? date.shown() : "  /  /    ";
}

Cell withRate(const std::string &currency, const Decimal &rate)
{
    return currency + "\n" + rate.shown(5);
}
