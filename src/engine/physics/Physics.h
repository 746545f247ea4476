#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Layers.h"

#include <optional>
#include <span>

class Collider;

struct Hit {
    Vec3 point, normal;
    float distance = 0;
    Ref<Collider> collider;
};

/// Whether a query finds trigger colliders.
enum class Triggers { Ignore, Include };

/// Questions about the colliders of all open scenes, as they stand now. None of them allocates.
namespace Physics {

/// Farther than any scene reaches.
inline constexpr float endless = 100'000;

/// The nearest hit. A ray doesn't report a collider that it starts in, and hits meshes from the front only.
std::optional<Hit> Ray(Vec3 from, Vec3 direction, float length = endless, LayerMask layers = LayerMask::all,
                       Triggers triggers = Triggers::Ignore);
std::optional<Hit> Segment(Vec3 a, Vec3 b, LayerMask layers = LayerMask::all, Triggers triggers = Triggers::Ignore);
/// Fills `found` with the colliders that reach into the sphere, oldest first, and tells how many it took.
int Overlap(Vec3 centre, float radius, LayerMask layers, Triggers triggers, std::span<Ref<Collider>> found);

// For the program's frame.
void Begin();
/// Pushes guided bodies out of walls, moves free ones, and then tells who touches what.
void Step(float seconds);
/// After all colliders and bodies are gone.
void End();

} // namespace Physics
