// Workbooks for spreadsheet programs.
//
//     Workbook book{.widths = {20, 12}};
//     book.rows = {{{"Código", heading}, {"Importe", heading}}, {{code}, {amount}}};
//     const auto file = writeWorkbook(book, folder, "Balance", tables.progress());
#pragma once

#include "tables/date.h"
#include "tables/decimal.h"
#include "tables/progress.h"

#include <filesystem>
#include <string>
#include <variant>
#include <vector>

struct CellLook
{
    bool bold = false;
    bool italic = false;
    int colour = 0; // of the text, 0xRRGGBB
    int points = 10;

    friend auto operator<=>(const CellLook &, const CellLook &) = default;
};

// Texts stay texts, whatever they look like; figures are numbers with two decimals, days are dates.
struct WorkbookCell
{
    std::variant<std::monostate, std::string, Decimal, Date> value;
    CellLook look;
};

struct Workbook // of one sheet
{
    std::vector<int> widths; // of its columns, in characters
    std::vector<std::vector<WorkbookCell>> rows;
};

// Writes "NAME.xls", over an older one, and returns its path. LibreOffice makes that format; where it
// can't, the workbook is left as "NAME.xlsx". Throws std::runtime_error when neither can be written.
std::filesystem::path writeWorkbook(const Workbook &book, const std::filesystem::path &folder, const std::string &name,
                                    Progress &progress);
