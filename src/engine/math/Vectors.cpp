/*
 * Turns vectors by finding the rotation from one direction to the other and applying a part of it
 * to the first.
 */
#include "engine/math/Vectors.h"

#include "engine/math/Quat.h"

Vec3 Slerp(Vec3 a, Vec3 b, float weight) {
    const Vec3 from = Normalise(a);
    // A zero vector has no direction to turn, so it is blended in a straight line.
    if (from == Vec3::zero || Normalise(b) == Vec3::zero)
        return Lerp(a, b, weight);
    return Slerp(Quat::identity, FromTo(a, b), weight) * from * Lerp(Length(a), Length(b), weight);
}

Vec3 TurnTowards(Vec3 from, Vec3 to, float degrees) {
    return TurnTowards(Quat::identity, FromTo(from, to), degrees) * from;
}
