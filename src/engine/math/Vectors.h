/*
 * Supplies float vectors of two, three and four components and the arithmetic on them. The basic
 * operators and Dot are written out for each type, and the templates under the Vector concept
 * build compound assignment, length, distance and blending on top of those. Equality is a distance
 * test, so two vectors can both equal a third without equalling one another. Functions that divide
 * by a length test it first and fall back to a zero vector, a zero angle or the target.
 */
#pragma once

#include "engine/math/Scalars.h"

#include <concepts>

struct Vec2 {
    float x = 0, y = 0;

    static const Vec2 zero, one, right, up;

    // Takes 0 for x and every other number for y, without a range check.
    constexpr float& operator[](int axis) { return axis == 0 ? x : y; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : y; }
};

/// A point or direction: x right, y up, z forward, in metres.
struct Vec3 {
    float x = 0, y = 0, z = 0;

    static const Vec3 zero, one, right, left, up, down, forward, back;

    // Axis 0 is x and 1 is y; every other number ends up at z.
    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr Vec2 XY() const { return {x, y}; }
    constexpr Vec2 XZ() const { return {x, z}; }
    constexpr Vec3 WithY(float value) const { return {x, value, z}; }
    constexpr Vec3 WithZ(float value) const { return {x, y, value}; }
};

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;

    // Drops w without dividing by it.
    constexpr Vec3 XYZ() const { return {x, y, z}; }
};

// A struct is still incomplete inside its own body, so its constants are only declared there and
// get their values here. `inline` lets every source file that includes this share one definition.
inline constexpr Vec2 Vec2::zero{0, 0}, Vec2::one{1, 1}, Vec2::right{1, 0}, Vec2::up{0, 1};
inline constexpr Vec3 Vec3::zero{0, 0, 0}, Vec3::one{1, 1, 1}, Vec3::right{1, 0, 0}, Vec3::left{-1, 0, 0},
    Vec3::up{0, 1, 0}, Vec3::down{0, -1, 0}, Vec3::forward{0, 0, 1}, Vec3::back{0, 0, -1};

// clang-format off
constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vec4 operator+(Vec4 a, Vec4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vec4 operator-(Vec4 a, Vec4 b) { return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}; }
constexpr Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
constexpr Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
constexpr Vec4 operator*(Vec4 a, float s) { return {a.x * s, a.y * s, a.z * s, a.w * s}; }
constexpr Vec2 operator*(float s, Vec2 a) { return a * s; }
constexpr Vec3 operator*(float s, Vec3 a) { return a * s; }
constexpr Vec4 operator*(float s, Vec4 a) { return a * s; }
constexpr Vec2 operator/(Vec2 a, float s) { return {a.x / s, a.y / s}; }
constexpr Vec3 operator/(Vec3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
constexpr Vec4 operator/(Vec4 a, float s) { return {a.x / s, a.y / s, a.z / s, a.w / s}; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr float Dot(Vec4 a, Vec4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

// Axis by axis.
constexpr Vec2 Scale(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vec3 Scale(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
// If either side is NaN the comparison fails and b's number is taken, here and in the three
// functions like it.
constexpr Vec2 Min(Vec2 a, Vec2 b) { return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y}; }
constexpr Vec2 Max(Vec2 a, Vec2 b) { return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y}; }
constexpr Vec3 Min(Vec3 a, Vec3 b) { return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z}; }
constexpr Vec3 Max(Vec3 a, Vec3 b) { return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z}; }
inline Vec3 Abs(Vec3 a) { return {std::abs(a.x), std::abs(a.y), std::abs(a.z)}; }

// Keeps the templates below from matching types other than these three.
template<class V>
concept Vector = std::same_as<V, Vec2> || std::same_as<V, Vec3> || std::same_as<V, Vec4>;

template<Vector V> constexpr V operator-(V a) { return a * -1.0f; }
template<Vector V> constexpr V& operator+=(V& a, V b) { return a = a + b; }
template<Vector V> constexpr V& operator-=(V& a, V b) { return a = a - b; }
template<Vector V> constexpr V& operator*=(V& a, float s) { return a = a * s; }
template<Vector V> constexpr V& operator/=(V& a, float s) { return a = a / s; }
template<Vector V> constexpr float SquaredLength(V a) { return Dot(a, a); }
template<Vector V> constexpr float SquaredDistance(V a, V b) { return SquaredLength(a - b); }
template<Vector V> float Length(V a) { return std::sqrt(Dot(a, a)); }
template<Vector V> float Distance(V a, V b) { return Length(a - b); }
// Weights outside 0 to 1 go past the ends: from 0 to 10, a weight of 1.5 gives 15, where Lerp
// stops at 10.
template<Vector V> constexpr V LerpUnclamped(V a, V b, float weight) { return a + (b - a) * weight; }
template<Vector V> constexpr V Lerp(V a, V b, float weight) { return LerpUnclamped(a, b, Clamp01(weight)); }
/// Equal within a hundredth of a millimetre.
template<Vector V> constexpr bool operator==(V a, V b) { return SquaredDistance(a, b) < 1e-10f; }
// clang-format on

/// Zero stays zero.
template<Vector V>
V Normalise(V a) {
    // A length of 1e-5 or less counts as zero, because dividing by it would blow rounding errors
    // up into a direction.
    const float length = Length(a);
    return length > 1e-5f ? a / length : V{};
}

/// Never past the target.
template<Vector V>
V MoveTowards(V from, V to, float most) {
    // From 0 towards 10, a step of 3 gives 3 and a step of 12 gives 10. The test for 0 matters
    // when `most` is negative, as the division would then be 0 / 0.
    const float distance = Distance(from, to);
    return distance <= most || distance == 0 ? to : from + (to - from) / distance * most;
}

/// In degrees, 0 to 180; 0 if one of them is zero.
template<Vector V>
float Angle(V a, V b) {
    // Rounding can push the cosine of parallel vectors slightly past 1, where acos gives NaN,
    // hence the clamp.
    const float lengths = std::sqrt(SquaredLength(a) * SquaredLength(b));
    return lengths < 1e-15f ? 0 : std::acos(Clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * radiansToDegrees;
}

/// Up × forward = right.
constexpr Vec3 Cross(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

constexpr Vec3 Project(Vec3 a, Vec3 onto) {
    // Dividing by the squared length spares `onto` from having to be of unit length: (3, 4, 0)
    // onto (2, 0, 0) is 6 / 4 = 1.5 times it, so (3, 0, 0).
    const float squared = SquaredLength(onto);
    return squared < 1e-30f ? Vec3{} : onto * (Dot(a, onto) / squared);
}

// A zero normal takes nothing away and gives `a` back.
constexpr Vec3 ProjectOnPlane(Vec3 a, Vec3 normal) {
    return a - Project(a, normal);
}

// Positive where Cross(from, to) points to the same side as the axis: from forward to right around
// up is +90, and back again is -90.
inline float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
    return Angle(from, to) * Sign(Dot(axis, Cross(from, to)));
}

inline bool IsFinite(Vec3 a) {
    return std::isfinite(a.x) && std::isfinite(a.y) && std::isfinite(a.z);
}

/// Turns the direction and blends the length; the weight is clamped.
Vec3 Slerp(Vec3 a, Vec3 b, float weight);
/// Turns by at most `degrees` and keeps the length.
Vec3 TurnTowards(Vec3 from, Vec3 to, float degrees);
