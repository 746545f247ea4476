#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vectors.h"

/// Aids for developers, drawn for one frame. Call them from `OnDrawDebug`.
namespace Debug {

void Line(Vec3 from, Vec3 to, Color color);

} // namespace Debug
