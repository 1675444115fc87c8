// III.2: the investments of each category by what they may cover.
#include "coveragereports/coveragereports.h"

#include "diversification/cover.h"
#include "filingreport/filingreport.h"
#include "report/listing.h"

namespace {

// Prints a matrix with a row per investment category and a column per kind of cover, closed by a
// row of totals. The obligations and the stored diversification are read first, and a missing one
// stops the report with a message. computableLines turns them into lines, which serve both for the
// rows and for the totals. A cell shows an amount, is shaded where the column does not apply, or
// is blank. The caption takes cell 0, so the amount with index n stands in cell n + 1, under the
// heading numbered n + 1.
const Listing table{.columns = {texts("", 165),
                                {"Inversiones aplicables a la cobertura de RRCsd", 100, "1"},
                                {"Inversiones aplicables a la cobertura de RSPsd", 100, "2"},
                                {"Inversiones aplicables exclusivamente a la cobertura de RM", 100, "3"},
                                {"Inversiones aplicables exclusivamente a la cobertura de RRCra", 100, "4"},
                                {"Inversiones aplicables exclusivamente a la cobertura de RSPra", 100, "5"},
                                {"Inversiones aplicables a toda la cobertura no previsional", 100, "6"},
                                {"Total inversiones no previsional", 100, "7"},
                                {"Inversiones aplicables a la cobertura previsional", 100, "8"},
                                {"Inversiones aplicables exclusivamente a la cobertura de Capital Minimo", 100, "9"}},
                    .border = 1,
                    .ruled = true};

constexpr RowLook category{.height = 26, .rule = RowLook::Rule::Whole};

// Whether the filing names the previsional branch, whatever its dates.
bool isPrevisional(Tables &tables, const Filing &filing)
{
    // The branch code is in another table, so each authorisation needs a lookup. One whose branch
    // is not found is passed over, and the first "VP" ends the search.
    for (const auto &authorised : tables.rows(RAMASAUT::iparame2, filing))
        if (const auto branch = tables.find(RAMAS::iramas, authorised[RAMASAUT::parramsec]);
            branch && (*branch)[RAMAS::ramcod] == "VP")
            return true;
    return false;
}

// A template, so that the lines and their totals can share it although their containers may differ
// in type.
template <class Amounts> std::vector<Cell> cellsOf(const char *caption, const Amounts &amounts, bool previsional)
{
    std::vector<Cell> cells{caption};
    for (std::size_t column = 0; column < amounts.size(); ++column) {
        // Copying into an optional lets amounts that may be absent and plain ones pass the same
        // test below.
        const std::optional<Amount> amount = amounts[column];
        // An amount in the previsional column is hidden behind shading when the filing lacks that
        // branch, even if it is present in the line.
        const bool open = amount && (previsional || column != covers::Previsional);
        cells.push_back(open ? Cell(*amount) : Cell().shaded());
    }
    return cells;
}

} // namespace

void riii2(Tables &tables, Output &output, const Filing &filing)
{
    tables.progress().say("Aguarde por favor, obteniendo los importes para armar el cuadro... ");
    const Obligations owed = obligationsOf(tables, filing);
    // This check comes before the diversification is read, so a filing that lacks both gets the
    // message about the minimum capital.
    if (owed.minimumCapital.isZero())
        throw OutputError("Debe calcularse el Capital Mínimo antes de tratar de emitir este reporte");
    const Diversification figures = diversificationOf(tables, filing);
    if (!figures.stored)
        throw OutputError(noDiversification);

    const bool previsional = isPrevisional(tables, filing);
    const std::vector<ComputableLine> lines = computableLines(figures, owed);
    std::vector<ListingRow> rows;
    for (const ComputableLine &line : lines) {
        std::vector<Cell> cells = cellsOf(line.caption, line.amounts, previsional);
        // A column that formerly applied to this category is left blank instead of shaded when it
        // has no amount. With a former index of 2, the cell replaced is cells[3], under heading 3.
        if (line.formerly && !line.amounts[*line.formerly])
            cells[1 + *line.formerly] = Cell();
        rows.push_back({&category, cells});
    }
    rows.push_back({&look::total, cellsOf("T O T A L", totalsOf(lines), previsional)});

    // The document name changes on the date laterCategories itself, so the two layouts of
    // categories are kept apart by name.
    const Sheet sheet{.document = filing.reportDate >= laterCategories ? "III2 version2" : "III2", .landscape = true};
    const Head head = filingHead(
        tables, filing, {"III.2) INVERSIONES COMPUTABLES PARA COBERTURA (Datos de los Cuadros III.3.i Y III.3.ii)"});
    printListing(tables, output, sheet, table, head, rows);
}
