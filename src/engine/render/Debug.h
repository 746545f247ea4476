#pragma once

#include "engine/math/Color.h"
#include "engine/math/Shapes.h"

#include <string_view>

/// Aids for developers, drawn for one frame. Call them from `OnDrawDebug`, which comes once a drawn frame while they
/// are shown. Labels and buttons are placed in pixels from the lower left.
namespace Debug {

/// F3 switches it, for developers.
inline bool shown = false;

void Line(Vec3 from, Vec3 to, Color color);
/// The twelve edges of the box from -1 to 1 on all axes, as `placement` puts it into the world.
void Edges(const Matrix& placement, Color color);
void Label(Vec2 corner, std::string_view text, Color color = Color::white);
/// True in the frame in which it is pressed.
bool Button(Rect area, std::string_view text, Color color = Color::white);

// For the program's frame.
void Gather();

} // namespace Debug
