#pragma once

#include "backend/data/SharedProgression.h"
#include "engine/math/Color.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class AnimatedButton;
class FillImage;
class Graphic;
class Image;
class OpenTooltip;
class Sprite;
class Text;
class TutorialUITarget;
struct SharedChestType;

/// One step of the trophy road, as a sign beside it: a chest to claim once, or a feature that opens there. A track that
/// opens at the same count shows above it.
class ArenaRewardHelper : public Component {
public:
    static void Describe(Description<ArenaRewardHelper>& d);

    void Set(const SharedLeagueReward& step);
    void OnButtonClick();
    void TryClaimReward();

private:
    struct CardLook {
        Ref<Sprite> background;
        Vec2 size;

        static void Describe(Description<CardLook>& d);
    };

    bool IsFeature() const { return reward.ItemID.empty(); }
    bool IsReached() const;
    bool IsClaimed() const;
    void ShowCard(const CardLook& look, const Ref<Sprite>& picture, const std::string& label);
    void ShowFeature();
    void ShowChest(const SharedChestType& chest);
    void ShowState();
    void ShowTrack();

    CardLook plainCard, kartCard, featureCard;
    Ref<AnimatedButton> button;
    Ref<Image> sprite;
    Ref<Text> rewardContentText, rewardDescriptionText;
    Ref<OpenTooltip> toolTip;
    Ref<Graphic> arrow;
    Color arrowColor, arrowDisabledColor;
    /// Shown while it can be claimed, once it has been, and until it is reached.
    std::vector<Ref<SceneObject>> claimObjs, claimedObjs, lockedObjs;
    Ref<TutorialUITarget> tutorialTarget;

    Ref<OpenTooltip> extraToolTip;
    Ref<FillImage> levelImage;
    Ref<Text> levelText;
    Ref<SceneObject> checkmark;
    Ref<Sprite> mirroredIcon;

    SharedLeagueReward reward;
};
