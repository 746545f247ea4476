#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

#include <optional>

class AIDef;
class AIPathDef;
class MySplineResult;

/// Chooses a computer driver's lane. It wanders every few seconds, so that rivals don't drive nose to tail.
class DrivingLaneController : public Component {
public:
    static void Describe(Description<DrivingLaneController>& d);

    void OnEnable() override { init = false; }
    void ManualLateUpdate();

    /// Without a definition it is drawn by lot.
    void SetDifficulty(const AIDef* aiDef);
    /// The one that it wanders round.
    float GetDifficulty() const { return originalDifficulty; }
    /// The point of the lane beside a point of the main spline; on a track without a racing line, that point itself.
    Vec3 GetLane(const MySplineResult& result) const;

    /// Seconds from one lane to the next.
    float transitionTime = 2;

private:
    struct Lane {
        float difficulty = 0;
        float offset = 0;
    };

    bool FindRacingLine();
    void BeginTransition();

    Ref<AIPathDef> aiPathDef;
    bool init = false;
    float originalDifficulty = 0;
    float offsetVariance = 0;
    Lane lane, from, to;
    float timer = 0;
    float difficultyRecalculateTime = 0;
    /// From 0 to 1 while the lane changes.
    std::optional<float> transition;
};
