#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>

class ClanEmblem;
class Image;
class Text;

/// The home screen of the player's clan: who is there, and how far its score has come towards the season's chests.
class ClanMenuController : public Component {
public:
    /// The name of the clan.
    static inline Event<std::string> OnClanRewardClaimed;

    static void Describe(Description<ClanMenuController>& d);

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void Refresh();

    /// The profile of the player's own clan.
    void OnTeamButtonPressed();
    void ClaimTeamReward();

private:
    void ShowRewards(int score, const std::string& pendingChest);
    /// From the chest that the score has reached to the next.
    void ShowWay(int score);

    Ref<ClanEmblem> clanEmblem;
    Ref<Text> clanName, onlinePlayers, seasonText, clanScore, clanQuestCurrentScore, clanQuestTargetScore;
    Ref<SceneObject> claimBackground, targetRewardChestElement;
    Ref<Image> clanQuestScoreBarFill, rewardChestImage, targetRewardChestImage;
};
