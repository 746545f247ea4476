#pragma once

#include "engine/math/Quat.h"

/// A 4 × 4 matrix for column vectors, stored column by column as the graphics library takes it.
struct Matrix {
    Vec4 columns[4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    /// Scales, then turns, then moves.
    static Matrix From(Vec3 position, Quat rotation = {}, Vec3 scale = Vec3::one);
    static Matrix Scaling(Vec3 scale) { return From({}, {}, scale); }

    constexpr Vec4 operator*(Vec4 v) const {
        return columns[0] * v.x + columns[1] * v.y + columns[2] * v.z + columns[3] * v.w;
    }
    constexpr Matrix operator*(const Matrix& b) const {
        return {{*this * b.columns[0], *this * b.columns[1], *this * b.columns[2], *this * b.columns[3]}};
    }
    /// Without the division by w that a projection needs.
    constexpr Vec3 Point(Vec3 p) const { return (*this * Vec4{p.x, p.y, p.z, 1}).XYZ(); }
    constexpr Vec3 Direction(Vec3 d) const { return (*this * Vec4{d.x, d.y, d.z, 0}).XYZ(); }
    constexpr Vec3 Position() const { return columns[3].XYZ(); }
    /// Whether it turns things inside out, as an odd number of negative scales does.
    constexpr bool IsMirroring() const { return Dot(Cross(columns[0].XYZ(), columns[1].XYZ()), columns[2].XYZ()) < 0; }
    const float* Data() const { return &columns[0].x; }
};

/// All zeros for a matrix that has none.
Matrix Inverse(const Matrix& matrix);
Matrix Transpose(const Matrix& matrix);
