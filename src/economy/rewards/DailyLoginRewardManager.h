#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "engine/time/DateTime.h"

#include <string>
#include <vector>

/// The calendar of login rewards: a chest for each of seven days, which the server hands out. A day ends at the
/// player's own midnight. It goes with the menu's scene, and so asks anew after each race.
class DailyLoginRewardManager : public SingletonBehaviour<DailyLoginRewardManager> {
public:
    /// The calendar has come, or has changed.
    static inline Event<> OnStatusReceived;

    bool DontDestroy() const override { return false; }
    void OnAwake() override;

    void GetDailyLoginRewardChestsAndStatuses();
    /// By day, from the first.
    const std::vector<std::string>& RewardChestNames() const { return rewardChestNames; }
    /// How many midnights have passed since the calendar began.
    int Today() const;
    bool IsIndexClaimed(int index) const;
    /// A chest of today or of an earlier day.
    bool HasUnclaimedRewards() const;

    /// It opens by itself once a day, and again after each claim while a chest waits.
    bool CanShowPopup() const;
    void ShowRewardPopup();
    void OnClaimEnded(bool succeeded);

private:
    void OnLogin(bool succeeded);
    static std::string TodaysDate();

    DateTime cycleStartDate;
    std::vector<std::string> rewardChestNames;
    /// A bit for each day.
    int rewardClaimStatus = 0;
};
