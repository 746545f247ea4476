#pragma once

#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "race/tutorials/Lessons.h"

#include <string_view>
#include <vector>

class CanvasGroup;
class LapCheck;
class LocalizedText;
class Outline;
class Shadow;

/// The average pause between a player's touches of the steering. A short one tells of somebody who taps in place of
/// holding.
struct TapRhythm {
    /// In each frame, with the seconds for which nothing has been steered.
    void Note(float noInputTime);

    float tapFreqCumulativeAverage = 1;
    int cumulativeAverageSamples = 5;
    /// A longer pause begins the average anew.
    float averageMaxTimeGap = 1;
    float lastNoInputTime = 1;
};

/// In the first race it slows the game and points the way whenever the player heads off the road. In the second it
/// tells, at the first sparks of the second lap, how a drift becomes a boost. Its times are real seconds.
class SteeringTutorialHelper : public Component {
public:
    static constexpr std::string_view steeringKey = "TUTORIAL_STEERING_HUD";
    static constexpr std::string_view driftingKey = "TUTORIAL_DRIFTING_HUD";

    static inline LessonEvent OnSteeringTutorialOpened, OnSteeringTutorialClosed;
    static inline LessonEvent OnDriftTutorialOpened, OnDriftTutorialClosed;
    /// Whether the hint is on the screen.
    static inline Event<bool> OnTutorialTextStateChanged;

    static void Describe(Description<SteeringTutorialHelper>& d);
    /// Empty outside races.
    static const Ref<SteeringTutorialHelper>& Instance() { return instance; }

    void OnCreate() override;
    void OnFrame() override;

    void SetTarget(const Ref<SceneObject>& kart);
    /// A steering button is lit.
    bool IsGuiding() const { return guidesVisible; }
    /// An `addDelay` from 0 up makes the hint stay so much longer when it is next hidden.
    void ToggleText(bool shown, float addDelay, std::string_view term);

    std::vector<Ref<SceneObject>> leftGuides, rightGuides;
    /// How a steering button's arrow looks while no guide lights it.
    Ref<Outline> leftOutline, rightOutline;
    Ref<Shadow> leftShadow, rightShadow;
    Ref<CanvasGroup> textParent;
    /// By race progress: the degrees off course from which a guide shows, and how long it does before the hint comes.
    Curve guideMinAngle, textAppearDelay;
    /// Below this squared speed a kart is taken to head where it faces.
    float useForwardMaxVelocity = 5;
    /// Between two looks at the kart's course.
    float frequency = 1;
    /// The share of a lap by which the point to head for lies ahead.
    float addToSplineProgress = 0;
    float timeSlowScale = 1, timeSlowRate = 0, timeResetRate = 0;
    /// With shorter pauses than this the hint needs no guide.
    float showTextAverageLimit = 0.1f;
    float textFadeDuration = 0.3f;
    float textShowDuration = 0.1f;
    float textHideDelay = 1;
    float minimumDriftTutorialRaceProgress = 1;

private:
    enum class Side { None, Left, Right };

    bool IsSteeringTaughtNow() const;
    /// Positive where the kart heads to the right of its way.
    float DegreesOffCourse() const;
    Side SideToSteerTo() const;
    void Guide(Side side);
    void ShowGuides(Side side);
    void StopGuiding();

    void HideText();
    Routine FadeTextIn();
    Routine FadeTextOut();

    void OnSparkStateChanged(int stage);
    void OnDriftEnd(bool normalEnd);

    static inline Ref<SteeringTutorialHelper> instance;

    Ref<LocalizedText> localizer;
    Ref<LapCheck> target;
    TapRhythm rhythm;
    RoutineHandle showing, hiding;
    /// Until the next look at the course.
    float timer = 0;
    /// For which a guide has shown without a break.
    float tutorialVisibleTime = 0;
    float additionalDelay = 0;
    bool teachSteering = false;
    bool driftingTutorialActive = false;
    bool textVisible = false;
    bool guidesVisible = false;
};
