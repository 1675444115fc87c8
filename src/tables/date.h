// A calendar day, or none. Days before the year 1 and after 9999 don't exist here.
#pragma once

#include <compare>
#include <optional>
#include <string>
#include <string_view>

class Date
{
public:
    constexpr Date() = default; // no date; it stands before every other
    constexpr Date(int day, int month, int year) : number_(year * 10000 + month * 100 + day) {}

    static bool exists(int day, int month, int year);
    static Date today();

    // Reads "yyyymmdd", as the table files write it, or "yyyy-mm-dd", as the delivered rows do.
    // Blank is the empty date; nullopt is no date at all.
    static std::optional<Date> parse(std::string_view text);

    // Reads what a person types: day/month/year, the year with two or four digits.
    // A two-digit year of 40 or more is 19xx, one below 40 is 20xx.
    static std::optional<Date> typed(std::string_view text);

    constexpr int year() const { return number_ / 10000; }
    constexpr int month() const { return number_ / 100 % 100; }
    constexpr int day() const { return number_ % 100; }
    constexpr bool empty() const { return number_ == 0; }
    constexpr explicit operator bool() const { return number_ != 0; }

    Date plusDays(int days) const;
    Date plusMonths(int months) const; // the same day, or the month's last where there is none
    Date endOfMonth() const;
    Date endOfPreviousYear() const { return Date(31, 12, year() - 1); }
    int daysSince(Date earlier) const;

    std::string stored() const; // "20150331", 8 blanks when empty
    std::string shown() const;  // "31/03/2015", nothing when empty

    friend constexpr auto operator<=>(Date, Date) = default;

private:
    int number_ = 0; // yyyymmdd
};
