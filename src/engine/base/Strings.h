#pragma once

#include <charconv>
#include <optional>
#include <string_view>
#include <vector>

/// Compares names and keys, not what players write: only A to Z are folded.
bool EqualsIgnoringCase(std::string_view a, std::string_view b);
/// The pieces between the separators, empty ones too. They point into `text`.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string_view Trim(std::string_view text);

/// Nothing unless the whole text is one number that fits the type. No language changes how it is read.
template<class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}
