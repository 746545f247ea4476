#pragma once

#include "engine/scene/Layers.h"
#include "kart/track/MySplineResult.h"

/// What a computer driver knows of its kart and the road in one step. Each of its concerns reads it to bend the aim.
struct AIView {
    bool IsAhead(Vec3 point) const { return Dot(point - position, here.GetDirection()) >= 0; }

    Vec3 position;
    Vec3 velocity;
    /// Its speed as a share of its top speed.
    float speedMult = 0;
    /// The spline that it follows: beside the kart, and one look ahead.
    MySplineResult here, ahead;
    /// Its lane two looks ahead.
    Vec3 farPoint;
    /// Where obstacles and attractors are.
    LayerMask markers;
};

/// The point `offset` metres to the right of the spline.
inline Vec3 Beside(const MySplineResult& result, float offset) {
    return result.GetPosition() + result.GetRight() * offset;
}
