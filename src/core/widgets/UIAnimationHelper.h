#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// Spins its object and swings it to and fro, or with `circleMove` carries it round a circle.
class UIAnimationHelper : public Component {
public:
    /// Degrees a second round the circle, but degrees a frame, clockwise, when it spins.
    float rotateAnglePerSecond = 0;
    float moveSpeed = 0;
    Vec2 moveVector;
    /// What it swings about; without one, the place where it started.
    Ref<Transform> referenceTransform;
    bool circleMove = false;
    float radius = 0;
    float angle = 0;

    static void Describe(Description<UIAnimationHelper>& d);

    void OnStart() override;
    void OnFrame() override;

private:
    void MoveTo(Vec2 position);

    Vec2 startPosition;
};
