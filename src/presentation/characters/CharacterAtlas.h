#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Shapes.h"

#include <span>

class Material;
class Texture;

/// The one texture of a baked driver: a cell for each item, painted by the item's own material, so that skin and hair
/// colour are part of it.
namespace CharacterAtlas {

/// In uv. Up to 16 items have a quarter of the side each; more get smaller cells.
Rect CellOf(std::size_t item, std::size_t itemCount);
Ref<Texture> Paint(std::span<const Ref<Material>> materials, int side);

} // namespace CharacterAtlas
