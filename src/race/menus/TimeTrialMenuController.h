#pragma once

#include "engine/scene/Component.h"

#include <vector>

class Image;
class Sprite;
class TrackDef;

/// A track's medals; those that are still to be won are grey. The first is the hidden ghost's, and shows only once won.
class TimetrialMedalDisplay : public Component {
public:
    static void Describe(Description<TimetrialMedalDisplay>& d);

    void ShowMedalsForTrack(const TrackDef& track);

private:
    std::vector<Ref<Image>> medals;
};

/// What beating a ghost earns, in that ghost's row.
class TimetrialChestHelper : public Component {
public:
    static void Describe(Description<TimetrialChestHelper>& d);

    void SetData(bool beaten, const Ref<Sprite>& medal);

private:
    Ref<SceneObject> beatenParent;
    Ref<Image> medalIcon;
};

/// The screen before a time trial: the player's best on the selected track among its ghosts.
class TimeTrialMenuController : public Component {
public:
    static void Describe(Description<TimeTrialMenuController>& d);

    void OnEnable() override;

private:
    void ShowStanding();

    std::vector<Ref<SceneObject>> entryParents;
    std::vector<Ref<Sprite>> medalSprites;
    Ref<TimetrialMedalDisplay> medalDisplay;
};
