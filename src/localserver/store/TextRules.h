#pragma once

#include <string>

inline constexpr int longestPlayerName = 32;

/// One line of this many characters that shows something.
bool IsName(const std::string& name, int shortest, int longest);
/// Refuses a name that isn't one line of this many characters, or that shows nothing.
void RequireName(const std::string& name, int shortest, int longest);
