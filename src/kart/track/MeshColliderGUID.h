#pragma once

#include "engine/scene/Component.h"

#include <cstdint>

class BoxCollider;
class Mesh;

/// Marks a collider as ground for the wheels' raycast. The stored collision tree counts triangles in the order of
/// these numbers, so each must be unique in its scene.
class MeshColliderGUID : public Component {
public:
    static void Describe(Description<MeshColliderGUID>& d);

    std::uint32_t guid = 0;
    Ref<Mesh> collisionMesh;
    bool isBox = false;
    Ref<BoxCollider> boxCollider;
};
