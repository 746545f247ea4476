/*
 * Compares vectors by the distance between them, not axis by axis, and prints them readably when
 * tests fail.
 */
#pragma once

#include "engine/math/Vectors.h"

#include <gmock/gmock.h>

inline void PrintTo(const Vec3& vector, std::ostream* out) {
    *out << '(' << vector.x << ", " << vector.y << ", " << vector.z << ')';
}

MATCHER_P2(IsNear, expected, tolerance, "") {
    return Distance(arg, expected) <= tolerance;
}

inline auto IsNear(Vec3 expected) {
    return IsNear(expected, 1e-4f);
}
