#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// What the desktop is to tell the player at some moment. The game writes a list of them into its data folder; a small
/// program without the engine reads it there while the game is closed.
struct Reminder {
    static constexpr const char* fileName = "notifications.json";

    int id = 0;
    std::string title, body;
    /// Paths of pictures.
    std::string smallIcon, largeIcon;
    /// In seconds since 1970.
    std::int64_t due = 0;

    static std::string Write(const std::vector<Reminder>& reminders);
    /// Empty for what isn't such a list.
    static std::vector<Reminder> Read(std::string_view text);
};
