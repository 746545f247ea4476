#pragma once

#include <compare>
#include <string_view>
#include <utility>

/// Of a game or a server. They can play together if they differ only in the patch, the last of the three numbers.
struct GameVersion {
    std::pair<int, int> release;
    int patch = 0;

    /// What is missing or no number counts as 0.
    static GameVersion Parse(std::string_view text);
    auto operator<=>(const GameVersion&) const = default;
};
