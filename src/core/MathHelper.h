#pragma once

#include "engine/math/Vectors.h"

/// The solvers with which computer drivers look ahead. Where there is no solution they leave the results as they are.
namespace MathHelper {

bool QuadraticFormula(float a, float b, float c, float& r1, float& r2);

/// When two spheres that move from their first to their second place touch (`u0`) and part (`u1`), with 0 and 1 as the
/// times of those places. The times may lie outside; both are 0 for spheres that touch at the start.
bool SphereSphereSweep(float ra, Vec3 a0, Vec3 a1, float rb, Vec3 b0, Vec3 b1, float& u0, float& u1);

} // namespace MathHelper
