#pragma once

#include "engine/base/Ref.h"

#include <span>

class MeshRenderer;
class SceneObject;

/// Makes one mesh of all that lie below an object, with a sub-mesh for each name of a material.
namespace MaterialSafeMeshCombine {

/// The mesh is in the space of `root` and goes to its renderer, which is returned. The other renderers are removed,
/// with `destroyObjects` together with their objects. What lies at or below an `ignored` object stays as it is.
Ref<MeshRenderer> MeshCombine(SceneObject& root, bool destroyObjects, std::span<const Ref<SceneObject>> ignored = {});

} // namespace MaterialSafeMeshCombine
