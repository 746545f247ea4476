#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"
#include "race/tutorials/Lessons.h"

#include <string_view>

class MultiplayerCar;
class RaceVignette;

/// Teaches the bolts, in the race that brings the battery. It slows the game twice: before the first row of bolts to
/// point at it, and at the first that is taken to show where it went.
class LightningTutorial : public Component {
public:
    static inline LessonEvent OnLightningChargeTutorialOpened, OnLightningChargeTutorialClosed;

    static void Describe(Description<LightningTutorial>& d);

    void OnCreate() override;

    void StartTutorial();
    void OnCoinCollected(const Ref<MultiplayerCar>& kart);

    Ref<RaceVignette> raceVignette;
    /// Leaves the row clear.
    Ref<RaceVignette> rowVignette;
    float slowMotionScale = 0.25f;
    /// In real seconds.
    float firstSlowmotionDuration = 6;
    float secondSlowmotionDuration = 4;
    Vec2 vignetteScreenpoint{0.1f, 0.9f};
    Vec2 vignetteScale{1.2f, 1.2f};

private:
    void Tell(std::string_view key, float seconds);
    void PointAtRow();
    Routine EndAfter(float seconds);

    bool firstCoinCollected = false;
    RoutineHandle ending;
};

/// The zone before the first row of bolts.
class LightningTutorialTrigger : public Component {
public:
    static inline Event<> OnTutorialLightningStart;

    static void Describe(Description<LightningTutorialTrigger>& d);

    void OnTrigger(Phase phase, Ref<Collider> other) override;

    /// The ends of the row.
    Ref<Transform> firstBolt, lastBolt;
};
