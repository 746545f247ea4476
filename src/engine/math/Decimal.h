#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// An exact number with six decimal places, for money.
class Decimal {
public:
    constexpr Decimal() = default;
    constexpr Decimal(int whole) : millionths(whole * one) {}

    /// "-12.5"; nothing for other texts, more than six places or more than twelve whole digits.
    static std::optional<Decimal> Parse(std::string_view text);
    /// The nearest decimal; nothing if `value` is out of range.
    static std::optional<Decimal> FromDouble(double value);

    /// Without trailing zeros.
    std::string Text() const;
    double ToDouble() const { return static_cast<double>(millionths) / one; }

    constexpr Decimal operator+(Decimal other) const { return FromMillionths(millionths + other.millionths); }
    constexpr Decimal operator-(Decimal other) const { return FromMillionths(millionths - other.millionths); }
    /// What lies behind the sixth place is cut off.
    constexpr Decimal operator*(Decimal factor) const {
        return FromMillionths(static_cast<std::int64_t>(Wide(millionths) * factor.millionths / one));
    }
    /// Not by 0.
    constexpr Decimal operator/(Decimal divisor) const {
        return FromMillionths(static_cast<std::int64_t>(Wide(millionths) * one / divisor.millionths));
    }
    auto operator<=>(const Decimal&) const = default;

private:
    using Wide = __int128;

    static constexpr std::int64_t one = 1'000'000;

    static constexpr Decimal FromMillionths(std::int64_t count) {
        Decimal result;
        result.millionths = count;
        return result;
    }

    std::int64_t millionths = 0;
};
