#pragma once

#include "engine/scene/Component.h"
#include "progression/career/CareerDefs.h"
#include "race/goals/GoalStates.h"

class AnimatedButton;
class Image;
class Text;

/// A level on the career's map: locked, open, or passed with its medals.
class CareerButtonHelper : public Component {
public:
    struct CareerIcon {
        CareerType type = CareerType::RACE;
        Ref<Sprite> sprite;

        static void Describe(Description<CareerIcon>& d);
    };

    static void Describe(Description<CareerButtonHelper>& d);

    void SetData(const std::string& label, const CareerLevelDef& level, bool isLocked, const GoalStates& goalStates);
    void SetSelection(bool isSelected);

    int levelIndexInCup = 0;

    Ref<AnimatedButton> animatedButton;
    Ref<SceneObject> openRoot, completedRoot, lockedRoot, bossMark;
    std::vector<Ref<SceneObject>> selectIndicators;
    /// The first of each pair is the open look's, the second the passed one's.
    Ref<Text> levelName, levelName2;
    Ref<Image> levelTypeIcon, levelTypeIcon2;
    std::vector<CareerIcon> icons;
    std::vector<Ref<Image>> medalImages;
    Color medalVisibleColor = Color::white, medalInvisibleColor = Color::black;
};

enum class CareerChestVisualState { LOCKED, CLAIMABLE, CLAIMED };

/// A chest on the career's map, which can be claimed once.
class CareerRewardButtonHelper : public Component {
public:
    static void Describe(Description<CareerRewardButtonHelper>& d);

    void OnEnable() override;
    void OnDisable() override;

    void SetState(CareerChestVisualState state, const std::string& chestName);
    void OnButtonPress();

    Ref<SceneObject> lockedRoot, claimableRoot, claimedRoot;
    Ref<Image> chestIcon, chestIcon2;

private:
    void OnBackendUpdate();
    void TryClaimReward();

    CareerChestVisualState currentState = CareerChestVisualState::LOCKED;
    std::string rewardID;
};

/// A gate on the career's map, which opens for enough of the cup's medals.
class CareerLockHelper : public Component {
public:
    static void Describe(Description<CareerLockHelper>& d);

    /// Only a player who has come up to it is told the counts.
    void Lock(bool pathClear, int collected, int required);
    void Unlock();

    Ref<SceneObject> lockedRoot, unlockedRoot, requiredMedals;
    Ref<Text> requiredMedalsText;
};
