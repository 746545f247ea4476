/*
 * Converts between text and a whole count of millionths, without passing through floating point.
 */
#include "engine/math/Decimal.h"

#include <fmt/core.h>

#include <cmath>

std::optional<Decimal> Decimal::Parse(std::string_view text) {
    const bool negative = text.starts_with('-');
    text.remove_prefix(negative ? 1 : 0);
    const std::size_t point = text.find('.');
    const std::string_view whole = text.substr(0, point);
    const std::string_view places = point == std::string_view::npos ? "0" : text.substr(point + 1);
    if (whole.empty() || whole.size() > 12 || places.empty() || places.size() > 6)
        return {};

    std::int64_t count = 0;
    // Zeros on the right fill the places up to six: "12.5" becomes "12500000". With at most 18
    // digits the count can't overflow. A second point or sign fails the digit test.
    for (const char digit : fmt::format("{}{:0<6}", whole, places)) {
        if (digit < '0' || digit > '9')
            return {};
        count = count * 10 + (digit - '0');
    }
    return FromMillionths(negative ? -count : count);
}

std::optional<Decimal> Decimal::FromDouble(double value) {
    // NaN and infinity print as letters, which `Parse` refuses.
    return Parse(fmt::format("{:.6f}", value));
}

std::string Decimal::Text() const {
    const std::int64_t size = std::abs(millionths);
    // The sign is written apart because -0.5 has a whole part of 0, which would lose it.
    std::string text = fmt::format("{}{}.{:06}", millionths < 0 ? "-" : "", size / one, size % one);
    // The point stops the erasing, so 100 keeps its zeros.
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.'))
        text.pop_back();
    return text;
}
