#pragma once

#include "engine/base/Ref.h"

class Material;
class Mesh;
class Texture;

/// What the renderer uses where the content names nothing. Each is made on first use.
namespace BuiltIn {

const Ref<Material>& Standard();
/// Vertex colour times texture, blended.
const Ref<Material>& Flat();
const Ref<Material>& Sky();
const Ref<Material>& Smoothing();
const Ref<Texture>& White();
const Ref<Texture>& SoftDot();
/// A ball of radius 1, seen from inside. Its v runs from the horizon up.
const Ref<Mesh>& SkyDome();

void Forget();

} // namespace BuiltIn
