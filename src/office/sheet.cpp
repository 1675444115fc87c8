// What the cells of a sheet mean, in either format.
#include "office/sheet.h"

#include <QFile>
#include <QFileInfo>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace {

// Loads a whole workbook into memory, has one of two readers fill a map from row and column to a
// text or a number, and then answers for single cells out of that map. The first two bytes of the
// content choose the reader. Texts taken from the file pass through keep(), which owns the strings
// that the map merely views. What a cell means is worked out when text(), figure() or day() is
// asked, so the same cell can serve as any of them.
constexpr qint64 largestFile = 200'000'000;
constexpr qsizetype longestText = 255;
constexpr int lastDay = 2'900'000; // within the year 9999

// To the 15 digits that a spreadsheet shows: its 2.675 is a little less, and is still to become 2.68.
std::optional<Decimal> exact(double number)
{
    // Written as a negation so that a NaN is turned away as well.
    if (!(std::abs(number) < 1e18))
        return {};
    // For 2.675 this is 1, which leaves 14 decimals: "2.67500000000000", cut below to "2.675".
    const int whole = std::abs(number) < 1 ? 0 : int(std::log10(std::abs(number))) + 1;
    char digits[40];
    const char *end =
        std::to_chars(digits, std::end(digits), number, std::chars_format::fixed, std::max(0, 15 - whole)).ptr;
    std::string_view text(digits, end);
    // Without a point the zeros at the end count, as in "100".
    if (text.find('.') != text.npos)
        text = text.substr(0, text.find_last_not_of('0') + 1);
    return Decimal::parse(text.substr(0, text.size() - text.ends_with('.')));
}

} // namespace

std::string contentsOf(const std::filesystem::path &path)
{
    QFile file(path);
    const bool open = QFileInfo(file).isFile() && file.size() <= largestFile && file.open(QIODevice::ReadOnly);
    const QByteArray bytes = open ? file.readAll() : QByteArray();
    // A read that breaks off still returns bytes, so the error is looked at afterwards.
    if (!open || file.error() != QFile::NoError)
        throw std::runtime_error("No se pudo leer el archivo " + path.string());
    return bytes.toStdString();
}

SheetValues::SheetValues(const std::filesystem::path &file, Progress &progress)
{
    const std::string bytes = contentsOf(file);
    try {
        bytes.starts_with("PK") ? readXlsx(bytes, progress) : readXls(bytes, progress);
    } catch (const Damaged &) {
        throw std::runtime_error("El archivo " + file.string() +
                                 " está dañado, tiene contraseña o no es una planilla de Excel 97 o posterior");
    }
}

std::string_view SheetValues::keep(QString text)
{
    while (text.endsWith(' '))
        text.chop(1);
    // A deque doesn't move its elements when it grows at the end, so views handed out earlier stay
    // valid.
    return texts_.emplace_back((text.size() > longestText ? text.left(longestText) + "…" : text).toStdString());
}

const double *SheetValues::number(int row, int column) const
{
    const auto cell = cells_.find({row, column});
    return cell == cells_.end() ? nullptr : std::get_if<double>(&cell->second);
}

std::string SheetValues::text(int row, int column) const
{
    if (const double *held = number(row, column)) {
        const std::optional<Decimal> figure = exact(*held);
        return figure ? figure->stored(figure->decimals()) : noValue;
    }
    const auto cell = cells_.find({row, column});
    return cell == cells_.end() ? "" : std::string(std::get<std::string_view>(cell->second));
}

// A text may have either decimal mark, unless that leaves it in doubt, as "1.250" and "1,250".
std::optional<Decimal> SheetValues::figure(int row, int column) const
{
    if (const double *held = number(row, column))
        return exact(*held);
    std::string held = text(row, column);
    const std::optional<Decimal> withComma = Decimal::typed(held);
    // With the marks exchanged the same parser reads the other convention. Two readings that
    // differ give nothing.
    for (char &c : held)
        c = c == ',' ? '.' : c == '.' ? ',' : c;
    const std::optional<Decimal> withPoint = Decimal::typed(held);
    if (withComma && withPoint && *withComma != *withPoint)
        return {};
    return withComma ? withComma : withPoint;
}

std::optional<Date> SheetValues::day(int row, int column) const
{
    if (const double *days = number(row, column)) {
        if (!(*days >= 1 && *days < lastDay))
            return {};
        // Excel counts a 29 February 1900 that never was, so its day 61 is 1 March 1900, which is
        // 61 days after 30 December 1899. A time of day is the fraction, which int() drops.
        return (from1904_ ? Date(1, 1, 1904) : Date(30, 12, 1899)).plusDays(int(*days));
    }
    const std::optional<Date> stored = Date::parse(text(row, column));
    return stored ? stored : Date::typed(text(row, column));
}
