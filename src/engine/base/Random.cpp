#include "engine/base/Random.h"

#include <algorithm>

Random Random::rules(1);
Random Random::looks(2);

Random::Random(std::uint64_t seed) : state(seed) {}

// A counter whose bits are stirred, so that neighbouring seeds give unrelated numbers from the first on.
std::uint32_t Random::Next() {
    state += 0x9E3779B97F4A7C15;
    std::uint64_t bits = state;
    bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EB;
    return static_cast<std::uint32_t>((bits ^ (bits >> 31)) >> 32);
}

float Random::Float(float from, float to) {
    constexpr float largest = (1 << 24) - 1;
    const float value = LerpUnclamped(from, to, static_cast<float>(Next() >> 8) / largest);
    return Clamp(value, std::min(from, to), std::max(from, to));
}

int Random::Int(int from, int to) {
    if (to <= from)
        return from;
    const auto range = static_cast<std::uint64_t>(std::int64_t{to} - from);
    return static_cast<int>(from + static_cast<std::int64_t>(Next() * range >> 32));
}

Vec2 Random::InCircle() {
    for (;;) {
        const Vec2 point{Float(-1, 1), Float(-1, 1)};
        if (SquaredLength(point) <= 1)
            return point;
    }
}

Vec3 Random::InSphere() {
    for (;;) {
        const Vec3 point{Float(-1, 1), Float(-1, 1), Float(-1, 1)};
        if (SquaredLength(point) <= 1)
            return point;
    }
}

Vec3 Random::OnSphere() {
    const float height = Float(-1, 1);
    const float angle = Float(0, 2 * pi);
    const float radius = std::sqrt(1 - height * height);
    return {radius * std::cos(angle), height, radius * std::sin(angle)};
}
