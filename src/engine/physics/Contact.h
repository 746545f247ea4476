#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vectors.h"

#include <span>

class Collider;

struct ContactPoint {
    Vec3 position;
    /// Points from the other collider towards the one that is told.
    Vec3 normal;
};

/// Two solid colliders touch. A flat wall gives one point, a corner one for each side. The points hold only during
/// the callback.
struct Contact {
    Ref<Collider> other;
    std::span<const ContactPoint> points;
};
