#pragma once

#include "engine/scene/Component.h"
#include "social/clans/ClanQuestData.h"

class AnimatedButton;
class Image;
class OpenTooltip;
class Text;

/// What the clan's members do together today or this week, and the chest that each of them gets for it.
class TeamQuestItemHelper : public Component {
public:
    static void Describe(Description<TeamQuestItemHelper>& d);

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void RefreshQuest();
    void OnClaimButton();

private:
    static constexpr float secondsBetweenLooks = 60;

    /// The chest that waits, or else the one that the quest is about.
    std::string GetChest() const;
    bool IsRewardWaiting() const;
    void ShowProgress(const ClanQuestData& quests);
    std::optional<float> SecondsLeft() const;
    void UpdateTimer();

    ClanQuestType questType = ClanQuestType::DAILY;
    Ref<SceneObject> claimBackground;
    /// Shown while the goal is reached and the chest fetched.
    Ref<SceneObject> doneSign;
    Ref<Text> typeText, titleText, descriptionText, timerText, progressText;
    Ref<Image> progressBarFill, rewardImage;
    /// Tells what is in the chest.
    Ref<OpenTooltip> tooltip;
    float timerCountdown = 0;
};
