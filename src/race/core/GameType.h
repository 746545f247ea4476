#pragma once

enum class GameType { SINGLE_PLAYER, TIME_TRIAL, MULTIPLAYER, GHOST, CAREER, CHALLENGE, DRIFT_CHALLENGE };

enum class GameMode { LEAGUE, CAREER, CUSTOM, TIMETRIAL, VIEW_GHOST, PARTY };

/// Raced against a budget of time.
constexpr bool IsChallenge(GameType type) {
    return type == GameType::CHALLENGE || type == GameType::DRIFT_CHALLENGE;
}

/// Set up by a level of the career.
constexpr bool IsCareerLevel(GameType type) {
    return type == GameType::CAREER || IsChallenge(type);
}
