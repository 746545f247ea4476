#pragma once

#include "core/widgets/RowPool.h"
#include "engine/scene/Component.h"

class Image;
class MatchmakingButtonHelper;
class OpenTooltip;
class Sprite;
class Text;
struct Party;
struct PartyMatchmakingSettings;

/// The running party: its challenges and their chests, its rules, and the races, which cost lives.
class PartyMenuController : public Component {
public:
    static void Describe(Description<PartyMenuController>& d);

    void OnEnable() override;
    void OnDisable() override;

    void Refresh();
    /// Shows what a challenge asks for, how far it is, and its chest.
    void SetChallenge(int index);
    void ClaimReward();
    void ResetLives();
    void LivesTooltip();
    /// To choose and tune a kart, unless the party's own is still locked.
    void OnGarageButtonClick();

private:
    void ShowChallenges(const Party& party);
    void ShowRules(const PartyMatchmakingSettings& rules);
    void ShowLives(const PartyMatchmakingSettings& rules);
    Routine KeepTimeFresh();

    Ref<Text> partyTitleText, partyDescriptionText, partyTimerText;
    Ref<Image> partyImage;
    RowPool challenges;
    Ref<Text> challengeTitleText, challengeDescriptionText, challengeProgressText;
    Ref<Image> challengeProgressBar;
    /// Each shows on the way to the chest, while that waits, or when it is claimed.
    Ref<SceneObject> progressRoot, claimButton, claimedSign;
    Ref<Image> rewardImage;
    Ref<Text> rewardAmount;
    Ref<OpenTooltip> rewardTooltip;

    RowPool rules;

    Ref<SceneObject> livesContainer;
    /// One for each life. Its first child marks one that is spent.
    RowPool lifeBoxes;
    Ref<MatchmakingButtonHelper> raceButton;
    Ref<SceneObject> buyLivesButton;
    Ref<Text> buyLivesPrice;
    Ref<Image> buyLivesCurrencyIcon;
    Ref<Sprite> gemSprite, coinSprite;
};
