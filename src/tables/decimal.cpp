/*
 * Reads, writes and computes exact decimals, held as a 128-bit count of units and a number of
 * decimals: 1234.50 is 123450 units with 2 decimals. Text comes in through one reader and goes out
 * through one writer, whose callers choose the marks for point and groups. Sums and comparisons
 * first bring both sides to the larger number of decimals with times10, which throws when the
 * result doesn't fit. Quotients leave this form for GMP fractions and come back through
 * Fraction::rounded.
 */
#include "tables/decimal.h"

#include "tables/text.h"

#include <algorithm>
#include <stdexcept>

namespace {

using Int = Decimal::Int;
__extension__ using Unsigned = unsigned __int128;

// Whatever 38 digits fit a signed 128-bit integer, which ends near 1.7 * 10^38, so read can add up
// digits without an overflow check.
constexpr int mostDigits = 38;

[[noreturn]] void tooLarge()
{
    throw std::overflow_error("a figure has more digits than a decimal holds");
}

Int times10(Int value, int power)
{
    for (; power > 0; --power)
        if (__builtin_mul_overflow(value, Int(10), &value))
            tooLarge();
    return value;
}

Unsigned magnitude(Int value)
{
    // Negated as unsigned, because the lowest Int has no positive counterpart.
    return value < 0 ? -Unsigned(value) : Unsigned(value);
}

// value / divisor, halves away from zero.
Int roundedQuotient(Int value, Int divisor)
{
    // -25 by 10 gives -2 and rest 5; twice 5 isn't below 10, so the result is -3. The sign is
    // taken from the value, since the quotient of -7 by 10 is 0 and has none. The divisor must be
    // positive.
    const Int quotient = value / divisor;
    const Unsigned rest = magnitude(value % divisor);
    if (rest * 2 < Unsigned(divisor))
        return quotient;
    return value < 0 ? quotient - 1 : quotient + 1;
}

// The digits of a value with the given decimals, "." before them and groups of three set apart.
std::string written(Decimal value, int decimals, char point, char group)
{
    value = value.rounded(decimals);
    Unsigned rest = magnitude(value.units());
    std::string text;
    // Digits come last one first and are reversed at the end. At least decimals + 1 of them are
    // written, so 5 units with 2 decimals become "0.05".
    for (int i = 0; rest != 0 || i <= decimals; ++i, rest /= 10) {
        if (i == decimals && decimals > 0)
            text += point;
        if (group != 0 && i > decimals && (i - decimals) % 3 == 0)
            text += group;
        text += char('0' + int(rest % 10));
    }
    // Looked at after rounding, so -0.001 with two decimals is "0.00" without a sign.
    if (value.sign() < 0)
        text += '-';
    std::reverse(text.begin(), text.end());
    return text;
}

std::optional<Decimal> read(std::string_view text, char point, char group)
{
    text = trimmed(text);
    if (text.empty())
        return Decimal();
    const bool negative = text.front() == '-';
    if (negative || text.front() == '+')
        text.remove_prefix(1);
    Int units = 0;
    // Stays -1 until the point is met, so that only digits behind it are counted.
    int decimals = -1;
    int count = 0;
    int grouped = -1; // digits since the last group mark
    for (char c : text) {
        if (c == point && decimals < 0 && (grouped < 0 || grouped == 3)) {
            decimals = 0;
            grouped = -1;
        } else if (c == group && group != 0 && decimals < 0 && units > 0 &&
                   (grouped == 3 || (grouped < 0 && count <= 3))) {
            grouped = 0;
        } else if (c >= '0' && c <= '9' && count < mostDigits) {
            units = units * 10 + (c - '0');
            ++count;
            decimals += decimals >= 0;
            grouped += grouped >= 0;
        } else {
            return std::nullopt;
        }
    }
    // "1.5" typed with group marks ends one digit after the mark and is refused here; "1234.567"
    // fails earlier, as more than three digits precede its first mark.
    if (count == 0 || (grouped >= 0 && grouped != 3))
        return std::nullopt;
    return Decimal::ofUnits(negative ? -units : units, std::max(decimals, 0));
}

} // namespace

Decimal Decimal::ofUnits(Int units, int decimals)
{
    // The public constructor takes 64-bit units; this one takes the full width.
    Decimal value;
    value.units_ = units;
    value.decimals_ = decimals;
    return value;
}

std::optional<Decimal> Decimal::parse(std::string_view text)
{
    return read(text, '.', 0);
}

std::optional<Decimal> Decimal::typed(std::string_view text)
{
    return read(text, ',', '.');
}

Decimal Decimal::rounded(int decimals) const
{
    if (decimals >= decimals_)
        return ofUnits(times10(units_, decimals - decimals_), decimals);
    return ofUnits(roundedQuotient(units_, times10(1, decimals_ - decimals)), decimals);
}

std::string Decimal::stored(int decimals) const
{
    return written(*this, decimals, '.', 0);
}

std::string Decimal::shown(int decimals) const
{
    return written(*this, decimals, ',', '.');
}

Decimal Decimal::operator-() const
{
    return ofUnits(-units_, decimals_);
}

Decimal operator+(const Decimal &a, const Decimal &b)
{
    const int decimals = std::max(a.decimals_, b.decimals_);
    Int sum = 0;
    if (__builtin_add_overflow(times10(a.units_, decimals - a.decimals_), times10(b.units_, decimals - b.decimals_),
                               &sum))
        tooLarge();
    return Decimal::ofUnits(sum, decimals);
}

Decimal operator*(const Decimal &a, const Decimal &b)
{
    Int product = 0;
    if (__builtin_mul_overflow(a.units_, b.units_, &product))
        tooLarge();
    // 1.5 * 0.25 is 15 * 25 = 375 units with 3 decimals, so decimals grow with each product until
    // somebody rounds.
    return Decimal::ofUnits(product, a.decimals_ + b.decimals_);
}

Fraction operator/(const Decimal &a, const Decimal &b)
{
    return Fraction(a) / Fraction(b);
}

std::strong_ordering operator<=>(const Decimal &a, const Decimal &b)
{
    const int decimals = std::max(a.decimals_, b.decimals_);
    return times10(a.units_, decimals - a.decimals_) <=> times10(b.units_, decimals - b.decimals_);
}

Fraction::Fraction(const Decimal &decimal)
{
    const Unsigned size = magnitude(decimal.units());
    // Handed to GMP in two halves of 64 bits.
    mpz_class units = (mpz_class(static_cast<unsigned long>(size >> 64)) << 64) + static_cast<unsigned long>(size);
    mpz_class scale;
    mpz_ui_pow_ui(scale.get_mpz_t(), 10, static_cast<unsigned long>(decimal.decimals()));
    value_ = mpq_class(decimal.sign() < 0 ? mpz_class(-units) : units, scale);
    // GMP expects fractions in lowest terms when it compares or computes.
    value_.canonicalize();
}

Decimal Fraction::rounded(int decimals) const
{
    mpz_class scale;
    mpz_ui_pow_ui(scale.get_mpz_t(), 10, static_cast<unsigned long>(decimals));
    // Adds a half before the division cuts off: 1/8 with two decimals is (1 * 100 * 2 + 8) / 16 =
    // 13, so 0.13. The absolute value is used so that negative halves also go away from zero.
    const mpz_class top = abs(value_.get_num()) * scale * 2 + value_.get_den();
    const mpz_class units = top / (value_.get_den() * 2);
    // Up to 126 bits fit an Int with either sign.
    if (mpz_sizeinbase(units.get_mpz_t(), 2) > 126)
        tooLarge();
    const mpz_class low = units & mpz_class("ffffffffffffffff", 16);
    const mpz_class high = units >> 64;
    const Int size = Int((Unsigned(high.get_ui()) << 64) | low.get_ui());
    return Decimal::ofUnits(value_ < 0 ? -size : size, decimals);
}
