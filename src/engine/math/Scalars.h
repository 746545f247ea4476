#pragma once

#include <cmath>
#include <limits>

inline constexpr float pi = 3.14159265358979f;
inline constexpr float degreesToRadians = pi / 180;
inline constexpr float radiansToDegrees = 180 / pi;
inline constexpr float infinity = std::numeric_limits<float>::infinity();

/// Unlike `std::clamp` it is defined for crossed bounds: the lower one is tested first.
constexpr float Clamp(float value, float least, float most) {
    return value < least ? least : value > most ? most : value;
}
constexpr int Clamp(int value, int least, int most) {
    return value < least ? least : value > most ? most : value;
}
constexpr double Clamp(double value, double least, double most) {
    return value < least ? least : value > most ? most : value;
}
constexpr float Clamp01(float value) {
    return Clamp(value, 0.0f, 1.0f);
}
constexpr float LerpUnclamped(float a, float b, float weight) {
    return a + (b - a) * weight;
}
constexpr float Lerp(float a, float b, float weight) {
    return LerpUnclamped(a, b, Clamp01(weight));
}
/// Clamped; 0 when both ends are equal.
constexpr float InverseLerp(float a, float b, float value) {
    return a == b ? 0 : Clamp01((value - a) / (b - a));
}
/// +1 for 0.
constexpr float Sign(float value) {
    return value >= 0 ? 1.0f : -1.0f;
}
constexpr float Square(float value) {
    return value * value;
}
/// Halves go to the even neighbour.
inline float Round(float value) {
    return std::nearbyint(value);
}
inline double Round(double value) {
    return std::nearbyint(value);
}
inline float Floor(float value) {
    return std::floor(value);
}
inline float Ceil(float value) {
    return std::ceil(value);
}
inline int RoundToInt(double value) {
    return static_cast<int>(Round(value));
}
inline int FloorToInt(double value) {
    return static_cast<int>(std::floor(value));
}
inline int CeilToInt(double value) {
    return static_cast<int>(std::ceil(value));
}
/// In [0, length).
inline float Repeat(float value, float length) {
    const float rest = value - std::floor(value / length) * length;
    return rest >= 0 && rest < length ? rest : 0;
}
/// Runs from 0 to `length` and back.
inline float PingPong(float value, float length) {
    return length - std::abs(Repeat(value, length * 2) - length);
}
/// Never past the target.
inline float MoveTowards(float from, float to, float most) {
    return std::abs(to - from) <= most ? to : from + Sign(to - from) * most;
}
/// The shorter turn from one angle to the other, in (-180, 180] degrees.
inline float DeltaAngle(float from, float to) {
    const float turn = Repeat(to - from, 360);
    return turn > 180 ? turn - 360 : turn;
}
constexpr float SmoothStep(float a, float b, float weight) {
    const float t = Clamp01(weight);
    return LerpUnclamped(a, b, t * t * (3 - 2 * t));
}
