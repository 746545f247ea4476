/*
 * Finds the times at which two moving spheres touch by treating one as still and solving a
 * quadratic for the distance between the centres.
 */
#include "core/MathHelper.h"

#include <utility>

bool MathHelper::QuadraticFormula(float a, float b, float c, float& r1, float& r2) {
    const float discriminant = b * b + a * -4 * c;
    // Negated so that NaN, too, counts as no solution.
    if (!(discriminant >= 0))
        return false;
    const float root = std::sqrt(discriminant);
    const float factor = 1 / (a + a);
    r1 = factor * (root - b);
    r2 = factor * (-b - root);
    return true;
}

bool MathHelper::SphereSphereSweep(float ra, Vec3 a0, Vec3 a1, float rb, Vec3 b0, Vec3 b1, float& u0, float& u1) {
    const Vec3 apart = b0 - a0;
    const float gap = SquaredLength(apart) - Square(ra + rb);
    if (gap <= 0) {
        u0 = u1 = 0;
        return true;
    }
    // With radii 1, one sphere at rest and the other moving from 10 to 0 along a line, the gap is
    // 96 and the times are 0.8 and 1.2.
    const Vec3 motion = (b1 - b0) - (a1 - a0);
    // Spheres that keep their distance never meet; the formula would divide by zero.
    if (SquaredLength(motion) == 0 || !QuadraticFormula(SquaredLength(motion), 2 * Dot(apart, motion), gap, u0, u1))
        return false;
    // The squared motion is positive, so the formula puts the later time first.
    if (u1 < u0)
        std::swap(u0, u1);
    return true;
}
