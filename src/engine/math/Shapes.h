#pragma once

#include "engine/math/Vectors.h"

struct Matrix;

/// From its lower left corner. In content: [x, y, width, height].
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    static constexpr Rect Between(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

    constexpr Vec2 Min() const { return {x, y}; }
    constexpr Vec2 Max() const { return {x + width, y + height}; }
    constexpr Vec2 Size() const { return {width, height}; }
    constexpr Vec2 Centre() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    bool operator==(const Rect&) const = default;
};

/// A box along the axes. In content: {"centre": [...], "size": [...]}.
struct Box {
    Vec3 min, max;

    static constexpr Box Around(Vec3 centre, Vec3 size) { return {centre - size / 2, centre + size / 2}; }

    constexpr Vec3 Centre() const { return (min + max) / 2; }
    constexpr Vec3 Size() const { return max - min; }
    constexpr void Include(Vec3 point) { *this = {Min(min, point), Max(max, point)}; }
    constexpr void Include(const Box& o) { *this = {Min(min, o.min), Max(max, o.max)}; }
    constexpr Vec3 Nearest(Vec3 point) const { return Max(min, Min(max, point)); }
    /// Touching counts.
    constexpr bool Meets(const Box& o) const {
        return min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y && max.y >= o.min.y && min.z <= o.max.z &&
               max.z >= o.min.z;
    }
    constexpr bool Contains(Vec3 point) const { return Meets({point, point}); }
    /// The least box that holds this one after `matrix` has moved it.
    Box Transformed(const Matrix& matrix) const;
};

struct Plane {
    Vec3 normal = Vec3::up;
    float offset = 0;

    static Plane Through(Vec3 point, Vec3 normal) {
        const Vec3 unit = Normalise(normal);
        return {unit, -Dot(unit, point)};
    }

    /// Positive on the side to which the normal points.
    constexpr float Distance(Vec3 point) const { return Dot(normal, point) + offset; }
};

struct Line {
    Vec3 origin, direction;

    constexpr Vec3 At(float distance) const { return origin + direction * distance; }
};
