#pragma once

#include "core/widgets/RowPool.h"
#include "engine/scene/Component.h"
#include "ui/menu/TabGroup.h"

class Image;
class QuestDisplayController;
class ScrollView;
class Text;
class TokenAnimationTarget;
class ZestPassBonusChestHelper;

/// The tabs of the season pass. It opens with the rewards while one can be claimed, and else with the challenges.
class ZestPassTabGroup : public TabGroup {
public:
    /// In the order of the buttons.
    enum class Tab { Rewards, Challenges };

    static void Describe(Description<ZestPassTabGroup>& d);

    void OnEnable() override;
    void SelectTab(int index) override;
    /// Once a challenge's tokens have landed: if they have reached a tier, and no challenge waits that would pay more.
    void GoToNewRewards();

private:
    /// They stand beside the challenges.
    Ref<QuestDisplayController> machines;
};

/// The season pass: a track of tiers with their rewards, and the challenges that pay tokens for it.
class ZestPassMenuController : public Component {
public:
    static void Describe(Description<ZestPassMenuController>& d);

    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

    void Refresh();
    void PurchaseSkip();
    void OpenPurchasePopup();
    /// They lead to the nearest reward that waits out of sight.
    void OnAlignLeftButton() { AlignTo(firstLeftUnclaimedReward); }
    void OnAlignRightButton() { AlignTo(firstRightUnclaimedReward); }

private:
    void ShowSeason();
    void ShowTiers();
    Routine KeepTimeFresh();
    /// The new tier comes into sight.
    void OnSkipPurchaseFinished(bool success);
    void AlignTo(int tier);
    Routine ScrollTo(float position);
    float PositionOf(int tier) const;

    RowPool tiers;
    Ref<ZestPassBonusChestHelper> bonusChest;
    Ref<ScrollView> scrollRect;
    Ref<SceneObject> scrollLeftButton, scrollRightButton;
    Ref<TokenAnimationTarget> progress;
    Ref<Text> seasonText, timeLeftText, newChallengesText;
    Ref<Image> promoImage, backgroundImage;
    /// For who lacks the pass, and for who has it.
    Ref<SceneObject> activateButton, activeSign;
    Ref<SceneObject> skipButton;
    /// On the tabs.
    Ref<SceneObject> rewardsBadge, challengesBadge;

    /// Tiers; -1 for none.
    int firstLeftUnclaimedReward = -1, firstRightUnclaimedReward = -1;
    RoutineHandle aligning;
};
