#pragma once

#include "race/core/GameType.h"

#include <optional>
#include <string>

/// An offline race as a menu or the command line asks for it. What is left unset stays as it was last chosen.
struct RaceRequest {
    static constexpr int mostLaps = 10;
    static constexpr int mostBots = 7;

    GameType type = GameType::SINGLE_PLAYER;
    std::optional<std::string> trackID{};
    /// These two count in SINGLE_PLAYER only.
    std::optional<int> laps{};
    std::optional<int> bots{};
};

/// Fills the settings that a race reads, selects the track and loads it. False, with a line in the log, if it can't.
bool StartRace(const RaceRequest& request);
/// The same for an offline level of the career, counted from 0 through all cups.
bool StartCareerLevel(int levelID);
