#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Matrix.h"

class Mesh;
class Transform;

namespace MeshExtension {

/// A new mesh of one sub-mesh's triangles, with its vertices in the order of their first use. Empty if there is no
/// such sub-mesh.
Ref<Mesh> GetSubmesh(const Mesh& mesh, int index);

/// From the space of `part` to that of `whole`, which it is or lies below. Unlike the way through the world, it is
/// exact far from the origin and for a `whole` that is scaled to nothing.
Matrix PlacementIn(const Transform& part, const Transform& whole);

} // namespace MeshExtension
