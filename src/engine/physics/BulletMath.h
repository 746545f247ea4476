#pragma once

#include "engine/math/Quat.h"

#include <LinearMath/btTransform.h>

// Bullet's formulas hold in a left-handed world as well, so numbers pass both ways unchanged.

inline btVector3 ToBullet(Vec3 v) {
    return {v.x, v.y, v.z};
}

inline btTransform ToBullet(Vec3 position, Quat rotation) {
    return btTransform(btQuaternion(rotation.x, rotation.y, rotation.z, rotation.w), ToBullet(position));
}

inline Vec3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}

inline Quat FromBullet(const btQuaternion& q) {
    return {q.x(), q.y(), q.z(), q.w()};
}
