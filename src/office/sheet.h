// The values in the sheet that was current when a workbook was saved, ".xls" or ".xlsx" whatever its name says.
// A formula counts with the result that was saved with it. Rows and columns count from 1.
#pragma once

#include "tables/date.h"
#include "tables/decimal.h"
#include "tables/progress.h"

#include <deque>
#include <filesystem>
#include <map>
#include <variant>

class QString;

class SheetValues
{
public:
    // Throws std::runtime_error, which names the file, when it can't be read to its end.
    SheetValues(const std::filesystem::path &file, Progress &progress);
    SheetValues(const SheetValues &) = delete;

    int lastRow() const { return cells_.empty() ? 0 : cells_.rbegin()->first.first; }
    std::string text(int row, int column) const;              // one far too long for any field ends early, in "…"
    std::optional<Decimal> figure(int row, int column) const; // 0 for an empty cell; nothing when it holds none
    std::optional<Date> day(int row, int column) const;       // likewise

private:
    struct Damaged
    {
    };
    class OldFormat;
    class NewFormat;
    using Value = std::variant<std::string_view, double>; // a day is a number; an error is a text

    static constexpr char noValue[] = "#ERROR"; // what a cell holds that is neither a text nor a number

    void readXls(std::string_view bytes, Progress &progress);
    void readXlsx(std::string_view bytes, Progress &progress);
    std::string_view keep(QString text);
    const double *number(int row, int column) const;

    std::deque<std::string> texts_; // many cells may show the same one
    std::map<std::pair<int, int>, Value> cells_;
    bool from1904_ = false; // else days count from 1900
};

// All of a file that the user has picked. Throws std::runtime_error when it can't be read.
std::string contentsOf(const std::filesystem::path &file);
