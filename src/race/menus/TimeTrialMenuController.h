#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

class Button;
class Image;
class Sprite;
class TrackDef;
struct TimeTrialBotScore;

/// A track's medals; those that are still to be won are grey. The first is the hidden ghost's, and shows only once won.
class TimetrialMedalDisplay : public Component {
public:
    static void Describe(Description<TimetrialMedalDisplay>& d);

    void ShowMedalsForTrack(const TrackDef& track);

private:
    std::vector<Ref<Image>> medals;
};

/// What beating a ghost earns, in that ghost's row: a medal, and a chest to claim once.
class TimetrialChestHelper : public Component {
public:
    static void Describe(Description<TimetrialChestHelper>& d);

    void SetData(bool isBeaten, const TimeTrialBotScore& ghost, const Ref<Sprite>& medal);
    void RefreshElements();
    void ClaimReward();

    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<SceneObject> canClaimParent, claimedParent, beatenParent;
    Ref<Image> chestImage, medalIcon;
    Ref<Button> chestButton;

    std::string rewardChest;
    bool beaten = false;
};

/// The screen before a time trial: the player's best on the selected track among its ghosts.
class TimeTrialMenuController : public Component {
public:
    static void Describe(Description<TimeTrialMenuController>& d);

    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowStanding();

    std::vector<Ref<SceneObject>> entryParents;
    std::vector<Ref<Sprite>> medalSprites;
    Ref<TimetrialMedalDisplay> medalDisplay;
};
