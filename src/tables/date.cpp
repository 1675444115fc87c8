/*
 * Turns dates from text into a single yyyymmdd number and back, and does the arithmetic that such
 * a number doesn't allow directly. The two readers split their text into day, month and year and
 * pass these through exists before they build a Date, so they return an existing day, the empty
 * date or nullopt. Days are added and subtracted through sys_days, months through a running count
 * of months. The empty date has no place on either scale, so the arithmetic tests for it first.
 */
#include "tables/date.h"

#include "tables/text.h"

#include <array>
#include <chrono>
#include <ctime>

namespace {

using std::chrono::sys_days;
using std::chrono::year_month_day;

// The date must not be empty: year, month and day 0 make no valid calendar day to convert.
sys_days daysOf(Date date)
{
    return year_month_day(std::chrono::year(date.year()), std::chrono::month(unsigned(date.month())),
                          std::chrono::day(unsigned(date.day())));
}

Date dateOf(sys_days days)
{
    const year_month_day ymd(days);
    return Date(int(unsigned(ymd.day())), int(unsigned(ymd.month())), int(ymd.year()));
}

// Reads a run of digits; -1 when there is none or another character stands among them.
int digits(std::string_view text)
{
    // Four digits are enough for a year, and the limit keeps value from overflowing.
    if (text.empty() || text.size() > 4)
        return -1;
    int value = 0;
    for (char c : text) {
        if (c < '0' || c > '9')
            return -1;
        value = value * 10 + (c - '0');
    }
    return value;
}

} // namespace

// The -1 that digits returns fails the tests for at least 1, so the readers can pass its results
// on unchecked. The calendar itself then decides on the length of the month and leap years.
bool Date::exists(int day, int month, int year)
{
    return year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 &&
           year_month_day(std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day)))
               .ok();
}

Date Date::today()
{
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    // tm counts months from 0 and years from 1900.
    return Date(local.tm_mday, local.tm_mon + 1, local.tm_year + 1900);
}

std::optional<Date> Date::parse(std::string_view text)
{
    text = trimmed(text);
    if (text.empty())
        return Date();
    // Year, month, day, in the order of the text; the calls below turn them round.
    std::array<int, 3> part{};
    if (text.size() == 8)
        part = {digits(text.substr(0, 4)), digits(text.substr(4, 2)), digits(text.substr(6, 2))};
    else if (text.size() == 10 && text[4] == '-' && text[7] == '-')
        part = {digits(text.substr(0, 4)), digits(text.substr(5, 2)), digits(text.substr(8, 2))};
    else
        return std::nullopt;
    if (!exists(part[2], part[1], part[0]))
        return std::nullopt;
    return Date(part[2], part[1], part[0]);
}

std::optional<Date> Date::typed(std::string_view text)
{
    std::array<std::string_view, 3> part;
    for (std::size_t i = 0; i < 3; ++i) {
        // The third part takes all that is left, so a further slash ends up in the year and makes
        // it invalid.
        const auto slash = i < 2 ? text.find('/') : text.size();
        if (slash == std::string_view::npos)
            return std::nullopt;
        part[i] = trimmed(text.substr(0, slash));
        text.remove_prefix(i < 2 ? slash + 1 : slash);
    }
    if (part[0].empty() && part[1].empty() && part[2].empty())
        return Date();
    // A year of one or three digits is refused here, before the century is added, so "5" isn't
    // taken for the year 5.
    int year = part[2].size() == 2 || part[2].size() == 4 ? digits(part[2]) : -1;
    if (year >= 0 && part[2].size() == 2)
        year += year < 40 ? 2000 : 1900;
    if (!exists(digits(part[0]), digits(part[1]), year))
        return std::nullopt;
    return Date(digits(part[0]), digits(part[1]), year);
}

Date Date::plusDays(int days) const
{
    return empty() ? Date() : dateOf(daysOf(*this) + std::chrono::days(days));
}

Date Date::plusMonths(int months) const
{
    if (empty())
        return Date();
    // Counts months from 0, so that division and remainder give year and month back. For
    // 31/01/2015 plus one month, 2015 * 12 + 0 + 1 = 24181 gives year 2015 and remainder 1,
    // February; the day is then cut to the 28th.
    const int count = year() * 12 + month() - 1 + months;
    const Date first(1, count % 12 + 1, count / 12);
    const Date last = first.endOfMonth();
    return day() > last.day() ? last : Date(day(), first.month(), first.year());
}

Date Date::endOfMonth() const
{
    if (empty())
        return Date();
    const auto last = std::chrono::year(year()) / month() / std::chrono::last;
    return Date(int(unsigned(last.day())), month(), year());
}

int Date::daysSince(Date earlier) const
{
    // Negative when the other date is the later one; 0 also when either is empty.
    return empty() || earlier.empty() ? 0 : int((daysOf(*this) - daysOf(earlier)).count());
}

std::string Date::stored() const
{
    if (empty())
        return std::string(8, ' ');
    std::string text(8, '0');
    // Fills the digits from the right over zeros, so a year below 1000 keeps its leading zeros and
    // the text its eight characters.
    int rest = number_;
    for (std::size_t i = 8; i-- > 0; rest /= 10)
        text[i] = char('0' + rest % 10);
    return text;
}

std::string Date::shown() const
{
    if (empty())
        return {};
    const std::string s = stored();
    return s.substr(6, 2) + "/" + s.substr(4, 2) + "/" + s.substr(0, 4);
}
