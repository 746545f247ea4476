#pragma once

#include "engine/scene/Component.h"

#include <vector>

class FillImage;
class LocalizedText;
class TimetrialMedalDisplay;
class TrackDef;

/// A track's picture and name, as a choice or as what has been chosen.
class LevelButton : public Component {
public:
    static void Describe(Description<LevelButton>& d);

    /// Without a track it stands for the choice of a random one.
    void Show(const Ref<TrackDef>& shown);
    const Ref<TrackDef>& Track() const { return track; }

    /// Only a choice has these.
    Ref<TimetrialMedalDisplay> timeTrialMedals;
    Ref<SceneObject> selectedMark;

private:
    Ref<LocalizedText> TrackNameLocalizer;
    Ref<FillImage> TrackImage;
    Ref<TrackDef> track;
};

/// The screen with a button for each track, and one for a random track. A click chooses and goes back.
class LevelSelectController : public Component {
public:
    /// Set by whoever opens the screen, and cleared when it closes: medals show, and no random track is offered.
    static inline bool showTimeTrial = false;

    static void Describe(Description<LevelSelectController>& d);

    void OnEnable() override;
    void OnDisable() override { showTimeTrial = false; }
    void RefreshButtons();

private:
    void AddButton(const Ref<TrackDef>& track);

    Ref<SceneObject> buttonRoot;
    Ref<LevelButton> levelButtonPrefab;
    std::vector<Ref<LevelButton>> buttons;
};

/// Shows the chosen track on the `LevelButton` beside it, and opens the choice by the `MenuLink` there.
class LevelSelectButton : public Component {
public:
    static void Describe(Description<LevelSelectButton>& d);

    void OnEnable() override;
    void OpenLevelSelectMenu();

    bool timeTrial = false;
};
