// Exact figures. Amounts, rates and coefficients are decimals; a quotient is a fraction until
// somebody rounds it. Nothing here is a binary floating-point number.
#pragma once

#include <compare>
#include <cstdint>
#include <gmpxx.h>
#include <optional>
#include <string>
#include <string_view>

class Fraction;

// A decimal number of up to 38 digits. Sums and products are exact; one that doesn't fit throws
// std::overflow_error.
class Decimal
{
public:
    __extension__ using Int = __int128;

    constexpr Decimal() = default;
    constexpr Decimal(int whole) : units_(whole) {}
    constexpr Decimal(std::int64_t units, int decimals) : units_(units), decimals_(decimals) {}
    static Decimal ofUnits(Int units, int decimals);

    // Reads "-1234.56" with a point, blanks around it allowed; blank is 0.
    static std::optional<Decimal> parse(std::string_view text);
    // Reads what a person types: "1.234,56" or "1234,56". "1.5" is refused rather than read as 15.
    static std::optional<Decimal> typed(std::string_view text);

    constexpr bool isZero() const { return units_ == 0; }
    constexpr int sign() const { return (units_ > 0) - (units_ < 0); }
    constexpr int decimals() const { return decimals_; }
    constexpr Int units() const { return units_; }

    // To this many decimals, halves away from zero.
    Decimal rounded(int decimals) const;
    Decimal absolute() const { return sign() < 0 ? -*this : *this; }

    std::string stored(int decimals) const; // "-1234.50"
    std::string shown(int decimals) const;  // "-1.234,50"

    Decimal operator-() const;
    Decimal &operator+=(const Decimal &other) { return *this = *this + other; }
    Decimal &operator-=(const Decimal &other) { return *this = *this - other; }
    friend Decimal operator+(const Decimal &a, const Decimal &b);
    friend Decimal operator-(const Decimal &a, const Decimal &b) { return a + -b; }
    friend Decimal operator*(const Decimal &a, const Decimal &b);
    friend Fraction operator/(const Decimal &a, const Decimal &b);
    friend bool operator==(const Decimal &a, const Decimal &b) { return (a <=> b) == 0; }
    friend std::strong_ordering operator<=>(const Decimal &a, const Decimal &b);

private:
    Int units_ = 0;
    int decimals_ = 0;
};

using Amount = Decimal;

// An exact quotient, and whatever is computed with it. Dividing by zero gives 0: where a rate or
// a coefficient is missing, the figure it would have given is none.
class Fraction
{
public:
    Fraction() = default;
    Fraction(int whole) : value_(whole) {}
    Fraction(const Decimal &decimal);

    bool isZero() const { return value_ == 0; }
    int sign() const { return sgn(value_); }
    Decimal rounded(int decimals) const; // halves away from zero

    Fraction operator-() const { return Fraction(mpq_class(-value_)); }
    Fraction &operator+=(const Fraction &other) { return *this = *this + other; }
    Fraction &operator-=(const Fraction &other) { return *this = *this - other; }
    friend Fraction operator+(const Fraction &a, const Fraction &b) { return Fraction(mpq_class(a.value_ + b.value_)); }
    friend Fraction operator-(const Fraction &a, const Fraction &b) { return Fraction(mpq_class(a.value_ - b.value_)); }
    friend Fraction operator*(const Fraction &a, const Fraction &b) { return Fraction(mpq_class(a.value_ * b.value_)); }
    friend Fraction operator/(const Fraction &a, const Fraction &b)
    {
        return b.isZero() ? Fraction() : Fraction(mpq_class(a.value_ / b.value_));
    }
    friend bool operator==(const Fraction &a, const Fraction &b) { return a.value_ == b.value_; }
    friend std::strong_ordering operator<=>(const Fraction &a, const Fraction &b)
    {
        return cmp(a.value_, b.value_) <=> 0;
    }

private:
    explicit Fraction(mpq_class value) : value_(std::move(value)) {}
    mpq_class value_;
};
