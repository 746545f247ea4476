#pragma once

#include "core/widgets/RowPool.h"
#include "engine/scene/Component.h"

class AdDailyRewardsButton;
class Image;
class Sprite;
class Text;

/// One day of the calendar.
class DailyRewardCardController : public Component {
public:
    enum class State { Claimed, Claimable, Missed, NextUpcoming, Upcoming };

    static void Describe(Description<DailyRewardCardController>& d);

    /// `day` counts from 0.
    void Show(int day, State state, const Ref<Sprite>& icon);

    /// Has an advertisement watched for a day that was missed.
    Ref<AdDailyRewardsButton> missedDayButton;

private:
    Ref<Text> dayText, timeText;
    Ref<Image> rewardIcon;
    Ref<SceneObject> claimableParent, claimedParent, missedParent, upcomingParent;
};

/// The calendar of login rewards. A press claims today's chest, or closes the calendar when that is done.
class DailyLoginRewardPopupController : public Component {
public:
    static void Describe(Description<DailyLoginRewardPopupController>& d);

    void OnEnable() override;
    void OnDisable() override;

    void UpdateRewardCards();
    void OnClick();
    void TryClaimDailyReward(int claimIndex);

private:
    RowPool rewardCards;
    Ref<SceneObject> claimNowText, tapAnywhereToContinueText;
    /// -1 if today's chest has been claimed.
    int currentClaimableChestIndex = -1;
};
