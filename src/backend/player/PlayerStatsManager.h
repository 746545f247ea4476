#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/documents/Json.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

class User;

/// Counts wins, streaks and the time spent racing, keeps them in "PlayerStats" of the player's user data, where others
/// can read them, and lists them for profiles.
class PlayerStatsManager : public SingletonBehaviour<PlayerStatsManager> {
public:
    /// A label and a value, in the player's language.
    using Row = std::pair<std::string, std::string>;

    /// Of any player; nothing for one without user data.
    static std::vector<Row> GetStats(const User& user);

    void OnAwake() override;

    /// Forgets what has not reached the record yet.
    void Reset();

private:
    void RaceStart();
    void RaceFinished();
    void OnLevelWasLoaded();
    void OnEconomyUpdate();
    void SetToUserData();

    int matchmakingWins = 0, longestWinStreak = 0, currentWinStreak = 0;
    /// In seconds.
    double timePlayed = 0;
    bool statsChanged = false;
    double raceStartTime = 0;
    bool isInLeagueRace = false;
    /// What was merged last, until it is known to be saved: a record that comes after a failed save lacks it.
    std::optional<Json> unsavedStats;
    std::string userGuid;
};
