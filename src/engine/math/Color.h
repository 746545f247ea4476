/*
 * Holds colours in two forms: floats for arithmetic and bytes for storage. They convert into each
 * other implicitly, and only the way to bytes clamps and rounds. Sums, products and unclamped
 * blends may therefore leave the range from 0 to 1 in between.
 */
#pragma once

#include "engine/math/Scalars.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Channels from 0 to 1. In content: "#RRGGBB", "#RRGGBBAA", a name or a list of three or four numbers.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static const Color white, black, clear, grey, red, green, blue, yellow;

    static std::optional<Color> Parse(std::string_view text);
    /// "RRGGBBAA".
    std::string Hex() const;

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    // These operators treat alpha like the other channels, so scaling a colour also scales its
    // opacity.
    constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    bool operator==(const Color&) const = default;
};

// Defined out here because `Color` is still incomplete inside its own body.
inline constexpr Color Color::white{1, 1, 1, 1}, Color::black{0, 0, 0, 1}, Color::clear{0, 0, 0, 0},
    Color::grey{0.5f, 0.5f, 0.5f, 1}, Color::red{1, 0, 0, 1}, Color::green{0, 1, 0, 1}, Color::blue{0, 0, 1, 1},
    Color::yellow{1, 1, 0, 1};

constexpr Color LerpUnclamped(Color a, Color b, float weight) {
    return a + (b - a) * weight;
}

constexpr Color Lerp(Color a, Color b, float weight) {
    return LerpUnclamped(a, b, Clamp01(weight));
}

/// A colour as vertices and pixels store it.
struct Color32 {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color32() = default;
    constexpr Color32(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    constexpr Color32(Color color) : r(ToByte(color.r)), g(ToByte(color.g)), b(ToByte(color.b)), a(ToByte(color.a)) {}
    constexpr operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
    bool operator==(const Color32&) const = default;

private:
    static constexpr std::uint8_t ToByte(float channel) {
        // The cast cuts off, so adding 0.5 rounds: 0.5 gives 127.5 + 0.5 = 128. The comparison is
        // false for NaN too, which thus becomes 0 instead of reaching a cast that is undefined for
        // it.
        return channel > 0 ? static_cast<std::uint8_t>(Clamp01(channel) * 255 + 0.5f) : 0;
    }
};
