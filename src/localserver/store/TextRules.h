#pragma once

#include "engine/documents/Json.h"

#include <string>

inline constexpr int longestPlayerName = 32;

/// One line of this many characters that shows something.
bool IsName(const std::string& name, int shortest, int longest);
/// Refuses a name that isn't one line of this many characters, or that shows nothing.
void RequireName(const std::string& name, int shortest, int longest);
/// What a peer has written. The races wait while it is read, and that takes the longer the more values it holds: far
/// too many throw a `JsonError`.
Json ParsePeersJson(std::string_view text);
