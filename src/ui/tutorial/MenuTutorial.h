#pragma once

#include "engine/base/Ref.h"
#include "engine/describe/TypeInfo.h"
#include "engine/math/Vectors.h"

#include <string>
#include <vector>

class Sprite;

/// One thing that a tutorial points at or says, on one screen.
struct TutorialStep {
    /// The screens from home to the step's own, joined by "/". Empty for any screen.
    std::string MenuStatePath;
    /// Its target is the `TutorialUITarget` with this id.
    std::string StepID;
    /// What the guide says. Without it the last words stay.
    std::string LocalizationTag;
    /// Which of the guide's pictures shows; -1 for no guide.
    int GuideType = -1;
    /// -1 is the right edge and 1 the left; 0 is the side away from the target.
    int GuideSide = 0;
    /// It has no target, and blocks the whole screen.
    bool DisableOverlay = false;
    /// Any change of screen completes it.
    bool LooseCompletion = false;
    /// After an interruption the tutorial goes on with the step before.
    bool CantBeContinuedFrom = false;
    Ref<Sprite> SpecialGuide;
    /// For a target that changes the screen: the next step waits for that.
    bool skipCheckingNextStep = false;
    /// Nothing but the target can be pressed.
    bool ForceButton = false;
    /// Where the light falls, in shares of the screen; zero for the target.
    Vec2 OverrideVignettePosition;
    Vec2 OverrideVignetteScale = Vec2::one;
    bool DisableFinger = false;
    /// Never shown: a screen gives its own hint, and completes the step.
    bool SkipSetup = false;
    /// The hand fades as the garage's list carries the target away.
    bool lockIndicator = false;

    static void Describe(Description<TutorialStep>& d);

    /// The last of the path.
    std::string OwnMenuState() const;
    /// The screen that leads on from `menuState`; the path's first from one that is not on it.
    std::string MenuStateAfter(const std::string& menuState) const;
};

struct MenuTutorial {
    std::string ID;
    std::vector<TutorialStep> Steps;
    /// Queued when this one has ended.
    std::string nextID;

    static void Describe(Description<MenuTutorial>& d);
};
