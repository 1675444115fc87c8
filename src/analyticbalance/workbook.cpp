// The workbook of a balance, which the import reads back.
#include "analyticbalance/analyticbalance.h"

#include "office/workbook.h"
#include "refdata/refdata.h"
#include "tables/text.h"

namespace {

constexpr std::size_t codeWidth = 20; // codes are padded to it, as the table keeps them

constexpr CellLook issue{.bold = true, .colour = 0x993366};
constexpr CellLook title{.bold = true, .italic = true};
constexpr CellLook data{.colour = 0x3366FF};

Workbook workbookOf(const std::vector<BalanceLine> &lines)
{
    Workbook book{.widths = {16, 14, 52, 22, 24}};
    book.rows = {{{"Día:", issue}, {Date::today(), issue}}};
    book.rows.resize(captionsRow);
    for (const char *caption : exportedCaptions)
        book.rows.back().push_back({caption, title});
    for (const BalanceLine &line : lines) {
        std::string code = line.account.code;
        code.resize(std::max(code.size(), codeWidth), ' ');
        book.rows.push_back(
            {{code, data}, {line.account.from, data}, {line.name, data}, {line.amount, data}, {line.previous, data}});
    }
    return book;
}

std::string nameOf(Tables &tables, const Filing &filing)
{
    const std::string company = psustitu(psustitu(companyName(tables, filing), U'Ñ', "N"), U'ñ', "n");
    std::string date = filing.reportDate.shown(); // 31/03/2015
    return fileNameOf(company + date.substr(0, 2) + date.substr(3, 2) + date.substr(8, 2));
}

} // namespace

std::filesystem::path exportBalance(Tables &tables, const Filing &filing, const std::vector<BalanceLine> &lines)
{
    return writeWorkbook(workbookOf(lines), tables.folder(), nameOf(tables, filing), tables.progress());
}
