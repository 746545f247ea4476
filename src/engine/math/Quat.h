#pragma once

#include "engine/math/Vectors.h"

/// A rotation. Angles are degrees; a positive turn about y turns right.
struct Quat {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quat identity;

    /// Turns about z, then x, then y.
    static Quat FromEuler(Vec3 degrees);
    static Quat FromEuler(float x, float y, float z) { return FromEuler({x, y, z}); }
    /// Each in [0, 360).
    Vec3 Euler() const;
};

inline constexpr Quat Quat::identity{};

/// First `b`, then `a`.
constexpr Quat operator*(Quat a, Quat b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

constexpr Quat& operator*=(Quat& a, Quat b) {
    return a = a * b;
}

constexpr Vec3 operator*(Quat turn, Vec3 vector) {
    const Vec3 axis{turn.x, turn.y, turn.z};
    const Vec3 twice = Cross(axis, vector) * 2;
    return vector + twice * turn.w + Cross(axis, twice);
}

constexpr float Dot(Quat a, Quat b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

constexpr bool operator==(Quat a, Quat b) {
    return Dot(a, b) > 0.999999f;
}

constexpr Quat Inverse(Quat a) {
    return {-a.x, -a.y, -a.z, a.w};
}

/// Zero becomes the identity.
Quat Normalise(Quat a);
Quat AngleAxis(float degrees, Vec3 axis);
/// The identity for a zero `forward`.
Quat LookRotation(Vec3 forward, Vec3 up = Vec3::up);
Quat FromTo(Vec3 from, Vec3 to);
float Angle(Quat a, Quat b);
/// Along the shorter way, normalised; the weight is clamped.
Quat Lerp(Quat a, Quat b, float weight);
Quat Slerp(Quat a, Quat b, float weight);
Quat SlerpUnclamped(Quat a, Quat b, float weight);
/// Never past the target.
Quat TurnTowards(Quat from, Quat to, float degrees);
