// Workbooks, written in the newer format and turned into the older one.
#include "office/workbook.h"

#include "office/document.h"
#include "tables/wholefile.h"

#include <QTemporaryDir>
#include <charconv>
#include <clocale>
#include <map>
#include <stdexcept>
#include <xlsxwriter.h>

namespace {

// While one lives, figures are written with a decimal point, whatever the user's language.
class PointLocale
{
public:
    // uselocale() changes the calling thread only and returns what was in force. It needs point_,
    // which is declared first and so is made first.
    PointLocale() : point_(newlocale(LC_ALL_MASK, "C", nullptr)), before_(uselocale(point_)) {}
    ~PointLocale()
    {
        // The old locale goes back before the other is freed, as one in use must not be freed.
        uselocale(before_);
        freelocale(point_);
    }
    PointLocale(const PointLocale &) = delete;

private:
    locale_t point_, before_;
};

// Spreadsheets hold numbers in this form only; all digits of an amount have room in it.
double binary(const Decimal &figure)
{
    // Goes by way of the decimal digits, so that the result is the double nearest to them.
    // from_chars() heeds no locale.
    const std::string text = figure.stored(figure.decimals());
    double number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// As the file format writes them; a spreadsheet shows figures with its user's own marks.
constexpr std::string_view texts = "@", amounts = "#,##0.00", days = "dd/mm/yyyy";

class XlsxFile
{
public:
    // The library owns the sheet and the formats together with the book, so nothing here frees
    // them one by one.
    explicit XlsxFile(const std::filesystem::path &file)
        : book_(workbook_new(file.c_str())), sheet_(workbook_add_worksheet(book_, nullptr))
    {
    }

    void setWidth(std::size_t column, int characters)
    {
        worksheet_set_column(sheet_, lxw_col_t(column), lxw_col_t(column), characters, nullptr);
    }

    // Rows and columns count from 0 here, unlike in SheetValues. A cell without a value, or with
    // an empty date, writes nothing, so its look is lost too.
    void put(std::size_t row, std::size_t column, const WorkbookCell &cell)
    {
        const auto y = lxw_row_t(row);
        const auto x = lxw_col_t(column);
        if (const auto *text = std::get_if<std::string>(&cell.value))
            worksheet_write_string(sheet_, y, x, text->c_str(), formatOf(cell.look, texts));
        else if (const auto *figure = std::get_if<Decimal>(&cell.value))
            worksheet_write_number(sheet_, y, x, binary(*figure), formatOf(cell.look, amounts));
        else if (const auto *day = std::get_if<Date>(&cell.value); day != nullptr && !day->empty()) {
            lxw_datetime date{day->year(), day->month(), day->day(), 0, 0, 0};
            worksheet_write_datetime(sheet_, y, x, &date, formatOf(cell.look, days));
        }
    }

    // Also frees the book, with its sheet and formats, even when writing fails. It must be called
    // once, after the last put().
    bool close() { return workbook_close(book_) == LXW_NO_ERROR; } // writes it

private:
    lxw_format *formatOf(const CellLook &look, std::string_view number)
    {
        // A reference into the map: a new key starts as null and is filled in below, so that cells
        // of equal look and number form share one format. The key only views the number form,
        // which must therefore outlive this object, as the constants above do.
        lxw_format *&format = formats_[{look, number}];
        if (format == nullptr) {
            format = workbook_add_format(book_);
            format_set_num_format(format, std::string(number).c_str());
            format_set_font_size(format, look.points);
            // The library takes a plain 0 as no colour set and has a value of its own for black.
            format_set_font_color(format, lxw_color_t(look.colour == 0 ? LXW_COLOR_BLACK : look.colour));
            if (look.bold)
                format_set_bold(format);
            if (look.italic)
                format_set_italic(format);
        }
        return format;
    }

    lxw_workbook *book_;
    lxw_worksheet *sheet_;
    std::map<std::pair<CellLook, std::string_view>, lxw_format *> formats_;
};

void writeXlsx(const Workbook &book, const std::filesystem::path &path)
{
    // Must live until close() is done, since the library turns the numbers into text only then.
    const PointLocale locale;
    XlsxFile file(path);
    for (std::size_t column = 0; column < book.widths.size(); ++column)
        file.setWidth(column, book.widths[column]);
    for (std::size_t row = 0; row < book.rows.size(); ++row)
        for (std::size_t column = 0; column < book.rows[row].size(); ++column)
            file.put(row, column, book.rows[row][column]);
    if (!file.close())
        throw std::runtime_error("No se pudo grabar la planilla " + path.string());
}

} // namespace

std::filesystem::path writeWorkbook(const Workbook &book, const std::filesystem::path &folder, const std::string &name,
                                    Progress &progress)
{
    // Deleted with all it holds on return, so the bytes must be read before that.
    const QTemporaryDir scratch;
    const std::filesystem::path beside = scratch.path().toStdString();
    std::filesystem::path made = beside / "libro.xlsx";
    writeXlsx(book, made);
    // Without a result the newer file stands, and the extension below follows it: "Balance"
    // becomes "Balance.xls" or "Balance.xlsx".
    if (const auto converted = convertDocument(made, "xls", progress))
        made = *converted;
    const std::filesystem::path file = folder / (name + made.extension().string());
    const std::string bytes = contentsOf(beside, made.filename().native());
    // No workbook is empty, so no bytes mean a failed read. It is caught before putFile() touches
    // an older file.
    if (bytes.empty())
        throw std::runtime_error("No se pudo grabar la planilla " + file.string());
    putFile(file, bytes);
    return file;
}
