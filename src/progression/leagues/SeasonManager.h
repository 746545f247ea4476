#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/time/DateTime.h"

#include <optional>
#include <string>

class HttpRequest;

/// One of the stretches of equal length at whose end the backend takes trophies back and hands out chests.
struct Season {
    int Number = 0;
    DateTime startTime;

    DateTime EndTime() const;
    /// Never below zero, and neither is the next.
    TimeSpan GetTimeLeft() const;
    /// Counts midnights.
    int GetTimeLeftInDays() const;
    /// In days.
    int TimeUntilNextZestPassQuests() const;
};

/// Learns the current season with the first login, once, and how the player's trophies were reset when the last ended.
class SeasonManager : public SingletonBehaviour<SeasonManager> {
public:
    bool HasSeason() const { return currentSeason.has_value(); }
    /// 0 without a season.
    int GetSeasonNumber() const { return currentSeason ? currentSeason->Number : 0; }
    std::string GetLocalizedSeasonName() const;
    /// Empty without a season. While whole days are left, an `oldTime` is given back as it is.
    std::string GetLocalizedTimeLeft(const std::string& oldTime, bool showText) const;
    /// The time left, without a caption.
    std::string FormattedTimeLeft() const { return GetLocalizedTimeLeft({}, false); }
    bool IsEqualOrLessThanFiveDaysUntilSeasonChange() const;
    TimeSpan TimeUntilNextZestPassQuests() const;

    /// A reset has been fetched, and the game has the screen to show it on.
    bool ShouldShowSeasonEndPopup() const;
    void ShowSeasonEndPopup();
    /// The trophies before the last reset, and the season that began with it.
    int LastResetTrophies() const { return lastResetTrophies; }
    int LastResetSeason() const { return lastResetSeason; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void TryGetSeason();
    void TryGetSeasonEnd();
    void TakeSeason(const HttpRequest& reply);
    void TakeReset(const HttpRequest& reply);

    std::optional<Season> currentSeason;
    bool hasUnshownReset = false;
    int lastResetTrophies = 0;
    int lastResetSeason = 1;
};
