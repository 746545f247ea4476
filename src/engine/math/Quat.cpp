/*
 * Builds rotations from angles, axes and directions, measures them and blends between them. Many
 * formulas here produce only a multiple of the wanted quaternion and leave the scaling to
 * `Normalise`. A quaternion and its negative are the same rotation, so the blends flip the sign of
 * one where needed to go the shorter way.
 */
#include "engine/math/Quat.h"

namespace {

Quat Blend(Quat a, float weightOfA, Quat b, float weightOfB) {
    return Normalise(Quat{a.x * weightOfA + b.x * weightOfB, a.y * weightOfA + b.y * weightOfB,
                          a.z * weightOfA + b.z * weightOfB, a.w * weightOfA + b.w * weightOfB});
}

/// The rotation that takes the three axes to these. It divides by the largest of the four parts, to stay exact.
Quat FromAxes(Vec3 right, Vec3 up, Vec3 forward) {
    // Each branch gives the quaternion times four times its largest part. For the unturned axes
    // the trace is 3 and the result (0, 0, 0, 4), which normalises to the identity.
    const float trace = right.x + up.y + forward.z;
    if (trace > 0)
        return Normalise(Quat{up.z - forward.y, forward.x - right.z, right.y - up.x, 1 + trace});
    if (right.x >= up.y && right.x >= forward.z)
        return Normalise(Quat{1 + right.x - up.y - forward.z, up.x + right.y, forward.x + right.z, up.z - forward.y});
    if (up.y > forward.z)
        return Normalise(Quat{up.x + right.y, 1 + up.y - right.x - forward.z, forward.y + up.z, forward.x - right.z});
    return Normalise(Quat{forward.x + right.z, forward.y + up.z, 1 + forward.z - right.x - up.y, right.y - up.x});
}

float ToTurn(double radians) {
    // Rounding must not make 359.99999 of a turn that is none.
    constexpr double noTurn = 1e-5;
    const double degrees = radians * (180 / 3.14159265358979323846);
    return std::abs(degrees) < noTurn ? 0 : Repeat(static_cast<float>(degrees), 360);
}

} // namespace

Quat Quat::FromEuler(Vec3 degrees) {
    const Vec3 half = degrees * (degreesToRadians / 2);
    const Quat aboutX{std::sin(half.x), 0, 0, std::cos(half.x)};
    const Quat aboutY{0, std::sin(half.y), 0, std::cos(half.y)};
    const Quat aboutZ{0, 0, std::sin(half.z), std::cos(half.z)};
    return aboutY * aboutX * aboutZ;
}

Vec3 Quat::Euler() const {
    const double qx = x, qy = y, qz = z, qw = w;
    const double norm = qx * qx + qy * qy + qz * qz + qw * qw;
    // Dividing by the norm lets quaternions of other lengths work too. The clamp keeps rounding
    // from pushing the sine past 1, where `asin` gives NaN.
    const double sineOfPitch = Clamp(2 * (qw * qx - qy * qz) / norm, -1.0, 1.0);
    // Looking straight up or down, yaw and roll turn about the same axis: all of it counts as yaw.
    if (std::abs(sineOfPitch) > 0.9999999)
        return {sineOfPitch > 0 ? 90.0f : 270.0f,
                ToTurn(std::atan2(2 * (qw * qy - qx * qz), norm - 2 * (qy * qy + qz * qz))), 0};
    return {ToTurn(std::asin(sineOfPitch)), ToTurn(std::atan2(2 * (qx * qz + qw * qy), norm - 2 * (qx * qx + qy * qy))),
            ToTurn(std::atan2(2 * (qx * qy + qw * qz), norm - 2 * (qx * qx + qz * qz)))};
}

Quat Normalise(Quat a) {
    const float length = std::sqrt(Dot(a, a));
    return length > 1e-20f ? Quat{a.x / length, a.y / length, a.z / length, a.w / length} : Quat{};
}

Quat AngleAxis(float degrees, Vec3 axis) {
    const float length = Length(axis);
    // Written as a negation so that a NaN length also ends here.
    if (!(length > 1e-20f))
        return {};
    const float half = degrees * (degreesToRadians / 2);
    const Vec3 part = axis * (std::sin(half) / length);
    return {part.x, part.y, part.z, std::cos(half)};
}

Quat LookRotation(Vec3 forward, Vec3 up) {
    const Vec3 ahead = Normalise(forward);
    if (ahead == Vec3::zero)
        return {};
    const Vec3 right = Normalise(Cross(up, ahead));
    // `up` is zero or parallel to `forward` and can't fix the roll, so the direct turn from the
    // forward axis is taken.
    if (right == Vec3::zero)
        return FromTo(Vec3::forward, ahead);
    return FromAxes(right, Cross(ahead, right), ahead);
}

Quat FromTo(Vec3 from, Vec3 to) {
    const Vec3 a = Normalise(from);
    const Vec3 b = Normalise(to);
    const float cosine = Dot(a, b);
    // For opposite directions the cross product vanishes and names no axis. Any perpendicular one
    // will do, so it is built with an axis that `a` isn't nearly parallel to.
    if (cosine < -0.999999f)
        return AngleAxis(180, Cross(a, std::abs(a.x) < 0.9f ? Vec3::right : Vec3::back));
    const Vec3 axis = Cross(a, b);
    // Sine and 1 + cosine are in the ratio of the half angle's sine and cosine. For 90 degrees
    // they are 1 and 1, normalised to 0.707 each, which is right for 45.
    return Normalise(Quat{axis.x, axis.y, axis.z, 1 + cosine});
}

float Angle(Quat a, Quat b) {
    const Quat between = Inverse(a) * b;
    // The absolute value makes both signs of a quaternion count alike, so the result lies between
    // 0 and 180. `atan2` stays exact for small angles, where `acos` would not.
    return 2 * std::atan2(Length(Vec3{between.x, between.y, between.z}), std::abs(between.w)) * radiansToDegrees;
}

Quat Lerp(Quat a, Quat b, float weight) {
    const float t = Clamp01(weight);
    return Blend(a, 1 - t, b, t * Sign(Dot(a, b)));
}

Quat Slerp(Quat a, Quat b, float weight) {
    return SlerpUnclamped(a, b, Clamp01(weight));
}

Quat SlerpUnclamped(Quat a, Quat b, float weight) {
    const float cosine = Dot(a, b);
    // Nearly equal rotations make both sines below tend to 0, so a straight blend replaces them.
    if (std::abs(cosine) > 0.9995f)
        return Blend(a, 1 - weight, b, weight * Sign(cosine));
    const float angle = std::acos(std::abs(cosine));
    // The usual division of both weights by the angle's sine is left out, as `Blend` normalises
    // anyway.
    return Blend(a, std::sin(angle * (1 - weight)), b, std::sin(angle * weight) * Sign(cosine));
}

Quat TurnTowards(Quat from, Quat to, float degrees) {
    const float angle = Angle(from, to);
    // Testing for 0 prevents a division by it when `degrees` is negative. With 90 degrees to go
    // and 30 allowed, the weight is a third.
    return angle <= degrees || angle == 0 ? to : SlerpUnclamped(from, to, degrees / angle);
}
