#pragma once

namespace MeshDecals {

struct Patch;

/// In degrees: how far the triangles round a vertex may lean, and how straight a border must run through it.
struct FlatnessLimits {
    float normalAngle = 0;
    float edgeAngle = 180;
};

/// Takes out the vertices whose surroundings are flat, and fills the holes with fewer triangles.
void OptimizeMesh(Patch& patch, FlatnessLimits limits);

} // namespace MeshDecals
