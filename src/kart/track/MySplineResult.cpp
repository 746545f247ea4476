#include "kart/track/MySplineResult.h"

// A spline that runs along its own normal has no right and no up of its own, so both borrow the world's.

Vec3 MySplineResult::GetRight() const {
    if (direction != normal)
        return Cross(normal, direction);
    return normal == Vec3::up ? Vec3::right : Normalise(Cross(Vec3::up, direction));
}

Quat MySplineResult::GetRotation() const {
    if (direction != normal)
        return LookRotation(direction, normal);
    return normal == Vec3::up ? LookRotation(Vec3::up, Vec3::back) : LookRotation(direction);
}
