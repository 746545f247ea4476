#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"
#include "race/tutorials/Lessons.h"

class RaceVignette;
class StartBoostFeedback;
class Text;

/// The guided start of the first cup's second race: the countdown all but stands still until the player touches the
/// throttle, and then runs slowly enough to find the green.
class StartBoostTutorial : public Component {
public:
    static inline LessonEvent OnStartBoostTutorialOpened, OnStartBoostTutorialClosed;

    static void Describe(Description<StartBoostTutorial>& d);

    void OnStart() override;

    Ref<StartBoostFeedback> startBoostFeedback;
    /// Its parent is the plate that shows and hides with it.
    Ref<Text> startBoostTutorialText;
    Ref<RaceVignette> raceVignette;
    Ref<SceneObject> tutorialHand;
    Vec2 vignetteScreenpoint;
    Vec2 vignetteScale{1, 1};
    float slowMotionScale = 0.5f;
    /// Real seconds of reading before the throttle sets the countdown going.
    float delayTime = 1;

private:
    void OnCountdownStart();
    void OnStartBoostUpdate(float throttle, bool held);
    void OnRaceStart();
    void ShowOtherDisplays(bool shown);

    double throttleCountsFrom = 0;
};
