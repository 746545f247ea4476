#pragma once

#include "backend/data/SharedProgression.h"
#include "engine/math/Color.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class AnimatedButton;
class FillImage;
class Graphic;
class Image;
class KartDisplay;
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
    /// Whether it is locked, can be claimed or has been, by the player's record.
    void ShowState();
    /// Only a sign near the screen has its kart and its large picture. Tells whether it has had to fetch one.
    bool SetNearScreen(bool isNear);
    int Rank() const { return reward.TrophyCount; }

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
    void ShowTrack();
    bool SetKartShown(bool isShown);

    CardLook plainCard, kartCard, featureCard;
    Ref<AnimatedButton> button;
    Ref<Image> sprite;
    /// The view shows what stands on the display.
    Ref<SceneObject> kartView;
    Ref<KartDisplay> kartDisplay;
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
    /// A path.
    std::string mirroredPicture;

    SharedLeagueReward reward;
    /// Empty unless the chest holds one.
    std::string kartID;
    bool isMirroredPictureDue = false;
};
