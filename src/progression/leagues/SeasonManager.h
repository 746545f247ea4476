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

/// Knows the running season, and what the end of one has done to the player: a chest waits then, and trophies may be
/// gone. It offers that chest until it is claimed.
class SeasonManager : public SingletonBehaviour<SeasonManager> {
public:
    bool HasSeason() const { return currentSeason.has_value(); }
    /// 0 without a season.
    int GetSeasonNumber() const { return currentSeason ? currentSeason->Number : 0; }
    std::string GetLocalizedSeasonName() const;
    /// "Season 2 ends in 5d"
    std::string GetLocalizedSeasonEnd() const;
    /// Empty without a season. While whole days are left, an `oldTime` is given back as it is.
    std::string GetLocalizedTimeLeft(const std::string& oldTime, bool showText) const;
    /// The time left, without a caption.
    std::string FormattedTimeLeft() const { return GetLocalizedTimeLeft({}, false); }
    bool IsEqualOrLessThanFiveDaysUntilSeasonChange() const;
    TimeSpan TimeUntilNextZestPassQuests() const;

    bool ShouldShowSeasonEndPopup() const;
    void ShowSeasonEndPopup();
    /// Claims the chest of the season that has ended. Afterwards it advertises the next season's pass.
    void ClaimSeasonChest();
    /// The trophies before the last reset, and the season that began with it.
    int LastResetTrophies() const { return lastResetTrophies; }
    bool HasLostTrophies() const;
    int LastResetSeason() const { return lastResetSeason; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void TryGetSeason();
    void TryGetSeasonEnd();
    void TakeSeason(const HttpRequest& reply);
    void TakeReset(const HttpRequest& reply);
    void OnChestViewClosed(bool toGarage);

    std::optional<Season> currentSeason;
    bool isAskingForSeason = false;
    /// Asked about the chest that waits.
    bool hasAskedForReset = false;
    bool hasUnshownReset = false;
    /// Until its cards have been seen.
    std::string claimedChest;
    int lastResetTrophies = 0;
    int lastResetSeason = 1;
};
