// III.3: the categories of a side, with the institutions, issuers, trusts and funds that make them up.
#include "coveragereports/coveragereports.h"

#include "diversification/investments.h"
#include "filingreport/filingreport.h"
#include "report/schedule.h"
#include "tables/text.h"

namespace {

using I = Investments;

constexpr Rank category{.bold = true, .extraHeight = 5, .shade = Shade::Light};
// A part is indented below its category and names its own column, since its sum belongs neither
// with the details nor with the categories.
constexpr Rank part{.indent = 1, .underlined = true, .column = -2, .extraHeight = 3};

// Gives text instead of an amount: 1.234,50 becomes 1234,50.
Cell withoutThousands(const Amount &amount)
{
    return psustitu(amount.shown(2), '.', "");
}

// The lines of one report, as they are added.
class Breakdown
{
public:
    // Says what list() does with rows whose amount is zero: leave them out, or print them all the
    // same.
    enum Zeros { Skipped, Listed };

    // Until something was confirmed on the screens, only the detail rows have amounts.
    Breakdown(Tables &tables, const Filing &filing, Side side) : tables_(tables), filing_(filing), side_(side)
    {
        if (const Diversification figures = diversificationOf(tables, filing); figures.stored)
            held_ = figures.of(side);
    }

    // Only categories go into the total. The amounts of parts are already contained in their
    // category, so adding them would count them twice: a category of 100 with parts of 60 and 40
    // must give 100, not 200.
    void add(const InvestmentLine &line)
    {
        lines_.push_back({line.caption, line.category() ? category : part, held_.*line.amount});
        if (line.category())
            total_ += held_.*line.amount;
    }
    void add(const char *caption, Amount I::*amount) { add({caption, amount}); }

    // The rows of a holding under their institution's name; a fund and a country follow in a line of their own.
    void list(const DetailAmount &holding, Zeros zeros = Skipped, bool namesFund = true)
    {
        // The holding supplies the rows for this filing and side, and also tells which fields hold
        // the amount and the institution's code, so one loop serves all holdings.
        for (const AnyRow &row : holding.rows(tables_, filing_, side_)) {
            const Amount amount = row.decimal(holding.amount);
            if (amount.isZero() && zeros == Skipped)
                continue;
            std::string name = institution(row.whole(holding.institution));
            // The second name goes into the same caption after a line break, so it shares the
            // amount of the row. With namesFund false, a fund shows its institution alone.
            if (holding == holding::funds && namesFund)
                name += "\n    " + fund(row);
            else if (holding == holding::foreign)
                name += "\n    " + country(row);
            // Trust amounts before laterCategories are printed without separators; all other
            // amounts go in as numbers.
            const bool plain = holding == holding::trusts && !later();
            lines_.push_back({name, rank::Item, plain ? withoutThousands(amount) : Cell(amount)});
        }
    }

    // The heading has no amount of its own. It is added before the rows are read, so it is printed
    // even when the holding turns out to be empty.
    void listUnder(const char *heading, const DetailAmount &holding, bool namesFund = true)
    {
        lines_.push_back({heading, part});
        list(holding, Skipped, namesFund);
    }

    // Each institution with both of its amounts.
    void listDeposits()
    {
        // Built on the 360 amount, but used here just for its rows and its institution field. The
        // two amounts are read directly below, and zeros are printed as well.
        const DetailAmount all = holding::inInstitutions(INVXINST::iifimp360, DetailAmount::Cards::Any);
        for (const AnyRow &row : all.rows(tables_, filing_, side_)) {
            lines_.push_back({institution(row.whole(all.institution)), rank::Item});
            lines_.push_back({"Depósitos a 360", rank::SubItem, row.decimal(INVXINST::iifimp360)});
            lines_.push_back({"Otras inversiones", rank::SubItem, row.decimal(INVXINST::iifimpotr)});
        }
    }

    // Call this once, after all lines were added: it appends the total to the same list that it
    // prints, so a second call would print a second total.
    void print(Output &output)
    {
        const bool previsional = side_ == Side::Previsional;
        lines_.push_back({"T O T A L", rank::Total, total_});
        const Head head =
            filingHead(tables_, filing_,
                       {previsional ? "III.3.ii) DIVERSIFICACION DE INVERSIONES - SEGUROS PREVISIONALES"
                                    : "III.3.i)  DIVERSIFICACION DE INVERSIONES - SEGUROS NO PREVISIONALES"});
        // From laterCategories on, a third column makes room for the sums of the parts.
        printSchedule(tables_, output, {.document = previsional ? "DivInvP" : "DivInvNoP", .formInPreview = false},
                      {.columns = later() ? 3 : 2}, head, lines_);
    }

private:
    // Then the parts of a category have their sums, in a column between the rows' and the categories'.
    bool later() const { return filing_.reportDate >= laterCategories; }

    // A code that is not found gives an empty name, so the row and its amount are still printed.
    // The same holds for funds and countries.
    std::string institution(int code)
    {
        const auto named = tables_.find(INSTITUC::iinstitu, code);
        return named ? (*named)[INSTITUC::insnom] : "";
    }

    // Takes both parts of the fund's key from the row, so it suits only rows of the funds holding.
    std::string fund(const AnyRow &row)
    {
        const auto named = tables_.find(FDOSINV::ifdosinv, row.whole(FINVXADM::FdIId), row.whole(FINVXADM::AFIId));
        return named ? (*named)[FDOSINV::fdinom] : "";
    }

    // Reads a field of the foreign holding's table, so it must not be called for other rows.
    std::string country(const AnyRow &row)
    {
        const auto named = tables_.find(PAISES::ipaises, row.text(VEXXEMIS::valexpcodi));
        return named ? (*named)[PAISES::painom] : "";
    }

    Tables &tables_;
    const Filing &filing_;
    const Side side_;
    Investments held_;
    Amount total_; // of the categories
    // Filled in printing order; nothing is sent to the output before print().
    std::vector<ScheduleLine> lines_;
};

// The lines come from linesOf, which picks them by side and report date, so captions and order are
// not repeated here. Details follow directly under their line by list(), without a heading, as the
// line is already one.
void printAsOnScreen(Tables &tables, Output &output, const Filing &filing, Side side)
{
    Breakdown report(tables, filing, side);
    for (const InvestmentLine &line : linesOf(side, filing.reportDate)) {
        report.add(line);
        if (line.detail != nullptr)
            report.list(*line.detail);
    }
    report.print(output);
}

// These captions are shared by the two reports with fixed lines below. That of (B) is worded
// differently in each, so it is written there.
constexpr char state[] = "(A) Valores emitidos por el Estado Valdoriano";
constexpr char institutions[] = "(C) Valores en Instituciones de Interm. Financiera";
constexpr char companies[] = "(D) Valores emitidos por empresas valdorianas";

} // namespace

// The order of the calls is the order on paper. Each detail must follow its category at once,
// because a row carries no link to the category it belongs to.
void rdivinvn(Tables &tables, Output &output, const Filing &filing)
{
    Breakdown report(tables, filing, Side::NonPrevisional);
    report.add(state, &I::state);
    report.add("(B) Valores emitidos por el BHV e Instr. de Regulación Monetaria", &I::mortgageBank);
    report.add(institutions, &I::deposits);
    report.add("Total Depósitos a 360", &I::yearDeposits);
    report.add("Total Otras inversiones", &I::otherDeposits);
    report.listDeposits();
    report.add(companies, &I::companies);
    report.listUnder("ACCIONES", holding::shares);
    report.listUnder("OBLIGACIONES", holding::bonds);
    report.listUnder("FIDEICOMISOS FINANCIEROS", holding::trusts);
    report.add("(E) Cuotapartes de Fondos de Inversión", &I::funds);
    // Funds with a zero amount are listed here, unlike the shares, bonds and trusts above.
    report.list(holding::funds, Breakdown::Listed);
    report.add("(F) Créditos de seguros, netos de IVA", &I::insuranceCredits);
    report.add("(G) Valores Inmobiliarios", &I::realEstate);
    report.add("(H) Valores extranjeros", &I::foreign);
    // Before foreignByIssuerFrom the foreign securities are split by purpose into three sums. From
    // that very date they are listed row by row with their country instead.
    if (filing.reportDate < foreignByIssuerFrom) {
        report.add("para todo menos RM", &I::foreignGeneral);
        report.add("por nuevos aportes de capital", &I::foreignForCapital);
        report.add("para RM", &I::foreignForReserve);
    } else {
        report.list(holding::foreign, Breakdown::Listed);
    }
    report.print(output);
}

// Differs from the other side in its details: each institution has one line with its previsional
// amount, and funds stand among the company securities, with the institution's name alone, instead
// of forming a category.
void rdivinvp(Tables &tables, Output &output, const Filing &filing)
{
    Breakdown report(tables, filing, Side::Previsional);
    report.add(state, &I::state);
    report.add("(B) Valores emitidos por el BHV e Inst. de regul. Monetaria", &I::mortgageBank);
    report.add(institutions, &I::deposits);
    report.list(holding::inInstitutions(INVXINST::iifimppre, DetailAmount::Cards::Any), Breakdown::Listed);
    report.add(companies, &I::companies);
    report.listUnder("ACCIONES", holding::shares);
    report.listUnder("OBLIGACIONES", holding::bonds);
    report.listUnder("TÍTULOS DE FIDEICOMISOS FINANCIEROS", holding::trusts);
    report.listUnder("CUOTAPARTES DE FONDOS DE INVERSIÓN CERRADOS", holding::funds, false);
    report.add("(E) Valores represent. de invers. Lit. E Art. 123 Ley 40917", &I::letterE);
    report.add("(F) Coloc. en Inst. Públ. y Priv. Lit. F Art. 123 Ley 40917", &I::letterF);
    report.print(output);
}

// The report date is not tested here; the caller has to choose between this and the report with
// fixed lines.
void rdinvnop(Tables &tables, Output &output, const Filing &filing)
{
    printAsOnScreen(tables, output, filing, Side::NonPrevisional);
}

void rdinvpre(Tables &tables, Output &output, const Filing &filing)
{
    printAsOnScreen(tables, output, filing, Side::Previsional);
}
