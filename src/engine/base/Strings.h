#pragma once

#include <string_view>
#include <vector>

/// Compares names and keys, not what players write: only A to Z are folded.
bool EqualsIgnoringCase(std::string_view a, std::string_view b);
/// The pieces between the separators, empty ones too. They point into `text`.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string_view Trim(std::string_view text);
